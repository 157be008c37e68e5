// Mission cards: what holds for each kind as long as its own script, which is loaded later, says nothing else.

foreach (name in ["Default", "Grenade", "Throwbomb", "Specialaction", "Mate", "C4Defuse", "ThrowAxe", "GetItem",
                  "ShootFixedTarget", "ShootFloatTarget", "DeathJump", "RockPaperScissors", "SpeedSpecialAction",
                  "ShootMoveTarget", "CubeCube", "RandomCard", "MateJump", "ShootNumberTarget", "LaserTrap"]) {
    getroottable()["Kings_UseMissionCardRespawn_" + name] <- false;  // or places of its own for all players
    getroottable()["Kings_UseSubMissionCardLevel_" + name] <- false; // or a function for the values of each level
}
