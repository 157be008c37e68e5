// The boss of the canyon's third stage. He leaps between places of the level: LightWayPoints from the numbers below on.
// Ranges are metres, times seconds, chances percent, speeds of throws cm a second. A leap's speed is how fast its clock
// runs.

class WesleyLongbill {
    PointCountLeapJump = 6;     // 4500
    PointCountHide = 3;         // 100: he stands two metres behind them, and looks where they look
    PointCountAimShooting = 3;  // 200
    PointCountSettingC4 = 2;    // 300: he leaps to the first one, and plants at the second one
    PelvisHeight = 90.0;        // cm

    Leap_StartJump_Speed = 15;
    SkillLeap_StartJump_Speed = 15;
    Leap_AnimTime_Ready = 0.5;
    Leap_LandDelay = 0.7;
    Leap_Cool = 15.0;  // so long he stays in hiding

    Groggy_Damage = 1500;  // at his head
    Groggy_Time = 4.0;
    Groggy_Cooltime = 20.0;

    // An explosive between the cores. Whoever works on it for four seconds breaks it up.
    SettingC4_RunPriority = 100.0;
    SettingC4_Cooltime = 25.0;
    SettingC4_AnimTime_Ready = 0.5;
    SettingC4_CreateTime = 1.0;
    SettingC4_AnimTime_End = 0.5;
    SettingC4_BoomTime = 7.0;
    SettingC4_BoomRange = 12.0;
    SettingC4_Damage = 40.0;
    SettingC4_DamageToCore = 800.0;

    // With his fist, when somebody comes near
    MeleeAttackDamage = 15;
    MeleeAttackCheckRange = 2.0;
    MeleeAttackSendDamageTime = 0.5;
    MeleeAttackStateTime = 1.2;

    // Gas, which makes slow
    ThrowGasShell_RunPriority = 50.0;
    ThrowGasShell_Cooltime = 20.0;
    GasShell_ThrowMaxRange = 30.0;
    GasShell_ThrowAngle = 30.0;
    GasShell_ThrowSpeed = 1500.0;
    GasShell_CreateTime = 0.7;
    GasShell_TotalStateTime = 1.5;
    GasShell_GasRange = 4.0;
    GasShell_GasLifeime = 8.0;
    GasShell_RangeInCheckHeight = 3.0;
    GasShell_RangeInCheckTime = 0.5;
    GasShell_DownMoveSpeedRate = 50.0;

    // One good shot from afar
    AimShooting_RunPriority = 50.0;
    AimShooting_Cool = 15.0;
    AimShooting_AnimTime_Ready = 0.5;
    AimShooting_AimTime = 2.0;
    AimShooting_SendDamageTime = 0.2;
    AimShooting_AnimTime_Shoot = 0.8;
    AimShooting_Damage = 30;
    AimShooting_AccuracyRate = 80.0;

    // From his hiding place: at those before him, or out of its side at those behind his back
    Hiding_MinimumAveRange = 5.0;
    HidingToRun_RunPriority = 30.0;
    HidingToRun_Cooltime = 10.0;
    Reload_Shoot_Count = 6;
    Reload_AnimTime = 2.0;
    NormalAttack_Angle = 60.0;  // to each side
    NormalAttack_Range = 25.0;
    NormalAttack_AnimTime = 0.6;
    NormalAttack_DamageSendTime = 0.3;
    NormalAttack_Interval = 0.6;
    NormalAttack_Damage = 6;
    NormalAttack_AccuracyRate = 60.0;
    HidingShooting_Range = 30.0;
    HidingShooting_MoveSideRange = 3.0;
    HidingShooting_AnimTime_Ready = 0.5;
    HidingShooting_AnimTime_Shoot = 0.8;
    HidingShooting_AnimTime_End = 0.5;
    HidingShooting_DamageSendTime = 0.4;
    HidingShooting_AttackInterval = 1.8;
    HidingShooting_Damage = 10;
    HidingShooting_AccuracyRate = 70.0;
    HidingThrowGasShell_RunPriority = 30.0;
    HidingThrowGasShell_Cooltime = 15.0;
    HidingThrowGasShell_ThrowAngle = 40.0;
    HidingThrowGasShell_ThrowSpeed = 1500.0;
    HidingThrowGasShell_ThrowPosition_RightValue = 1.0;
    HidingThrowGasShell_ThrowTime = 0.7;
    HidingThrowGasShell_AnimTime = 1.5;

    function Respawn(monster) { AI3_SetUpMonster(monster, 12000, 300.0); }
}
