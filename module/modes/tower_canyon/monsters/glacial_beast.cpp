/*
 * Runs the boss's life: its weapon's blows, its spawning, the choice of its next skill and its
 * high leap. While it lives, Update advances the running skill, picks a new one when none runs and
 * the delay is over, and then moves the timers and the ice on. Skills on the ground are tracked by
 * m_eSkill and the leap by m_eLeap, and CanChooseSkill waits until neither is busy. Damage feeds
 * back through OnHurt, which brings the beast down in flight or makes it bleed ice on the ground.
 * SameLife guards stand after calls that may end this life, because members must not be touched
 * after that.
 */
#include "modes/tower_canyon/monsters/glacial_beast.h"

#include "ai/scripted/weapon.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/defence/tree_leaves.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/skill_messages.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/monsters/spike_ball.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/utils.h"
#include "world/character_box.h"

#include <algorithm>

REGISTER_CLASS(GlacialBeast);

/// Its blows hit all around it.
class GlacialBeastWeapon : public AIWeaponEx {
public:
    bool DealDelayedDamage() override;
};
REGISTER_CLASS(GlacialBeastWeapon);

namespace {

// Serves both as the leap's rest height and as the hover height set at the spawn, so the two stay
// equal.
constexpr float kStandingHeight = 300;  // cm over the floor

class GlacialBeastController : public AI3ObjectController {
public:
    using AI3ObjectController::AI3ObjectController;
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        tree.Hunt<AI2MoveTowardTarget>();
        tree.Attack({tree.IsInRange()}, {0, 1});
    }
    // The null test comes first, so that the kind is asked only of a real handle. Placed weapons
    // are refused as new targets.
    bool CanChangeTarget(HOBJECT, HOBJECT other) override {
        return other && !HasObjectKindFlags(kKindPlacedWeapon, other);
    }
};

}  // namespace

bool GlacialBeastWeapon::DealDelayedDamage() {
    const auto attack = static_cast<std::size_t>(m_nAttackIndex);
    const float range = GetFireRange(m_nAttackIndex);
    // An index past the table gives 0 damage instead of a read beyond its end. A negative one
    // becomes huge in the cast and ends there too.
    const float damage = attack < m_FireDamageAmount.size() ? static_cast<float>(m_FireDamageAmount[attack]) : 0;
    const LTVector position = m_pOwner->GetPosition();
    const SameLife sameLife(*m_pOwner);
    // The guard is tested again for each player, since a blow may have consequences that end this
    // life. The remaining players are then spared, and no hit is announced.
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        if (sameLife && IsObjectInSphere(player.m_hObject, position, range))
            DealDamage(player.m_hObject, kDamageMelee, damage, false);
    });
    if (sameLife) AnnounceSkillStep(*m_pOwner, GlacialBeast::kWeaponHit, 0);
    return true;
}

GlacialBeast::GlacialBeast()
    : WithLife(Style{.height = 1400, .riseTime = 500, .restHeight = kStandingHeight, .landsFarAhead = true}) {
    m_strTypeName = "GlacialBeast";
}

std::unique_ptr<AIObjectController> GlacialBeast::CreateController() {
    return std::make_unique<GlacialBeastController>(this);
}

void GlacialBeast::SendSkillInfo(int code, int value) const { AnnounceSkillStep(*this, code, value); }

// --- Its life

void GlacialBeast::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    WithLife::OnSpawn(position, rotation, value);
    m_fHoverHeight = kStandingHeight;
    m_nBossIndex = IsHardFloorNow() ? 3 : 0;
    LTVector place = GetPosition();
    place.y += kMonsterHeight;
    // Raises the beast from where the base class has put it, so this has to follow
    // WithLife::OnSpawn.
    g_pServer->SetPosition(m_hObject, place);
}

