/*
 * Carries out a squad leader's orders as a list of timed actions, where the plan processes its
 * front action and a composite does the same with its own parts. New actions go in at the front,
 * so they run first, and an older one that hasn't been ended goes on after them. Ending an action
 * only marks it; a later ProcessSubActions takes it out and calls its Terminate. An action that
 * can't go on tells the command, which may change the plan within that call, so the code must
 * expect the list to differ afterwards.
 */
#include "bots/squads/actions.h"

#include "bots/animation.h"
#include "bots/bot_points.h"
#include "bots/jump.h"
#include "bots/squads/point_actions.h"
#include "bots/squads/squad.h"
#include "bots/squads/squad_bot.h"
#include "bots/squads/squad_match.h"
#include "equipment/explosive.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/math.h"
#include "shell/random.h"
#include "world/district.h"

#include <algorithm>
#include <utility>

namespace {

bool IsOver(TimeController& timer) {
    timer.Update(g_pServer->Milliseconds());
    return timer.m_bDone;
}

void StartSeconds(TimeController& timer, int seconds) { timer.Start(static_cast<std::uint32_t>(seconds) * 1000); }

/// Back to its way, unless it fights.
void GoOnAlongRoute(CSquadAIServerObject& squad) {
    // The route follows the leader's place even during a fight; only the movement waits until the
    // fight is over.
    squad.GetRoute().AdvanceFrom(squad.GetLeaderPosition());
    if (!squad.IsInAttackSubState()) squad.MoveLeaderTo(squad.GetRoute().CurrentPoint(), false);
}

/// To the next point of the squad's way.
class CAction_SquadMove : public CAction {
public:
    CAction_SquadMove(CSquadAIServerObject& squad, const LTVector& target)
        : CAction(kSquadActionMove, squad), m_vTarget(target) {}

private:
    void Activate() override {
        constexpr int kLongest = 10, kGetsGoing = 2;
        StartSeconds(m_Timer, kLongest);
        StartSeconds(m_StuckTimer, kGetsGoing);
        // A zero vector stands for no target. Giving up here ends the action before its first
        // step, as Process looks at the status again after Activate.
        if (m_vTarget == LTVector{})
            GiveUp();
        else
            m_Squad.MoveLeaderTo(m_vTarget, false);
    }
    void Step() override {
        const LTVector place = m_Squad.GetLeaderPosition();
        // Standing means exactly the same position as in the step before. It counts only once two
        // seconds have passed, so a leader who has yet to set off isn't given up.
        const bool stands = std::exchange(m_vLastPlace, place) == place;
        if (IsOver(m_StuckTimer) && stands) return GiveUp();
        // Points on the way count as reached from 350 units, the last one only from 100, because
        // there the squad acts at the point instead of passing it.
        const float reach = m_Squad.IsAtLastPathPoint() ? 100 : 350;
        if (HorizontalDistance(place, m_vTarget) <= reach && !m_Squad.GetRoute().IsEmpty()) TakeNextLeg(place);
        // The next leg may have ended this action already. Without the first test a second GiveUp
        // would ask the command for one more order.
        if (!HasEnded() && IsOver(m_Timer)) GiveUp();
    }
    void GiveUp() {
        // Ends before it tells the command: new actions may be planned within that call, and
        // Does() must no longer see this one as under way.
        End();
        m_Squad.TellCommand(kSquadWantsOrder);
    }
    void TakeNextLeg(const LTVector& place) {
        constexpr float kAtJumpPoint = 150;
        const NearPoints near(place);
        if (near.jump) {
            // The reach of 350 is too far for a jump. At 300 units from the target the leader just
            // walks on, and the jump is tried once it is within 150.
            if (HorizontalDistance(place, m_vTarget) > kAtJumpPoint) return;
            switch (JumpToNextPoint(m_Squad, *near.jump)) {
                case JumpAhead::Jumps: return End();
                case JumpAhead::OutOfReach: return GiveUp();
                // Nothing to jump to, so the point is treated like an ordinary one below.
                case JumpAhead::None: break;
            }
        }
        if (!near.flag) return;
        m_Squad.GetRoute().AdvanceFrom(place);
        // At the end of the route the evaluator plans what to do there; before it, the leader
        // simply heads for the next point.
        if (m_Squad.IsAtLastPathPoint()) {
            m_Squad.GetThink().Arbitrate();
        } else {
            HurryToC4(m_Squad);
            m_Squad.MoveLeaderTo(m_Squad.GetRoute().CurrentPoint(), false);
        }
        // Marks this action alone, so what Arbitrate has put in front of it stays in the plan.
        End();
    }

