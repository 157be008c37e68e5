// Messages of the big-head mode.
#pragma once

#include "protocol/message_class.h"

/// How near a team is to its show time, or how much of it is left.
struct GAMEPROTO_SC_BIGHEAD_TIME : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BIGHEAD_TIME, Check::Off> {
    std::uint8_t m_nTeam = 0;
    std::uint16_t m_nPoints = 0;
    float m_fTimeLeft = 0;  ///< 1 at its start, 0 at its end
    bool m_bRoundEnd = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTeam, 8);
        ar.Bits(m_nPoints, 16);
        ar.Float(m_fTimeLeft);
        ar.Flag(m_bRoundEnd);
    }
};

struct GAMEPROTO_SC_BIGHEAD_RESULT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BIGHEAD_RESULT, Check::Off> {
    struct Scorer {
        std::int8_t m_nPlayer = -1;
        std::uint16_t m_nPoints = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nPlayer, 8);
            ar.Bits(m_nPoints, 16);
        }
    };

    // Slots, -1 for nobody.
    std::int8_t m_nBestKiller = -1;  ///< as a big head
    std::int8_t m_nBestHunter = -1;  ///< of big heads
    std::int8_t m_nBestScorer = -1;
    std::int8_t m_nWinner = -1;                       ///< team
    std::array<MessageList<Scorer, 3>, 2> m_Scorers;  ///< the best of team 1, then those of team 0

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBestKiller, 8);
        ar.Bits(m_nBestHunter, 8);
        ar.Bits(m_nBestScorer, 8);
        ar.Bits(m_nWinner, 8);
        for (auto& scorers : m_Scorers) ar.List(scorers, 8);
    }
};

/// How large everybody's head is.
struct GAMEPROTO_SC_BIGHEAD_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BIGHEAD_INFO, Check::Off> {
    struct Head {
        std::int8_t m_nPlayer = -1;
        std::uint8_t m_nValue = 0;  ///< level

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nPlayer, 8);
            ar.Bits(m_nValue, 8);
        }
    };

    MessageList<Head, 16> m_Heads;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.List(m_Heads, 8);
    }
};

/// What a team's players have killed in its show time.
struct GAMEPROTO_SC_BIGHEAD_KILL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BIGHEAD_KILL, Check::Off> {
    std::uint8_t m_nTeam = 0;
    MessageList<GAMEPROTO_SC_BIGHEAD_INFO::Head, 16> m_Kills;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTeam, 8);
        ar.List(m_Kills, 8);
    }
};
