// Small notices about the match and how it goes.
#pragma once

#include "protocol/message_class.h"

struct GAMEPROTO_SC_MAPINFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MAPINFO, Check::Off> {
    std::uint16_t m_nMap = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nMap, 16);
    }
};

/// The secret byte in the check bytes of this match.
struct GAMEPROTO_SC_HOSTKEY_BROADCAST : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HOSTKEY_BROADCAST, Check::Off> {
    std::uint8_t m_nHostKey = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nHostKey, 8);
    }
};

/// Asks for a sign of life, see GAMEPROTO_CS_HEARTBEAT_ACK.
struct GAMEPROTO_SC_HEARTBEAT_CHECK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HEARTBEAT_CHECK, Check::Off> {
    std::uint8_t m_nKind = 0;    ///< 0 weapon, 1 character
    std::int32_t m_nValue = -1;  ///< the weapon or character whose record is checked; -1: no new check

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nValue, 32);
    }
};

/// Which players are alive.
struct GAMEPROTO_SC_PLAYERALIVESTATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAYERALIVESTATE, Check::Off> {
    std::array<bool, 16> m_bPlayers = {false, false, false, false, false, false, false, false,
                                       false, false, false, false, false, false, false, false};

    template <class Archive>
    void Fields(Archive& ar) {
        for (bool& player : m_bPlayers) ar.Flag(player);
    }
};

/// Which players have decided to go.
using GAMEPROTO_SC_GO_DECISION_STATE = GAMEPROTO_SC_PLAYERALIVESTATE;

/// How long the round has been going on.
struct RoundTimeNotice : GAMEPROTO_SC_COMMON<RoundTimeNotice, Check::Off> {
    std::uint16_t m_nSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSeconds, 16);
    }
};
using GAMEPROTO_SC_ROUNDPASSEDTIME = RoundTimeNotice;
using GAMEPROTO_SC_WAVEROUNDTIME = RoundTimeNotice;

/// -1 for nobody.
struct UserNotice : GAMEPROTO_SC_COMMON<UserNotice, Check::Off> {
    std::int32_t m_nUserNumber = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nUserNumber, 32);
    }
};
using GAMEPROTO_SC_PRESENT_ACEUSER = UserNotice;  ///< the best player
using GAMEPROTO_SC_TOP_ESCAPE_USER = UserNotice;  ///< who has escaped most often

/// The round that begins, from 1.
struct GAMEPROTO_SC_CURRENTROUND : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CURRENTROUND, Check::Off> {
    std::uint16_t m_nRound = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nRound, 16);
    }
};

/// Drawn rounds of the tagging mode.
struct GAMEPROTO_SC_CLAN_TM2_DRAWCOUNT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CLAN_TM2_DRAWCOUNT, Check::Off> {
    std::uint16_t m_nCount = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCount, 16);
    }
};

/// The time without death is near.
struct GAMEPROTO_SC_NODEATH_NOTIFY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NODEATH_NOTIFY, Check::Off> {
    bool m_bByClock = false;  ///< else by kills

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bByClock);
    }
};

struct GAMEPROTO_SC_NODEATH_SPECIALTIME_COUNTDOWN
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NODEATH_SPECIALTIME_COUNTDOWN, Check::Off> {
    bool m_bLate = false;  ///< for a player who comes while it runs
    float m_fSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bLate);
        ar.Float(m_fSeconds);
    }
};

/// Seconds for which the player keeps the weapon of the level.
struct GAMEPROTO_SC_FALCUSTOMTIMELEFT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FALCUSTOMTIMELEFT, Check::Off> {
    float m_fTime = 0;
    float m_fDuration = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fTime);
        ar.Float(m_fDuration);
    }
};

struct GAMEPROTO_SC_VVIP_SCAN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_VVIP_SCAN, Check::Off> {
    std::uint8_t m_nScans = 0;
    bool m_bSuccess = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nScans, 8);
        ar.Flag(m_bSuccess);
    }
};

// --- Matches against monsters

/// Somebody joins the running match.
struct GAMEPROTO_SC_INTRUSION_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INTRUSION_INFO, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nReserved = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nReserved, 32);
    }
};

/// Tells him the level.
struct GAMEPROTO_SC_INTRUSION_CURRENT_ROUND : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INTRUSION_CURRENT_ROUND, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nLevel = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nLevel, 32);
    }
};

struct GAMEPROTO_SC_AIMOD_HAVE_SCORE_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMOD_HAVE_SCORE_INFO, Check::Off> {
    std::int32_t m_nScore = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nScore, 32);
    }
};

struct GAMEPROTO_SC_AI_BONUSLEVELMISSION : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_BONUSLEVELMISSION, Check::Off> {
    std::int8_t m_nResult = 0;  ///< 1 started, 2 won, 3 lost
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nResult, 8);
        ar.Flag(m_bFlag);
    }
};

struct GAMEPROTO_SC_BONUSROUND_BOMBING_SCORE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BONUSROUND_BOMBING_SCORE, Check::Off> {
    std::int16_t m_nHits = 0;
    std::int32_t m_nScore = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nHits, 16);
        ar.Bits(m_nScore, 32);
    }
};

struct GAMEPROTO_SC_AI2_FUEL_NOTIFY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2_FUEL_NOTIFY, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nFuel = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nFuel, 32);
    }
};

struct GAMEPROTO_SC_FIGHTERBOMBER_TARGET_SELECT_ACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FIGHTERBOMBER_TARGET_SELECT_ACK, Check::Off> {
    std::int32_t m_nTime = 0;  ///< milliseconds to choose

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTime, 32);
    }
};

// --- Soccer

struct GAMEPROTO_SC_SOCCER_START_COUNT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SOCCER_START_COUNT, Check::Off> {
    std::uint8_t m_nCount = 0;  ///< seconds until the kick-off

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCount, 8);
    }
};

/// Random values for a new round.
struct GAMEPROTO_SC_OTP_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_OTP_INFO, Check::Off> {
    std::array<std::int32_t, 3> m_nValues{};

    template <class Archive>
    void Fields(Archive& ar) {
        for (std::int32_t& value : m_nValues) ar.Bits(value, 32);
    }
};
