// Boxes that only matter to the clients.
#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "world/level_object.h"

constexpr PropertyDef kProperties[] = {Vector("Dims", {}, kPropertyBox)};

/// A box of which the clients get the size.
class ToldBox : public LevelObject {
protected:
    explicit ToldBox(MessageNumber number) : m_Number(number) {}

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags |= kFlagForClients;
        if (isFromLevel) info.Read("Dims", m_vDims);
    }
    void OnAllObjectsCreated() override {
        MessageWriter notice = Pack(m_Number);
        notice.WriteRaw(&m_vDims, 96);
        SetCreationMessage(notice);
    }

    const MessageNumber m_Number;
    LTVector m_vDims;
};

struct IndoorVolume : ToldBox {
    IndoorVolume() : ToldBox(MSG_SC_INDOORVOLUME) {}
};
REGISTER_CLASS(IndoorVolume, kProperties);

/// Inside it nobody breaks a neck.
struct AntiNeckAttackVolume : ToldBox {
    AntiNeckAttackVolume() : ToldBox(MSG_SC_ANTI_NECKATTACK_VOLUME) {}
};
REGISTER_CLASS(AntiNeckAttackVolume, kProperties);

/// No snow falls in it.
struct AntiSnowVolume : ToldBox {
    AntiSnowVolume() : ToldBox(MSG_SC_ANTISNOWVOLUME) {}
};
REGISTER_CLASS(AntiSnowVolume, kProperties);

class InvisibleWall : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override { info.flags = kFlagForClients | kFlagSolid; }
};
REGISTER_CLASS(InvisibleWall, kProperties);
