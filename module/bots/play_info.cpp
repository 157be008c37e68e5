#include "bots/play_info.h"

#include "character/character_mgr.h"
#include "protocol/game_end.h"
#include "protocol/user_stat.h"
#include "shell/globals.h"

#include <cstddef>
#include <utility>

void BotPlayInfos::CountDeath(std::uint8_t victim, std::uint8_t killer) {
    if (victim >= kMaxPlayers || killer >= kMaxPlayers) return;
    const CCharacter* const dead = g_pCharacterMgr->GetCharacter(victim);
    const CCharacter* const winner = g_pCharacterMgr->GetCharacter(killer);
    if (!dead || !winner || dead->IsComputerPlayer() == winner->IsComputerPlayer()) return;
    if (winner->IsComputerPlayer())
        ++m_Infos[victim].m_nDeathsByBots;
    else
        ++m_Infos[killer].m_nBotKills;
}

void BotPlayInfos::FillLeaveReport(GAMEPROTO_SC_HOST_USER_STAT& report, const CCharacter* character) {
    if (!character || character->tCharacterIndex >= kMaxPlayers) return;
    const AIBot::AIBotPlayInfo info = std::exchange(m_Infos[character->tCharacterIndex], {});
    report.m_nBotKills = info.m_nBotKills;
    report.m_nDeathsByBots = info.m_nDeathsByBots;
}

void BotPlayInfos::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) const {
    for (std::size_t slot = 0; slot < m_Infos.size(); ++slot) {
        report.m_nBotKills[slot] = m_Infos[slot].m_nBotKills;
        report.m_nDeathsByBots[slot] = m_Infos[slot].m_nDeathsByBots;
    }
}
