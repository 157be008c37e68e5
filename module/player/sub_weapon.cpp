// Launchers below the barrel, and special weapons that throw grenades: the client asks for a launch, is granted it, and
// then says where it goes.

#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/attack.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "player/replay_records.h"
#include "player/thrower.h"
#include "protocol/fire.h"
#include "protocol/throwing.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/senders.h"

namespace {

// Any one of three traits is enough: a rifle of the grenade subtype, the shell subtype on a weapon
// of any class, or a plain charge shot.
bool HasLauncher(const WeaponBute& weapon) {
    return (weapon.WeaponClass == kWeaponClassRifle && weapon.SubType == kGrenadeRifle) ||
           weapon.SubType == kShellType || IsPlainChargeShotWeapon(&weapon);
}

/// Takes the round that the launch costs.
bool PayLaunch(const CPlayerObj& player) {
    if (player.m_bAltWeapon && player.m_pAltWeapon) {
        const WeaponBute* const record = player.m_pAltWeapon->m_pRecord;
        return (record && IsWaveSpecialWeapon(*record)) || player.m_pAltWeapon->ConsumeShot();
    }
    const WeaponBute* const record = player.m_pWeapon ? player.m_pWeapon->m_pRecord : nullptr;
    return record && HasLauncher(*record) && player.m_pWeapon->ConsumeShot();
}

/// That of the weapon in hand; null before its first use.
const CWeapon* GetLinkedWeapon(const CPlayerObj& player) {
    const CWeapon* const linked = player.m_pAltWeapon;
    // In use means that it is switched on, or that it is the second part of the weapon in hand. If
    // neither exists, the comparison of two nulls holds, but the answer is null all the same.
    const bool isInUse = player.m_bAltWeapon || (player.m_pWeapon && player.m_pWeapon->GetSecondPart() == linked);
    return isInUse ? linked : nullptr;
}

/// He may have dropped or changed his weapon since he was granted the launch.
bool IsPermitted(const CPlayerObj& player, std::uint16_t weaponId) {
    const WeaponBute* const inHand = player.m_pWeapon ? player.m_pWeapon->m_pRecord : nullptr;
    const bool isSpecial = inHand && inHand->SpecialWeaponType != 0;
    // Here it is enough that he carries the weapon, and if not, the granted one below still
    // counts. In other matches a linked weapon that is in use decides alone, and the granted one
    // is looked at only without it.
    if (isSpecial || IsAIGameType(GetGameType())) {
        if (CarriesPart(player, weaponId)) return true;
    } else if (const CWeapon* const linked = GetLinkedWeapon(player)) {
        return linked->m_nWeaponId == weaponId;
    }
    const WeaponBute* const granted = GetWeaponBute(player.m_nPermittedWeapon);
    // Both the granted weapon itself and its launcher are accepted: if weapon 50 was granted and
    // its SubWeaponIndex is 51, a launch of 50 or 51 passes and one of 52 does not.
    return granted && IsOneOf(int{weaponId}, int{granted->WeaponId}, granted->SubWeaponIndex);
}

void Permit(CPlayerObj& player) {
    player.m_bSubWeaponPermit = true;
    // The id is kept instead of a pointer, because the weapon may be gone when the launch arrives.
    // With empty hands it is -1.
    player.m_nPermittedWeapon = player.m_pWeapon ? player.m_pWeapon->m_nWeaponId : -1;
}

}  // namespace

bool CPlayerObj::OnReqFireSubWeapon() {
    // Cleared first, so that a refused request also ends a grant that was still open. The refusal
    // itself is silent: the client just gets no acknowledgement.
    m_bSubWeaponPermit = false;
    // The dead are sorted out before PayLaunch, which takes the round already now and not when the
    // launch arrives.
    if (!m_bAlive || !PayLaunch(*this)) return true;
    Permit(*this);
    SendToClient(Pack(MSG_SC_ACK_FIRESUBWEAPON), m_hClient);
    return true;
}

