// Heals the people around it for some time.

#include "character/find_character.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/defence/defence_weapon.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

#include <utility>

namespace {

// Works in one of two ways. In tower and canyon it registers itself with the players near it and
// must be withdrawn at the end; elsewhere it adds the health itself, about once a second.
class CAI2DefenceWeapon_RecoveryHPBase : public CAI2DefenceWeapon {
public:
    CAI2DefenceWeapon_RecoveryHPBase() : CAI2DefenceWeapon(kDefenceHealingBase) {}
    // Also covers a base that goes before its time is over; after a normal end the flag makes this
    // call do nothing.
    ~CAI2DefenceWeapon_RecoveryHPBase() override { Withdraw(); }

    void Init(HOBJECT owner, int slot, int grade, int mode) override {
        CAI2DefenceWeapon::Init(owner, slot, grade, mode);
        // Has to follow the base class's Init, so that the life time is taken as that leaves it.
        // It replaces the work time read from the scripts.
        if (IsAI3()) m_fWorkTime = m_fLifeTime;
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.modelFile = R"(MODELS\ITEM\ITEMBOX.ltb)";
        CAI2DefenceWeapon::OnPrecreate(info, isFromLevel);
    }
    void OnUpdate() override {
        if (g_pServer->IsReadyOnClients(m_hObject)) {
            // Time runs only while the clients are ready for the object, so waiting for them costs
            // no healing.
            m_fWorked += g_pServer->FrameTime(m_hObject);
            // The end is checked before the healing: what has gathered since the last heal is then
            // dropped.
            if (m_fWorked >= m_fWorkTime) {
                SetRemoveRequested(true);
                Withdraw();
            } else if (m_fWorked - m_fLastHeal >= 1) {
                // The exchange moves the mark and returns the old one, so no time is lost between
                // heals: worked 2.3 with the last heal at 1.2 heals for 1.1 seconds, and the mark
                // is then 2.3.
                HealAround(m_fWorked - std::exchange(m_fLastHeal, m_fWorked));
            }
        }
        CAI2DefenceWeapon::OnUpdate();
    }
    void LoadTuning() override {
        if (IsAI3()) {
            CallGradeFunction();
            ReadScriptValues({{GetValueName("RecoveryHPBaseRange"), &m_fHealRange, 0, kCentimetres},
                              {GetValueName("RecoveryHPBaseAutoDieTime"), &m_fWorkTime, 0},
                              {GetValueName("RecoveryHPBaseHealValue"), &m_fHealRate, 0}});
        } else {
            ReadScriptValues({{"AI2_Shipyard_RecoveryHPBase_Range", &m_fHealRange, 0, kCentimetres},
                              {"AI2_Shipyard_RecoveryHPBase_MaintainTime", &m_fWorkTime, 0},
                              {"AI2_Shipyard_RecoveryHPBase_HealPerSecond", &m_fHealRate, 0}});
        }
    }
    void DescribeTo(MessageWriter& message) const override {
        for (const float value : {m_fRange, m_fHealRange, m_fWorkTime}) message.WriteFloat(value);
        message.WriteBits(static_cast<std::uint32_t>(m_nGrade), 8);
    }

    void HealAround(float seconds) const {
        for (const HOBJECT object : g_pServer->ObjectsInSphere(GetPosition(), m_fHealRange, kFindPlayers)) {
            auto* const player = dynamic_cast<CAIModePlayerControllerEx*>(FindCharacterById(object));
            if (!player || !IsLiving(*player) || player->IsComputerPlayer()) continue;
            if (IsAI3()) {
                // Repeated at every pulse, which also reaches players who have come near since the
                // last one.
                player->AddHealRegistration(m_nOwnerIndex, m_nGrade, m_fHealRate, GetPosition(), m_fHealRange);
            } else if (player->CanBeHealed()) {
                const int before = player->m_nHealth;
                // Fractions are cut off, not carried over: 1.1 seconds at 15 a second give 16, not
                // 16.5.
                const int amount = TruncateToInt32(static_cast<double>(seconds) * m_fHealRate);
                if (before < player->m_nMaxHealth) player->AddHealth(amount);
                // Tells the measured change rather than the amount, so a player at full health is
                // told 0.
                player->TellHealing(player->m_nHealth - before, m_nOwnerIndex);
            }
        }
    }
    /// The players of tower and canyon forget it.
    void Withdraw() {
        // The exchange lets only the first call through. On other maps the test ends before it, as
        // nothing was registered there.
        if (!IsAI3() || std::exchange(m_bWithdrawn, true)) return;
        // Goes through all slots, not just the people in range: one who was registered may have
        // walked away since.
        for (int slot = 0; slot < kMaxPlayers; ++slot)
            if (auto* const player = dynamic_cast<CAIModePlayerControllerEx*>(GetCharacterInSlot(slot)))
                player->RemoveHealRegistration(m_nOwnerIndex);
    }

    float m_fHealRange = 0;  ///< cm
    float m_fHealRate = 0;   ///< health in a second; in tower and canyon what a player gets at a time
    float m_fWorkTime = 0;   ///< seconds, like the next two
    float m_fWorked = 0;
    float m_fLastHeal = 0;
    bool m_bWithdrawn = false;
};
REGISTER_CLASS(CAI2DefenceWeapon_RecoveryHPBase);

}  // namespace
