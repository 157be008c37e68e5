/*
 * Chooses what state a bot is in and hands questions and orders on to single states. Init has to
 * create the states first, as DecideNextState enters only those that exist. For each decision the
 * code proposes an attack or a move, the script may replace it, and a first attack is held back
 * behind a ready state. What belongs to one life, such as the timers and the pending attack, is
 * kept in m_Life and wiped at respawn. Update runs the timers before the base class's own update.
 */
#include "bots/controller.h"

#include "bots/animation.h"
#include "bots/bot.h"
#include "bots/jump.h"
#include "bots/jump_attack.h"
#include "bots/states.h"
#include "bots/table_agent.h"
#include "data/weapon_bute.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/random.h"

AIObjectController_Bot::AIObjectController_Bot(AIServerObject_Bot& bot) : AIObjectController(&bot), m_Bot(bot) {}
AIObjectController_Bot::~AIObjectController_Bot() = default;

bool AIObjectController_Bot::Init() {
    for (int kind = 0; kind < kAIStateKinds; ++kind) {
        std::unique_ptr<AIState> state = CreateAIBotState(kind, m_Bot, *this);
        // Kinds without a state of their own get no entry, which is why DecideNextState and
        // FindState look before they use one.
        if (!state) continue;
        state->Start();
        m_States[kind] = std::move(state);
    }
    return true;
}

void AIObjectController_Bot::Update() {
    m_Life.fireRest.Update(g_pServer->Milliseconds());
    UpdateGrenadeDelay();
    AIObjectController::Update();
    // Once the held back attack is running it is no longer pending, so the next ready phase picks
    // a fresh one.
    if (m_eCurrentState == m_Life.ePendingAttack) m_Life.ePendingAttack = kAIStateNone;
}

void AIObjectController_Bot::UpdateGrenadeDelay() {
    constexpr std::uint32_t kRetry = 1000;  // ms
    // A throw that fails is tried again after a second; one that succeeds leaves the timer at
    // rest.
    if (HasJustEnded(m_Life.grenadeDelay) && !m_Bot.ThrowGrenade()) m_Life.grenadeDelay.Start(kRetry);
}

void AIObjectController_Bot::StartFireRest(int milliseconds) {
    m_Life.fireRest.Start(static_cast<std::uint32_t>(milliseconds));
}

void AIObjectController_Bot::StartGrenadeDelay() {
    constexpr int kShortest = 2000, kLongest = 5000;  // ms
    m_Life.grenadeDelay.Start(static_cast<std::uint32_t>(GetRandomInt(kShortest, kLongest)));
}

// ---- What it does next

/// The script sets a name, which keeps its value: where it says nothing, the proposal counts.
int AIObjectController_Bot::DecideNextState(int kind, BotEvent event) {
    if (event == kBotRespawned) {
        ResetToNone();
        m_Life = {};
    }
    int next = event == kBotSeesEnemy ? GetAttackKind() : kAIStateStartMove;
    // The order matters: the proposal goes to the script first, then the script decides, and only
    // then is NextState read.
    CallScriptFunction("SetCurState", next);
    CallScriptFunction("DecideNextState", event, kind, m_Bot.GetWeaponClass());
    GetScriptInt("NextState", next);

    // Nobody fights at first sight. Who paces already is ready.
    if (IsAIBotAttackState(next) && kind != kBotStateMovingGuard && !IsAIBotAttackState(m_eCurrentState)) {
        // If a bot in its default move is told to do a stay attack, that attack becomes pending
        // and the ready state is entered instead. A bot that is already in an attack state changes
        // to another attack directly.
        m_Life.ePendingAttack = next;
        next = kBotStateAttackReady;
    } else if (next == kBotStateAttackReady && m_Life.ePendingAttack == kAIStateNone) {
        // The script asked for the ready state itself, so an attack is picked here for it to lead
        // to.
        m_Life.ePendingAttack = GetAttackKind();
    }
    // Deciding for the current state again doesn't restart it. The decision is returned even if no
    // such state exists and nothing has changed.
    if (next != m_eCurrentState && m_States.contains(next)) ChangeState(next);
    return next;
}

int AIObjectController_Bot::GetAttackKind() const {
    // The pick is an offset from the stay attack, so the attack kinds must keep their numbers in
    // step with what the table agent returns.
    const int kind = kBotStateStayAttack + TableAgent::BotTableHostAgent::GetInstance().PickAttackKind(m_Bot);
    if (m_Bot.GetWeaponClass() != kWeaponClassKnife) return kind;
    // Out of reach the knife ignores the pick and rushes, straight or diagonally by chance.
    if (!m_Bot.IsInAttackRange()) return Rand() % 2 == 1 ? kBotStateRushDiagonalAttack : kBotStateRushAttack;
    // Within reach a chosen rush lasts only as long as its melee animation; after that the pick
    // counts again.
    const bool rushes = m_Life.bRushChosen && m_Bot.GetAnimation() && m_Bot.GetAnimation()->IsMeleeInProgress();
    return rushes ? kBotStateRushAttack : kind;
}

// ---- Questions and orders to single states

template <class State>
State* AIObjectController_Bot::FindState(int kind) const {
    const auto state = m_States.find(kind);
    // Null for a missing state as well as for one of another class, so callers test the result.
    return state != m_States.end() ? dynamic_cast<State*>(state->second.get()) : nullptr;
}

// Null unless the default move is the current state, so the questions about jumps are answered
// with no during a fight. Methods that use FindState directly reach that state even while another
// one runs.
const AIBotState_DefaultMove* AIObjectController_Bot::GetRunningMove() const {
    return m_eCurrentState == kBotStateDefaultMove ? FindState<AIBotState_DefaultMove>(kBotStateDefaultMove) : nullptr;
}

void AIObjectController_Bot::ResetDefaultMove() {
    if (auto* const move = FindState<AIBotState_DefaultMove>(kBotStateDefaultMove)) move->Reset();
}

bool AIObjectController_Bot::IsUsingOwnStrategicLists(int team) const {
    const auto* const move = FindState<AIBotState_DefaultMove>(kBotStateDefaultMove);
    return move && move->IsUsingOwnStrategicLists(team);
}

int AIObjectController_Bot::GetStrategicListIndex() const {
    const auto* const move = FindState<AIBotState_DefaultMove>(kBotStateDefaultMove);
    return move ? move->GetStrategicListIndex() : -1;
}

bool AIObjectController_Bot::IsNextLinkJump() const {
    const AIBotState_DefaultMove* const move = GetRunningMove();
    return move && move->IsNextLinkJump();
}

bool AIObjectController_Bot::DoingPointJump() const {
    const AIBotState_DefaultMove* const move = GetRunningMove();
    return move && move->DoingPointJump();
}

/// Whatever it does: who fights down there would never come back.
void AIObjectController_Bot::ForceNoMoveDie() {
    if (auto* const move = FindState<AIBotState_DefaultMove>(kBotStateDefaultMove)) move->NoMoveDie();
}

bool AIObjectController_Bot::OnPathPointReached() {
    if (!m_Bot.GetJump()->IsOnLand()) return false;  // it asks again when it has landed
    switch (m_eCurrentState) {
        case kBotStateDefaultMove:
            if (auto* const move = FindState<AIBotState_DefaultMove>(m_eCurrentState)) move->NextPath();
            return true;
        case kBotStateTracedAttackByJump: {
            auto* const attack = FindState<AIBotState_TracedAttackByJump>(m_eCurrentState);
            // The attack itself says whether it goes on from this point; a missing state counts as
            // no.
            return attack && attack->GoOn();
        }
        default: return false;
    }
}
