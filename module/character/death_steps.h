// The steps of a death that have sources of their own. Only for these, for fatal hits and for the deaths of monsters.
#pragma once

#include "character/character.h"
#include "protocol/object_messages.h"

struct GAMEPROTO_SC_PLAYERDIE;

/// Who dies, and of what.
struct DeathCase {
    CCharacter& m_Victim;
    CCharacter* m_pKiller;  ///< null when it wasn't another fighter or the victim himself
    const DeathBlow& m_Blow;
    int m_nUserNumber;                             ///< of the victim, -1 without a user
    bool m_bWasMutant = m_Victim.m_bNano;          ///< in some game types the death makes one of him
    bool m_bWasFuryGhost = m_Victim.m_bFuryGhost;  ///< or changes his side

    bool IsHeadshot() const { return m_pKiller && IsHeadNode(m_Blow.m_nHitNode); }
    bool IsSuicide() const { return m_pKiller == &m_Victim; }
    bool IsByEnemy() const;
    bool IsByBomb() const;  ///< counts also after the round
    bool IsInRound() const;
    std::uint8_t GetKillerSlot() const;  ///< kNoPlayer when nobody else did it
};

/// What a fatal hit tells the dying. `damage` is what it has come to; the weapon may be null. Body: death.cpp
DeathBlow MakeDeathBlow(const DamageStruct& hit, const WeaponBute* weapon, std::int32_t damage);

// death_weapons.cpp

void KeepItemAmmo(CCharacter& victim);  ///< AI modes: for the next life or round
void GiveUpWeapons(CCharacter& victim);
/// Where he is, unless he falls out of the level: nobody could fetch it there.
LTVector FindPlaceForBomb(CCharacter& carrier, const CWeapon& bomb);

// death_books.cpp

/// Books the death and tells the killer. True when it reaches the goal of the match.
bool BookDeath(const DeathCase& death);
void BookDeathExperience(const DeathCase& death);
void TellKiller(const DeathCase& death, ObjectMessage number);  ///< of a death or of a knock-down
void GivePointToOtherTeam(const CCharacter& victim);

// death_notice.cpp

/// An item may give the killer rounds for a head kill with his own gun: he gets them here.
bool EarnsAmmo(CCharacter& killer, const DeathBlow& blow);
/// What the clients are told, and the small books that go with it.
GAMEPROTO_SC_PLAYERDIE MakeDeathNotice(const DeathCase& death, bool decisive);
/// The part that a death has in common with a knock-down in the time without death. It uses up the killer's
/// achievements.
void DescribeKill(GAMEPROTO_SC_PLAYERDIE& notice, const DeathCase& death, bool decisive);
