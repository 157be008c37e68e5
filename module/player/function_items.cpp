/*
 * Handles a use in two steps. The first request looks up the item, lets OnUseFuncItem check it and
 * choose the target, and then UseFunctionItem takes one off and answers. A revival happens right
 * there, while the answer is being filled in. Healing and boosting only set m_bFuncItemUsed and
 * wait for the client's second request, OnApplyFuncItemEffect, which clears that flag when it
 * takes effect. m_nFuncItemTarget carries the target between the steps, so it has to be set before
 * UseFunctionItem runs.
 */
#include "player/function_items.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/item_bute.h"
#include "equipment/weapon.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

// A boost fills up to here and leaves higher health as it is.
constexpr int kFullHealth = 100;

// A player on a lower floor counts as near, one well above doesn't. Heights of the helper above the other one.
constexpr float kIgnoredFall = -1400;
constexpr float kIgnoredRise = 150;

// Inside the band the height is dropped and only the ground distance counts; outside it the height
// counts in full. A helper 1000 below the fallen one adds nothing, one 200 above adds 40000 to the
// square.
bool IsWithinRevive(CCharacter& helper, CCharacter& fallen) {
    LTVector way = helper.GetPosition() - fallen.GetPosition();
    if (way.y >= kIgnoredFall && way.y <= kIgnoredRise) way.y = 0;
    return VectorLengthSqr(way) <= GetRoomInfo()->fReviveDistance;  // the room has the square
}

/// Himself first; -1 for nobody.
int FindWhomToRevive(CPlayerObj& player) {
    const RespawnInfo* const own = g_pRoundMgr->GetRespawnInfo(player.tCharacterIndex);
    if (!player.m_bAlive && own && IsOutOfLives(*own)) return player.tCharacterIndex;
    // The lowest slot that fits wins, not the nearest player.
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[slot];
        if (slot == player.tCharacterIndex || !IsInWorld(slot) || !record.m_bDead || !IsOutOfLives(record)) continue;
        // IsOutOfLives is false for a record without a character, so the pointer can be followed
        // here.
        if (record.m_fReviveCountdown > 0 && IsWithinRevive(player, *record.GetCharacter())) return slot;
    }
    return -1;
}

// Only sets the respawn time; the round manager does the rest. AI modes use a time of 1, others
// the room's own.
void BringBack(std::uint8_t slot) {
    if (IsAIGameType(GetGameType())) {
        g_pRoundMgr->SetTimeToRespawn(slot, 1, CRoundMgr::kRespawnTimeNano);
    } else {
        g_pRoundMgr->SetTimeToRespawn(slot, GetRoomInfo()->fRespawnTime, CRoundMgr::kRespawnTimeWithItems);
    }
}

void Revive(CPlayerObj& player) {
    if (!g_pRoundMgr) return;
    const int target = player.m_nFuncItemTarget;
    if (target == player.tCharacterIndex) {
        if (player.m_bAlive) return;
        BringBack(player.tCharacterIndex);
        if (IsAIGameType(GetGameType())) player.QuickRespawn();
        return;
    }
    // The target is a signed byte that may still be negative, and it indexes the array below.
    if (target < 0 || target >= kMaxPlayers) return;
    const RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[target];
    // Checked again because UseFunctionItem takes m_nFuncItemTarget as it finds it.
    if (record.m_bInUse && record.m_bDead && record.GetCharacter()) BringBack(static_cast<std::uint8_t>(target));
}

/// The server application hears how often an item was used. One for healing is also an item weapon, which loses a
/// round.
void CountUse(CPlayerObj& player, OwnedItem& item) {
    if (item.nType == kUseRevive) {
        // This is the counter that OnUseFuncItem holds against the room's nReviveLimit.
        ++player.m_nFuncItemUses;
        ++item.nUses;
        if (g_pRoundMgr) g_pRoundMgr->CountFunctionItemUse();
        return;
    }
    // The place of the item's value in kItemWeapons is also the index into the room's
    // anFuncWeapon. A round is lost only if the player holds that very weapon.
    const auto kind = std::ranges::find(kItemWeapons, item.nValue);
    if (item.nType != kUseHeal || kind == std::end(kItemWeapons) || !player.m_pWeapon) return;
    const auto which = kind - std::begin(kItemWeapons);
    if (player.m_pWeapon->m_nWeaponId != GetRoomInfo()->anFuncWeapon[which]) return;
    player.m_pWeapon->ConsumeShot();
    ++item.nUses;
    if (which == 1 && g_pRoundMgr) ++g_pRoundMgr->GetAIStatCounterC();
}

