// The states in which a soldier goes where his squad wants him.

#include "modes/wave/soldiers/attack_point.h"
#include "modes/wave/soldiers/soldier_states.h"
#include "modes/wave/squads/squad_ai.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

namespace {

// Both near tests compare squared distances with 300 * 300 = 90000, so a place exactly 300 away is
// not near yet.
constexpr float kNear = 300;

/// A soldier on his way to one place.
class WalkState : public WaveAIState {
public:
    using WaveAIState::WaveAIState;

protected:
    // Clearing m_bMoving makes the next WalkTo build a new path instead of going on with the one
    // from the state before, so Enter has to call this before the first Update.
    void BeginWalk() {
        m_Soldier.m_bMoving = false;
        m_bArrived = false;
    }
    /// He looks for a path, and follows it until it ends. False when there is none.
    bool WalkTo(const LTVector& goal) {
        // While he moves, the goal passed in is ignored. A caller with a new goal must clear
        // m_bMoving first, as WaveMoveState does.
        if (m_Soldier.m_bMoving) return true;
        if (!m_Soldier.BuildPath(goal)) return false;
        // The arrival tests measure against the end of the path that was built, not against the
        // goal that was asked for.
        m_vGoal = m_Soldier.m_vPathEnd;
        return m_Soldier.m_bMoving = m_Soldier.m_bPathRequested = true;
    }
    // Unlike Halt, this leaves his speed alone and doesn't call StopMoving, so the next state
    // takes him over as he is.
    void Arrive(int nextState) {
        m_Soldier.m_bMoving = false;
        m_bArrived = true;
        ChangeTo(nextState);
    }
    // The speed rate stays 0 until something sets it again, so this is for states that end with
    // him standing still.
    void Halt() {
        m_Soldier.StopMoving();
        m_Soldier.m_fMoveSpeedRate = 0;
        m_bArrived = true;
    }
    void SlowDownNearGoal() const {
        if (IsNear(m_vGoal)) m_Soldier.m_fMoveSpeedRate = m_Soldier.m_fBaseMoveSpeedRate;
    }
    bool IsNear(const LTVector& place) const {
        return VectorDistanceSqr(m_Soldier.GetPosition(), place) < kNear * kNear;
    }
    bool IsNearOnGround(const LTVector& place) const {
        return HorizontalDistanceSqr(m_Soldier.GetPosition(), place) < kNear * kNear;
    }

    /// His place in the squad's formation, seen from the squad; in an attack a place in the level.
    LTVector GetSlot() const {
        const WaveSquadAI* const squad = m_Soldier.GetSquad();
        // A number beyond the slots gives zero too, so a caller can't tell that from having no
        // squad.
        return squad ? squad->GetFormationSlot(m_Soldier.m_nSquadSlot) : LTVector{};
    }
    /// Where he belongs while the squad walks; where he stands without one.
    LTVector GetPlaceInFormation() const {
        LTVector squad;
        // The sum is right only while slots are offsets: a squad at x = 1000 and a slot with x =
        // -300 put him at x = 700. In an attack the slot is already a place, and the attack moves
        // use GetSlot alone.
        return g_pServer->GetPosition(m_Soldier.m_hSquad, squad) ? squad + GetSlot() : m_Soldier.GetPosition();
    }
    void JoinFormation() {
        // He leaves the fight. With an enemy in range he would stand still.
        m_Soldier.ReleaseAttackPoint();
        m_Soldier.SetTarget(kTargetOther, {});
        BeginWalk();
    }

    bool m_bArrived = false;
    LTVector m_vGoal;
};

class WaveFormationState : public WalkState {
public:
    using WalkState::WalkState;

    void Enter() override {
        JoinFormation();
        SetSpeed("FastMoveSpeed", 1);
        m_Soldier.SendChangeState(kWaveActionNormal);
    }
    void Update() override {
        if (m_bArrived) return;  // he waits for the squad
        const LTVector place = GetPlaceInFormation();
        // A failed path counts as arrival: he stays where he is and doesn't ask again until the
        // state is entered anew. The place is worked out afresh at each Update, while the path
        // keeps the end it was built with.
        m_bArrived = !WalkTo(place) || IsNear(place);
    }
};

class WaveMoveState : public WalkState {
public:
    using WalkState::WalkState;

