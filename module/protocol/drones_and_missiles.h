// What clients are told of the drones, launchers and missiles of tower and canyon, and what they say of the missiles.
// None of these has a header or a check byte.
#pragma once

#include "data/weapon_ids.h"
#include "protocol/defence_weapons.h"

using GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_FIRE = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE;

struct GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_FIRE_STOP
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_FIRE_STOP, Check::Off> {
    HOBJECT m_hDrone;
    std::uint8_t m_nOwner = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hDrone);
        ar.Bits(m_nOwner, 8);
    }
};

struct GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_CHANGE_STATE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_CHANGE_STATE, Check::Off> {
    HOBJECT m_hDrone;
    std::uint8_t m_nOwner = kNoPlayer;
    std::int32_t m_nState = 0;  ///< CAIDefenceWeapon_DroneNewController::State

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hDrone);
        ar.Bits(m_nOwner, 8);
        ar.Bits(m_nState, 32);
    }
};

struct GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_WARP
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_WARP, Check::Off> {
    HOBJECT m_hDrone;
    std::uint8_t m_nOwner = kNoPlayer;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hDrone);
        ar.Bits(m_nOwner, 8);
        ar.Raw(m_vPosition);
    }
};

struct GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_TARGETING
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_TARGETING, Check::Off> {
    HOBJECT m_hLauncher;
    std::int32_t m_nTarget = -1;  ///< AI index
    bool m_bAgain = false;        ///< its last shot went there, too
    float m_fInterval = 0;        ///< seconds from shot to shot

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hLauncher);
        ar.Bits(m_nTarget, 32);
        ar.Flag(m_bAgain);
        ar.Float(m_fInterval);
    }
};

struct GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_FIRE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_FIRE, Check::Off> {
    HOBJECT m_hLauncher;
    std::int32_t m_nShot = kTowerGun;  ///< what clients show; there is only this one
    std::int32_t m_nTarget = -1;       ///< AI index

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hLauncher);
        ar.Bits(m_nShot, 32);
        ar.Bits(m_nTarget, 32);
    }
};

/// A point that a missile passes between its start and its target.
struct MissileMidPoint {
    float m_fRatio = 0;  ///< of the way from start to target; 0 or less: from the start, as it was turned there
    float m_fRight = 0, m_fUp = 0;
    float m_fForward = 0;  ///< only from the start

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fRatio);
        ar.Float(m_fRight);
        ar.Float(m_fUp);
        ar.Float(m_fForward);
    }
};

/// What a kind of missile is like, from the scripts.
struct MissileKind {
    float m_fHeightScale = 0, m_fScale = 0;  ///< for clients alone
    float m_fSeconds = 0;                    ///< of flight for each cm of the straight way
    float m_fLeastSeconds = 0, m_fMostSeconds = 0;
    MessageList<MissileMidPoint, 10> m_MidPoints;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fHeightScale);
        ar.Float(m_fScale);
        ar.Float(m_fSeconds);
        ar.Float(m_fLeastSeconds);
        ar.Float(m_fMostSeconds);
        ar.List(m_MidPoints, 32);
    }
};

/// Clients fly it.
struct GAMEPROTO_SC_AIMODE_MISSILE_SHOOT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_MISSILE_SHOOT, Check::Off> {
    HOBJECT m_hMissile;
    std::int32_t m_nType = 0;
    std::uint8_t m_nOwner = kNoPlayer;
    LTVector m_vStart, m_vTarget;
    LTRotation m_rRotation;
    MissileKind m_Kind;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_hMissile.id, 32);
        ar.Bits(m_nType, 32);
        ar.Bits(m_nOwner, 8);
        ar.Raw(m_vStart);
        ar.Raw(m_vTarget);
        ar.Raw(m_rRotation);
        m_Kind.Fields(ar);
    }
};

/// Where its owner's client has seen it hit.
struct GAMEPROTO_CS_AIMODE_MISSILE_BOOM : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AIMODE_MISSILE_BOOM, Check::Off> {
    HOBJECT m_hMissile;
    std::uint8_t m_nUnused8 = 0;
    std::uint32_t m_nUnused32 = 0;
    LTVector m_vPoint;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_hMissile.id, 32);
        ar.Bits(m_nUnused8, 8);
        ar.Bits(m_nUnused32, 32);
        ar.Raw(m_vPoint);
    }
};
