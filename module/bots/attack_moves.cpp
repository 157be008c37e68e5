// How bots move while they attack.
#include "bots/attack_state.h"
#include "bots/bot.h"
#include "bots/jump.h"
#include "bots/probe.h"
#include "character/character.h"
#include "shell/math.h"
#include "shell/random.h"

#include <numbers>

namespace {

// Answers the origin when the target's character is gone, so a caller that must not head there has
// to check the target first, as GoAside does.
LTVector GetTargetPlace(const AIServerObject_Bot& bot) {
    CCharacter* const target = bot.FindAttackTargetCharacter();
    return target ? target->GetPosition() : LTVector{};
}

/// Stands, or crouches.
class AIBotState_StayAttack : public AIBotAttackState {
public:
    using AIBotAttackState::AIBotAttackState;

    void Enter() override {
        AIBotAttackState::Enter();
        // The roll runs from 1 to 100: a chance of 0 rules crouching out, 30 gives it 30 times in
        // 100, and 100 makes it certain.
        m_Bot.StopMoving(GetRandomInt(1, 100) <= GetTuning().m_nCrouchChance ? BotStance::Crouch : BotStance::Stand);
    }
};

/// Runs at its target until it is near enough.
class AIBotState_RushAttack : public AIBotAttackState {
public:
    using AIBotAttackState::AIBotAttackState;

    void Enter() override {
        AIBotAttackState::Enter();
        // The base Enter has just taken the bot off its path, so the new way must be asked for
        // after it, not before.
        if (!SeesTarget() || !GoOn(true)) Decide(kBotSeesEnemy);
    }
    // Replaces the stop in the base Exit, so a run under way outlasts this state and the next one
    // has to end or redirect it.
    void Exit() override {}

private:
    void OnAttackPeriodRestart() override { Enter(); }
    void UpdateMovement() override {
        // While there is still a point to walk to, GoOn just checks footing and distance. Once
        // there is none, it asks for a path to where the target is now.
        if (!GoOn(!m_Bot.GetCurrentPoint())) Decide(kBotSeesEnemy);
    }
    // False has three causes: the bot is in the air, it has come near enough and was stopped, or
    // no new path was given. Both callers treat them alike and decide anew.
    bool GoOn(bool anew) {
        if (!m_Bot.GetJump()->IsOnLand()) return false;
        if (!IsTargetInEngageRange())
            return !anew || m_Bot.RequestPathToPosition(GetTargetPlace(m_Bot), BotStance::Run);
        m_Bot.StopMoving(BotStance::Stand);
        return false;
    }
};

/// Runs to and fro across the line of fire.
class AIBotState_MovingAttack : public AIBotAttackState {
public:
    using AIBotAttackState::AIBotAttackState;

    void Enter() override {
        AIBotAttackState::Enter();
        m_Pacing.Begin(GetTargetPlace(m_Bot));
    }

private:
    void UpdateMovement() override {
        if (!m_Pacing.GoOn(GetTargetPlace(m_Bot))) Decide(kBotSeesEnemy);
    }

    // m_Bot belongs to a base class, so it is ready before this initialiser runs, also under the
    // inherited constructors.
    BotPacing m_Pacing{m_Bot};
};

/// Goes where there is most room, at an angle to its target.
class WayAside : public AIBotAttackState {
public:
    using AIBotAttackState::AIBotAttackState;

protected:
    /// Degrees from the direction to the target. False when there is too little room.
    bool GoAside(float angle) {
        constexpr float kFarthest = 400, kLeast = 300;
        // Set before the checks, so that a refusal leaves no goal of an earlier leg behind.
        m_vGoal = m_Bot.GetPosition();
        const CCharacter* const target = m_Bot.FindAttackTargetCharacter();
        if (!m_Bot.GetJump()->IsOnLand() || !target || !target->IsAlive()) return false;
        const LTVector from = m_Bot.GetPosition(), to = GetTargetPlace(m_Bot);
        const LTVector ahead = Normalized(WayOverGround(from, to));
        const LTVector end = ProbeWay(from, TurnAboutUp(ahead, angle), kFarthest);
        // Squares are compared: an end 250 away gives 62500, below 90000, and is refused; one 350
        // away gives 122500 and is taken.
        if (VectorDistanceSqr(from, end) < kLeast * kLeast) return false;
        // RunTo answers the bot's own place when there is no way. The result is still true then,
        // and HasArrived ends the leg at a later update.
        m_vGoal = m_Bot.RunTo(end);
        return true;
    }
    bool HasArrived() const { return m_Bot.IsNear(m_vGoal); }

private:
    LTVector m_vGoal;
};

/// Backs away.
class AIBotState_BackMovingAttack : public WayAside {
public:
    using WayAside::WayAside;

