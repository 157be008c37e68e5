// Whom the VIP sees and shoots at, and what hits do to him.
#include "ai/fight_tools.h"
#include "ai/gun_damage.h"
#include "ai/life.h"
#include "ai/sight.h"
#include "character/applied_hit.h"
#include "character/damage_types.h"
#include "character/death_steps.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/arcade/escape/vip.h"
#include "player/player_obj.h"
#include "protocol/escape.h"
#include "protocol/player.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Raises both ends of the sight ray, so that it runs 110 above the two positions and low cover
// doesn't block it.
constexpr LTVector kEyes{0, 110, 0};
constexpr float kCorpseMass = 10000;

// Relies on the order of the weapon classes: whatever comes after the machine gun isn't a gun to
// him, and Fire refuses it.
bool IsGun(const WeaponBute& weapon) { return weapon.WeaponClass <= kWeaponClassMachineGun; }

}  // namespace

// The bounds may come in either order: 5 and 3 roll the same as 3 and 5.
int AIVipServerObject::Range::Roll() const {
    const auto [from, to] = std::minmax(m_nFrom, m_nTo);
    return GetRandomInt(from, to);
}

// --- Sight

bool AIVipServerObject::CanSeeTarget(HOBJECT object, float range) const {
    // The level is tested between raised points. AcquireTarget passes a range of 0, having
    // measured the distance itself, while UpdateAttack passes the view range.
    return CanSeeCharacter(*this, object, range, m_fViewCosine, [](const LTVector& from, const LTVector& to) {
        return !IsLevelBetween(from + kEyes, to + kEyes);
    });
}

void AIVipServerObject::AcquireTarget() {
    m_hTarget = {};
    const LTVector own = GetPosition();
    // Squared, like the distances it is compared with, which saves the roots.
    const float range = m_fViewRange * m_fViewRange;
    float nearest = range;  // over the ground
    ForEachPerson(IsLiving, [&](CCharacter& player) {
        const LTVector place = player.GetPosition();
        // Height counts for being in range, but not for who is nearest. With a view range of 1000,
        // somebody 600 away over the ground and 900 higher is out: 360000 + 810000 is more than
        // 1000000.
        if (VectorDistanceSqr(own, place) >= range) return;
        const float distance = HorizontalDistanceSqr(own, place);
        // The sight test comes last, as it may cast a ray. Whoever is farther than the best so
        // far, or on his own side, doesn't need one.
        if (distance >= nearest || IsOnSideOf(player) || !CanSeeTarget(player.m_hObject, 0)) return;
        nearest = distance;
        m_hTarget = player.m_hObject;
    });
    m_nShotsLeft = m_BurstLength.Roll();
}

// --- Shots

void AIVipServerObject::UpdateAttack(float seconds) {
    if (!m_hTarget) return;
    // A target out of sight is dropped with all that is left of the burst and its waits, so the
    // next one is shot at without an old delay. The escape state looks for a new target once there
    // is none.
    if (!CanSeeTarget(m_hTarget, m_fViewRange)) {
        m_hTarget = {};
        m_nShotsLeft = 0;
        m_fPause = m_fNextShot = 0;
        return;
    }
    // The two waits run one after the other: the time to the next shot doesn't count down while
    // the pause between bursts lasts.
    m_fPause = std::max(m_fPause - seconds, 0.0f);
    if (m_fPause > 0) return;
    m_fNextShot = std::max(m_fNextShot - seconds, 0.0f);
    if (m_fNextShot > 0 || m_nShotsLeft <= 0 || !m_pWeapon || !m_pWeapon->m_pRecord) return;

    const WeaponBute& weapon = *m_pWeapon->m_pRecord;
    const bool isSingle = weapon.GunAttributes[kLeftClickFlags] & WeaponFlag::SingleFire;
    // Counted before Fire, so a shot that Fire refuses is used up too.
    --m_nShotsLeft;
    // From milliseconds to seconds: an interval of 100 gives 0.099. The cast comes before the
    // subtraction, so an interval of 0 becomes -1 and is then raised to 0. Single-fire weapons
    // wait for the burst pause instead.
    m_fNextShot = isSingle ? 0 : std::max(static_cast<float>(weapon.ShotInterval) - 1, 0.0f) / 1000;
    // Taken before Fire, whose hits run other code that can end this life. His members are only
    // written afterwards if it is still the same one.
    const SameLife sameLife(*this);
    const bool hasFired = Fire();
    // The burst goes on after a shot that was fired, with some left, from an automatic weapon.
    // Otherwise a new burst is rolled and the pause begins: a burst of 3 counts down 2, 1, 0 and
    // pauses after the third shot.
    if (!sameLife || (hasFired && m_nShotsLeft > 0 && !isSingle)) return;
    m_nShotsLeft = m_BurstLength.Roll();
    m_fPause = static_cast<float>(m_BurstPause.Roll()) / 1000;
    m_fNextShot = 0;
}

