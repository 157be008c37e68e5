// Weapons that take the place of a player's own for a while, and shots that must be charged first.
#pragma once

#include "player/bag.h"
#include "shell/timers.h"

#include <cstdint>

/// Granted by a level of the AI modes. It replaces the primary weapon.
struct LevelWeapon {
    std::uint16_t m_nWeaponId = kNoWeapon;
    WeaponPlace m_nWeapon;
    bool m_bActive = false;
    bool m_bKeep = false;  ///< he is dead, and gets it with his next bag
};

/// Given out by the special-weapon manager.
struct SpecialWeapon {
    std::uint16_t m_nWeaponId = 0;  ///< 0 for none
    int m_nSlot = 0;
    bool m_bRestored = true;
};

/// What a player had in hand before a mode weapon.
struct SavedWeapon {
    WeaponPlace m_nModeWeapon;  ///< that he has got for it
    int m_nWeaponId = -1;
    int m_nTargetSlot = 0;
    int m_nClip = 0;
    int m_nMaxReserve = 0;
    int m_nReserve = 0;
};

/// Points that hits on monsters earn, and the skill that they pay for. It comes with a weapon of its own, the
/// character's `m_nBossSkillWeapon`.
struct BoostState {
    bool m_bActive = false;
    int m_nPoints = 0;  ///< 0 to 10000; 9000 start the skill
    TimeController m_Timer;
};

/// A weapon whose special shot must be charged.
struct ChargeRecord {
    WeaponPlace m_nChargeWeapon;  ///< fires that shot
    float m_fTime = 0;            ///< seconds until it is charged
    bool m_bCharged = false;
    bool m_bPending = true;  ///< the player hasn't been told yet
};
