// The states in which a squad walks along its path.

#include "character/senders.h"
#include "modes/wave/squads/ai_path.h"
#include "modes/wave/squads/squad_ai.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/map_kinds.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/timers.h"

#include <algorithm>

namespace {

// Checked against the sum: 4 and 2 may join, 4 and 3 may not.
constexpr int kMostMembers = 6;  // of two squads that become one

// Where a walk ends: SquadMove comes here when the path has no further point. From here only a
// target leads on.
class SquadIdle : public SquadState {
public:
    using SquadState::SquadState;

    void Update() override {
        if (m_Squad.SearchToTarget()) m_Squad.ChangeState(kSquadAttackPosition);
    }
};

// Passes through in one update: the places are set on entering, and the walk starts from them.
class SquadFormationMaker : public SquadState {
public:
    using SquadState::SquadState;

    void Enter() override { m_Squad.BuildFormation(kFirstFormation); }
    void Update() override { m_Squad.ChangeState(kSquadMove); }
};

// Moves the squad's own object from point to point; the soldiers get orders on entering and at
// each point. On the way it may take in another squad, and a target ends the walk.
class SquadMove : public SquadState {
public:
    using SquadState::SquadState;

    void Enter() override {
        constexpr std::uint32_t kMergeDelay = 1000;  // ms
        GetScriptFloat("SquadMoveSpeed", m_fSpeed);
        m_Squad.OrderAll(kSquadOrderMove);
        m_vDirection = m_Squad.GetDirection();
        // A facing that a path point has already given is kept when the squad walks on after a
        // fight.
        if (m_Squad.m_vFacing == LTVector{}) m_Squad.m_vFacing = m_vDirection;
        m_MergeTimer.Start(kMergeDelay);
    }
    void Update() override {
        // After false the squad has changed its state or is gone, so nothing more may be done for
        // it here.
        if (!Walk()) return;
        const AIServerObject_Wave* const leader = m_Squad.GetLeader();
        if (leader && IsObjectInSmoke(leader->m_hObject)) return;
        m_MergeTimer.Update(g_pServer->Milliseconds());
        // Nothing merges in the first second; after that a merge is tried at each third update.
        if (m_MergeTimer.m_bDone && m_MergeStep.IsDue()) Merge();
        if (m_Squad.SearchToTarget()) m_Squad.ChangeState(kSquadAttackPosition);
    }
    void Exit() override { m_MergeTimer = {}; }

private:
    /// False when the squad does something else now.
    bool Walk() {
        // A long frame counts as 0.3 seconds at most: at a speed of 400 the squad jumps 120 units,
        // not past its point and far beyond.
        constexpr float kLongestStep = 0.3f;  // seconds
        const WaveAIPath* const point = m_Squad.GetPathPoint();
        if (!point) {
            m_Squad.ChangeState(kSquadIdle);
            return false;
        }
        if (HasArrived(point->GetPosition())) return TakeNextPoint(*point);
        const float step = m_fSpeed * std::min(g_pServer->FrameTime(m_Squad.m_hObject), kLongestStep);
        g_pServer->SetPosition(m_Squad.m_hObject, m_Squad.GetPosition() + m_vDirection * step);
        return true;
    }

    /// Also when it has passed the point: then it gets away from it.
    bool HasArrived(const LTVector& point) {
        constexpr float kNear = 100;
        const float distance = HorizontalDistanceSqr(m_Squad.GetPosition(), point);
        // Both values are squares. If the squad was 120 units away and now is 150, 14400 < 22500
        // says that it has passed.
        const bool hasPassed = m_fLastDistance != 0 && m_fLastDistance < distance;
        m_fLastDistance = distance;
        return distance < kNear * kNear || hasPassed;
    }

    bool TakeNextPoint(const WaveAIPath& point) {
        m_Squad.BuildFormation(kWalkingFormation);
        g_pServer->SetRotation(m_Squad.m_hObject, MakeRotationFromForwardUp(m_Squad.GetDirection()));
        m_Squad.OrderAll(kSquadOrderNewFormation);

        const std::vector<HOBJECT>& next = point.GetNextPoints();
        if (next.size() >= 2) {
            const double count = double{point.GetBranchRate()} * m_Squad.GetMemberCount();
            // The share that takes the second branch, rounded down: a rate of 0.5 with 5 members
            // sends 2 to next[1], and 3 go on to next[0].
            m_Squad.SplitOff(TruncateToInt32(count), next[1]);
            // At a high rate everybody may have left for the other branch; then this squad ends
            // here.
            if (m_Squad.RemoveIfEmpty()) return false;
        }
        // A point that leads to itself ends the path just as one without a successor does.
        if (next.empty() || next[0] == m_Squad.m_hPathPoint) {
            m_Squad.ChangeState(kSquadIdle);
            return false;
        }
        m_Squad.m_hPathPoint = next[0];
        const LTVector goal = m_Squad.GetPathPointPosition().value_or(point.GetPosition());
        m_Squad.m_vFacing = Normalized(goal - point.GetPosition());
        m_vDirection = m_Squad.GetDirection();
        // Measured to the new point at once. With the small distance to the old one still in
        // place, the next step would look like having passed the new one.
        m_fLastDistance = HorizontalDistanceSqr(m_Squad.GetPosition(), goal);
        return true;
    }

