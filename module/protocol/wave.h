// Messages of the wave modes: bombers, surrender, tech cards, and the creeps that a team can win.
#pragma once

#include "protocol/message_class.h"

/// What stands in the level and can be shot down.
enum WaveObjectKind : int {
    kWaveNoStructure = 0,  ///< a tower's factory, and what explodes
    kWaveTower = 1,
    kWaveOneWayTower = 2,
    kWaveArmouredCar = 3,
    kWaveOneWayArmouredCar = 4,
    kWaveBaseCamp = 6,
    kWaveOneWayBaseCamp = 7,
};

enum TechCardType : std::uint16_t {
    kCardDemolition = 2,
    kCardMedic = 3,
    kCardMarksman = 4,
    kCardJuggernaut = 6,
    kCardBlaster = 8,
    kCardPanther = 11,
    kCardHunter = 12,
    kCardShock = 13,
    kCardShield = 14,
    kCardGoldBlaster = 15,
    kCardFuzzy = 16,
    kCardCommander = 17,
    kCardGoldShock = 18,
    kCardGoldFuzzy = 19,
    kCardJoker = 20,
};

inline constexpr int kHighestCardType = kCardJoker;

// --- Bombers

/// A player has chosen where his bomber strikes. There is neither header nor check byte.
struct GAMEPROTO_CS_FIGHTERBOMBER_TARGET_SELECT
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_FIGHTERBOMBER_TARGET_SELECT, Check::Off> {
    LTVector m_vTarget;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vTarget);
    }
};

struct GAMEPROTO_SC_FIGHTERBOMBER_START : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FIGHTERBOMBER_START, Check::Off> {
    std::uint8_t m_nOwner = kNoPlayer;
    LTVector m_vStart;
    LTVector m_vEnd;
    LTVector m_vTarget;
    std::uint32_t m_nFlightTime = 0;  ///< milliseconds
    std::uint8_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nOwner, 8);
        ar.Raw(m_vStart);
        ar.Raw(m_vEnd);
        ar.Raw(m_vTarget);
        ar.Bits(m_nFlightTime, 32);
        ar.Bits(m_nKind, 8);
    }
};

struct GAMEPROTO_SC_FIGHTERBOMBER_BOOM : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FIGHTERBOMBER_BOOM, Check::Off> {
    LTVector m_vPosition;
    float m_fRadius = 0;
    std::uint32_t m_nEffectTime = 0;  ///< milliseconds
    std::uint8_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
        ar.Float(m_fRadius);
        ar.Bits(m_nEffectTime, 32);
        ar.Bits(m_nKind, 8);
    }
};

// --- A team votes whether to give up

struct GAMEPROTO_CS_SURRENDER_POLL_SELECT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SURRENDER_POLL_SELECT, Check::On> {
    std::uint8_t m_nTeam = kNoTeam;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bAgrees = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTeam, 8);
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bAgrees);
    }
};

struct GAMEPROTO_SC_SURRENDER_POLL_START : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_SURRENDER_POLL_START, Check::On> {
    MessageText<13> m_Text;
    std::uint8_t m_nTeam = 0;
    std::uint32_t m_nDuration = 0;  ///< milliseconds

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Text);
        ar.Bits(m_nTeam, 8);
        ar.Bits(m_nDuration, 32);
    }
};

enum class SurrenderResult : std::uint8_t {
    Failed,
    Cancelled,
    TooSoon,   ///< after the team's last vote
    TooEarly,  ///< in the match
    VoteCounted,
    Passed,
};

struct GAMEPROTO_SC_SURRENDER_POLL_RESULT : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_SURRENDER_POLL_RESULT, Check::On> {
    std::uint8_t m_nTeam = 0;
    std::uint8_t m_nYes = 0;
    std::uint8_t m_nNo = 0;
    SurrenderResult m_nResult = SurrenderResult::Failed;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTeam, 8);
        ar.Bits(m_nYes, 8);
        ar.Bits(m_nNo, 8);
        ar.Bits(m_nResult, 8);
    }
};

// --- Tech cards

