/*
 * Sets everybody's level from the state of the match instead of experience. In the first rule,
 * Update works out a level from kills or from the clock and, when it has changed, gives it to all
 * Wave players; those who join later start with it. The second rule builds on the first but stays
 * at the highest level, hands out no respawn times, and allows the living to change bags only
 * early in a round. Both share the match data that StartMatch sets up, and the second also relies
 * on UpdateRespawn to note that the first respawn is over.
 */
#include "modes/wave/super_soldier_rules.h"

#include "character/character_mgr.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/mutator.h"
#include "modes/wave/replication.h"
#include "modes/wave/report.h"
#include "modes/wave/wave_player.h"
#include "protocol/game_end.h"
#include "protocol/weapon.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>
#include <cmath>

namespace {

// At 0.66, players have the highest level for about the last third of the match.
constexpr float kLevelRate = 0.66f;  ///< of the room's goal, at which the highest level is reached
constexpr double kReportedShare = 1.1;
constexpr float kBagTime = 30;  ///< seconds of a round in which bags change

/// By the kills of the better team.
int GetLevelByScore(int goal) {
    // For a goal of 100 the limit is 66: 33 kills give 33 * 19 / 66 + 1 = 10, and 66 kills give
    // 20. A goal of 0 or 1 would truncate to 0, so the limit is at least 1 to keep the division
    // valid.
    const int limit = std::max(TruncateToInt32(double{kLevelRate} * goal), 1);
    const CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    const std::int64_t lead = std::max(teams.GetRoundWins(0), teams.GetRoundWins(1));
    // The product is made in 64 bits and capped before it is narrowed to int.
    return static_cast<int>(std::min<std::int64_t>(lead * 19 / limit + 1, kHighestWaveLevel));
}

int GetLevelByClock(int minutes) {
    const double length = std::max(minutes, 1) * 60.0;
    // The same scale with time that has passed. In a match of 10 minutes with 402 seconds left,
    // 198 have passed: 19 * 198 / 396 + 1 = 10.5, so level 10. Late in the match the result goes
    // beyond 20, and the caller has to clamp it.
    return TruncateToInt32(19.0 * (length - g_pRoundMgr->m_fRoundTimeLeft) / (length * kLevelRate) + 1.0);
}

void FillBags(GameEndImage& report, int slot, const GamePlayer_Wave& player) {
    for (int bag = 0; bag < kBagCount; ++bag) {
        report.m_nBagCard[slot][bag] = player.m_anBagCard[bag];
        report.m_nBagKills[slot][bag] = static_cast<std::uint16_t>(player.m_anBagKills[bag]);
        report.m_nBagDeaths[slot][bag] = static_cast<std::uint16_t>(player.m_anBagDeaths[bag]);
    }
}

// Rounds to the nearest whole number: 57 points become 62.7 and are reported as 63.
std::int16_t AddReportedShare(std::int16_t points) { return TruncateToInt16(std::round(points * kReportedShare)); }

}  // namespace

template <>
GameRule& RuleObject<SuperSoldierTDGameInfo>() {
    // Created at the first call and the same object from then on, so match data outlives a match
    // until StartMatch sets it anew.
    static SuperSoldierTDGameInfo rule;
    return rule;
}

template <>
GameRule& RuleObject<SuperSoldierTMGameInfo>() {
    static SuperSoldierTMGameInfo rule;
    return rule;
}

// --- kGameTypeSuperSoldierTD

void SuperSoldierTDGameInfo::StartMatch() {
    WaveGameInfo::StartMatch();
    m_nSuperLevel = 1;
}

void SuperSoldierTDGameInfo::Update(float seconds) {
    WaveGameInfo::Update(seconds);
    if (m_byMatchState) UpdateLevelByTime();
}

void SuperSoldierTDGameInfo::UpdateLevelByTime() {
    const RoomInfo& room = *GetRoomInfo();
    // With other ways to win there is no goal to measure against, and the level stays where it is.
    if (!IsOneOf(room.nWinType, kWinByKills, kWinByTime)) return;
    // The goal is a number of kills in the first case and of minutes in the second.
    const int reached = room.nWinType == kWinByKills ? GetLevelByScore(room.nGoal) : GetLevelByClock(room.nGoal);
    const int level = std::clamp(reached, 1, kHighestWaveLevel);
    // Update comes here again and again; without this check every player would be given the same
    // level anew each time.
    if (level == m_nSuperLevel) return;
    m_nSuperLevel = level;
    ApplySuperSoldierLevel();
}

