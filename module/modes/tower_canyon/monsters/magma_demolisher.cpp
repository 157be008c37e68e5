// It charges at targets that stand far away: it takes a run-up on the spot, dashes, and hits what it has run into. The
// one of the bonus stage does the same to the penguin.

#include "ai/animation_names.h"
#include "ai/skills/skill_routines.h"
#include "character/damage_types.h"
#include "modes/defence/tree_leaves.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/monsters/penguin_hunter.h"
#include "protocol/skills.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>
#include <cmath>

namespace {

// The animations for the wind-up and the recovery also set how long those parts of the dash last.
// The run lasts as long as its way needs.
constexpr const char* kWindUp = "M-skill_01_1";
constexpr const char* kRun = "M-skill_01_2";
constexpr const char* kRecovery = "M-skill_01_3";

/// Of its scripts.
struct MagmaDemolisherLife {
    float m_fDashChance = 0;       ///< 0 to 1
    float m_fDashCoolTime = 0;     ///< seconds
    float m_fDashMinDistance = 0;  ///< cm
    float m_fDashMaxDistance = 0;
    float m_fDashSpeedRate = 1;
    float m_fDashDamage = 0;
    float m_fDashHitRadius = 0;  ///< cm
    float m_fDashHitAngle = 0;   ///< degrees to each side
};

// The plan says what it is about, the dash how far that has come. From kUndecided it goes to
// kFight or kDash, and StartCycle leads back from both. The parts of the dash follow one another
// only under the plan kDash.
struct DashMind {
    enum Dash { kNoDash, kWindsUp, kRuns, kRecovers } m_eDash = kNoDash;
    enum Plan { kUndecided, kFight, kDash } m_ePlan = kUndecided;
    // Stays set until a run has come to its end, so a dash that was broken off before leaves the
    // next one certain too.
    bool m_bFirstDash = true;  ///< it comes for sure
    float m_fDashTime = 0;     ///< seconds left of that part of the dash
    float m_fFightTime = 0;    ///< seconds until it decides anew
    // Holds a value only during kRuns; EndDash gives it back.
    int m_eUsualMoveType = 0;
};

}  // namespace

class MagmaDemolisher : public WithLife<AI3ServerObject, MagmaDemolisherLife> {
public:
    MagmaDemolisher();
    std::unique_ptr<AIObjectController> CreateController() override;
    void CallScriptRespawn() override;
};
REGISTER_CLASS(MagmaDemolisher);

// It shares the script values and the dash; its controller differs in how targets are approached.
class BonusRoundMagmaDemolisher : public MagmaDemolisher {
public:
    BonusRoundMagmaDemolisher() { m_strTypeName = "BonusRoundMagmaDemolisher"; }
    std::unique_ptr<AIObjectController> CreateController() override;
};
REGISTER_CLASS(BonusRoundMagmaDemolisher);

class BonusRoundMagmaDemolisherWeapon : public PenguinWeapon {
public:
    BonusRoundMagmaDemolisherWeapon() : PenguinWeapon("BonusRoundMagmaDemolisherWeapon") {}
};
REGISTER_CLASS(BonusRoundMagmaDemolisherWeapon);

namespace {

class MagmaDemolisherController : public WithLife<AI3ObjectController, DashMind> {
public:
    using WithLife::WithLife;
    void BuildBehaviorTree() override;
    void Reset() override;
    void Update() override;
    bool SetTarget(HOBJECT target, int reason) override;
    bool CheckSequenceStep(AIWeapon* weapon) override;

protected:
    // Keeps the walking leaves of the tree out of the dash, which sets the path itself.
    FightTree::Test IsOnFoot() {
        return [this] { return m_eDash == kNoDash; };
    }
    void AddFight(FightTree& tree);

private:
    // The cast holds because only MagmaDemolisher and the class derived from it create these
    // controllers.
    MagmaDemolisher& Owner() const { return static_cast<MagmaDemolisher&>(*m_pOwnerEx); }
    float GetTargetDistanceSqr() const { return VectorDistanceSqr(Owner().GetPosition(), GetTargetPosition()); }