// False means that no shot was made, and UpdateAttack then ends the burst. A shot that misses with
// every bullet still returns true. The caller must have checked m_pWeapon and its record.
bool AIVipServerObject::Fire() {
    const WeaponBute& weapon = *m_pWeapon->m_pRecord;
    if (m_bTurning || m_fShotAnimation > 0 || !IsGun(weapon)) return false;
    // A copy, because m_hTarget is cleared when he dies, and the hits below must all go to the
    // same target.
    const HOBJECT target = m_hTarget;
    const CCharacter* const victim = FindCharacterById(target);
    if (!victim) return false;
    // Read before the first hit, so that the loop needn't touch a victim who may be gone by then.
    const std::uint8_t slot = victim->tCharacterIndex;
    LTVector place;
    g_pServer->GetPosition(target, place);
    // 100 units make a metre. Damage and accuracy both go by metres.
    const float metres = VectorDistance(GetPosition(), place) / 100;
    const float damage = GetDamageAt(weapon, metres);

    GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_FIRE notice{.m_nAIIndex = m_nAIIndex, .m_nWeaponId = m_pWeapon->m_nWeaponId};
    // One entry for each bullet of the shot, 8 at most. The loop runs over these entries, so a
    // weapon with 12 per shot hits with no more than 8.
    notice.m_Bullets.resize(std::min<std::size_t>(weapon.ShotsPerAmmo, 8));
    DamageStruct hit{.m_tWeaponType = m_pWeapon->m_nWeaponId, .m_eDamageType = kDamageShot};
    const SameLife sameLife(*this);
    for (auto& bullet : notice.m_Bullets) {
        // Comes before the accuracy test, so a bullet that misses is also sent to the clients,
        // with no victim filled in.
        bullet.resize(1);
        if (!IsShotAccurate(metres)) continue;
        hit.m_nHitNode = PickHitBox();
        hit.m_fDamageAmount = damage * GetPartFactor(weapon.DamageRatioPerNode, hit.m_nHitNode);
        // Written as a negation so that a damage that is not a number is dropped too, along with
        // whatever is below 1.
        if (!(hit.m_fDamageAmount >= 1)) continue;
        bullet[0].m_nVictim = slot;
        hit.Send(m_hObject, target);
    }
    // If a hit led to his own death, the shooting animation must not replace the one for dying.
    if (sameLife && m_bAlive) SetAnimation(kVipShoot);
    SendToClient(Pack(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_FIRE, notice), {});
    return true;
}

bool AIVipServerObject::IsShotAccurate(float metres) const {
    // Keeps the divisor below above zero. No accuracy distance means no hit at all.
    if (m_fAccuracyDistance <= 0 || metres + m_fAccuracy <= 0) return false;
    // A percentage that falls with distance. With m_fAccuracy 20 and m_fAccuracyDistance 0.8 it is
    // 80 at 0 metres and 1600 / 40 = 40 at 20 metres.
    const float chance = m_fAccuracy * m_fAccuracyDistance * 100 / (metres + m_fAccuracy);
    return chance >= static_cast<float>(GetRandomInt(1, 100));
}

