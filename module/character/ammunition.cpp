// Weapons that a character is given outside his respawn, and how much ammunition each weapon may hold.

#include "character/find_character.h"
#include "character/item_effects.h"
#include "character/lookups.h"
#include "character/respawn_steps.h"
#include "cheat/checks.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/player_health.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

// Item abilities that add rounds. The first two only count for some weapons.
constexpr int kClassRounds[] = {6, 25};
constexpr int kAllRounds = 40;

int GetRounds(int ability, int key, int weaponClass, int level) {
    const HostTable* const abilities = g_pServer->GetHostTable(kItemAbilityTable);
    return TruncateToInt32(FindRowMatch(abilities, ability, 1, key, weaponClass, 0, level).Real("value_1"));
}

/// How many magazines an item's rounds stand for.
int GetMagazines(const WeaponBute& weapon) {
    const WeaponModeAmmo ammo = IsTransformationGameType(GetGameType())
                                    ? WeaponModeAmmo{weapon.NanoMaxAmmo, weapon.NanoAmmoPerMagazine}
                                    : GetWeaponModeValuePair(&weapon, GetGameType());
    // A maximum of 100 with magazines of 30 counts as 3; the remainder is dropped. A magazine size
    // of 0 counts as 1, which avoids the division and leaves an item's rounds unscaled.
    return ammo.m_nMagazine != 0 ? ammo.m_nMaximum / ammo.m_nMagazine : 1;
}

bool IsGun(int slot) { return IsOneOf(slot, kTargetSlotPrimary, kTargetSlotSecondary); }

bool HasCharacterPistol(const CWeapon* weapon) {
    return weapon && weapon->m_pRecord && weapon->m_pRecord->SubType == kCharacterPistol;
}

/// In matches against monsters nobody may take a second gun or throwing weapon before the first is gone.
bool HasRoomInAIMatch(CCharacter& character, int slot) {
    if (!character.m_bAlive) return false;
    const std::uint16_t held = character.GetWeaponSlotItem(slot);
    if (held == kNoWeapon) return true;
    const CWeapon* const weapon = GetWeapon(held);
    switch (slot) {
        case kTargetSlotPrimary: return false;
        // The character's own pistol doesn't block the slot, and neither does a handle that no
        // longer leads to a weapon. For throwing weapons such a handle does block it.
        case kTargetSlotSecondary: return !weapon || HasCharacterPistol(weapon);
        case kTargetSlotThrowable1:
        case kTargetSlotThrowable2:
        case kTargetSlotThrowable3: return weapon && !weapon->HasClipAmmoForShot() && !weapon->HasReserveAmmoForShot();
        default: return true;
    }
}

/// Guns fall to the ground, throwing weapons are gone. Answers whether there was one.
bool EmptySlot(CCharacter& character, int slot) {
    CWeapon* const weapon = GetWeapon(character.GetWeaponSlotItem(slot));
    // Melee and the slots after the throwing weapons are never emptied here; GiveWeapon simply
    // writes the new handle over the old one.
    if (!weapon || slot == kTargetSlotMelee || slot > kTargetSlotThrowable3) return false;
    // The character's own pistol is the exception among guns: it leaves the slot without being
    // dropped.
    if (IsGun(slot) && !(slot == kTargetSlotSecondary && HasCharacterPistol(weapon))) DropAtFeet(character, *weapon);
    character.SetWeaponSlotItem(slot, kNoWeapon);
    return true;
}

}  // namespace

void Refill(CCharacter& character, CWeapon& weapon) {
    const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    // The capacity is worked out anew each time, since it depends on the user's items and the game
    // type, and it is stored before the weapon is filled.
    weapon.m_nBaseReserve = static_cast<std::int16_t>(character.GetWeaponAmmoCapacity(user, weapon));
    weapon.FillUp();
    // The cast is null for bots, so only a person's reload is cancelled.
    if (auto* const player = dynamic_cast<CPlayerObj*>(&character)) HackAnim::CancelReload(player, weapon.m_nHandle);
}

void FillMagazine(CWeapon& weapon) {
    weapon.FillClip();
    weapon.SetReserveAmmo(0);
}

void TellAboutWeapons(CCharacter& character) {
    // Both calls are virtual: for a bot they reach the client that drives it.
    character.SendWeaponSlotInfoToClient(0);
    character.SendAIShotInfo();
}

