// It leaps from way point to way point (CargoHelicopter) and shoots from there. The gargoyle calls it.

class MachineGecko {
    JumpInterval = 6.0;
    JumpSpeed = 12.0;  // metres a second

    // When it has taken more than so much damage, each hit drives it away in so many percent of all cases.
    Jump = 30.0;
    JumpDamage = 60.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 150, 0.0);
        monster.AddWeapon("AI3Weapon", "MachineGeckoGun");
    }
}

// Attack 0 says when it shoots, 1 how: the delay is the speed of the shot, in metres a second.
class MachineGeckoGun extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 0, 40.0, 0.5, 3.0);
        AI3_SetUpBlow(weapon, 1, 8, 10, 40.0, 15.0, 3.0);
    }
}
