// The commander's choices in the kings mode. None of these has a header or a check byte.
#pragma once

#include "protocol/message_class.h"

// --- The choice of a mission

struct KingsMissionChoice : GAMEPROTO_SC_COMMON<KingsMissionChoice, Check::Off> {
    std::int32_t m_nOffer = -1;  ///< place in the list of offers
    bool m_bFinal = false;       ///< in the answer: chosen automatically

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nOffer, 32);
        ar.Flag(m_bFinal);
    }
};
using GAMEPROTO_CS_KINGS_REQ_MISSION_CHOICE_CHANGE = KingsMissionChoice;
using GAMEPROTO_SC_KINGS_ACK_MISSION_CHOICE_CHANGE = KingsMissionChoice;

/// The offer under the commander's mouse.
struct KingsMissionPointer : GAMEPROTO_SC_COMMON<KingsMissionPointer, Check::Off> {
    std::int32_t m_nOffer = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nOffer, 32);
    }
};
using GAMEPROTO_CS_KINGS_REQ_MISSION_CHOICE_MOUSEOVER_CHANGE = KingsMissionPointer;
using GAMEPROTO_SC_KINGS_ACK_MISSION_CHOICE_MOUSEOVER_CHANGE = KingsMissionPointer;

// --- During a mission

struct GAMEPROTO_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER, Check::Off> {
    std::int32_t m_nAnswer = -1;
    bool m_bFinal = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAnswer, 32);
        ar.Flag(m_bFinal);
    }
};

struct GAMEPROTO_CS_KINGS_OBJECT_ADD_REQ : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_KINGS_OBJECT_ADD_REQ, Check::Off> {
    std::int32_t m_nObject = -1;  ///< id

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nObject, 32);
    }
};

struct GAMEPROTO_SC_KINGS_STUN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_KINGS_STUN, Check::Off> {
    float m_fSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fSeconds);
    }
};
