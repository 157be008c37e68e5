// Messages about where players and cameras are: a client's reports of his own movement and of the characters that he
// runs, respawn and camera places.
#pragma once

#include "protocol/message_class.h"

/// A client's report of his own movement, several times a second.
struct GAMEPROTO_CS_VELANDROT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_VELANDROT, Check::On> {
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
        ar.Flag(m_bHasVelocity);
        if (m_bHasVelocity) ar.Direction(m_vVelocity);
        ar.Position(m_vPosition);
        ar.Flag(m_bRelay);
        ar.Flag(m_bSpeedCheck);
        ar.Bits(m_nInterval, 10);
        ar.Flag(m_bSpare);
    }
    std::uint8_t BodySum() const { return m_bRelay; }
    template <class Archive>
    void AfterCheck(Archive& ar) {
        ar.Direction(m_vReference);
        ar.Flag(m_bMoveState);
        ar.Float(m_fHeight);
        ar.Flag(m_bReset);
    }
};
