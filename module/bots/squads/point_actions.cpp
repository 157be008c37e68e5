/*
 * Decides what a squad does at the points of its route and how its leader sets out for the next
 * one. ActAtPoint works through the steps for a point that he is near, which add actions to the
 * squad's think or send events to the command. SetAction starts the next leg when he is idle, with
 * a jump or a move. They share m_vLastPlace and m_Still: the first restarts the timer when he has
 * moved, the second stops him when it has run out.
 */
#include "bots/squads/point_actions.h"

#include "bots/bot_points.h"
#include "bots/squads/actions.h"
#include "bots/squads/squad.h"
#include "bots/squads/squad_bot.h"
#include "bots/squads/squad_match.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "world/district.h"

#include <optional>

// ---- Points, jumps and the bomb

NearPoints::NearPoints(const LTVector& place)
    : flag(AIBotPointManagerEx::GetInstance().FindNearestFlagPoint(place)),
      jump(AIBotPointManagerEx::GetInstance().FindNearestJumpPoint(place)) {
    // The jump point is dropped only when the flag point is strictly nearer; at equal distance
    // both stay.
    if (flag && jump && VectorDistance(flag->GetPosition(), place) < VectorDistance(jump->GetPosition(), place))
        jump = nullptr;
}

JumpAhead JumpToNextPoint(CSquadAIServerObject& squad, const AIBotPointFlag& from) {
    constexpr float kReach = 500;
    const LTVector place = squad.GetLeaderPosition();
    SquadPathList& route = squad.GetRoute();
    route.AdvanceFrom(place);
    // While the route still names the point that he jumps from, the one behind it is the goal. At
    // the last point the index stays.
    if (route.CurrentPointId() == from.id && route.GetCurrentIndex() + 1 < route.GetPointCount())
        route.SetCurrentIndex(route.GetCurrentIndex() + 1);
    auto& points = AIBotPointManagerEx::GetInstance();
    const int id = route.CurrentPointId();
    const AIBotPointFlag* next = points.FindJumpPoint(id);
    if (!next) next = points.FindFlagPoint(id);
    if (!next) return JumpAhead::None;
    const LTVector goal = next->GetPosition();
    if (HorizontalDistance(place, goal) >= kReach) return JumpAhead::OutOfReach;
    // Only a higher goal is jumped to. For one that is level or lower the caller goes on to an
    // ordinary move.
    if (!(goal.y > from.GetPosition().y) || !squad.GetBot()) return JumpAhead::None;
    squad.GetBot()->JumpLeaderTo(goal);
    return JumpAhead::Jumps;
}

bool HurryToC4(CSquadAIServerObject& squad) {
    constexpr float kNear = 1000;
    LTVector place;
    if (IsC4Planted()) {
        place = g_pExplosive->m_vPosition;
    } else {
        // A dropped C4 concerns only the squad that is sent for it, a planted one any squad that
        // asks.
        const CWeapon* const bomb = squad.GetOrder() == kOrderFetchC4 ? FindDroppedC4() : nullptr;
        if (!bomb) return false;
        place = bomb->m_vDropPosition;
    }
    // False leaves the move style to the flag point: at 1500 from the C4 he runs, at 900 the point
    // decides again.
    if (VectorDistance(squad.GetLeaderPosition(), place) < kNear) return false;
    if (squad.IsLeaderRandomJumpOn()) squad.SetLeaderRandomJump(false, 0);
    if (squad.GetLeaderMoveStyle() != BotStance::Run) squad.SetLeaderMoveStyle(BotStance::Run);
    return true;
}

