/*
 * Gives monster states their shared steps for starting to act, attacking and getting to a target.
 * Attacks go round through a counter: EndAttack raises it and sets the wait, and PlayAttack reads
 * it to pick the animation. For ways, a point from GetApproachPoint can serve as the goal of
 * ChooseApproach, which may swap it for an entry point of a map region, and StartChase then asks
 * for a path there. The timers are restarted or read here, not advanced.
 */
#include "ai/states/state_steps.h"

#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "ai/level/map_tables.h"
#include "ai/skills/skill.h"
#include "equipment/weapon.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/random.h"

#include <algorithm>

namespace {

constexpr int kFirstWait = 100;  // ms, like the next two
constexpr std::uint32_t kStuckCheckTime = 1000;
constexpr int kShortestChase = 1000;
constexpr float kStuckDistance = 50;

/// Whether it has hardly moved for a while. The first question begins the check.
bool IsStuck(AIServerObjectBase& walker, const StuckWatch& watch) {
    // The members of the watch are references, so a const watch still writes into the fields of
    // its owner.
    const LTVector position = walker.CCharacter::GetPosition();
    if (!watch.isOn) {
        watch.isOn = true;
        watch.timer = {};
        watch.timer.Start(kStuckCheckTime);
        watch.place = position;
        return false;
    }
    if (!watch.timer.m_bDone) return false;
    // Having moved 50 or more switches the watch off, and the next question starts a new one from
    // the new place. While it is stuck the watch stays on, so later questions compare with the
    // same old place at once.
    watch.isOn = VectorDistanceSqr(watch.place, position) < kStuckDistance * kStuckDistance;
    return watch.isOn;
}

}  // namespace

const AttackAnimations kMovingAttacks{kAnimAttack, kAnimAttack2};
const AttackAnimations kStandingAttacks{kAnimAttackStanding, kAnimAttackStanding2};

CCharacter* FindFighter(HOBJECT object) { return FindObject<CCharacter>(object); }

void BeginActing(AIServerObject& monster) {
    monster.m_bMoving = false;
    monster.m_nWanderIndex = -1;
    RestartOwnTimer(monster.m_pTimer[kPathTimer], kFirstWait);
    RestartOwnTimer(monster.m_pTimer[kAttackTimer], kFirstWait);
    monster.m_nAttackCount = 0;
}

void RestartThinking(AIServerObject& monster) {
    RestartOwnTimer(monster.m_pTimer[kThinkTimer], monster.m_nThinkInterval);
}

bool MayActNow(const AIServerObject& monster) {
    const Skill* const skill = monster.m_pCurrentSkill;
    // A speed skill, or one without info, doesn't hold the monster back. Any other does if its
    // first animation has a name.
    const bool movesItself = skill && skill->m_nType != kSkillSpeed && skill->m_pInfo;
    return monster.m_bAlive && (!movesItself || skill->m_pInfo->m_Animations[0].empty());
}

bool MayAttackNow(const AIServerObject& monster) {
    const Skill* const skill = monster.m_pCurrentSkill;
    // Unlike in MayActNow, a skill without info forbids the attack here.
    return !skill || (skill->m_pInfo && skill->m_pInfo->m_bUsableInAction);
}

int PlayAttack(AIServerObject& monster, const AttackAnimations& animations) {
    const CWeapon* const weapon = monster.GetActiveWeapon();
    const auto find = [&](int animation) {
        const std::uint16_t weaponId = weapon ? weapon->m_nWeaponId : kNoWeapon;
        return g_pModel->FindAnimation(monster.m_hObject, GetAIAnimationName(animation, weaponId, monster.m_nAnimSet));
    };
    int animation = animations.usual;
    // After BeginActing it takes two calls of EndAttack to get here.
    if (monster.m_nAttackCount > 1) {
        monster.m_nAttackCount = 0;
        animation = animations.third;
    }
    int index = find(animation);
    // The variable changes along with the index, so the caller learns of the fallback and not of
    // the animation that the model lacks.
    if (index == -1) index = find(animation = kAnimAttack);
    monster.PlayAnimation(index, monster.m_nUpperTracker, false, 1);
    return animation;
}

