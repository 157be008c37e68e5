// Apart from the precompiled headers, so that one more kind builds only who asks for kinds.
#pragma once

/// The variant of a map within its game type ("MapRuleSubType").
enum MapKind : int {
    kMapKindHumanBoss = 5,
    kMapKindRocketAndKnife = 6,
    kMapKindOneWay = 7,
    kMapKindGhostElimination = 8,
    kMapKindRacing = 9,
    kMapKindKillsOnly = 10,  ///< whoever dies comes back, and teams count kills
    kMapKindNoDeathTime = 11,
    kMapKindSoccer = 12,
    kMapKindBossArena = 13,
    kMapKindNeckAttack = 14,
    kMapKindBrokenStation = 15,  ///< defence map
    kMapKindGrenadeAndKnife = 16,
    kMapKindShipyard = 18,    ///< defence map
    kMapKindBattleShip = 19,  ///< defence map
    kMapKindCanyon = 21,
    kMapKindSpy = 1001,
};
