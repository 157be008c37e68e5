// What monsters of tower and canyon have in common. Each kind is a class of scripts: the server calls its "Respawn" with
// the monster whenever one comes, and "Init" of its weapon's class. Lengths in metres, times in seconds, speeds in cm.

function AI3_SetUpMonster(monster, health, speed) {
    monster.HP = health;
    monster.Speed = speed;
    monster.SearchInterval = 1.0;
    monster.SearchRange = 60.0;
    monster.SearchRangeAngle = 360.0;
    monster.CollisionRadius = 0.6;
    monster.AttributeType = 1;
    monster.SetAgroType(AgroType.NEAR, AgroType.MOST_DAMAGE, true);
}
