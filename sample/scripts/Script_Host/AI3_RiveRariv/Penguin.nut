// It runs through the hall, and only monsters can hurt it.

class Penguin {
    function Respawn(monster) {
        AI3_SetUpMonster(monster, 250, 400.0);
        monster.StuckLifeTime = 0.0;
    }
}