    void Enter() override {
        JoinFormation();
        SetSpeed("FastMoveSpeed");
        // SetSpeed has to come first: the rate it leaves is kept here, because Update switches
        // between it and the base rate.
        m_fFastSpeed = m_Soldier.m_fMoveSpeedRate;
        m_Soldier.SendChangeState(kWaveActionNormal);
    }
    void Update() override {
        const WaveSquadAI* const squad = m_Soldier.GetSquad();
        const std::optional<LTVector> point = squad ? squad->GetPathPointPosition() : std::nullopt;
        if (!point) return;
        // Within 300 of his place he walks at the squad's pace; farther off he hurries. This runs
        // before the path is looked at, so the speed also adapts in the middle of a path.
        m_Soldier.m_fMoveSpeedRate = IsNear(GetPlaceInFormation()) ? m_Soldier.m_fBaseMoveSpeedRate : m_fFastSpeed;
        const LTVector goal = *point + GetSlot();
        if (m_Soldier.m_bMoving) {
            // The squad's point may have moved on since this path was built. Clearing the flag
            // near its end lets the next Update build one to the current point, as WalkTo would
            // ignore a new goal until then.
            m_Soldier.m_bMoving = !IsNearOnGround(m_vGoal);  // then the next path
        } else if (IsAhead(goal, squad->m_vFacing)) {
            WalkTo(goal);
        }
    }

private:
    /// Whoever has overtaken his squad doesn't turn back.
    bool IsAhead(const LTVector& goal, const LTVector& heading) const {
        // The limit is a little more than a right angle: a goal straight to his side, at 90
        // degrees, still counts as ahead, one at 120 doesn't. He then takes no new path, and the
        // next Update asks again.
        constexpr float kWidest = InRadians(100);
        return AngleBetween(Normalized(goal - m_Soldier.GetPosition()), heading) <= kWidest;
    }

    float m_fFastSpeed = 1;
};

class WaveMoveTowardSquadState : public WalkState {
public:
    using WalkState::WalkState;

    void Enter() override {
        JoinFormation();
        SetSpeed("FastMoveSpeed");
    }
    void Update() override {
        // A failed path only ends this Update, and the next one tries again, unlike in
        // WaveFormationState. Once a path is found, its end stays the goal even if the squad walks
        // on.
        if (m_bArrived || !WalkTo(GetPlaceInFormation()) || !m_Soldier.WillReachPoint(m_vGoal)) return;
        m_Soldier.m_bMoving = false;
        m_bArrived = true;
    }
};

/// To his place in the attack, upright.
class WaveNomalAttackMove : public WalkState {
public:
    using WalkState::WalkState;

    void Enter() override {
        m_Soldier.SetTarget(kTargetOther, {});
        m_Soldier.m_fAttackRange = 0;
        BeginWalk();
        SetSpeed("AttackPointMoveSpeed");
        m_Soldier.SendChangeState(kWaveActionStand);
    }
    void Update() override {
        if (m_bArrived) return;
        // No path, a near goal and a path request that was dropped elsewhere all end the same way:
        // he fights standing from where he is. WalkTo sets m_bPathRequested, so finding it false
        // here means that something else cleared it.
        if (!WalkTo(GetSlot()) || IsNear(m_vGoal) || !m_Soldier.m_bPathRequested) Arrive(kWaveStateStandAttack);
    }
};

/// He slides there.
class WaveSittingAttackMove : public WalkState {
public:
    using WalkState::WalkState;

    void Enter() override {
        BeginWalk();
        SetSpeed("SlidingMoveSpeed", 1);
        m_Soldier.SendChangeState(kWaveActionSliding);
        std::int32_t rate = 0;  // percent
        GetScriptInt("ProneAttackRate", rate);
        // The dice are thrown once on entering. Update only carries the choice out, so it can't
        // change during the slide.
        m_nNextState = Rand() % 100 <= rate ? kWaveStateProneAttack : kWaveStateSittingFiring;
    }
    void Update() override {
        // Halt sets m_bArrived in one Update and the state changes in the next, after the position
        // has been sent.
        if (m_bArrived) {
            ChangeTo(m_nNextState);
            return;
        }
        if (!WalkTo(GetSlot())) return;
        SlowDownNearGoal();
        // He slides on only while he won't reach the goal yet and still has a path point. Running
        // out of points ends the slide too, so he can't get stuck short of the goal.
        if (!m_Soldier.WillReachPoint(m_vGoal) && m_Soldier.GetCurrentPathPoint()) return;
        Halt();
        m_Soldier.SendMovingPosition();
    }

private:
    int m_nNextState = kWaveStateSittingFiring;
};

/// To cover, if there is any near his place.
class WaveSmartMove : public WalkState {
public:
    using WalkState::WalkState;

