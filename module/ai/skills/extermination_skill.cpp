// The boss goes to a fixed place. What he does there, the clients show by themselves.

#include "ai/level/sl_node.h"
#include "ai/server_object.h"
#include "ai/skills/arena_skills.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_routines.h"
#include "shell/globals.h"
#include "shell/numbers.h"

#include <utility>

namespace {

// Longer than one step of 100, so that a monster between two steps isn't taken for one that
// stands.
constexpr std::uint32_t kStandingTime = 150;  // ms; monsters move every 100

class ServerExterminationSkill : public TunedSkill<ExterminationSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    enum Phase { kIdle, kTravel, kClimb, kWait, kAttack, kFinish };

    void Enter(Phase phase);
    void Travel();
    // Since the phase began, or since Travel restarted the clock.
    std::uint32_t GetElapsed() const { return g_pServer->Milliseconds() - m_nPhaseStart; }
    // Fractions are dropped: 1500.9 lasts as long as 1500.
    bool HasLasted(float milliseconds) const { return GetElapsed() >= ToSpan(TruncateToInt32(milliseconds)); }

    Phase m_nPhase = kIdle;
    std::uint32_t m_nPhaseStart = 0;
    LTVector m_vTarget;
    LTVector m_vLastPlace;
    std::uint32_t m_nLastMove = 0;
    bool m_bSentOff = false;
    bool m_bArrived = false;
};

// In kIdle an update does nothing, so a skill that was reset stays still until Start.
bool ServerExterminationSkill::Reset() {
    m_nPhase = kIdle;
    return ServerSkill::Reset();
}

bool ServerExterminationSkill::Start(bool announce) {
    if (!ServerSkill::Start(announce)) return false;
    const SLNode* const node = GetSLNodeObject(kSkillNode);
    if (!node) {
        End();
        return false;
    }
    // The last place begins as the target. Unless he is there already, the first look finds a
    // different place, counts it as a move and starts the standing clock.
    m_vTarget = m_vLastPlace = node->GetPosition();
    m_bArrived = false;
    m_nLastMove = g_pServer->Milliseconds();
    m_bSentOff = false;
    Enter(kTravel);
    return true;
}

void ServerExterminationSkill::Enter(Phase phase) {
    m_nPhase = phase;
    m_nPhaseStart = g_pServer->Milliseconds();
    // The clients aren't told of the wait; for them the climb goes on until the attack.
    if (phase != kWait) AnnouncePhase(m_pOwner, m_nType, phase);
}

bool ServerExterminationSkill::End() {
    MarkTimeOver();
    // Undoes the climb and the stop after arrival, whichever way the skill ends.
    if (HasOwner()) {
        ReturnToHoverHeight(*m_pOwner);
        m_pOwner->m_bMoving = true;
    }
    return ServerSkill::End();
}

void ServerExterminationSkill::Update() {
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    switch (m_nPhase) {
        case kIdle: break;
        case kTravel: Travel(); break;
        case kClimb:
            // Without a height to rise it goes on at once; the negated test treats a value that
            // isn't a number the same way.
            if (!(m_Info.m_fRiseHeight > 0) || HasLasted(m_Info.m_fRiseTime)) Enter(kWait);
            break;
        case kWait:
            if (HasLasted(m_Info.m_fPhase3Time)) Enter(kAttack);
            break;
        case kAttack:
            if (HasLasted(m_Info.m_fPhase4Time)) Enter(kFinish);
            break;
        case kFinish:
            if (HasLasted(m_Info.m_fArrivalTime)) End();
            break;
    }
}

/// Whoever stops on the way is put there.
void ServerExterminationSkill::Travel() {
    if (!std::exchange(m_bSentOff, true)) {  // not at the start: whoever begins a skill stops
        m_pOwner->ClearPath();
        m_pOwner->FollowPath(m_vTarget);
        // Sending him off may already have ended the skill.
        if (!m_bActive) return;
    }
    const LTVector place = m_pOwner->GetPosition();
    const std::uint32_t now = g_pServer->Milliseconds();
    // The flag holds even if he is moved afterwards. For one who walked here the time still counts
    // from the start of the travel.
    if (m_bArrived || place == m_vTarget) {
        m_bArrived = true;
        if (!(static_cast<float>(GetElapsed()) > m_Info.m_fArrivalTime)) return;
        m_pOwner->StopMoving();
        Enter(kClimb);
        m_pOwner->SetMoveSpeedRate(1);
    } else if (place != m_vLastPlace) {
        m_vLastPlace = place;
        m_nLastMove = now;
        // The limit on waiting is only checked while he moves; one who stands is put at the target
        // instead.
        if (HasWaitedTooLong()) End();
    } else if (now - m_nLastMove > kStandingTime) {
        g_pServer->SetPosition(m_pOwner->m_hObject, m_vTarget);
        m_bArrived = true;
        // Restarts the clock, so the arrival time is counted in full from here.
        m_nPhaseStart = now;
    }
}

const SkillRegistration<ServerExterminationSkill> kExtermination{kSkillExtermination};

}  // namespace
