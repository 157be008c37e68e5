/*
 * Puts items at the numbered spots of a level, tells the clients, and turns a pick-up into a match
 * item for the taker. An item's place in g_Items is also its spot number and the index that
 * clients hear, so items are added at the end and cleared together. PlaceAtSpot settles the kind
 * when it tells everybody, and SendInGameItems repeats that kind to a single client who comes
 * later.
 */
#include "equipment/in_game_item.h"

#include "character/character_mgr.h"
#include "data/match_item_bute.h"
#include "protocol/pickups.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

/// Where an item can lie: a level object with the name of its kind and the spot's number.
struct InGameItemSpot {
    int m_nKind = 0;      ///< 0 draws the kind of each item
    int m_nLastKind = 0;  ///< as drawn: who comes later is told the same
    int m_nNumber = 0;
};

namespace {

constexpr int kSpots = 21;
// Indexed by the spot's own kind, 0 to 6. A drawn kind 7 goes into m_nLastKind instead, so it
// picks no name here.
constexpr const char* kSpotNames[] = {"Item_B_",     "Item_R_",    "Item_power_", "Item_shield_",
                                      "Item_speed_", "Item_jump_", "Item_ghost_"};

constexpr int kDraws = 12500;
struct KindDraw {
    int below;
    int kind;
};
// Upper bounds in rising order: the first one above the draw wins. A draw of 8500 passes 7000 and
// 8000 and gives kind 7. The last bound must stay kDraws, or DrawKind could find nothing and read
// past the end.
constexpr KindDraw kKindDraws[] = {{7000, 0}, {8000, 2}, {9000, 7}, {11000, 4}, {12000, 5}, {12250, 6}, {kDraws, 3}};

constexpr int kNoEffect = -1;
constexpr std::array<int, 8> kEffects = {kNoEffect, 0, 6, 9, 5, 4, 8, 7};  ///< match items by kind

std::vector<CInGameItem> g_Items;

std::array<InGameItemSpot, kSpots>& GetSpots() {
    static std::array<InGameItemSpot, kSpots> spots = [] {
        std::array<InGameItemSpot, kSpots> numbered;
        for (int number = 0; InGameItemSpot & spot : numbered) spot.m_nNumber = number++;
        return numbered;
    }();
    return spots;
}

int DrawKind() {
    const int draw = Rand() % kDraws;
    return std::ranges::find_if(kKindDraws, [=](const KindDraw& each) { return draw < each.below; })->kind;
}

/// The further behind a player is, the better the group that he draws from.
int DrawEffect(std::uint8_t slot) {
    const int count = std::max(CountPlayers(PlaysInMatch), 1);
    // Rank in tenths of the player count, rounded up and capped at 9: with 16 players, rank 4
    // gives (40 + 15) / 16 = 3, and rank 16 gives 10, so 9.
    const int group = std::min((g_pCharacterMgr->GetScoreRank(slot) * 10 + count - 1) / count, 9);
    const MatchItemGroup* const items = GetMatchItemGroup(group);
    if (!items || items->empty()) return kNoEffect;
    return static_cast<int>((*items)[static_cast<std::size_t>(Rand()) % items->size()]->Number);
}

}  // namespace

void CInGameItem::Spawn(int kind, std::uint8_t index, const LTVector& position, HCLIENT client) {
    m_bActive = true;
    m_nTime = g_pServer->Milliseconds();
    m_nKind = kind;
    m_nIndex = index;
    m_vPosition = position;
    SendToClient(Pack(MSG_SC_INGAME_ITEM_DROPPED,
                      GAMEPROTO_SC_INGAME_ITEM_DROPPED{
                          .m_vPosition = position, .m_nIndex = index, .m_nKind = static_cast<std::uint8_t>(kind)}),
                 client);
}

void CInGameItem::PlaceAtSpot(std::uint8_t index, InGameItemSpot& spot, HCLIENT client) {
    const HOBJECT place = FindFirstObject(kSpotNames[spot.m_nKind] + std::to_string(spot.m_nNumber));
    LTVector position;
    // Without the level object the item stays in the list, inactive, and its spot number is used
    // up.
    if (!g_pServer->GetPosition(place, position)) return;
    if (!client) spot.m_nLastKind = spot.m_nKind == 0 ? DrawKind() : spot.m_nKind;
    Spawn(spot.m_nLastKind, index, position, client);
}

void CInGameItem::OnPickUp(std::uint8_t slot) {
    CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    if (!m_bActive || !character || !character->IsAlive()) return;
    m_bActive = false;
    m_nTime = g_pServer->Milliseconds();

    const int effect = m_nKind == 0 ? DrawEffect(slot) : kEffects[static_cast<std::size_t>(m_nKind)];
    character->UseMatchItem(effect);
    SendToClient(
        Pack(MSG_SC_INGAME_ITEM_DISAPPEARED,
             GAMEPROTO_SC_INGAME_ITEM_DISAPPEARED{.m_nIndex = m_nIndex, .m_nPlayer = slot, .m_nEffect = effect}),
        {});
    // Only now, because the notice above still needs the index.
    m_nIndex = 0xFF;
}

void AddInGameItem() {
    const std::size_t index = g_Items.size();
    if (index < kSpots) g_Items.emplace_back().PlaceAtSpot(static_cast<std::uint8_t>(index), GetSpots()[index], {});
}

// The pointer holds until the next AddInGameItem or ClearInGameItems, since a growing vector moves
// its items.
CInGameItem* GetInGameItem(int index) {
    return index >= 0 && index < std::ssize(g_Items) ? &g_Items[static_cast<std::size_t>(index)] : nullptr;
}

void SendInGameItems(HCLIENT client) {
    for (std::size_t index = 0; index < g_Items.size(); ++index)
        if (g_Items[index].m_bActive)
            g_Items[index].PlaceAtSpot(static_cast<std::uint8_t>(index), GetSpots()[index], client);
}

void ClearInGameItems() { g_Items.clear(); }
