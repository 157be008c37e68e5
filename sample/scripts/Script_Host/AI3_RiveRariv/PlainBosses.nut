// The bosses of the tower, as long as they have no scripts of their own: strong, but without skills.

class AI3_PlainBoss {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 4000, 350.0);
        monster.AddWeapon("AI3Weapon", "AI3_PlainBossClaws");
    }
}

class AI3_PlainBossClaws extends AI3_Claws {
    function Init(weapon) { AI3_SetUpBlow(weapon, 0, 16, 20, 3.0, 0.5, 2.0); }
}

class Persona extends AI3_PlainBoss {}
