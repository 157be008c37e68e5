// The engineer in his armour, and the mechanical device.

#include "ai/skills/engineer_skills.h"
#include "ai/skills/skill_list.h"
#include "modes/aimode/boss_object.h"
#include "protocol/boss.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

// His phases choose the script values of his three attacks, and his death reports the shells that
// the cannon skill still holds.
class ArmoredEngineer : public BossAIServerObject {
public:
    ArmoredEngineer() { m_strTypeName = "ArmoredEngineer"; }

    void OnPhaseChanged(int previous, int current) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
};
REGISTER_CLASS(ArmoredEngineer);

void ArmoredEngineer::OnPhaseChanged(int /*previous*/, int current) {
    // The number ends the script name, so phase 2 reads AI_BossSpinAttack_Percent_2. For the dash
    // only the percentage is tuned by phase.
    const std::string phase = std::to_string(current);
    TuneSkill(kSkillSpinAttack, "AI_BossSpinAttack_Percent_" + phase, "AI_BossSpinAttack_CoolTime_" + phase);
    TuneSkill(kSkillFireCannon, "AI_BossFireCannon_Percent_" + phase, "AI_BossFireCannon_CoolTime_" + phase);
    TuneSkill(kSkillDashAttack, "AI_BossDashAttack_Percent_" + phase, {});
}

/// The clients hear of the shells that he leaves behind.
void ArmoredEngineer::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    GAMEPROTO_SC_AI_DELAYFIRE left{.m_nAIIndex = GetAIIndex()};
    // Looked up before the base handles the death, while he still counts as alive; a call for one
    // already dead collects no shells.
    Skill* const skill = m_bAlive && m_pSkillList ? m_pSkillList->GetSkill(kSkillFireCannon) : nullptr;
    if (const auto* const cannon = dynamic_cast<const ServerFireCannonSkill*>(skill)) {
        const std::vector<FireCannonShell>& shells = cannon->GetShells();
        // The message has a fixed number of places. With more shells than that, the last ones are
        // left out and the count matches what was copied.
        const std::size_t count = std::min(shells.size(), left.m_vTargets.size());
        for (std::size_t i = 0; i < count; ++i) {
            left.m_vTargets[i] = shells[i].m_vTarget;
            left.m_nShellIds[i] = static_cast<std::int32_t>(shells[i].m_nId);
        }
        left.m_nCount = static_cast<std::int32_t>(count);
    }
    BossAIServerObject::OnDeath(killer, blow);
    // Sent after the base has handled the death, and from the local copy alone, so it doesn't
    // matter what became of the skill.
    if (left.m_nCount > 0) SendToClient(Pack(MSG_SC_DELAYFIRE, left), {});
}

/// It stands for a second, and then it chases whoever has hurt it most.
class MechanicalDevice : public BossAIServerObject {
public:
    MechanicalDevice() { m_strTypeName = "MechanicalDevice"; }

    void SpawnAt(std::uint16_t weaponId, int spawnNode) override {
        constexpr std::uint32_t kBeforeMove = 1000;  // ms
        BossAIServerObject::SpawnAt(weaponId, spawnNode);
        // A fresh timer, so that a reused device doesn't begin its new life ready to chase.
        m_MoveReadyTimer = {};
        m_MoveReadyTimer.Start(kBeforeMove);
    }
    // The timer moves on only here, so IsReadyToChase can turn true only through an update.
    void OnUpdate(float /*seconds*/) override { m_MoveReadyTimer.Update(g_pServer->Milliseconds()); }
    bool IsReadyToChase() const override { return m_MoveReadyTimer.m_bDone; }

    TimeController m_MoveReadyTimer;
};
REGISTER_CLASS(MechanicalDevice);
