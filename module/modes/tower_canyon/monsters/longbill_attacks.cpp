// Whom the canyon's gunman attacks, and what he does to them.
#include "data/weapon_bute.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/common/throws.h"
#include "modes/tower_canyon/monsters/longbill_controller.h"
#include "modes/tower_canyon/monsters/longbill_objects.h"
#include "modes/tower_canyon/server_object.h"
#include "player/player_obj.h"
#include "protocol/longbill.h"
#include "shell/level_rays.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "world/character_box.h"

#include <algorithm>
#include <numbers>

namespace {

/// One of the living who fit, each with the same chance; null for none.
template <class Fits>
CCharacter* DrawPlayer(Fits&& fits) {
    // Has room for the greatest number of players, so the array needs no check as long as
    // ForEachPlayer names each of them once.
    std::array<CCharacter*, kMaxPlayers> found{};
    std::size_t count = 0;
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        if (fits(player)) found[count++] = &player;
    });
    // The count is tested first because a remainder by 0 is undefined. With 3 found, a draw of 7
    // picks index 1.
    return count > 0 ? found[static_cast<std::size_t>(Rand()) % count] : nullptr;
}

/// From above.
LTVector DirectionTo(const LTVector& from, const LTVector& to) { return Normalized(WayOverGround(from, to)); }

// The accuracy is a percentage: at 30 a draw of 0.25 hits and one of 0.31 misses.
bool IsHitBy(float accuracy) { return GetRandomClosed() * 100 <= accuracy; }

}  // namespace

// --- Whom

CCharacter* WesleyLongbillController::GetVictim() const {
    // The victim is kept as a handle and looked up each time, since he may leave or die between
    // two steps. A dead one counts as none.
    CCharacter* const victim = m_hVictim ? g_pCharacterMgr->GetCharacterByHandle(m_hVictim) : nullptr;
    return victim && victim->IsAlive() ? victim : nullptr;
}

// The slot as the messages carry it, with -1 for no living victim.
std::int8_t WesleyLongbillController::GetVictimSlot() const {
    const CCharacter* const victim = GetVictim();
    return static_cast<std::int8_t>(victim ? victim->tCharacterIndex : -1);
}

bool WesleyLongbillController::FindMeleeTarget() {
    const LTVector position = GetOwnerPosition();
    CCharacter* found = nullptr;
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        const LTVector place = player.GetPosition();
        // Takes the first who fits in the order of the players, not the nearest. Once somebody is
        // found, the tests for the others are skipped.
        if (!found && IsObjectInSphere(player.m_hObject, position, m_fMeleeRange) && !IsLevelBetween(position, place))
            found = &player;
    });
    // If nobody is near, the former victim stays, unlike in PickGasShellTarget, which clears him.
    if (found) m_hVictim = found->m_hObject;
    return found != nullptr;
}

// True means that the state has already changed, so the caller has nothing more to choose.
bool WesleyLongbillController::StrikesWhoComesNear() {
    if (!FindMeleeTarget()) return false;
    ChangeTo(kMeleeAttack, kMeleeAttack);
    return true;
}

bool WesleyLongbillController::PickGasShellTarget() {
    const LTVector position = GetOwnerPosition();
    const CCharacter* const victim =
        DrawPlayer([&](CCharacter& player) { return IsObjectInSphere(player.m_hObject, position, m_fGasThrowRange); });
    m_hVictim = victim ? victim->m_hObject : HOBJECT{};
    return victim != nullptr;
}

/// Who has most health, and of those in the gas, if there are any.
bool WesleyLongbillController::PickAimShootingTarget() {
    CCharacter* best = nullptr;
    bool isBestInGas = false;
    ForEachPerson(IsLiving, [&](CCharacter& player) {
        const bool isInGas = IsInGasSmoke(player);
        // Between two who are both in the gas or both outside, the healthier wins, and a tie stays
        // with the earlier one. Otherwise the one in the gas wins: 40 health inside beats 100
        // outside.
        if (best && (isInGas == isBestInGas ? player.m_nHealth <= best->m_nHealth : isBestInGas)) return;
        best = &player;
        isBestInGas = isInGas;
    });
    // With nobody alive, the victim and the aiming point stay as they were.
    if (!best) return false;
    m_hVictim = best->m_hObject;
    PickAimShootingPoint(*best);
    return true;
}

