// The money of the money match, and what a character gets for it. Whether a player may buy at all is decided in
// player/buy_requests.cpp.

#include "character/purchase.h"

#include "character/weapon_steps.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "shell/globals.h"

#include <algorithm>

void CCharacter::AddGameMoney(std::uint16_t amount) {
    const TPBute* const prices = GetTPBute();
    if (GetGameType() != kGameTypeMoneyMatch || !prices) return;
    const int limit = static_cast<std::uint16_t>(prices->MaxTP);
    // The sum is formed as an int, so it cannot wrap at 65535 before the limit applies: with a
    // limit of 16000, 15900 plus 300 gives 16000.
    m_nGameMoney = static_cast<std::uint16_t>(std::min(m_nGameMoney + amount, limit));
}

bool CCharacter::BuyWeapon(std::uint16_t weaponId, std::uint8_t option) {
    const WeaponBute* const record = GetWeaponBute(weaponId);
    if (!m_bAlive || !record || record->WeaponPrice > m_nGameMoney) return false;
    auto* const player = dynamic_cast<CPlayerObj*>(this);
    const int slot = record->TargetSlot;
    // Other slots are refused before a weapon is created, which would otherwise be left without an
    // owner.
    if (!IsOneOf(slot, kTargetSlotPrimary, kTargetSlotSecondary) && !IsThrowableSlot(*record)) return false;
    const std::uint16_t handle = CreateWeapon(weaponId, tCharacterIndex, option != 0);
    CWeapon* const weapon = GetWeapon(handle);
    if (!weapon) return false;

    // Paid only once the weapon exists, so every refusal above costs nothing.
    m_nGameMoney -= record->WeaponPrice;
    ReturnSpecialWeapon();  // the new one comes into his hand
    // Has to be known before the new handle goes in, because it decides below whether the old
    // weapon is hidden.
    const bool wasEmpty = player ? !EmptySlot(*player, slot) : GetWeaponSlotItem(slot) == kNoWeapon;
    if (player)
        PutIntoSlot(*player, slot, handle);
    else
        SetWeaponSlotItem(slot, handle);
    weapon->m_nBaseReserve = static_cast<std::int16_t>(GetWeaponMaxAmmo(GetUserInfoSlot(tCharacterIndex), weapon));
    FillMagazine(*weapon);
    SetCurrentWeapon(slot, {.m_bHideOld = wasEmpty});
    return true;
}

int CCharacter::BuyAmmo(int slot, bool full) {
    const bool isGun = IsOneOf(slot, kTargetSlotPrimary, kTargetSlotSecondary);
    CWeapon* const weapon = m_bAlive && isGun ? GetWeapon(GetWeaponSlotItem(slot)) : nullptr;
    const WeaponBute* const record = weapon ? GetWeaponBute(weapon->m_nWeaponId) : nullptr;
    const int magazine = record ? weapon->GetMaxClip() : 0;
    if (magazine <= 0) return kNoAmmoForSale;

    const int maxReserve = weapon->GetMaxReserveAmmo();
    const int missing = std::max(maxReserve - weapon->m_nReserve, 0);
    // The clip is filled only with a full purchase or when the reserve lacks nothing.
    const bool fillsClip = (missing == 0 || full) && weapon->m_nClip < magazine;
    if (missing == 0 && !fillsClip) return kNothingToBuy;

    const int bought = full ? missing : std::min(missing, magazine);
    // Begun magazines cost as whole ones, and filling the clip costs one more. With magazines of
    // 30, a reserve of 50 out of 90 and 10 in the clip, a full purchase brings 40 rounds for two
    // magazines plus one for the clip, three in all. A single purchase brings 30 rounds for one.
    const int magazines = (bought + magazine - 1) / magazine + fillsClip;
    const int price = magazines * record->AmmoPrice;
    // Neither money nor ammunition has changed up to here.
    if (m_nGameMoney < price) return kTooLittleMoney;

    m_nGameMoney = static_cast<std::uint16_t>(m_nGameMoney - price);
    if (bought > 0) weapon->SetReserveAmmo(weapon->m_nReserve + bought);
    if (fillsClip) weapon->SetClipAmmo(magazine);
    return kBought;
}
