// What a character's life changes. Each life begins with the values that stand here: CCharacter::Respawn assigns them,
// so a new member needs no further step. What a player's life changes besides: player/life.h
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <bitset>
#include <cstdint>

/// On the way out, in kGameTypeEscape.
struct EscapeState {
    bool m_bInRegion = false;
    std::uint32_t m_nTime = 0;  ///< clock when he gets away, ms
    bool m_bEscaped = false;
};

/// What has come of the life so far. It begins anew before anybody hears of the respawn, also in a resumed match.
struct CharacterLifeRecord {
    HOBJECT m_hLastAttacker;                 ///< who killed it or knocked it down last; null after a respawn
    std::bitset<kMaxPlayers> m_setDamagers;  ///< slots of the enemies that hurt it

    float m_fLifeStart = 0;             ///< game time
    std::uint8_t m_nKillStreak = 0;     ///< kills shortly after one another
    std::uint32_t m_nLastKillTime = 0;  ///< clock, ms
    std::uint32_t m_nLifeKills = 0;
    std::uint32_t m_nLifeDamage = 0;  ///< done to others
    std::uint32_t m_nLifeNanoScore = 0;
    int m_nNanoDamageAccum = 0;  ///< done to mutants and not turned into a kill yet
    bool m_bPlantedThisLife = false;
    bool m_bDefusedThisLife = false;
    std::uint8_t m_nSniperZoom = 0;  ///< as his client says; the dead report no end of it

    int m_nNanoParamA = 0;  ///< a mutant's points of growth; A and B by game type
    int m_nNanoParamB = 0;
    bool m_bNanoParamSet = false;  ///< it still grows
};

/// What it is and does for a while. It ends once the respawn is announced, and the new weapons are in place.
struct CharacterLifeStates {
    bool m_bIgnoredByAI = false;  ///< monsters neither choose nor chase it
    bool m_bOnRappel = false;
    bool m_bBossSkillWeapon = false;  ///< that weapon is in play
    bool m_bImmortal = false;         ///< Wave: fights on for a while after a fatal hit
    EscapeState m_tEscape;

    // Mutants, heroes and the human boss.
    bool m_bEveOfDeath = false;  ///< hardly any health left
    bool m_bAbsorbedDeadNano = false;
    std::uint8_t m_nSpecialWeaponLevel = 0;  ///< 0: none
    std::uint8_t m_nAntiNanoShield = 0;      ///< bites that it still wards off
    bool m_bHero = false;
    bool m_bHumanBoss = false;
    int m_nHumanBossKind = 0;
};
