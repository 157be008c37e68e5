// The heaviest of the troopers. It throws at its target, runs people over, and calls skeletons out of the ground: more
// of them when a SkullTrooper is near.

#include "ai/animation_names.h"
#include "ai/kinds.h"
#include "ai/level/sl_node.h"
#include "ai/scripted/weapon.h"
#include "character/damage_types.h"
#include "modes/tower_canyon/monsters/common/minions.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/common/throws.h"
#include "modes/tower_canyon/monsters/common/troopers.h"
#include "modes/tower_canyon/object_manager.h"
#include "protocol/game_objects.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/random.h"
#include "world/character_box.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <vector>

namespace {

// Only the second Euler angle is drawn, from 0 to 2π (about 6.28 radians, a full circle). The
// other two stay 0, so that whatever is placed with it isn't tilted.
LTRotation TurnAnywhere() { return RotationFromEuler(0, GetRandomFloat(0, 2 * std::numbers::pi_v<float>), 0); }

}  // namespace

class HumptyWeaponProjectile : public ThrownProjectile {
public:
    HumptyWeaponProjectile() {
        m_nObjectKind = kObjectHumptyWeapon;
        m_nSearchFilter = kFindPlayers | kFindCores;
        m_eDamageType = kDamageShot;
    }
};
// CheckSequenceStep asks for this class by its name as a string, so the two have to be renamed
// together.
REGISTER_CLASS(HumptyWeaponProjectile);

/// A skeleton comes out of it. Levels and scripts may throw one.
class HumptySkelProjectile : public ThrownProjectile {
public:
    HumptySkelProjectile() {
        m_nObjectKind = kObjectHumptySkel;
        m_eDamageType = 0;
        m_bFallsToGround = false;
    }
    void Arrive() override;
};
REGISTER_CLASS(HumptySkelProjectile);

// The skeleton appears at the end of the flight once the base class has dealt with the arrival. It
// is not entered in the list of any HumptyController, so it doesn't count towards
// m_nMostSkeletons.
void HumptySkelProjectile::Arrive() {
    ThrownProjectile::Arrive();
    AI3ServerObject* const skeleton = CreateMinion(kHollowSkelKind, "HollowSkel");
    if (!skeleton) return;
    GetAI3Manager()->PlaceAt(*skeleton, m_vEnd, TurnAnywhere());
    EarnsNothing(*skeleton);
}

namespace {

// What changes during a life comes first. The values below are read from the scripts in Reset and
// stay as they are until the next one.
struct HumptyMind {
    float m_fTimeToDash = 0;  ///< seconds until it thinks of one; below 0 while it does something else
    // Runs down like m_fTimeToDash. Reset and WantsToCall fill it up again from m_fCallPause.
    float m_fTimeToCall = 0;
    // Taken once in BeginDash. The run isn't steered after that, even if the target moves on.
    LTVector m_vDashEnd;
    float m_fLongestDash = 0;  ///< seconds
    HitPauses m_DashHits;
    // Indices and not pointers, because a skeleton may vanish at any time. CountSkeletons looks
    // each one up again and drops the dead.
    std::vector<int> m_Skeletons;  ///< AI indices

    // Of its scripts, in seconds and centimetres; chances from 0 to 1.
    float m_fLandingDamage = 0;
    float m_fLandingRange = 0;
    float m_fDashChance = 0;
    float m_fDashPause = 0;
    float m_fDashDamage = 0;
    float m_fShortestWay = 0;
    float m_fLongestWay = 0;
    float m_fDashReadyTime = 0;
    float m_fDashSpeedRate = 1;
    float m_fCallChance = 0;
    float m_fCallPause = 0;
    // Call cuts off the fraction: 2.9 counts as 2.
    float m_fCallCount = 0;
    int m_nMostSkeletons = 0;
    float m_fBoostRange = 0;  ///< from a SkullTrooper
    int m_nBoostCount = 0;
};

// Everything starts from kFights. A throw goes through kThrows, a dash through kWindsUp and
// kDashes, a call through kPreparesCall and kCalls, and each of them comes back by way of kPauses.
// Update only sends events when a dash or call is due; whether anything comes of them is up to the
// state that receives them.
class HumptyController : public WithLife<LeaperController, HumptyMind> {
public:
    explicit HumptyController(AI3ServerObject* owner)
        : WithLife(owner, kFindPlayers | kFindCores | kFindPlacedWeapons) {}
    using WithLife::Update;
    bool Init() override;
    void Reset() override;
    void Update(float seconds) override;
    void AddDamage(HOBJECT attacker, int amount) override;
    bool CheckSequenceStep(AIWeapon* weapon) override;

private:
    enum State {
        // Has the same number as kHasLanded, so a leaper that changes to kHasLanded begins its
        // pause here. The states after it count on from that number.
        kPauses = kHasLanded,
        kFights,
        kThrows,
        kWindsUp,
        kDashes,
        kPreparesCall,
        kCalls,
        kDead,
    };
    // Choose answers kIsHurt with false, but kThrows takes any event as its cue to end, so a hit
    // can finish a throw.
    enum Event { kIsHurt, kThinksOfDash, kThinksOfCall };