bool CCharacter::GiveWeapon(std::uint16_t weaponId) {
    // Ids from 32768 up turn negative in the cast, so 65535 is read as -1. Such ids answer true
    // though nothing is given, while a missing record or a refused slot answers false.
    if (static_cast<std::int16_t>(weaponId) < 0 || weaponId >= GetWeaponButeCount()) return true;
    const WeaponBute* const record = GetWeaponBute(weaponId);
    if (!record || record->TargetSlot < 0 || record->TargetSlot >= kWeaponSlots) return false;
    const int slot = record->TargetSlot;
    // Refused before anything is changed, so the character keeps what he holds.
    if (IsAIGameType(GetGameType()) && !HasRoomInAIMatch(*this, slot)) return false;

    ReturnSpecialWeapon();  // the new one comes into his hand
    // Also true for melee, which EmptySlot declines to empty, so m_bHideOld below is set for a new
    // melee weapon even if there was one before.
    const bool wasEmpty = !EmptySlot(*this, slot);
    if (slot == kTargetSlotPrimary) m_nLastPrimaryId = weaponId;
    if (slot == kTargetSlotSecondary) m_nLastSecondaryId = weaponId;

    auto* const player = dynamic_cast<CPlayerObj*>(this);
    const std::uint16_t handle =
        CreateWeapon(weaponId, tCharacterIndex, false, false, true, player ? player->m_nBag : -1);
    SetWeaponSlotItem(slot, handle);
    // A person's worn bag holds the handle as well and has to follow the slot, or it would still
    // name the replaced weapon.
    if (BagSlot* const bagSlot = player ? player->GetWornBagSlot(slot) : nullptr) bagSlot->m_nWeapon = handle;
    if (CWeapon* const weapon = GetWeapon(handle)) Refill(*this, *weapon);
    if (player) player->SetupWeaponSlots(false);
    SetCurrentWeapon(slot, {.m_bHideOld = wasEmpty});
    ArmFireBan(*this);
    return true;
}

void CCharacter::RefillWeaponSlot(int slot) {
    if (CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot))) Refill(*this, *weapon);
    const bool hasSecondPart = IsAIGameType(GetGameType()) || GetGameType() == kGameTypeNano3;
    if (hasSecondPart && m_pAltWeapon) Refill(*this, *m_pAltWeapon);
}

void CCharacter::GiveFifthWeapon() {
    if (const UserInfo* const user = GetUserInfoSlot(tCharacterIndex)) RenewBomb(*this, user->anWeapon[4]);
}

void CCharacter::ArmMeleeOnly(std::uint16_t weaponId) {
    auto& slots = SlotsInUse(*this);
    // Clears every slot and not just melee. If the id has no record, the character is left without
    // weapons.
    slots = {};
    if (GetWeaponBute(weaponId)) slots[kTargetSlotMelee] = CreateWeapon(weaponId, tCharacterIndex);
    CWeapon* const weapon = GetWeapon(slots[kTargetSlotMelee]);
    const bool isExpansion = GetGameType() == kGameTypeZeda4Expansion;
    if (weapon && !(isExpansion && m_bOnRappel)) Refill(*this, *weapon);
    if (m_bOnRappel && (isExpansion || GetGameType() == kGameTypeVazu6)) {
        // The rope keeps the hand: this is what it comes back to, in the expansion without rounds.
        m_nPrevWeaponSlot = kTargetSlotMelee;
        // Returns without touching the current weapon or sending a notice, because the hand stays
        // on the rope.
        m_nStowedWeapon = slots[kTargetSlotMelee];
        return;
    }
    SetCurrentWeapon(kTargetSlotMelee, kNewWeapon);
    TellAboutWeapons(*this);
}

void CCharacter::GivePrimaryWeapon(std::uint16_t weaponId) {
    WeaponPlace& slot = SlotsInUse(*this)[kTargetSlotPrimary];
    // An id without a record leaves the slot as it was; the primary weapon already there is then
    // refilled and taken into the hand.
    if (GetWeaponBute(weaponId)) slot = CreateWeapon(weaponId, tCharacterIndex);
    if (CWeapon* const weapon = GetWeapon(slot)) Refill(*this, *weapon);
    if (auto* const player = dynamic_cast<CPlayerObj*>(this)) player->SetupWeaponSlots(false);
    SetCurrentWeapon(kTargetSlotPrimary, kNewWeapon);
    TellAboutWeapons(*this);
}