    void Enter() override {
        AIBotAttackState::Enter();
        // 180 degrees points straight away from the target. The range is tested first, so no run
        // starts when the bot is already out of it.
        if (!m_Bot.IsInAttackRange() || !GoAside(180)) Decide(kBotSeesEnemy);
    }

private:
    void UpdateMovement() override {
        if (HasArrived() || !m_Bot.IsInAttackRange()) Decide(kBotSeesEnemy);
    }
};

/// Comes nearer, or backs away, past one side of its target.
class DiagonalAttack : public WayAside {
public:
    using WayAside::WayAside;

protected:
    void DrawSide() { m_bRight = Rand() % 2 == 1; }
    /// Where it has no room it will try a new side.
    bool GoDiagonally(float angle) {
        // The left side mirrors the right one: 45 becomes 315, and 135 becomes 225.
        if (GoAside(m_bRight ? angle : 360 - angle)) return true;
        // The draw may give the same side again. It counts from the next call on; this one has
        // failed.
        DrawSide();
        return false;
    }

private:
    void OnAttackPeriodRestart() override { Enter(); }

    bool m_bRight = false;
};

// Closes in by legs at 45 degrees. The side is drawn in Start and not in Enter, so it holds from
// leg to leg until one finds no room.
class AIBotState_RushDiagonalAttack : public DiagonalAttack {
public:
    using DiagonalAttack::DiagonalAttack;

    void Start() override { DrawSide(); }
    void Enter() override {
        AIBotAttackState::Enter();
        if (!GoDiagonally(kAngle)) Decide(kBotSeesEnemy);
    }

private:
    static constexpr float kAngle = 45;

    void UpdateMovement() override {
        // Nearness comes before arrival, so that a bot near enough stops in the middle of a leg
        // instead of running past.
        if (IsTargetInEngageRange()) {
            m_Bot.StopMoving(BotStance::Stand);
            Decide(kBotSeesEnemy);
        } else if (HasArrived() && !GoDiagonally(kAngle)) {
            Decide(kBotSeesEnemy);
        }
    }
};

// Retreats by legs at 135 degrees. Unlike the rush, it draws its side at each Enter, and so also
// when a period restarts.
class AIBotState_BackDiagonalAttack : public DiagonalAttack {
public:
    using DiagonalAttack::DiagonalAttack;

    void Enter() override {
        AIBotAttackState::Enter();
        DrawSide();
        if (!m_Bot.IsInAttackRange() || !GoDiagonally(kAngle)) Decide(kBotSeesEnemy);
    }

private:
    static constexpr float kAngle = 135;

    void UpdateMovement() override {
        // Out of range it decides at once and the second half isn't evaluated, so no further leg
        // is begun.
        if (!m_Bot.IsInAttackRange() || (HasArrived() && !GoDiagonally(kAngle))) Decide(kBotSeesEnemy);
    }
};

}  // namespace

std::unique_ptr<AIState> CreateBotAttackState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller) {
    switch (kind) {
        case kBotStateStayAttack: return std::make_unique<AIBotState_StayAttack>(true, kind, bot, controller);
        case kBotStateRushAttack: return std::make_unique<AIBotState_RushAttack>(true, kind, bot, controller);
        case kBotStateMovingAttack: return std::make_unique<AIBotState_MovingAttack>(true, kind, bot, controller);
        case kBotStateBackMovingAttack:
            return std::make_unique<AIBotState_BackMovingAttack>(true, kind, bot, controller);
        case kBotStateRushDiagonalAttack:
            return std::make_unique<AIBotState_RushDiagonalAttack>(true, kind, bot, controller);
        case kBotStateBackDiagonalAttack:
            return std::make_unique<AIBotState_BackDiagonalAttack>(true, kind, bot, controller);
        // Kinds without an attack state give null, which the caller has to expect.
        default: return nullptr;
    }
}
