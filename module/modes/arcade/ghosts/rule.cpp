// The ghost matches with changing sides. They go like others, but the clients must know which players carry some items.

#include "character/character.h"
#include "character/find_character.h"
#include "data/item_bute.h"
#include "data/text_values.h"
#include "protocol/arcade.h"
#include "protocol/notices.h"
#include "rules/game_rule.h"
#include "rules/rule_object.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr std::array<std::uint16_t, 4> kListedItems{82, 83, 84, 85};  // effects

struct GhostItems {
    // Room for every listed item on every player. Collect enters each pair of player and item
    // once, so the list can't outgrow it.
    MessageList<VolumeItem, kMaxPlayers * kListedItems.size()> m_Items;  ///< by player, in the order in which they came
};

float GetValue(const ItemBute& item) {
    const auto value = static_cast<float>(ParseReal(item.Func[4]));  // "Func5"
    // Infinity and NaN become 0, so the clients get a finite number.
    return std::isfinite(value) ? value : 0;
}

}  // namespace

// Keeps the list of who carries which listed item and tells the clients of changes to it.
// StartMatch collects from all slots and sends the whole list, LogInClient adds one player, and
// LogOutClient removes him. The list must stay sorted by player, since the last two find his
// entries by binary search.
class GhostMatch2 : public RuleOfMatch<GameRule, GhostItems> {
public:
    void ReleaseMatchObjects() override { m_Items.clear(); }
    void StartMatch() override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;

private:
    void Collect(std::uint8_t player);
    void Send(HCLIENT client) const;  ///< null: to all
};

/// What he had before stays as it was, also when he has it no more.
void GhostMatch2::Collect(std::uint8_t player) {
    CCharacter* const character = GetCharacterInSlot(player);
    const UserInfo* const user = GetUserInfoSlot(player);
    // Computer players are never listed, nor is a slot without a character.
    if (!character || !user || user->bComputer) return;
    for (const std::uint16_t kind : kListedItems) {
        const ItemBute* const item = character->GetInventoryItemBute(kind);
        const bool isKnown = std::ranges::any_of(
            m_Items, [=](const VolumeItem& known) { return known.m_nPlayer == player && known.m_nItem == kind; });
        if (!item || isKnown) continue;
        // Behind the player's last entry, which keeps the list sorted: with entries of players 1,
        // 1 and 3, a new one of player 1 or of player 2 goes to index 2.
        const auto place = std::ranges::upper_bound(m_Items, player, {}, &VolumeItem::m_nPlayer);
        m_Items.insert(place, {.m_nPlayer = player, .m_nItem = kind, .m_fValue = GetValue(*item)});
    }
}

void GhostMatch2::Send(HCLIENT client) const {
    // An empty list sends no message at all.
    if (m_Items.empty()) return;
    SendToClient(Pack(MSG_SC_GHOSTMODE2_VOLUMEITEM_ADD, VolumeItemsNotice{.m_Items = m_Items}), client);
}

void GhostMatch2::StartMatch() {
    for (std::uint8_t player = 0; player < kMaxPlayers; ++player) Collect(player);
    Send({});
}

void GhostMatch2::LogInClient(HCLIENT /*client*/, std::uint8_t player) {
    // Collected first, so that the newcomer's items are in both messages below: his own go to
    // everybody, and the whole list goes to him.
    Collect(player);
    const auto his = std::ranges::equal_range(m_Items, player, {}, &VolumeItem::m_nPlayer);
    VolumeItemsNotice own{.m_Items = {his.begin(), his.end()}};
    if (!own.m_Items.empty()) SendToClient(Pack(MSG_SC_GHOSTMODE2_VOLUMEITEM_ADD, own), {});
    if (const HCLIENT client = GetClientOf(GetCharacterInSlot(player))) Send(client);
}

void GhostMatch2::LogOutClient(HCLIENT /*client*/, std::uint8_t player) {
    const auto his = std::ranges::equal_range(m_Items, player, {}, &VolumeItem::m_nPlayer);
    // Without this the next player in the slot would inherit the entries, and Collect would take
    // them for known and keep their old values.
    m_Items.erase(his.begin(), his.end());
    // Sent even if he had no listed item.
    SendToClient(Pack(MSG_SC_GHOSTMODE2_VOLUMEITEM_DELETE, PlayerNotice{.m_nPlayer = player}), {});
}

template <>
GameRule& RuleObject<GhostMatch2>() {
    // One instance serves all matches, so its list lasts until ReleaseMatchObjects clears it.
    static GhostMatch2 rule;
    return rule;
}
