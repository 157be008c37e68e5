// How often people kill bots in a match, and bots people.
#pragma once

#include <cstdint>
#include <map>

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

/// A part of the match's record. A leaver's is reported when he goes: who gets his slot begins anew, also he himself.
class BotPlayInfos {
public:
    void CountDeath(std::uint8_t victim, std::uint8_t killer);  ///< slots; counts a person and a bot only
    void FillLeaveReport(GAMEPROTO_SC_HOST_USER_STAT& report, const CCharacter* character);
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) const;

private:
    AIBot::AIBotPlayInfo Find(int userNumber) const;

    std::map<int, AIBot::AIBotPlayInfo> m_Infos;  ///< by user number
};
