// What the hosting server application orders, and what it is told. These messages begin with a number of 8 bits.
#pragma once

#include "protocol/message_class.h"

enum class AppOrder : std::uint8_t {
    LoadMap = 0,
    SetRoom = 7,
    KickAll = 8,
    InsertCharacter = 14,
    KickUser = 16,
    HostExit = 18,  ///< another server goes on with the match
    ResumeMatch = 19,
    AbnormalState = 20,
    ProbabilityTables = 26,
    DropResult = 27,
    Nothing = 29,
    StartWithMinimum = 37,
};

enum class AppNotice : std::uint8_t {
    MapLoaded = 0,
    ClientEntered = 1,
    ClientLeft = 2,
    MatchReport = 9,
    UserReport = 11,  ///< of who has left
    MapLoadFailed = 13,
    AllKicked = 15,
    VoteKick = 21,
    RoundReached = 22,  ///< or the level of a match against monsters
    HumanCount = 24,
    Drops = 25,  ///< of a killed monster; AppOrder::DropResult answers
    LateJoin = 28,
    FirstRound = 30,
    DeathMilestone = 31,
    Spies = 32,
    Coins = 35,
    RandomBoxes = 36,
    MatchMayStart = 38,
};

/// A notice ready to be sent. Its fields are written behind it.
inline MessageWriter Pack(AppNotice notice) {
    MessageWriter packed;
    packed.WriteBits(static_cast<std::uint32_t>(notice), 8);
    return packed;
}

/// The map of the next match.
struct PROTO_SERVERAPPMSG_INIT : GAMEPROTO_SC_COMMON<PROTO_SERVERAPPMSG_INIT> {
    std::int16_t m_nMapIndex = -1;
    std::uint8_t m_nGameType = 0;  ///< 0: whatever the map is made for
    bool m_bLoadWorld = false;     ///< without it only the values are kept
    std::uint8_t m_nHostSlot = kNoPlayer;
    std::uint8_t m_nRuleSubType = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nMapIndex, 16);
        ar.Bits(m_nGameType, 8);
        ar.Flag(m_bLoadWorld);
        ar.Bits(m_nHostSlot, 8);
        ar.Bits(m_nRuleSubType, 8);
    }
};