int AIVipServerObject::PickHitBox() const {
    constexpr std::array kHitBoxes{2, 3, 5};
    // A weighted draw: each weight is taken off until nothing is left. With weights 10, 30 and 60,
    // a draw of 35 leaves 25, then -5, and so picks box 3. If all weights are 0 the first box is
    // taken.
    int drawn = GetRandomInt(0, std::max(m_anHitBoxWeight[0] + m_anHitBoxWeight[1] + m_anHitBoxWeight[2], 0));
    for (std::size_t i = 0; i < kHitBoxes.size(); ++i) {
        drawn -= m_anHitBoxWeight[i];
        if (drawn <= 0) return kHitBoxes[i];
    }
    return kHitBoxes.front();
}

// --- Hits and death

bool AIVipServerObject::IsOnSideOf(const CCharacter& attacker) const {
    // He counts as on his own side, so he neither picks himself as a target nor loses health by
    // his own hits.
    return &attacker == this || GetTeamRecordOfCharacter(&attacker) == m_nTeam;
}

bool AIVipServerObject::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // The one case that returns false. A hit that costs no health still returns true.
    if (!m_bAlive || m_bSuperMode) return false;
    const SameLife sameLife(*this);
    RuleHook_OnCharacterDamaged(this, attacker, hit);
    AppliedHit applied{*this, attacker, hit, GetWeaponBute(hit.m_tWeaponType)};
    applied.m_bThrowingAxe = IsThrowingAxe(hit, applied.m_pWeapon);
    // LoseHealth sets this only when health is really lost. Without the reset, a hit from his own
    // team would report the damage of the one before.
    m_nLastDamageTaken = 0;
    if (ReduceDamage(applied)) {
        auto amount = static_cast<float>(applied.m_nDamage);
        RuleHook_OnCharacterKilledEx(m_hObject, attacker, amount, m_nHealth, hit.m_eDamageType);
        // The hook works on a float, and the fraction is cut off: 12.9 becomes 12.
        applied.m_nDamage = TruncateToInt32(amount);
        PlayHitSound(applied);
        LoseHealth(attacker, hit, applied.m_nDamage);
    }
    // Looked up after the damage is done, because the attacker may be gone by now.
    CCharacter* const fighter = FindCharacterById(attacker);
    if (!sameLife || applied.m_nDamage == 0 || !fighter) return true;
    SendHealth({});
    // Only players keep a record of hits. It is made after LoseHealth, so that it knows the health
    // lost and whether he died.
    if (auto* const player = dynamic_cast<CPlayerObj*>(fighter))
        player->RecordHit({.m_Name = GetName(),
                           .m_nDamage = m_nLastDamageTaken,
                           .m_bKilled = !m_bAlive,
                           .m_nWeaponId = hit.m_tWeaponType,
                           .m_nHitNode = static_cast<std::uint32_t>(hit.m_nHitNode),
                           .m_pVictim = this});
    return true;
}

