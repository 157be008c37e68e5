// What clients are told about the course of the match: awards, votes, lives, bonus stages, the soccer ball.
#pragma once

#include "character/score.h"
#include "protocol/message_class.h"
#include "rules/round_result.h"

/// What the best player of a round has done most of.
enum RoundMvpKind : std::uint8_t {
    kMvpBomb = 0,
    kMvpKills = 1,  ///< also with the awards of a round
    kMvpDamage = 2,
    kMvpInfections = 3,
    kMvpLastOneStanding = 4,
    kMvpBattlePoints = 5,  ///< captain match
    // The start value of m_nKind, so a notice whose kind is never set names nobody as the best
    // player.
    kMvpNobody = 6,
};

// Everything here has a fixed size: no count travels, and all awards and player records go out,
// filled in or not. Reading, writing and printing share the order in Fields, so moving a line
// there changes the wire format for both ends.
struct GAMEPROTO_SC_ROUNDMVP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ROUNDMVP, Check::Off> {
    std::uint8_t m_nKind = kMvpNobody;  ///< a RoundMvpKind
    std::array<std::uint8_t, 3> m_nValues{};  ///< what the player has done for it
    std::int32_t m_nUserNumber = -1;
    std::uint8_t m_nTeam = kNoTeam;
    // All three places travel. m_bAwarded tells whether a place counts.
    std::array<RoundAward, 3> m_Awards;
    std::array<MatchRecord, kMaxPlayers> m_Players;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        for (std::uint8_t& value : m_nValues) ar.Bits(value, 8);
        ar.Bits(m_nUserNumber, 32);
        ar.Bits(m_nTeam, 8);
        // The kind and the user number follow the flag even when it is false. An award therefore
        // takes 1 + 32 + 32 = 65 bits, and the three together 195. Skipping the fields of an
        // unawarded place on one side only would shift all that follows.
        for (RoundAward& award : m_Awards) {
            ar.Flag(award.m_bAwarded);
            ar.Bits(award.m_nKind, 32);
            ar.Bits(award.m_nUserNumber, 32);
        }
        for (MatchRecord& player : m_Players) RecordFields(ar, player);
    }

private:
    // Lays out one MatchRecord. The order of the lists below is the wire order, whatever order the
    // record declares its members in. A record takes 20 * 32 bits of counters, 2 * 32 of floats
    // and 7 flags, which makes 711 bits, so the next one seldom starts on a whole byte.
    template <class Archive>
    static void RecordFields(Archive& ar, MatchRecord& r) {
        // The loop goes over pointers so that the reader can store into the record through the
        // same list the writer takes its values from. A counter of another type than std::int32_t
        // won't compile here and needs a line of its own. m_nUnused keeps its 32 bits, as leaving
        // it out would move every later field.
        for (std::int32_t* counter :
             {&r.m_nUserNumber,  &r.m_nPoints,    &r.m_nObjectives,   &r.m_nAssists,    &r.m_nDamageDealt,
              &r.m_nHeadshots,   &r.m_nHealth,    &r.m_nRevengeKills, &r.m_nMultiKills, &r.m_nAceKills,
              &r.m_nTripleKills, &r.m_nQuadKills, &r.m_nFiveKills,    &r.m_nSixKills,   &r.m_nUnused,
              &r.m_nShotsFired,  &r.m_nFireCount, &r.m_nShotsHit,     &r.m_nRadioUses,  &r.m_nMovedDistance}) {
            ar.Bits(*counter, 32);
        }
        ar.Float(r.m_fAccuracy);
        ar.Float(r.m_fLongestLife);
        for (bool* flag : {&r.m_bTookPart, &r.m_bTopScore, &r.m_bKilledAce, &r.m_bSurvived, &r.m_bKilledLast,
                           &r.m_bPlantedBomb, &r.m_bDefusedBomb}) {
            ar.Flag(*flag);
        }
    }
};

/// Whom the draw at the match's end has chosen. With 16 of them only their number travels.
struct GAMEPROTO_SC_VVIPTEAM_GAMEEND_MSG : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_VVIPTEAM_GAMEEND_MSG, Check::Off> {
    std::int16_t m_nRound = 0;
    // Left empty on the reading side when kMaxPlayers or more are announced, since no elements
    // follow then.
    MessageList<std::uint8_t, kMaxPlayers> m_Players;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nRound, 16);
        const std::uint32_t count = ar.Count(m_Players, 8);
        // Writer and reader work out the same number of elements from the count, so both agree on
        // where the message ends. Three players take 8 bits for the count and 3 * 8 for the
        // elements; a full list takes just the 8 bits of its count. A log line still shows the
        // whole list, because FieldPrinter pays no heed to the number passed here.
        ar.Elements(m_Players, count < kMaxPlayers ? count : 0, [&](auto& player) { ar.Bits(player, 8); });
    }
};

