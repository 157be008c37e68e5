// Messages of the weapon master.
#pragma once

#include "protocol/message_class.h"

// Carries the state of one game mode to the clients: an opening count, a ranked score table,
// progress within a level, the next weapon and the winner. Each message names its members once in
// a Fields template, and the archive passed in decides whether they are written or read, so the
// order and width of the calls are the wire format. Apart from the score table, which sends a
// count and then that many rows, the messages are flat runs of fields.
struct GAMEPROTO_SC_COMMON_UI_MODE_COUNT_INFO
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_COMMON_UI_MODE_COUNT_INFO, Check::Off> {
    std::int32_t m_nSteps = 0;
    std::int32_t m_nStepsLeft = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSteps, 32);
        ar.Bits(m_nStepsLeft, 32);
    }
};

struct GAMEPROTO_SC_WEAPONMASTER_LOGIN_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WEAPONMASTER_LOGIN_INFO, Check::Off> {
    bool m_bToOne = false;     ///< not to all
    std::int32_t m_nStep = 0;  ///< of the opening count, -1 when it is over
    std::int8_t m_nLeader = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bToOne);
        ar.Bits(m_nStep, 32);
        ar.Bits(m_nLeader, 8);
    }
};

struct GAMEPROTO_SC_WEAPONMASTER_PLAYER_SCOREDATA
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WEAPONMASTER_PLAYER_SCOREDATA, Check::Off> {
    // Not a message of its own: the table calls Fields once for each row. Kills, deaths and level
    // are signed bytes and hold at most 127, while the points have 16 bits.
    struct Row {
        std::int8_t m_nTeam = -1;
        std::int8_t m_nPlayer = -1;
        std::int8_t m_nKills = 0;
        std::int8_t m_nDeaths = 0;
        std::int8_t m_nLevel = 1;
        std::int16_t m_nPoints = 0;
        bool m_bNewcomer = false;
        std::int8_t m_nPlace = 0;  ///< from 0
        std::uint16_t m_nPing = 0;
        bool m_bObserver = false;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nTeam, 8);
            ar.Bits(m_nPlayer, 8);
            ar.Bits(m_nKills, 8);
            ar.Bits(m_nDeaths, 8);
            ar.Bits(m_nLevel, 8);
            ar.Bits(m_nPoints, 16);
            ar.Flag(m_bNewcomer);
            ar.Bits(m_nPlace, 8);
            ar.Bits(m_nPing, 16);
            ar.Flag(m_bObserver);
        }
    };

    std::int8_t m_nLastLevel = 0;  ///< with weapons of its own
    std::int8_t m_nLeader = -1;
    MessageList<Row, 16> m_Rows;  ///< the best first

    template <class Archive>
    void Fields(Archive& ar) {
        // The count travels ahead of two single fields and the rows follow them, so it is kept
        // until Elements needs it. Three players give: 3, last level, leader, row, row, row.
        const std::uint32_t count = ar.Count(m_Rows, 8);
        ar.Bits(m_nLastLevel, 8);
        ar.Bits(m_nLeader, 8);
        ar.Elements(m_Rows, count, [&](Row& row) { row.Fields(ar); });
    }
};

struct GAMEPROTO_SC_WEAPONMASTER_WINTEAM_INFO
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WEAPONMASTER_WINTEAM_INFO, Check::Off> {
    std::int8_t m_nWinner = -1;  ///< slot, -1 for nobody
    std::int16_t m_nWeaponId = -1;
    bool m_bByKill = false;
    bool m_bLastOne = false;  ///< everybody else has left

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWinner, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Flag(m_bByKill);
        ar.Flag(m_bLastOne);
    }
};

/// How far a player has got within his level.
struct GAMEPROTO_SC_WEAPONMASTER_PLAYERPOINTDATA
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WEAPONMASTER_PLAYERPOINTDATA, Check::Off> {
    std::int8_t m_nPlayer = -1;
    // One byte here but two in the score table, so a value above 127 fits only there.
    std::int8_t m_nPoints = 0;
    std::int8_t m_nNeeded = 0;
    bool m_bByKill = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nPoints, 8);
        ar.Bits(m_nNeeded, 8);
        ar.Flag(m_bByKill);
    }
};

struct GAMEPROTO_SC_WEAPONMASTER_NEXTWEAPONDATA
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WEAPONMASTER_NEXTWEAPONDATA, Check::Off> {
    // Kept apart from -1 so that "not known yet" differs from "no weapon". Test for both before
    // using the value as an id.
    static constexpr std::int16_t kDrawn = -1000;  ///< nobody knows yet

    std::int16_t m_nWeaponId = -1;  ///< -1: there is none

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponId, 16);
    }
};

struct GAMEPROTO_SC_WEAPONMASTER_MAXLEVEL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WEAPONMASTER_MAXLEVEL, Check::Off> {
    // Travels in 16 bits, while the other messages here send a player in 8.
    std::int16_t m_nPlayer = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 16);
    }
};
