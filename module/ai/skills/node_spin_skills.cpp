/*
 * Sends a monster to the skill node and then takes it through wind-up, spin and recovery. `Start`
 * stores the node's position, which `GetTargetPoint` offers only during the walk. `OnArrive`
 * begins the wind-up, and from then on `Update` moves to the next phase whenever the time given to
 * `ChangePhase` is over. The finished phase lasts until the next update, which ends the skill.
 */
#include "ai/level/sl_node.h"
#include "ai/server_object.h"
#include "ai/skills/arena_skills.h"
#include "ai/skills/skill_routines.h"
#include "ai/skills/steered_skills.h"
#include "shell/globals.h"
#include "shell/math.h"

#include <algorithm>

bool NodeSpinSkill::Reset() {
    m_nPhase = kFinished;
    m_nPhaseStart = m_nPhaseTime = 0;
    m_vTarget = {};
    return TunedSkill::Reset();
}

bool NodeSpinSkill::Start(bool /*announce*/) {
    if (!ServerSkill::Start(true)) return false;
    m_nPhase = kWalk;
    const SLNode* const node = GetSLNodeObject(kSkillNode);
    if (node) m_vTarget = node->GetPosition();
    // The path is asked for only to learn whether the node can be reached. The base has already
    // started, so failure must go through `End`.
    if (!node || !m_pOwner->QueryPathTo(m_vTarget).found) {
        End();
        return false;
    }
    m_pOwner->ClearPath();
    return true;
}

bool NodeSpinSkill::End() {
    if (HasOwner()) m_pOwner->m_bMoving = true;
    return ServerSkill::End();
}

const LTVector* NodeSpinSkill::GetTargetPoint() const { return m_nPhase == kWalk ? &m_vTarget : nullptr; }

void NodeSpinSkill::ChangePhase(Phase phase, std::uint32_t milliseconds) {
    m_nPhaseStart = g_pServer->Milliseconds();
    m_nPhaseTime = milliseconds;
    // Entering the same phase again restarts its time, but the clients are not told twice.
    if (m_nPhase == phase) return;
    m_nPhase = phase;
    AnnouncePhase(m_pOwner, m_nType, phase);
}

void NodeSpinSkill::OnArrive() {
    constexpr std::uint32_t kUsualWindUp = 2000;  // ms
    if (!HasOwner()) return;
    const std::string& animation = m_Info.m_Animations[1];
    ChangePhase(kWindUp, animation.empty() ? kUsualWindUp : GetSkillAnimationLength(*m_pOwner, animation));
}

void NodeSpinSkill::Update() {
    constexpr float kThere = 1;
    if (!m_bActive || !HasOwner() || !m_pOwner->m_bAlive) return;
    if (m_nPhase == kWalk) {
        if (HorizontalDistance(m_pOwner->GetPosition(), m_vTarget) < kThere)
            OnArrive();  // it stood there already
        else if (HasWaitedTooLong())
            End();
        return;
    }
    if (m_nPhase == kFinished) {
        End();
        return;
    }
    if (g_pServer->Milliseconds() - m_nPhaseStart <= m_nPhaseTime) return;
    switch (m_nPhase) {
        case kWindUp: ChangePhase(kSpin, ToSpan(m_Info.m_nHoldTime)); break;
        case kSpin: ChangePhase(kRecovery, GetSkillAnimationLength(*m_pOwner, m_Info.m_Animations[3])); break;
        // Walking and finished have returned above, so recovery comes here.
        default: ChangePhase(kFinished, 0); break;
    }
}

namespace {

const SkillRegistration<CServerSpinAttackTwohandSkill> kTwohand{kSkillSpinAttackTwohand};
const SkillRegistration<CServerSpinAttackOnehandSkill> kOnehand{kSkillSpinAttackOnehand};

}  // namespace
