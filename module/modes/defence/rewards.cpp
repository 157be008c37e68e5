/*
 * Decides which kills bring a player an item and which reward codes he gets for a cleared match.
 * For farming, script values give a chance by level and number of players; StartLevel picks it and
 * sets up each player's hit table, from which every kill of his draws. For the clear reward,
 * BeginPayout fixes the codes and the list of people, and PayAll or PayLeaver writes the codes
 * into their user records.
 */
#include "modes/defence/rewards.h"

#include "character/find_character.h"
#include "modes/defence/player.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

constexpr const char* kLevelGroups[] = {"1_5", "6_10", "11_15"};

constexpr int kLastLevel = 15;

// Levels 1 to 5 give 0, 6 to 10 give 1, 11 to 15 give 2. Anything else gives -1, which must not be
// used as an index.
constexpr int GroupOf(int level) { return level >= 1 && level <= kLastLevel ? (level - 1) / 5 : -1; }

}  // namespace

// --- Farming

void FarmingChances::Read(const std::string& prefix) {
    std::vector<ScriptValue> values;
    for (std::size_t group = 0; group < m_anLimit.size(); ++group) {
        // With the prefix "AI2", the second group and two players, the names are
        // AI2_Round6_10_LimitItem_Num and AI2_Round6_10_Player2_GetItem_Percent.
        const std::string name = prefix + "_Round" + kLevelGroups[group];
        values.push_back({name + "_LimitItem_Num", &m_anLimit[group]});
        for (std::size_t players = 0; players < m_fPercent[group].size(); ++players)
            values.push_back(
                {name + "_Player" + std::to_string(players + 1) + "_GetItem_Percent", &m_fPercent[group][players]});
    }
    ReadScriptValues(values);
}

void FarmingChances::SetAllPercents(float percent) {
    for (auto& group : m_fPercent) group.fill(std::clamp(percent, 0.0f, 100.0f));
}

int FarmingChances::GetLimit(int level) const {
    const int group = GroupOf(level);
    return group < 0 ? -1 : m_anLimit[group];
}

/// Later levels are like the last ones.
float FarmingChances::GetChance(int players, int level) const {
    const int group = GroupOf(std::min(level, kLastLevel));
    // Level 17 counts as 15 and six players as four; levels below 1 have no chance at all.
    return group < 0 ? 0 : m_fPercent[group][std::clamp(players, 1, 4) - 1] / 100;
}

void AI2FarmingManager::ReadTuning() {
    // Cleared first, so that nothing from an earlier reading or from SetAllPercents stays behind.
    m_Chances = {};
    m_Chances.Read("AI2");
}

void AI2FarmingManager::StartLevel(int level) {
    m_nLevel = level;
    m_nPlayers = CountPeople(PlaysInMatch);
    // The chance has to be chosen before the tables, which are set up with it.
    SelectChance(m_nPlayers, m_nLevel);
    SetupHitTables();
}

void AI2FarmingManager::SelectChance(int players, int level) { m_fChance = m_Chances.GetChance(players, level); }

void AI2FarmingManager::SetupHitTables() {
    for (auto& [user, info] : m_Infos) info.m_HitTable.Setup(m_nTableSize, m_TableMode, m_fChance);
}

AI2FarmingManager::AI2FarmingInfo* AI2FarmingManager::FindInfo(const CPlayerObj* player) {
    // A player whose user is no longer present is treated like one without a record.
    const UserInfo* const user = player ? GetPresentUser(player->tCharacterIndex) : nullptr;
    const auto info = user ? m_Infos.find(GetUserKey(*player)) : m_Infos.end();
    return info == m_Infos.end() ? nullptr : &info->second;
}

std::array<int, 4>& AI2FarmingManager::ItemsOf(AI2FarmingInfo& info) const {
    return info.m_anItems[std::clamp(m_nLevel, 0, kLevels - 1)];
}

void AI2FarmingManager::OnMonsterKilled(CPlayerObj* player) {
    AI2FarmingInfo* const info = FindInfo(player);
    if (!info || !info->m_HitTable.Draw()) return;
    // Above level 15 the limit is -1, so a successful draw adds nothing there, although GetChance
    // still returns the last group's chance.
    if (int& found = ItemsOf(*info)[0]; found < GetLimit(m_nLevel)) ++found;
}

void AI2FarmingManager::AddPlayer(CPlayerObj* player) {
    // An existing record is kept, so somebody who comes back has his finds again.
    if (player && GetPresentUser(player->tCharacterIndex)) m_Infos.try_emplace(GetUserKey(*player));
}

void AI2FarmingManager::SetAllPercents(float percent) {
    m_Chances.SetAllPercents(percent);
    SelectChance(m_nPlayers, m_nLevel);
    SetupHitTables();
}

// --- The reward of a cleared match

void AI2ClearRewardManager::Reset() {
    m_nState = kWaits;
    m_bPaying = false;
    m_Rewarded.clear();
    m_strCodes = {};
}

std::string AI2ClearRewardManager::GetRoomCode(int group, int index) {
    const RoomInfo& room = *GetRoomInfo();
    return room.bStartWithAnyPlayer ? "1000000101" : room.szRewardCode[group][index];
}

void AI2ClearRewardManager::PrepareCodes() {
    for (int group = 0; group < 2; ++group)
        for (int index = 0; index < m_nBoxes; ++index) m_strCodes[group][index] = GetRoomCode(group, index);
}

void AI2ClearRewardManager::BeginPayout() {
    if (m_bPaying) return;
    // Set before anything else and cleared only by Reset. A second call therefore can't put back a
    // leaver whom PayLeaver has erased.
    m_bPaying = true;
    PrepareCodes();
    ForEachPerson(CanEarn, [&](const CCharacter& player) {
        m_Rewarded[player.tCharacterIndex] = GetUserInfoSlot(player.tCharacterIndex)->nUserNumber;
    });
}

void AI2ClearRewardManager::PayAll() {
    for (const auto& [slot, user] : m_Rewarded) PayPlayer(slot);
    m_nState = kDone;
}

void AI2ClearRewardManager::PayLeaver(int slot) {
    PayPlayer(slot);
    // Without his entry, FindRewarded returns null for this slot, and PayAll passes it over.
    m_Rewarded.erase(slot);
}

UserInfo* AI2ClearRewardManager::FindRewarded(int slot) const {
    const auto rewarded = m_Rewarded.find(slot);
    UserInfo* const user = GetUserInfoSlot(slot);
    // A slot can be taken over by somebody else, so the user number noted at the start of the
    // payout must still match.
    return rewarded != m_Rewarded.end() && user && user->nUserNumber == rewarded->second ? user : nullptr;
}

/// Each player has a box of his own, while there are enough of them.
void AI2ClearRewardManager::PayPlayer(int slot) {
    UserInfo* const user = FindRewarded(slot);
    if (!user || slot < kFirstAIModeSlot) return;
    // With 4 boxes, the fifth slot from kFirstAIModeSlot shares box 0 with the first. The number
    // of boxes must be 1 to 5: it divides here, and m_strCodes has room for five in each group.
    const int box = (slot - kFirstAIModeSlot) % m_nBoxes;
    for (int group = 0; group < 2; ++group) user->szRewardCode[group] = m_strCodes[group][box];
}