    /// Takes in a small squad that walks the same way.
    void Merge() {
        constexpr float kMergeRange = 600;
        // Done even when no merge follows, so the size goes down with the losses.
        m_Squad.m_nFormationSize = m_Squad.GetMemberCount();
        if (m_Squad.GetMemberCount() < 1 || m_Squad.GetMemberCount() >= kMostMembers) return;
        for (const HOBJECT object : g_pServer->ObjectsInSphere(m_Squad.GetPosition(), kMergeRange, kFindSquads)) {
            auto* const other = FindObject<WaveSquadAI>(object);
            // The first squad that fits is taken, and no more than one in a call.
            if (!other || !MayAbsorb(*other)) continue;
            m_Squad.Absorb(*other);
            const AIServerObject_Wave* const leader = m_Squad.GetLeader();
            if (leader && GetCurrentMapKind() != kMapKindOneWay)
                SendPlaySound(FormatString("Wave_AI_Regroup_%d", GetRandomInt(1, 6)), leader->m_hObject);
            return;
        }
    }
    // Both must be walking to the same point for the same team. The other one may not be larger,
    // so a small squad joins a big one and not the other way round; of two equal ones either may
    // take in the other.
    bool MayAbsorb(const WaveSquadAI& other) const {
        return &other != &m_Squad && m_Squad.GetPathPoint() && other.m_hPathPoint == m_Squad.m_hPathPoint &&
               other.m_nTeam == m_Squad.m_nTeam && other.GetStateName() == kSquadMove &&
               other.GetMemberCount() <= m_Squad.GetMemberCount() &&
               other.GetMemberCount() + m_Squad.GetMemberCount() <= kMostMembers;
    }

    float m_fSpeed = 400;
    LTVector m_vDirection;
    float m_fLastDistance = 0;  ///< squared, to its path point, also during a fight; 0 before the first step
    TimeController m_MergeTimer;
    EveryThird m_MergeStep;
};

// Only sends the soldiers off. It has no Update, so the squad's object stays where it is and no
// other state follows from here.
class SquadDebugMove : public SquadState {
public:
    using SquadState::SquadState;

    void Enter() override { m_Squad.OrderAll(kSquadOrderMove); }
};

/// Waits until everybody may have come to his place.
class SquadMoveWait : public SquadState {
public:
    using SquadState::SquadState;

    void Enter() override {
        m_fElapsed = 0;
        m_Squad.ForEachMember([&](AIServerObject_Wave& soldier, int place) {
            const LTVector slot = m_Squad.GetFormationSlot(place);
            MessageWriter message;
            message.WriteObject(m_Squad.m_hObject);
            // The slot goes out raw: three floats of 32 bits make the 96 that kSquadOrderGather
            // announces.
            message.WriteRaw(&slot, 96);
            soldier.OnCommand(kSquadOrderGather, message);
        });
    }
    void Update() override {
        constexpr float kWait = 3;  // seconds
        m_fElapsed += g_pServer->FrameTime(m_Squad.m_hObject);
        // Goes by time alone: after three seconds the squad walks on, whether or not everybody has
        // arrived.
        if (m_fElapsed > kWait) m_Squad.ChangeState(kSquadMove);
    }

private:
    float m_fElapsed = 0;
};

}  // namespace

std::unique_ptr<SquadState> MakeSquadIdle(WaveSquadAI& squad) { return std::make_unique<SquadIdle>(squad); }
std::unique_ptr<SquadState> MakeSquadFormationMaker(WaveSquadAI& squad) {
    return std::make_unique<SquadFormationMaker>(squad);
}
std::unique_ptr<SquadState> MakeSquadMove(WaveSquadAI& squad) { return std::make_unique<SquadMove>(squad); }
std::unique_ptr<SquadState> MakeSquadDebugMove(WaveSquadAI& squad) { return std::make_unique<SquadDebugMove>(squad); }
std::unique_ptr<SquadState> MakeSquadMoveWait(WaveSquadAI& squad) { return std::make_unique<SquadMoveWait>(squad); }
