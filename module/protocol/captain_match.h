// Messages of the captain match, in which the teams send one fighter after the other.
#pragma once

#include "protocol/message_class.h"

/// Of a player.
enum CaptainState : int {
    kCaptainNone = 0,
    kCaptainFights = 1,
    kCaptainWaits = 2,
    kCaptainReserve = 3,  ///< takes part only when a fighter hands him his place
    kCaptainHasFought = 4,
};

enum CaptainResult : std::uint8_t {
    kFightDecided = 1,
    kRoundDecided = 2,  ///< with the fight
    kTagAccepted = 3,   ///< a reserve has taken a fighter's place
};

struct GAMEPROTO_SC_CAPTAIN_MATCH_START_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CAPTAIN_MATCH_START_INFO, Check::Off> {
    float m_fFightTime = 0;                          ///< seconds
    std::array<bool, 2> m_bMayTag = {false, false};  ///< by team

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fFightTime);
        for (bool& mayTag : m_bMayTag) ar.Flag(mayTag);
    }
};

struct GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO, Check::Off> {
    float m_fDisplayTime = 0;                   ///< seconds
    std::array<std::int32_t, 2> m_nFighters{};  ///< by team: places in the battle list
    std::uint8_t m_nKind = 0;                   ///< a CaptainResult
    std::int8_t m_nWinner = -1;                 ///< team
    std::array<std::uint8_t, 2> m_nPlayers = {kNoPlayer, kNoPlayer};
    std::array<std::array<std::uint8_t, 10>, 2> m_nEvents{};  ///< by team: for what the fighters got points
    std::int8_t m_nTaggingTeam = -1;
    std::uint8_t m_nResult = 0;  ///< 2 to 5: the winner's fights won, 1: the losing team is used up
    bool m_bMatchDecided = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fDisplayTime);
        for (std::int32_t& fighter : m_nFighters) ar.Bits(fighter, 32);
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nWinner, 8);
        for (std::uint8_t& player : m_nPlayers) ar.Bits(player, 8);
        for (std::size_t i = 0; i < 10; ++i) {
            for (auto& events : m_nEvents) ar.Bits(events[i], 8);
        }
        ar.Bits(m_nTaggingTeam, 8);
        ar.Bits(m_nResult, 8);
        ar.Flag(m_bMatchDecided);
    }
};

/// Who fights next (MSG_SC_CAPTAIN_MATCH_NEXT_INFO), and the list after somebody has left or joined
/// (MSG_SC_CAPTAIN_MATCH_BATTLE_INFO).
struct GAMEPROTO_SC_CAPTAIN_MATCH_BATTLE_SLOT
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CAPTAIN_MATCH_BATTLE_SLOT, Check::Off> {
    struct Entry {
        bool m_bFought = false;
        bool m_bFlag = false;
        std::uint8_t m_nPlayer = kNoPlayer;  ///< 157: has left after his fight
    };

    bool m_bLaterRound = false;                     ///< not the first one
    float m_fDisplayTime = 0;                       ///< seconds
    std::array<std::int32_t, 2> m_nNext{};          ///< by team: places in the battle list
    std::array<std::array<Entry, 5>, 2> m_Entries;  ///< by team

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bLaterRound);
        ar.Float(m_fDisplayTime);
        for (std::int32_t& next : m_nNext) ar.Bits(next, 32);
        for (std::size_t i = 0; i < 5; ++i) {
            for (auto& entries : m_Entries) {
                ar.Flag(entries[i].m_bFought);
                ar.Flag(entries[i].m_bFlag);
                ar.Bits(entries[i].m_nPlayer, 8);
            }
        }
    }
};

struct GAMEPROTO_SC_CAPTAIN_MATCH_SYNC_DATA : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CAPTAIN_MATCH_SYNC_DATA, Check::Off> {
    struct Entry {
        std::uint8_t m_nState = 0;
        std::int8_t m_nBattleIndex = -1;
        std::array<std::int16_t, 4> m_nValues{};
    };

    std::array<Entry, 16> m_Players;
    std::array<std::uint8_t, 2> m_nTagsLeft{};  ///< by team

    template <class Archive>
    void Fields(Archive& ar) {
        for (Entry& player : m_Players) {
            ar.Bits(player.m_nState, 8);
            ar.Bits(player.m_nBattleIndex, 8);
            for (std::int16_t& value : player.m_nValues) ar.Bits(value, 16);
        }
        for (std::uint8_t& tags : m_nTagsLeft) ar.Bits(tags, 8);
    }
};

/// A fighter wants to hand his place to a reserve, or nobody has taken it in time.
struct TagRequestNotice : GAMEPROTO_SC_COMMON<TagRequestNotice> {
    bool m_bOpen = false;
    std::uint8_t m_nTeam = 0;
    std::uint16_t m_nAcceptTime = 0;  ///< milliseconds; only of an open one

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOpen);
        ar.Bits(m_nTeam, 8);
        if (m_bOpen) ar.Bits(m_nAcceptTime, 16);
    }
};

struct TagAcceptNotice : GAMEPROTO_SC_COMMON<TagAcceptNotice> {
    bool m_bAccepted = true;
    std::uint8_t m_nTeam = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bAccepted);
        ar.Bits(m_nTeam, 8);
    }
};