void SuperSoldierTDGameInfo::ApplySuperSoldierLevel() {
    ForEachWavePlayer([&](CCharacter& character, PlayerReplicationInfo& player) {
        // The record has to hold the new level before the hook is called for the character.
        player.m_Level = m_nSuperLevel;
        WaveHook29(&character);
    });
}

void SuperSoldierTDGameInfo::SetupJoiningPlayer(CCharacter& character, int mapKind) {
    PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character.m_hObject);
    const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    if (!player || !user) return;
    // Only somebody with a remembered level counts as rejoining. The team is checked because it
    // serves as the index of the count.
    if (m_RejoinLevels.contains(user->nUserNumber) && IsOneOf(player->m_TeamIndex, 0, 1))
        ++m_byRejoinCount[player->m_TeamIndex];
    SetupStartLevel(*player, mapKind);
}

void SuperSoldierTDGameInfo::SetupStartLevel(PlayerReplicationInfo& player, int mapKind) {
    // Who joins late gets the level the match has reached, whatever the kind of map.
    player.m_Level = m_nSuperLevel;
}

void SuperSoldierTDGameInfo::UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    // Once the round has ended, respawn times stop running and nobody comes back.
    if (!roundMgr.CheckRoundEnd()) WaveGameInfo::UpdateRespawn(records, roundMgr, seconds);
}

float SuperSoldierTDGameInfo::GetRespawnTime(int level, std::uint8_t player) {
    // The room's time is handed to the round manager and read back from there, so its answer
    // counts. The level makes no difference in this mode.
    g_pRoundMgr->SetTimeToRespawn(player, GetRoomInfo()->fRespawnTime, CRoundMgr::kRespawnTimeWithItems);
    return g_pRoundMgr->GetTimeToRespawn(player);
}

/// Each bag has a card of its own.
bool SuperSoldierTDGameInfo::CanWearSack(CPlayerObj* player, const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex);
    // The number of the bag comes from the client and is used as an index below, so it must lie
    // between 0 and kBagCount - 1.
    if (!user || request.m_nBag < 0 || request.m_nBag >= kBagCount) return false;
    const TechCardRecord& card = user->tBag[request.m_nBag].tTechCard;
    // Type 0 means that the bag has no card; the request fails before anything is changed.
    if (card.nType == 0) return false;
    const auto type = static_cast<std::uint16_t>(card.nType);
    // Remembered for each bag because FillBags reports it at the end of the game.
    if (auto* const wearer = dynamic_cast<GamePlayer_Wave*>(player)) wearer->m_anBagCard[request.m_nBag] = type;
    player->m_TechCard = card;
    ReplaceTechCard(player, type);
    return true;
}

void SuperSoldierTDGameInfo::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    WaveGameInfo::FillGameEndRecord(report);
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = FindReportedCharacter(slot);
        const UserInfo& user = *GetUserInfoSlot(slot);
        if (!character || !CanEarn(slot)) continue;
        // Works on what the base class has just written, so that call has to come first. Slots
        // without a character, or which can't earn, keep the plain values.
        report.m_nEP[slot] = AddReportedShare(report.m_nEP[slot]);
        if (ReportsMoreGamePoints()) report.m_nGP[slot] = AddReportedShare(report.m_nGP[slot]);

        const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character->m_hObject);
        const float minutes = g_pRoundMgr->GetRoundTimeLeft(user.fJoinTime) / 60.0f;
        const bool hasWon =
            g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(static_cast<std::uint8_t>(slot)) == report.m_nWinner;
        // Gets the minutes twice, rounded and exact: 2.6 is passed as 3 and as 2.6. A player
        // without replication info counts as level 1.
        report.m_nWaveMinutes[slot] =
            GetWaveMinutes(static_cast<int>(std::lround(minutes)), hasWon, minutes,
                           g_pCharacterMgr->GetCharacterCount(), player ? player->m_Level : 1);
        if (const auto* const wearer = dynamic_cast<const GamePlayer_Wave*>(character)) FillBags(report, slot, *wearer);
    }
}

// --- kGameTypeSuperSoldierTM

void SuperSoldierTMGameInfo::StartMatch() {
    // A later start only ends the wait. Running the base version again would begin the match anew.
    if (m_bFirstRespawnDone)
        ForgetWait();  // the first round may have begun without opponents
    else
        SuperSoldierTDGameInfo::StartMatch();
    // Must follow the base version, which sets the level to 1.
    m_nSuperLevel = kHighestWaveLevel;
    // Forgotten before the level is applied, so that the next question for it goes to the scripts
    // again.
    m_nHealth.reset();
    ApplySuperSoldierLevel();
    // Comes after the level is applied, so that players are filled up to the maximum that is valid
    // then.
    ForEachWavePlayer([](CCharacter&, PlayerReplicationInfo& player) { player.m_Health = player.m_MaxHealth; });
    // MayChangeCard measures the time for bags from here.
    m_fStartClock = g_pRoundMgr->m_fRoundTimeLeft;
    CBuffManager::GetInstance().StopAllBuffs();
}

