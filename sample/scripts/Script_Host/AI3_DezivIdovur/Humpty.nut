// It throws at its target, runs people over, and calls skeletons out of the ground, more of them near a SkullTrooper.

class Humpty {
    ForcedAgroDamage = 200.0;  // who has done that much to it becomes its target

    Landing_Damage = 20.0;
    Landing_Range = 5.0;  // metres, like all distances but the last one

    Dash_Probability = 0.7;
    Dash_Interval = 6.0;
    Dash_Damage = 25.0;
    Dash_MinDist = 4.0;
    Dash_MaxDist = 30.0;
    Dash_ReadyTime = 1.0;
    Dash_SpeedRate = 4.0;

    CallSkel_Probability = 0.7;
    CallSkel_Interval = 9.0;
    CallSkel_Count = 2.0;
    Skel_Concurrency = 4;
    SkullTrooper_BoostRange = 1500.0;  // cm
    SkullTrooper_BoostCount = 1;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 1500, 250.0);
        monster.AddWeapon("AI3Weapon", "HumptyArms");
    }
}

class HumptyArms extends AI3_Claws {
    Proj_Angle = 40.0;
    Proj_Speed = 12.0;  // metres a second

    function Init(weapon) { AI3_SetUpThrow(weapon, 0, 17, 15, 20.0, 3.5, 0.7, 1.5); }
}
