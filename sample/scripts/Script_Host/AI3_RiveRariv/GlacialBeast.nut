// A boss. Its weapon, its leap, its ball and its ice come on every floor, breath and swing on the hard ones.

class GlacialBeast {
    // The leap, and how much damage brings it down from there
    BigleapCoolTime = 15.0;  // also the ball's
    BigleapMoveTime = 5.0;
    BigleapMoveTimeMin = 2.0;
    BigleapMoveRatio = 0.5;
    BigleapDamageRange = 10;
    BigleapDamage = 50.0;
    BigleapRange = 15;
    BigleapGroggy = 1500;
    BigleapGroggyTime = 3.0;
    BigleapCenterRange = 20;

    // Ice that it bleeds when it is hit in the belly
    IceBloodBorn = 300;
    IceBloodCount = 3;
    IceBloodMaxCount = 20;
    IceBloodLifeTime = 5.0;
    IceBloodRange = 1.5;
    IceBloodDamage = 5;
    IceBloodMinRange = 3;
    IceBloodOffsetRange = 3;

    // The ball, when it has less than so many percent of its health
    SpikeBallCondition = 50.0;
    SpikeBallWaitTime = 3.0;
    SpikeBallSpeed = 600.0;  // cm a second
    SpikeBallHP = 1000;
    SpikeBallDamage = 40.0;
    SpikeBallHitRange = 3.0;
    SpikeBallDamageRange = 5.0;
    SpikeBallTCount = 10;
    SpikeBallTTime = 5.0;
    SpikeBallTRange = 1.5;
    SpikeBallTDamage = 10;

    FrozenBreathCoolTime = 10.0;
    FrozenBreathSearch = 5;
    FrozenBreathTime = 2.0;
    FrozenBreathAngle = 80.0;
    FrozenBreathRange = 15.0;
    FrozenBreathDamage = 30.0;

    SwingPercent = 30.0;
    SwingRange = 6.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 15000, 350.0);
        monster.CollisionRadius = 1.5;
        monster.AddWeapon("GlacialBeastWeapon", "GlacialBeastClaws");
    }
}

// It stands three metres over the floor.
class GlacialBeastClaws extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 15, 6.0, 0.5, 2.0);
        AI3_SetUpBlow(weapon, 1, 8, 20, 6.0, 0.7, 2.5);
    }
}
