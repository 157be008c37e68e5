// Whom a squad bot sees, its shots and its grenades.
#include "bots/aim.h"
#include "bots/animation.h"
#include "bots/controller.h"
#include "bots/other_bots.h"
#include "bots/squads/squad_bot.h"
#include "bots/squads/squad_match.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "data/texture_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/math.h"

#include <numbers>

namespace {

constexpr int kWallKind = 3;  // among a weapon's losses of power

/// A shot goes through this surface if the wall behind it is thin.
bool IsThinWall(const CastHit& hit, const LTVector& from, const LTVector& to) {
    // Casts the same segment again for far sides. The far side must carry the same surface value
    // and lie less than 20 units behind the entry: in at 100 and out at 115 is thin, out at 125 is
    // not. Where no far side is found the wall counts as thick.
    constexpr float kThin = 20;
    const auto farSide = g_pServer->CastSegment(from, to, kCastSight | kCastFarSide, RayFilterObjectType2);
    return farSide && farSide->surface == hit.surface && VectorDistance(farSide->point, hit.point) < kThin;
}

}  // namespace

// ---- Sight

/// Also while it jumps.
HOBJECT AIServerObject_Squad_Bot::FindAttackTarget(float radius, float cosineLimit, bool skipsBots) {
    return FindVisibleEnemy(radius, cosineLimit, skipsBots);
}

/// Who is very near is noticed without a look. What the last one went through has nothing to do with him.
bool AIServerObject_Squad_Bot::CanSeeTarget(HOBJECT object, float range, float cosineLimit) {
    // AdjustHit reads this count. Left at 2 from an earlier look, it would take all damage from a
    // hit on somebody at arm's length.
    m_Squad.m_nSurfaces = 0;
    return AIServerObject_Bot::CanSeeTarget(object, range, cosineLimit);
}

bool AIServerObject_Squad_Bot::HasLineOfSight(HOBJECT object) {
    constexpr float kHead = 80, kSeenAgain = 37, kSide = 10;
    CCharacter* const target = FindCharacterById(object);
    if (!target || !target->IsAlive()) return false;
    // CanShootAt adds to both values below and AdjustHit uses them later, so every new look has to
    // start from nothing.
    m_Squad.m_nSurfaces = 0;
    m_Squad.m_bLosesPower = false;
    LTRotation rotation;
    g_pServer->GetRotation(object, rotation);
    LTVector right = GetRotationRight(rotation);
    // Flattened and made a unit vector again, so that the two side points lie level with the
    // target's position and 10 units from it, however the target is tilted.
    right.y = 0;
    Normalize(right);
    const LTVector place = target->GetPosition();
    // 80 units above the target's position, or 80 + 37 = 117 while the timer from SetAttackTarget
    // runs.
    const LTVector head = place + LTVector{0, kHead + (m_Squad.m_SeenAgainTimer.IsRunning() ? kSeenAgain : 0), 0};
    const bool answersFire = m_Squad.m_hAttacker == object;
    // Head first, then one side, then the other. The first open way ends the search, so one free
    // point is enough.
    return CanShootAt(head, answersFire) || CanShootAt(place - kSide * right, answersFire) ||
           CanShootAt(place + kSide * right, answersFire);
}

/// Through most walls it only answers fire.
bool AIServerObject_Squad_Bot::CanShootAt(const LTVector& point, bool answersFire) {
    constexpr LTVector kEyes{0, 80, 0};
    constexpr int kMostSurfaces = 6;
    LTVector from = GetPosition() + kEyes;
    const LTVector way = Normalized(point - from);
    // Each turn casts from just behind the last surface. Six surfaces can be passed; at the
    // seventh hit passed is 6 and the way is closed, which also bounds the loop.
    for (int passed = 0;; ++passed) {
        const auto hit = g_pServer->CastSegment(from, point, kCastSight, RayFilterObjectType2);
        if (!hit) return true;
        const TextureBute* const texture = GetTextureBute(static_cast<int>(hit->surface));
        if (!texture || texture->TextureType == 0 || passed == kMostSurfaces) return false;
        // The wall and edge flags of a texture count only against an attacker.
        // PerfectWallShotEnabled alone lets the look through at other times.
        const bool isWall = answersFire && texture->WallShotEnabled;
        const bool isEdge = answersFire && texture->EdgeShotEnabled;
        if (!isWall && !isEdge && !texture->PerfectWallShotEnabled) return false;
        // One surface of a type other than 9 or 18 is enough to set this for the whole look;
        // AdjustHit then asks for another damage ratio.
        if (!IsOneOf(texture->TextureType, 9, 18)) m_Squad.m_bLosesPower = true;
        // With the edge flag but without the wall flag the surface must be thin too.
        if (!isWall && isEdge && !IsThinWall(*hit, from, point)) return false;
        ++m_Squad.m_nSurfaces;
        // One unit further along the way, or the next cast would start on the surface it has just
        // hit.
        from = hit->point + way;
    }
}

