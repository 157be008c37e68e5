// Messages of the kings mode. None of these has a header or a check byte.
#pragma once

#include "protocol/message_class.h"

// --- Stages and points

struct GAMEPROTO_SC_KINGS_STAGE_CHANGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_STAGE_CHANGE, Check::Off> {
    std::uint16_t m_nStage = 0;
    std::uint8_t m_nMissionsDone = 0;
    std::uint8_t m_nMissionCount = 0;
    std::int32_t m_nCard = -1;  ///< id of the mission on offer

    template <class Archive>
    void Fields(Archive& ar) {
        // The order and widths of these calls are the layout of the message, and one template
        // serves whatever archive it is given. Moving or resizing a call changes what the other
        // side must expect; the order of the members above has no effect on it.
        ar.Bits(m_nStage, 16);
        ar.Bits(m_nMissionsDone, 8);
        ar.Bits(m_nMissionCount, 8);
        ar.Bits(m_nCard, 32);
    }
};

struct GAMEPROTO_SC_KINGS_POINT_CHANGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_POINT_CHANGE, Check::Off> {
    std::array<std::int32_t, 16> m_nPoints{};
    std::array<std::int32_t, 16> m_nPendingPoints{};

    template <class Archive>
    void Fields(Archive& ar) {
        // Points and pending points alternate: the pair of entry 0, then the pair of entry 1, up
        // to 15. Two whole arrays in a row would have the same size, 16 * 64 = 1024 bits, but most
        // values would land in the wrong place.
        for (std::size_t i = 0; i < 16; ++i) {
            ar.Bits(m_nPoints[i], 32);
            ar.Bits(m_nPendingPoints[i], 32);
        }
    }
};

struct GAMEPROTO_SC_KINGS_SYNC_DATA : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_SYNC_DATA, Check::Off> {
    struct Player {
        // A value of KingsRole. The default 0 is kKingsNoRole, so an entry that nobody fills in
        // names no part in the match.
        std::uint8_t m_nRole = 0;
        std::int32_t m_nPoints = 0;
    };

    std::int32_t m_nGoalPoints = 0;
    std::uint8_t m_nMissionCount = 0;
    std::uint8_t m_nMissionsDone = 0;
    std::uint16_t m_nStage = 0;
    std::array<Player, 16> m_Players;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nGoalPoints, 32);
        // The mission count goes before the missions done, and the stage comes last, the reverse
        // of GAMEPROTO_SC_KINGS_STAGE_CHANGE. With 2 of 5 missions done this message carries 5,
        // then 2, and the other one 2, then 5. Both have 8 bits, so a swap would not show in the
        // size.
        ar.Bits(m_nMissionCount, 8);
        ar.Bits(m_nMissionsDone, 8);
        ar.Bits(m_nStage, 16);
        // Neither a count nor a player number travels: all 16 entries go, filled or not, and only
        // the place in the array tells them apart. Each takes 8 + 32 = 40 bits.
        for (Player& player : m_Players) {
            ar.Bits(player.m_nRole, 8);
            ar.Bits(player.m_nPoints, 32);
        }
    }
};

/// Puts a player somewhere else.
struct GAMEPROTO_SC_KINGS_POSANDROTATION : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_POSANDROTATION, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;
    LTVector m_vAngles;  ///< pitch, yaw and roll in radians

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        // The choice of archive call is part of the format. This position goes through Direction,
        // that of GAMEPROTO_SC_KINGS_PLAY_FMOD_EVENT through Raw and that of
        // GAMEPROTO_SC_KINGS_OBJECT_ADD through Position, so one cannot be exchanged for another
        // on one side alone.
        ar.Direction(m_vPosition);
        ar.Direction(m_vAngles);
    }
};

struct GAMEPROTO_SC_KINGS_PLAY_FMOD_EVENT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_PLAY_FMOD_EVENT, Check::Off> {
    MessageText<128> m_Event;
    HOBJECT m_hObject;  ///< the sound follows it
    LTVector m_vPosition;
    float m_fValue = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Event);
        ar.Object(m_hObject);
        // Travels even when m_hObject names something to follow; the layout does not choose
        // between the two.
        ar.Raw(m_vPosition);
        ar.Float(m_fValue);
    }
};

// --- Missions

/// The commander's three offers.
struct GAMEPROTO_SC_KINGS_MISSION_CHOICE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_MISSION_CHOICE, Check::Off> {
    std::array<std::int32_t, 3> m_nCards{};

    template <class Archive>
    void Fields(Archive& ar) {
        // No count goes ahead, so both sides must agree on three. The size is written out here and
        // again as kKingsOffers in kings_numbers.h, and the two have to change together.
        for (std::int32_t& card : m_nCards) ar.Bits(card, 32);
    }
};

