// The states in which a squad attacks. First it plans where each of its soldiers stands and what he does there.

#include "ai/states/controller.h"
#include "ai/states/state_steps.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/squads/squad_ai.h"
#include "nav/nav_mesh_manager.h"
#include "rules/rule_selector.h"
#include "shell/map_kinds.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/object_list.h"
#include "shell/timers.h"
#include "shell/utils.h"

#include <algorithm>
#include <array>

namespace {

// Lasts for one update. Enter fills m_vecPlannedStates, and for the ring also the formation slots;
// SquadAttackState then looks up each soldier's entry by his place. The plan therefore only fits
// while the numbering that Enter starts with holds.
class SquadAttackPosition : public SquadState {
public:
    using SquadState::SquadState;

    void Enter() override {
        constexpr std::uint32_t kFreshSquad = 10000;  // ms
        constexpr int kMiddleLane = 2;
        // The planners only append, so entries of an earlier attack would stay in front and give
        // each soldier somebody else's state.
        m_Squad.m_vecPlannedStates.clear();
        m_Squad.NumberMembers();  // without those who have fallen on the way
        if (GetCurrentMapKind() == kMapKindOneWay) {
            // A squad in the middle lane, or one that is less than ten seconds old, fires from
            // where it is. The others spread around the target.
            PlanBehindLeader(true);
        } else if (m_Squad.m_nViewMode == kMiddleLane ||
                   g_pServer->Milliseconds() - m_Squad.m_nCreationTime < kFreshSquad) {
            PlanBehindLeader(false);
        } else {
            PlanRing();
            PlanPairs();
        }
    }
    void Update() override { m_Squad.ChangeState(kSquadAttack); }

private:
    /// The leader stands, the others kneel where they are, or take cover.
    void PlanBehindLeader(bool useCover) {
        m_Squad.ForEachMember([&](AIServerObject_Wave& soldier, int place) {
            // Place 0 is the leader, who stands in any case, so no cover is looked up for him.
            // Without useCover nobody's cover is looked up.
            const bool hasCover = useCover && place > 0 && soldier.CheckCoverPoint(soldier.GetPosition());
            m_Squad.m_vecPlannedStates.push_back(place == 0 ? kWaveStateStandAttack
                                                 : hasCover ? kWaveStateSmartMove
                                                            : kWaveStateSittingFiring);
        });
    }

    /// Places in a circle around the target, from the squad's side on.
    void PlanRing() {
        // The places are 40 degrees apart: soldier 0 stands on the squad's side, soldier 1 at 40
        // degrees, soldier 5 at 200. Nine fill the circle, and a tenth would get the angle of the
        // first.
        constexpr float kRadius = 700, kAngle = InRadians(40);
        LTVector target = m_Squad.GetPosition();
        g_pServer->GetPosition(m_Squad.m_hTarget, target);
        LTVector toSquad = m_Squad.GetPosition() - target;
        toSquad.y = 0;
        // With the height taken out, a squad right above its target, or on the same spot, leaves a
        // zero vector that can't be normalized. It then counts from +z.
        toSquad = toSquad == LTVector{} ? LTVector{0, 0, 1} : Normalized(toSquad);
        m_Squad.m_vecFormationSlots.clear();
        for (int i = 0; i < m_Squad.GetMemberCount(); ++i) {
            LTRotation rotation = MakeRotationFromForwardUp(toSquad);
            RotateAroundAxis(rotation, {0, 1, 0}, static_cast<float>(i) * kAngle);
            m_Squad.m_vecFormationSlots.push_back(
                FindGroundToStandOn(target + GetRotationForward(rotation) * kRadius, toSquad));
        }
    }
    // Shifts a place that has no nav mesh polygon by 10 units at a time until it finds one, at
    // most ten times. The shift follows toSquad backwards for all places alike, so the place of
    // soldier 0 moves from 700 to no less than 600 units from the target. Without a nav mesh the
    // place isn't shifted.
    static LTVector FindGroundToStandOn(LTVector place, const LTVector& toSquad) {
        constexpr float kStep = 10, kHeight = 280;
        constexpr int kMostSteps = 10;
        for (int i = 0; i < kMostSteps && g_pNavMeshManager && !g_pNavMeshManager->FindNearestPoly(place, 0); ++i)
            place -= toSquad * kStep;
        // Where the cast meets no ground the place is used as it is, so the ring has a slot for
        // each soldier.
        const auto ground = CastDown(place, kHeight, kCastIgnoreNonSolid);
        return ground ? ground->point : place;
    }