    const LTVector m_vTarget;
    LTVector m_vLastPlace;
    TimeController m_Timer, m_StuckTimer;
};

// ---- Standing by

class CAction_SquadMoveBot : public CAction {
public:
    CAction_SquadMoveBot(SquadActionKind kind, CSquadAIServerObject& squad, const LTVector& target, bool crouch)
        : CAction(kind, squad), m_vTarget(target), m_bCrouch(crouch) {}

private:
    void Activate() override {
        constexpr int kLongest = 5;
        StartSeconds(m_Timer, kLongest);
        m_Squad.MoveLeaderTo(m_vTarget, false);
    }
    void Step() override {
        constexpr float kThere = 50;
        // Within 50 units or after five seconds, whichever comes first. The bot stops and takes
        // its pose in both cases, even short of the place.
        if (HorizontalDistance(m_Squad.GetLeaderPosition(), m_vTarget) > kThere && !IsOver(m_Timer)) return;
        End();
        AIServerObject_Squad_Bot* const bot = m_Squad.GetBot();
        if (!bot) return;
        bot->GetMoveController().Stop();
        if (bot->GetAnimation()) bot->GetAnimation()->PlayIdle(m_bCrouch, true);
    }

    const LTVector m_vTarget;
    const bool m_bCrouch;
    TimeController m_Timer;
};

// Keeps the squad guarding for some seconds. Terminate clears the sub-state only if it is still
// the guarding one, since a fight may have set another in the meantime.
class CAction_SquadGuard : public CAction {
public:
    CAction_SquadGuard(SquadActionKind kind, CSquadAIServerObject& squad, const LTRotation& rotation, int seconds)
        : CAction(kind, squad), m_rRotation(rotation), m_nSeconds(seconds) {}

    void Terminate() override {
        if (m_Squad.GetSubState() == kSquadGuards) m_Squad.SetSubState(kSquadSubStateNone);
    }

private:
    void Activate() override {
        StartSeconds(m_Timer, m_nSeconds);
        // The command answers by writing the current phase into m_nPhase, so this has to come
        // before the test below.
        m_Squad.TellCommand(kSquadWantsPhase);
        const std::uint16_t district = CDistrictMgr::GetInstance().FindDistrictAt(m_Squad.GetLeaderPosition());
        if (district != CDistrictMgr::kNoDistrict && m_Squad.m_nPhase <= 0) {
            // Inside a district with a phase of 0 or less the leader only stops. Elsewhere or
            // later it guards, unless its order is the next step or defusing: then it does
            // neither.
            m_Squad.StopLeader();
        } else if (!IsOneOf(m_Squad.GetOrder(), kOrderNextStep, kOrderDefuse)) {
            m_Squad.SetSubState(kSquadGuards);
            m_Squad.m_rGuardRotation = m_rRotation;
            m_Squad.m_nSwayInterval = static_cast<std::uint32_t>(GetRandomInt(100, 200));
        }
    }
    void Step() override {
        if (IsOver(m_Timer)) End();
    }

