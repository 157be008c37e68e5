// The states in which a soldier fights.

#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "ai/states/state_steps.h"
#include "character/damage_types.h"
#include "equipment/weapon.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/soldiers/attack_point.h"
#include "modes/wave/soldiers/soldier_states.h"
#include "modes/wave/squads/squad_ai.h"
#include "modes/wave/target_rules.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

#include <numbers>
#include <utility>

namespace {

// How long a soldier waits after entering a moving state before the path and fire timers run out.
constexpr std::uint32_t kFirstWait = 100;  // ms
// Values for m_fAttackRange, in cm: how near he needs to come before he stops asking for paths.
constexpr float kSquadRange = 3000, kTowerRange = 1300, kNearRange = 900;

bool IsStructureTargetType(int targetType) { return targetType == kTargetTower || targetType == kTargetCore; }

// Fires at the squad's target from up to kSquadRange, with the update of WaveDefaultMove
// unchanged.
class WaveSettingFiring : public WaveDefaultMove {
public:
    using WaveDefaultMove::WaveDefaultMove;

    void Enter() override {
        WaveDefaultMove::Enter();
        m_Soldier.SendChangeState(kWaveActionFiring);
        m_Soldier.TakeSquadTarget();
        m_Soldier.m_fAttackRange = kSquadRange;
        SetSpeed("SettingAttackSpeed");
    }
};

// Walks up to the squad's target and fires once it is in chase range; a tower is attacked from
// farther away than other targets.
class WaveStandAttack : public WaveDefaultMove {
public:
    using WaveDefaultMove::WaveDefaultMove;

    void Enter() override {
        WaveDefaultMove::Enter();
        m_Soldier.SendChangeState(kWaveActionStand);
        const WaveSquadAI* const squad = m_Soldier.GetSquad();
        // Without a valid squad target there is nothing to walk up to, so he goes back to moving
        // before a target or range is set.
        if (!squad || !WaveObjectSets::GetInstance().IsValidTarget(squad->m_hTarget)) {
            ChangeTo(kWaveStateMove);
            return;
        }
        m_Soldier.TakeSquadTarget();
        m_Soldier.m_fAttackRange = squad->m_nTargetType == kTargetTower ? kTowerRange : kNearRange;
        SetSpeed("StandAttackSpeed", 1);
    }
    void Exit() override {
        WaveAIState::Exit();
        m_Soldier.SendChangeState(kWaveActionNormal);
    }

protected:
    void UpdateAttackTarget() override {
        if (!m_Soldier.m_bInChaseRange) {
            // A path is requested only while he stands too far away. The result becomes m_bMoving,
            // so after a failure he stays put and a later update tries again.
            if (!m_Soldier.m_bInAttackRange && !m_Soldier.m_bMoving) m_Soldier.m_bMoving = RequestTargetPath();
        } else if (m_Soldier.m_bCanAttack) {
            FireAt(m_Soldier.m_Target.m_hObject);
        }
    }
};

/// Behind an attack point, which nobody else can have meanwhile.
class WaveCoverAttack : public WaveDefaultMove {
public:
    using WaveDefaultMove::WaveDefaultMove;

    void Enter() override {
        WaveDefaultMove::Enter();
        m_Soldier.StopMoving();
        const AIAttackPoint* const point = m_Soldier.GetAttackPoint();
        if (!point) {
            ChangeTo(kWaveStateSittingFiring);  // he was stunned, and has lost it
            return;
        }
        switch (point->GetAttackSide()) {
            case AIAttackPoint::kLeft: m_Soldier.SendChangeState(kWaveActionCoverLeft); break;
            case AIAttackPoint::kRight: m_Soldier.SendChangeState(kWaveActionCoverRight); break;
            case AIAttackPoint::kStand: m_Soldier.SendChangeState(kWaveActionFiring); break;
            default: break;
        }
        m_Soldier.TakeSquadTarget();
    }
    void Update() override {
        // A soldier who has lost his point does nothing here; the think timer isn't restarted
        // either.
        if (m_Soldier.GetAttackPoint()) WaveDefaultMove::Update();
    }
    // Frees the point for others however this state ends.
    void Exit() override { m_Soldier.ReleaseAttackPoint(); }

protected:
    void UpdateAttackTarget() override {
        // He can't come nearer without giving up his cover, so the range flag is forced. FireAt
        // would otherwise reset his shot count and return without a shot.
        m_Soldier.m_bInChaseRange = true;
        if (m_Soldier.m_bCanAttack) FireAt(m_Soldier.m_Target.m_hObject);
    }
};

// --- Those who can't walk

class StandingState : public WaveAIState {
public:
    StandingState(int kind, AIServerObject_Wave& soldier, AIObjectController* controller)
        : WaveAIState(kind, soldier, controller, false) {}

protected:
    // Shared start of the last stand and of the prone attack: he gives up his attack point, stops,
    // and may fire his first shot after one second.
    void LieDown(WaveAIAction action) const {
        constexpr std::uint32_t kFirstShot = 1000;  // ms
        m_Soldier.SendChangeState(action);
        m_Soldier.ReleaseAttackPoint();
        StandStill();
        m_Soldier.m_Timers.fire.Start(kFirstShot);
    }
    void StandStill() const {
        m_Soldier.m_bMoving = false;
        // His speed is multiplied by this rate, so zero holds him in place until another state
        // sets a new one.
        m_Soldier.m_fMoveSpeedRate = 0;
    }
};

// Holds the soldier still for the length of his stun animation, then returns him to the state he
// was in before.
class WaveAIStun : public StandingState {
public:
    using StandingState::StandingState;

