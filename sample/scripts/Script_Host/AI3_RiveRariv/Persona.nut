// A boss. It throws bottles and grenades and breathes fire; on hard floors it also strikes from the middle, and gets into
// a rage. Whoever hurts it while it draws breath may stun it.

class Persona {
    Groggy_Difficulty = 0;
    Groggy_Probability = 1.0;
    Groggy_Duration = 6.0;
    Groggy_CoolTime = 20.0;
    Groggy_DamageToStart = 1000.0;

    DragonStrike_Difficulty = 0;
    DragonStrike_Probability = 0.5;
    DragonStrike_Duration = 12.0;
    DragonStrike_CoolTime = 25.0;
    DragonStrike_ReadyTime = 1.0;
    DragonStrike_Damage = 50.0;
    DragonStrike_DamageRange = 12.0;  // metres, as all ranges and speeds

    Adrenalin_Difficulty = 0;
    Adrenalin_Probability = 0.5;
    Adrenalin_Duration = 10.0;
    Adrenalin_CoolTime = 30.0;
    Adrenalin_ReadyTime = 1.5;
    Adrenalin_DamageRate = 1.5;
    Adrenalin_SpeedRate = 1.5;

    FireBottle_Difficulty = 0;
    FireBottle_Probability = 0.7;
    FireBottle_Duration = 4.0;
    FireBottle_CoolTime = 15.0;
    FireBottle_ReadyTime = 1.0;
    FireBottle_ThrowSpeed = 12.0;
    FireBottle_ThrowAngle = 45.0;
    FireBottle_Damage = 6.0;
    FireBottle_FieldTime = 10.0;

    SpitFire_Difficulty = 0;
    SpitFire_Probability = 0.7;
    SpitFire_Duration = 7.0;
    SpitFire_CoolTime = 12.0;
    SpitFire_ReadyTime = 2.0;
    SpitFire_SpitTime = 3.0;
    SpitFire_Range = 12.0;
    SpitFire_RangeAngle = 60.0;
    SpitFire_FirstDamage = 20.0;
    SpitFire_ContinualDamage = 10.0;

    Grenade_Difficulty = 0;
    Grenade_Probability = 0.7;
    Grenade_Duration = 3.0;
    Grenade_CoolTime = 8.0;
    Grenade_ReadyTime = 1.0;
    Grenade_ThrowSpeed = 15.0;
    Grenade_ThrowAngle = 40.0;
    Grenade_Damage = 35.0;
    Grenade_DamageRange = 5.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 8000, 300.0);
        monster.CollisionRadius = 1.0;
        monster.AddWeapon("PersonaWeapon", "PersonaWeapon");
    }
}

class PersonaWeapon extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 15, 4.0, 0.5, 2.0);
        AI3_SetUpBlow(weapon, 1, 8, 20, 4.0, 0.7, 2.5);
    }
}
