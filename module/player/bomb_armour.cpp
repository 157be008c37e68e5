// Others see who plants the bomb, and late joiners where it lies; and armour that a player puts on.

#include "character/character_mgr.h"
#include "equipment/armor.h"
#include "equipment/explosive.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/notices.h"
#include "protocol/purchase.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "world/bomb_sites.h"

#include <algorithm>
#include <array>

namespace {

constexpr int kPlantKit = 7;  // use kind

// ---- Armour

constexpr std::size_t kExtraArmor = 2;  // the slot for the shield against mutants

// The result byte holds either one of these or, on success, the slot that was filled. Slots run
// from 0 to 2, so the codes start at 3.
enum ArmorResult : std::uint8_t {  // or the slot
    kNoArmorMade = 3,
    kNotAllowed = 4,
    kSlotFull = 5,
    kBuyTimeOver = 6,
    kTooLittleMoney = 7,
};

// Looks through the filled part of the inventory first and then through what the user wears.
// Without a user the inventory alone decides.
bool Owns(const CPlayerObj& player, int itemId) {
    // first() mustn't get more than the span holds, and a negative count would turn into a huge
    // size_t: -1 becomes 0 here.
    const auto count = static_cast<std::size_t>(std::clamp(player.m_nInventoryCount, 0, kOwnedItemCount));
    const std::span entries = std::span(player.m_aInventory).first(count);
    if (std::ranges::find(entries, itemId, &OwnedItem::nId) != entries.end()) return true;
    const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    return user && std::ranges::find(user->aDressItemInfoIndex, itemId) != user->aDressItemInfoIndex.end();
}

void StartShield(CPlayerObj& player) {
    // A player with m_bNano set only has his extra armour filled; no count is sent from here for
    // him.
    if (player.m_bNano) return player.FillExtraArmor();
    // An earlier shield is ended before the new one starts, and the count goes out last so that it
    // tells of the new one.
    player.EndExtraArmor();
    player.ActivateExtraArmor();
    player.SendAntiNanoShieldCount();
}

// Refusals come in a fixed order, and the first that applies is the one the client hears. None of
// them comes after AcquireArmor, so a refused player keeps his money and his slots as they were.
std::uint8_t PutOn(CPlayerObj& player, const GAMEPROTO_CS_SETARMOR_REQ& request) {
    if (!g_pRoundMgr || !(g_pRoundMgr->GetBuyTimeLeft(player.tCharacterIndex) > 0)) return kBuyTimeOver;
    // The order is that of the slots: place 2 is kExtraArmor. The size check must stay ahead of
    // the indexing below, as the slot comes from the client.
    const std::array armor{player.m_anArmorIndex[0], player.m_anArmorIndex[1], player.m_nExtraArmorIndex};
    if (request.m_nSlot >= armor.size()) return kNotAllowed;
    // 255 marks an empty slot.
    if (armor[request.m_nSlot] != 255) return kSlotFull;
    // Slot 0 costs 400 and the other two 600. A player with 500 can fill slot 0 and keeps 100, but
    // gets kTooLittleMoney for slot 1. With a start money of 0 in the room, neither the test nor
    // the payment takes place.
    const int price = request.m_nSlot == 0 ? 400 : 600;
    const bool costsMoney = GetRoomInfo()->nStartMoney != 0;
    if (costsMoney && player.m_nGameMoney < price) return kTooLittleMoney;
    if (!Owns(player, request.m_nItemId)) return kNotAllowed;
    if (request.m_nSlot == kExtraArmor && !IsTransformationGameType(GetGameType())) return kNotAllowed;

    const std::int8_t index = AcquireArmor(request.m_nItemId);
    // Paid only once the armour exists.
    if (index != kNoArmor) {
        if (costsMoney) player.m_nGameMoney = static_cast<std::uint16_t>(player.m_nGameMoney - price);
        player.SetStateByte(request.m_nSlot, static_cast<std::uint8_t>(index));
        if (request.m_nSlot == kExtraArmor) StartShield(player);
    }
    player.SendAIScore();
    return index != kNoArmor ? request.m_nSlot : std::uint8_t{kNoArmorMade};
}

}  // namespace

bool CPlayerObj::OnSetArmorReq(MessageReader message) {
    GAMEPROTO_CS_SETARMOR_REQ request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    // PutOn runs while the notice is being built, so its SendAIScore comes before the result.
    SendToClient(Pack(MSG_SC_SETARMOR_RESULT, GAMEPROTO_SC_SETARMOR_RESULT{.m_nResult = PutOn(*this, request)}),
                 m_hClient);
    return true;
}

// ---- The bomb

bool CPlayerObj::OnStartSetupC4(MessageReader message) {
    GAMEPROTO_CS_START_SETUP_C4 request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    if (request.m_nPlayer != kNoPlayer) SendStartSetupC4(request.m_nPlayer, request.m_fTime);
    return true;
}

void CPlayerObj::SendStartSetupC4(std::uint8_t player, float setupTime) {
    CCharacter* const planter = g_pCharacterMgr->GetCharacter(player);
    if (!planter) return;
    const int site = CBombSites::GetInstance().GetNearestSiteIndex(planter->GetPosition());
    SendToClient(
        Pack(MSG_SC_START_SETUP_C4, GAMEPROTO_SC_START_SETUP_C4{.m_fTime = setupTime,
                                                                .m_nPlayer = player,
                                                                .m_bKit = FindInventoryEntryByKey(kPlantKit) != nullptr,
                                                                .m_nSite = static_cast<std::uint16_t>(site)}),
        {});
}

bool CPlayerObj::OnCancelSetupC4(MessageReader message) {
    GAMEPROTO_CS_CANCEL_SETUP_C4 request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    if (request.m_nPlayer != kNoPlayer) SendCancelSetupC4(request.m_nPlayer);
    return true;
}

void CPlayerObj::SendCancelSetupC4(std::uint8_t player) {
    SendToClient(Pack(MSG_SC_CANCEL_SETUP_C4, GAMEPROTO_SC_CANCEL_SETUP_C4{.m_nPlayer = player}), {});
}

void CPlayerObj::SendBombInfoToIntruder() {
    // g_pExplosive is tested first, as the state is read through it. Computer players are left
    // out.
    if (!g_pExplosive || g_pExplosive->m_nState != BombState::Planted || m_nCharacterKind == kCharacterComputer) return;
    SendToClient(Pack(MSG_SC_C4_INFO_FOR_INTRUDER,
                      GAMEPROTO_SC_INTRUDED_USER_C4_NOTIFY{.m_fTimeLeft = g_pExplosive->m_fTimer,
                                                           .m_nSite = static_cast<std::uint16_t>(g_pExplosive->m_nSite),
                                                           .m_hBomb = g_pExplosive->m_hObject}),
                 m_hClient);
}