    const LTRotation m_rRotation;
    const int m_nSeconds;
    TimeController m_Timer;
};

// Walks to a place and then guards it.
class CAction_SquadStandBy : public CAction_Composite {
public:
    CAction_SquadStandBy(CSquadAIServerObject& squad, const LTVector& position, const LTRotation& rotation, int seconds,
                         bool crouch)
        : CAction_Composite(kSquadActionStandBy, squad) {
        // Parts go in at the front, so the last one added runs first: the walk, then the guard,
        // whose seconds begin only when the walk is over.
        AddSubAction(std::make_unique<CAction_SquadGuard>(m_eKind, squad, rotation, seconds));
        AddSubAction(std::make_unique<CAction_SquadMoveBot>(m_eKind, squad, position, crouch));
    }

    void Terminate() override {
        // Ending only marks the parts. Their Terminate runs in the call after it, and without that
        // the squad would stay in the guarding state when this action is destroyed.
        EndAllSubActions();
        ProcessSubActions();  // it guards no longer
        m_Squad.GetRoute().AdvanceFrom(m_Squad.GetLeaderPosition());
    }

private:
    void Activate() override {
        // Covers walk and guard together: a guard of 40 seconds would still end after 30.
        constexpr int kLongest = 30;
        StartSeconds(m_Timer, kLongest);
    }
    void Step() override {
        if (ProcessSubActions() != ACTION_ACTIVE || IsOver(m_Timer)) End();
    }

    TimeController m_Timer;
};

// ---- A grenade

class CAction_SquadGrenade : public CAction {
public:
    CAction_SquadGrenade(CSquadAIServerObject& squad, const LTVector& target, int seconds)
        : CAction(kSquadActionGrenade, squad), m_vTarget(target), m_nSeconds(seconds) {}

    void Terminate() override {
        GoOnAlongRoute(m_Squad);
        if (!m_Squad.IsInAttackSubState()) m_Squad.EndLeaderGrenade();
    }

private:
    void Activate() override {
        const AIBotPointFlag* const point = AIBotPointManagerEx::GetInstance().FindNearestFlagPoint(m_vTarget);
        // The chance is stored by team, as an offset from kGrenadeChance. With 0 for this team, or
        // no point at all, the squad asks for another order and never sets off.
        if (!point || point->GetChance(AIBotPointFlag::kGrenadeChance + m_Squad.GetTeam()) == 0) {
            End();
            m_Squad.TellCommand(kSquadWantsOrder);
            return;
        }
        StartSeconds(m_Timer, m_nSeconds);
        m_Squad.MoveLeaderTo(m_vTarget, false);
    }
    void Step() override {
        constexpr float kThere = 151;
        // Being there doesn't end the action: the throw is requested again in each step within 151
        // units until the time is up.
        if (IsOver(m_Timer))
            End();
        else if (VectorDistance(m_Squad.GetLeaderPosition(), m_vTarget) <= kThere)
            m_Squad.ThrowLeaderGrenade();
    }

    const LTVector m_vTarget;
    const int m_nSeconds;
    TimeController m_Timer;
};

// ---- The bomb

/// To a place where the leader does something with the bomb.
class MoveToBombSite : public CAction {
public:
    using Work = void (AIServerObject_Squad_Bot::*)();

    MoveToBombSite(SquadActionKind kind, CSquadAIServerObject& squad, const LTVector& target, float reach, int seconds,
                   Work work)
        : CAction(kind, squad), m_vTarget(target), m_fReach(reach), m_nSeconds(seconds), m_Work(work) {}

private:
    void Activate() override {
        StartSeconds(m_Timer, m_nSeconds);
        m_Squad.MoveLeaderTo(m_vTarget, m_eKind == kSquadActionReleaseC4);
    }
    void Step() override {
        AIServerObject_Squad_Bot* const bot = m_Squad.GetBot();
        // A jump may take it past the place: it comes back. The site may be narrow: who plants goes on to its middle.
        const bool isThere = bot && bot->GetJump()->IsOnLand() &&
                             HorizontalDistance(bot->GetPosition(), m_vTarget) <= m_fReach &&
                             (m_eKind == kSquadActionReleaseC4 || bot->GetMoveController().IsIdle());
        // While it is on its way it waits. Without a bot or out of time it ends with no work done;
        // only an arrival goes on to stop the leader and start the work.
        if (!isThere && bot && !IsOver(m_Timer)) return;
        End();
        if (!isThere) return;
        m_Squad.StopLeader();
        (bot->*m_Work)();
    }

