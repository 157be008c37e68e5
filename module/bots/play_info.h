// How often people kill bots in a match, and bots people.
#pragma once

#include "shell/numbers.h"

#include <array>
#include <cstdint>

class CCharacter;
struct GAMEPROTO_SC_HOST_USER_STAT;
struct GAMEPROTO_SS_GAMEEND;

namespace AIBot {

/// Of one person.
struct AIBotPlayInfo {
    std::uint16_t m_nBotKills = 0;
    std::uint16_t m_nDeathsByBots = 0;
};

}  // namespace AIBot

/// A part of the match's record.
class BotPlayInfos {
public:
    void CountDeath(std::uint8_t victim, std::uint8_t killer);  ///< slots; counts a person and a bot only
    /// He leaves, and his slot may be somebody else's next.
    void FillLeaveReport(GAMEPROTO_SC_HOST_USER_STAT& report, const CCharacter* character);
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) const;

private:
    std::array<AIBot::AIBotPlayInfo, kMaxPlayers> m_Infos;  ///< by slot
};
