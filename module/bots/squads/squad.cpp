/*
 * Runs one squad: it holds the order, the route and the state of a fight, and steers the bot that
 * leads it. Start or one of the order methods sets order and route; Think then lets the plan work,
 * arbitrates when the plan has run out, and moves the leader during a fight or on guard. News from
 * the bot arrives in Notify and is either passed to the mediator or leads to a new arbitration.
 * The bot is looked up by its slot at each use, so the code has to cope with its absence.
 */
#include "bots/squads/squad.h"

#include "bots/bot_points.h"
#include "bots/controller.h"
#include "bots/squads/actions.h"
#include "bots/squads/squad_bot.h"
#include "bots/squads/squad_match.h"
#include "bots/table_agent.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"

#include <array>
#include <utility>

REGISTER_CLASS(CSquadAIServerObject);

namespace {

/// How a leader moves in a fight.
enum FightMove : int {
    kRushPast = 1,
    kKeepAway = 2,
    kStay = 3,
    kTurnLeft = 4,
    kTurnRight = 5,
    kCircle = 6,
};

}  // namespace

CSquadAIServerObject::CSquadAIServerObject() : m_pThink(std::make_unique<CAction_SquadThink>(*this)) {}
// Defined here because the header merely declares CAction_SquadThink, and unique_ptr needs the
// complete type to delete it.
CSquadAIServerObject::~CSquadAIServerObject() = default;

// ---- Its bot

void CSquadAIServerObject::AssignBot(AIServerObject_Squad_Bot& bot) {
    m_nBotSlot = bot.tCharacterIndex;
    AddColleague(bot);
}

void CSquadAIServerObject::LeaveBot() {
    // This has to come before the slot is cleared, since GetBot finds the bot by it.
    if (AIServerObject_Squad_Bot* const bot = GetBot()) RemoveColleague(*bot);
    m_nBotSlot = kNoPlayer;
}

AIServerObject_Squad_Bot* CSquadAIServerObject::GetBot() const {
    // A character of another kind in that slot gives null as well.
    return dynamic_cast<AIServerObject_Squad_Bot*>(GetCharacterInSlot(m_nBotSlot));
}

bool CSquadAIServerObject::IsBotAlive() const {
    const AIServerObject_Squad_Bot* const bot = GetBot();
    return bot && bot->IsAlive();
}

LTVector CSquadAIServerObject::GetLeaderPosition() const {
    AIServerObject_Squad_Bot* const bot = GetBot();
    return bot ? bot->GetPosition() : LTVector{};
}

// ---- Course

void CSquadAIServerObject::Start(int id, int team, int order, int site, int phase) {
    m_nTeam = team;
    m_bActive = true;
    m_nSquadId = id;
    m_nOrder = order;
    m_nSite = site;
    m_nTargetSlot = kNoPlayer;
    m_pThink->EnsureEvaluator();
    m_pThink->EndAllSubActions();
    // Without this, Build could go on with the group and route kept from the previous start.
    m_Route.ForgetChoice();
    m_Route.Build(GetLeaderPosition(), order, site, phase);
    if (m_Route.IsEmpty()) {
        m_Route.AppendUnique({});
        PrintLog(PrintLevel::Error, "[AIBOT] : Fail get path list");
    }
    StartAtNearestPoint();
    m_pThink->Arbitrate();
    m_nEagerness = GetRandomInt(1, 100);
    m_vLastPosition = GetLeaderPosition();
}

void CSquadAIServerObject::Update(float /*seconds*/) {
    if (IsTargetLost()) TellCommand(kSquadDisengages);
}

void CSquadAIServerObject::Think(float /*seconds*/) {
    // The plan goes first, so that the steps below act on the substate that it leaves.
    m_pThink->Process();
    if (m_pThink->IsEmpty()) m_pThink->Arbitrate();
    if (IsInAttackSubState()) MoveInFight();
    if (m_nSubState == kSquadGuards) Sway();
    if (m_nSubState != kSquadChases) return;
    const AIServerObject_Squad_Bot* const bot = GetBot();
    // A chase lasts m_nTrackTime ms, and the unsigned difference stays right when the clock wraps.
    // Afterwards the substate and the target are dropped, while the order and the way to the place
    // where the target was remain.
    if (!bot || g_pServer->Milliseconds() - m_nChaseStart <= static_cast<std::uint32_t>(bot->GetTuning().m_nTrackTime))
        return;
    SetSubState(kSquadSubStateNone);
    m_nTargetSlot = kNoPlayer;
}

void CSquadAIServerObject::ResetForRound() {
    m_bActive = m_bCarriesC4 = m_bSniper = false;
    SetSubState(kSquadSubStateNone);
}

void CSquadAIServerObject::Notify(int /*slot*/, int event) {
    // From ResetForRound to the next Start, news from the bot has no effect.
    if (!m_bActive) return;
    switch (event) {
        case kSquadBotEngages: return TellCommand(kSquadEngages);
        case kSquadBotDisengages: return TellCommand(kSquadDisengages);
        case kC4CarrierDied: return TellCommand(kSquadLostC4);
        case kSquadBotReevaluates: return TellCommand(kSquadReevaluates);
        case kSquadBotArrived: return m_pThink->Arbitrate();
        default: return;
    }
}

