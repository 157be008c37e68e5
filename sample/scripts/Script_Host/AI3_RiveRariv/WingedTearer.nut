// It comes flying, and claws at whoever is below.

class WingedTearer {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 300, 400.0);
        monster.AddWeapon("AI3Weapon", "WingedTearerClaws");
    }
}

class WingedTearerClaws extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 8, 2.5, 0.4, 1.5);
        AI3_SetUpBlow(weapon, 1, 8, 10, 2.5, 0.5, 2.0);
    }
}
