// What clients are told of the defences that a level has: towers, places where players pay fuel, stage doors. None of
// these has a header or a check byte. The state of fence and tower stands in protocol/ai_rounds.h.
#pragma once

#include "data/weapon_ids.h"
#include "protocol/message_class.h"

#include <array>

// ---- Towers. The tower is the object that carries one, on the Shipyard map the core.

/// A player has taken it.
struct GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK, Check::Off> {
    HOBJECT m_hTower, m_hRider;
    float m_fAttackInterval = 0;  ///< seconds
    float m_fLeftRightLimit = 0;  ///< radians, as the next one: how far he can turn it
    float m_fTopDownLimit = 0;
    float m_fTurn = 2;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTower);
        ar.Object(m_hRider);
        ar.Float(m_fAttackInterval);
        ar.Float(m_fLeftRightLimit);
        ar.Float(m_fTopDownLimit);
        ar.Float(m_fTurn);
    }
};

struct GAMEPROTO_SC_AI2MODE_DEFENCETOWER_FIRE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCETOWER_FIRE, Check::Off> {
    HOBJECT m_hTower, m_hRider;
    LTVector m_vPoint;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTower);
        ar.Object(m_hRider);
        ar.Raw(m_vPoint);
    }
};

/// The same message from a tower that aims for itself.
struct AutoTowerFire : GAMEPROTO_SC_COMMON<AutoTowerFire, Check::Off> {
    HOBJECT m_hTower;
    std::int32_t m_nWeaponId = kTowerGun;
    std::int32_t m_nTarget = -1;  ///< AI index

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTower);
        ar.Bits(m_nWeaponId, 32);
        ar.Bits(m_nTarget, 32);
    }
};

struct GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_ACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_ACK, Check::Off> {
    HOBJECT m_hTower, m_hRider;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTower);
        ar.Object(m_hRider);
    }
};

struct GAMEPROTO_SC_AI2MODE_DEFENCETOWER_CHANGESTATE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCETOWER_CHANGESTATE, Check::Off> {
    HOBJECT m_hTower;
    std::uint8_t m_nState = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTower);
        ar.Bits(m_nState, 8);
    }
};

/// The same message on the Shipyard map.
struct ShipyardTowerState : GAMEPROTO_SC_COMMON<ShipyardTowerState, Check::Off> {
    HOBJECT m_hTower;
    std::uint8_t m_nState = 0;
    float m_fOperatingTime = 0;  ///< seconds
    bool m_bAimsItself = false;
    std::uint8_t m_nPlayer = kNoPlayer;  ///< who has started it; only there if it aims for itself

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTower);
        ar.Bits(m_nState, 8);
        ar.Float(m_fOperatingTime);
        ar.Flag(m_bAimsItself);
        if (m_bAimsItself) ar.Bits(m_nPlayer, 8);
    }
};

struct GAMEPROTO_SC_AI2MODE_SHIPYARD_DEFENCETOWER_TARGETING
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_SHIPYARD_DEFENCETOWER_TARGETING, Check::Off> {
    std::int32_t m_nTarget = -1;  ///< AI index
    bool m_bSameAsBefore = false;
    float m_fAttackInterval = 0;  ///< seconds

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTarget, 32);
        ar.Flag(m_bSameAsBefore);
        ar.Float(m_fAttackInterval);
    }
};

// ---- Places where players pay fuel

struct GAMEPROTO_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH, Check::Off> {
    HOBJECT m_hArea;
    std::int32_t m_nPrice = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hArea);
        ar.Bits(m_nPrice, 32);
    }
};

struct GAMEPROTO_SC_AI2MODE_FUEL_CHARGE_AREA_UNTOUCH
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_FUEL_CHARGE_AREA_UNTOUCH, Check::Off> {
    HOBJECT m_hArea;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hArea);
    }
};

// ---- Stage doors

struct GAMEPROTO_SC_AI2MODESHIPYARD_STAGEDOORINFO
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODESHIPYARD_STAGEDOORINFO, Check::Off> {
    struct Door {
        HOBJECT m_hObject;
        LTVector m_vClosed;  ///< where it stands while it is closed
    };
    std::array<Door, 4> m_Doors;

    template <class Archive>
    void Fields(Archive& ar) {
        for (Door& door : m_Doors) {
            ar.Object(door.m_hObject);
            ar.Raw(door.m_vClosed);
        }
    }
};
