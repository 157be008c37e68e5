// Holds up one monster after another in its surroundings.

#include "ai/scripted/controller_ex.h"
#include "ai/scripted/server_object_ex.h"
#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/aimode/ai_mode.h"
#include "modes/defence/weapons/repairable_weapon.h"
#include "protocol/defence_weapons.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/timers.h"
#include "shell/utils.h"

namespace {

// Each update advances m_FireTimer; when it runs out, ShockSomebody picks a monster and Shock
// sends it the damage and tells the clients. The wait starts anew whether or not a monster was
// found, so with nobody in range the next look comes a full delay later.
class CAI2DefenceWeapon_PlasmaShocker : public RepairableWeapon {
public:
    CAI2DefenceWeapon_PlasmaShocker() : RepairableWeapon(kDefencePlasmaShocker, 200) {}

    /// The wait for the next shock goes on where it was.
    void SetPickedUp(bool pickedUp) override {
        // Picking it up brings m_fValue, the share of the wait that has passed, up to date;
        // putting it down moves the start back by that share. With a wait of 4000 ms and a share
        // of 0.25 the start lies 1000 ms in the past, which leaves 3000 ms.
        if (pickedUp)
            m_FireTimer.Update(g_pServer->Milliseconds());
        else
            m_FireTimer.m_nStart =
                g_pServer->Milliseconds() - static_cast<std::uint32_t>(m_FireTimer.m_fValue * m_FireTimer.m_nDuration);
        // Putting it down reads the grade's values again. The running wait keeps its length, and a
        // changed m_fFireDelay counts from the next Start.
        RepairableWeapon::SetPickedUp(pickedUp);
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.scale = {0.05f, 0.5f, 0.5f};
        info.modelFile = R"(MODELS\WEAPONS\AI2\PlasmaShocker\QV-PlasmaShocker_ShieldBOX.ltb)";
        RepairableWeapon::OnPrecreate(info, isFromLevel);
    }
    void OnAllObjectsCreated() override {
        constexpr std::uint32_t kSecond = 1000;
        // The integer division cuts the first wait to whole seconds: 2.7 s becomes 2000 ms, and
        // anything below a second becomes 0.
        m_FireTimer.Start(ToMilliseconds(m_fFireDelay) / kSecond * kSecond);
        RepairableWeapon::OnAllObjectsCreated();
    }
    void OnUpdate() override {
        m_FireTimer.Update(g_pServer->Milliseconds());
        if (m_FireTimer.m_bDone) {
            m_FireTimer.Start(ToMilliseconds(m_fFireDelay));
            // SetPickedUp computes with this share, so that of the finished wait must not linger.
            m_FireTimer.m_fValue = 0;
            ShockSomebody();
        }
        // The shock above may have led to a request for removal, and then the base has nothing
        // more to update.
        if (!m_bRemoveRequested) RepairableWeapon::OnUpdate();
    }
    void LoadTuning() override {
        // Read once for all grades; what changes with the grade is left to ApplyGradeTuning.
        ReadScriptValues({{"DefenceWeapon_PlasmaShocker_Damage", &m_nDamage, 0}});
        ApplyGradeTuning();
    }
    void ApplyGradeTuning() override {
        // The script function has to run before the values are read, because it sets them for
        // m_nGrade. Upgrade and SetPickedUp come here too.
        if (IsAI3())
            CallGradeFunction();
        else
            CallScriptFunction("Get_AI2DefenceWeapon_PlasmaSHockerData", m_nGrade);
        ReadScriptValues({{"Val_AI2DefenceWeaponPlasmaShockerHP", &m_nMaxHP, 0},
                          {GetValueName("PlasmaShockerRange"), &m_fFireRange, 0, kCentimetres},
                          {GetValueName("PlasmaShockerFireDelay"), &m_fFireDelay, 0}});
    }
    void DescribeTo(MessageWriter& message) const override {
        // The reader of this message needs the same order and widths. HP has 16 bits, so more than
        // 65535 doesn't fit.
        message.WriteBits(static_cast<std::uint32_t>(m_nHP), 16);
        message.WriteBits(static_cast<std::uint32_t>(m_nGrade), 8);
        message.WriteFloat(m_fLifeTime);
    }
    MessageNumber GetHPMessage() const override { return MSG_SC_AI2MODE_DEFENCEWEAPON_SHOCKER_HP; }

    /// The first one that nothing protects or slows down yet.
    void ShockSomebody() const {
        for (const HOBJECT object : g_pServer->ObjectsInSphere(GetPosition(), m_fFireRange, kFindMonsters)) {
            // The cast leaves out monsters of other classes, which have no speed rate to ask for.
            const auto* const monster = dynamic_cast<const AIServerObjectEx*>(FindLivingMonster(object));
            // The first match in the order of the search is taken, not the nearest. A rate below
            // 1, such as 0.8, means that the monster is slowed already, so the shock goes to
            // another one.
            if (monster && IsAttackableAIKind(monster->GetAIKind()) && monster->CanBeHurt(kDamageSpecialWeapon) &&
                monster->m_fMoveSpeedRate >= 1)
                return Shock(*monster);
        }
    }
    /// Who is in the middle of a jump is only hurt.
    void Shock(const AIServerObjectEx& monster) const {
        constexpr int kPlainWeapon = 5;
        const AIObjectControllerEx* const controller = monster.GetController();
        const bool isJumping = controller && controller->m_Jump.flightTime > 0;
        // Handle and index are copied because the damage can kill the monster, after which the
        // reference must not be used.
        const HOBJECT object = monster.m_hObject;
        const int index = monster.GetAIIndex();
        DamageStruct{.m_vSourcePos = GetPosition(),
                     .m_fDamageAmount = static_cast<float>(m_nDamage),
                     .m_tWeaponType = static_cast<std::uint16_t>(isJumping ? kPlainWeapon : m_nWeaponId),
                     .m_eDamageType = isJumping ? 0 : kDamageSpecialWeapon}
            .Send(GetOwner() ? m_hOwner : HOBJECT{}, object, true);
        // Looked up anew after the damage. The index is compared as well, since the handle could
        // by then belong to another monster; a dead one gets no notice.
        const AIServerObjectBase* const victim = FindLivingMonster(object);
        if (!victim || victim->GetAIIndex() != index) return;
        SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_SHOCKER_FIRE,
                          GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SHOCKER_FIRE{.m_hWeapon = m_hObject, .m_nTarget = index}),
                     {});
    }

    float m_fFireRange = 0;  ///< cm
    float m_fFireDelay = 0;  ///< seconds
    int m_nDamage = 0;
    TimeController m_FireTimer;
};
REGISTER_CLASS(CAI2DefenceWeapon_PlasmaShocker);

}  // namespace
