// What each bullet of a shot has hit, and whether that can be.

#include "ai/server_object.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "cheat/options.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/arcade/soccer.h"
#include "player/attack.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "player/shot.h"
#include "player/sub_zones.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/math.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

// Kinds of surfaces. What stands behind a 6 is hit without further effects.
constexpr int kPassedThrough = 6;
// Two kinds count as bodies, 0 and 1. FlyBullet asks this only for hits that come after a 6.
constexpr bool IsBody(int hitKind) { return hitKind == 0 || hitKind == 1; }

// The first case that fits wins, so a blow with a hit sound is melee even if the weapon has a
// special type. `present` is the type that m_Damage holds from before; of those only the card shot
// survives, and only when no earlier case applies.
int GetDamageType(const WeaponBute& weapon, bool knifeAttack, int present) {
    const int special = weapon.SpecialWeaponType;
    if ((knifeAttack || weapon.WeaponClass == kWeaponClassKnife) && !weapon.KnifeHitSoundName.empty())
        return kDamageMelee;
    if (IsSpecialFireType(special)) return kDamageSpecialWeapon;
    // The offset is carried over: the third barrier type becomes the third barrier damage. Both
    // lists must therefore keep the same order and have no gaps.
    if (special >= kSpecialFirstBarrier && special <= kSpecialLastBarrier)
        return kDamageFirstBarrier + special - kSpecialFirstBarrier;
    return present == kDamageCardShot ? present : kDamageShot;
}

/// The point is where the client says. It must lie in the object, whichever way that is turned, or near it.
bool IsAtObject(const ClientHit& hit) {
    constexpr float kTolerance = 100;
    LTVector position, dims;
    // An object without a position or dims counts as not hit there, so the callers take it as a
    // mismatch.
    if (!g_pServer->GetPosition(hit.m_hObject, position) || !g_pPhysics->GetDims(hit.m_hObject, dims)) return false;
    // The diagonal of x and z covers the object at any turn around the vertical axis: dims of 30
    // and 40 give 50, plus 100 makes 150 for both. The height doesn't change with the turn and
    // gets the tolerance alone.
    const float width = std::hypot(dims.x, dims.z) + kTolerance;
    return IsPointInsideBox(hit.m_vPoint, BoxAround(position, {width, dims.y + kTolerance, width}));
}

/// Until a blow from a slow line arrives, its monster may be far away, or live again somewhere else.
bool HasLeft(const ClientHit& hit, float distanceSqr) {
    // With the option off this is false, and the distance of a blow refuses no monster. With it
    // on, the point must be both outside the position gap and outside the monster's box.
    return GetCheckOption<CKnifeHack>().IsActive() && !HackKnife::IsWithinPositionGap(distanceSqr) && !IsAtObject(hit);
}

/// The client sees somebody where he isn't. The shot is shown without this hit.
void RejectPlace(ClientHit& hit, const LTVector& position) {
    // Only a target found as a character is logged; the hit is hidden either way.
    if (const CCharacter* const target = FindCharacterById(hit.m_hObject)) {
        const UserInfo* const user = GetUserInfoSlot(target->tCharacterIndex);
        PrintLog(PrintLevel::Debug, "HOST SHIFTING BUG : %d %s %d, %f %f %f\r\n", target->tCharacterIndex,
                 user ? std::string_view(user->szUserCharname) : std::string_view(), hit.m_hObject, position.x,
                 position.y, position.z);
    }
    HideHit(hit);
}

// Hits without an object, such as those on walls, are copied as they are. The result stands at the
// same index as in the report.
void ShowWithoutVictims(std::span<ClientHit> hits, ClientBullet& shown) {
    for (std::size_t i = 0; i < hits.size(); ++i) {
        if (hits[i].m_hObject) HideHit(hits[i]);
        shown.m_Hits[i] = hits[i];
    }
}

}  // namespace

