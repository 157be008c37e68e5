// What flies through the Shipyard's bonus round to be shot down. It does no harm and pays nothing.
#include "modes/defence/monsters/event_flyer.h"
#include "script/script_host.h"
#include "shell/class_registration.h"

namespace {

class BonusDrone : public AI2EventServerObject {
public:
    void LoadKindRecord() override {
        AI2EventServerObject::LoadKindRecord();
        ReadScriptValues({{m_strTypeName + "_HP", &m_nHP, 300}, {m_strTypeName + "_MoveSpeed", &m_fMoveSpeed, 500}});
        ApplyGradeScale();
    }
};

struct BonusHarpoonDrone : BonusDrone {
    BonusHarpoonDrone() { m_strTypeName = "BonusHarpoonDrone"; }
};
struct BonusMachinegunDrone : BonusDrone {
    BonusMachinegunDrone() { m_strTypeName = "BonusMachinegunDrone"; }
};

}  // namespace

REGISTER_CLASS(BonusHarpoonDrone);
REGISTER_CLASS(BonusMachinegunDrone);
