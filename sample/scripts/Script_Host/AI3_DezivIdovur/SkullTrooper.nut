// It strikes at who is near, and lobs shots at the others. When it is hit, it may raise its shield and run.

class SkullTrooper {
    ForcedAgroDamage = 100.0;  // who has done that much to it becomes its target

    Melee_Range = 8.0;  // metres
    Melee_TimeOut = 4.0;
    Melee_GunProbability = 0.2;
    Gun_CoolTime = 6.0;

    Shield_Probability = 0.1;
    Shield_DamageRate = 0.3;
    Shield_SpeedRate = 1.5;
    Shield_Duration = 3.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 600, 350.0);
        monster.AddWeapon("AI3Weapon", "SkullTrooperArms");
    }
}

class SkullTrooperArms extends AI3_Claws {
    Proj_Angle = 30.0;
    Proj_Speed = 15.0;  // metres a second

    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 12, 2.5, 0.4, 1.5);
        AI3_SetUpThrow(weapon, 1, 17, 15, 30.0, 3.0, 0.7, 2.0);
    }
}