    const LTVector m_vTarget;
    const float m_fReach;
    const int m_nSeconds;
    const Work m_Work;
    TimeController m_Timer;
};

// Takes the bomb to the site and plants it. The guard behind the walk keeps the composite going
// for 10 to 12 seconds, in which the planting can finish.
class CAction_SquadPlantC4 : public CAction_Composite {
public:
    CAction_SquadPlantC4(CSquadAIServerObject& squad, int seconds)
        : CAction_Composite(kSquadActionPlantC4, squad), m_nSeconds(seconds) {}

private:
    void Activate() override {
        constexpr float kThere = 150;
        constexpr int kLongestWay = 10;
        StartSeconds(m_Timer, m_nSeconds);
        AddSubAction(std::make_unique<CAction_SquadGuard>(m_eKind, m_Squad, LTRotation{}, GetRandomInt(10, 12)));
        const AIServerObject_Squad_Bot* const bot = m_Squad.GetBot();
        const AIBotPointFlag* const site = FindSitePoint(m_Squad.m_nSite);
        // If the bot, the site or the bomb is missing, only the guard is added, and Step sends the
        // squad on when it ends.
        if (bot && site && bot->GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon)
            AddSubAction(std::make_unique<MoveToBombSite>(m_eKind, m_Squad, site->plantLink->GetPosition(), kThere,
                                                          kLongestWay, &AIServerObject_Squad_Bot::StartPlantC4));
        m_Squad.TellCommand(kSquadPlants);
    }
    void Step() override {
        const bool isDone = ProcessSubActions() != ACTION_ACTIVE || IsOver(m_Timer);
        // Goes on only while parts are active, time is left, nothing is planted and the bot lives.
        // If it ends with the bot alive and no C4 planted, the leader is made to move on.
        if (!isDone && !IsC4Planted() && m_Squad.IsBotAlive()) return;
        End();
        if (!IsC4Planted() && m_Squad.IsBotAlive()) m_Squad.GetBot()->ForceLeaderSquadMove();
    }

    const int m_nSeconds;
    TimeController m_Timer;
};

// Takes the leader to the planted C4 and starts to defuse it. The 20 seconds of the composite
// include the walk, so they are up before a guard of 20 to 25 that starts after it.
class CAction_SquadReleaseC4 : public CAction_Composite {
public:
    CAction_SquadReleaseC4(CSquadAIServerObject& squad, int seconds)
        : CAction_Composite(kSquadActionReleaseC4, squad), m_nSeconds(seconds) {}

private:
    void Activate() override {
        constexpr float kThere = 350;
        constexpr int kLongest = 20;
        StartSeconds(m_Timer, kLongest);
        const AIBotPointFlag* const site =
            g_pExplosive ? FindSitePoint(FindNearestSite(g_pExplosive->m_vPosition)) : nullptr;
        if (!site) return End();
        // As near as it gets from the site.
        const LTVector from = site->GetPosition(), bomb = g_pExplosive->m_vPosition;
        // The ray stays at the height of the site: with the site at y 10 and the bomb at (100, 40,
        // 300) it ends at (100, 10, 300). Where something solid is hit, the leader goes to that
        // point instead.
        const LTVector to{bomb.x, from.y, bomb.z};
        const auto wall = g_pServer->CastSegment(from, to, kCastObjects | kCastIgnoreNonSolid, RayFilterObjectType2);
        AddSubAction(std::make_unique<CAction_SquadGuard>(m_eKind, m_Squad, LTRotation{}, m_nSeconds));
        AddSubAction(std::make_unique<MoveToBombSite>(m_eKind, m_Squad, wall ? wall->point : to, kThere, kLongest,
                                                      &AIServerObject_Squad_Bot::StartDefuseC4));
    }
    void Step() override {
        if (ProcessSubActions() != ACTION_ACTIVE || IsOver(m_Timer) || !m_Squad.IsBotAlive()) End();
    }

