// What a player's life changes. Each life begins with the values that stand here: CPlayerObj::Respawn assigns them, so
// a new member needs no further step. That comes late, once his client knows of the respawn and has heard of his
// weapons. What every character's life changes: character/life.h
#pragma once

#include "equipment/weapon_place.h"
#include "player/carry.h"

#include <cstdint>
#include <vector>

/// Clocks are in ms, other times in seconds.
struct PlayerLife {
    // Between him and his client.
    bool m_bRespawnAck = false;
    bool m_bTransformAllowed = false;  ///< once for each acknowledged respawn
    bool m_bHackReported = false;
    int m_nRuleCheckMisses = 0;
    bool m_bDecision = false;  ///< votes for the next round

    // Where he sits, and what carries him.
    bool m_bMounted = false;  ///< at a mounted weapon
    Carry m_Carry;            ///< the level does
    Carry m_Push;             ///< of a blow

    // His weapons.
    std::vector<std::uint16_t> m_PickedWeaponIds;
    bool m_bReloadRunning = false;  ///< of one that reloads in steps
    bool m_bReloadToConfirm = false;
    bool m_bReloadConfirmed = false;
    bool m_bMotionChanged = false;
    float m_fMotionTime = 0;
    WeaponPlace m_nChargeWeapon;  ///< of the weapon in hand: fires its charged shot
    bool m_bCharging = false;     ///< a scanned weapon: `m_fChargeTime` counts in place of the records
    float m_fChargeTime = 0;

    // His throws and launches.
    bool m_bSubWeaponPermit = false;           ///< one launch is granted
    std::uint32_t m_nLastSubWeaponLaunch = 0;  ///< clock
    int m_nBurstCount = 0;
    bool m_bBurstLock = false;
    std::uint32_t m_nLastAxeThrow = 0;  ///< clock

    // Items and supplies.
    bool m_bFuncItemUsed = false;
    bool m_bFuncItemApplied = false;
    float m_fFuncItemTime = 0;             ///< since the effect began
    std::uint32_t m_nLastSupply = 0;       ///< clock; 0 before the first
    std::uint32_t m_nSupplySiteStart = 0;  ///< clock; 0 while he uses none
    int m_nCompensationReloads = 0;        ///< owed in the AI modes

    // Skills.
    bool m_bRoundKick = false;                 ///< runs; nothing hurts him
    bool m_bSkillWeapon = false;               ///< kWeaponSkill, for `CheckSkillWeaponTime`
    std::uint32_t m_nSkillWeaponStart = 0;     ///< clock
    std::uint32_t m_nSkillWeaponDuration = 0;  ///< ms
    std::uint32_t m_nLastThrownSkill = 0;      ///< clock; 0 before the first
    bool m_bTransformSkill = false;
    float m_fTransformSkillTime = 0;

    int m_nLifeGhostKills = 0;  ///< kGameTypeGhostElimination and kGameTypeGhostInjection
};