bool CPlayerObj::OnFireSubWeapon(MessageReader message) {
    GAMEPROTO_SC_FIRESUBWEAPON request;
    if (!request.Read(message)) return false;
    // Values that are not finite are dropped before the grant is touched, so it stays open for a
    // proper launch.
    if (!IsFinite(request.m_vPosition) || !IsFinite(request.m_vVelocity)) return true;
    if (!m_bSubWeaponPermit) {
        PrintLogMsg(kLogSubWeaponNotAllowed, GetName());
        return true;
    }
    // One grant serves one launch. It is used up before the next checks, so a launch that they
    // turn away needs a new request.
    m_bSubWeaponPermit = false;
    if (!IsPermitted(*this, request.m_nWeaponId) || !MayThrow(*this)) return true;
    // Has to come before the record, the notice and NoteLaunch, which are all to get the same
    // position.
    KeepThrowNear(*this, request.m_vPosition);

    m_nLastSubWeaponLaunch = g_pServer->Milliseconds();
    StoreThrowGrenadeRecord(tCharacterIndex, {.m_vPosition = request.m_vPosition,
                                              .m_vVelocity = request.m_vVelocity,
                                              .m_nWeaponId = request.m_nWeaponId,
                                              .m_nPlayer = tCharacterIndex});
    // Whatever player the client names, it is its own who launches.
    SendToClient(Pack(MSG_SC_FIRESUBWEAPON, GAMEPROTO_SC_FIRESUBWEAPON{.m_vPosition = request.m_vPosition,
                                                                       .m_vVelocity = request.m_vVelocity,
                                                                       .m_nWeaponId = request.m_nWeaponId,
                                                                       .m_nPlayer = tCharacterIndex,
                                                                       .m_nValue = request.m_nValue}),
                 {});
    // The stock is charged for the weapon in hand, not for the launched one named in the request.
    // Wave special weapons are left out here, as they are in PayLaunch.
    if (m_pWeapon && !(m_pWeapon->m_pRecord && IsWaveSpecialWeapon(*m_pWeapon->m_pRecord)))
        m_aStock.TakeB(m_pWeapon->m_nWeaponId);
    NoteLaunch(*this, {.weaponId = request.m_nWeaponId, .start = request.m_vPosition});
    AddBuffId(request.m_nWeaponId);
    return true;
}

bool CPlayerObj::OnReqSubTypeGrenadeWeapon() {
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    // ConsumeShot stands last, so a round is taken only from a living player with a weapon of a
    // fitting subtype. Unlike OnReqFireSubWeapon, a refusal returns false.
    if (!m_bAlive || !weapon || !IsOneOf(weapon->SubType, kThrowerType, kFireType) || !m_pWeapon->ConsumeShot())
        return false;
    Permit(*this);
    SendToClient(Pack(MSG_SC_ACK_SUBTYPE_GRENADEWEAPON), m_hClient);
    return true;
}

bool CPlayerObj::OnSubTypeThrowGrenadeWeapon(const GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE& request) {
    if (!m_pWeapon || !IsFinite(request.m_vVelocity) || !MayThrow(*this)) return true;
    // A copy, since the request is const and the start may have to be moved nearer to the player.
    // What is noted and sent below uses this copy.
    LTVector start = request.m_vPosition;
    KeepThrowNear(*this, start);

    const WeaponBute* const weapon = m_pWeapon->m_pRecord;
    if (!weapon || weapon->WeaponId != request.m_nWeaponId) return true;  // he has just changed it
    if (!m_pWeapon->ConsumeShot() || !IsThrower(*weapon)) return true;
    NoteLaunch(*this, {.weaponId = weapon->WeaponId, .start = start});
    SendToClient(Pack(MSG_SC_SUBTYPE_THROWGRENADEWEAPON, GAMEPROTO_SC_THROWGRENADE{.m_vPosition = start,
                                                                                   .m_vVelocity = request.m_vVelocity,
                                                                                   .m_nWeaponId = weapon->WeaponId,
                                                                                   .m_nPlayer = tCharacterIndex}),
                 {});
    return true;
}
