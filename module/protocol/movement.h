// Messages about where players and cameras are: a client's reports of his own movement and of the characters that he
// runs, respawn and camera places.
#pragma once

#include "protocol/message_class.h"
#include "shell/math.h"

// Declared only, because the relay function below takes the player by reference; the full class is
// needed just where that function is defined.
class CPlayerObj;

/// A client's report of his own movement, several times a second.
struct GAMEPROTO_CS_VELANDROT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_VELANDROT, Check::On> {
    // Must be set together with m_vVelocity: without it the velocity isn't written, and a reader
    // keeps the value it had.
    bool m_bHasVelocity = false;
    LTVector m_vVelocity;
    LTVector m_vPosition;
    bool m_bRelay = false;  ///< the way since the last report doesn't count as walked
    bool m_bSpeedCheck = false;
    std::uint32_t m_nInterval = 0;  ///< hundredths of a second since the last report, at most 1023
    bool m_bSpare = false;
    LTVector m_vReference;
    bool m_bMoveState = false;
    float m_fHeight = 0;
    bool m_bReset = false;

    template <class Archive>
    void Fields(Archive& ar) {
        // Has to come before the velocity, because a reader fills this flag first and then asks it
        // whether a velocity follows. In another order it would take the wrong bits for every
        // later field.
        ar.Flag(m_bHasVelocity);
        if (m_bHasVelocity) ar.Direction(m_vVelocity);
        ar.Position(m_vPosition);
        ar.Flag(m_bRelay);
        ar.Flag(m_bSpeedCheck);
        // Ten bits hold 0 to 1023, so the longest interval that fits is 10.23 seconds; a quarter
        // of a second travels as 25.
        ar.Bits(m_nInterval, 10);
        ar.Flag(m_bSpare);
    }
    // Gives 1 with the relay flag and 0 without; position, velocity and interval don't enter into
    // it.
    std::uint8_t BodySum() const { return m_bRelay; }
    // A second list of fields, apart from the one in Fields. HasOnlyNumbers runs through both, so
    // the reference and the height are tested for being finite as well.
    template <class Archive>
    void AfterCheck(Archive& ar) {
        ar.Direction(m_vReference);
        ar.Flag(m_bMoveState);
        ar.Float(m_fHeight);
        ar.Flag(m_bReset);
    }
};

// Unlike the report of a client's own movement, the velocity has no flag in front and is there
// even when the character stands still.
struct GAMEPROTO_CS_AI_VELANDROT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_VELANDROT, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vVelocity;
    LTVector m_vPosition;
    bool m_bRelay = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Direction(m_vVelocity);
        ar.Position(m_vPosition);
        ar.Flag(m_bRelay);
    }
    // Here the slot is the sum, not the relay flag as in GAMEPROTO_CS_VELANDROT: slot 5 gives 5.
    std::uint8_t BodySum() const { return m_nPlayer; }
};

// Declares no BodySum, unlike the movement report above, although it also begins with a slot.
struct GAMEPROTO_CS_AI_GUNDIRROT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_GUNDIRROT, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vDirection;
    float m_fValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Direction(m_vDirection);
        ar.Float(m_fValue);
    }
};

/// Movement on a rope.
struct GAMEPROTO_CS_RAPPEL_VELANDROT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_RAPPEL_VELANDROT, Check::On> {
    std::uint8_t m_nArea = 255;
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vVelocity;
    LTVector m_vRotation;
    float m_fValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nArea, 8);
        // The slot takes 16 bits here and 8 in the other reports. Narrowing it to fit the member
        // would shift all that follows.
        ar.Bits(m_nPlayer, 16);
        ar.Direction(m_vVelocity);
        // Goes through Position, while the bike messages send their rotation through Raw; writer
        // and reader must use the same call.
        ar.Position(m_vRotation);
        ar.Float(m_fValue);
    }
};

// The place goes through Raw, not through Position as in the movement reports, so the layouts
// can't be mixed.
struct PositionReport : GAMEPROTO_CS_COMMON<PositionReport, Check::On> {
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
    }
};

