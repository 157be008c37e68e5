// What others see and feel of a player in motion.
#pragma once

#include "protocol/message_class.h"

#include <algorithm>
#include <array>

/// A speed as others get to see it: 127 steps each way, up to 2500 cm/s on each axis.
struct CoarseVelocity {
    std::array<std::int8_t, 3> m_nSteps{};

    CoarseVelocity() = default;
    CoarseVelocity(const LTVector& velocity)
        : m_nSteps{ToSteps(velocity.x), ToSteps(velocity.y), ToSteps(velocity.z)} {}
    operator LTVector() const { return {ToSpeed(m_nSteps[0]), ToSpeed(m_nSteps[1]), ToSpeed(m_nSteps[2])}; }

private:
    static constexpr float kLimit = 2500;

    static std::int8_t ToSteps(float speed) {
        const float steps = std::clamp(speed, -kLimit, kLimit) * 0.0508f;  // as a float, the limit gives a full 127
        return static_cast<std::int8_t>(TruncateToInt32(steps));
    }
    static float ToSpeed(std::int8_t steps) { return static_cast<float>(steps) * kLimit / 127; }
};

/// Where a player is and how fast he moves.
struct GAMEPROTO_SC_VELOCITY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_VELOCITY, Check::HostKey> {
    int m_nGameType = kGameTypeOfMap;  ///< doesn't travel: both sides know it
    bool m_bHasVelocity = true;
    LTVector m_vPosition;
    CoarseVelocity m_Velocity;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bRelay = false;  ///< he hasn't walked there: he has just come to life, or was moved
    bool m_bSpeedCheck = false;
    bool m_bLoaded = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bHasVelocity);
        if (IsWaveGameType(m_nGameType)) {
            ar.Raw(m_vPosition);
        } else {
            ar.Position(m_vPosition);
        }
        if (m_bHasVelocity) {
            for (std::int8_t& steps : m_Velocity.m_nSteps) ar.Bits(steps, 8);
        }
        ar.Player5(m_nPlayer);
        ar.Flag(m_bRelay);
        ar.Flag(m_bSpeedCheck);
        ar.Flag(m_bLoaded);
    }
};

struct GAMEPROTO_SC_GUNDIRROT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_GUNDIRROT, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vAngles;  ///< only the first two travel

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Player5(m_nPlayer);
        ar.Float(m_vAngles.x);
        ar.Float(m_vAngles.y);
    }
};

struct GAMEPROTO_SC_ANIM_RATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ANIM_RATE, Check::Off> {
    std::uint8_t m_nTracker = 0;
    float m_fRate = 0;
    HOBJECT m_hPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTracker, 8);
        ar.Float(m_fRate);
        ar.Object(m_hPlayer);
    }
};

/// Where a player's mouse looks.
struct GAMEPROTO_SC_YAWPITCH : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_YAWPITCH, Check::Off> {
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

struct GAMEPROTO_SC_SNIPER_ZOOMIN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SNIPER_ZOOMIN, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nZoom = 0;
    HOBJECT m_hPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nZoom, 16);
        ar.Object(m_hPlayer);
    }
};

/// A player takes a rope or lets it go.
struct GAMEPROTO_SC_RAPPEL_INTERACTIVE_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RAPPEL_INTERACTIVE_ACK, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int8_t m_nArea = -1;     ///< -1: no rope
    std::int8_t m_nClimber = -1;  ///< the player once more
    bool m_bOnRappel = false;
    float m_fRope = 0;  ///< the area's value

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nArea, 8);
        ar.Bits(m_nClimber, 16);
        ar.Flag(m_bOnRappel);
        ar.Float(m_fRope);
    }
};

/// Shakes the victim's camera.
struct GAMEPROTO_SC_CRASHJITTER : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CRASHJITTER, Check::Off> {
    float m_fStrength = 0;
    float m_fSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fStrength);
        ar.Float(m_fSeconds);
    }
};

struct GAMEPROTO_SC_CORRECTION_Y : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CORRECTION_Y, Check::Off> {
    float m_fHeight = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fHeight);
    }
};

struct PlayerSwitchNotice : GAMEPROTO_SC_COMMON<PlayerSwitchNotice, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bOn = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bOn);
    }
};
using GAMEPROTO_SC_READY_CHARGE_SHOT = PlayerSwitchNotice;
using GAMEPROTO_SC_RES_SPRINT = PlayerSwitchNotice;
using GAMEPROTO_SC_RES_TACKLE_END = PlayerSwitchNotice;
using GAMEPROTO_SC_THROWAXE_MATCH_SET_RAGE_STATE = PlayerSwitchNotice;

/// Passes on what a client has switched, as he has sent it.
struct RelayedSwitchNotice : GAMEPROTO_SC_COMMON<RelayedSwitchNotice, Check::Off> {
    std::array<std::uint8_t, 2> m_nValues{};

    template <class Archive>
    void Fields(Archive& ar) {
        for (std::uint8_t& value : m_nValues) ar.Bits(value, 8);
    }
};
using GAMEPROTO_SC_CHANGE_SLIDINGEFFECT = RelayedSwitchNotice;
using GAMEPROTO_SC_SPECIALWEAPON_LASERSIGHT = RelayedSwitchNotice;
