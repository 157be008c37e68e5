// The drone that runs to the core, and bursts when it is shot on the way. Range in metres.

BattleShipHarpoonDrone_BoomRange <- 6.0;
BattleShipHarpoonDrone_BoomDamage_ToPlayer <- 35.0;
BattleShipHarpoonDrone_BoomDamage_ToAI <- 50.0;
BattleShipHarpoonDrone_BoomDamage_ToDefenceWeapon <- 30.0;