// These are derived and not aliases, so each is a distinct type that can have its own overload,
// while the layout is inherited from PositionReport.
struct GAMEPROTO_CS_MOVEAI_TOCAMERA : PositionReport {};
struct GAMEPROTO_CS_MOVE_DASH_END : PositionReport {};
struct GAMEPROTO_CS_VVIP_THERE : PositionReport {};

struct GAMEPROTO_CS_BIKEPLAYER_ROTATION : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_BIKEPLAYER_ROTATION, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vRotation);
    }
};

// Has the same fields in the same order as the client's report, but is a type with another base
// and no check, so a relay has to copy the values over.
struct GAMEPROTO_SC_BIKEPLAYER_ROTATION : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BIKEPLAYER_ROTATION, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vRotation);
    }
};

/// Shows everybody how a player leans on his bike. What he says about another player is dropped.
void RelayBikePlayerRotation(CPlayerObj& player, const GAMEPROTO_CS_BIKEPLAYER_ROTATION& report);

// --- Respawn

struct GAMEPROTO_SC_RESPAWN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RESPAWN, Check::HostKey> {
    bool m_bObserver = false;
    bool m_bResumed = false;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    std::int32_t m_nLives = 0;
    std::int16_t m_nRevivesLeft = 0;
    // Both values are spelled out because a single one would leave the second at 0 instead of
    // kNoPlayer.
    std::array<std::uint8_t, 2> m_nRecordSlots = {kNoPlayer, kNoPlayer};  ///< of the player's respawn record
    std::uint32_t m_nRandomSeed = 1;
    std::int32_t m_nExtraLives = 0;
    bool m_bChargeWeapons = false;  ///< a bag has some
    bool m_bRage = false;
    bool m_bItemEffect43 = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bObserver);
        ar.Flag(m_bResumed);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Bits(m_nLives, 32);
        ar.Bits(m_nRevivesLeft, 16);
        // No count is sent, so the length of the array is part of the layout: two slots make 16
        // bits.
        for (std::uint8_t& value : m_nRecordSlots) ar.Bits(value, 8);
        ar.Bits(m_nRandomSeed, 32);
        ar.Bits(m_nExtraLives, 32);
        ar.Flag(m_bChargeWeapons);
        ar.Flag(m_bRage);
        ar.Flag(m_bItemEffect43);
    }
};

struct GAMEPROTO_CS_RESPAWN_ACK : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_RESPAWN_ACK, Check::On> {
    // Starts as the invalid vector, so that an answer nobody has filled in can't pass for the
    // origin of the level.
    LTVector m_vPosition = kInvalidVector;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Position(m_vPosition);
    }
};

// --- Places that designers have marked

struct GAMEPROTO_SC_DEFAULT_CAMERA : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DEFAULT_CAMERA, Check::Off> {
    LTVector m_vPosition;
    LTRotation m_rRotation;
    // Sent last and in 32 bits, whereas GAMEPROTO_SC_INIT_CAMERA_VOLUME puts its index first and
    // in 8.
    std::int32_t m_nIndex = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Bits(m_nIndex, 32);
    }
};

struct GAMEPROTO_SC_INIT_CAMERA_VOLUME : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INIT_CAMERA_VOLUME, Check::Off> {
    // Eight bits allow the indices 0 to 255.
    std::uint8_t m_nIndex = 0;
    LTVector m_vPosition;  ///< of its camera

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 8);
        ar.Raw(m_vPosition);
    }
};

struct GAMEPROTO_SC_ELECTRICBOX_ACTIVEZONE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ELECTRICBOX_ACTIVEZONE, Check::Off> {
    std::uint8_t m_nActiveNum = 0;
    // A size and no place: the fields don't say where the zone lies.
    LTVector m_vDims;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nActiveNum, 8);
        ar.Raw(m_vDims);
    }
};

/// The box of a damage zone, as the client's level has it.
struct GAMEPROTO_CS_DZBOXSIZE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_DZBOXSIZE, Check::On> {
    LTVector m_vMin;
    LTVector m_vMax;
    std::uint32_t m_nVersion = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        // HasOnlyNumbers wants four times the squared length of each corner to be finite. Two
        // points are at most twice the longer length apart, so once both corners pass, the square
        // of their distance is finite too.
        ar.Raw(m_vMin);
        ar.Raw(m_vMax);
        ar.Bits(m_nVersion, 32);
    }
};
