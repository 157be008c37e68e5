// Small and quick. The one of the bonus stage only hunts the penguin.

class FireSpeedilo {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 300, 600.0);
        monster.AddWeapon("AI3Weapon", "FireSpeediloClaws");
    }
}

class FireSpeediloClaws extends AI3_Claws {
    function Init(weapon) { AI3_SetUpBlow(weapon, 0, 16, 8, 2.0, 0.3, 1.2); }
}

class BonusRoundFireSpeedilo {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 200, 600.0);
        monster.AddWeapon("BonusRoundFireSpeediloWeapon", "BonusRoundFireSpeediloWeapon");
    }
}

class BonusRoundFireSpeediloWeapon extends FireSpeediloClaws {}