    void Enter() override {
        m_Soldier.SendStun();
        const int animation = g_pModel->FindAnimation(m_Soldier.m_hObject, "Hit-stun");
        // A model without the animation gets a length of zero, so the stun has no duration of its
        // own.
        m_Timer.Start(animation == -1 ? 0 : g_pModel->AnimationLength(m_Soldier.m_hObject, animation));
        StandStill();
    }
    void Update() override {
        m_Timer.Update(g_pServer->Milliseconds());
        if (!m_Timer.m_bDone) return;
        ChangeTo(m_pController->GetPreviousStateKind());
        // This still writes to the state after ChangeTo, so ChangeTo must leave the state object
        // alive.
        m_Timer = {};
    }

private:
    TimeController m_Timer;
};

/// He goes on shooting until it is over with him.
class WaveLastStandAttack : public StandingState {
public:
    using StandingState::StandingState;

    void Enter() override {
        constexpr std::uint32_t kTimeLeft = 5000;  // ms
        LieDown(kWaveActionLastStand);
        m_Timer.Start(kTimeLeft);
    }
    void Update() override {
        m_Timer.Update(g_pServer->Milliseconds());
        if (m_Timer.m_bDone) {
            // He is his own attacker here, and the amount is worked out from the health he has
            // left. Going through ApplyDamage keeps this death on the same route as other damage.
            DamageStruct hit{.m_fDamageAmount = GetFatalDamage(m_Soldier.m_nHealth),
                             .m_tWeaponType = 0,
                             .m_eDamageType = kDamageOwnWounds};
            m_Soldier.ApplyDamage(m_Soldier.m_hObject, hit);
            return;
        }
        // The target is tested first because CheckRangeInTarget reads its position.
        if (m_Soldier.m_Target.m_hObject && CheckRangeInTarget() && m_Soldier.m_bInChaseRange && m_Soldier.m_bCanAttack)
            FireAt(m_Soldier.m_Target.m_hObject);
        RestartThinking();
    }

private:
    TimeController m_Timer;
};

// Fires lying down while the squad's target stays in roughly the same direction. A sudden turn
// sends him to kWaveStateSittingFiring, and a target out of range to kWaveStateStandAttack.
class WaveProneAttack : public StandingState {
public:
    using StandingState::StandingState;

    void Enter() override {
        LieDown(kWaveActionProne);
        m_Soldier.TakeSquadTarget();
        m_vDirection = GetDirection();
        m_Soldier.SendRotation(m_vDirection);
    }
    void Update() override {
        // Ten degrees, in radians.
        constexpr float kMostTurn = std::numbers::pi_v<float> / 18;
        // The comparison is with the last update, not with the direction at Enter. A target that
        // drifts 4 degrees per update never ends the state by this test, while a jump of 12
        // degrees does so at once.
        const LTVector before = std::exchange(m_vDirection, GetDirection());
        if (AngleBetween(before, m_vDirection) >= kMostTurn) {
            ChangeTo(kWaveStateSittingFiring);
            return;
        }
        if (m_Soldier.m_Target.m_hObject) {
            if (!CheckRangeInTarget() || !m_Soldier.m_bInChaseRange)
                ChangeTo(kWaveStateStandAttack);
            else if (m_Soldier.m_bCanAttack)
                FireAt(m_Soldier.m_Target.m_hObject);
        }
        RestartThinking();
    }

private:
    /// To the squad's target, over the ground; zero without one, which ends this state.
    LTVector GetDirection() const {
        const WaveSquadAI* const squad = m_Soldier.GetSquad();
        LTVector target;
        if (!squad || !g_pServer->GetPosition(squad->m_hTarget, target)) return {};
        const LTVector way = target - m_Soldier.GetPosition();
        // Height is dropped, so a target that only climbs or falls doesn't count as a turn.
        return Normalized({way.x, 0, way.z});
    }

