// It leaps aside when it is shot from far away.

class Frostbite {
    Avoid = 60;            // percent
    AvoidDamage = 80;
    AvoidDist = 600;       // cm, like the next one
    AvoidMoveDist = 400;
    AvoidSpeed = 10.0;
    AvoidJumpHeight = 30.0;  // degrees

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 500, 400.0);
        monster.AddWeapon("AI3Weapon", "FrostbiteClaws");
    }
}

class FrostbiteClaws extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 10, 2.0, 0.4, 1.5);
        AI3_SetUpBlow(weapon, 1, 8, 14, 2.0, 0.6, 2.0);
    }
}
