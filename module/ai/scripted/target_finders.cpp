/*
 * Chooses whom a scripted monster attacks and walks it there. At each interval the finder gathers
 * candidates, picks one by the controller's aggro type and hands it to the controller, from which
 * the chaser later reads the target to decide between walking and stopping. The candidate list is
 * shared scratch space: a collecting method fills it, a picking method reads it, and Tick empties
 * it, so no pointer waits there for the next search. The second finder changes only who is
 * admitted. Initialise has to run before Tick, and Start before Update, because they set the
 * clocks that these compare with.
 */
#include "ai/scripted/target_finders.h"

#include "ai/scripted/controller_ex.h"
#include "ai/scripted/server_object_ex.h"
#include "character/character_mgr.h"
#include "modes/aimode/ride_tower.h"
#include "modes/tower_canyon/defense_core.h"
#include "protocol/game_objects.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <cstdint>
#include <functional>

namespace {

LTVector PositionOf(const BaseClass& object) {
    LTVector position;
    g_pServer->GetPosition(object.m_hObject, position);
    return position;
}

/// Null for what is no player.
CCharacter* ToCharacter(const BaseClass* candidate) {
    // The kind is tested first, so a core or a tower among the candidates gives null, and the
    // choices by damage and health pass over it.
    return candidate && HasObjectKindFlags(kKindPlayer, candidate->m_hObject)
               ? g_pCharacterMgr->GetCharacterByHandle(candidate->m_hObject)
               : nullptr;
}

/// Half of the time.
bool TossCoin() { return Rand() % 1000 < 500; }

/// Canyon: each of its two cores is attacked in a stage of its own.
bool IsCoreOfStage(const AI3DefenseCore& core) {
    // In any other level neither core is accepted.
    const int level = GetRoomInfo()->nAILevel;
    return (level == 2 && core.GetKind() == kObjectFirstWallCore) ||
           (level == 4 && core.GetKind() == kObjectSecondWallCore);
}

}  // namespace

AgroTargetFinder::AgroTargetFinder() { m_Candidates.reserve(kMaxPlayers); }

void AgroTargetFinder::Initialise(AIObjectControllerEx& controller) {
    const AIServerObjectEx& owner = *controller.GetOwner();
    m_fSearchInterval = owner.m_fSearchInterval;
    float wait = m_fSearchInterval + owner.m_fFirstSearchDelay;
    // With an interval of 2 and a first delay of 3, the first search comes after 5 seconds, or at
    // random between 3 and 5. That keeps monsters that spawn together from all searching in the
    // same frame.
    if (owner.m_bRandomSearchInterval) wait -= GetRandomFloat(0, m_fSearchInterval);
    m_nNextSearch = g_pServer->Milliseconds() + ToMilliseconds(wait);
}

BehaviorStatus AgroTargetFinder::Tick(AIObjectControllerEx& controller) {
    const std::uint32_t now = g_pServer->Milliseconds();
    // The signed difference still works when the millisecond counter wraps: with the search due at
    // 4294967290 and the counter at 10, it is 16, so the search is due.
    if (static_cast<std::int32_t>(now - m_nNextSearch) < 0) return BehaviorStatus::Running;
    // Moved on before the target is looked at, so a monster that loses its target just after this
    // waits for the rest of the interval.
    m_nNextSearch = now + ToMilliseconds(m_fSearchInterval);
    if (controller.HasTarget() && !controller.m_bReSearchWithTarget) return BehaviorStatus::Running;

    const auto pick = [&]() -> BaseClass* {
        switch (controller.GetAgroType()) {
            case kAgroRandom: return PickRandom(controller);
            case kAgroFar: return PickFarthest(controller);
            case kAgroNear: return PickNearest(controller);
            case kAgroMostDamage: return PickMostDamage(controller);
            case kAgroMostHP: return PickMostHealth(controller);
            case kAgroLeastHP: return PickLeastHealth(controller);
            default: return nullptr;
        }
    };
    const BaseClass* const target = pick();
    m_Candidates.clear();
    // When nobody is picked, the present target stays; a search never clears it.
    if (target) controller.SetTarget(target->m_hObject, kTargetFoundBySearch);
    return BehaviorStatus::Running;
}

int AgroTargetFinder::CollectCandidates(AIObjectControllerEx& controller) {
    // Until it has had a target, the monster notices only what is in range. Afterwards distance no
    // longer matters: every living character that can be targeted is a candidate, and the search
    // area is not asked.
    if (!controller.m_bHadTarget) return CollectInRange(controller);
    m_Candidates.clear();
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && character->IsAlive() && character->CanBeTargeted()) m_Candidates.push_back(character);
    return static_cast<int>(m_Candidates.size());
}

