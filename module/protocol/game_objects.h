// What clients are told to make by MSG_SC_GAMEOBJECT_CREATE, which begins with the kind in 16 bits.
#pragma once

#include <cstdint>

/// Named like the classes of the objects.
enum GameObjectKind : std::uint16_t {
    kObjectModel = 5,  ///< of the level: WorldActObject
    kObjectProjectile = 7,

    // Defence maps.
    kObjectDefenceWeapon = 8,
    kObjectDefenceTower = 9,
    kObjectDefenceFence = 10,
    kObjectFuelChargeArea = 11,
    kObjectBubble = 12,
    kObjectEliteEnergySpeaterProjectile = 14,
    kObjectMortarBotProjectile = 15,
    kObjectMotherCrawlerChild = 16,
    kObjectMotherCrawlerUpFloor = 17,

    // Tower and canyon.
    kObjectSpikeBall = 18,
    kObjectPersonaGrenade = 19,
    kObjectPersonaFireBottle = 20,
    kObjectThrowableC4 = 21,
    kObjectMachineGeckoProjectile = 23,
    kObjectLongbillC4 = 26,
    kObjectLongbillGasShell = 27,
    kObjectLongbillGasSmoke = 28,
    kObjectHumptySkel = 29,
    kObjectHumptyWeapon = 30,
    kObjectSkullTrooperProjectile = 31,
    kObjectFirstWallCore = 32,
    kObjectSecondWallCore = 33,
};