// ---- Orders

void CSquadAIServerObject::StartAtNearestPoint() { m_Route.SetCurrentIndex(m_Route.NearestIndex(GetLeaderPosition())); }

// The common frame for new orders: the old fight or chase, target, planned actions and way are
// dropped before buildRoute runs with the leader's position. A caller that wants a target or a
// substate has to set it afterwards.
template <class BuildRoute>
void CSquadAIServerObject::TakeOrder(int order, BuildRoute&& buildRoute) {
    m_nOrder = order;
    SetSubState(kSquadSubStateNone);
    m_nTargetSlot = kNoPlayer;
    m_pThink->EndAllSubActions();
    m_Route.Clear();
    buildRoute(GetLeaderPosition());
}

void CSquadAIServerObject::ReissueOrder(int order) {
    TakeOrder(order, [&](const LTVector& from) {
        // This comes before Build because m_nPhase is read there: 0 keeps to the route chosen
        // earlier, while any other value, such as the initial -1, draws a fresh one.
        TellCommand(kSquadWantsPhase);
        m_Route.Build(from, order, m_nSite, m_nPhase);
        StartAtNearestPoint();
    });
}

void CSquadAIServerObject::AssignOrderAt(int order, const LTVector& position) {
    TakeOrder(order, [&](const LTVector& from) { m_Route.BuildBetween(from, position); });
}

void CSquadAIServerObject::AssignOrderAtAppend(int order, const LTVector& position) {
    AssignOrderAt(order, position);
    m_Route.AppendUnique(position);
}

void CSquadAIServerObject::AssignOrderToC4Weapon(int order, const LTVector& position) {
    AssignOrderAt(order, position);
    const LTVector before = m_Route.SecondLastPoint(), last = m_Route.LastPoint();
    // The last point is dropped if it would lead past the weapon. With the point before at 0, the
    // last at 500 and the weapon at 300, 300 is less than 500, so the leader goes straight from 0
    // to 300 instead of to 500 and back.
    if (before != LTVector{} && VectorDistance(before, position) < VectorDistance(before, last)) m_Route.DropLast();
    m_Route.AppendUnique(position);
}

void CSquadAIServerObject::AssignDefuseOrder(int order, const LTVector& position) {
    // The way leads to the flag point of the nearest site, and to the position itself where there
    // is no such point.
    const AIBotPointFlag* const site = FindSitePoint(FindNearestSite(position));
    AssignOrderAt(order, site ? site->GetPosition() : position);
}

void CSquadAIServerObject::AssignOrderStraight(int order, const LTVector& position) {
    TakeOrder(order, [&](const LTVector& from) {
        m_Route.AppendUnique(from);
        m_Route.AppendUnique(position);
    });
}

bool CSquadAIServerObject::Pursue() {
    const AIServerObject_Squad_Bot* const bot = GetBot();
    // Set aside because AssignOrderAt clears m_nTargetSlot and the substate; both are set again
    // after it.
    const std::uint8_t slot = m_nTargetSlot;
    CCharacter* const target = GetCharacterInSlot(slot);
    // A higher m_nTrackChance makes a chase likelier: 30 accepts draws from 0 to 29, and 0 accepts
    // none.
    if (!bot || !target || bot->GetTuning().m_nTrackChance <= GetRandomInt(0, 100)) return false;
    // The way leads to where the target is now and doesn't follow it as it moves.
    AssignOrderAt(m_nOrder == kOrderDefuse ? kOrderFallback : m_nOrder, target->GetPosition());
    m_nTargetSlot = slot;
    SetSubState(kSquadChases);
    m_nChaseStart = g_pServer->Milliseconds();
    return true;
}

// ---- Fights

void CSquadAIServerObject::SetSubState(int subState) {
    m_nSubState = subState;
    AIServerObject_Squad_Bot* const bot = GetBot();
    // Other substates are just stored. A fight move also sends the bot into its attack, so it
    // reaches the controller on each call, even if the move is the same as before.
    if (!bot || !IsInAttackSubState()) return;
    if (subState == kStay) {
        bot->SetFollowUpAttack(kBotStateSquadStayAttack);
        StopLeader();
    } else {
        SetLeaderMoveStyle(BotStance::Run);
        bot->SetFollowUpAttack(kBotStateSquadMovingAttack);
    }
}