// Goes through the hits in the order of the report and copies those to be shown to the same index
// of the broadcast. The count stays that of the report, so the indices of both match even when a
// hit is left out or the bullet ends early.
void PlayerShot::FlyBullet(int bullet) {
    const std::span hits = m_Fire.m_Bullets[bullet].Hits();
    ClientBullet& shown = m_Broadcast.m_Bullets[bullet];
    shown.m_nHitCount = static_cast<std::uint8_t>(hits.size());
    const bool isLauncher = m_Shooter.m_bAltWeapon;  // below the barrel
    // Noted once for a shot, with its first bullet, however many follow. It has to stand before
    // the return for weapons that only explode, which would skip it.
    if (bullet == 0 && (isLauncher || AlsoExplodes(*m_pRecord)))
        NoteLaunch(m_Shooter, {.weaponId = m_pRecord->WeaponId, .start = m_Fire.m_vPosition});
    if (OnlyExplodes(*m_pRecord)) return ShowWithoutVictims(hits, shown);
    // m_Damage is shared by all bullets of the shot, so what the last one set must be cleared
    // here.
    m_Damage.m_bNoHitEffects = false;
    bool hasPassed = false;
    boost::container::static_vector<HOBJECT, 4> harmed;  // a bullet has no more hits

    for (std::size_t i = 0; i < hits.size(); ++i) {
        ClientHit& hit = hits[i];
        // A hit on the shooter himself ends the bullet, with everything listed after it.
        if (hit.m_hObject == m_Shooter.m_hObject) return;
        // The order of the hits matters. With kinds 6, 0 the first sets hasPassed and the second,
        // a body, loses its effects; with 0, 6 nothing is changed. Once set, m_bNoHitEffects stays
        // for the rest of the bullet.
        if (!hasPassed)
            hasPassed = hit.m_nHitKind == kPassedThrough;
        else if (IsBody(hit.m_nHitKind))
            m_Damage.m_bNoHitEffects = true;

        // Each bullet harms everybody once. Pellets are bullets of their own.
        if (std::ranges::find(harmed, hit.m_hObject) != harmed.end()) {
            // Still shown, but without a second damage. Only objects that were really harmed are
            // in the list, so one whose first hit was merely shown is tried again.
            shown.m_Hits[i] = hit;
            continue;
        }

        // Has to come first: the hook is given m_Damage, and the same struct is sent to the target
        // afterwards.
        MeasureDamage(hit);
        RuleHook_OnPlayerShot(&m_Shooter, m_Damage, hit.m_hObject, hit.m_vPoint, m_Fire.m_Extra.m_rRotation, bullet,
                              static_cast<int>(i));
        const Hit result = IsHitOnCharacter(hit.m_hObject) ? HitCharacter(hit) : HitOther(hit);
        if (result == Hit::EndsBullet) return;
        if (result != Hit::Left) shown.m_Hits[i] = hit;
        if (result == Hit::Harmed) harmed.push_back(hit.m_hObject);
    }
}

bool PlayerShot::IsHitOnCharacter(HOBJECT object) const { return IsCharacterObject(object); }

// Overwrites node, amount and type for each hit; the other fields keep what was filled in for the
// whole shot.
void PlayerShot::MeasureDamage(const ClientHit& hit) {
    m_Damage.m_nHitNode = static_cast<std::int32_t>(hit.m_nHitNode);
    // The type is tested before the next step replaces it. A joker's amount stays as it was set,
    // instead of being scaled from the client's number.
    if (m_Damage.m_eDamageType != kDamageJoker) m_Damage.m_fDamageAmount = ScaleOwnDamage(m_Shooter, hit.m_nDamage);
    m_Damage.m_eDamageType = GetDamageType(*m_pRecord, m_Fire.m_bKnifeAttack, m_Damage.m_eDamageType);
}

// A wrong place costs only this hit, and the bullet flies on. A failed check of reach, aim, line
// or damage ends the bullet.
PlayerShot::Hit PlayerShot::HitCharacter(ClientHit& hit) {
    if (HackHidden::CheckOnFire(&m_Shooter, m_Shooter.m_bRespawnAck)) return Hit::EndsBullet;
    const int type = GetGameType();
    // Stays null where the player meets no monsters, so everything that asks for `!monster` below
    // treats the target as a player.
    const AIServerObjectBase* const monster = MeetsMonsters(m_Shooter) ? FindMonster(hit.m_hObject) : nullptr;
    const bool isRace = type == kGameTypeAI && GetCurrentMapKind() == kMapKindRacing;
    // In a race, an object that is neither a monster nor a character is left out of the broadcast.
    if (isRace && !monster && !FindCharacterById(hit.m_hObject)) return Hit::Left;

    LTVector position;
    g_pServer->GetPosition(hit.m_hObject, position);
    const float distanceSqr = VectorDistanceSqr(hit.m_vPoint, position);
    // Written as a negated "less than" so that a distance that is not a number counts as too far.
    // For monsters the distance matters only with blows, and then only if HasLeft agrees.
    if (!(distanceSqr < kHitDistanceSqr) && (!monster || (m_Fire.m_bKnifeAttack && HasLeft(hit, distanceSqr)))) {
        RejectPlace(hit, position);
        return Hit::Shown;
    }

    // Close to the target, the reach is measured to the point on its body; otherwise to the
    // position that the server knows.
    const LTVector target = HackKnife::IsWithinPositionGap(distanceSqr) ? hit.m_vPoint : position;
    if (!IsInReach(target) || !IsAimPlausible() || !HasClearLine(hit) ||
        !IsDamagePlausible(hit, monster ? monster->m_nModelType : 0))
        return Hit::EndsBullet;

    UpdatePlayerSubZoneState(&m_Shooter);
    const HitVictim victim(hit.m_hObject);
    m_bHitCharacter |= static_cast<bool>(victim);
    // A hit that comes too early is shown and booked, and its target is listed as a victim, but no
    // damage is sent.
    const bool harms = !IsTooEarly();
    if (harms) {
        MarkFirstShot(m_Damage, m_bFirstHitMarked);
        m_Damage.Send(m_Shooter.m_hObject, hit.m_hObject, monster != nullptr);
    }
    victim.Book(m_Shooter, m_Damage);
    // The list holds four and can't grow. Further victims still take their damage, they just
    // aren't listed; one hit by several pellets can stand here more than once.
    if (m_Victims.size() < m_Victims.capacity()) m_Victims.push_back(hit.m_hObject);
    return harms ? Hit::Harmed : Hit::Shown;
}