void GlacialBeast::CallScriptRespawn() {
    constexpr std::uint32_t kFirstSkill = 7000, kFirstLeap = 15000, kFirstBreath = 5000;  // ms
    constexpr int kMostIceBloods = 100;
    WithLife::CallScriptRespawn();
    ReadLeapValues(m_strScriptClass);
    // These three are read as whole numbers and converted below, unlike the entries that carry
    // kCentimetres in the table.
    int iceBloodWay = 0, iceBloodSpread = 0, breathSearch = 0;  // whole metres
    ReadScriptClassValues(m_strScriptClass, {{"BigleapMoveTimeMin", &m_fShortestFlight, 2},
                                             {"BigleapMoveRatio", &m_fFlightSpeedRate, 0.5},
                                             {"IceBloodBorn", &m_nIceBloodBorn, 100},
                                             {"IceBloodCount", &m_nIceBloodCount, 3},
                                             {"IceBloodMaxCount", &m_nIceBloodMaxCount, 20},
                                             {"IceBloodLifeTime", &m_fIceBloodLifeTime, 5},
                                             {"IceBloodRange", &m_fIceBloodRange, 1.5, kCentimetres},
                                             {"IceBloodDamage", &m_nIceBloodDamage, 10},
                                             {"IceBloodMinRange", &iceBloodWay, 3},
                                             {"IceBloodOffsetRange", &iceBloodSpread, 3},
                                             {"BigleapCoolTime", &m_fBallPause, 25},
                                             {"SpikeBallCondition", &m_fBallHealth, 50},
                                             {"SpikeBallWaitTime", &m_fBallWait, 3},
                                             {"FrozenBreathCoolTime", &m_fBreathPause, 10},
                                             {"FrozenBreathSearch", &breathSearch, 5},
                                             {"FrozenBreathTime", &m_fBreathTime, 2},
                                             {"FrozenBreathAngle", &m_fBreathAngle, 80},
                                             {"FrozenBreathRange", &m_fBreathRange, 15, kCentimetres},
                                             {"FrozenBreathDamage", &m_fBreathDamage, 30},
                                             {"SwingPercent", &m_fSwingPercent, 30},
                                             {"SwingRange", &m_fSwingRange, 6, kCentimetres}});
    // Caps both counts before SpawnIceBloods uses them: 250 is logged as an error and becomes 100.
    for (const auto& [name, count] :
         {std::pair{"IceBloodMaxCount", &m_nIceBloodMaxCount}, std::pair{"IceBloodCount", &m_nIceBloodCount}}) {
        if (*count <= kMostIceBloods) continue;
        PrintLog(PrintLevel::Error, "%s: %s %d is too much", m_strScriptClass, name, *count);
        *count = kMostIceBloods;
    }
    m_fIceBloodWay = static_cast<float>(iceBloodWay) * kCentimetres;
    // Stays an integer because SpawnIceBloods uses it as a modulus: the default 3 becomes 300,
    // which adds 0 to 299 cm.
    m_nIceBloodSpread = TruncateToInt32(iceBloodSpread * 100.0);
    m_fBreathSearch = static_cast<float>(breathSearch) * kCentimetres;

    // The delay holds back every skill, so the first breath has to wait 7 s although its own pause
    // is over after 5 s. The ball starts with its full pause.
    m_SkillDelay.Start(kFirstSkill);
    m_LeapPause.Start(kFirstLeap);
    m_BallPause.Start(ToMilliseconds(m_fBallPause));
    m_BreathPause.Start(kFirstBreath);
}

void GlacialBeast::Update() {
    if (m_bAlive) {
        const SameLife sameLife(*this);
        UpdateSkill();
        if (!sameLife) return;
        if (m_bAlive && CanChooseSkill()) ChooseSkill();
        // The timers move on after the choice, so one that runs out now counts from the next
        // Update. m_StepTimer is not among them because UpdateSkill advances it.
        for (TimeController* const timer : {&m_SkillDelay, &m_BallPause, &m_BreathPause})
            timer->Update(g_pServer->Milliseconds());
        if (m_bAlive) UpdateIceBloods();
        if (!sameLife) return;
    }
    WithLife::Update();
}

// The base class goes first since the hit may kill, and a dead beast neither falls nor bleeds. In
// flight every hit counts towards the knock-down; on the ground only hits on the belly count. With
// m_nIceBloodBorn at 100, hits of 60 and 70 make 130: ice is thrown once and the sum returns to 0,
// so the surplus 30 is not carried over.
void GlacialBeast::OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) {
    constexpr int kBelly = 4;
    WithLife::OnHurt(attacker, hit, damage);
    if (!m_bAlive) return;
    if (m_eLeap == kFlies) {
        m_nFlightDamage += damage;
        if (m_nFlightDamage >= m_nKnockDownDamage) KnockDown();
    } else if (m_eLeap == kOnGround && hit.m_nHitNode == kBelly) {
        m_nIceDamage += damage;
        if (m_nIceDamage < m_nIceBloodBorn) return;
        m_nIceDamage = 0;
        SpawnIceBloods();
    }
}

void GlacialBeast::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    const SameLife sameLife(*this);
    WithLife::OnDeath(killer, blow);
    if (!sameLife) return;
    // The ball does not outlive its thrower. The lookup by handle yields null when there is none.
    if (auto* const ball = FindObject<SpikeBall_Projectile>(m_hBall)) ball->Burst();
}

// Here the ball is removed without bursting, and before the base class resets the state that holds
// its handle.
void GlacialBeast::ResetForReuse() {
    if (auto* const ball = FindObject<SpikeBall_Projectile>(m_hBall)) ball->Remove();
    WithLife::ResetForReuse();
}

void GlacialBeast::SyncToClient(HCLIENT client) {
    WithLife::SyncToClient(client);
    // A client that is synchronised in mid-flight has missed the start of this step, so it is told
    // again.
    if (m_eLeap == kFlies) TellLeapStep();
}

// --- What it does next

bool GlacialBeast::CanChooseSkill() { return !IsUsingSkill() && !IsAttacking() && m_SkillDelay.m_bDone; }