    void StartCycle();
    void Decide();
    void UpdateDash();
    void WindUp();
    bool Run();
    bool HasReachedTarget() const;
    void EndDash(bool hits);
    void Hit();
    void Show(int animation, const char* name, const LTVector& direction) const;
};

void MagmaDemolisherController::AddFight(FightTree& tree) {
    // It hits in the usual way only under the plan kFight, not while it is undecided or dashes.
    tree.Attack({[this] { return m_ePlan == kFight; }, tree.IsInRangeOf(0)}, {0});
}

void MagmaDemolisherController::BuildBehaviorTree() {
    FightTree tree(*this);
    tree.Hunt<MoveTowardTarget>({IsOnFoot()}, 0);
    AddFight(tree);
}

void MagmaDemolisherController::Reset() {
    WithLife::Reset();
    StartCycle();
}

/// It forgets a dash that is under way.
void MagmaDemolisherController::StartCycle() {
    const float coolTime = Owner().m_fDashCoolTime;
    // A run has changed the move type and the speed, so EndDash must restore them while m_eDash
    // still says kRuns. The recovery that it begins is cancelled by the next line.
    if (m_eDash == kRuns) EndDash(false);
    m_eDash = kNoDash;
    m_ePlan = kUndecided;
    // A cool time of 5 gives 4 to 6 seconds, one of 0.5 gives 0 to 1.5. The time runs only under
    // the plan kFight.
    m_fFightTime = GetRandomFloat(std::max(coolTime - 1, 0.0f), coolTime + 1);
}

bool MagmaDemolisherController::SetTarget(HOBJECT target, int reason) {
    // Must come before the base call, while m_hTarget can still be compared as the old target. The
    // same target again doesn't disturb a dash.
    if (target != m_hTarget) StartCycle();
    return WithLife::SetTarget(target, reason);
}

bool MagmaDemolisherController::CheckSequenceStep(AIWeapon* weapon) {
    return weapon && weapon->GetAttackIndex() == 0 && WithLife::CheckSequenceStep(weapon);
}

void MagmaDemolisherController::Update() {
    // Remembers the present life of the owner. A dash can end in a strike, and if the life is
    // another one afterwards, the rest of the update is left out.
    const SameLife sameLife(*m_pOwnerEx);
    if (m_pOwnerEx->IsAlive()) {
        // A plan made here is acted upon in the same update: kDash goes straight on to UpdateDash.
        if (m_ePlan == kUndecided && HasTarget()) Decide();
        if (m_ePlan == kDash) UpdateDash();
        if (!sameLife) return;
        // When the fight has lasted long enough, the plan is open again and the next update
        // decides.
        if (m_ePlan == kFight && (m_fFightTime -= GetFrameTime()) <= 0) StartCycle();
    }
    WithLife::Update();
}

void MagmaDemolisherController::Decide() {
    const MagmaDemolisher& owner = Owner();
    const bool isFar = GetTargetDistanceSqr() > owner.m_fDashMinDistance * owner.m_fDashMinDistance;
    const float chance = m_bFirstDash ? 1 : owner.m_fDashChance;
    // The first dash has a chance of 1, which no draw from 0 to 1 exceeds. The distance still
    // counts: a target that is near means a fight even then.
    m_ePlan = isFar && chance >= GetRandomFloat(0, 1) ? kDash : kFight;
}

// --- The dash

void MagmaDemolisherController::UpdateDash() {
    const MagmaDemolisher& owner = Owner();
    if (m_eDash == kNoDash) {
        // Beyond this reach the plan is dropped and made anew. No part of the dash has begun by
        // then, so the tree may go on walking toward the target.
        const float reach = owner.m_fDashMaxDistance;
        if (HasTarget() && GetTargetDistanceSqr() < reach * reach)
            WindUp();
        else
            StartCycle();
        return;
    }
    m_fDashTime -= GetFrameTime();
    switch (m_eDash) {
        case kWindsUp:
            StopOwner();
            FaceTarget();
            // Run is called only when the wind-up is over. If the target is lost, or there is no
            // speed or no way to go, it recovers without a hit.
            if (!HasTarget() || (m_fDashTime <= 0 && !Run())) EndDash(false);
            break;
        case kRuns:
            // The run ends when its time is up or when it has reached the target, whichever comes
            // first. Hit then checks whether anything is near enough.
            if (m_fDashTime > 0 && !HasReachedTarget()) break;
            m_bFirstDash = false;
            EndDash(true);
            break;
        default:
            // After the recovery it decides at once whether to dash again; the cool time isn't
            // waited for here.
            if (m_fDashTime <= 0) StartCycle();
            break;
    }
}

void MagmaDemolisherController::Show(int animation, const char* name, const LTVector& direction) const {
    m_pOwnerEx->BroadcastAnimation(animation, direction, name, animation == kAnimRun);
}

void MagmaDemolisherController::WindUp() {
    m_eDash = kWindsUp;
    // The length is in milliseconds: 1200 gives 1.2 seconds.
    m_fDashTime = static_cast<float>(GetSkillAnimationLength(*m_pOwnerEx, kWindUp)) / 1000;
    StopOwner();
    FaceTarget();
    // Clients get this notice with the phase set at the wind-up, and a second one without it from
    // EndDash.
    SendToClient(
        Pack(MSG_SC_USED_SKILL, GAMEPROTO_SC_USED_SKILL{.m_nAIIndex = m_pOwnerEx->m_nAIIndex, .m_bPhase = true}), {});
    Show(kAnimAttack, kWindUp, GetRotationForward(m_pOwnerEx->GetRotation()));
}

/// Straight at the place where the target is now.
bool MagmaDemolisherController::Run() {
    MagmaDemolisher& owner = Owner();
    const LTVector target = GetTargetPosition(), way = target - owner.GetPosition();
    // Set before the speed is read, so that the time of the run is reckoned with the dashing
    // speed. If the run then fails, the caller's EndDash sets the rate back to 1.
    owner.SetMoveSpeedRate(owner.m_fDashSpeedRate);
    const float speed = owner.GetMoveSpeed(), distance = VectorLength(way);
    if (!(speed > 0) || !(distance > 0)) return false;
    // For 1500 cm at 500 cm a second that is 3 seconds. The target place is fixed here, and the
    // run doesn't follow a target that moves away.
    m_fDashTime = distance / speed;
    m_eDash = kRuns;
    owner.ClearPath();
    owner.FollowPath(target);
    Show(kAnimRun, kRun, Normalized(way));
    // Saved only once the run is certain, and before the type is changed.
    m_eUsualMoveType = owner.GetMoveType();
    owner.SetMoveType(0);
    return true;
}

bool MagmaDemolisherController::HasReachedTarget() const {
    constexpr float kArm = 20;
    CCharacter* const target = GetTargetCharacter();
    const float reach = Owner().m_fBodyRadius + kArm;
    // Heights are ignored. A body radius of 100 gives a reach of 120 cm. A target that is no
    // longer there counts as reached, so the run doesn't go on for nothing.
    return !target || HorizontalDistanceSqr(Owner().GetPosition(), target->GetPosition()) <= reach * reach;
}

void MagmaDemolisherController::EndDash(bool hits) {
    MagmaDemolisher& owner = Owner();
    // Asked before m_eDash changes: outside a run nothing was saved, and an old move type would be
    // put back.
    if (m_eDash == kRuns) owner.SetMoveType(m_eUsualMoveType);
    m_eDash = kRecovers;
    m_fDashTime = static_cast<float>(GetSkillAnimationLength(owner, kRecovery)) / 1000;
    owner.SetMoveSpeedRate(1);
    StopOwner();
    Show(kAnimAttack, kRecovery, GetRotationForward(owner.GetRotation()));
    SendToClient(Pack(MSG_SC_USED_SKILL, GAMEPROTO_SC_USED_SKILL{.m_nAIIndex = owner.m_nAIIndex}), {});
    // The strike comes last, when speed, move type and state are already those of the recovery.
    if (hits) Hit();
}

/// Whatever it touches, and further away only what is in front of it: looked at from above, for it is tall.
void MagmaDemolisherController::Hit() {
    constexpr float kHeight = 400;
    const MagmaDemolisher& owner = Owner();
    if (!HasTarget()) return;
    LTVector way = GetTargetPosition() - Owner().GetPosition();
    if (std::abs(way.y) > kHeight) return;
    way.y = 0;
    const float distance = VectorLength(way);
    // With a body radius of 100, a hit radius of 300 and an angle of 45, a target at 80 cm is hit
    // even from behind, one at 200 only within 45 degrees to either side, and one at 400 not at
    // all.
    if (distance > owner.m_fBodyRadius &&
        (distance > owner.m_fDashHitRadius || !IsAhead(owner.GetRotation(), way, owner.m_fDashHitAngle)))
        return;
    Strike(owner, m_hTarget, {.damage = owner.m_fDashDamage, .type = kDamageStun, .forced = false});
}

class BonusRoundMagmaDemolisherController : public PenguinHunter<MagmaDemolisherController> {
public:
    using PenguinHunter::PenguinHunter;
    // Only the approach differs from the usual tree. The dash needs no leaf, as it runs in the
    // inherited Update.
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        tree.While({IsOnFoot()}).Add<AI2MoveTowardTarget>();
        AddFight(tree);
    }
};

}  // namespace