/// The last one that sees him.
void WesleyLongbillController::PickAimShootingPoint(CCharacter& victim) {
    const LTVector target = victim.GetPosition();
    // Stays -1 if no point sees the victim. PickAimShootingTarget returns true all the same, so
    // whoever uses the index has to allow for that.
    m_nAimPointIndex = -1;
    for (std::size_t i = 0; i < m_AimShootingPoints.size(); ++i)
        if (m_AimShootingPoints[i].exists && !IsLevelBetween(m_AimShootingPoints[i].position, target))
            m_nAimPointIndex = static_cast<int>(i);
}

/// In the direction of his hiding place, wherever he looks himself.
bool WesleyLongbillController::CanNormalAttack(CCharacter& player) const {
    // Turns radians into degrees for the comparison with m_fNormalAngle. The angle counts to
    // either side: a value of 30 covers a wedge of 60 degrees.
    constexpr float kDegrees = 180 / std::numbers::pi_v<float>;
    const LTVector from = GetOwnerPosition(), to = player.GetPosition();
    return HorizontalDistance(from, to) <= m_NormalAttack.range &&
           AngleBetween(GetRotationForward(m_rHidingRot), DirectionTo(from, to)) * kDegrees <= m_fNormalAngle &&
           !IsLevelBetween(from, to);
}

// Sideways from the way he faces in hiding, not from where he happens to look. Left is the
// negative side: a distance of 150 becomes -150.
LTVector WesleyLongbillController::GetSidePoint(float distance, bool left) const {
    return GetOwnerPosition() + GetRotationRight(m_rHidingRot) * (left ? -distance : distance);
}

/// Only who is behind him.
bool WesleyLongbillController::CanShootFromSide(CCharacter& player, bool left) const {
    // Range and view are measured from the point he would step out to, not from where he stands
    // now.
    const LTVector from = GetSidePoint(m_fSideStep, left), to = player.GetPosition();
    // A product below 0 means more than 90 degrees away from the direction he faces in hiding.
    return HorizontalDistance(from, to) <= m_HidingShot.range &&
           DotProduct3(GetRotationForward(m_rHidingRot), DirectionTo(from, to)) < 0 && !IsLevelBetween(from, to);
}

// Players in front of him come first; only if there are none does he look for one to shoot from
// the side. It sets the victim and returns the state but doesn't change to it. With kNoState the
// former victim stays.
WesleyLongbillController::State WesleyLongbillController::ChooseHidingAttack() {
    // The wider of the two ranges, 2000 for 1500 and 2000, sorts out the distant before the tests
    // that look through the level.
    const float reach = std::max(m_NormalAttack.range, m_HidingShot.range);
    const LTVector position = GetOwnerPosition();
    const auto isNear = [&](CCharacter& player) { return IsObjectInSphere(player.m_hObject, position, reach); };
    if (const CCharacter* const victim =
            DrawPlayer([&](CCharacter& player) { return isNear(player) && CanNormalAttack(player); })) {
        m_hVictim = victim->m_hObject;
        return WantsTo(kGasPause, kHidingGasChance) ? kThrowGasShell : kHidingNormalShooting;
    }
    CCharacter* const victim = DrawPlayer([&](CCharacter& player) {
        return isNear(player) && (CanShootFromSide(player, true) || CanShootFromSide(player, false));
    });
    if (!victim) return kNoState;
    m_hVictim = victim->m_hObject;
    // The victim passed the test for at least one side, so if the left fails, the right is free.
    // If both are, he takes the left.
    m_bShootLeft = CanShootFromSide(*victim, true);
    // Sent for both outcomes, also if he throws a gas shell instead of shooting.
    SendToClient(
        Pack(MSG_SC_AIMODE_WESLEYLONGBILL_HIDINGSHOOTING_NOTIFY_DIR,
             GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_HIDINGSHOOTING_NOTIFY_DIR{
                 .m_nAIIndex = Monster().GetAIIndex(), .m_nAIKind = Monster().GetAIKind(), .m_bLeft = m_bShootLeft}),
        {});
    return WantsTo(kHidingGasPause, kHidingGasChance) ? kHidingThrowGasShell : kHidingShootingReady;
}

// --- How. A hit may end his time in the match: then there is nothing more to do.

