// Messages of the spy mode.
#pragma once

#include "protocol/message_class.h"

enum class SpyState : std::int32_t {
    Regular,
    Hidden,  ///< his activity hasn't begun
    Active,  ///< still hidden
    Exposed,
};

/// Why a spy's state has changed.
enum class SpyReason : std::int32_t {
    None,
    NoTeamMates,  ///< no regular player of his team is alive
    Doubt,        ///< his doubt gauge was full
    HasHurt,
    Plants,
    Defuses,
    RoundEnd,
    Died,
    OneEnemyLeft,
};

struct GAMEPROTO_SC_SET_SPYSTATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SET_SPYSTATE, Check::Off> {
    std::int32_t m_nPlayer = -1;
    std::int32_t m_nState = 0;    ///< a SpyState, as the receiver may see it
    std::int32_t m_nReason = -1;  ///< a SpyReason

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 32);
        ar.Bits(m_nState, 32);
        ar.Bits(m_nReason, 32);
    }
};

/// Tells a spy how much the others suspect him.
struct GAMEPROTO_SC_SPYGAUGEINFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SPYGAUGEINFO, Check::Off> {
    float m_fGauge = 0;
    std::uint64_t m_nReasons = 0;  ///< flags

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fGauge);
        ar.Bits64(m_nReasons);
    }
};

struct GAMEPROTO_SC_SPY_ACTIVITY_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SPY_ACTIVITY_INFO, Check::Off> {
    bool m_bBegun = false;
    float m_fTimeLeft = 0;  ///< seconds until the spies act

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bBegun);
        ar.Float(m_fTimeLeft);
    }
};

/// A player's made-up name (MSG_SC_SPY_SUBCALLNAME), or the one that a spy carries besides (MSG_SC_THIRD_CALLNAME).
struct GAMEPROTO_SC_SPY_SUBCALLNAME_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SPY_SUBCALLNAME_INFO, Check::Off> {
    std::int32_t m_nPlayer = -1;
    bool m_bShown = false;
    MessageText<13> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 32);
        ar.Flag(m_bShown);
        ar.Text(m_Name);
    }
};

/// A player looks like somebody else.
struct GAMEPROTO_SC_CHARACTER_CHANGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CHARACTER_CHANGE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nCharacterKind = 0;
    std::array<std::int32_t, 7> m_nDressItems{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nCharacterKind, 32);
        for (std::int32_t& item : m_nDressItems) ar.Bits(item, 32);
    }
};

struct GAMEPROTO_SC_INGAME_QUEST : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INGAME_QUEST, Check::Off> {
    bool m_bShown = false;
    std::int32_t m_nResult = 0;  ///< 0 running, 1 completed, 2 failed
    std::int32_t m_nKind = 0;
    std::int32_t m_nParameter = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bShown);
        ar.Bits(m_nResult, 32);
        ar.Bits(m_nKind, 32);
        ar.Bits(m_nParameter, 32);
    }
};

/// Tells the server application who the spies are. It travels as it lies in memory, behind a number of 8 bits.
struct GAMEPROTO_SC_SPY_CHANGE {
    std::uint32_t m_nReserved = 0;
    std::int32_t m_bValid = 1;
    std::uint8_t m_nSequence = 0;
    std::uint8_t m_nBodySum = 0;
    std::uint16_t m_nPadding = 0;
    std::int32_t m_bCheck = 0;
    std::int32_t m_bCheckPassed = 1;
    std::array<std::int32_t, 2> m_nSpies = {-1, -1};  ///< user numbers, by team
    std::array<std::int32_t, 2> m_nExposedSpies = {-1, -1};
};
static_assert(sizeof(GAMEPROTO_SC_SPY_CHANGE) == 36);
