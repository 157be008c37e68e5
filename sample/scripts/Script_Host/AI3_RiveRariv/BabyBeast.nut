// It leaps over the middle of the floor, and comes down on whoever is below. Lengths of its leap in whole metres.

BabyBeast_BigleapCoolTime <- 15.0;
BabyBeast_BigleapMoveTime <- 5.0;
BabyBeast_BigleapDamageRange <- 10;
BabyBeast_BigleapDamage <- 40.0;
BabyBeast_BigleapRange <- 15;
BabyBeast_BigleapGroggy <- 4000;
BabyBeast_BigleapGroggyTime <- 3.0;
BabyBeast_BigleapCenterRange <- 20;
BabyBeast_BigleapPercent <- 50.0;

class BabyBeast {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 800, 400.0);
        monster.AddWeapon("AI3Weapon", "BabyBeastClaws");
    }
}

class BabyBeastClaws extends AI3_Claws {
    function Init(weapon) { AI3_SetUpBlow(weapon, 0, 16, 12, 2.5, 0.5, 1.5); }
}
