// It blows itself up beside its target.

class ExploBot {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 250, 500.0);
        monster.AddWeapon("AI3Weapon", "ExploBotBomb");
    }
}

class ExploBotBomb extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 40, 2.5, 1.0, 3.0);
        weapon.SetDamageRange(0, 5.0);
    }
}