void EndAttack(AIServerObject& monster, int targetType, HOBJECT target, float timeFactor) {
    const int delay = monster.m_nAttackDelay == monster.m_nAttackDelay2
                          ? monster.m_nAttackDelay
                          : GetRandomInt(monster.m_nAttackDelay, monster.m_nAttackDelay2);
    // A delay of 1000 ms with a factor of 0.5 becomes 2000 ms. A factor of 0 or less leaves the
    // delay as it is, which also avoids dividing by zero.
    RestartOwnTimer(monster.m_pTimer[kAttackTimer],
                    timeFactor > 0 ? TruncateToInt32(delay / double{timeFactor}) : delay);
    monster.m_ThirdTarget.Set(targetType, target);
    ++monster.m_nAttackCount;
}

std::optional<LTVector> GetApproachPoint(HOBJECT walker, HOBJECT target, bool isStructure) {
    LTVector position;
    if (!g_pServer->GetPosition(target, position)) return {};
    if (!isStructure) return position;
    LTVector from, halfExtents, ownHalfExtents;
    g_pServer->GetPosition(walker, from);
    g_pPhysics->GetDims(target, halfExtents);
    g_pPhysics->GetDims(walker, ownHalfExtents);
    LTVector direction = from - position;
    // With half heights of 80 for the target and 50 for the walker on level ground, the centres
    // differ by -30, and 80 - 50 brings that to 0.
    direction.y += halfExtents.y - ownHalfExtents.y;  // from foot to foot
    const float radius = std::min({halfExtents.x, halfExtents.y, halfExtents.z});
    // Half extents of 50, 80 and 30 give a radius of 30, so the point lies 70 from the centre, on
    // the walker's side.
    return position + Normalized(direction) * (2 * radius + 10);
}

bool ChooseApproach(AIServerObjectBase& walker, bool hasPath, const StuckWatch& watch, AITargetRecord& target,
                    LTVector& goal) {
    constexpr int kNoRegion = -1;
    int region = kNoRegion;
    const std::vector<LTVector>* const entries =
        g_pAIMapRegionManager ? g_pAIMapRegionManager->FindRegion(goal, &region) : nullptr;
    const AIMapRegionInfo* const box = entries ? g_pAIMapRegionManager->GetRegion(region) : nullptr;
    // Without a region around the goal, or once inside its box, the walker heads straight for the
    // goal, and the remembered region is dropped.
    if (!box || IsPointInBox(walker.CCharacter::GetPosition(), box->m_vMinimum, box->m_vMaximum)) {
        target.m_nIndex = kNoRegion;
        return true;
    }
    // Without a path the remembered entry is worth nothing, so one is drawn again below.
    if (!hasPath) target.m_nIndex = kNoRegion;
    // True here leaves the goal untouched: a stuck walker tries the goal itself instead of the
    // entry point.
    if (target.m_nIndex == region) return IsStuck(walker, watch);
    // A region without entry points keeps the goal; the check also prevents a remainder by zero.
    if (!entries->empty()) goal = (*entries)[static_cast<std::size_t>(Rand()) % entries->size()];
    target.m_nIndex = region;
    return true;
}

bool ChooseApproach(AIServerObject& monster, AITargetRecord& target, LTVector& goal) {
    return ChooseApproach(monster, monster.GetPathPointCount() > 0,
                          {monster.m_bStuckCheck, monster.m_vStuckCheckPos, *monster.m_pTimer[kStuckTimer]}, target,
                          goal);
}

bool StartChase(AIServerObject& monster, const LTVector& goal) {
    // On failure nothing has changed, neither the moving flag nor the timer.
    if (!monster.FollowPath(goal)) return false;
    monster.m_bMoving = true;
    // The new path gets a stuck check of its own, from where it begins.
    monster.m_bStuckCheck = false;
    // If Rand() gives 2500, the wait is 1000 + 500 = 1500 ms.
    RestartOwnTimer(monster.m_pTimer[kPathTimer], kShortestChase + Rand() % 2000);
    return true;
}
