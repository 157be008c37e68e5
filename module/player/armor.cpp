// Armour that a player puts on, and what it is worth.

#include "equipment/armor.h"
#include "data/item_bute.h"
#include "player/player_obj.h"
#include "protocol/purchase.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::size_t kExtraArmor = 2;  // the slot for the shield against mutants

// A success is answered with the slot itself, 0 to 2, so the refusals have to start at 3. A fourth
// slot would collide with them.
enum ArmorResult : std::uint8_t {  // or the slot
    kNoArmorMade = 3,
    kNotAllowed = 4,
    kSlotFull = 5,
    kBuyTimeOver = 6,
    kTooLittleMoney = 7,
};

// Looks through the player's inventory first and then through what his user wears. The count is
// clamped to the size of the array before it limits the search, and without a user the second
// place counts as empty.
bool Owns(const CPlayerObj& player, int itemId) {
    const auto count = static_cast<std::size_t>(std::clamp(player.m_nInventoryCount, 0, kOwnedItemCount));
    const std::span entries = std::span(player.m_aInventory).first(count);
    if (std::ranges::find(entries, itemId, &OwnedItem::nId) != entries.end()) return true;
    const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    return user && std::ranges::find(user->aDressItemInfoIndex, itemId) != user->aDressItemInfoIndex.end();
}

/// In the first two places. What is worn in one of them isn't worn in the other, too.
bool IsWearable(const CPlayerObj& player, int itemId) {
    const ItemBute* const item = GetItemBute(static_cast<std::uint32_t>(itemId));
    return item && item->GetEffectCode() == kUseArmor &&
           std::ranges::none_of(player.m_anArmorIndex, [itemId](std::uint8_t index) {
               // 255 marks an empty place and must not be looked up as an index.
               const CArmor* const armor = index != 255 ? GetArmor(index) : nullptr;
               return armor && armor->m_nItemId == static_cast<std::uint32_t>(itemId);
           });
}

// A mutant just has his extra armour filled. For all others the old shield is ended before a new
// one starts, and the client learns the count.
void StartShield(CPlayerObj& player) {
    if (player.m_bNano) return player.FillExtraArmor();
    player.EndExtraArmor();
    player.ActivateExtraArmor();
    player.SendAntiNanoShieldCount();
}

// Returns the slot or a refusal. The order of the tests decides which reason the client sees: a
// full slot is reported before too little money. Nothing about the player changes until all of
// them have passed.
std::uint8_t PutOn(CPlayerObj& player, const GAMEPROTO_CS_SETARMOR_REQ& request) {
    if (!g_pRoundMgr || !(g_pRoundMgr->GetBuyTimeLeft(player.tCharacterIndex) > 0)) return kBuyTimeOver;
    const std::array armor{player.m_anArmorIndex[0], player.m_anArmorIndex[1], player.m_nExtraArmorIndex};
    // Has to come before the next line, which uses the slot as an index.
    if (request.m_nSlot >= armor.size()) return kNotAllowed;
    if (armor[request.m_nSlot] != 255) return kSlotFull;
    // Slot 0 costs 400, slots 1 and 2 cost 600. Where a room starts without money, armour is free
    // and nothing is taken off.
    const int price = request.m_nSlot == 0 ? 400 : 600;
    const bool costsMoney = GetRoomInfo()->nStartMoney != 0;
    if (costsMoney && player.m_nGameMoney < price) return kTooLittleMoney;
    if (!player.m_bAlive || !Owns(player, request.m_nItemId)) return kNotAllowed;
    // For the third slot the mode decides, for the first two the item itself.
    if (request.m_nSlot == kExtraArmor ? !HasMutants(GetGameType()) : !IsWearable(player, request.m_nItemId))
        return kNotAllowed;

    const std::int8_t index = AcquireArmor(request.m_nItemId);
    if (index != kNoArmor) {
        // Paid after the armour exists, so a failed creation costs nothing. The price was compared
        // above, so the difference can't fall below zero: 1000 less 600 leaves 400.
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
    // An unreadable message gets no answer and returns false. A refusal is still a handled
    // message: the client gets its reason and the result is true.
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    SendToClient(Pack(MSG_SC_SETARMOR_RESULT, GAMEPROTO_SC_SETARMOR_RESULT{.m_nResult = PutOn(*this, request)}),
                 m_hClient);
    return true;
}

/// The average of helmet and body armour, and all extra points.
int CPlayerObj::GetArmorValue() {
    int points = 0, extra = IsAIGameType(GetGameType()) ? m_nAIArmorBonus : 0, count = 0;
    // Adds up the points of one piece and tells whether there was one, so that the loop below can
    // count the pieces.
    const auto add = [&](std::uint8_t index) {
        const CArmor* const armor = index != 255 ? GetArmor(index) : nullptr;
        if (!armor) return false;
        points += armor->GetArmorPoints();
        extra += armor->GetExtraArmorPoints();
        return true;
    };
    for (const std::uint8_t index : m_anArmorIndex) count += add(index);
    // The result is dropped, so the third piece doesn't raise the divisor.
    add(m_nExtraArmorIndex);
    // Helmet 100, body armour 50 and 10 extra points give 150 / 2 + 10 = 85. The division drops
    // fractions, and with neither of the two worn just the extra points remain.
    return count > 0 ? points / count + extra : extra;
}
