// Its blood may stay where it dies, and hurts whoever stands in it.

class FrostSubject {
    IceBlood = 50;  // percent
    IceBloodTime = 5.0;
    IceBloodDamage = 5.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 450, 350.0);
        monster.AddWeapon("AI3Weapon", "FrostSubjectClaws");
    }
}

class FrostSubjectClaws extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 10, 2.0, 0.4, 1.5);
        AI3_SetUpBlow(weapon, 1, 8, 14, 2.0, 0.6, 2.0);
    }
}