/// What the card for a random mission has become.
struct GAMEPROTO_SC_KINGS_RANDOM_MISSION_CHOICE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_RANDOM_MISSION_CHOICE, Check::Off> {
    std::int32_t m_nCard = -1;
    // A place, not an id: it must not be mixed up with m_nCard, although both have 32 bits and
    // start at -1.
    std::int32_t m_nOffer = -1;  ///< place in the list of offers
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCard, 32);
        ar.Bits(m_nOffer, 32);
        ar.Flag(m_bFlag);
    }
};

struct GAMEPROTO_SC_KINGS_MISSIONCARD_CHANGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_MISSIONCARD_CHANGE, Check::Off> {
    std::int32_t m_nCard = 0;
    std::int16_t m_nKind = 0;
    std::int32_t m_nLevel = 0;
    bool m_bCommanderCanBeHit = false;
    float m_fRate = 0;
    bool m_bRandomMission = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCard, 32);
        ar.Bits(m_nKind, 16);
        // The level has 32 bits here but 16 in GAMEPROTO_SC_KINGS_MISSIONCARD_STAGE_CHANGE. A
        // level has to stay within 32767 to read the same in both.
        ar.Bits(m_nLevel, 32);
        ar.Flag(m_bCommanderCanBeHit);
        ar.Float(m_fRate);
        ar.Flag(m_bRandomMission);
    }
};

struct GAMEPROTO_SC_KINGS_MISSIONCARD_STAGE_CHANGE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_MISSIONCARD_STAGE_CHANGE, Check::Off> {
    std::int32_t m_nCard = 0;
    std::int16_t m_nStage = 0;
    std::int16_t m_nKind = 0;
    std::int16_t m_nLevel = 0;
    std::int16_t m_nProgress = 0;
    std::int16_t m_nGoal = 0;
    float m_fStageTimeLeft = 0;  ///< seconds
    // Look for -1 before counting down or showing it, since 0 is an ordinary value here and means
    // that no time is left.
    float m_fTimeLeft = -1;      ///< seconds; -1 without a limit

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCard, 32);
        ar.Bits(m_nStage, 16);
        ar.Bits(m_nKind, 16);
        ar.Bits(m_nLevel, 16);
        ar.Bits(m_nProgress, 16);
        ar.Bits(m_nGoal, 16);
        ar.Float(m_fStageTimeLeft);
        ar.Float(m_fTimeLeft);
    }
};

struct GAMEPROTO_SC_KIGNS_MISSIONCARD_SCORE_INFO
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KIGNS_MISSIONCARD_SCORE_INFO, Check::Off> {
    std::int32_t m_nScore = 0;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nScore, 32);
        ar.Bits(m_nPlayer, 8);
    }
};

/// The commander directs an air strike, and the dead players watch it.
struct GAMEPROTO_CS_KINGS_AIRSTRIKE_INFO_REQ : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_KINGS_AIRSTRIKE_INFO_REQ, Check::Off> {
    bool m_bFlag = false;
    std::int32_t m_nValue = 0;
    float m_fTime = 0;
    std::array<LTVector, 4> m_vVectors;

    template <class Archive>
    void Fields(Archive& ar) {
        // GAMEPROTO_SC_KINGS_AIRSTRIKE_INFO_ACK is another name for this very type, so request and
        // answer have one layout and a change here alters both directions. No field says which of
        // the two it is.
        ar.Flag(m_bFlag);
        ar.Bits(m_nValue, 32);
        ar.Float(m_fTime);
        for (LTVector& vector : m_vVectors) ar.Raw(vector);
    }
};

using GAMEPROTO_SC_KINGS_AIRSTRIKE_INFO_ACK = GAMEPROTO_CS_KINGS_AIRSTRIKE_INFO_REQ;

// --- Objects of a mission

struct GAMEPROTO_SC_KINGS_OBJECT_ADD : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_OBJECT_ADD, Check::Off> {
    HOBJECT m_hObject;
    LTVector m_vPosition;
    LTVector m_vDirection;
    std::int32_t m_nObjectId = -1;
    std::int32_t m_nKind = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Position(m_vPosition);
        ar.Direction(m_vDirection);
        ar.Bits(m_nObjectId, 32);
        ar.Bits(m_nKind, 32);
    }
};

