// Boxes that only matter to the clients.
#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "world/level_object.h"

constexpr PropertyDef kProperties[] = {Vector("Dims", {}, kPropertyBox)};

class IndoorVolume : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags |= kFlagForClients;
        if (isFromLevel) info.Read("Dims", m_vDims);
    }
    void OnAllObjectsCreated() override {
        MessageWriter notice = Pack(MSG_SC_INDOORVOLUME);
        notice.WriteRaw(&m_vDims, 96);
        SetCreationMessage(notice);
    }

    LTVector m_vDims;
};
REGISTER_CLASS(IndoorVolume, kProperties);

class InvisibleWall : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override { info.flags = kFlagForClients | kFlagSolid; }
};
REGISTER_CLASS(InvisibleWall, kProperties);
