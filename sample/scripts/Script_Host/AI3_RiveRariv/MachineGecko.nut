// It leaps from way point to way point (CargoHelicopter) and shoots from there. The gargoyle calls it.

class MachineGecko {
    JumpInterval = 10.0;
    JumpSpeed = 12.0;  // metres a second

    // When it has taken more than so much damage, each hit drives it away in so many percent of all cases.
    Jump = 30.0;
    JumpDamage = 60.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 150, 0.0);
        monster.AddWeapon("AI3Weapon", "MachineGeckoGun");
    }
}

// Attack 0 is its shot, whose delay is also its speed, in metres a second. Clients see attack 1 when it leaves.
class MachineGeckoGun extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 10, 40.0, 5.0, 6.0);
        AI3_SetUpBlow(weapon, 1, 8, 0, 40.0, 5.0, 6.0);
    }
}