namespace {

// ---- What a point is for. `flag` is the nearest one to the leader, null for none

void EnterSpecialZone(CSquadAIServerObject& squad) {
    if (CDistrictMgr::GetInstance().FindMarkedDistrictAt(squad.GetLeaderPosition()) != -1)
        squad.TellCommand(kSquadInSpecialZone);
}

bool StandsByHere(CSquadAIServerObject& squad, const AIBotPointFlag* flag) {
    constexpr int kStraightOn = 2;  // points of a way that leads past no other
    if (squad.GetThink().Does(kSquadActionStandBy, kSquadActionPlantC4, kSquadActionGrenade, kSquadActionReleaseC4) ||
        IsOneOf(squad.GetOrder(), kOrderCarryC4, kOrderNextStep, kOrderDefuse, kOrderFallback, kOrderFetchC4,
                kOrderNearestSite, kOrderHunt) ||
        IsOneOf(squad.GetSubState(), kSquadSupports, kSquadChases) || squad.GetRoute().IsEmpty() ||
        squad.GetRoute().GetPointCount() == kStraightOn || !squad.IsAtLastPathPoint() || !flag ||
        flag->coverLinks.empty())
        return false;
    // One roll serves both chances. With an eagerness of 30 and a flag chance of 50, a 20 passes
    // by the first, a 40 by the second, and a 60 goes on.
    const int roll = GetRandomUpTo(100);
    return roll < squad.GetEagerness() || roll <= flag->GetChance(AIBotPointFlag::kStandByChance);
}

void StandBy(CSquadAIServerObject& squad) {
    // Told before m_nVisits is read, since that number chooses the spot; at -1 there is no
    // stand-by.
    squad.TellCommand(kSquadCountsVisit);
    const SquadPathList& route = squad.GetRoute();
    if (squad.m_nVisits == -1 || route.IsEmpty()) return;
    const AIBotPointCover* const spot = route.StandBySpotOf(route.PointIdAt(route.CurrentPoint()), squad.m_nVisits);
    if (!spot || spot->GetPosition() == LTVector{}) return;
    const int longest = IsOneOf(squad.GetOrder(), kOrderRoam, kOrderRoam1) ? 7 : 25, shortest = longest == 7 ? 3 : 5;
    squad.GetThink().AddStandBy(spot->GetPosition(), spot->GetRotation(), GetRandomInt(shortest, longest),
                                spot->crouch);
}

void ThrowGrenade(CSquadAIServerObject& squad, const AIBotPointFlag& flag) {
    const AIServerObject_Squad_Bot* const bot = squad.GetBot();
    // The added 1 makes a chance of 0 mean never: even a roll of 0 becomes 1 and fails. Each team
    // has its own chance, found by its number.
    if (GetRandomUpTo(100) + 1 > flag.GetChance(AIBotPointFlag::kGrenadeChance + squad.GetTeam()) || !bot ||
        !bot->HasGrenadeAmmo())
        return;
    constexpr int kSeconds = 2;
    squad.m_rGrenadeRotation = flag.GetRotation();
    squad.m_vGrenadeTarget = flag.GetPosition();
    squad.GetThink().AddGrenade(squad.m_vGrenadeTarget, kSeconds);
}

/// At the end of its way.
void AskForNextStep(CSquadAIServerObject& squad) {
    // What is still to be done here comes first; a new order now would lead the squad away from
    // it.
    if (squad.GetThink().Does(kSquadActionGrenade, kSquadActionStandBy, kSquadActionPlantC4) ||
        IsOneOf(squad.GetOrder(), kOrderFetchC4, kOrderDefuse))
        return;
    if (squad.GetOrder() == kOrderCarryC4)
        squad.TellCommand(kSquadNextStep);
    else
        squad.TellCommand(squad.GetOrder() == kOrderNextStep && IsC4Planted() ? kSquadHasPlanted : kSquadWantsOrder);
}

void PickUpC4(CSquadAIServerObject& squad) {
    AIServerObject_Squad_Bot* const bot = squad.GetBot();
    CWeapon* const bomb = bot ? FindDroppedC4() : nullptr;
    if (!bomb) return;
    bot->PickUpWeapon(*bomb);
    // The slot shows whether he really got it. If not, the command hears nothing and the next call
    // tries again.
    if (bot->GetWeaponSlotItem(kTargetSlotBomb) == kNoWeapon) return;
    squad.m_nReplanCountdown = GetRandomInt(1, 2);
    squad.TellCommand(kSquadTookC4);
    squad.m_bCarriesC4 = true;
}

}  // namespace

