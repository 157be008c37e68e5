// What a player buys at the start of a round.

#include "protocol/purchase.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Both result messages carry these numbers to the client as they are. BuyAmmo and
// CheckSpecialWeaponPurchase hand back codes that go out the same way, so a value can't be
// renumbered here alone.
enum PurchaseResult : std::uint8_t {
    kBought = 0,
    kTooLittleMoney = 1,
    kBuyTimeOver = 2,
    kNotOwned = 3,  ///< neither a default weapon nor in one of the bags
    kPurchaseFailed = 6,
};

// Without a round manager there is no buy time, and nothing can be bought.
bool CanBuyNow(const CPlayerObj& player) {
    return g_pRoundMgr && g_pRoundMgr->GetBuyTimeLeft(player.tCharacterIndex) > 0;
}

/// The rest of the checks is up to the purchase itself.
std::uint8_t BuyWeaponFor(CPlayerObj& player, std::uint16_t weaponId) {
    // The order of the checks decides which reason he is told: whoever can't pay for a weapon that
    // isn't his gets kTooLittleMoney, not kNotOwned.
    if (!CanBuyNow(player)) return kBuyTimeOver;
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!weapon) return kPurchaseFailed;
    if (player.m_nGameMoney < weapon->WeaponPrice) return kTooLittleMoney;
    std::uint8_t item = 0;
    // The search also fills in item, which BuyWeapon takes below.
    if (!player.FindOwnedWeaponItem(weaponId, item)) return kNotOwned;
    std::uint32_t refusal = 0;
    if (!player.CheckSpecialWeaponPurchase(weaponId, refusal)) return static_cast<std::uint8_t>(refusal);

    const bool isBought = player.BuyWeapon(weaponId, item);
    if (isBought) player.SendWeapons();
    // Goes out after a failed purchase too, but not after the refusals above.
    player.SendAIScore();
    return isBought ? kBought : kPurchaseFailed;
}

}  // namespace

void CPlayerObj::OnBuyWeapon(const GAMEPROTO_CS_BUYWEAPON& request) {
    const std::uint8_t result = BuyWeaponFor(*this, request.m_nWeaponId);
    SendToClient(Pack(MSG_SC_BUYWEAPON_RESULT, GAMEPROTO_SC_BUYWEAPON_RESULT{.m_nResult = result}), m_hClient);
}

void CPlayerObj::OnBuyAmmo(const GAMEPROTO_CS_BUYAMMO& request) {
    const int result = CanBuyNow(*this) ? BuyAmmo(request.m_nSlot, request.m_bFlag) : kBuyTimeOver;
    if (result == kBought) {
        SendAIShotInfo();
        SendAIScore();
    }
    SendToClient(
        Pack(MSG_SC_BUYAMMO_RESULT, GAMEPROTO_SC_BUYAMMO_RESULT{.m_nResult = static_cast<std::uint8_t>(result)}),
        m_hClient);
}
