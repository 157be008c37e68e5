// Whom a squad attacks.

#include "character/character.h"
#include "modes/wave/squads/squad_ai.h"
#include "modes/wave/structures/tower.h"
#include "shell/math.h"
#include "shell/object_list.h"

#include <limits>

namespace {

/// Soldiers fight only those of the area that their leader stands in, if the level has such areas.
bool IsInAreaOf(const AIServerObject_Wave& leader, HOBJECT object) {
    // Whatever isn't a soldier is in no area. The last condition matters when the leader's own
    // area is also his excepted one: then he matches nobody, since a soldier must share his area
    // to get that far.
    const auto* const soldier = FindObject<AIServerObject_Wave>(object);
    return soldier && soldier->m_strMidAttackVolume == leader.m_strMidAttackVolume &&
           (leader.m_strExceptVolume.empty() || soldier->m_strMidAttackVolume != leader.m_strExceptVolume);
}

bool HasLineOfFire(AIServerObject_Wave& leader, HOBJECT target) {
    LTVector aim;
    g_pServer->GetPosition(target, aim);
    // A tower is aimed at where it fires from, not at its object's position.
    if (const auto* const tower = FindObject<WaveTurret>(target)) aim = tower->GetFirePosition();
    return !IsObjectInSmoke(target) && !IsWallBetween(leader.GetPosition(), aim);
}

}  // namespace

bool WaveSquadAI::MayAttack(HOBJECT target, int kind) const {
    const AIServerObject_Wave* const leader = GetLeader();
    return leader && CanSquadAttackTarget(target, kind, *this) &&
           (kind != kTargetMonster || IsInAreaOf(*leader, target));
}

// True only in the call that sets a target, whereupon the callers change to kSquadAttackPosition.
// Two of three calls return false without looking.
bool WaveSquadAI::SearchToTarget() {
    if (!m_SearchStep.IsDue()) return false;
    AIServerObject_Wave* const leader = GetLeader();
    if (!leader || IsObjectInSmoke(leader->m_hObject)) return false;

    HOBJECT nearestSoldier, firstOther;
    float shortest = std::numeric_limits<float>::max();
    for (const HOBJECT object : g_pServer->ObjectsInSphere(leader->GetPosition(), m_fSearchRange, kFindWaveTargets)) {
        const TargetKind kind = GetObjectKind(object);
        if (!MayAttack(object, kind)) continue;
        if (kind != kTargetMonster) {
            // Any soldier goes before a tower, core or player. Among soldiers the nearest to the
            // squad wins; of the rest the first one found is taken, whatever its distance.
            if (!firstOther) firstOther = object;
        } else if (const float distance = GetObjectDistanceSq(object, m_hObject); distance < shortest) {
            nearestSoldier = object;
            shortest = distance;
        }
    }
    const HOBJECT target = nearestSoldier ? nearestSoldier : firstOther;
    // Only the chosen one is tested. If a wall hides him, no second choice is made in this call.
    if (!target || !HasLineOfFire(*leader, target)) return false;
    SetTarget(target);
    return true;
}

// Target and kind change together. A null or refused object also clears the target that the squad
// had.
void WaveSquadAI::SetTarget(HOBJECT target) {
    const AIServerObject_Wave* const leader = GetLeader();
    const TargetKind kind = target ? GetObjectKind(target) : kTargetOther;
    const bool isTarget = target && leader && (kind != kTargetMonster || IsInAreaOf(*leader, target));
    m_hTarget = isTarget ? target : HOBJECT{};
    m_nTargetType = isTarget ? kind : kTargetOther;
}