/// Each step may bring a new order, which the next ones go by.
void CPointAction_SquadEvaluator::ActAtPoint(CSquadAIServerObject& squad) {
    constexpr float kNear = 500, kStays = 10;
    constexpr std::uint32_t kStandsStill = 2000;  // ms
    const LTVector place = squad.GetLeaderPosition(), point = squad.GetRoute().CurrentPoint();
    if (HorizontalDistance(place, point) > kNear) return;
    // True once for each change of point. The steps without it are repeated on every call while he
    // is near.
    const bool isNew = HorizontalDistanceSqr(std::exchange(m_vLastPoint, point), point) > 0;
    // Measured from where the timer last started, not from call to call, so slow progress adds up
    // and restarts it too.
    if (HorizontalDistance(place, m_vLastPlace) > kStays) {
        m_vLastPlace = place;
        m_Still.Start(kStandsStill);
    }

    const AIBotPointFlag* const flag = AIBotPointManagerEx::GetInstance().FindNearestFlagPoint(place);
    // Asked anew each time, because an event sent by an earlier step can change the route or the
    // sub-state.
    const auto isAtEnd = [&squad] { return !squad.IsInAttackSubState() && squad.IsAtLastPathPoint(); };
    if (isNew && !squad.IsInAttackSubState()) EnterSpecialZone(squad);
    if (squad.GetTeam() == 1 && squad.GetOrder() == kOrderNearestSite && squad.IsAtPenultimatePathPoint())
        squad.TellCommand(kSquadFoundPlantedC4);
    if (isNew && !squad.IsInAttackSubState() && StandsByHere(squad, flag)) StandBy(squad);
    if (isNew && !squad.IsInAttackSubState() && flag && !squad.GetRoute().IsEmpty()) ThrowGrenade(squad, *flag);
    if (isAtEnd()) AskForNextStep(squad);
    // Looked at after AskForNextStep, so a squad that was just given another order doesn't plant.
    if (isAtEnd() && squad.GetTeam() == 0 && squad.GetOrder() == kOrderNextStep && !IsC4Planted() && flag)
        squad.GetThink().AddPlantC4();
    // Unlike planting, this isn't held back by an attack sub-state.
    if (squad.GetTeam() != 0 && squad.GetOrder() == kOrderDefuse && squad.IsAtLastPathPoint() && flag &&
        flag->plantLink)
        squad.GetThink().AddReleaseC4();
    if (squad.GetOrder() == kOrderFetchC4) PickUpC4(squad);
    if (isNew && squad.GetSubState() == kSquadSupports) squad.TellCommand(kSquadPersists);
}

// ---- The next leg

namespace {

/// In some places it keeps its eyes on where enemies come from.
void ChooseFacing(const CSquadAIServerObject& squad, AIServerObject_Squad_Bot& bot) {
    LTRotation rotation;
    const bool holds = CDistrictMgr::GetInstance().GetSideRotationAt(squad.GetTeam(), bot.GetPosition(), rotation);
    if (holds) bot.LookAlong(GetRotationForward(rotation));
    // Set in both cases, so that a hold from an earlier leg ends where the district asks for none.
    bot.GetMoveController().SetHoldFacing(holds);
}

void ChooseMoveStyle(CSquadAIServerObject& squad, const AIBotPointFlag& flag) {
    const int next = squad.GetRoute().CurrentPointId();
    const BotPointAction action = flag.ChooseAction(squad.GetTeam(), squad.m_nBotKind, GetRandomUpTo(100), next);
    const bool jumps = action == kBotActionMove;
    squad.SetLeaderRandomJump(jumps, jumps ? flag.GetMoveWeight(next) : 0);
    // Apart from the jumping one, an action's number is that of a stance. When he jumps, the
    // stance stays as it was.
    if (!jumps) squad.SetLeaderMoveStyle(static_cast<BotStance>(action));
}

}  // namespace

void CPointAction_SquadEvaluator::SetAction(CSquadAIServerObject& squad) {
    constexpr float kThere = 10;
    AIServerObject_Squad_Bot* const bot = squad.GetBot();
    if (!bot) return;
    const LTVector place = bot->GetPosition();
    m_Still.Update(g_pServer->Milliseconds());
    // A move that never ends would keep him from being idle, and the check below would then never
    // let a new leg start.
    if (m_Still.m_bDone && HorizontalDistance(place, m_vLastPlace) < kThere) squad.StopLeader();
    SquadPathList& route = squad.GetRoute();
    if (squad.GetThink().Does(kSquadActionPlantC4, kSquadActionMove, kSquadActionStandBy, kSquadActionReleaseC4,
                              kSquadActionGrenade) ||
        squad.IsInAttackSubState() || bot->GetMoveController().IsJumping() || !bot->GetMoveController().IsIdle() ||
        route.IsEmpty())
        return;

    const NearPoints near(place);
    if (near.jump) {
        squad.SetLeaderRandomJump(false, 0);
        // Until the landing has settled nothing is begun, and a later call tries again. Without a
        // jump it falls through to a walk.
        if (!bot->IsLandingSettled() || JumpToNextPoint(squad, *near.jump) == JumpAhead::Jumps) return;
    }
    if (!near.flag) return;
    const LTVector point = route.CurrentPoint();
    // The route moves on only from a point that he has reached, or from one at the origin, which
    // counts as unset. Otherwise he heads for the same point again, as after a fight.
    if (HorizontalDistance(place, point) <= kThere || HorizontalDistance(point, {}) == 0) route.AdvanceFrom(place);
    squad.GetThink().AddMove(route.CurrentPoint());
    squad.GetThink().Process();
    ChooseFacing(squad, *bot);
    // When HurryToC4 returns true it has already made him run, and the flag point's choice would
    // undo that.
    if (!HurryToC4(squad)) ChooseMoveStyle(squad, *near.flag);
}
