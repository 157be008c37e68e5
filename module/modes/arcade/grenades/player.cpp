/*
 * Keeps hits from a player's own team from hurting him and looks after the throwable slot that the
 * boxes fill. Grenades come in through GiveSlot3Weapon, which the rule calls when a box is taken,
 * and go out by a throw or by death. Both ways out end in the same notice that the player has none
 * left.
 */
#include "modes/arcade/grenades/player.h"

#include "character/damage.h"
#include "character/find_character.h"
#include "character/weapon_steps.h"
#include "equipment/weapon.h"
#include "player/launches.h"
#include "player/slot_weapon.h"
#include "protocol/throwing.h"
#include "rules/player_records.h"
#include "shell/class_registration.h"
#include "shell/senders.h"

namespace {

constexpr int kGrenadeSlot = kTargetSlotThrowable1;
constexpr LTVector kFall{0, -2500, 0};  // cm/s

}  // namespace

// The rule's GetPlayerClass gives this class name as a string, so a new name has to be changed
// there, too.
REGISTER_CLASS(GamePlayer_GrenadeKnife);

/// His own grenades don't hurt him either.
bool GamePlayer_GrenadeKnife::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    const CCharacter* const character = FindCharacterById(attacker);
    if (character && GetTeamRecordOfCharacter(character) == GetTeamRecordOfCharacter(this)) return true;
    return CPlayerObj::ApplyDamage(attacker, hit);
}

void GamePlayer_GrenadeKnife::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Comes before the base class handles the death, so that slot, position and m_bAlive are still
    // those from before it.
    if (m_bAlive && !m_bImmortal) DropGrenadeOnDeath();
    CPlayerObj::OnDeath(killer, blow);
}

void GamePlayer_GrenadeKnife::DropGrenadeOnDeath() {
    // The pointer is used for the notice, the launch and the ammunition, all before EmptySlot
    // takes the weapon away.
    CWeapon* const grenade = GetOwnWeapon(*this, GetWeaponSlotItem(kGrenadeSlot));
    if (!grenade) return;
    SendToClient(Pack(MSG_SC_THROWGRENADE, GAMEPROTO_SC_THROWGRENADE{.m_vPosition = GetPosition(),
                                                                     .m_vVelocity = kFall,
                                                                     .m_nWeaponId = grenade->m_nWeaponId,
                                                                     .m_nPlayer = tCharacterIndex}),
                 {});
    NoteLaunch(*this, {.weaponId = grenade->m_nWeaponId, .start = GetPosition()});
    grenade->SetClipAmmo(0);  // his client may still say that he throws it
    grenade->SetReserveAmmo(0);
    EmptySlot(*this, kGrenadeSlot);
    SendSpentOut();
}

void GamePlayer_GrenadeKnife::OnMsgThrowGrenade(const GAMEPROTO_CS_THROWGRENADE& request) {
    // Comparing the slot before and after the throw limits the notice to the throw that used up
    // the grenade. A request with an empty slot sends none, nor does a throw that leaves the
    // weapon there.
    const bool hadGrenade = GetOwnWeapon(*this, GetWeaponSlotItem(kGrenadeSlot)) != nullptr;
    CPlayerObj::OnMsgThrowGrenade(request);
    if (hadGrenade && !GetOwnWeapon(*this, GetWeaponSlotItem(kGrenadeSlot))) SendSpentOut();
}

void GamePlayer_GrenadeKnife::SendSpentOut() const {
    MessageWriter notice = Pack(MSG_SC_GRENADEKNIFE_SPENDOUT_ALL_GRENADE);
    notice.WriteBits(tCharacterIndex, 8);
    SendToClient(notice, {});
}

/// A grenade from a box goes along into the next bag.
bool GamePlayer_GrenadeKnife::KeepsSlot(int slot) const {
    const CWeapon* const grenade =
        slot == kGrenadeSlot ? GetOwnWeapon(*this, GetWeaponSlotItem(kGrenadeSlot)) : nullptr;
    return grenade && grenade->m_nWeaponId == kBoxGrenade;
}

bool GamePlayer_GrenadeKnife::GiveSlot3Weapon(std::uint16_t weaponId, bool takesInHand) {
    const WeaponBute* const record = GetWeaponBute(weaponId);
    if (!record || !IsThrowableSlot(*record)) return false;
    // Has to be read before EmptySlot, which may change what is in hand.
    const bool wasInHand = m_nCurrentWeaponSlot == kGrenadeSlot;
    const bool wasEmpty = !EmptySlot(*this, kGrenadeSlot);
    const std::uint16_t handle = CreateWeapon(weaponId, tCharacterIndex, false, false, true, m_nBag);
    PutIntoSlot(*this, kGrenadeSlot, handle);
    if (CWeapon* const grenade = GetWeapon(handle)) Refill(*this, *grenade);
    SetupWeaponSlots(false);
    // The taker gets the grenade into his hand. A teammate gets it there only if he held the slot
    // that was just refilled, so one with his knife out keeps the knife.
    if (takesInHand || wasInHand) SetCurrentWeapon(kGrenadeSlot, {.m_bHideOld = wasEmpty});
    ArmFireBan(*this);
    return true;
}