bool Heal(CPlayerObj& player, int health, std::uint16_t knownHealth) {
    if (!player.m_bAlive) return false;
    // At zero health or below, the client has to name the same health as the server. Both are
    // compared as 16 bits, so -1 matches 65535.
    if (player.m_nHealth <= 0 && knownHealth != static_cast<std::uint16_t>(player.m_nHealth)) return false;
    // Clears the flag, so that one use heals once. The refusals above leave it set.
    if (!std::exchange(player.m_bFuncItemUsed, false)) return false;
    // Beyond the limit the use is spent without healing, yet true lets the caller still send its
    // notice.
    if (player.m_nHealUses >= GetRoomInfo()->nHealLimit) return true;
    player.AddHealth(health);
    ++player.m_nHealUses;
    ShowHealing(player);
    return true;
}

bool Boost(CPlayerObj& player, int health) {
    if (!player.m_bAlive || !player.m_bFuncItemUsed) return false;
    if (player.m_bFuncItemApplied && !(player.m_fFuncItemTime < player.m_fFuncItemDuration)) return false;
    // With 95 health a boost of 20 ends at 100.
    if (player.m_nHealth < kFullHealth) player.m_nHealth = std::min(player.m_nHealth + health, kFullHealth);
    player.m_fFuncItemTime = 0;
    player.m_bFuncItemUsed = false;
    player.m_bFuncItemApplied = true;
    return true;
}

}  // namespace

// A record without a character gives false, which callers rely on before they use the character.
bool IsOutOfLives(const RespawnInfo& record) {
    const CCharacter* const character = record.GetCharacter();
    return character && record.m_fTimeToRespawn == kNoRespawn && character->m_nBaseLife <= 0;
}

// The entry must have a count above zero, since one is taken off unchecked; OnUseFuncItemReq sees
// to that.
void UseFunctionItem(CPlayerObj& player, OwnedItem& entry, bool namesTargetFirst) {
    --entry.nCount;
    // Has to come before the answer is built: with a limit of 3, the first revival then reports 2
    // uses left.
    CountUse(player, entry);
    player.m_bFuncItemUsed = true;

    const auto target = static_cast<std::uint8_t>(player.m_nFuncItemTarget);
    // Filling in m_fEffect calls GetFuncItemEffect, which carries out the revival. Leaving that
    // field out would leave the target dead.
    GAMEPROTO_SC_USEFUNCITEM_ACK answer{
        .m_nItemId = static_cast<std::uint16_t>(entry.nId),
        .m_nCount = entry.nCount,
        .m_nUsesLeft = static_cast<std::uint16_t>(GetRoomInfo()->nReviveLimit - player.m_nFuncItemUses),
        .m_fEffect = player.GetFuncItemEffect(entry.nType, entry.nValue),
        .m_nPlayers = {player.tCharacterIndex, target}};
    if (namesTargetFirst) std::ranges::reverse(answer.m_nPlayers);
    SendToClient(Pack(MSG_SC_USEFUNCITEM_ACK, answer), player.m_hClient);
    if (target == player.tCharacterIndex || entry.nType != kUseRevive) return;
    // The count of uses left is the helper's own, so the revived player gets 0.
    answer.m_nUsesLeft = 0;
    g_pServer->SendToClient(Pack(MSG_SC_USEFUNCITEM_ACK, answer), GetClientOf(g_pCharacterMgr->GetCharacter(target)),
                            Delivery::Guaranteed);
}

// ---- The requests

