// A small machine that MachineGargoyle calls. It never walks: it leaps from way point to way point high over the floor,
// one to each, and shoots from there.

#include "ai/animation_names.h"
#include "ai/path_tools.h"
#include "ai/scripted/weapon.h"
#include "ai/unarmed_hits.h"
#include "character/damage.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/throws.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/server_object.h"
#include "modes/wave/creeps/way_points.h"
#include "protocol/game_objects.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>
#include <limits>
#include <utility>

class MachineGeckoProjectile : public ThrownProjectile {
public:
    MachineGeckoProjectile() { m_nObjectKind = kObjectMachineGeckoProjectile; }
};
// The controller asks ThrowFrom for this class by its name, so the two spellings must agree.
REGISTER_CLASS(MachineGeckoProjectile);

namespace {

struct MachineGeckoLife {
    int m_nWayPoint = 0;           ///< that it holds, also while it leaps there; 0: none yet
    // This start value gives the first leap soon after the spawn; later ones wait for
    // m_fLeapInterval.
    float m_fTimeToLeap = 0.7f;    ///< seconds
    float m_fLeapTime = 0;         ///< seconds of the present one
    float m_fLeapDuration = 0;     ///< 0: it stands
    float m_fDamageSum = 0;        ///< since a hit has last driven it away
    bool m_bToldOfPoints = false;  ///< the log knows that the level has none

    // Of its scripts, in seconds, cm a second and percent.

    float m_fLeapInterval = 0;
    float m_fLeapSpeed = 0;
    // Compared with a draw from 0 to 99, so 100 makes it leap for sure and 0 never.
    float m_fLeapPercent = 0;
    // The damage since the last such leap must exceed this before a hit can drive it away.
    float m_fLeapDamage = 0;
};

class MachineGeckoController : public AI3ObjectController {
public:
    using AI3ObjectController::AI3ObjectController;
    // The tree has no leaf that moves it. It only looks for targets and shoots at those in range,
    // while MachineGecko::OnUpdate does the moving.
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        tree.While({}).Add<AgroTargetFinder>();
        tree.Attack({tree.IsInRange()}, {0});
    }
    bool CheckSequenceStep(AIWeapon* weapon) override;
};

}  // namespace

class MachineGecko : public WithLife<AI3ServerObject, MachineGeckoLife> {
public:
    MachineGecko() {
        m_strTypeName = "MachineGecko";
        m_fRemovalDelay = 0.5f;
        m_fUsualStuckLifeTime = 0;
    }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<MachineGeckoController>(this);
    }
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    void CallScriptRespawn() override;
    void OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void OnUpdate(float seconds) override;

private:
    bool IsLeaping() const { return m_fLeapDuration > 0; }
    const WayPoint* PickWaypoint();
    void PlanNextLeap();
    void StartJump();
    void LeapTo(const WayPoint& point);
    void UpdateLeap(float seconds);
    void StopWeapon();

    SplinePath m_LeapPath;
};
REGISTER_CLASS(MachineGecko);

namespace {

/// The living gecko that holds a way point; null when it is free.
const MachineGecko* GeckoWaypointOccupancy(int point) {
    const AI3ServerObjectManager* const monsters = GetAI3Manager();
    if (!monsters) return nullptr;
    for (const auto& [index, object] : monsters->m_mapAIObjects) {
        const auto* const gecko = dynamic_cast<const MachineGecko*>(object);
        if (gecko && gecko->m_bAlive && gecko->m_nWayPoint == point) return gecko;
    }
    return nullptr;
}

/// The delay of its attack is also the speed of the shot, in metres a second. Clients see the second attack with it.
bool MachineGeckoController::CheckSequenceStep(AIWeapon* weapon) {
    constexpr int kShotAnimation = 1;
    constexpr float kRadius = 350;
    constexpr LTVector kAbove{0, 5, 0};
    auto* const gun = dynamic_cast<AIWeaponEx*>(weapon);
    // Attacks of other fire types throw nothing here, yet the step still counts as done.
    if (!gun || gun->GetFireType(gun->GetAttackIndex()) != AIWeapon::kCustomFire) return true;
    gun->FireFromSocket(kShotAnimation);
    if (HasTarget())
        ThrowFrom(*m_pOwnerEx, "MachineGeckoProjectile", m_pOwnerEx->GetPosition() + kAbove,
                  {.target = GetTargetPosition(),
                   .speed = gun->GetCurrentFireAttackDelay() * kCentimetres,
                   .damage = static_cast<float>(gun->GetAttackDamage(gun->GetAttackIndex())),
                   .radius = kRadius});
    return true;
}

}  // namespace

// --- Its life

void MachineGecko::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    WithLife::OnSpawn(position, rotation, value);
    m_bHoldPosition = true;  // until it has landed for the first time
}

void MachineGecko::CallScriptRespawn() {
    WithLife::CallScriptRespawn();
    // Values that the scripts lack become 0. A speed of 0 means that it never leaps, and an
    // interval of 0 that time alone doesn't drive it on after the first try.
    ReadScriptClassValues(m_strScriptClass, {{"JumpInterval", &m_fLeapInterval, 0},
                                             {"JumpSpeed", &m_fLeapSpeed, 0, kCentimetres},
                                             {"Jump", &m_fLeapPercent, 0},
                                             {"JumpDamage", &m_fLeapDamage, 0}});
}

