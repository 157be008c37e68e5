// A boss. Waves and minions come on every floor, the eye beam and the attack from the air on the hard ones. All cool
// times only count while it uses no skill.

class MachineGargoyle {
    // Waves of energy, in a series and alone. Lengths in cm, to each side of the middle.
    ConEWCoolTime = 17.0;
    EWCoolTime = 7.0;
    ConWaveCount = 3;
    HighWaveSpeed = 1500;
    LowWaveSpeed = 1200;
    EnergyWaveDamage = 20;
    EnergyWaveSize = 300;
    EnergyWaveDepth = 30;

    // Bots, which come while it sits on its perch and takes so many percent of all damage
    CallBotCoolTime = 23.0;
    CallBotCount = 2;
    CallBotRespawnGroup = 1;
    CallBotResInterval = 3.0;
    CallBotDefenceUp = 30;
    CallBotDefenceUpTime = 2.0;

    CallMachineGeckoCoolTime = 13.0;
    CallMachineGeckoCount = 2;
    CallMachineGeckoMax = 4;
    CallMachineGeckoRespawnGroup = 0;

    // The beam, for targets that are at least so many metres away
    EyeBeamCoolTime = 11.0;
    EyeBeamRange = 5;
    EyeBeamTargetSpeed = 400.0;  // cm a second
    EyeBeamDamage = 40;
    EyeBeamDamageRange = 2;

    FlyingAttackDamage = 40.0;

    function Respawn(monster) {
        AI3_SetUpMonster(monster, 12000, 350.0);
        monster.CollisionRadius = 1.2;
        monster.AddWeapon("AI3Weapon", "MachineGargoyleClaws");
    }
}

class MachineGargoyleClaws extends AI3_Claws {
    function Init(weapon) {
        AI3_SetUpBlow(weapon, 0, 16, 15, 3.0, 0.5, 2.0);
        AI3_SetUpBlow(weapon, 1, 8, 20, 3.0, 0.7, 2.5);
    }
}
