// The weapon that some mutants have instead of their claws.

#include "character/weapon_steps.h"
#include "data/nano_character_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/weapon.h"
#include "shell/senders.h"

bool CPlayerObj::OnNano3ChangeWeapon(MessageReader message) {
    int skill = 0;
    const NanoCharacterBute* const mutant = ReadNanoWeaponRequest(*this, message, skill);
    // A refused request gives no mutant, and without a weapon nothing about his equipment changes.
    // The message counts as handled either way.
    CWeapon* const weapon = mutant ? ProvideNanoWeapon(*this, mutant->NanoSkillWeaponIndex) : nullptr;
    if (!weapon) return true;
    Refill(*this, *weapon);
    TakeInsteadOfClaws(*this, *weapon);
    return true;
}

const NanoCharacterBute* ReadNanoWeaponRequest(const CPlayerObj& player, MessageReader message, int& skill) {
    // The three bytes must be read in this order: slot, skill, kind. The skill is handed back even
    // if the request is then refused.
    const std::uint32_t slot = message.ReadBits(8);
    skill = static_cast<int>(message.ReadBits(8));
    const auto nanoId = static_cast<int>(message.ReadBits(8));
    // The kind must be the one the server has for him, so a request from before a change of kind
    // is dropped.
    const bool isHis = slot == player.tCharacterIndex && nanoId == player.m_nNanoCharacterId;
    return isHis && player.m_bNano && player.m_bAlive ? GetNanoCharacterBute(nanoId) : nullptr;
}

CWeapon* ProvideNanoWeapon(CPlayerObj& player, std::uint16_t weaponId) {
    WeaponPlace& place = player.m_anSpareWeapon[kSpareNanoWeapon];
    CWeapon* const known = GetWeapon(place);
    // A repeated request gets the same weapon back; a new one is created only when the place is
    // empty or holds another weapon.
    if (known && known->m_nWeaponId == weaponId) return known;
    place = CreateWeapon(weaponId, player.tCharacterIndex);
    return GetWeapon(place);
}

void TakeInsteadOfClaws(CPlayerObj& player, CWeapon& weapon) {
    player.SendNanoChangeWeapon(weapon.m_nWeaponId);
    player.m_pWeapon = &weapon;
    // The claws must be looked up before the melee slot is emptied below, or ReturnClaws would
    // have nothing to put back.
    const std::uint16_t claws = GetPlaceBelow(player, kTargetSlotMelee);  // on a rope, too
    // Who asks twice still gets his claws back.
    if (claws != kNoWeapon && claws != weapon.m_nHandle) player.m_anSpareWeapon[kSpareMeleeWeapon] = claws;
    player.SetWeaponSlotItem(kTargetSlotMelee, kNoWeapon);
    const int slot = weapon.m_pRecord->TargetSlot;
    // The slot becomes the current one only if it has taken the weapon.
    if (player.SetWeaponSlotItem(slot, weapon.m_nHandle)) player.m_nCurrentWeaponSlot = slot;
    TellAboutWeapons(player);
}

void ReturnClaws(CPlayerObj& player) {
    const WeaponPlace& claws = player.m_anSpareWeapon[kSpareMeleeWeapon];
    if (claws != kNoWeapon) player.SetWeaponSlotItem(kTargetSlotMelee, claws);
    player.SetWeaponSlotItem(kTargetSlotThrowable1, kNoWeapon);
    // The weapon is read from the slot after the claws were put back. If the slot is empty, his
    // weapon and current slot stay as they are.
    if (CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(kTargetSlotMelee))) {
        player.SendNanoChangeWeapon(weapon->m_nWeaponId);
        player.m_pWeapon = weapon;
        player.m_nCurrentWeaponSlot = kTargetSlotMelee;
    }
    // The slots have changed in either case, so the client is told even when no claws were found.
    player.SendWeaponSlotInfoToClient(0);
    player.SendAIShotInfo();
}

void CPlayerObj::SendNanoChangeWeapon(std::uint16_t weaponId) {
    SendToClient(Pack(MSG_SC_NANO_CHANGEWEAPON,
                      GAMEPROTO_SC_NANO_WEAPONCHANGE{.m_nPlayer = tCharacterIndex, .m_nWeaponId = weaponId}),
                 {});
}