/// His own team only frightens him.
void AIVipServerObject::LoseHealth(HOBJECT attacker, DamageStruct& hit, int damage) {
    CCharacter* const fighter = FindCharacterById(attacker);
    // Leaves m_nLastDamageTaken at 0. An attacker who can't be found isn't on his side, so that
    // damage counts.
    if (fighter && IsOnSideOf(*fighter)) return;
    const bool isInRound = g_pRoundMgr && g_pRoundMgr->IsRoundInProgressForRule();
    // Nobody scores more than the health that was left: 50 damage at 30 health counts as 30,
    // though health itself goes to -20 until OnDeath sets it to 0.
    m_nLastDamageTaken = std::min(damage, m_nHealth);
    m_nHealth -= damage;
    if (fighter && isInRound) {
        fighter->AddMatchEntry4(m_nLastDamageTaken);
        fighter->AddTotalKillScoreFromGivenDamage(m_nLastDamageTaken, false, true);
    }
    if (m_nHealth > 0) return;
    // The animation and the report flag must be set before OnDeath, which builds and sends the
    // death notice. The hook also comes first, and so meets him while m_bAlive is still set.
    SetKillAnimation(hit);
    m_bReportOnDeathFlag = hit.m_bReportOnDeath;
    RuleHook_OnCharacterKilled(attacker, this, hit);
    // The attacker is looked up again, as the hook and the scoring above have run since.
    OnDeath(FindCharacterById(attacker), MakeDeathBlow(hit, GetWeaponBute(hit.m_tWeaponType), damage));
}

void AIVipServerObject::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    if (!m_bAlive) return;
    // Set before anything else, so that a second call, even one from inside the steps below,
    // returns at once and no reward is given twice.
    m_bAlive = false;
    m_nHealth = 0;
    m_tTimedModifier = {};
    EndMatchItems();
    m_hLastAttacker = killer ? killer->m_hObject : HOBJECT{};
    m_hTarget = {};
    ResetPath();
    g_pPhysics->SetMass(m_hObject, kCorpseMass);
    LTVector dims;
    g_pPhysics->GetDims(m_hObject, dims);
    // Keeps the height but makes the body a thin pole, so it hardly blocks anybody.
    g_pPhysics->SetDims(m_hObject, {0.1f, dims.y, 0.1f});
    SendPlaySound("PlayerDie", m_hObject);

    // Read once, so that the rewards and the check at the end go by the same answer.
    const bool isInRound = g_pRoundMgr && g_pRoundMgr->IsRoundInProgressForRule();
    if (killer) CountWeaponHit(killer);
    if (killer && isInRound) {
        TellKiller(*this, *killer, blow, true);
        // -1 stands for a killer without a user, who gets no points.
        if (const int userNumber = GetUserNumberOfCharacter(killer); userNumber != -1) {
            g_pRoundMgr->m_EPMgr.CalcEventEP(userNumber, kEPKillNpc);
            GetGPAward(userNumber, kGPEscapeBonus, GetTeamRecordOfCharacter(killer));
        }
    }
    // The common death notice is worked out first, and its fields are then copied into the VIP's
    // own message, some of them into narrower types.
    const GAMEPROTO_SC_PLAYERDIE death = MakeDeathNotice({*this, killer, blow, -1}, false);
    SendToClient(Pack(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_DIE,
                      GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_DIE{
                          .m_hVictim = m_hObject,
                          .m_nVictim = tCharacterIndex,
                          .m_nAttacker = death.m_nAttacker,
                          .m_nDamageType = static_cast<std::uint16_t>(death.m_nDamageType),
                          .m_nWeaponId = death.m_nWeaponId,
                          .m_nHitNode = static_cast<std::uint8_t>(death.m_nHitNode),
                          .m_nKillStreak = death.m_nKillStreak,
                          .m_bKnifeAttack = death.m_bKnifeAttack,
                          .m_nAttackKind = static_cast<std::int8_t>(death.m_nAttackKind),
                          .m_nAIIndex = m_nAIIndex,
                          .m_nKillAnimation = static_cast<std::uint8_t>(death.m_nKillAnimation),
                          .m_bNoHitEffects = death.m_bNoHitEffects,
                          .m_nAchievements = death.m_nAchievements,
                          .m_nAmmoReward = death.m_bItemHeadshot,
                          .m_bSubWeapon = death.m_bSubWeapon,
                          .m_bReportOnDeath = death.m_bReportOnDeath}),
                 {});
    // Last, so that clients hear of his death before anything that the end of the round sends.
    if (isInRound) CheckRoundEnd();
}
