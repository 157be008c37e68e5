// Drones fly beside their owner and shoot monsters. One of them costs money, and hurts all kinds alike.

#include "modes/tower_canyon/weapons/drone_controller.h"
#include "modes/tower_canyon/weapons/placed_weapon.h"
#include "script/script_host.h"
#include "shell/class_registration.h"

#include <memory>

namespace {

// The weapon itself only loads its model and tuning; its controller does the flying and shooting,
// driven by each Fight.
class CAIDefenceWeapon_Drone : public AI3PlacedWeapon {
public:
    explicit CAIDefenceWeapon_Drone(int kind = kDefenceDrone) : AI3PlacedWeapon(kind) {}

    void Init(HOBJECT owner, int slot, int grade, int mode) override {
        AI3PlacedWeapon::Init(owner, slot, grade, mode);
        // The controller keeps a reference to this weapon, so it is owned here and goes with it.
        // The kind given to the constructor decides whether it runs as the cash drone.
        m_pController = std::make_unique<CAIDefenceWeapon_DroneNewController>(*this, m_nKind == kDefenceCashDrone);
        m_pController->Start();
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.scale = {0.5f, 0.5f, 0.5f};
        info.modelFile = R"(MODELS\WEAPONS\AIMode\DefenceWeapon\AI_Drone.ltb)";
        AI3PlacedWeapon::OnPrecreate(info, isFromLevel);
    }
    void ApplyGradeTuning() override {
        // The grade function runs first, so that the value read next is the one for this grade.
        CallGradeFunction();
        // This copy only goes to clients; the controller shoots by an interval of its own.
        ReadScriptValues({{"Drone_Attack_Interval", &m_fAttackInterval, 0}});
    }
    void DescribeTo(MessageWriter& message) const override {
        // Eight bits hold grades up to 255. The reader must take the fields in this order and
        // width.
        message.WriteBits(static_cast<std::uint32_t>(m_nGrade), 8);
        message.WriteFloat(m_fLifeTime);
        message.WriteFloat(m_fAttackInterval);
    }
    void Fight(float seconds) override {
        // Null until Init has run.
        if (m_pController) m_pController->Update(seconds);
    }

    std::unique_ptr<CAIDefenceWeapon_DroneNewController> m_pController;
    float m_fAttackInterval = 0;  ///< seconds
};
REGISTER_CLASS(CAIDefenceWeapon_Drone);

class CAIDefenceWeapon_CashDrone : public CAIDefenceWeapon_Drone {
public:
    CAIDefenceWeapon_CashDrone() : CAIDefenceWeapon_Drone(kDefenceCashDrone) {}
};
REGISTER_CLASS(CAIDefenceWeapon_CashDrone);

}  // namespace