    /// Those in front and on the left change places.
    void PlanPairs() {
        // A copy, because the loop overwrites slots whose old values the neighbour still needs.
        const std::vector<LTVector> ring = m_Squad.m_vecFormationSlots;
        WedgePattern pattern(kFirstFormation);
        for (std::size_t i = 0; i < ring.size(); ++i) {
            const int place = pattern.Next();
            m_Squad.m_vecPlannedStates.push_back(place == WedgePattern::kLeft ? kWaveStateNormalMove
                                                                              : kWaveStateSmartMove);
            // With the centre at 0 and the left at 1, soldier 0 gets ring[1] and soldier 1 gets
            // ring[0]. A centre at the end wraps to the first slot, and one who is alone keeps his
            // own. The left reads ring[i - 1], so the pattern must not begin with kLeft.
            if (place == WedgePattern::kCentre) m_Squad.m_vecFormationSlots[i] = ring[i + 1 < ring.size() ? i + 1 : 0];
            if (place == WedgePattern::kLeft) m_Squad.m_vecFormationSlots[i] = ring[i - 1];
        }
    }
};

// Hands out the plan on entering, then looks at the fight at each third update: is the leader in
// smoke, can anybody still hit, is the target lost, is there a better one. It ends in
// kSquadMakeFormation, either directly or through GiveUp.
class SquadAttackState : public SquadState {
public:
    using SquadState::SquadState;

    void Enter() override {
        m_Failed.clear();
        // ChooseTarget goes through the kinds in this order. Soldiers come first on one-way maps
        // and towers elsewhere; players come last on both.
        m_Preferred = GetCurrentMapKind() == kMapKindOneWay
                          ? std::array{kTargetMonster, kTargetTower, kTargetCore, kTargetPlayer}
                          : std::array{kTargetTower, kTargetCore, kTargetMonster, kTargetPlayer};
        m_Regroup.Start(kRegroupInterval);
        m_Squad.ForEachMember([&](AIServerObject_Wave& soldier, int place) {
            const auto index = static_cast<std::size_t>(place);
            const std::vector<int>& planned = m_Squad.m_vecPlannedStates;
            MessageWriter message;
            // A place beyond the end of the plan gets kneeling fire. The state must come before
            // the target, as kSquadOrderAttack lays them out.
            message.WriteBits(
                static_cast<std::uint32_t>(index < planned.size() ? planned[index] : kWaveStateSittingFiring), 32);
            WriteTarget(message);
            soldier.OnCommand(kSquadOrderAttack, message);
        });
        m_Squad.MoveToNearestMember(m_Squad.GetPosition());
        m_fSearchRange = m_Squad.m_fSearchRange;
        // With a wait of 0 the first update is due at once; the default of 2 would let two pass.
        m_Step = EveryThird(0);
    }

    void Update() override {
        if (!m_Step.IsDue()) return;
        const AIServerObject_Wave* const leader = m_Squad.GetLeader();
        if (leader && IsObjectInSmoke(leader->m_hObject)) {
            m_Squad.ChangeState(kSquadMakeFormation);
            return;
        }
        // The timer is only looked at in updates that are due, so the two seconds may end a little
        // late.
        m_Regroup.Update(g_pServer->Milliseconds());
        if (m_Regroup.m_bDone) {
            m_Regroup.Start(kRegroupInterval);
            if (HaveAllFailed()) return GiveUp();
        }
        // The target is cleared here so that this same update goes on to look for a new one.
        if (m_Squad.m_hTarget && IsTargetLost()) {
            m_Squad.OrderAll(kSquadOrderForgetTarget);
            m_Squad.SetTarget({});
        }
        // A tower, core or soldier is fought until it is lost. A player, the least liked kind, is
        // weighed against the surroundings again at each due update.
        if (m_Squad.m_hTarget && m_Squad.m_nTargetType != kTargetPlayer) return;
        CombatRadar();
        // CombatRadar puts the present target back when it finds nothing, so an empty list means
        // that there is no target at all.
        if (m_AttackList.empty()) return GiveUp();
        ChooseTarget();
        if (LTVector target; g_pServer->GetPosition(m_Squad.m_hTarget, target))
            m_Squad.MoveToNearestMember(target, m_Failed);
    }

    void Exit() override {
        m_Regroup = {};
        m_Squad.NumberMembers();
    }

    void OnCommand(int command, MessageReader message) override {
        if (command != kSquadNoticeLineClear && command != kSquadNoticeLineBlocked) return;
        const auto* const soldier = FindObject<AIServerObject_Wave>(message.ReadObject());
        if (!soldier) return;
        // Taken out first in both cases, so that a soldier who reports a blocked line twice is in
        // the list once.
        std::erase(m_Failed, soldier->m_hObject);
        if (command == kSquadNoticeLineClear) return;
        m_Failed.push_back(soldier->m_hObject);
        // One who fires from cover and can't hit goes over to kneeling fire; those in other states
        // stay in them.
        if (soldier->GetStateKind() == kWaveStateCoverAttack)
            soldier->m_pController->ChangeState(kWaveStateSittingFiring);
    }

private:
    static constexpr std::uint32_t kRegroupInterval = 2000;  // ms

    struct Candidate {
        TargetKind kind;
        HOBJECT object;
    };