/// The engine is only asked for what is no player: its lists take memory.
int AgroTargetFinder::CollectInRange(AIObjectControllerEx& controller) {
    m_Candidates.clear();
    const LTVector centre = controller.GetOwnerPosition();
    const float range = controller.GetSearchRange();
    const auto add = [&](HOBJECT object) {
        if (BaseClass* const candidate = AcceptCandidate(controller, object)) m_Candidates.push_back(candidate);
    };
    // Players are taken from the character slots and compared by squared distance, which saves the
    // root. Their bit is then removed from the mask, so the engine doesn't deliver them a second
    // time.
    if (m_nKindMask & kFindPlayers)
        for (CCharacter* const character : g_pCharacterMgr->GetSlots())
            if (character && VectorDistanceSqr(character->GetPosition(), centre) <= range * range)
                add(character->m_hObject);
    if (const std::uint32_t others = m_nKindMask & ~kFindPlayers)
        for (const HOBJECT object : g_pServer->ObjectsInSphere(centre, range, others)) add(object);
    return static_cast<int>(m_Candidates.size());
}

BaseClass* AgroTargetFinder::AcceptCandidate(AIObjectControllerEx& controller, HOBJECT object) {
    if (!HasObjectKindFlags(kKindPlayer, object)) return nullptr;
    CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(object);
    const bool fits = character && character->IsAlive() && character->CanBeTargeted() &&
                      !character->IsComputerPlayer() && controller.IsInSearchArea(character->GetPosition());
    return fits ? character : nullptr;
}

BaseClass* AgroTargetFinder::PickRandom(AIObjectControllerEx& controller) {
    const int count = CollectCandidates(controller);
    // The upper bound is included, hence count - 1; an empty list must not get here, as 0 to -1 is
    // no range.
    return count > 0 ? m_Candidates[static_cast<std::size_t>(GetRandomInt(0, count - 1))] : nullptr;
}

/// `isBetter` compares the squares of two distances.
template <class Compare>
BaseClass* AgroTargetFinder::PickByDistance(AIObjectControllerEx& controller, float bestDistance, Compare isBetter) {
    CollectCandidates(controller);
    const LTVector position = controller.GetOwnerPosition();
    BaseClass* best = nullptr;
    for (BaseClass* const candidate : m_Candidates) {
        const float distance = VectorDistanceSqr(position, PositionOf(*candidate));
        if (!isBetter(distance, bestDistance)) continue;
        best = candidate;
        bestDistance = distance;
    }
    return best;
}

BaseClass* AgroTargetFinder::PickFarthest(AIObjectControllerEx& controller) {
    // Starting at 0 with greater-or-equal, even a candidate at the very same place is accepted,
    // and of two at equal distance the later one wins.
    return PickByDistance(controller, 0, std::greater_equal());
}

BaseClass* AgroTargetFinder::PickNearest(AIObjectControllerEx& controller) {
    // The limit is a square, so candidates beyond about 31623 units are not picked. Of two at
    // equal distance the first one stays.
    return PickByDistance(controller, 1e9f, std::less());
}

BaseClass* AgroTargetFinder::PickMostDamage(AIObjectControllerEx& controller) {
    const int count = CollectCandidates(controller);
    CCharacter* best = nullptr;
    std::uint32_t mostDamage = 0;
    for (const BaseClass* const candidate : m_Candidates) {
        CCharacter* const character = ToCharacter(candidate);
        if (!character) continue;
        const auto damage = static_cast<std::uint32_t>(controller.GetDamageBy(character->m_hObject));
        // As the count starts at 0, someone who has done no damage is never the best.
        if (damage <= mostDamage) continue;
        best = character;
        mostDamage = damage;
    }
    // If nobody has done damage, a monster with a target gets null and so keeps it, while one
    // without a target takes a random candidate rather than stand idle.
    if (best || count == 0 || controller.HasTarget()) return best;
    return ToCharacter(m_Candidates[static_cast<std::size_t>(GetRandomInt(0, count - 1))]);
}

