// The weapon master: how many levels there are, and what they cost. Whoever reaches the highest one has won.

WeaponMaster_Max_Level <- 7;
WeaponMaster_KillPoint <- 10;
WeaponMaster_AssistPoint <- 0;    // read by nobody, like the next one
WeaponMaster_AssistTime <- 0;     // seconds

WeaponMaster_LevelPointInfo <- 0;

// The points with which a level is over: two kills for each.
function GetWeaponMaster_LevelPointInfo(level)
{
    WeaponMaster_LevelPointInfo = level * 20;
}
