// The chain of a boss stands still while he hurts all players at his height.

#include "ai/chains/chains.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/laser_tools.h"
#include "ai/skills/skill_routines.h"
#include "character/find_character.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"

#include <cmath>
#include <utility>

namespace {

// A start takes hold of the first group, and m_bHoldsGroup remembers that until ReleaseGroup. Both
// ways out, End and GiveBack, lead there. In between, Update steps through the phases and deals
// damage in kBreathes.
class ServerFloorBreathSkill : public TunedSkill<FloorBreathSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override {
        m_bHoldsGroup = false;
        return TunedSkill::Reset();
    }
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;
    void GiveBack() override;

private:
    // The order matters: Update goes on by adding one, and IsPhaseOver uses the value as an index.
    enum Phase : int { kBegins, kCharges, kBreathes, kFades, kOver };

    void Enter(Phase phase);
    bool IsPhaseOver() const;
    void ApplyFloorDamage();
    void ReleaseGroup();

    Phase m_ePhase = kBegins;
    std::uint32_t m_nPhaseStart = 0;  ///< clock
    float m_fDamageDue = 0;           ///< what is less than a point waits for the next frame
    bool m_bHoldsGroup = false;
};

bool ServerFloorBreathSkill::Start(bool /*announce*/) {
    AIServerObjectManager* const manager = g_pAIServerObjectManager;
    // Stopping the group comes last because it has an effect: if an earlier test fails, there is
    // nothing to undo.
    if (!manager || manager->m_pChains->m_bAfterRestart || !manager->StopFirstGroup()) return false;
    m_bHoldsGroup = true;
    if (!ServerSkill::Start(true)) {
        ReleaseGroup();
        return false;
    }
    m_ePhase = kBegins;
    m_fDamageDue = 0;
    m_nPhaseStart = g_pServer->Milliseconds();
    PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[0], false);
    return true;
}

bool ServerFloorBreathSkill::End() {
    // Must come before ReleaseGroup, which resumes the group only if it is free.
    ServerSkill::End();
    ReleaseGroup();
    return true;
}

void ServerFloorBreathSkill::GiveBack() {
    // Cleared first for the same reason as in End: the boss must no longer count as breathing.
    if (HasOwner() && m_pOwner->m_pCurrentSkill == this) m_pOwner->m_pCurrentSkill = nullptr;
    ReleaseGroup();
}

/// It stays while its boss breathes: he must have ended.
void ServerFloorBreathSkill::ReleaseGroup() {
    // The flag is taken down as it is read, so a GiveBack after End doesn't resume the group
    // twice.
    if (std::exchange(m_bHoldsGroup, false) && g_pAIServerObjectManager)
        g_pAIServerObjectManager->ResumeFirstGroupIfFree();
}

void ServerFloorBreathSkill::Enter(Phase phase) {
    m_ePhase = phase;
    m_nPhaseStart = g_pServer->Milliseconds();
    AnnouncePhase(m_pOwner, m_nType, phase);
}

bool ServerFloorBreathSkill::IsPhaseOver() const {
    // The first entry isn't used, as kBegins lasts as long as its animation. kOver needs none:
    // Update calls End on entering it.
    constexpr std::array<std::uint32_t, kOver> kTimes{0, 1500, 3000, 1000};  // ms
    return m_ePhase == kBegins ? IsOwnerAnimationDone(*m_pOwner)
                               : HasPassed(m_nPhaseStart, kTimes[static_cast<std::size_t>(m_ePhase)]);
}

void ServerFloorBreathSkill::Update() {
    if (!m_bActive) return;
    if (!m_pOwner->m_bAlive || HasWaitedTooLong()) {
        End();
        return;
    }
    if (m_ePhase == kBreathes) ApplyFloorDamage();
    // Asked again, because a hit may have ended the skill.
    if (!m_bActive || !IsPhaseOver()) return;
    Enter(static_cast<Phase>(m_ePhase + 1));
    if (m_ePhase == kOver) End();
}

void ServerFloorBreathSkill::ApplyFloorDamage() {
    m_fDamageDue += g_pServer->FrameTime() * m_Info.m_fDamageRate;
    // At a rate of 30 and a frame time of 0.05, the first frame gathers 1.5, deals 1 and keeps
    // 0.5; the second gathers 2 and deals 2.
    const float damage = std::trunc(m_fDamageDue);
    if (!(damage >= 1)) return;
    m_fDamageDue -= damage;
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot && m_bActive; ++slot) {
        CCharacter* const player = GetCharacterInSlot(slot);
        // The band reaches as far down as up, and the distance along the floor doesn't matter.
        if (IsAliveTarget(player) &&
            std::abs(player->GetPosition().y - m_pOwner->CCharacter::GetPosition().y) <= m_Info.m_fHeightBand)
            ApplyArenaHit(m_pOwner->m_hObject, player->m_hObject, damage);
    }
}

const SkillRegistration<ServerFloorBreathSkill> kFloorBreath{kSkillFloorBreath};

}  // namespace