MagmaDemolisher::MagmaDemolisher() {
    m_strTypeName = "MagmaDemolisher";
    m_vCenterOffset = {0, 100, 0};
}

std::unique_ptr<AIObjectController> MagmaDemolisher::CreateController() {
    return std::make_unique<MagmaDemolisherController>(this);
}

std::unique_ptr<AIObjectController> BonusRoundMagmaDemolisher::CreateController() {
    return std::make_unique<BonusRoundMagmaDemolisherController>(this);
}

void MagmaDemolisher::CallScriptRespawn() {
    WithLife::CallScriptRespawn();
    // The scripts give distances in metres, which are turned into centimetres here. Where they
    // name no speed rate, the dash is as fast as the walk.
    ReadScriptClassValues(m_strScriptClass, {{"Dash_Probability", &m_fDashChance, 0},
                                             {"Dash_CoolTime", &m_fDashCoolTime, 0},
                                             {"Dash_MinDistance", &m_fDashMinDistance, 0, kCentimetres},
                                             {"Dash_MaxDistance", &m_fDashMaxDistance, 0, kCentimetres},
                                             {"Dash_SpeedRate", &m_fDashSpeedRate, 1},
                                             {"Dash_Damage", &m_fDashDamage, 0},
                                             {"Dash_DamageRadius", &m_fDashHitRadius, 0, kCentimetres},
                                             {"Dash_DamageAngle", &m_fDashHitAngle, 0}});
}