bool CPlayerObj::OnUseFuncItemReq(MessageReader message) {
    if (m_bLentWeapon) return true;
    GAMEPROTO_CS_USEFUNCITEM_REQ request;
    const bool isRead = request.Read(message);
    CheckMessageSequence(request.m_nSequence);
    // A use that was never applied lapses with the next request.
    m_bFuncItemUsed = false;
    // Needs no inventory entry and uses nothing up.
    if (GetRoomInfo()->bStartWithAnyPlayer && request.m_nItemId == kRespawnTicket) {
        if (g_pRoundMgr) g_pRoundMgr->SetTimeToRespawn(tCharacterIndex, 1, CRoundMgr::kRespawnTimeNano);
        return isRead;
    }

    OwnedItem* const entry = FindInventoryEntryById(request.m_nItemId);
    const ItemBute* const item = entry ? GetItemBute(request.m_nItemId) : nullptr;
    // OnUseFuncItem must run before UseFunctionItem, as it sets the target. It also runs for items
    // with a CountType of 0, which are then neither counted nor answered.
    if (item && OnUseFuncItem(*item) && item->CountType != 0 && entry->nCount != 0)
        UseFunctionItem(*this, *entry, false);
    return isRead;
}

void CPlayerObj::OnApplyFuncItemEffect(const GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ& request) {
    const int health = TruncateToInt32(request.m_fAmount);
    // The amount named by the client is a search key: without an entry of that kind and value
    // nothing happens.
    const OwnedItem* const entry = FindInventoryEntryByIds(request.m_nUseKind, health);
    if (!entry) return;
    const bool isApplied = request.m_nUseKind == kUseHeal    ? Heal(*this, health, request.m_nCheckValue)
                           : request.m_nUseKind == kUseBoost ? Boost(*this, health)
                                                             : false;
    if (isApplied) RecordFuncItemEffect(tCharacterIndex, *entry);
}

// ---- What items do

bool CPlayerObj::AddHealthCapped(int amount) {
    constexpr int kFull = 100;
    const bool isHurt = m_nHealth >= 0 && m_nHealth < kFull && !m_bImmortal;
    // An unhurt or immortal player gains nothing but is still brought into 0 to 100: 150 becomes
    // 100, and the answer is false.
    m_nHealth = isHurt ? std::min(CappedSum(m_nHealth, amount), kFull) : std::clamp(m_nHealth, 0, kFull);
    return isHurt;
}

// True lets the use go ahead. For healing and reviving, m_nFuncItemTarget is set by then.
bool CPlayerObj::OnUseFuncItem(const ItemBute& item) {
    switch (item.GetEffectCode()) {
        case kUseBoost: return m_bAlive;
        case kUseHeal:
            if (!m_bAlive || !FindInventoryEntryByIds(kUseHeal, item.GetEffectValue())) return false;
            m_nFuncItemTarget = static_cast<std::int8_t>(tCharacterIndex);
            return true;
        case kUseRevive: {
            if (!g_pRoundMgr || m_nFuncItemUses >= GetRoomInfo()->nReviveLimit) return false;
            const int target = FindWhomToRevive(*this);
            if (target < 0) return false;
            m_nFuncItemTarget = static_cast<std::int8_t>(target);
            g_pRoundMgr->SetRespawnSlotState(tCharacterIndex, static_cast<std::uint8_t>(target));
            return true;
        }
        default: return true;
    }
}

// More than a getter: for kUseRevive it brings the target back, so each call counts as another
// attempt. Other kinds give 0 and change nothing.
float CPlayerObj::GetFuncItemEffect(int useKind, int /*count*/) {
    if (useKind != kUseRevive) return 0;
    // UseFunctionItem has already taken one off this count.
    if (const OwnedItem* const entry = FindInventoryEntry(kUseRevive)) m_nReviveArgument = entry->nCount;
    Revive(*this);
    return 1;
}

void CPlayerObj::RecordFuncItemEffect(std::uint8_t player, const OwnedItem& entry) {
    GAMEPROTO_SC_APPLY_FUNCITEMEFFECT_ACK notice{.m_nUseKind = entry.nType,
                                                 .m_fAmount = static_cast<float>(entry.nCount),
                                                 .m_nHealth = static_cast<std::uint16_t>(m_nHealth),
                                                 .m_nPlayer = player,
                                                 .m_fResult = GetFuncItemEffect(entry.nType, entry.nCount)};
    const HCLIENT client = player == tCharacterIndex ? m_hClient : GetClientOf(GetCharacterInSlot(player));
    g_pServer->SendToClient(Pack(MSG_SC_APPLY_FUNCITEMEFFECT_ACK, notice), client, Delivery::Guaranteed);
}
