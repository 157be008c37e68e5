// Messages about special moves: kicks, tackles, sprints, slides, high jumps, and the gauges that they use up.
#pragma once

#include "protocol/message_class.h"

/// Starts or ends a move.
struct MoveRequest : GAMEPROTO_CS_COMMON<MoveRequest, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    // True starts the move and false ends it, so a message left at its defaults asks for an end.
    bool m_bStart = false;

    // One function serves both directions: the archive decides whether the members are read or
    // written. The order and widths of these calls are therefore the layout itself, and swapping
    // two of them or changing a width breaks the exchange with a peer that still uses the old one.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bStart);
    }
};

// Four requests share one body. They inherit Fields unchanged, and neither of its two members
// tells a kick from a sprint, so the receiver has to know the kind before it handles the request.
struct GAMEPROTO_CS_REQ_ROUNDKICK : MoveRequest {};
struct GAMEPROTO_CS_REQ_TACKLE : MoveRequest {};
struct GAMEPROTO_CS_REQ_SPRINT : MoveRequest {};
struct GAMEPROTO_CS_SUPERJUMP_CHECK : MoveRequest {};

struct GAMEPROTO_SC_RES_ROUNDKICK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RES_ROUNDKICK, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    // A float, like the cost, while the tackle messages hold both in a byte; copying from here to
    // there loses the fraction.
    float m_fGauge = 0;
    float m_fCost = 0;
    float m_fRange = 0;
    float m_fAngle = 0;
    std::uint16_t m_nWeaponId = kNoWeapon;
    bool m_bRunning = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Float(m_fGauge);
        ar.Float(m_fCost);
        ar.Float(m_fRange);
        ar.Float(m_fAngle);
        ar.Bits(m_nWeaponId, 16);
        ar.Flag(m_bRunning);
    }
};

/// What a player's tackles and slides can do in his new life.
struct GAMEPROTO_SC_INIT_TACKLE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INIT_TACKLE, Check::Off> {
    float m_fSliding = 0;
    float m_fDuration = 0;
    // A whole number from 0 to 255, as is the cost. A float of 99.5 stored here becomes 99, and
    // converting one of 256 or more is undefined, so limit it first.
    std::uint8_t m_nGauge = 0;
    std::uint8_t m_nCost = 0;
    float m_fRegainInterval = 0;
    bool m_bSection = false;
    std::array<float, 2> m_fSections{};
    std::uint16_t m_nSlidingWeaponId = kNoWeapon;
    std::uint8_t m_nRegainRate = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fSliding);
        ar.Float(m_fDuration);
        ar.Bits(m_nGauge, 8);
        ar.Bits(m_nCost, 8);
        ar.Float(m_fRegainInterval);
        ar.Flag(m_bSection);
        // Both values are sent even if m_bSection is false, so the length doesn't depend on the
        // flag. Making them conditional on one side only would shift the weapon id and the rate
        // that follow.
        for (float& value : m_fSections) ar.Float(value);
        ar.Bits(m_nSlidingWeaponId, 16);
        ar.Bits(m_nRegainRate, 8);
    }
};

struct GAMEPROTO_SC_RES_TACKLE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RES_TACKLE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nGauge = 0;
    std::uint8_t m_nCost = 0;
    float m_fShownValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nGauge, 8);
        ar.Bits(m_nCost, 8);
        ar.Float(m_fShownValue);
    }
};

struct GAMEPROTO_CS_YAWPITCH : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_YAWPITCH, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    float m_fYaw = 0;
    float m_fPitch = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Float(m_fYaw);
        ar.Float(m_fPitch);
    }
};

// Names no player, unlike the yaw and pitch message above, so its handler must learn from
// elsewhere whose effect changes.
struct GAMEPROTO_CS_CHANGE_SLIDINGEFFECT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_CHANGE_SLIDINGEFFECT, Check::On> {
    std::uint8_t m_nFirst = 255;
    std::uint8_t m_nSecond = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nFirst, 8);
        ar.Bits(m_nSecond, 8);
    }
};

struct GAMEPROTO_CS_END_SLIDINGWALL : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_END_SLIDINGWALL, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nKind = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nKind, 8);
    }
};

// --- The special kick. The client says whom it has hit.

struct GAMEPROTO_CS_SPECIAL_KICK : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SPECIAL_KICK, Check::On> {
    // No member names the kicker, only his target.
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vPosition;
    LTVector m_vDirectionA;
    LTVector m_vPositionB;
    LTVector m_vPositionC;
    LTRotation m_rRotation;
    HOBJECT m_hTarget;
    std::uint8_t m_nValueD = 0;
    std::uint8_t m_nValueE = 255;
    std::uint16_t m_nDamage = 0;
    std::uint8_t m_nHitNode = 0;
    std::uint32_t m_nHitPart = 0;
    std::array<float, 2> m_fViewAngles{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponId, 16);
        // The vectors use different calls, Raw or Direction. Reader and writer share this choice
        // through Fields, so changing it for one vector changes the message for both sides.
        ar.Raw(m_vPosition);
        ar.Direction(m_vDirectionA);
        ar.Raw(m_vPositionB);
        ar.Direction(m_vPositionC);
        ar.Raw(m_rRotation);
        ar.Object(m_hTarget);
        ar.Bits(m_nValueD, 8);
        ar.Bits(m_nValueE, 8);
        ar.Bits(m_nDamage, 16);
        ar.Bits(m_nHitNode, 8);
        ar.Bits(m_nHitPart, 32);
        for (float& value : m_fViewAngles) ar.Float(value);
    }
};

// Holds most of what the client's message holds, and adds the kicker as number and as object. The
// first position, rotation, damage, hit part and view angles are left out.
struct GAMEPROTO_SC_SPECIAL_KICK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SPECIAL_KICK, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vDirectionA;
    LTVector m_vPositionB;
    LTVector m_vPositionC;
    std::uint8_t m_nValueD = 0;
    std::uint8_t m_nValueE = 255;
    HOBJECT m_hKicker;
    HOBJECT m_hTarget;
    std::uint8_t m_nHitNode = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Direction(m_vDirectionA);
        // The client's message sends this vector raw, so take it over member by member, never as a
        // block of message data.
        ar.Position(m_vPositionB);
        ar.Position(m_vPositionC);
        ar.Bits(m_nValueD, 8);
        ar.Bits(m_nValueE, 8);
        ar.Object(m_hKicker);
        ar.Object(m_hTarget);
        ar.Bits(m_nHitNode, 8);
    }
};

// --- Gauges

struct GAMEPROTO_CS_GAUGE_RCVR_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_GAUGE_RCVR_REQ, Check::On> {
    std::uint32_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 32);
    }
};

/// Which keys a ghost's client holds down.
struct GAMEPROTO_CS_GHOST_KEY_STATE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_GHOST_KEY_STATE, Check::On> {
    // Both keys are in each message, so it gives a whole state and not a change: two false flags
    // mean that neither is held.
    bool m_bMoveKey = false;
    bool m_bOtherKey = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bMoveKey);
        ar.Flag(m_bOtherKey);
    }
};

// Names its player, which the key state above doesn't.
struct GAMEPROTO_SC_GHOSTGAUGEINFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_GHOSTGAUGEINFO, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    float m_fGauge = 0;
    std::uint32_t m_nState = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Float(m_fGauge);
        ar.Bits(m_nState, 32);
    }
};
