// A soldier's part in his squad: its orders, the target that it gives him, and the cover that he takes.

#include "ai/states/controller.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/soldiers/attack_point.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/squad_ai.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"

// Turns the orders of a squad into states and targets, and keeps the handles that tie a soldier to
// his squad, his targets and his cover. OnCommand has to read the fields in the order in which the
// squad wrote them; without a controller it drops the order. Squad and cover are looked up from
// their handles at each use, so GetSquad and GetAttackPoint return null once the object is gone.
// SetTarget is the way to a new target, while the ClearTarget methods just forget one.
void AIServerObject_Wave::OnCommand(int command, MessageReader message) {
    if (!m_pController) return;
    const auto readTarget = [&] {
        // Read in a statement of its own, because C++ doesn't fix the order in which arguments are
        // evaluated and the type comes first in the message.
        const int type = static_cast<int>(message.ReadBits(32));
        SetTarget(type, message.ReadObject());
    };
    switch (command) {
        case kSquadOrderJoin: {
            const auto* const squad = FindObject<WaveSquadAI>(message.ReadObject());
            m_nSquadSlot = static_cast<int>(message.ReadBits(32));
            if (!squad) return;
            SetSquad(squad, m_nSquadSlot);
            m_pController->ChangeState(kWaveStateFormation);
            return;
        }
        case kSquadOrderMove: m_pController->ChangeState(kWaveStateMove); return;
        case kSquadOrderGather: m_pController->ChangeState(kWaveStateMoveToward); return;
        case kSquadOrderAttackFrom:
        case kSquadOrderAttack: {
            const int state = static_cast<int>(message.ReadBits(32));
            // The target is set before the state changes, so the new state finds it when it is
            // entered. The state itself comes from the message.
            readTarget();
            m_pController->ChangeState(state);
            return;
        }
        case kSquadOrderOpenFire:
            // Only these two walking states answer the order: the one fires standing, the other
            // sitting.
            if (GetStateKind() == kWaveStateNormalMove) m_pController->ChangeState(kWaveStateStandAttack);
            if (GetStateKind() == kWaveStateSmartMove) m_pController->ChangeState(kWaveStateSittingFiring);
            return;
        case kSquadOrderStandAttack: m_pController->ChangeState(kWaveStateStandAttack); return;
        case kSquadOrderForgetTarget: SetTarget(kTargetOther, {}); return;
        case kSquadOrderTarget: readTarget(); return;
        default: return;
    }
}

WaveSquadAI* AIServerObject_Wave::GetSquad() const { return FindObject<WaveSquadAI>(m_hSquad); }

void AIServerObject_Wave::SetSquad(const WaveSquadAI* squad, int slot) {
    if (!squad) return;
    m_hSquad = squad->m_hObject;
    m_nSquadSlot = slot;
}

void AIServerObject_Wave::ClearSquad() {
    m_hSquad = {};
    m_nSquadSlot = 0;
}

void AIServerObject_Wave::TellSquad(int notice) const {
    if (WaveSquadAI* const squad = GetSquad()) SendSquadCommand(*squad, notice, m_hObject);
}

int AIServerObject_Wave::GetStateKind() const {
    // Without a controller he counts as being in no state, so callers can compare the kind without
    // a check of their own.
    return m_pController ? m_pController->GetCurrentStateKind() : int{kAIStateNone};
}

// --- Targets

void AIServerObject_Wave::SetTarget(int type, HOBJECT target) {
    // The path goes only if he had a target, so a walk that has none isn't broken off by another
    // order to forget it.
    if (type == kTargetOther || !target) {
        if (m_Target.m_hObject) {
            m_bPathRequested = false;
            ClearPath();
        }
        m_Target.Clear();
    } else if (target != m_Target.m_hObject) {
        // A new target makes the old sub-target void. The same target again changes nothing, so
        // repeated orders don't disturb him.
        m_SubTarget.Clear();
        m_Target.Set(type, target);
    }
}

void AIServerObject_Wave::TakeSquadTarget() {
    const WaveSquadAI* const squad = GetSquad();
    // The squad may still hold a target that is no longer valid. In that case, or without a squad,
    // his own is cleared.
    const bool hasTarget = squad && WaveObjectSets::GetInstance().IsValidTarget(squad->m_hTarget);
    SetTarget(hasTarget ? squad->m_nTargetType : int{kTargetOther}, hasTarget ? squad->m_hTarget : HOBJECT{});
}

void AIServerObject_Wave::ClearTargetIfHandle(HOBJECT target) {
    // Unlike SetTarget, this leaves his path and a pending request alone.
    if (m_Target.m_hObject == target) m_Target.Clear();
}

void AIServerObject_Wave::ClearSubTargetIfHandle(HOBJECT target) {
    if (m_SubTarget.m_hObject == target) m_SubTarget.Clear();
}

void AIServerObject_Wave::ClearTargetIfInvalid() {
    if (m_Target.m_hObject && !WaveObjectSets::GetInstance().IsValidTarget(m_Target.m_hObject)) m_Target.Clear();
}

void AIServerObject_Wave::OnTurretDestroyed(HOBJECT tower) {
    // The squad hears of it even if this soldier was aiming at something else.
    if (WaveSquadAI* const squad = GetSquad()) SendSquadCommand(*squad, kSquadNoticeTowerDestroyed, tower);
    ClearTargetIfHandle(tower);
    ClearSubTargetIfHandle(tower);
}

// --- Cover

AIAttackPoint* AIServerObject_Wave::GetAttackPoint() const { return FindObject<AIAttackPoint>(m_hAttackPoint); }

bool AIServerObject_Wave::CheckCoverPoint(const LTVector& centre) {
    constexpr float kSearchRange = 600, kFarthestTarget = 3000;
    for (const HOBJECT object : g_pServer->ObjectsInSphere(centre, kSearchRange, kFindAttackPoints)) {
        auto* const point = FindObject<AIAttackPoint>(object);
        if (!point || !point->IsForTeam(m_nTeam) || !point->IsFree()) continue;
        LTVector target;
        // Measured from the centre, not from the point, so the next free point would fail as well
        // and the search can end. If the target has no position, the limit doesn't apply.
        if (g_pServer->GetPosition(m_Target.m_hObject, target) && VectorDistance(centre, target) >= kFarthestTarget)
            return false;
        // The old point is given back before he takes the new one, so he doesn't block two.
        ReleaseAttackPoint();
        m_hAttackPoint = point->SetOccupant(m_hObject) ? object : HOBJECT{};
        return true;
    }
    return false;
}

void AIServerObject_Wave::ReleaseAttackPoint() {
    // OnKilled calls this too, so that a dead soldier doesn't keep his cover occupied. The handle
    // is emptied even if the point no longer exists.
    if (AIAttackPoint* const point = GetAttackPoint()) point->Release();
    m_hAttackPoint = {};
}