// Adds up the rounds of all item abilities that apply to this weapon. When `scaled`, the sum is
// multiplied by the number of magazines: 5 extra rounds on a weapon with 90 rounds in magazines of
// 30 give 15. Lent weapons, melee weapons and a missing user get 0.
int CCharacter::GetItemAmmoBonus(const UserInfo* user, const CWeapon& weapon, bool scaled) {
    const int type = GetGameType();
    const WeaponBute* const record = weapon.m_pRecord;
    if (!user || !record || weapon.m_nLentRounds > 0) return 0;
    if (type == kGameTypeWeaponMaster || (type == kGameTypeOneWay && IsCurrentMapFlagSet())) return 0;
    if (record->TargetSlot == kTargetSlotMelee || !IsWeaponUsableByKind(record, type, 1, 0)) return 0;

    int rounds = 0;
    const int weaponClass = record->WeaponClass;
    const auto addFlagged = [&](int ability) {
        const int level = GetItemEffectValue(ability, weaponClass);
        // Having the ability is not enough here: the item must also be flagged for this very
        // weapon. The row is then found by level with no weapon class, hence -1.
        if (level > 0 && HasItemFlag(ability, weapon.m_nWeaponId)) rounds += GetRounds(ability, 2, -1, level);
    };
    if (HasMutants(type)) addFlagged(kNanoRounds);
    if (IsAIGameType(type)) addFlagged(kAIRounds);
    for (const int ability : kClassRounds) {
        const int level = GetItemEffectValue(ability, weaponClass);
        // Both abilities can apply at once, and their rounds add up.
        if (level > 0) rounds += GetRounds(ability, 1, weaponClass, level);
    }
    // The level only decides whether this ability counts; the row is looked up with level 0
    // whatever it is.
    if (GetItemEffectValue(kAllRounds, kAnyWeaponClass) > 0) rounds += GetRounds(kAllRounds, 1, weaponClass, 0);
    // Ownership is asked last, and only when there is a bonus to grant; a weapon that isn't the
    // user's own gets none.
    if (rounds == 0 || !OwnsWeaponItem(weapon)) return 0;
    return scaled ? rounds * GetMagazines(*record) : rounds;
}

int CCharacter::GetWeaponAmmoCapacity(const UserInfo* user, const CWeapon& weapon) {
    const CWeapon* const main = weapon.IsLinkedSubWeapon() ? weapon.GetMainWeapon() : nullptr;
    if (!main) return GetWeaponMaxAmmo(user, &weapon);
    // Both parts hold the same number of rounds in all, however these lie in their magazines.
    const double rounds = GetWeaponMaxAmmo(user, main);
    // The result is a reserve, so the clip sizes are evened out. With 90 rounds, a rate of 0.5, a
    // clip of 30 on the main part and 10 on this one, it is 135 - 10 + 30 = 155. Then 155 + 10
    // equals 135 + 30.
    return TruncateToInt32(rounds + rounds * double{main->m_fAmmoRate}) - weapon.GetMaxClip() + main->GetMaxClip();
}

void CCharacter::LoadItemAmmo(CWeapon& weapon, int kind) {
    const OwnedItem* const item = IsOneOf(kind, 20, 60) ? FindInventoryEntryByIds(kItemWeaponCode, kind) : nullptr;
    int total = 0;
    if (item) {
        int& left = kind == 60 ? m_nItemAmmo60 : m_nItemAmmo20;
        // -1 means not yet counted. The first call takes the item's count, at most nHealLimit;
        // later calls go on with what is left, so loading again does not renew the supply.
        if (left == -1) left = std::min<int>(item->nCount, GetRoomInfo()->nHealLimit);
        total = left;
    }
    const int magazine = weapon.GetMaxClip();
    // With a magazine of 30, a total of 100 gives 30 in the clip and 70 in reserve. A total of 20
    // doesn't fill one magazine, and both become 0.
    const bool fillsOne = total > 0 && total >= magazine;
    weapon.m_nBaseReserve = static_cast<std::int16_t>(total);
    weapon.SetClipAmmo(fillsOne ? magazine : 0);
    weapon.SetReserveAmmo(fillsOne ? total - magazine : 0);
}

void CCharacter::RefillAmmoAndNotify() {
    GAMEPROTO_SC_ADD_AMMO notice;
    for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary}) {
        CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot));
        if (!weapon) continue;
        // Fills up to the reserve base already stored and, unlike Refill, does not work out the
        // capacity again. An empty slot keeps the notice's default values.
        weapon->FillUp();
        notice.m_nClips[slot] = weapon->m_nClip;
        notice.m_nReserves[slot] = weapon->m_nReserve;
    }
    g_pServer->SendToClient(Pack(MSG_SC_ADD_AMMO, notice), GetClientOf(this), Delivery::Guaranteed);
}

bool CCharacter::IsWeaponUsableHere(const CWeapon& weapon) {
    // A weapon without a record counts as usable. The next method asks the same question with only
    // the last argument changed.
    return !weapon.m_pRecord || IsWeaponUsableByKind(weapon.m_pRecord, GetGameType(), 0, 0);
}

bool CCharacter::IsWeaponUsableHere2(const CWeapon& weapon) {
    return !weapon.m_pRecord || IsWeaponUsableByKind(weapon.m_pRecord, GetGameType(), 0, 1);
}
