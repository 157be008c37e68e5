// Heavy. It charges at targets that stand far away. The one of the bonus stage only hunts the penguin.

class MagmaDemolisher {
    Dash_Probability = 0.4;
    Dash_CoolTime = 6.0;
    Dash_MinDistance = 6.0;
    Dash_MaxDistance = 40.0;
    Dash_SpeedRate = 3.0;
    Dash_Damage = 25.0;
    Dash_DamageRadius = 3.0;
    Dash_DamageAngle = 60.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 1200, 300.0);
        monster.AddWeapon("AI3Weapon", "MagmaDemolisherClaws");
    }
}

class MagmaDemolisherClaws extends AI3_Claws {
    function Init(weapon) { AI3_SetUpBlow(weapon, 0, 16, 15, 3.0, 0.5, 2.0); }
}

class BonusRoundMagmaDemolisher extends MagmaDemolisher {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 600, 300.0);
        monster.AddWeapon("BonusRoundMagmaDemolisherWeapon", "BonusRoundMagmaDemolisherWeapon");
    }
}

class BonusRoundMagmaDemolisherWeapon extends MagmaDemolisherClaws {}
