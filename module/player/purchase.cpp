// What a player buys at the start of a round, and the items that he uses up.

#include "protocol/purchase.h"
#include "character/character_mgr.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

enum PurchaseResult : std::uint8_t {
    kBought = 0,
    kTooLittleMoney = 1,
    kBuyTimeOver = 2,
    kNotOwned = 3,  ///< neither a default weapon nor in one of the bags
    kPurchaseFailed = 6,
};

constexpr int kRespawnTicket = 659;
constexpr int kUseBoost = 25;  // "Func4" of an item
constexpr int kUseRevive = 45;
constexpr int kUseHeal = 46;
constexpr int kHealWithWeapons[] = {20, 60};  // "Func5" of an item that fills a weapon as well
constexpr int kFullHealth = 100;

bool CanBuyNow(const CPlayerObj& player) {
    return g_pRoundMgr && g_pRoundMgr->GetBuyTimeLeft(player.tCharacterIndex) > 0;
}

/// The rest of the checks is up to the purchase itself.
std::uint8_t BuyWeaponFor(CPlayerObj& player, std::uint16_t weaponId) {
    if (!CanBuyNow(player)) return kBuyTimeOver;
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!weapon) return kPurchaseFailed;
    if (player.m_nGameMoney < weapon->WeaponPrice) return kTooLittleMoney;
    std::uint8_t item = 0;
    if (!player.FindOwnedWeaponItem(weaponId, item)) return kNotOwned;
    std::uint32_t refusal = 0;
    if (!player.CheckSpecialWeaponPurchase(weaponId, refusal)) return static_cast<std::uint8_t>(refusal);

    const bool isBought = player.BuyWeapon(weaponId, item);
    if (isBought) {
        player.SendWeaponSlotInfoToClient(0);
        player.SendGetMyWeapon();
        player.SendAIShotInfo();
    }
    player.SendAIScore();
    return isBought ? kBought : kPurchaseFailed;
}

/// An item for healing is also a weapon in slot 6, which loses a round.
void CountUse(CPlayerObj& player, OwnedItem& item) {
    if (item.nType == kUseRevive) {
        ++player.m_nFuncItemUses;
        ++item.nUsed;
        if (g_pRoundMgr) g_pRoundMgr->CountFunctionItemUse();
        return;
    }
    const auto kind = std::ranges::find(kHealWithWeapons, item.nValue);
    if (item.nType != kUseHeal || kind == std::end(kHealWithWeapons) || !player.m_pWeapon) return;
    const auto which = kind - std::begin(kHealWithWeapons);
    if (player.m_pWeapon->m_nWeaponId != GetRoomInfo()->anFuncWeapon[which]) return;
    player.m_pWeapon->ConsumeShot();
    ++item.nUsed;
    if (which == 1 && g_pRoundMgr) ++g_pRoundMgr->GetAIStatCounterC();
}

bool Heal(CPlayerObj& player, int health, std::uint16_t knownHealth) {
    if (player.m_nHealth <= 0 && knownHealth != static_cast<std::uint16_t>(player.m_nHealth)) return false;
    if (!std::exchange(player.m_bFuncItemUsed, false)) return false;
    if (player.m_nHealUses >= GetRoomInfo()->nHealLimit) return true;
    player.AddHealth(health);
    ++player.m_nHealUses;
    SendHPInfo(player.m_hObject, player.m_nHealth, kNoPlayer, false, nullptr, nullptr);
    SendClientFXSimple("ai_hp", player.m_hObject, nullptr, nullptr, 0);
    return true;
}

bool Boost(CPlayerObj& player, int health) {
    if (!player.m_bFuncItemUsed) return false;
    if (player.m_bFuncItemApplied && !(player.m_fFuncItemTime < player.m_fFuncItemDuration)) return false;
    player.m_nHealth = std::min(player.m_nHealth + health, kFullHealth);
    player.m_fFuncItemTime = 0;
    player.m_bFuncItemUsed = false;
    player.m_bFuncItemApplied = true;
    return true;
}

}  // namespace

// ---- Purchases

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

// ---- Items: the client says that it uses one, and then what that does

bool CPlayerObj::OnUseFuncItemReq(MessageReader message) {
    if (m_bLentWeapon) return true;
    GAMEPROTO_CS_USEFUNCITEM_REQ request;
    const bool isRead = request.Read(message);
    CheckMessageSequence(request.m_nSequence);
    m_bFuncItemUsed = false;
    if (GetRoomInfo()->bStartWithAnyPlayer && request.m_nItemId == kRespawnTicket) {
        if (g_pRoundMgr) g_pRoundMgr->SetTimeToRespawn(tCharacterIndex, 1, CRoundMgr::kRespawnTimeNano);
        return isRead;
    }

    OwnedItem* const entry = FindInventoryEntryById(request.m_nItemId);
    const ItemBute* const item = entry ? GetItemBute(request.m_nItemId) : nullptr;
    if (!item || !OnUseFuncItem(*item) || item->CountType == 0 || entry->nCount == 0) return isRead;
    --entry->nExtra;
    --entry->nCount;
    CountUse(*this, *entry);
    m_bFuncItemUsed = true;

    const auto target = static_cast<std::uint8_t>(m_nFuncItemTarget);
    GAMEPROTO_SC_USEFUNCITEM_ACK answer{
        .m_nItemId = request.m_nItemId,
        .m_nCount = entry->nCount,
        .m_nUsesLeft = static_cast<std::uint16_t>(GetRoomInfo()->nReviveLimit - m_nFuncItemUses),
        .m_fEffect = GetFuncItemEffect(entry->nType, entry->nValue),
        .m_nPlayers = {tCharacterIndex, target}};
    SendToClient(Pack(MSG_SC_USEFUNCITEM_ACK, answer), m_hClient);
    if (target != tCharacterIndex && entry->nType == kUseRevive) {
        answer.m_nUsesLeft = 0;
        g_pServer->SendToClient(Pack(MSG_SC_USEFUNCITEM_ACK, answer),
                                GetClientOf(g_pCharacterMgr->GetCharacter(target)), Delivery::Guaranteed);
    }
    return isRead;
}

void CPlayerObj::OnApplyFuncItemEffect(const GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ& request) {
    const int health = TruncateToInt32(request.m_fAmount);
    const OwnedItem* const entry = FindInventoryEntryByIds(request.m_nUseKind, health);
    if (!entry) return;
    const bool isApplied = request.m_nUseKind == kUseHeal    ? Heal(*this, health, request.m_nCheckValue)
                           : request.m_nUseKind == kUseBoost ? Boost(*this, health)
                                                             : false;
    if (isApplied) RecordFuncItemEffect(tCharacterIndex, *entry);
}