    // Kind first, then object: kSquadOrderTarget consists of just these two, and kSquadOrderAttack
    // ends with them.
    void WriteTarget(MessageWriter& message) const {
        message.WriteBits(static_cast<std::uint32_t>(m_Squad.m_nTargetType), 32);
        message.WriteObject(m_Squad.m_hTarget);
    }

    bool HaveAllFailed() const {
        // Goes by the present members, not by the length of m_Failed. A squad without members
        // counts as failed, too.
        bool haveAll = true;  // one who has died since doesn't count
        m_Squad.ForEachMember([&](const AIServerObject_Wave& soldier, int) {
            haveAll = haveAll && std::ranges::find(m_Failed, soldier.m_hObject) != m_Failed.end();
        });
        return haveAll;
    }

    /// Back into the formation, at the leader's place.
    void GiveUp() {
        // The squad's object moves before the next state builds a formation.
        if (AIServerObject_Wave* const leader = m_Squad.GetLeader())
            g_pServer->SetPosition(m_Squad.m_hObject, leader->GetPosition());
        m_Squad.ForEachMember([&](AIServerObject_Wave& soldier, int place) { m_Squad.SendJoinOrder(soldier, place); });
        m_Squad.ChangeState(kSquadMakeFormation);
    }

    bool IsTargetLost() const {
        if (!WaveObjectSets::GetInstance().IsValidTarget(m_Squad.m_hTarget)) return true;
        // Only players and soldiers are asked for their health; a tower or core is judged by
        // IsValidTarget and the smoke alone.
        if (IsOneOf(m_Squad.m_nTargetType, kTargetPlayer, kTargetMonster)) {
            const CCharacter* const fighter = FindFighter(m_Squad.m_hTarget);
            if (!fighter || fighter->m_nHealth <= 0) return true;
        }
        return IsObjectInSmoke(m_Squad.m_hTarget);
    }

    void CombatRadar() {
        constexpr std::size_t kMostObjects = 10;
        m_AttackList.clear();
        std::vector<HOBJECT> found =
            g_pServer->ObjectsInSphere(m_Squad.GetPosition(), m_fSearchRange, kFindWaveTargets);
        // The limit cuts what the sphere found, before MayAttack sorts anything out: of 14 objects
        // the last 4 aren't looked at, and the list may well end up shorter than 10. The min keeps
        // resize from adding null handles.
        found.resize(std::min(found.size(), kMostObjects));
        for (const HOBJECT object : found)
            if (const TargetKind kind = GetObjectKind(object); m_Squad.MayAttack(object, kind))
                m_AttackList.push_back({kind, object});
        if (m_AttackList.empty() && m_Squad.m_hTarget)
            m_AttackList.push_back({static_cast<TargetKind>(m_Squad.m_nTargetType), m_Squad.m_hTarget});
    }

    /// The nearest one of the kind that it likes most.
    void ChooseTarget() {
        // Once sorted by distance, the first entry of a kind is also its nearest, which is what
        // the find below relies on.
        std::ranges::stable_sort(m_AttackList, {}, [&](const Candidate& candidate) {
            return GetObjectDistanceSq(candidate.object, m_Squad.m_hObject);
        });
        for (const TargetKind kind : m_Preferred) {
            const auto nearest = std::ranges::find(m_AttackList, kind, &Candidate::kind);
            // If the nearest of a kind is in smoke the whole kind is passed over, and the next one
            // gets its turn.
            if (nearest == m_AttackList.end() || IsObjectInSmoke(nearest->object)) continue;
            // The same target again sends nothing, so the soldiers don't get a new order at each
            // due update.
            if (nearest->object == m_Squad.m_hTarget || !g_pServer->IsActive(nearest->object)) return;
            m_Squad.SetTarget(nearest->object);
            // SetTarget may refuse the object and leave the squad without a target; then there is
            // nothing to share.
            if (m_Squad.m_hTarget) ShareTarget();
            return;
        }
    }

    void ShareTarget() const {
        MessageWriter message;
        WriteTarget(message);
        m_Squad.ForEachMember(
            [&](AIServerObject_Wave& soldier, int) { soldier.OnCommand(kSquadOrderTarget, message); });
    }

    std::vector<Candidate> m_AttackList;
    std::array<TargetKind, 4> m_Preferred{};
    std::vector<HOBJECT> m_Failed;  ///< soldiers who can't hit the target from where they are
    TimeController m_Regroup;
    // Taken over on entering; a change of the squad's own range has no effect on a fight that is
    // under way.
    float m_fSearchRange = 0;
    EveryThird m_Step;
};

}  // namespace

std::unique_ptr<SquadState> MakeSquadAttack(WaveSquadAI& squad) { return std::make_unique<SquadAttackState>(squad); }
std::unique_ptr<SquadState> MakeSquadAttackPosition(WaveSquadAI& squad) {
    return std::make_unique<SquadAttackPosition>(squad);
}
