// It strikes at who is near. When that leads to nothing, it fires: the place that its shots hit wanders to its target.

class HauntedTrooper {
    ForcedAgroDamage = 100.0;  // who has done that much to it becomes its target

    Melee_Range = 8.0;  // metres
    Melee_TimeOut = 4.0;

    Gun_CoolTime = 8.0;
    Gun_PrepareDuration = 1.0;
    Gun_FireDuration = 4.0;
    Gun_HitInterval = 0.5;
    Gun_DamageRange = 150.0;      // cm around the place
    Gun_FireTargetSpeed = 900.0;  // cm a second

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 400, 350.0);
        monster.AddWeapon("AI3Weapon", "HauntedTrooperArms");
    }
}

class HauntedTrooperArms extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 10, 2.5, 0.4, 1.5);
        AI3_SetUpBlow(weapon, 1, 8, 14, 2.5, 0.6, 2.0);
        weapon.SetFireDamageAmount(2, 8);  // the gun
        weapon.SetFireRange(2, 30.0);
    }
}