/// A player has defused the charge. Has its number in common with GAMEPROTO_SC_KINGS_OBJECT_REMOVE.
struct GAMEPROTO_SC_KINGS_OBJECT_DESTROY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_OBJECT_DESTROY, Check::Off> {
    // 1 is kKingsObjectC4 in KingsObjectKind, the kind that a defused charge has.
    std::int32_t m_nKind = 1;
    HOBJECT m_hObject;
    std::uint32_t m_nHandle = 0;  ///< the object again, as a number
    std::int32_t m_nObjectId = -1;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        // The kind comes first here, while GAMEPROTO_SC_KINGS_OBJECT_REMOVE begins with the
        // object. As the two share a number, the receiver must know by other means which layout to
        // read.
        ar.Bits(m_nKind, 32);
        ar.Object(m_hObject);
        ar.Bits(m_nHandle, 32);
        ar.Bits(m_nObjectId, 32);
        ar.Bits(m_nPlayer, 8);
    }
};

struct GAMEPROTO_SC_KINGS_OBJECT_REMOVE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_OBJECT_REMOVE, Check::Off> {
    HOBJECT m_hObject;
    std::int32_t m_nObjectId = -1;
    std::int32_t m_nKind = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nObjectId, 32);
        ar.Bits(m_nKind, 32);
    }
};

// Travels on its own and also inside GAMEPROTO_SC_KINGS_OBJECT_MESSAGE, which calls Fields of this
// struct after two numbers of its own. A field added here lengthens that message as well.
struct GAMEPROTO_SC_KINGS_OBJECT_MSG_MATE_SYNC
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_OBJECT_MSG_MATE_SYNC, Check::Off> {
    HOBJECT m_hObject;
    std::int32_t m_nObjectId = -1;
    std::int32_t m_nKind = 0;
    std::int32_t m_nStatus = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nObjectId, 32);
        ar.Bits(m_nKind, 32);
        ar.Bits(m_nStatus, 32);
    }
};

struct GAMEPROTO_SC_KINGS_OBJECT_INIT_DEFUSEC4
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_OBJECT_INIT_DEFUSEC4, Check::Off> {
    std::int32_t m_nKind = -1;
    HOBJECT m_hObject;
    // Starts with all bits set, whereas the same member starts at 0 in
    // GAMEPROTO_SC_KINGS_OBJECT_DESTROY. Code that looks for an unset handle has to know which
    // message it came from.
    std::uint32_t m_nHandle = 0xFFFFFFFF;  ///< the object again, as a number
    std::int32_t m_nObjectId = -1;
    std::int32_t m_nExplosionTime = -1;  ///< milliseconds
    LTVector m_vPosition;
    LTRotation m_rRotation;
    bool m_bThrown = false;
    LTRotation m_rThrower;
    std::uint8_t m_nThrower = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 32);
        ar.Object(m_hObject);
        ar.Bits(m_nHandle, 32);
        ar.Bits(m_nObjectId, 32);
        ar.Bits(m_nExplosionTime, 32);
        ar.Direction(m_vPosition);
        ar.Rotation(m_rRotation);
        // The flag does not shorten the message: the thrower's rotation and number follow even for
        // a charge that nobody has thrown, the number then being kNoPlayer unless it was set.
        ar.Flag(m_bThrown);
        ar.Rotation(m_rThrower);
        ar.Bits(m_nThrower, 8);
    }
};

struct GAMEPROTO_SC_KINGS_OBJECT_CREATE_ROCK_PAPER_SCISSORS
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_OBJECT_CREATE_ROCK_PAPER_SCISSORS, Check::Off> {
    // 7 is kKingsObjectRockPaperScissors in KingsObjectKind.
    std::int32_t m_nKind = 7;
    std::uint32_t m_nHandle = 0;  ///< the object again, as a number
    HOBJECT m_hObject;
    std::int32_t m_nObjectId = -1;
    std::int32_t m_nAnswer = 0;
    LTVector m_vPosition;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 32);
        // The handle goes before the object here, the other way round than in
        // GAMEPROTO_SC_KINGS_OBJECT_INIT_DEFUSEC4.
        ar.Bits(m_nHandle, 32);
        ar.Object(m_hObject);
        ar.Bits(m_nObjectId, 32);
        ar.Bits(m_nAnswer, 32);
        ar.Direction(m_vPosition);
        ar.Rotation(m_rRotation);
    }
};

struct GAMEPROTO_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER, Check::Off> {
    std::int32_t m_nCommanderAnswer = 0;
    std::int32_t m_nAnswer = 0;
    std::int32_t m_nResult = 0;
    bool m_bLeft = false;  ///< the player has left the zone

    template <class Archive>
    void Fields(Archive& ar) {
        // No object id and no player number are among the fields, so the receiver must know from
        // its own state which game this belongs to. The three numbers come along even when m_bLeft
        // is set.
        ar.Bits(m_nCommanderAnswer, 32);
        ar.Bits(m_nAnswer, 32);
        ar.Bits(m_nResult, 32);
        ar.Flag(m_bLeft);
    }
};