void MachineGecko::OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) {
    WithLife::OnHurt(attacker, hit, damage);
    // Scripted hits neither add to the sum nor make it leap.
    if (hit.m_tWeaponType == kScriptedHit) return;
    m_fDamageSum += hit.m_fDamageAmount;
    // A failed draw leaves the sum as it is, so each further hit draws again. With a limit of 100
    // and two hits of 60, the first can't move it; the second makes 120 and does so at 30 percent
    // for draws from 0 to 29.
    if (m_fDamageSum <= m_fLeapDamage || static_cast<float>(Rand() % 100) >= m_fLeapPercent) return;
    // The sum starts anew even if StartJump then finds the point taken or a leap still under way.
    m_fDamageSum = 0;
    StartJump();
}

void MachineGecko::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    m_bHoldPosition = false;
    // This breaks off a leap in the air, and OnUpdate moves a dead gecko no further.
    m_fLeapDuration = 0;
    WithLife::OnDeath(killer, blow);
}

void MachineGecko::OnUpdate(float seconds) {
    WithLife::OnUpdate(seconds);
    // Asked only after the base update, since the gecko may no longer be alive when that returns.
    if (!m_bAlive) return;
    m_fTimeToLeap -= seconds;
    if (m_fTimeToLeap < 0) {
        // The plan must come before StartJump, which may shorten the wait to its next try. The
        // other way round, that short wait would be overwritten by the full interval.
        PlanNextLeap();  // also when this one isn't over
        StartJump();
    }
    // A leap that has just begun moves in the same update.
    if (IsLeaping()) UpdateLeap(seconds);
}

void MachineGecko::StopWeapon() {
    for (const int attack : {0, 1}) StopAttack(attack);
}

// --- Its leaps

/// One of those that the level has; null when there is none.
const WayPoint* MachineGecko::PickWaypoint() {
    // The first pass counts the points there are, the second walks to the drawn one. If 1, 3 and 4
    // exist, the count is 3; a draw of 1 passes over point 1, skips the missing 2 without counting
    // it and returns 3.
    const WayPointList& points = WayPointList::GetInstance();
    const auto find = [&](int index) { return points.FindByTypeAndIndex(kWayPointHelicopter, index); };
    int count = 0;
    for (int i = 1; i <= points.GetCount(); ++i) count += find(i) != nullptr;
    if (count == 0) return nullptr;
    int draw = Rand() % count;
    for (int i = 1; i <= points.GetCount(); ++i)
        if (const WayPoint* const point = find(i); point && draw-- == 0) return point;
    return nullptr;
}

void MachineGecko::PlanNextLeap() {
    // Without an interval the time never runs out in practice, and only hits make it leap.
    m_fTimeToLeap = m_fLeapInterval > 0 ? m_fLeapInterval : std::numeric_limits<float>::max();
}

void MachineGecko::StartJump() {
    constexpr float kNextTry = 0.1f;
    if (IsLeaping()) return;
    // A speed of 0 must not get as far as LeapTo, which divides by it.
    const WayPoint* const point = m_fLeapSpeed > 0 ? PickWaypoint() : nullptr;
    if (!point) {  // it fights from where it is
        m_bHoldPosition = false;
        if (!std::exchange(m_bToldOfPoints, true))
            PrintLog(PrintLevel::Error, "%s can't leap: it has no speed, or the level no way points for it",
                     m_strScriptClass);
    } else if (GeckoWaypointOccupancy(point->m_nIndex)) {
        // A taken point isn't replaced at once: the next update after this short wait draws anew.
        m_fTimeToLeap = kNextTry;
    } else {
        LeapTo(*point);
    }
}

void MachineGecko::LeapTo(const WayPoint& point) {
    constexpr float kPart = 0.6f, kDip = 200;
    StopWeapon();
    StopMoving();
    // The interval runs from the start of any leap, so one that a hit has caused also puts off the
    // next timed one.
    PlanNextLeap();
    m_bHoldPosition = true;
    // Claimed at the start, so that no other gecko sets out for the same point meanwhile.
    m_nWayPoint = point.m_nIndex;
    BroadcastAnimation(kAnimLeap, {}, "M-Jump_Ready");
    const LTVector place = GetPosition(), way = point.m_vPosition - place;
    if (way != LTVector{}) SetFacing(Normalized(way));
    m_LeapPath.m_eMode = SplinePath::CatmullRom;
    // The curve sags: its middle point lies at 60 percent of the way and 200 cm below the straight
    // line.
    m_LeapPath.Build({place, place + way * kPart - LTVector{0, kDip, 0}, point.m_vPosition}, true, false);
    m_fLeapTime = 0;
    // Only part of the way counts for the time: 1000 cm at 600 cm a second take 1 second. The
    // minimum keeps the duration above 0, which would mean that it stands.
    m_fLeapDuration = std::max(VectorLength(way) * kPart / m_fLeapSpeed, 0.01f);
}

void MachineGecko::UpdateLeap(float seconds) {
    constexpr float kBelowPath = 80;
    // Repeated in every update of the leap, since the behavior tree could otherwise start an
    // attack in the air.
    StopWeapon();
    m_fLeapTime += seconds;
    const float progress = std::min(m_fLeapTime / m_fLeapDuration, 1.0f);
    // The body keeps this far below the curve, and so also comes to rest below the way point
    // itself.
    PathStep{*this}.GoTo(m_LeapPath.GetPoint(progress) - LTVector{0, kBelowPath, 0});
    ResendVelocity();
    if (progress < 1) return;
    m_fLeapDuration = 0;
    m_bHoldPosition = false;
    BroadcastAnimation(kAnimLeap, {}, "M-Land");
}
