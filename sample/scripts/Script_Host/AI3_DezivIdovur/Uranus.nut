// The last boss of the canyon. He walks in along the nodes from 1001 to 1026, and fights from where his way ends. Times in
// seconds.

class Uranus {
    RangeGreateAIForExplosionWeapon = 200.0;  // cm
    PainDamageMax = 4000;
    AnglyDamageMax = 7000;

    // How often each attack comes, before and after he has less than OverloadRay_Percent of his health
    HeadLaser_Percent0 = 25;
    HeadLaser_Percent1 = 20;
    Missile_Percent0 = 25;
    Missile_Percent1 = 15;
    OverloadRay_Percent0 = 0;
    OverloadRay_Percent1 = 20;
    Earthquake_Percent0 = 20;
    Earthquake_Percent1 = 15;
    TentacleLaser_Percent0 = 15;
    TentacleLaser_Percent1 = 15;
    Breath_Percent0 = 15;
    Breath_Percent1 = 15;

    // Sweeps from node 3500 to 3501, or from 3502 to 3503
    Beam_Damage = 30;
    Beam_CoolTime = 15;
    Beam_DamageToRideTower = 50;  // the breath's

    // Kills everybody who isn't in one of the event volumes 9 to 24
    OverloadRay_Percent = 25.0;
    OverloadRay_ChageTime = 8;
    OverloadRay_ShotTime = 2;
    OverloadRay_CoolTime = 40;
    OverloadRay_DamageToRideTower = 300;

    TentacleLaser_WaitTime = 1;
    TentacleLaser_HomingTime = 4;
    TentacleLaser_CoolTime = 20;
    TentacleLaser_Damage = 25;
    TentacleLaser_Range = 200;    // cm
    TentacleLaser_Speed = 300.0;  // cm a second

    Missile_CoolTime = 12.0;
    Missile_ChargingTime = 1.5;
    Missile_FlightTime = 2.0;
    Missile_Range = 300.0;  // cm
    Missile_Damage = 25;
    Missile_MaxTarget = 12;
    Missile_Twice_Prob_0 = 0;
    Missile_Twice_Prob_1 = 10;
    Missile_Twice_Prob_2 = 20;
    Missile_Twice_Prob_3 = 40;

    Earthquake_CoolTime = 20.0;
    Earthquake_ChargingTime = 2.0;
    Earthquake_SmashingTime = 1.0;
    Earthquake_DamageTime = 0.5;
    Earthquake_PenaltyTime = 3.0;
    Earthquake_MovePenalty = 0.3;
    Earthquake_Damage = 20;
    Earthquake_DamageToRideTower = 50;

    // At these nodes of his way, and later at the areas 6 to 8, he turns to a node and breathes into up to three volumes.
    ActionBreath_StartNode = "1002,1003,6,7,8";
    ActionBreath_TargetNode1002 = "2040, 0, 0";
    ActionBreath_TargetNode1003 = "2040, 0, 0";
    ActionBreath_TargetNode6 = "2013, 0, 0";
    ActionBreath_TargetNode7 = "2059, 0, 0";
    ActionBreath_TargetNode8 = "2040, 0, 0";
    ActionBreath_KillZone1002 = "8, 0, 0";
    ActionBreath_KillZone1003 = "8, 0, 0";
    ActionBreath_KillZone6 = "6, 0, 0";
    ActionBreath_KillZone7 = "7, 0, 0";
    ActionBreath_KillZone8 = "8, 0, 0";
    ActionBreath_ChargingTime = 3.0;
    ActionBreath_BeforeBreathTime = 0.5;
    ActionBreath_BreathTime = 3.0;
    Breath_CoolTime = 20.0;
    Breath_DamageGap = 1.0;
    Breath_Damage = 10;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 24000, 150.0);
        monster.CollisionRadius = 2.0;
    }
}
