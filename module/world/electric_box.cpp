// Electric boxes, and the zones in which they act. The clients do both.
#include "protocol/monster_notices.h"
#include "protocol/movement.h"
#include "shell/class_registration.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kBoxProperties[] = {Real("Height")};
constexpr PropertyDef kZoneProperties[] = {
    Vector("Dims", {}, kPropertyBox),
    LongInt("ActiveNum"),
};

constexpr std::uint32_t kObjectFlags = 0x2003;

}  // namespace

class ElectrixBox : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::WorldModel;
        info.flags = kObjectFlags;
        // Only an object made from the level has properties to read; any other keeps the defaults
        // of the message and the model file its creator gave it.
        if (!isFromLevel) return;
        info.modelFile = info.name;  // the level keeps its brushes by name
        info.Read("Height", m_Box.m_fHeight);
    }
    // Packs m_Box as it stands now, so everything the clients need has to be read in OnPrecreate.
    // LevelObject skips this call for a box out of a saved match.
    void OnAllObjectsCreated() override { SetCreationMessage(Pack(MSG_SC_ELECTRICBOX, m_Box)); }

    GAMEPROTO_SC_ELECTRICBOX m_Box;
};
REGISTER_CLASS(ElectrixBox, kBoxProperties);

class ElectricBoxActiveZone : public LevelObject {
    // Unlike the box, a zone leaves the object type as it comes; its extent reaches the clients as
    // Dims in the message.
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags = kObjectFlags;
        if (!isFromLevel) return;
        info.modelFile = info.name;
        info.Read("Dims", m_Zone.m_vDims);
        ReadValue(info, "ActiveNum", m_Zone.m_nActiveNum);
    }
    void OnAllObjectsCreated() override { SetCreationMessage(Pack(MSG_SC_ELECTRICBOX_ACTIVEZONE, m_Zone)); }

    GAMEPROTO_SC_ELECTRICBOX_ACTIVEZONE m_Zone;
};
REGISTER_CLASS(ElectricBoxActiveZone, kZoneProperties);