void AIServerObject_Squad_Bot::AdjustHit(DamageStruct& hit) const {
    constexpr float kLeast = 0.01f;
    // Nothing was in the way, so the hit keeps its full damage and its effects.
    if (m_Squad.m_nSurfaces == 0) return;
    hit.m_bNoHitEffects = m_Squad.m_bLosesPower;  // as for people who shoot through walls
    const float rate = GetWallShotDamageRatio(GetWeaponRecord(), m_Squad.m_bLosesPower ? kWallKind : 0);
    // Behind two or more surfaces a hit does no damage. Behind one, a ratio of 0.7 turns 100 into
    // 70; a ratio below kLeast is not applied.
    if (m_Squad.m_nSurfaces > 1)
        hit.m_fDamageAmount = 0;
    else if (rate >= kLeast)
        hit.m_fDamageAmount *= rate;
}

// Takes the first enemy that fits, in the order of FindEnemiesAround, and doesn't compare
// distances to find the nearest. An empty result means that nobody is near enough, and callers use
// it as that test.
std::optional<LTVector> AIServerObject_Squad_Bot::FindEnemyDirection(float radius) const {
    LTVector own, place;
    g_pServer->GetPosition(m_hObject, own);
    for (const HOBJECT enemy : FindEnemiesAround(*this, radius))
        if (g_pServer->GetPosition(enemy, place) && HorizontalDistance(own, place) < radius)
            return Normalized(WayOverGround(own, place));
    return {};
}

void AIServerObject_Squad_Bot::SetAttackTarget(HOBJECT object) {
    constexpr std::uint32_t kSeenAgain = 175;  // ms
    // States set the target again in each update while they see it. Without this return the timer
    // below could be started over and over.
    if (object == GetAttackTarget()) return;
    AIServerObject_Bot::SetAttackTarget(object);
    if (!object) {
        // With the target gone its attacker is forgotten too, so answering fire needs a new hit.
        // The last target stays, for the comparison below.
        m_Squad.m_hAttacker = {};
        return;
    }
    // Target A, then none, then A again starts the timer. A, then B, then A doesn't, as B is the
    // last target by then.
    if (object == m_Squad.m_hLastTarget) m_Squad.m_SeenAgainTimer.Start(kSeenAgain);
    m_Squad.m_hLastTarget = object;
}

void AIServerObject_Squad_Bot::NoticeAttacker(const CCharacter& enemy) {
    constexpr std::uint32_t kRemembers = 1000;  // ms
    AIServerObject_Bot::NoticeAttacker(enemy);
    // Only one attacker is kept: a second one takes the place of the first, and HasLineOfSight
    // then answers only his fire.
    m_Squad.m_hAttacker = enemy.m_hObject;
    m_Squad.m_AttackerTimer.Start(kRemembers);
}

// ---- Grenades

void AIServerObject_Squad_Bot::TakeFirstWeapon() {
    TakeWeapon(FindUsableSlot(kTargetSlotPrimary));
}

/// Its plan asks again and again while it stands at the place.
void AIServerObject_Squad_Bot::PrepareGrenadeThrow(const LTRotation& rotation, const LTVector& target) {
    // The last test keeps a repeated request from replacing the rotation and target and from
    // entering the state again, which would begin its second of aiming anew.
    if (!HasThrowable() || !GetController() || GetController()->IsInOrEnters(kBotStateSquadGrenadeAttack)) return;
    TakeWeapon(FindUsableSlot(kTargetSlotThrowable1));
    // Kept in the bot because the throw comes later: ThrowPreparedGrenade takes the rotation, and
    // the grenade state checks the target in each update.
    m_Squad.m_rGrenadeRotation = rotation;
    m_Squad.m_vGrenadeTarget = target;
    LookAlong(GetRotationForward(rotation));
    GetAnimation()->PlayIdle(IsCrouching(), true);
    GetController()->ChangeState(kBotStateSquadGrenadeAttack);
    SetMoveStance(BotStance::Stand, true);
}

void AIServerObject_Squad_Bot::ThrowPreparedGrenade() {
    constexpr float kAngle = std::numbers::pi_v<float> / 8;  // above the way that its squad has chosen
    // The weapon may have changed since the preparation. Then nothing is thrown and nothing
    // counted.
    if (!IsHoldingThrowable()) return;
    LTRotation aim = m_Squad.m_rGrenadeRotation;
    // A turn of 22.5 degrees around the rotation's own right axis, so the side direction stays as
    // chosen.
    RotateAroundAxis(aim, GetRotationRight(aim), -kAngle);
    LTRotation own;
    g_pServer->GetRotation(m_hObject, own);
    // The start point follows how the bot stands now, the flight follows the stored rotation.
    LaunchGrenade(GetThrowStart(own), aim);
    CountSquadGrenade();
    TakeFirstWeapon();
}

void AIServerObject_Squad_Bot::FinishGrenadeAttack() {
    TakeFirstWeapon();
    ForceLeaderSquadMove();
}

void AIServerObject_Squad_Bot::EndGrenadeStance() {
    if (GetAnimation()) GetAnimation()->PlayIdle(IsCrouching(), true);
    ForceLeaderSquadMove();
}

bool AIServerObject_Squad_Bot::HasGrenadeAmmo() const {
    // No weapon in the slot counts as no ammunition, like an empty clip.
    const CWeapon* const grenade = GetWeapon(GetWeaponSlotItem(kTargetSlotThrowable1));
    return grenade && grenade->m_nClip != 0;
}