    LTVector m_vDirection;
};

}  // namespace

// --- What all of them can do

void WaveAIState::SetSpeed(std::string_view name, float otherwise) const {
    // The fallback is written first, so it stands if the script leaves the value alone.
    m_Soldier.m_fMoveSpeedRate = otherwise;
    GetScriptFloat(name, m_Soldier.m_fMoveSpeedRate);
}

void WaveAIState::RestartThinking() const {
    m_Soldier.m_Timers.think.Start(static_cast<std::uint32_t>(m_Soldier.m_nThinkInterval));
}

// Needs a target, whose position it reads. The limit itself counts as in range: with the default
// m_fStateRange of 1000, a target exactly 1000 cm away passes.
bool WaveAIState::CheckRangeInTarget() const {
    constexpr int kWholeRange = 1;
    const float range =
        m_Soldier.m_nRangeMode == kWholeRange ? static_cast<float>(m_Soldier.m_nRangeValue) : m_Soldier.m_fStateRange;
    return VectorDistance(m_Soldier.GetPosition(), PositionOf(m_Soldier.m_Target.m_hObject)) <= range;
}

// Fires one shot if the target is in chase range and the fire timer has run out, then sets the
// pause until the next one. Callers may try it at every update, since a call that comes too early
// changes nothing.
void WaveAIState::FireAt(HOBJECT target) {
    constexpr int kLastStandShot = 30;  // animation
    constexpr std::uint8_t kShoots = 1;
    if (!target) return;
    if (!m_Soldier.m_bInChaseRange) {
        // Out of range the count starts over, so a reload isn't due right after he comes back into
        // range.
        m_Soldier.m_nShots = 0;
        return;
    }
    if (!m_Soldier.m_Timers.fire.m_bDone) return;
    m_Soldier.m_vFacing = Normalized(PositionOf(target) - m_Soldier.GetPosition());

    const CWeapon* const weapon = m_Soldier.GetActiveWeapon();
    const auto find = [&](int animation) {
        return g_pModel->FindAnimation(
            m_Soldier.m_hObject, GetWaveAIAnimationName(animation, weapon ? weapon->m_nWeaponId : kNoWeapon, kShoots));
    };
    // The last stand has its own animation. Otherwise m_bPathRequested, set when the last path to
    // the target was found, chooses between the normal and the standing attack.
    int animation = find(m_eKind == kWaveStateLastStand ? kLastStandShot
                         : m_Soldier.m_bPathRequested   ? kAnimAttack
                                                        : kAnimAttackStanding);
    // Not every model need have the special animations, so the normal attack stands in for one
    // that isn't found.
    if (animation == -1) animation = find(kAnimAttack);
    m_Soldier.PlayAnimation(animation, m_Soldier.m_nUpperTracker, false, 1);

    // Drawn anew for each shot, by default from 2000 to 3000 ms, so that soldiers don't fire in
    // step.
    const int pause = GetRandomInt(m_Soldier.m_nFireIntervalMin, m_Soldier.m_nFireIntervalMax);
    m_Soldier.m_Timers.fire.Start(static_cast<std::uint32_t>(pause));
    m_Soldier.StandAttack(target);
    ++m_Soldier.m_nShots;
    // A soldier who can move and fire walks on. Another one stops after his shot, unless he fired
    // from far range and isn't in attack range yet; then he keeps closing in.
    if (!m_Soldier.m_bMoveAndFire && (!m_Soldier.m_bUseFarRange || m_Soldier.m_bInAttackRange)) m_Soldier.StopMoving();
}

void WaveDefaultMove::Enter() {
    constexpr int kShortestMagazine = 10;
    m_Soldier.m_bPathRequested = false;
    m_Soldier.m_Timers.path.Start(kFirstWait);
    m_Soldier.m_Timers.fire.Start(kFirstWait);
    m_Soldier.m_nShots = 0;
    m_Soldier.m_bUseFarRange = true;
    m_Animation = {};
    m_bReloading = false;
    // The reload comes when the shots exceed this number. With a remainder of 3 the threshold is
    // 13, so he reloads after his 14th shot.
    m_nReloadThreshold = kShortestMagazine + Rand() % 5;
    m_nEntered = g_pServer->Milliseconds();
}