void WesleyLongbillController::Hit(CCharacter& victim, int damage, const char* skill) {
    // The monster's own value for this skill is added to the base damage: 30 and a value of 5 make
    // 35.
    const int whole = damage + Monster().GetNamedValue(skill);
    Strike(Monster(), victim.m_hObject, {.damage = static_cast<float>(whole), .forced = false});
}

void WesleyLongbillController::DoMeleeAttack(CCharacter& victim) {
    // The handle is taken before the hit, because the victim may be gone after it. From there on
    // only this local is used, none of the members.
    const HOBJECT object = victim.m_hObject;
    // Set before the hit, which may end his life and with it the right to touch his members.
    m_bActionDone = true;
    Hit(victim, m_nMeleeDamage, "MeleeAttack");
    auto* const player = FindObject<CPlayerObj>(object);
    // Only a player who is holding the weapon of his primary slot loses it.
    if (player && player->GetCurrentWeaponSlot() == kTargetSlotPrimary) player->ForceDropWeapon();
}

// A miss also counts as a shot and as the action done. Both are noted before the hit, which has to
// come last.
void WesleyLongbillController::Fire(CCharacter& victim, const Gun& gun, const char* skill) {
    m_bActionDone = true;
    ++m_nShotCount;
    if (IsHitBy(gun.accuracy)) Hit(victim, gun.damage, skill);
}

void WesleyLongbillController::DoAimShooting(CCharacter& victim) {
    m_bActionDone = true;
    ++m_nShotCount;
    // The way is tested at the moment of firing, so a victim who has got behind a wall since he
    // was picked isn't hit, however good the draw.
    const bool isHit = IsHitBy(m_AimShot.accuracy) && !IsLevelBetween(GetOwnerPosition(), victim.GetPosition());
    // Goes out before the damage: if the hit kills the victim, GetVictimSlot would give -1.
    SendToClient(Pack(MSG_SC_AIMODE_WESLEYLONGBILL_AIMSHOOTING_FIRE,
                      GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_AIMSHOOTING_FIRE{.m_nAIIndex = Monster().GetAIIndex(),
                                                                          .m_nAIKind = Monster().GetAIKind(),
                                                                          .m_nTarget = GetVictimSlot(),
                                                                          .m_bHit = isHit}),
                 {});
    if (isHit) Hit(victim, m_AimShot.damage, "AimShooting");
}

void WesleyLongbillController::SendShootInterval(const Gun& gun) const {
    SendToClient(Pack(MSG_SC_AIMODE_WESLEYLONGBILL_NOTIFY_SHOOT_INTERVAL,
                      GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_NOTIFY_SHOOT_INTERVAL{.m_nAIIndex = Monster().GetAIIndex(),
                                                                               .m_nAIKind = Monster().GetAIKind(),
                                                                               .m_nTarget = GetVictimSlot(),
                                                                               .m_fSeconds = gun.interval}),
                 {});
}

void WesleyLongbillController::PlaceSettingC4() {
    // Set even if the explosive can't be made, so a failure counts as done too.
    m_bActionDone = true;
    auto* const explosive = dynamic_cast<WesleyLongbillSettingC4*>(g_pServer->CreateObject(
        g_pServer->FindClass("WesleyLongbillSettingC4"), {.position = m_vC4Place, .rotation = m_rC4Rotation}));
    if (!explosive) return;
    // GetSettingC4 and RemoveCreations find the explosive by this handle.
    m_hSettingC4 = explosive->m_hObject;
    // The monster's own value raises the ordinary damage only, not the damage to the core. The
    // owner is passed on as an index, which doesn't tie the explosive to his lifetime.
    explosive->Setup({.m_fDamage = m_fC4Damage + static_cast<float>(Monster().GetNamedValue("SettingC4")),
                      .m_fDamageToCore = m_fC4DamageToCore,
                      .m_fBoomRange = m_fC4BoomRange,
                      .m_fBoomTime = m_fC4BoomTime,
                      .m_nOwnerAIIndex = Monster().GetAIIndex()});
}

void WesleyLongbillController::ThrowGasShell(const LTVector& from, const LTVector& target, float angle, float speed) {
    m_bActionDone = true;
    auto* const shell = dynamic_cast<WesleyLongbillThrowGasShell*>(
        ThrowFrom(Monster(), "WesleyLongbillThrowGasShell", from, {.target = target, .angle = angle, .speed = speed}));
    if (shell) shell->SetOwner(Monster());
}
