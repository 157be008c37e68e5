// It waits, strikes, throws a charge and runs away.

class Blaster {
    AttackReadyTime = 1.5;
    FleeReadyTime = 0.8;
    FleeTime = 3.0;
    FleeDistance = 1200.0;  // cm from the middle of the floor

    // The charge
    ThrowSpeed = 15.0;  // metres a second
    ThrowAngle = 30.0;
    ExplodeTimer = 1.5;
    Damage = 30.0;
    DamageRange = 4.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 500, 400.0);
        monster.AddWeapon("AI3Weapon", "BlasterClaws");
    }
}

class BlasterClaws extends AI3_Claws {
    function Init(weapon) { AI3_SetUpBlow(weapon, 0, 16, 10, 8.0, 0.5, 2.0); }
}
