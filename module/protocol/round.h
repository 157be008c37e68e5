// Messages about the course of a round: its time, start and end, scores, votes, notices of the game modes.
#pragma once

#include "protocol/message_class.h"

struct GAMEPROTO_SC_ROUNDTIMELEFT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ROUNDTIMELEFT, Check::Off> {
    float m_fTimeLeft = 0;
    // The place in the array is the player's slot, so no player numbers are sent along. The braces
    // set the whole array to 0, and a sender fills in just the slots in use.
    std::array<std::uint16_t, kMaxPlayers> m_nHealth{};  ///< 0 for an empty slot

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fTimeLeft);
        // The whole array travels without a count, so both ends have to be built with the same
        // kMaxPlayers. A health has to fit 16 bits, 65535 at most.
        for (std::uint16_t& value : m_nHealth) ar.Bits(value, 16);
    }
};

struct GAMEPROTO_SC_ROUNDSTART : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ROUNDSTART, Check::Off> {
    // When this is false, the other fields describe a round that is already under way for somebody
    // who joins it.
    bool m_bStarts = false;  ///< now, else the player has come later
    bool m_bResumed = false;
    bool m_bTeamChangeRoundStarted = false;
    bool m_bTeamChange = false;
    float m_fRoundTime = 0;
    bool m_bNanoExtraTime = false;
    std::array<std::int32_t, 2> m_nRoomValues{};
    float m_fTimeToRespawn = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bStarts);
        ar.Flag(m_bResumed);
        ar.Flag(m_bTeamChangeRoundStarted);
        ar.Flag(m_bTeamChange);
        ar.Float(m_fRoundTime);
        // Stands between the round time and the room values, apart from the other four flags.
        // Moving it up to them would shift the round time for the receiver.
        ar.Flag(m_bNanoExtraTime);
        for (std::int32_t& value : m_nRoomValues) ar.Bits(value, 32);
        ar.Float(m_fTimeToRespawn);
    }
};

struct GAMEPROTO_SC_ROUNDEND : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ROUNDEND, Check::Off> {
    // One byte serves both meanings, so the receiver has to know the game mode to read it: a 1 is
    // a team in one mode and a player in another. It starts as kNoTeam, which leaves the round
    // without a winner.
    std::uint8_t m_nWinner = kNoTeam;  ///< a team, or a player where everybody plays for himself
    std::uint8_t m_nSecond = kNoTeam;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWinner, 8);
        ar.Bits(m_nSecond, 8);
    }
};

struct GAMEPROTO_SC_SHOW_ALLPLAYER_RADAR : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SHOW_ALLPLAYER_RADAR, Check::Off> {
    bool m_bShowAll = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bShowAll);
    }
};

struct GAMEPROTO_SC_CAPTAIN_MATCH_ROUND_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CAPTAIN_MATCH_ROUND_INFO, Check::Off> {
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bFlag);
    }
};

struct GAMEPROTO_SC_KINGS_DEATH_MATCH_END : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_DEATH_MATCH_END, Check::Off> {
    bool m_bCommander = false;  ///< the receiver is one

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bCommander);
    }
};

struct GAMEPROTO_SC_AI_BONUS_LEVEL_START : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_BONUS_LEVEL_START, Check::Off> {
    // An integer, unlike the round times, which travel as float: a fraction has to be dropped or
    // rounded before it is stored, so 90.5 becomes 90 or 91.
    std::int32_t m_nTime = 0;  ///< whole seconds
    std::int32_t m_nValue = 0;
    std::uint8_t m_nNumber = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTime, 32);
        ar.Bits(m_nValue, 32);
        ar.Bits(m_nNumber, 8);
    }
};

/// The clients play a scene, 1 to 5, while the match waits.
struct GAMEPROTO_SC_AI_CUT_SCENE : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_AI_CUT_SCENE, Check::On> {
    // The default 0 lies outside 1 to 5 and so names no scene. Fields moves the number without
    // looking at its range.
    std::int32_t m_nScene = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nScene, 32);
    }
};

/// A client has seen the scene to its end.
struct GAMEPROTO_SC_AI_CUT_SCENE_ALLSTOP_FLAG : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_AI_CUT_SCENE_ALLSTOP_FLAG, Check::On> {
    // Like the scene message, this one is built on GAMEPROTO_CS_COMMON with Check::On in spite of
    // the SC in its name. Go by the base, not by the prefix.
    bool m_bAllStop = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bAllStop);
    }
};

struct GAMEPROTO_CS_TUTORIAL_END : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_TUTORIAL_END, Check::On> {
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
    }
};

// --- Scores

/// The player's own numbers.
struct GAMEPROTO_SC_SCORE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SCORE, Check::Off> {
    std::uint16_t m_nHealth = 0;
    std::uint16_t m_nArmor = 0;
    // Signed, as the deaths are, so both can fall below zero, down to -32768. Health, armor and
    // money are unsigned and can't.
    std::int16_t m_nPoints = 0;
    std::int16_t m_nDeaths = 0;
    std::uint16_t m_nMoney = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nHealth, 16);
        ar.Bits(m_nArmor, 16);
        ar.Bits(m_nPoints, 16);
        ar.Bits(m_nDeaths, 16);
        // Money above 65535 doesn't fit the field, so a sender has to keep it within that.
        ar.Bits(m_nMoney, 16);
    }
};

