// Who comes in the canyon. The first stage is over when its mission is, the second one with its last monster, and the
// others with their boss.

AI3_MonsterRows.CanyonGuard <- 247;
AI3_MonsterRows.CanyonLord <- 249;

function AI3DezivIdovur_AddMonsters(rows) {
    local add = AI3_AddRow;
    add(rows, 1, 0, 0.0, 3.0, 4, {FireSpeedilo = 10, Frostbite = 2});
    add(rows, 2, 1, 0.0, 3.0, 4, {MagmaDemolisher = 2, FrostSubject = 2, FireSpeedilo = 4});
    add(rows, 3, 2, 0.0, 0.0, 1, {CanyonGuard = 1});
    add(rows, 3, 2, 5.0, 5.0, 2, {FireSpeedilo = 6});
    add(rows, 4, 3, 0.0, 0.0, 1, {CanyonLord = 1});
    add(rows, 4, 3, 10.0, 10.0, 1, {FireSpeedilo = 3});
}

// The bosses. They have no great skills yet.
class CanyonGuard {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 1500, 300.0);
        monster.AddWeapon("AI3Weapon", "MagmaDemolisherClaws");
    }
}

class CanyonLord {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 1500, 300.0);
        monster.AddWeapon("AI3Weapon", "MagmaDemolisherClaws");
    }
}
