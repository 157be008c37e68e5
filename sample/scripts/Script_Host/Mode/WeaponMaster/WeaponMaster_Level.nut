// The weapon master: how many levels there are, and what they cost. Whoever reaches the highest one has won.

WeaponMaster_Max_Level <- 7;
WeaponMaster_KillPoint <- 10;
WeaponMaster_AssistPoint <- 0;    // read by nobody yet, like the next one
WeaponMaster_AssistTime <- 0;     // seconds

WeaponMaster_LevelPointInfo <- 0;

// The points with which a level is over. One kill is enough for the last one.
function GetWeaponMaster_LevelPointInfo(level)
{
    local points = [10, 30, 40, 50, 60, 70];
    WeaponMaster_LevelPointInfo = level <= points.len() ? points[level - 1] : points.top() + 10;
}
