// All kinds of damage. Clients, scripts and tables know them by number; 0 is damage of no special kind.
// Some numbers stand for different things in different modes or directions. Each of those has its own name here.
#pragma once

#include <cstdint>

enum DamageType : std::int32_t {
    kDamageShot = 1,            ///< counts as a landed shot; armour, water and hit sounds play a part
    kDamageMelee = 2,           ///< blades, claws and blows
    kDamagePassedOn = 3,        ///< to a monster by a linked one or a skill; no last skill answers it
    kDamageCrushed = 3,         ///< a monster in a line, by a grinder
    kDamageLost = 3,            ///< a bot that finds no way back into the level
    kDamageOwnWounds = 3,       ///< a soldier who has lain too long
    kDamageExplosion = 4,       ///< the last one that armour and shields lower
    kDamageFlash = 5,           ///< the amount is a percentage, health isn't touched
    kDamageLanding = 6,         ///< from a jump or a fall
    kDamageMonsterBlast = 7,    ///< as clients report it against monsters; becomes an explosion
    kDamageSpiderZone = 7,      ///< who stands too near to the spider
    kDamageWeakPoint = 7,       ///< a boss whose weak point breaks
    kDamageFromPart = 8,        ///< passed on by a part of a monster
    kDamageChainRun = 9,        ///< a run of equal monsters is resolved: their attribute acts
    kDamageLineEnd = 10,        ///< a monster at the end of its line; earns nothing
    kDamageFromWalker = 11,     ///< to players, when a monster in a line has got through
    kDamageElectric = 12,       ///< a monster's shock
    kDamageCollision = 12,      ///< a racer has run into a monster
    kDamageFall = 13,           ///< also into water, and by damage sites
    kDamageEnergyRelease = 13,  ///< a kill that uses up stolen energy
    kDamageOverTime = 14,       ///< Wave: burning and the like
    kDamageCardShot = 15,       ///< Wave: of a Hunter or Shock card
    kDamageWarHead = 15,        ///< Wave: of a strike
    kDamageTowerShot = 16,
    kDamageAirStrike = 17,  ///< an explosion too
    kDamageSoldierShot = 18,
    kDamageMortar = 19,
    kDamageTechCard = 20,             ///< Wave: as clients report a card's shot
    kDamageRocket = 20,               ///< of those who fight with rockets only
    kDamageSoldierShotOnShield = 21,  ///< does no harm, like the next one
    kDamageTowerShotOnShield = 22,
    kDamageBody = 23,           ///< a player has run into a monster
    kDamageRoundKick = 24,      ///< throws a monster back
    kDamageSpecialWeapon = 25,  ///< the weapon's record says what else it does to a monster
    kDamageShell = 26,          ///< of weapons whose "SubType" is kShellType
    kDamageSlowDown = 26,       ///< takes no health
    kDamageDeadlyBody = 27,     ///< as kDamageBody, on a monster that has no rule
    kDamageFirstBarrier = 28,   ///< and the next four: each breaks the barrier of its stage
    kDamageLastBarrier = 32,
    kDamageChain = 33,         ///< a monster's chain kills it
    kDamageBarrierStage = 34,  ///< so does the end of its barrier
    kDamageStun = 35,          ///< who is run over or stunned; takes a special weapon away
    kDamageCutNeck = 36,       ///< by the assassin
    kDamageFire = 37,          ///< of the fire cannon
    kDamageKick = 39,          ///< a player's kick
    kDamageBrokenNeck = 40,    ///< counts as three kills
    kDamageUnbooked = 41,      ///< earns nobody a share of the kill
    kDamageJoker = 42,         ///< Wave: of a Joker card, which sets the amount
    kDamageReflected = 43,     ///< sent back by an accessory
    kDamageLightning = 44,     ///< ends a trooper's force field
    kDamageChildCall = 45,     ///< makes a mother call her children
    kDamageSuicide = 46,       ///< without a killer it gives the other team a round win
    kDamageMonsterSkill = 47,  ///< tower and canyon: beams, breath, what monsters throw and leave on the ground
    kDamageUnscaled = 48,      ///< the match itself hurts a monster
};
