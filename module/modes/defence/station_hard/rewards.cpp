/*
 * Adds hunter boxes to the farmed items and a hero code to the clear rewards. For the boxes, the
 * chance is selected by number of players and level, and each killed elite leads to a draw. For
 * the heroes, PrepareCodes fetches the code, SendHeroClear announces it, and PayPlayer hands it
 * out once that has happened.
 */
#include "modes/defence/station_hard/rewards.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>
#include <numeric>

namespace {

// The place of hunter boxes in a player's four item counts.
constexpr int kHunterColumn = 3;
constexpr int kHeroGroup = 2;  // of the reward codes

}  // namespace

// --- Hunter boxes

void AI2FarmingManager_HardMode::ReadTuning() {
    AI2FarmingManager::ReadTuning();
    // Emptied first, so that nothing from an earlier read is left in the table.
    m_HunterChances = {};
    m_HunterChances.Read("AI2_HunterBox");
    ReadScriptValues({{"AI2_HunterBox_MinimumConpensation_Round", &m_nCompensationLevel, 0},
                      {"AI2_HunterBox_MinimumConpensation_Percent", &m_fCompensationChance, 0, 0.01f}});
}

void AI2FarmingManager_HardMode::SelectChance(int players, int level) {
    AI2FarmingManager::SelectChance(players, level);
    m_fHunterChance = m_HunterChances.GetChance(players, level);
}

void AI2FarmingManager_HardMode::SetAllPercents(float percent) {
    m_HunterChances.SetAllPercents(percent);
    AI2FarmingManager::SetAllPercents(percent);
}

/// Once he has all other items of the level, the box takes the place of one.
void AI2FarmingManager_HardMode::OnEliteKilled(CPlayerObj* player) {
    constexpr int kNewItem = 5, kHunterBox = 3;
    AI2FarmingInfo* const info = FindInfo(player);
    if (!info) return;
    std::array<int, 4>& items = ItemsOf(*info);
    if (items[kHunterColumn] >= m_HunterChances.GetLimit(m_nLevel)) return;
    // A player without a single box so far gets the compensation chance from the set level on. It
    // replaces the usual chance and isn't added to it.
    const bool isCompensated = info->m_nHunterTotal == 0 && m_nLevel >= m_nCompensationLevel;
    const float chance = isCompensated ? m_fCompensationChance : m_fHunterChance;
    // The check for zero is needed because the draw can be exactly 0, which isn't greater than a
    // chance of 0.
    if (chance <= 0 || GetRandomClosed() > chance) return;

    int item = kNewItem;
    // At the limit, the first item he holds is given up for the box, so the sum stays the same:
    // with a limit of 3, the counts 1, 2, 0, 0 become 0, 2, 0, 1 and item 0 is reported. Below the
    // limit the box is added and reported as kNewItem.
    if (GetLimit(m_nLevel) <= std::accumulate(items.begin(), items.end(), 0))
        if (const auto held = std::ranges::find_if(items, [](int count) { return count > 0; }); held != items.end()) {
            --*held;
            item = static_cast<int>(held - items.begin());
        }
    ++items[kHunterColumn];
    ++info->m_nHunterTotal;
    // The player object receives this in its ObjectMessageFn and passes it on to its client.
    g_pServer->SendToObject(
        Pack(HunterBoxItemMessage{.m_nItem = static_cast<std::uint16_t>(item), .m_nValue = kHunterBox}), {},
        player->m_hObject);
}

// --- Heroes

void AI2ClearRewardManager_AdditionalHeroClear::Reset() {
    m_bHeroNoticeSent = false;
    m_strHeroCode.clear();
    AI2ClearRewardManager::Reset();
}

void AI2ClearRewardManager_AdditionalHeroClear::PrepareCodes() {
    AI2ClearRewardManager::PrepareCodes();
    m_strHeroCode = GetRoomCode(kHeroGroup, 0);
}

void AI2ClearRewardManager_AdditionalHeroClear::PayPlayer(int slot) {
    AI2ClearRewardManager::PayPlayer(slot);
    UserInfo* const user = FindRewarded(slot);
    // The code is paid only after SendHeroClear, so the notice has to come before the payment.
    if (user && m_bHeroNoticeSent && !m_strHeroCode.empty()) user->szRewardCode[kHeroGroup] = m_strHeroCode;
}

void AI2ClearRewardManager_AdditionalHeroClear::SendHeroClear() {
    if (m_bHeroNoticeSent) return;
    // Set before sending: the rule calls this again and again while the level ends, and PayPlayer
    // relies on the flag.
    m_bHeroNoticeSent = true;
    MessageWriter notice = Pack(MSG_SC_AI2MODE_BROKENSTATIONHARD_SUCCESSHEROCLEAR);
    notice.WriteString(m_strHeroCode);
    for (const auto& [slot, user] : m_Rewarded) {
        const auto* const player = dynamic_cast<const CPlayerObj*>(GetCharacterInSlot(slot));
        // Whoever has no character or client, or is no longer found among the rewarded, gets no
        // notice.
        if (player && player->m_hClient && FindRewarded(slot)) SendToClient(notice, player->m_hClient);
    }
}