// Its check byte covers the match's host key, so Read gives true only if the reader holds the same
// key as the writer. There is no header, and the sequence counts as 0. With host key 0 and 16 + 8
// = 24 bits so far, the check byte is 0x5B ^ (24 * 7) = 0xF3.
struct GAMEPROTO_SC_HIDDENTEAMINDEX : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HIDDENTEAMINDEX, Check::HostKey> {
    std::uint8_t m_nTeam = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTeam, 8);
    }
};

// --- Votes against a player

struct GAMEPROTO_SC_FORCELEAVE_POLLSTART : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FORCELEAVE_POLLSTART, Check::Off> {
    // Both names are cut after 13 letters, so they are for showing and can't tell two long names
    // with the same beginning apart.
    MessageText<13> m_Requester;
    MessageText<13> m_Target;
    std::uint8_t m_nReason = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Requester);
        ar.Text(m_Target);
        ar.Bits(m_nReason, 8);
    }
};

struct GAMEPROTO_SC_FORCELEAVE_POLLRESULT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FORCELEAVE_POLLRESULT, Check::Off> {
    MessageText<13> m_Target;
    // Both user numbers start at 0 here, not at -1 as in GAMEPROTO_SC_ROUNDMVP, so a sender that
    // leaves one out announces user 0.
    std::int32_t m_nTargetUserNumber = 0;
    std::uint8_t m_nResult = 0;  ///< 0 rejected, 1 passed, 2 and 3 the target can't be voted out
    std::int32_t m_nRequesterUserNumber = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Target);
        ar.Bits(m_nTargetUserNumber, 32);
        ar.Bits(m_nResult, 8);
        ar.Bits(m_nRequesterUserNumber, 32);
    }
};

// --- Lives and respawns

struct GAMEPROTO_SC_SET_BASE_LIFFE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SET_BASE_LIFFE, Check::Off> {
    // One byte for each place, without a count. The index alone tells whose lives they are.
    std::array<std::uint8_t, kMaxPlayers> m_nLives{};

    template <class Archive>
    void Fields(Archive& ar) {
        for (std::uint8_t& lives : m_nLives) ar.Bits(lives, 8);
    }
};

struct GAMEPROTO_SC_NANO3_RESPAWN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NANO3_RESPAWN, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    float m_fSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Float(m_fSeconds);
    }
};

/// The player can't be hurt for the first seconds.
struct GAMEPROTO_SC_NORESPAWN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NORESPAWN, Check::Off> {
    HOBJECT m_hPlayer;
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hPlayer);
        ar.Bits(m_nValue, 8);
    }
};

/// A blade has turned an attack away.
struct GAMEPROTO_SC_DEFENSE_SUCCESS : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DEFENSE_SUCCESS, Check::Off> {
    HOBJECT m_hPlayer;
    LTVector m_vPushBack;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hPlayer);
        // Raw sends the three floats bit for bit, 96 bits in all, where Direction would go through
        // the engine's own encoding.
        ar.Raw(m_vPushBack);
    }
};

// --- Bonus stages

struct GAMEPROTO_SC_BONUSTIMELEFT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BONUSTIMELEFT, Check::Off> {
    float m_fSeconds = 0;
    std::array<bool, 3> m_bFlags{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fSeconds);
        // One bit each, right behind the 32 bits of the time, which makes 35 bits for the fields.
        for (bool& value : m_bFlags) ar.Flag(value);
    }
};

struct GAMEPROTO_SC_AI_BONUSLEVEL_STOPPOINT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_BONUSLEVEL_STOPPOINT, Check::Off> {
    std::int32_t m_nPoints = 0;
    bool m_bReset = false;
    bool m_bEnd = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPoints, 32);
        ar.Flag(m_bReset);
        ar.Flag(m_bEnd);
    }
};

struct GAMEPROTO_SC_BONUSROUND_BOMBING : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BONUSROUND_BOMBING, Check::Off> {
    std::uint16_t m_nBombId = 0;
    float m_fValue = 0;
    // All four points travel, as there is no count to say that fewer are meant.
    std::array<LTVector, 4> m_vPoints;
    std::uint16_t m_nBombCount = 0;
    std::uint16_t m_nBombsPerMinute = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBombId, 16);
        ar.Float(m_fValue);
        // The points take 4 * 96 = 384 bits of the 464 that the fields have together.
        for (LTVector& point : m_vPoints) ar.Raw(point);
        ar.Bits(m_nBombCount, 16);
        ar.Bits(m_nBombsPerMinute, 16);
    }
};

// --- Soccer

struct GAMEPROTO_SC_CREATE_SOCCERBALL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CREATE_SOCCERBALL, Check::Off> {
    HOBJECT m_hBall;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hBall);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Bits(m_nValue, 8);
    }
};

struct GAMEPROTO_SC_SOCCER_RESET_BALL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SOCCER_RESET_BALL, Check::Off> {
    HOBJECT m_hBall;
    LTVector m_vPosition;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hBall);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
    }
};

struct GAMEPROTO_SC_SOCCER_GOAL_IN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SOCCER_GOAL_IN, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nTeam = kNoTeam;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nTeam, 8);
    }
};
