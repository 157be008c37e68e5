// The score board with everybody's numbers.
#pragma once

#include "protocol/message_class.h"

struct GAMEPROTO_SC_ALLSCORES : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ALLSCORES, Check::Off> {
    /// Fields with a number hold that entry of the character's `ScoreBlock`.
    struct Row {
        std::uint8_t m_nPlayer = kNoPlayer;
        std::int16_t m_nHealth = 0;
        std::int16_t m_nKills = 0;  ///< -2 for somebody who doesn't take part, as his deaths and ping
        std::int16_t m_nDeaths = 0;
        std::int16_t m_nUnused = 0;
        std::int16_t m_nModeScore = 0;
        std::int16_t m_nDamage = 0;
        std::int16_t m_nPing = 0;
        std::int8_t m_nTeam = 0;
        std::int32_t m_nUserNumber = -1;
        std::int16_t m_nScore35 = 0;
        std::int32_t m_nAIScore = 0;
        std::int32_t m_nScore43 = 0;
        std::int16_t m_nRunKills = 0;
        std::int16_t m_nCaptainValue = 0;             ///< in the captain match
        std::array<std::int32_t, 3> m_nModeValues{};  ///< what a player gathers in some modes
        std::int16_t m_nAssists = 0;
        std::int16_t m_nScore117 = 0;
        std::int32_t m_nValue = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nPlayer, 8);
            ar.Bits(m_nHealth, 16);
            ar.Bits(m_nKills, 16);
            ar.Bits(m_nDeaths, 16);
            ar.Bits(m_nUnused, 16);
            ar.Bits(m_nModeScore, 16);
            ar.Bits(m_nDamage, 16);
            ar.Bits(m_nPing, 16);
            ar.Bits(m_nTeam, 8);
            ar.Bits(m_nUserNumber, 32);
            ar.Bits(m_nScore35, 16);
            ar.Bits(m_nAIScore, 32);
            ar.Bits(m_nScore43, 32);
            ar.Bits(m_nRunKills, 16);
            ar.Bits(m_nCaptainValue, 16);
            for (std::int32_t& value : m_nModeValues) ar.Bits(value, 32);
            ar.Bits(m_nAssists, 16);
            ar.Bits(m_nScore117, 16);
            ar.Bits(m_nValue, 32);
        }
        bool operator==(const Row&) const = default;
    };

    MessageList<std::uint16_t, 16> m_nTeamScores;
    MessageList<Row, 16> m_Rows;
    std::int32_t m_nAceUser = -1;  ///< user number
    std::int32_t m_nRoundValue = -1;
    std::uint32_t m_nTeam1Deaths = 0;  ///< in this round
    std::uint32_t m_nDeathsLeft = 0;   ///< until the room's goal
    std::uint32_t m_nModeValue = 0;    ///< of the room
    std::uint16_t m_nWaveValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.BoundedList(m_nTeamScores, 8, [&](std::uint16_t& score) { ar.Bits(score, 16); });
        ar.BoundedList(m_Rows, 8);
        ar.Bits(m_nAceUser, 32);
        ar.Bits(m_nRoundValue, 32);
        ar.Bits(m_nTeam1Deaths, 32);
        ar.Bits(m_nDeathsLeft, 32);
        ar.Bits(m_nModeValue, 32);
        ar.Bits(m_nWaveValue, 16);
    }
};
