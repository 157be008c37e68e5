// What a kill is: what a dying fighter tells its killer, and what the killer books.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <cstdint>

/// Travels from the victim to its killer, who adds what the kill means to him.
struct KillRecord {
    bool m_bHeadshot = false;
    bool m_bMission = false;  ///< the victim's rank isn't above the killer's: counts for headshot missions
    bool m_bVictimNano = false;
    bool m_bAIVictim = false;
    bool m_bStreak = true;           ///< tagging: continues a streak of kills
    std::int8_t m_nTargetSlot = -1;  ///< place of the weapon in a bag ("TargetSlot"), -1 without a weapon
    std::uint16_t m_nWeaponId = kNoWeapon;
    bool m_bKnifeAttack = false;
    bool m_bVictimSpecialBody = false;  ///< a boss among the mutants
    std::uint16_t m_nDamageType = 0;
    std::uint16_t m_nAttackKind = 0;
    bool m_bVVIPBuff = false;  ///< the weapon has a buff that counts in this game type

    // Not sent.
    HOBJECT m_hVictim;  ///< null after a kill in the time without death
    bool m_bTeamKill = false;
    bool m_bVictimTracked = false;  ///< no experience for this kill
    bool m_bPoints = false;         ///< points for the killer's team in place of one kill
    std::int32_t m_nPoints = 0;

    /// kObjectMessageKill, behind the number.
    template <class Archive>
    void Fields(Archive& ar) {
        MonsterFields(ar);
        ar.Bits(m_nAttackKind, 16);
        ar.Flag(m_bVVIPBuff);
    }
    /// All that a monster's death tells.
    template <class Archive>
    void MonsterFields(Archive& ar) {
        ar.Flag(m_bHeadshot);
        ar.Flag(m_bMission);
        ar.Flag(m_bVictimNano);
        ar.Flag(m_bAIVictim);
        ar.Flag(m_bStreak);
        ar.Bits(m_nTargetSlot, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Flag(m_bKnifeAttack);
        ar.Flag(m_bVictimSpecialBody);
        ar.Bits(m_nDamageType, 16);
    }
    /// All that kObjectMessageKnockDown tells, in the time without death.
    template <class Archive>
    void KnockDownFields(Archive& ar) {
        ar.Flag(m_bHeadshot);
        ar.Flag(m_bMission);
        ar.Bits(m_nTargetSlot, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Flag(m_bKnifeAttack);
    }
};

/// Kills and points that one strike earns its owner from monsters.
struct StrikeKills {
    std::int32_t m_nKills = 0;
    std::int32_t m_nPoints = 0;
};
