// It comes out of the ground, runs at its target and blows itself up beside it.

class HollowSkel {
    Suicide_Range = 4.0;  // metres
    Suicide_Damage = 25.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 150, 500.0);
        monster.AddWeapon("AI3Weapon", "HollowSkelClaws");
    }
}

// It never strikes: so near it has to get.
class HollowSkelClaws extends AI3_Claws {
    function Init(weapon) { AI3_SetUpBlow(weapon, 0, 16, 0, 2.0, 0.5, 2.0); }
}
