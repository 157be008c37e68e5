// What a player buys at the start of a round or after a respawn, and what speaks against it. CCharacter::BuyWeapon
// takes the money and hands the weapon out.

#include "character/purchase.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/purchase.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

/// Items that nobody has to own.
constexpr std::uint32_t kDefaultItems[] = {120, 144, 122, 121, 116, 119, 106, 118, 123, 112,
                                           126, 103, 113, 105, 114, 127, 110, 109, 111};

bool CanBuyNow(const CPlayerObj& player) {
    return g_pRoundMgr && g_pRoundMgr->GetBuyTimeLeft(player.tCharacterIndex) > 0;
}

/// What a mode hands out, as a launcher with one rocket, has no price. It has only the rounds that come with it.
bool IsAmmoForSale(const CPlayerObj& player, int slot) {
    const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
    const WeaponBute* const record = weapon ? weapon->m_pRecord : nullptr;
    std::uint8_t item = 0;
    // Without a weapon or a record the answer is yes, which leaves the case to BuyAmmo. A weapon
    // with no ammo price still passes if the player owns it. The order keeps weapon from being
    // read when it's null; item is filled but not needed.
    return !record || record->AmmoPrice > 0 || player.FindOwnedWeaponItem(weapon->m_nWeaponId, item);
}

/// Null when it is used up.
const CWeapon* GetLoaded(const CPlayerObj& player, int slot) {
    const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
    return weapon && weapon->HasClipAmmoForShot() ? weapon : nullptr;
}

/// The dead, and weapons that aren't for sale, are refused by the purchase itself.
std::uint8_t BuyWeaponFor(CPlayerObj& player, std::uint16_t weaponId) {
    // The first reason that applies is the one that the client is told, so the order of these
    // checks is part of the answer.
    if (!CanBuyNow(player)) return kBuyTimeOver;
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!weapon) return kPurchaseFailed;
    if (player.m_nGameMoney < weapon->WeaponPrice) return kTooLittleMoney;
    std::uint8_t item = 0;
    // Fills item with the flag that BuyWeapon gets below.
    if (!player.FindOwnedWeaponItem(weaponId, item)) return kNotOwned;
    // Place 0 stands for no particular place here, so MayCarry's limit for places from 4 up
    // doesn't touch purchases.
    if (!player.MayCarry(*weapon, 0)) return kPurchaseFailed;
    std::uint32_t refusal = 0;
    // refusal is set only where the check fails, so it means nothing otherwise.
    if (!player.CheckSpecialWeaponPurchase(weaponId, refusal)) return static_cast<std::uint8_t>(refusal);

    const bool isBought = player.BuyWeapon(weaponId, item);
    if (isBought) player.SendWeapons();
    player.SendAIScore();
    return isBought ? kBought : kPurchaseFailed;
}

}  // namespace

void CPlayerObj::OnBuyWeapon(const GAMEPROTO_CS_BUYWEAPON& request) {
    const std::uint8_t result = BuyWeaponFor(*this, request.m_nWeaponId);
    SendToClient(Pack(MSG_SC_BUYWEAPON_RESULT, GAMEPROTO_SC_BUYWEAPON_RESULT{.m_nResult = result}), m_hClient);
    if (result == kBought) PrintLog(PrintLevel::Information, "MSG_CS_BUYWEAPON : %s - ", m_szName);
}

void CPlayerObj::OnBuyAmmo(const GAMEPROTO_CS_BUYAMMO& request) {
    const int result = !CanBuyNow(*this)                        ? kBuyTimeOver
                       : !IsAmmoForSale(*this, request.m_nSlot) ? kNoAmmoForSale
                                                                : BuyAmmo(request.m_nSlot, request.m_bFull);
    if (result == kBought) {
        SendAIShotInfo();
        SendAIScore();
    }
    SendToClient(
        Pack(MSG_SC_BUYAMMO_RESULT, GAMEPROTO_SC_BUYAMMO_RESULT{.m_nResult = static_cast<std::uint8_t>(result)}),
        m_hClient);
}

// ---- What he may buy

bool CPlayerObj::FindOwnedWeaponItem(std::uint16_t weaponId, std::uint8_t& item) const {
    // The default items are item numbers and the search is for a weapon, so each goes through its
    // ItemBute; a number without one is skipped.
    const auto isThisWeapon = [=](std::uint32_t index) {
        const ItemBute* const bute = GetItemBute(index);
        return bute && bute->ItemIndexInBute == weaponId;
    };
    if (std::ranges::any_of(kDefaultItems, isThisWeapon)) {
        item = 0;
        return true;
    }
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    // kNoWeapon is turned away before the search, or it could match a bag place that holds
    // nothing.
    if (!user || weaponId == kNoWeapon) return false;
    // All bags are searched, not just the worn one, and the first match gives the flag.
    // abWeaponFlag runs parallel to anWeapon, so the same position serves both.
    for (const WeaponBag& bag : user->tBag) {
        const auto place = std::ranges::find(bag.anWeapon, weaponId);
        if (place == bag.anWeapon.end()) continue;
        item = bag.abWeaponFlag[static_cast<std::size_t>(place - bag.anWeapon.begin())];
        return true;
    }
    return false;
}

// Writes code only when it answers false. Weapons that aren't grenades, or have no record, pass at
// once.
bool CPlayerObj::CheckSpecialWeaponPurchase(std::uint16_t weaponId, std::uint32_t& code) const {
    const WeaponBute* const record = GetWeaponBute(weaponId);
    if (!record || record->WeaponClass != kWeaponClassGrenade) return true;
    const CWeapon* const held = GetLoaded(*this, record->TargetSlot);  // another one gives way
    if (held && held->m_nWeaponId == weaponId) {
        code = kHasThisGrenade;
        return false;
    }
    if (!GetPresentUser(tCharacterIndex) || MayHaveSeveralGrenades(*this)) return true;
    for (const int slot : {kTargetSlotThrowable1, kTargetSlotThrowable2, kTargetSlotThrowable3}) {
        // The slot of the new grenade is left out, as its old one gives way, and used-up grenades
        // don't count. Buying for kTargetSlotThrowable2 with a loaded grenade in
        // kTargetSlotThrowable1 gives kHasOtherGrenade.
        if (slot == record->TargetSlot || !GetLoaded(*this, slot)) continue;
        code = kHasOtherGrenade;
        return false;
    }
    return true;
}

bool MayHaveSeveralGrenades(const CPlayerObj& player) {
    constexpr std::uint16_t kExtraGrenadeItem = 6;  // use kind
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    // Needs an item of type 6 in tItem; without a present user the answer is no.
    return user && std::ranges::find(user->tItem, kExtraGrenadeItem, &OwnedItem::nType) != user->tItem.end();
}