void CSquadAIServerObject::ChooseCombatSubState() {
    // The kind that the table picks is an index into this list, so its order matters: 0 stays, 1
    // rushes past, 5 circles. A kind outside 0 to 5 means kStay.
    constexpr std::array<int, 6> kMoves{kStay, kRushPast, kKeepAway, kTurnLeft, kTurnRight, kCircle};
    const AIServerObject_Squad_Bot* const bot = GetBot();
    if (!bot) return;
    // Remembered so that MoveInFight notices when the knife comes out later. It then chooses anew
    // just once, because this is true from then on.
    m_bHasKnifeFight = bot->GetWeaponClass() == kWeaponClassKnife;
    const int kind = TableAgent::BotTableHostAgent::GetInstance().PickAttackKind(*bot);
    const int move = kind >= 0 && kind < std::ssize(kMoves) ? kMoves[static_cast<std::size_t>(kind)] : kStay;
    if (move == kCircle) m_nCircleLimit = GetRandomInt(4, 8);
    SetSubState(move);
}

void CSquadAIServerObject::MoveInFight() {
    constexpr float kBehind = 300, kTurn = 15;  // degrees
    AIServerObject_Squad_Bot* const bot = GetBot();
    CCharacter* const target = bot ? bot->FindAttackTargetCharacter() : nullptr;
    if (!target || !target->IsAlive()) return;
    // Without ammunition it would keep away from its enemy until the round is over.
    if (!m_bHasKnifeFight && bot->GetWeaponClass() == kWeaponClassKnife) return ChooseCombatSubState();
    if (m_nSubState == kStay) return;
    const LTVector there = target->GetPosition(), here = bot->GetPosition();
    // It points from the target to the leader, so adding it stays on the leader's side and
    // subtracting it goes beyond the target. With the target at x = 0 and the leader at x = 1000,
    // kRushPast ends at x = -300.
    const LTVector away = Normalized(here - there);
    LTVector destination;
    switch (m_nSubState) {
        case kRushPast: destination = there - away * kBehind; break;
        case kKeepAway: destination = there + away * GetRandomFloat(1000, 3000); break;
        case kCircle:
            // Counts thoughts between minus and plus the limit and turns round at either end. With
            // a limit of 4, the leader goes one way for 8 thoughts, then 8 the other way, 15
            // degrees from its present bearing at a time.
            m_nCircleStep += m_bCirclesOn ? 1 : -1;
            if (m_nCircleStep >= m_nCircleLimit) m_bCirclesOn = false;
            if (m_nCircleStep <= -m_nCircleLimit) m_bCirclesOn = true;
            destination = there + TurnAboutUp(away, m_bCirclesOn ? kTurn : -kTurn) * GetRandomFloat(1000, 2000);
            break;
        default:
            destination =
                there + TurnAboutUp(away, m_nSubState == kTurnLeft ? kTurn : -kTurn) * GetRandomFloat(500, 1000);
    }
    // Over long distances even a slight slope would put the goal far above or below the leader: a
    // rise of 0.1 over 3000 makes 300. kRushPast follows the line through the target instead.
    if (m_nSubState != kRushPast) destination.y = here.y;
    // Spares a repeated command. This matters mainly for kRushPast, as the other moves draw a new
    // distance each time.
    if (destination == m_vDestination) return;
    m_vDestination = destination;
    MoveLeaderTo(destination, false);
}

void CSquadAIServerObject::Sway() {
    constexpr float kStep = 400;
    AIServerObject_Squad_Bot* const bot = GetBot();
    const std::uint32_t now = g_pServer->Milliseconds();
    if (!bot || now - m_nSwayStart < m_nSwayInterval) return;
    m_nSwayStart = now;
    // Flipped before use, so the first step of a new squad goes to the right. Each step starts
    // from where the bot stands now, not from a fixed post.
    m_bSwaysLeft = !m_bSwaysLeft;
    m_vDestination = bot->GetPosition() + GetRotationRight(m_rGuardRotation) * (m_bSwaysLeft ? -kStep : kStep);
    bot->LookAlong(GetRotationForward(m_rGuardRotation));
    MoveLeaderTo(m_vDestination, true);
}

// ---- Where its leader is

bool CSquadAIServerObject::HasMovedSinceLastCheck() {
    const LTVector position = GetLeaderPosition();
    // Each call stores the present position for the next comparison, so a second call at the same
    // moment returns false.
    return std::exchange(m_vLastPosition, position) != position;
}

bool CSquadAIServerObject::IsAtLastPathPoint() const {
    // Being nearest is enough, however far off the leader is. An empty way gives false, as 0 is
    // not -1.
    return m_Route.NearestIndex(GetLeaderPosition()) == m_Route.GetPointCount() - 1;
}

bool CSquadAIServerObject::IsAtPenultimatePathPoint() const {
    // An empty way has to be ruled out first, since its index 0 would pass against -2. A way of
    // one point counts as reached.
    return !m_Route.IsEmpty() && m_Route.NearestIndex(GetLeaderPosition()) >= m_Route.GetPointCount() - 2;
}

bool CSquadAIServerObject::IsTargetLost() const {
    const AIServerObject_Squad_Bot* const bot = IsInAttackSubState() ? GetBot() : nullptr;
    if (!bot) return false;
    const CCharacter* const target = bot->FindAttackTargetCharacter();
    return !target || !target->IsAlive();
}