/// When it could leap, it waits for that.
void GlacialBeast::ChooseSkill() {
    constexpr float kBreathMargin = 200, kBreathWindUp = 1.1f;
    if (m_LeapPause.m_bDone) return TryBigLeap();
    // With a limit of 50 and a full health of 1000 it throws at 499, but not yet at 500.
    if (m_BallPause.m_bDone && static_cast<float>(m_nHealth) < static_cast<float>(m_nMaxHealth) * m_fBallHealth / 100)
        return StartSkill(kSpikeBall, m_fBallWait);
    if (!IsHardFloorNow() || !m_BreathPause.m_bDone) return;
    const LTVector position = GetPosition();
    // It breathes only when no living player is within the search distance. With the default
    // values that is 5 m, while the breath reaches 15 m, so it is meant for those further off.
    const int near = CountPlayers(
        IsLiving, [&](CCharacter& player) { return VectorDistance(player.GetPosition(), position) < m_fBreathSearch; });
    if (near == 0 && IsNearCentre(position, kBreathMargin)) {
        // Forgets the hits of the previous breath, so that their pauses do not shield anyone from
        // this one.
        m_BreathHits.Reset();
        StartSkill(kFrozenBreath, kBreathWindUp);
    }
}

void GlacialBeast::StartAttack(int attack) {
    if (IsUsingSkill()) return;
    // The remainder runs from 0 to 99, so a value of 30 lets 30 of 100 cases through.
    if (static_cast<float>(Rand() % 100) < m_fSwingPercent && IsHardFloorNow())
        StartSwing();
    else
        WithLife::StartAttack(attack);
}

float GlacialBeast::GetMoveSpeed() {
    return WithLife::GetMoveSpeed() / GetSlowFactor() * (m_eLeap == kFlies ? m_fFlightSpeedRate : 1);
}

// Ball and breath hold it in place. The swing does not.
bool GlacialBeast::CanMove() { return m_eSkill != kSpikeBall && m_eSkill != kFrozenBreath && WithLife::CanMove(); }

// --- Its leap

void GlacialBeast::TryBigLeap() {
    const LTVector position = GetPosition();
    // When this fails nothing has been started, and the attempt is repeated at the next choice.
    if (!GetTargetHandle() || !IsNearCentre(position)) return;
    BeginLeap({position.x, GetRestHeight(), position.z});
    AnnounceSkill(*this, kBigLeap);
}

// Aims at the target if it is within m_fLeapRange of the apex, otherwise straight below the apex.
// The damage count starts anew with each flight.
void GlacialBeast::OnFlightBegins() {
    const LTVector target = GetTargetPosition();
    m_vLanding = HorizontalDistance(m_vApex, target) < m_fLeapRange ? target : m_vApex;
    m_vLandingDrift = {};
    m_nFlightDamage = 0;
    SendLandingPoint();
}

/// The landing point runs after the target, but not far from the beast.
void GlacialBeast::OnFlight() {
    constexpr float kSpeed = 500;  // cm a second
    const LTVector position = GetPosition();
    LTVector way = GetTargetPosition() - position;
    way.y = 0;
    Normalize(way);
    if (HorizontalDistance(position, m_vLanding) < m_fLeapRange) {
        // Elapsed time makes the speed independent of the tick rate: 200 ms move the point by 100
        // cm. The direction is that from the beast to the target, not from the point to the
        // target.
        const float seconds = static_cast<float>(g_pServer->Milliseconds() - m_nLandingReport) / 1000;
        m_vLanding += way * (kSpeed * seconds);
        m_vLandingDrift = way;
    } else {
        // Once the point has got too far away, it is put back at exactly m_fLeapRange from the
        // beast. With the target straight below there is no direction, and the old point stays.
        if (way != LTVector{}) m_vLanding = position + way * m_fLeapRange;
        m_vLandingDrift = {};
    }
    SendLandingPoint();
}

void GlacialBeast::SendLandingPoint() {
    m_vLanding.y = GetShellMapOffset().y;
    // OnFlight measures its next step from this moment, so the time has to be renewed with every
    // report, or the same stretch would count twice.
    m_nLandingReport = g_pServer->Milliseconds();
    AnnounceSkillStep(*this, kLandingPoint, m_vLanding, m_vLandingDrift);
}

void GlacialBeast::OnLeapOver() {
    constexpr std::uint32_t kRest = 3000;  // ms
    // Ball and breath start only their own pauses when they end; the leap also holds back all
    // other skills.
    m_SkillDelay.Start(kRest);
}

/// It falls short, and lies there for a while.
void GlacialBeast::KnockDown() {
    constexpr float kWay = 100;
    // Without horizontal speed there is no direction to fall in, so a fixed diagonal takes its
    // place. The vertical part shortens the way: a velocity of (3, 4, 0) gives 60 cm along x,
    // since the height is overwritten afterwards.
    const LTVector way = m_vVelocity.x != 0 || m_vVelocity.z != 0 ? m_vVelocity : LTVector{1, 0, 1};
    LTVector place = GetPosition() + Normalized(way) * kWay;
    place.y = GetRestHeight();
    ComeDownAt(place);
    EnterLeapStep(kIsKnockedDown);
}