/// Opens and closes the score board.
struct GAMEPROTO_CS_SCOREINFO_ONOFF : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SCOREINFO_ONOFF, Check::On> {
    bool m_bOn = false;
    bool m_bOnce = false;  ///< sends it one time, whatever the other says

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
        ar.Flag(m_bOnce);
    }
    // Counts the flags that are set: 0 for none, 1 for either, 2 for both. On alone and once alone
    // give the same sum. The bools are added as int, and the cast brings the result back to 8
    // bits. A new flag in Fields would have to be added here too if it is to count.
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_bOn + m_bOnce); }
};

struct GAMEPROTO_CS_COM_SPEC_SCORE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_COM_SPEC_SCORE, Check::On> {
    std::uint8_t m_nScore = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nScore, 8);
    }
};

struct GAMEPROTO_SC_MISSIONSTATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MISSIONSTATE, Check::Off> {
    // Signed bytes, so each entry ranges from -128 to 127. Both start at 0.
    std::array<std::int8_t, 2> m_nProgress{};
    std::uint8_t m_nLevel = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        for (std::int8_t& value : m_nProgress) ar.Bits(value, 8);
        ar.Bits(m_nLevel, 8);
    }
};

struct GAMEPROTO_SC_PLAYER_LEVELUP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAYER_LEVELUP, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nLevel = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nLevel, 8);
    }
};

/// Whom the dead player watches.
struct GAMEPROTO_CS_3RDPLAYER_INDEX : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_3RDPLAYER_INDEX, Check::On> {
    // 16 bits wide and starting at 0, where other messages use 8 bits and kNoPlayer. Left unset,
    // it therefore points at index 0 and not at nobody.
    std::uint16_t m_nPlayer = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 16);
    }
};

// --- Votes

/// Asks the others to vote a player out.
struct GAMEPROTO_CS_FORCELEAVE_REQUEST : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_FORCELEAVE_REQUEST, Check::On> {
    MessageText<13> m_Target;
    std::uint8_t m_nReason = 0;
    // The target is given twice, by text and by user number. -1 means that no number has been
    // filled in.
    std::int32_t m_nTargetUserNumber = -1;
    std::int32_t m_nValueA = -1;
    std::int32_t m_nValueB = 0;
    // The largest value of 16 bits, with all bits set, so it stands apart from a 0 that was put in
    // on purpose.
    std::uint16_t m_nValueC = 65535;
    std::uint8_t m_nValueD = 0;
    std::uint8_t m_nValueE = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        // The text goes first and the numbers follow it, so a reader has to take the text with the
        // same limit of 13 before it can find the reason and the rest.
        ar.Text(m_Target);
        ar.Bits(m_nReason, 8);
        ar.Bits(m_nTargetUserNumber, 32);
        ar.Bits(m_nValueA, 32);
        ar.Bits(m_nValueB, 32);
        ar.Bits(m_nValueC, 16);
        ar.Bits(m_nValueD, 8);
        ar.Bits(m_nValueE, 8);
    }
};

struct GAMEPROTO_SC_FORCELEAVE_REQUEST_RESULT
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FORCELEAVE_REQUEST_RESULT, Check::Off> {
    std::uint8_t m_nResult = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nResult, 8);
    }
};

struct GAMEPROTO_CS_FORCELEAVE_POLLSELECT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_FORCELEAVE_POLLSELECT, Check::On> {
    // A message nobody has filled in says no.
    bool m_bAgrees = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bAgrees);
    }
};

struct GAMEPROTO_CS_SURRENDER_POLL_REQUEST : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SURRENDER_POLL_REQUEST, Check::On> {
    MessageText<13> m_Text;
    // Starts as kNoTeam, so a request names no team until the sender sets one.
    std::uint8_t m_nTeam = kNoTeam;
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Text);
        ar.Bits(m_nTeam, 8);
        ar.Bits(m_nValue, 8);
    }
};

// --- Cheats

/// Tells a player that a check has caught him.
struct GAMEPROTO_SC_NOTIFY_HACKING : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NOTIFY_HACKING, Check::Off> {
    std::int32_t m_nCode = 0;
    // Goes with the code in full 32 bits, so negative values can be sent in either.
    std::int32_t m_nSubCode = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCode, 32);
        ar.Bits(m_nSubCode, 32);
    }
};

/// The player will be removed for cheating.
struct GAMEPROTO_SC_SERVER_KICKED : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SERVER_KICKED, Check::Off> {
    std::uint8_t m_nMajorCode = 0;
    // -1 tells a minor code that was not set from a minor code of 0. The major code has no such
    // mark: its default 0 looks like any other value.
    std::int32_t m_nMinorCode = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nMajorCode, 8);
        ar.Bits(m_nMinorCode, 32);
    }
};

/// What the client takes the match and himself for.
struct GAMEPROTO_CS_GAMERULE_CHECK : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_GAMERULE_CHECK, Check::On> {
    // The client's own view in 32 bits. The message just carries it, and comparing it with the
    // real state is up to the receiver.
    std::int32_t m_nGameType = 0;
    bool m_bMutant = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nGameType, 32);
        ar.Flag(m_bMutant);
    }
};

struct GAMEPROTO_CS_CHEAT_CODE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_CHEAT_CODE, Check::On> {
    MessageText<63> m_Command;

    template <class Archive>
    void Fields(Archive& ar) {
        // The text is moved as it stands. Finding out which command it holds is the receiver's
        // work.
        ar.Text(m_Command);
    }
};