void WaveDefaultMove::Update() {
    const std::uint32_t now = g_pServer->Milliseconds();
    m_Animation.Update(now);
    if (m_Animation.m_bDone) {
        m_bReloading = false;  // he plays nothing else meanwhile
        m_Animation = {};
    }
    // Skips an update that falls in the same millisecond as Enter, and all targeting while he
    // reloads.
    if (now == m_nEntered || m_bReloading) return;
    if (m_Soldier.m_nShots > m_nReloadThreshold) {
        m_bReloading = true;
        m_Soldier.m_nShots = 0;
        const int animation = g_pModel->FindAnimation(m_Soldier.m_hObject, "M-reload");
        m_Soldier.PlayAnimation(animation, m_Soldier.m_nUpperTracker, false, 1);
        // He stops facing the target, and the clients hear that the attack is over before the
        // update ends.
        m_Soldier.m_vFacing = {};
        m_Soldier.SendAttackEnd();
        return;
    }
    // With m_bMoveAndFire the target is handled even between shots, so that he can keep looking
    // for a path. FireAt checks the fire timer itself, so this doesn't make him shoot faster.
    if ((m_Soldier.m_bMoveAndFire || m_Soldier.m_Timers.fire.m_bDone) && m_Soldier.m_Target.m_hObject) {
        UpdateAttackTarget();
        // Life and target are tested again because UpdateAttackTarget can change them: a failed
        // BuildPath may leave him dead.
        if (m_Soldier.m_bAlive && m_Soldier.m_Target.m_hObject && !CheckRangeInTarget())
            m_Soldier.TellSquad(kSquadNoticeLineBlocked);
    }
    RestartThinking();
}

// Looks for a path and fires in the same step. A new path is wanted only outside attack range, and
// then when the path timer has run out or he has no path left.
void WaveDefaultMove::UpdateAttackTarget() {
    if (!m_Soldier.m_bInAttackRange && (m_Soldier.m_Timers.path.m_bDone || m_Soldier.m_vecPath.empty()))
        RequestTargetPath();
    if (m_Soldier.m_bInChaseRange && m_Soldier.m_bCanAttack) FireAt(m_Soldier.m_Target.m_hObject);
}

// Finds a place to approach the target from and builds a path there. False means that no new path
// was made; the path timer then keeps its old state, so he needn't wait for a fresh interval to
// try again.
bool WaveDefaultMove::RequestTargetPath() const {
    constexpr std::uint32_t kShortestWay = 1000;  // ms
    AITargetRecord& target = m_Soldier.m_Target;
    const auto place = GetApproachPoint(m_Soldier.m_hObject, target.m_hObject, IsStructureTargetType(target.m_eType));
    if (!place) return false;
    LTVector goal = *place;
    if (!ChooseApproach(m_Soldier, !m_Soldier.m_vecPath.empty(),
                        {m_Soldier.m_bStuckCheck, m_Soldier.m_vStuckCheckPos, m_Soldier.m_Timers.stuck}, target, goal))
        return false;
    // Holds the result of the search, not just the request; FireAt picks the animation by it.
    m_Soldier.m_bPathRequested = m_Soldier.BuildPath(goal);
    if (!m_Soldier.m_bPathRequested) return false;
    m_Soldier.m_bStuckCheck = false;
    // A random part is added so that soldiers don't all search at the same moment. A remainder of
    // 500 gives a wait of 1500 ms.
    m_Soldier.m_Timers.path.Start(kShortestWay + static_cast<std::uint32_t>(Rand() % 2000));
    return true;
}

// Makes the state for a fighting kind and hands its ownership to the caller. Other kinds, such as
// kWaveStateMove, give null, so the caller must check. A new fighting state needs a case here.
std::unique_ptr<AIState> CreateWaveAttackState(int kind, AIServerObject_Wave& soldier, AIObjectController* controller) {
    switch (kind) {
        case kWaveStateDefault: return std::make_unique<WaveDefaultMove>(kind, soldier, controller);
        case kWaveStateSittingFiring: return std::make_unique<WaveSettingFiring>(kind, soldier, controller);
        case kWaveStateStandAttack: return std::make_unique<WaveStandAttack>(kind, soldier, controller);
        case kWaveStateCoverAttack: return std::make_unique<WaveCoverAttack>(kind, soldier, controller);
        case kWaveStateLastStand: return std::make_unique<WaveLastStandAttack>(kind, soldier, controller);
        case kWaveStateStun: return std::make_unique<WaveAIStun>(kind, soldier, controller);
        case kWaveStateProneAttack: return std::make_unique<WaveProneAttack>(kind, soldier, controller);
        default: return nullptr;
    }
}