BaseClass* AgroTargetFinder::PickMostHealth(AIObjectControllerEx& controller) {
    CollectCandidates(controller);
    const CCharacter* const present = controller.GetTargetCharacter();
    CCharacter* best = nullptr;
    int mostHealth = -10000;
    for (const BaseClass* const candidate : m_Candidates) {
        CCharacter* const character = ToCharacter(candidate);
        // A present target is given up only for someone with strictly more health, which also
        // rules out the target itself: at 80, a candidate with 80 is passed over and one with 120
        // is taken.
        if (!character || (present && character->m_nHealth <= present->m_nHealth)) continue;
        const bool isEqual = best && character->m_nHealth == mostHealth;
        // A tie is settled by a coin for each newcomer, which favours the later ones: of three
        // with equal health, the last is chosen half of the time and the other two a quarter each.
        if (character->m_nHealth <= mostHealth && !(isEqual && TossCoin())) continue;
        best = character;
        mostHealth = character->m_nHealth;
    }
    return best;
}

BaseClass* AgroTargetFinder::PickLeastHealth(AIObjectControllerEx& controller) {
    CollectCandidates(controller);
    const CCharacter* const present = controller.GetTargetCharacter();
    CCharacter* best = nullptr;
    int leastHealth = 2000000000;
    for (const BaseClass* const candidate : m_Candidates) {
        CCharacter* const character = ToCharacter(candidate);
        // The mirror of PickMostHealth: only someone with strictly less health than the present
        // target can replace it.
        if (!character || (present && character->m_nHealth >= present->m_nHealth)) continue;
        const bool isEqual = best && character->m_nHealth == leastHealth;
        if (character->m_nHealth >= leastHealth && !(isEqual && GetRandomUpTo(1000) < 500)) continue;
        best = character;
        leastHealth = character->m_nHealth;
    }
    return best;
}

DezivIdovurAgroFinder::DezivIdovurAgroFinder(std::uint32_t kindMask) { m_nKindMask = kindMask; }

// Stays with the range even after a first target, because the base would then list characters only
// and lose the cores and towers.
int DezivIdovurAgroFinder::CollectCandidates(AIObjectControllerEx& controller) { return CollectInRange(controller); }

BaseClass* DezivIdovurAgroFinder::AcceptCandidate(AIObjectControllerEx& controller, HOBJECT object) {
    if (BaseClass* const player = AgroTargetFinder::AcceptCandidate(controller, object)) return player;
    BaseClass* candidate = nullptr;
    if (HasObjectKindFlags(kKindCore, object)) {
        auto* const core = FindObject<AI3DefenseCore>(object);
        if (core && IsCoreOfStage(*core) && core->GetHealth() > 0) candidate = core;
    } else if (HasObjectKindFlags(kKindRideTower, object)) {
        AIRideTower* const tower = FindRideTower(object);
        // A tower counts only while someone rides it and it has health left; an empty one is
        // ignored.
        if (tower && tower->m_nState == AIRideTower::kRidden && tower->m_fHealth > 0) candidate = tower;
    }
    // The base has tested the search area for players only, so it is tested here for the other
    // kinds.
    return candidate && controller.IsInSearchArea(PositionOf(*candidate)) ? candidate : nullptr;
}

DezivIdovurAgroChaser::~DezivIdovurAgroChaser() = default;

void DezivIdovurAgroChaser::Start() {
    // Both clocks start now, so the first walking order comes one full move interval after the
    // start.
    m_nLastMove = m_nLastStopCheck = g_pServer->Milliseconds();
    m_bMayStop = true;
}

void DezivIdovurAgroChaser::Update(AIObjectControllerEx& controller, bool checkStop) {
    const std::uint32_t now = g_pServer->Milliseconds();
    if (!checkStop) {
        m_bMayStop = true;
    } else if (now - m_nLastStopCheck >= ToMilliseconds(m_fStopCheckInterval)) {
        m_nLastStopCheck = now;
        // The answer is kept until the next check, so between two checks the monster acts on the
        // last one.
        m_bMayStop = controller.MayStopAtTarget();
    }
    if (!controller.HasTarget()) return;

    // With an attack range of 40 and a body radius of 60 the reach is 60, so a large monster
    // doesn't push on into a target that its body already touches.
    const float reach = std::max(controller.GetCurrentAttackRange(), controller.GetOwner()->m_fBodyRadius);
    const LTVector target = controller.GetTargetPosition();
    // Within reach but not allowed to stop, it goes on walking through the branch below.
    if (m_bMayStop && VectorDistanceSqr(controller.GetOwnerPosition(), target) <= reach * reach) {
        controller.StopOwner();
    } else if (now - m_nLastMove >= ToMilliseconds(m_fMoveInterval)) {
        // Only a walking order moves this clock. After a stop that outlasts the interval, the
        // monster follows at once when the target steps out of reach.
        m_nLastMove = now;
        controller.MoveToward(target, true);
    }
}