    void Enter() override {
        constexpr std::uint32_t kPatience = 3000;  // ms
        m_Patience.Start(kPatience);
        m_Soldier.SetTarget(kTargetOther, {});
        m_Soldier.m_fAttackRange = 0;
        m_vPlace = GetSlot();
        // Zero stands for no squad or no slot. Without this check he would walk to the origin of
        // the level.
        if (m_vPlace == LTVector{}) {
            ChangeTo(kWaveStateSittingFiring);
            return;
        }
        m_Soldier.SendChangeState(kWaveActionNormal);
        BeginWalk();
        SetSpeed("AttackPointMoveSpeed");
        if (!m_Soldier.GetAttackPoint()) m_Soldier.CheckCoverPoint(m_vPlace);
        // An attack point he already holds is kept; otherwise CheckCoverPoint is asked, and its
        // success shows only in GetAttackPoint. With a point, its position replaces the slot as
        // the goal and the cover move follows. Without one he goes to his slot, and the dice
        // choose between sliding and firing.
        if (const AIAttackPoint* const point = m_Soldier.GetAttackPoint()) {
            g_pServer->GetPosition(point->m_hObject, m_vPlace);
            m_nNextState = kWaveStateCoverMove;
            return;
        }
        std::int32_t rate = 0;  // percent
        GetScriptInt("SlidingAttackRate", rate);
        m_nNextState = Rand() % 100 <= rate ? kWaveStateSittingMove : kWaveStateSittingFiring;
    }
    void Update() override {
        m_Patience.Update(g_pServer->Milliseconds());
        // After 3000 ms he gives up the walk and fights from where he is, whatever m_nNextState
        // says.
        if (m_bArrived || m_Patience.m_bDone) return Arrive(kWaveStateSittingFiring);
        if (!WalkTo(m_vPlace)) {
            constexpr std::string_view kLine = "======================================= \n";
            for (const std::string_view text : {kLine, std::string_view("SmartMove RequestPath Failed \n"), kLine})
                g_pServer->Print(PrintLevel::Information, text);
            return Arrive(kWaveStateStandAttack);
        }
        // Enter cleared the target once, but he may pick one up on the way, so it is dropped again
        // at each Update.
        m_Soldier.m_Target.Clear();
        // Height is ignored here, so a path end above or below him still counts. A path without
        // points left counts as well.
        if (IsNearOnGround(m_vGoal) || !m_Soldier.GetCurrentPathPoint()) Arrive(m_nNextState);
    }

private:
    LTVector m_vPlace;
    TimeController m_Patience;
    int m_nNextState = kWaveStateSittingFiring;
};

/// The last steps to his attack point.
class WaveCoverMove : public WalkState {
public:
    using WalkState::WalkState;

    void Enter() override {
        BeginWalk();
        const AIAttackPoint* const point = m_Soldier.GetAttackPoint();
        // The attack point may be gone by the time this state begins, so it is looked up again and
        // not taken over from WaveSmartMove.
        if (!point) {
            ChangeTo(kWaveStateSittingFiring);
            return;
        }
        g_pServer->GetPosition(point->m_hObject, m_vPlace);
        m_Soldier.SendChangeState(kWaveActionCoverMove);
        SetSpeed("SlidingMoveSpeed");
    }
    void Update() override {
        if (m_bArrived || !WalkTo(m_vPlace)) return;
        SlowDownNearGoal();
        if (!m_Soldier.WillReachPoint(m_vGoal)) return;
        Halt();
        // He is stopped and m_bArrived is set before the change, so a further Update of this state
        // does nothing.
        ChangeTo(kWaveStateCoverAttack);
    }
    // Stops him also when the state is left before Update has reached Halt.
    void Exit() override {
        WalkState::Exit();
        m_Soldier.StopMoving();
    }

private:
    LTVector m_vPlace;
};

}  // namespace

// Null for a kind that is no walk state. CreateWaveAIState hands that null on to its caller.
std::unique_ptr<AIState> CreateWaveWalkState(int kind, AIServerObject_Wave& soldier, AIObjectController* controller) {
    switch (kind) {
        case kWaveStateFormation: return std::make_unique<WaveFormationState>(kind, soldier, controller);
        case kWaveStateMove: return std::make_unique<WaveMoveState>(kind, soldier, controller);
        case kWaveStateMoveToward: return std::make_unique<WaveMoveTowardSquadState>(kind, soldier, controller);
        case kWaveStateNormalMove: return std::make_unique<WaveNomalAttackMove>(kind, soldier, controller);
        case kWaveStateSittingMove: return std::make_unique<WaveSittingAttackMove>(kind, soldier, controller);
        case kWaveStateSmartMove: return std::make_unique<WaveSmartMove>(kind, soldier, controller);
        case kWaveStateCoverMove: return std::make_unique<WaveCoverMove>(kind, soldier, controller);
        default: return nullptr;
    }
}