    int GetDeadState() const override { return kDead; }
    void Pause();
    void Follow();
    void Fight();
    bool Choose(int event);
    bool WantsToDash();
    void WindUp();
    void BeginDash();
    void Dash();
    void EndDash();
    bool WantsToCall();
    int CountSkeletons();
    bool IsBoosted() const;
    void Call();
};

bool HumptyController::Init() {
    // In seconds. kCallTime is used for the preparation and again for the call itself, so a call
    // takes 2.4 seconds before the pause begins.
    constexpr float kLongestRest = 1.5f, kCallTime = 1.2f;
    DefineAppearance();
    // The lambdas read the members when the state begins, not when it is defined, so the values
    // that Reset loads for each life apply.
    DefineState(kLands, {.begin = [this] { Land(m_fLandingRange, m_fLandingDamage, kLongestRest); },
                         .update = [this] { Look(); }});
    DefineState(kPauses, {.begin = [this] { Pause(); }});
    DefineState(
        kFights,
        {.begin = [] {}, .update = [this] { Fight(); }, .event = [this](int event, int) { return Choose(event); }});
    // Ends with the first event of whatever kind after a full second. A hit after 0.6 seconds
    // changes nothing, a tick after 1.1 seconds leads to the pause.
    DefineState(kThrows, {.begin = [] {},
                          .update = [this] { Follow(); },
                          .event =
                              [this](int, int) {
                                  constexpr float kThrowTime = 1;
                                  return m_fTimeInState >= kThrowTime && FSM::ChangeState(kPauses);
                              }});
    DefineState(kWindsUp, {.begin = [this] { WindUp(); }});
    DefineState(kDashes,
                {.begin = [this] { BeginDash(); }, .update = [this] { Dash(); }, .end = [this] { EndDash(); }});
    DefineState(kPreparesCall, {.begin = [this] {
                    StopOwner();
                    SetTimedNextState(kCalls, kCallTime);
                }});
    DefineState(kCalls, {.begin = [this] {
                    StopOwner();
                    SetTimedNextState(kPauses, kCallTime);
                    Call();
                }});
    DefineState(kDead, {});
    return true;
}

void HumptyController::Reset() {
    WithLife::Reset();
    // One that lies in its pool gets neither values nor a first state.
    if (IsInPool()) return;
    ReadScriptClassValues(Monster().m_strScriptClass, {{"Landing_Damage", &m_fLandingDamage, 0},
                                                       {"Landing_Range", &m_fLandingRange, 0, kCentimetres},
                                                       {"Dash_Probability", &m_fDashChance, 0},
                                                       {"Dash_Interval", &m_fDashPause, 0},
                                                       {"Dash_Damage", &m_fDashDamage, 0},
                                                       {"Dash_MinDist", &m_fShortestWay, 0, kCentimetres},
                                                       {"Dash_MaxDist", &m_fLongestWay, 0, kCentimetres},
                                                       {"Dash_ReadyTime", &m_fDashReadyTime, 0},
                                                       {"Dash_SpeedRate", &m_fDashSpeedRate, 1},
                                                       {"CallSkel_Probability", &m_fCallChance, 0},
                                                       {"CallSkel_Interval", &m_fCallPause, 0},
                                                       {"CallSkel_Count", &m_fCallCount, 0},
                                                       {"Skel_Concurrency", &m_nMostSkeletons, 0},
                                                       {"SkullTrooper_BoostRange", &m_fBoostRange, 0},
                                                       {"SkullTrooper_BoostCount", &m_nBoostCount, 0}});
    // Both timers start full, so neither a dash nor a call is considered before one whole pause
    // has gone by.
    m_fTimeToDash = m_fDashPause;
    m_fTimeToCall = m_fCallPause;
    // Comes last, so that the states find the values of this life already loaded.
    FSM::ChangeState(kAppears);
}

void HumptyController::Update(float seconds) {
    // The base class's update may end this life. Nothing of the old one may be touched afterwards,
    // hence the test before the timers.
    const SameLife sameLife(Monster());
    WithLife::Update(seconds);
    if (!sameLife || !Monster().IsAlive()) return;
    // A timer that has run out stays at or below 0 and sends its event with each update until
    // kFights takes it up. If both are due, the dash goes first; once it has led to kWindsUp,
    // which has no event handler, the call has to wait.
    if ((m_fTimeToDash -= seconds) <= 0) SendEvent(kThinksOfDash, 0);
    if ((m_fTimeToCall -= seconds) <= 0) SendEvent(kThinksOfCall, 0);
}

void HumptyController::AddDamage(HOBJECT attacker, int amount) {
    WithLife::AddDamage(attacker, amount);
    SendEvent(kIsHurt, amount);
}

void HumptyController::Pause() {
    StopOwner();
    // In seconds, drawn anew for each pause.
    ChangeStateWithin(kFights, 1, 1.5f);
}

// --- It throws

void HumptyController::Follow() {
    m_Chaser.Update(*this, true);
    FaceTarget();
}

// Without a target it goes to kPauses, which leads back here, so it looks around again after 1 to
// 1.5 seconds.
void HumptyController::Fight() {
    Look();
    if (HasTarget())
        Follow();
    else
        FSM::ChangeState(kPauses);
}

// True stands for a change of state made here and now. The throw is only scheduled, so that path
// returns false as well.
bool HumptyController::Choose(int event) {
    constexpr float kWindUpTime = 1;
    switch (event) {
        case kThinksOfDash: return WantsToDash() && FSM::ChangeState(kWindsUp);
        case kThinksOfCall: return WantsToCall() && FSM::ChangeState(kPreparesCall);
        case kCanyonTick: break;
        default: return false;
    }
    // It throws only if attack 0 reaches the target and the chaser lets it stop where it is.
    if (!IsTargetInAttackRange(0) || !m_Chaser.m_bMayStop) return false;
    StartAttack(0);
    SetTimedNextState(kThrows, kWindUpTime);
    return false;
}

bool HumptyController::CheckSequenceStep(AIWeapon* weapon) {
    const SameLife sameLife(Monster());
    // The base class decides whether the step has come. It may also end this life, so sameLife is
    // asked before the monster throws. A weapon that is no AIWeaponEx passes the step without a
    // throw.
    if (!WithLife::CheckSequenceStep(weapon)) return false;
    if (const auto* const arm = dynamic_cast<const AIWeaponEx*>(weapon); arm && sameLife)
        Throw(Monster(), "HumptyWeaponProjectile", GetThrow(*arm, 0));
    return true;
}

// --- It runs people over

bool HumptyController::WantsToDash() {
    // Filled up before anything is tested, so a refusal also costs a whole pause.
    m_fTimeToDash = m_fDashPause;
    // The comparison is strict: 0.3 succeeds for draws below 0.3, and 0 fails even for a draw of
    // 0. A ready time of 0 rules dashes out altogether.
    if (!(m_fDashChance > GetRandomFloat(0, 1)) || !(m_fDashReadyTime > 0) || !HasTarget()) return false;
    const float distance = GetTargetDistanceSqr();
    // Squares are compared with squares, which saves the root. With 200 to 1000 cm allowed, a
    // target at 500 cm gives 250000, between 40000 and 1000000.
    return distance >= m_fShortestWay * m_fShortestWay && distance <= m_fLongestWay * m_fLongestWay &&
           MayStopAtTarget();
}

// WantsToDash has made sure that the ready time is above 0. The target may still be lost before
// the time is up, which BeginDash allows for.
void HumptyController::WindUp() {
    StopOwner();
    FaceTarget();
    Monster().BroadcastAnimation(kAnimAttack, GetRotationForward(Monster().GetRotation()), "M-skill_01_1");
    SetTimedNextState(kDashes, m_fDashReadyTime);
}

void HumptyController::BeginDash() {
    // Whoever was hit in the last dash may be hit again in this one.
    m_DashHits.Reset();
    // The target was lost during the wind-up, so it stays where it is until the pause. The longest
    // possible time keeps Dash from ending the state by its clock, but Dash still strikes whoever
    // touches it meanwhile.
    if (!HasTarget()) {
        m_fLongestDash = std::numeric_limits<float>::max();
        m_vDashEnd = kInvalidVector;
        ChangeStateWithin(kPauses, 0.8f, 1.5f);
        return;
    }
    AI3ServerObject& monster = Monster();
    monster.SetMoveSpeedRate(m_fDashSpeedRate);
    m_vDashEnd = GetTargetPosition();
    const float speed = monster.GetMoveSpeed();
    // The time the way should take: 900 cm at 600 cm a second give 1.5 seconds. It ends a dash
    // that gets stuck on the way. Without any speed it is 0, and the first Dash ends the state.
    m_fLongestDash = speed > 0 ? VectorDistance(GetOwnerPosition(), m_vDashEnd) / speed : 0;
    MoveToward(m_vDashEnd, true);
}

/// Everybody once.
void HumptyController::Dash() {
    // In centimetres, added to the body's radius: a body of 60 strikes players within 80.
    constexpr float kArm = 20;
    // In sixteen unsigned bits -1000 becomes 64536.
    constexpr auto kKnock = static_cast<std::uint16_t>(-1000);  // stands for a weapon
    const float reach = Monster().m_fBodyRadius;
    const LTVector position = GetOwnerPosition();
    const bool isAlive = StrikePlayers(
        Monster(), {.damage = m_fDashDamage, .type = kDamageStun, .weapon = kKnock, .forced = false},
        [&](CCharacter& player) {
            // MayHit comes second, so it is asked only about players who are within reach.
            return IsObjectInSphere(player.m_hObject, position, reach + kArm) && m_DashHits.MayHit(player);
        });
    // A strike may end its own life, and then its state must be left alone.
    if (!isAlive) return;
    // It has arrived when the end lies within its own radius, so for a radius of 60 the squared
    // distance is at most 3600. Height is left out, as the end may lie above or below it.
    if (m_fTimeInState >= m_fLongestDash || HorizontalDistanceSqr(position, m_vDashEnd) <= reach * reach)
        FSM::ChangeState(kPauses);
}

// Without the rate of 1 it would keep the speed of the dash when it walks on.
void HumptyController::EndDash() {
    Monster().SetMoveSpeedRate(1);
    StopOwner();
}

// --- It calls skeletons

bool HumptyController::WantsToCall() {
    m_fTimeToCall = m_fCallPause;
    // The skeletons are counted only if the draw succeeds. With the most already alive there is no
    // call at all.
    return m_fCallChance > GetRandomFloat(0, 1) && CountSkeletons() < m_nMostSkeletons;
}

int HumptyController::CountSkeletons() {
    // Cleans the list before counting, so each dead or vanished skeleton makes room for a new one.
    std::erase_if(m_Skeletons, [](int index) {
        const AIServerObjectBase* const skeleton = GetAI3Manager()->GetAIObject(index);
        return !skeleton || !skeleton->m_bAlive;
    });
    return static_cast<int>(m_Skeletons.size());
}

// One living SkullTrooper is enough, and more of them add nothing. The distance must be below the
// range, so a range of 0 never boosts.
bool HumptyController::IsBoosted() const {
    const LTVector position = GetOwnerPosition();
    return std::ranges::any_of(GetAI3Manager()->m_mapAIObjects, [&](const auto& entry) {
        AIServerObjectBase& other = *entry.second;
        return other.GetAIKind() == kSkullTrooperKind && other.m_bAlive &&
               VectorDistanceSqr(other.GetPosition(), position) < m_fBoostRange * m_fBoostRange;
    });
}

/// At the level's nodes around it.
void HumptyController::Call() {
    constexpr float kReach = 1000;
    std::vector<SLNode*> nodes;
    CollectSLNodesInRadius(nodes, kSLNodeRappel, GetOwnerPosition(), kReach, false);
    const int wanted = TruncateToInt32(m_fCallCount) + (IsBoosted() ? m_nBoostCount : 0);
    // The smallest of three limits: with 4 wanted, 3 nodes, and 3 of at most 5 alive, it calls 2.
    // Each node gets one skeleton at most, and a count of 0 or less calls none.
    const int count = std::min({wanted, static_cast<int>(nodes.size()), m_nMostSkeletons - CountSkeletons()});
    for (int i = 0; i < count; ++i) {
        const LTVector place = nodes[static_cast<std::size_t>(i)]->GetPosition();
        // Only a skeleton that was really made is remembered and counts towards the limit.
        if (const AI3ServerObject* const skeleton = CallMinion(kHollowSkelKind, "HollowSkel", place, TurnAnywhere()))
            m_Skeletons.push_back(skeleton->GetAIIndex());
    }
}

}  // namespace

// Holds little more than its name and two times. What it does is decided by the HumptyController
// that CreateController makes for it.
class Humpty : public LeapingTrooper {
public:
    Humpty() {
        m_strTypeName = "Humpty";
        m_fUsualStuckLifeTime = 250;
        m_fRemovalDelay = 2.2f;
    }
    std::unique_ptr<AIObjectController> CreateController() override { return std::make_unique<HumptyController>(this); }
};
REGISTER_CLASS(Humpty);