void SuperSoldierTMGameInfo::UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    roundMgr.UpdateRespawns();
    // From now on StartMatch takes its short way and OnWearSack no longer calls its hook. The base
    // version isn't called, so the records are left alone.
    m_bFirstRespawnDone = true;
}

float SuperSoldierTMGameInfo::GetRespawnTime(int level, std::uint8_t player) { return kNoRespawn; }

void SuperSoldierTMGameInfo::LogInClient(HCLIENT client, std::uint8_t slot) {
    CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    SendReplicationSnapshot(client, character, GetCurrentMapKind());
    SendTeamScores(client);
    // The slot may have no character yet; only the level is left out then, and the rest of the
    // log-in goes on.
    if (PlayerReplicationInfo* const player = character ? FindPlayerReplicationInfo(character->m_hObject) : nullptr)
        player->m_Level = m_nSuperLevel;
    TellOfMatch(client, slot);
    m_pMutator->OnLogIn(*this, slot);
}

void SuperSoldierTMGameInfo::LogOutClient(HCLIENT client, std::uint8_t slot) { ForgetPlayer(client, slot); }

void SuperSoldierTMGameInfo::OnRespawnLoadout(CCharacter* character) {
    SuperSoldierTDGameInfo::OnRespawnLoadout(character);
    PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character->m_hObject);
    if (!player) return;
    // Set again after the base version has run, so that the player has the match's level whatever
    // happened there.
    player->m_Level = m_nSuperLevel;
    WaveHook29(character);
}

bool SuperSoldierTMGameInfo::CanWearSack(CPlayerObj* player, const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    // Asked first, because the base version replaces the card at once.
    return MayChangeCard(*player) && SuperSoldierTDGameInfo::CanWearSack(player, request);
}

/// The dead choose for the next round.
bool SuperSoldierTMGameInfo::MayTakeCard(const CPlayerObj& player) const {
    return !player.IsAlive() || MayChangeCard(player);
}

/// Early in the round, and only who isn't hurt.
bool SuperSoldierTMGameInfo::MayChangeCard(const CPlayerObj& player) const {
    constexpr int kLeastHealth = 100;
    constexpr int kLeastJuggernautHealth = 125;
    // The clock counts down: started at 600, with 575 left, 25 seconds have passed and the change
    // is allowed. At 570 the time is over.
    if (!(m_fStartClock - g_pRoundMgr->m_fRoundTimeLeft < kBagTime)) return false;
    const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(player.m_hObject);
    if (!info) return false;
    const TechCard* const card = FindTechCard(player.m_hObject);  // he may have put his away
    const bool isJuggernaut = card && card->GetCardType() == kCardJuggernaut;
    // A juggernaut needs 125 health and everybody else 100; without a card the lower value holds.
    return info->m_Health >= (isJuggernaut ? kLeastJuggernautHealth : kLeastHealth);
}

void SuperSoldierTMGameInfo::OnWearSack(CPlayerObj* player) {
    if (!m_bFirstRespawnDone) WaveHook51(player);
}

int SuperSoldierTMGameInfo::GetMaxHPForLevel(int level) {
    // Only the highest level is kept, as it is the one everybody has here; other levels go to the
    // scripts each time.
    if (level == kHighestWaveLevel && m_nHealth) return *m_nHealth;
    // The script function leaves its result in CurHP, so the call has to come before the value is
    // read.
    CallScriptFunction("GetHP_TM", level);
    std::int32_t health = 0;
    GetScriptInt("CurHP", health);
    if (level == kHighestWaveLevel) m_nHealth = health;
    return health;
}

void SuperSoldierTMGameInfo::ApplyLevelUpHP(PlayerReplicationInfo& player) {
    constexpr int kHealth = 100;
    // These 100 are what a player without a card keeps; a card then applies the health of his
    // level on top of this start.
    player.m_MaxHealth = player.m_Health = kHealth;
    if (TechCard* const card = FindTechCard(player.m_hPlayer))
        card->ApplyLevelHP(g_pCharacterMgr->GetCharacterByHandle(player.m_hPlayer), GetMaxHPForLevel(player.m_Level));
}
