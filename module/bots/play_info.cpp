/*
 * Counts kills between people and bots under the person's user number and copies the counts into
 * reports. Deaths fill the map, a leaver's counts are handed over and reset, and the report at the
 * end goes through the slots of those present. Both reports read through Find, which adds no entry
 * and gives zeros for an unknown user.
 */
#include "bots/play_info.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "protocol/game_end.h"
#include "protocol/user_stat.h"
#include "shell/globals.h"
#include "shell/room_info.h"

void BotPlayInfos::CountDeath(std::uint8_t victim, std::uint8_t killer) {
    const CCharacter* const dead = g_pCharacterMgr->GetCharacter(victim);
    const CCharacter* const winner = g_pCharacterMgr->GetCharacter(killer);
    // Two of the same kind don't count, which also leaves out a death where victim and killer are
    // the same slot.
    if (!dead || !winner || dead->IsComputerPlayer() == winner->IsComputerPlayer()) return;
    if (winner->IsComputerPlayer())
        ++m_Infos[GetUserNumberOfCharacter(dead)].m_nDeathsByBots;
    else
        ++m_Infos[GetUserNumberOfCharacter(winner)].m_nBotKills;
}

AIBot::AIBotPlayInfo BotPlayInfos::Find(int userNumber) const {
    const auto info = m_Infos.find(userNumber);
    return info != m_Infos.end() ? info->second : AIBot::AIBotPlayInfo{};
}

void BotPlayInfos::FillLeaveReport(GAMEPROTO_SC_HOST_USER_STAT& report, const CCharacter* character) {
    if (!character) return;
    const int user = GetUserNumberOfCharacter(character);
    const AIBot::AIBotPlayInfo info = Find(user);
    // The counts must be copied before this, or the report would get zeros.
    m_Infos[user] = {};  // he may come back
    report.m_nBotKills = info.m_nBotKills;
    report.m_nDeathsByBots = info.m_nDeathsByBots;
}

void BotPlayInfos::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) const {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo* const user = GetPresentUser(slot);
        if (!user || user->bComputer) continue;
        const AIBot::AIBotPlayInfo info = Find(user->nUserNumber);
        report.m_nBotKills[slot] = info.m_nBotKills;
        report.m_nDeathsByBots[slot] = info.m_nDeathsByBots;
    }
}
