// What the clients hear of the fights.

#include "protocol/captain_match.h"

#include "character/character_mgr.h"
#include "modes/team/captain/player.h"
#include "modes/team/captain/rule.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>

// Fills one notice with both battle lists and sends it under the number that the caller gives, so
// the same contents serve a newcomer's client and a change of the lists.
void GameRule_CaptainMatch::SendBattleSlot(MessageNumber number, HCLIENT client) const {
    PrintLog(PrintLevel::Debug, "[Captain] _SendCaptainMatchBattleSlot");
    // False throughout the first round, as m_nRoundsFinished is still 0 then.
    GAMEPROTO_SC_CAPTAIN_MATCH_BATTLE_SLOT notice{.m_bLaterRound = m_nRoundsFinished > 0,
                                                  .m_fDisplayTime = m_fPhaseTime};
    for (std::size_t team = 0; team < m_Teams.size(); ++team) {
        notice.m_nNext[team] = m_Teams[team].m_nNext;
        for (std::size_t i = 0; i < kBattleListLength; ++i) {
            const BattleEntry& entry = m_Teams[team].m_List[i];
            // The entry is filled in before the character is looked up, so a place that holds
            // kNoPlayer or kPlayerHasLeft is sent too; the lookup is for the log alone.
            notice.m_Entries[team][i] = {.m_bFought = entry.m_bFought, .m_nPlayer = entry.m_nPlayer};
            if (const CCharacter* const character = g_pCharacterMgr->GetCharacter(entry.m_nPlayer))
                PrintLog(
                    PrintLevel::Debug,
                    team == 0 ? "[Captain] BL Slot:%d, Name:%s, bMatch:%d" : "[Captain] GR Slot:%d, Name:%s, bMatch:%d",
                    i, character->GetName(), entry.m_bFought);
        }
    }
    SendToClient(Pack(number, notice), client);
}

void GameRule_CaptainMatch::SendSyncData() const {
    PrintLog(PrintLevel::Debug, "[Captain] _SendCaptainMatchSyncData()");
    GAMEPROTO_SC_CAPTAIN_MATCH_SYNC_DATA data;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!character) continue;
        auto& row = data.m_Players[slot];
        row.m_nState = static_cast<std::uint8_t>(GetCaptainState(character));
        // FindIndex gives -1 for a list without him, so the larger number is his place in
        // whichever list has him: -1 and 3 give 3. In neither list it stays -1.
        row.m_nBattleIndex = static_cast<std::int8_t>(std::max(m_Teams[0].FindIndex(slot), m_Teams[1].FindIndex(slot)));
        const auto* const player = dynamic_cast<const GamePlayer_CaptainMatch*>(character);
        // Computer players leave here with their state and place filled in, for only
        // GamePlayer_CaptainMatch has m_nValues.
        if (!player) continue;
        row.m_nValues = player->m_nValues;
        PrintLog(PrintLevel::Debug, "[Captain] Team:%d Slot:%d Name:%s ", GetTeamOfSlotIndex(slot), row.m_nBattleIndex,
                 player->GetName());
    }
    for (std::size_t team = 0; team < m_Teams.size(); ++team)
        data.m_nTagsLeft[team] = static_cast<std::uint8_t>(m_Teams[team].m_nTagsLeft);
    SendToClient(Pack(MSG_SC_CAPTAIN_MATCH_SYNC_DATA, data), {});
}

void GameRule_CaptainMatch::SendStartInfo() const {
    SendToClient(
        Pack(MSG_SC_CAPTAIN_MATCH_START_INFO,
             GAMEPROTO_SC_CAPTAIN_MATCH_START_INFO{
                 .m_fFightTime = m_fFightTime, .m_bMayTag = {m_Teams[0].m_nTagsLeft > 0, m_Teams[1].m_nTagsLeft > 0}}),
        {});
}

/// Everybody's events become points. Those of the fighters are shown, the first ten.
void GameRule_CaptainMatch::SendFightEndInfo(CaptainResult kind, std::uint8_t winner, const Fighters& fighters,
                                             std::uint8_t taggingTeam, bool isDraw) {
    // m_nFighters are places in the lists, while m_nPlayers are slots. m_nResult is left for later
    // because it depends on the loop below.
    GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO info{.m_fDisplayTime = m_fPhaseTime,
                                             .m_nFighters = {m_Teams[0].m_nCurrent, m_Teams[1].m_nCurrent},
                                             .m_nKind = kind,
                                             .m_nWinner = static_cast<std::int8_t>(winner),
                                             .m_nPlayers = fighters,
                                             .m_nTaggingTeam = static_cast<std::int8_t>(taggingTeam),
                                             .m_bMatchDecided = g_pRoundMgr && g_pRoundMgr->m_bForceEndAtLimit};
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        auto* const player = dynamic_cast<GamePlayer_CaptainMatch*>(g_pCharacterMgr->GetCharacter(slot));
        if (!player) continue;
        // Adds the events that follow from the result to those collected during the fight, so it
        // has to run before the copy.
        player->OnFightResult(kind, winner, isDraw);
        for (std::size_t team = 0; team < fighters.size(); ++team) {
            // The copy stops at the shorter of both lengths. Events beyond it aren't shown but
            // still bring points, since SettleBattlePoints goes through the player's whole list.
            auto& shown = info.m_nEvents[team];
            if (fighters[team] == slot)
                std::copy_n(player->m_BattleEvents.begin(), std::min(player->m_BattleEvents.size(), shown.size()),
                            shown.begin());
        }
        // Empties the list, so it must follow the copy.
        player->SettleBattlePoints();
    }
    // Read after the loop, where OnFightResult has raised m_nFightWins: a fighter who has just won
    // for the second time gives 2 here.
    info.m_nResult = GetFightResultCode(kind, winner, fighters);
    SendToClient(Pack(MSG_SC_CAPTAIN_MATCH_END_INFO, info), {});
}