    const int m_nSeconds;
    TimeController m_Timer;
};

}  // namespace

// ---- Actions and their parts

ActionStatus CAction::Process() {
    if (m_eStatus == ACTION_INACTIVE) {
        m_eStatus = ACTION_ACTIVE;
        Activate();
    }
    // Activate may have ended the action, so the status is tested again. Otherwise the first call
    // activates and steps in one go.
    if (m_eStatus == ACTION_ACTIVE) Step();
    return m_eStatus;
}

/// An action that ends may bring others in before it, and so may what has ended all of them.
ActionStatus CAction_Composite::ProcessSubActions() {
    const auto findEnded = [this] { return std::ranges::find_if(m_Actions, &CAction::HasEnded); };
    // The search starts anew each time, because Terminate may add or end other actions in this
    // list.
    for (auto place = findEnded(); place != m_Actions.end(); place = findEnded()) {
        // Leaves the list before its Terminate runs, so that a nested search can't find it a
        // second time.
        const std::unique_ptr<CAction> ended = std::move(*place);
        m_Actions.erase(place);
        ended->Terminate();
    }
    if (m_Actions.empty()) return ACTION_COMPLETED;
    const ActionStatus status = m_Actions.front()->Process();
    // When the walk of a stand-by ends, the guard still waits behind it, so the whole stays
    // active. Only a last remaining action passes on its own status.
    return m_Actions.size() > 1 ? ACTION_ACTIVE : status;
}

// ---- The plan

CAction_SquadThink::CAction_SquadThink(CSquadAIServerObject& squad) : CAction_Composite(kSquadActionThink, squad) {}
// Defined here because the header only declares the evaluator, and unique_ptr needs the complete
// type to delete it.
CAction_SquadThink::~CAction_SquadThink() = default;

void CAction_SquadThink::Step() {
    // A nested step could take out and delete an action whose own Process is still running.
    if (std::exchange(m_bSteps, true)) return;
    ProcessSubActions();
    m_bSteps = false;
}

void CAction_SquadThink::EnsureEvaluator() {
    if (!m_pEvaluator) m_pEvaluator = std::make_unique<CPointAction_SquadEvaluator>();
}

void CAction_SquadThink::Arbitrate() {
    // Without an evaluator, which EnsureEvaluator makes, there is nothing to plan with and the
    // call has no effect.
    if (!m_pEvaluator || std::exchange(m_bArbitrates, true)) return;
    m_pEvaluator->ActAtPoint(m_Squad);
    m_pEvaluator->SetAction(m_Squad);
    m_bArbitrates = false;
}

void CAction_SquadThink::AddMove(const LTVector& position) {
    AddSubAction(std::make_unique<CAction_SquadMove>(m_Squad, position));
}

void CAction_SquadThink::AddStandBy(const LTVector& position, const LTRotation& rotation, int seconds, bool crouch) {
    if (!Does(kSquadActionStandBy))
        AddSubAction(std::make_unique<CAction_SquadStandBy>(m_Squad, position, rotation, seconds, crouch));
}

void CAction_SquadThink::AddGrenade(const LTVector& position, int seconds) {
    if (Does(kSquadActionGrenade)) return;
    // The grenade replaces the whole plan. The others must be ended before it goes in, or it would
    // be ended with them.
    EndAllSubActions();
    AddSubAction(std::make_unique<CAction_SquadGrenade>(m_Squad, position, seconds));
}

void CAction_SquadThink::AddPlantC4() {
    // 30 seconds or more leave room for the 10 of the walk and up to 12 of the guard.
    if (!Does(kSquadActionPlantC4)) AddSubAction(std::make_unique<CAction_SquadPlantC4>(m_Squad, GetRandomInt(30, 35)));
}

void CAction_SquadThink::AddReleaseC4() {
    if (!Does(kSquadActionReleaseC4))
        AddSubAction(std::make_unique<CAction_SquadReleaseC4>(m_Squad, GetRandomInt(20, 25)));
}
