// What only single missions of the kings mode need. None of these has a header or a check byte.
#pragma once

#include "protocol/kings.h"

/// Places where one jumps higher, during missions with jumps.
struct GAMEPROTO_SC_KINGS_OBJECT_CREATE_DEATHJUMP_LEVEL
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_OBJECT_CREATE_DEATHJUMP_LEVEL, Check::Off> {
    std::int32_t m_nSpotSet = 0;  ///< number in the names of the level's spots
    MessageList<LTVector, 10> m_Spots;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSpotSet, 32);
        ar.List(m_Spots, 32, [&](auto& spot) { ar.Direction(spot); });
    }
};

/// What a field for mates tells of itself.
struct GAMEPROTO_SC_KINGS_OBJECT_MESSAGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_OBJECT_MESSAGE, Check::Off> {
    std::int32_t m_nKind = 0;
    std::int32_t m_nSubType = 0;
    GAMEPROTO_SC_KINGS_OBJECT_MSG_MATE_SYNC m_Field;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 32);
        ar.Bits(m_nSubType, 32);
        m_Field.Fields(ar);
    }
};

// --- Charges

struct GAMEPROTO_CS_KINGS_REQ_CREATE_THROWABLE_C4
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_KINGS_REQ_CREATE_THROWABLE_C4, Check::Off> {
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

/// A thrown charge has hit something, and stays there.
struct GAMEPROTO_CS_KINGS_REQ_ADHERE_THROWABLE_C4
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_KINGS_REQ_ADHERE_THROWABLE_C4, Check::Off> {
    HOBJECT m_hCharge;
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hCharge);
        ar.Bits(m_nPlayer, 8);
        ar.Direction(m_vPosition);
        ar.Rotation(m_rRotation);
    }
};

struct GAMEPROTO_SC_KINGS_ACK_ADHERE_THROWABLE_C4
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_ACK_ADHERE_THROWABLE_C4, Check::Off> {
    HOBJECT m_hCharge;
    LTVector m_vPosition;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hCharge);
        ar.Direction(m_vPosition);
        ar.Rotation(m_rRotation);
    }
};

struct GAMEPROTO_CS_KINGS_REQ_C4DEFUSE : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_KINGS_REQ_C4DEFUSE, Check::Off> {
    std::int32_t m_nObjectId = -1;
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint32_t m_nTime = 0;  ///< that he needs, milliseconds

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nObjectId, 32);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nTime, 32);
    }
};

struct GAMEPROTO_CS_KINGS_REQ_C4CANCEL : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_KINGS_REQ_C4CANCEL, Check::Off> {
    std::int32_t m_nObjectId = -1;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nObjectId, 32);
        ar.Bits(m_nPlayer, 8);
    }
};

struct GAMEPROTO_SC_KINGS_ACK_C4DEFUSE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_ACK_C4DEFUSE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint32_t m_nTime = 0;
    bool m_bKit = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nTime, 32);
        ar.Flag(m_bKit);
    }
};

/// Where the commander's axe has landed. No header, no check byte.
struct GAMEPROTO_CS_KINGS_REQ_THROWINGAXE_BOMB
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_KINGS_REQ_THROWINGAXE_BOMB, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Direction(m_vPosition);
    }
};
