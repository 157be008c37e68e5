// What helps the players of the defence maps: care packages, bombers and the electric claw. None of these has a header
// or a check byte.
#pragma once

#include "protocol/message_class.h"

/// A package falls on a marker of the level.
struct GAMEPROTO_SC_AI2MODE_CAREPACKAGE_APPEAR
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_CAREPACKAGE_APPEAR, Check::Off> {
    HOBJECT m_hMarker;
    std::int32_t m_nMarker = 0;  ///< number in its name
    LTVector m_vPosition;
    LTRotation m_rRotation;
    std::uint16_t m_nItem = 0;
    float m_fBoxTime = 0;    ///< seconds until the box is seen
    float m_fPlaneTime = 0;  ///< and the plane that brings it

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hMarker);
        ar.Bits(m_nMarker, 32);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Bits(m_nItem, 16);
        ar.Float(m_fBoxTime);
        ar.Float(m_fPlaneTime);
    }
};

/// Bombers fly over the boss.
struct GAMEPROTO_SC_AI2MODE_SHIPYARD_AIRBOMB : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_SHIPYARD_AIRBOMB, Check::Off> {
    std::uint8_t m_nKind = 1;
    std::int32_t m_nBoss = -1;  ///< AI index
    LTRotation m_rPlane;
    bool m_bFirst = false, m_bSecond = false;  ///< of the pattern; only clients know what they mean
    float m_fGap = 0;                          ///< seconds between both bombs

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nBoss, 32);
        ar.Raw(m_rPlane);
        ar.Flag(m_bFirst);
        ar.Flag(m_bSecond);
        ar.Float(m_fGap);
    }
};

struct GAMEPROTO_CS_AI2MODE_ELECTRICCLAW_ATTACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AI2MODE_ELECTRICCLAW_ATTACK, Check::Off> {
    std::int32_t m_nTarget = -1;  ///< AI index

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTarget, 32);
    }
};

struct GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_ATTACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_ATTACK, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    MessageList<std::int32_t, 64> m_Targets;  ///< AI indices, in the order in which they are struck

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.List(m_Targets, 16, [&](auto& target) { ar.Bits(target, 32); });
    }
};

/// What a player's claw can do. Ranges are centimetres, angles degrees.
struct GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_SETTING_VALUE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_SETTING_VALUE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    float m_fBonusMoveSpeed = 0;
    float m_fTargetRange = 0;
    float m_fTargetAngle = 0;
    float m_fChainRange = 0;
    std::int32_t m_nMaxTargets = 0;
    float m_fChainAngle = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Float(m_fBonusMoveSpeed);
        ar.Float(m_fTargetRange);
        ar.Float(m_fTargetAngle);
        ar.Float(m_fChainRange);
        ar.Bits(m_nMaxTargets, 32);
        ar.Float(m_fChainAngle);
    }
};
