// The shop of the defence maps. Nothing here keeps state.
#pragma once

/// To which map the class of a player belongs.
enum DefenceMode : int {
    kModeBrokenStation = 0,
    kModeShipyard = 1,
    kModeBattleShip = 2,
    kModeTower = 3,
    kModeCanyon = 4,
};

/// What players place in the level, throw or call. Clients know the numbers.
enum DefenceWeaponKind : int {
    kDefenceSentryGun = 0,
    kDefenceAutoClaymore = 1,
    kDefenceAirStrike = 2,
    kDefencePlasmaShocker = 3,
    kDefenceHealingBase = 4,
    kDefenceRideTower = 5,
    kDefenceLightningRod = 6,
    kDefenceDrone = 7,
    kDefenceGradeLauncher = 8,
    kDefenceCashDrone = 9,
    kDefenceSpikeMissile = 10,
    kDefenceClaymore = 12,
    kDefenceNone = 14,
};

/// What the shop sells: a weapon of a certain grade, or a higher grade for the one that stands. Messages call it the
/// category. The last code of a kind serves all higher grades.
enum ShopCode : int {
    kShopSentryGun = 0,
    kShopLastSentryGun = 6,
    kShopSentryUpgrade = 7,
    kShopLastSentryUpgrade = 13,
    kShopClaymore = 14,
    kShopAirStrike = 15,
    kShopShocker = 16,
    kShopLastShocker = 18,
    kShopShockerUpgrade = 19,
    kShopLastShockerUpgrade = 21,
    kShopHealingBase = 22,
    kShopRideTower = 23,
    kShopLightningRod = 24,
    kShopNothing = 25,
};
constexpr bool IsShopUpgrade(int code) {
    return (code >= kShopSentryUpgrade && code <= kShopLastSentryUpgrade) ||
           (code >= kShopShockerUpgrade && code <= kShopLastShockerUpgrade);
}

/// Whose prices count (GetDefenceCodeRate).
enum ShopPrices : int { kUsualPrices = 10, kShipyardPrices = 11, kBattleShipPrices = 12 };

/// `mode` and `unlocked` are settings of the buyer, `grade` that of the weapon; `owned`: he has one of the kind.
int SelectDefenceCode(int mode, bool unlocked, int kind, int grade, bool owned);
int GetDefenceCodeKind(int code);
/// Price in percent, 0 for no code. `placed`: how many of the kind he has in the level.
int GetDefenceCodeRate(int code, int placed, int prices);
int GetDefenceMultiplier(int mode, int kind);                ///< how many of a kind a player may have
int GetDefenceTypeValue(int mode, bool unlocked, int kind);  ///< highest grade
int MapDropBoxKind(int kind);                                ///< -1 for none