/// The numbers behind a warhead of the player's card. As MSG_SC_ACK_FIRE_TECHCARDWARHEAD, the kind of card (16 bits)
/// stands in front.
struct GAMEPROTO_SC_ACK_TECHCARDWARHEAD_FIRE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ACK_TECHCARDWARHEAD_FIRE, Check::Off> {
    std::array<float, 4> m_fParameters{};

    template <class Archive>
    void Fields(Archive& ar) {
        for (float& parameter : m_fParameters) ar.Float(parameter);
    }
};

/// A player fires a warhead, and everybody is told. To clients, the kind of card (16 bits) stands in front.
struct GAMEPROTO_SC_TECHCARDWARHEAD_FIRE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_TECHCARDWARHEAD_FIRE, Check::Off> {
    std::uint8_t m_nIndex = 255;  ///< which one, for the client that fires it
    std::array<LTVector, 2> m_vPositions;
    LTRotation m_rRotation;
    std::array<float, 3> m_fParameters{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 8);
        for (LTVector& position : m_vPositions) ar.Raw(position);
        ar.Raw(m_rRotation);
        for (float& parameter : m_fParameters) ar.Float(parameter);
    }
};

struct GAMEPROTO_SC_WAVE_TECHCARD_DEMOLITION_CREATE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WAVE_TECHCARD_DEMOLITION_CREATE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Direction(m_vPosition);
        ar.Rotation(m_rRotation);
    }
};

// --- Pings on the radar

struct GAMEPROTO_CS_RADAR_PING_COMMAND : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_RADAR_PING_COMMAND, Check::On> {
    std::uint8_t m_nPing = 255;
    LTVector m_vPosition;
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPing, 8);
        ar.Direction(m_vPosition);
        ar.Bits(m_nValue, 8);
    }
};

struct GAMEPROTO_SC_RADAR_PING_COMMAND : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RADAR_PING_COMMAND, Check::Off> {
    std::uint8_t m_nTeam = kNoTeam;
    LTVector m_vPosition;
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTeam, 8);
        ar.Raw(m_vPosition);
        ar.Bits(m_nValue, 8);
    }
};

// --- Creeps

struct GAMEPROTO_SC_CREATE_TANGO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CREATE_TANGO, Check::Off> {
    std::uint32_t m_nVolume = 0;  ///< the creep's place, an object as a number
    LTVector m_vPosition;
    std::int32_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nVolume, 32);
        ar.Raw(m_vPosition);
        ar.Bits(m_nKind, 32);
    }
};

/// A team has begun to win a creep.
struct GAMEPROTO_SC_START_TANGO_DOMINATION : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_START_TANGO_DOMINATION, Check::Off> {
    float m_fElapsed = 0;  ///< seconds
    float m_fDuration = 0;
    float m_fBonus = 0;  ///< speed, for more than one player
    std::int32_t m_nTeam = 0;
    std::int32_t m_nPlayerCount = 0;
    std::int32_t m_nKind = 0;
    bool m_bToAll = false;  ///< not to the team alone

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fElapsed);
        ar.Float(m_fDuration);
        ar.Float(m_fBonus);
        ar.Bits(m_nTeam, 32);
        ar.Bits(m_nPlayerCount, 32);
        ar.Bits(m_nKind, 32);
        ar.Flag(m_bToAll);
    }
};

struct GAMEPROTO_SC_PAUSE_TANGO_DOMINATION : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PAUSE_TANGO_DOMINATION, Check::Off> {
    float m_fElapsed = 0;  ///< seconds
    float m_fDuration = 0;
    bool m_bDestroyed = false;
    std::int32_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fElapsed);
        ar.Float(m_fDuration);
        ar.Flag(m_bDestroyed);
        ar.Bits(m_nKind, 32);
    }
};

struct GAMEPROTO_SC_DOMINATED_TANGO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DOMINATED_TANGO, Check::Off> {
    std::int32_t m_nTeam = 0;
    std::int32_t m_nKind = 0;
    float m_fScoringTime = 0;  ///< seconds
    LTVector m_vPosition;
    std::uint32_t m_nVolume = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTeam, 32);
        ar.Bits(m_nKind, 32);
        ar.Float(m_fScoringTime);
        ar.Raw(m_vPosition);
        ar.Bits(m_nVolume, 32);
    }
};