/// Level objects take what they are given.
PlayerShot::Hit PlayerShot::HitOther(const ClientHit& hit) {
    // Walls and hits without damage need no check, as nothing is sent for them.
    if (!hit.m_hObject || hit.m_nDamage == 0) return Hit::Shown;
    if (IsGuarded(hit.m_hObject)) {
        // Unlike on a character, any refusal here, even a hit that is too early, sets m_bCheated.
        // Things that aren't guarded skip all of this.
        if (!IsAtObject(hit) || !IsInReach(hit.m_vPoint) || !HasClearLine(hit) || IsTooEarly() ||
            HackDamageHack::CheckWeaponDamage(&m_Shooter, *m_pRecord, hit.m_nDamage, m_Fire.m_bKnifeAttack)) {
            m_bCheated = true;
            return Hit::EndsBullet;
        }
    }
    m_Damage.Send(m_Shooter.m_hObject, hit.m_hObject);
    return Hit::Harmed;
}

// ---- Checks. Their order counts: each may report the player.

bool PlayerShot::IsInReach(const LTVector& target) {
    // Nobody is hurt while a goal is celebrated, nor where his client says: movement isn't taken.
    if (IsSoccerMap() && IsSoccerGoalPending()) return false;
    // The speed is judged only once the reach was accepted, because `&&` stops at the first
    // refusal.
    return !HackKnife::Check(&m_Shooter, m_vShooter, m_Fire.m_nWeaponId, target, m_Fire.m_bKnifeAttack) && !IsTooFast();
}

bool PlayerShot::IsTooFast() {
    // The answer is kept for the whole shot: eight pellets ask HackAttackSpeed once, not eight
    // times.
    if (!m_TooFast) m_TooFast = HackAttackSpeed::Check(&m_Shooter, m_Fire);
    return *m_TooFast;
}

/// After a reload or a change of weapons. Blows wait for neither, nor does the character type's own weapon.
bool PlayerShot::IsTooEarly() const {
    if (m_pWeapon->m_nHandle == m_Shooter.m_nVVIPWeapon) return false;
    // CheckFireTime stands first on purpose of order: it runs for blows, too, and only its answer
    // is dropped for them.
    return HackAnim::CheckFireTime(&m_Shooter, m_Fire.m_nFireTime, m_Fire.m_bKnifeAttack) && !m_Fire.m_bKnifeAttack;
}

bool PlayerShot::IsAimPlausible() const {
    const int mapKind = GetCurrentMapKind();
    if (m_Fire.m_bKnifeAttack || mapKind == -1 || mapKind == kMapKindSoccer) return true;
    const auto [yaw, pitch] = m_Fire.m_fViewAngles;
    const auto [yawChange, pitchChange] = m_Fire.m_fViewChanges;
    // The message holds yaw before pitch, while pitch is handed over first here, and the changes
    // likewise.
    return !HackAutoAim::Check(&m_Shooter, pitch, yaw, pitchChange, yawChange);
}

bool PlayerShot::HasClearLine(const ClientHit& hit) const {
    // The two answers have opposite meanings: true from the first refuses the hit, true from the
    // second accepts it.
    return !CheckMountedWeaponDim(&m_Shooter, m_pRecord->WeaponId, m_Fire.m_vPosition, hit.m_vPoint) &&
           HackWallHack::OnReceiveShotPacket(&m_Shooter, m_pRecord->WeaponId, m_Fire.m_vPosition, hit.m_vPoint);
}

bool PlayerShot::IsDamagePlausible(const ClientHit& hit, int targetModel) {
    // Judges the damage that the client reported, not the scaled amount in m_Damage. A refusal
    // here ends the bullet without setting m_bCheated; only the hit box check below does that.
    if (!HackDamageHack::OnReceiveShotPacket(&m_Shooter, {.m_nWeaponId = m_pRecord->WeaponId,
                                                          .m_vMuzzle = m_Fire.m_vPosition,
                                                          .m_vHitPoint = hit.m_vPoint,
                                                          .m_nDamage = hit.m_nDamage,
                                                          .m_nHitNode = static_cast<std::uint8_t>(hit.m_nHitNode),
                                                          .m_bKnifeAttack = m_Fire.m_bKnifeAttack,
                                                          .m_nTargetModel = static_cast<std::uint8_t>(targetModel),
                                                          .m_nAttackKind = m_Fire.m_nAttackKind,
                                                          .m_nDamageLimit = m_Fire.m_nDamageLimit}))
        return false;
    if (!m_Shooter.GetFightSteps().m_bHitBoxes) return true;
    if (HackDamageHack::CheckHitBox(&m_Shooter, hit.m_nNodeChecksum, hit.m_nNodeIndex, hit.m_hObject)) return true;
    m_bCheated = true;
    return false;
}
