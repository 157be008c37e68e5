// The weapon master: groups of weapons, from which the levels draw. The numbers are those of butes/bf005-weapons.txt.
// Nobody can throw grenades here, only the pie, 2014, at the last level.

WeaponMaster_WeaponListNum <- 5;
WeaponMaster_WeaponGroupListData <- "";

function GetWeaponMaster_WeaponIndexList(group)
{
    local groups = [
        "1,2,3",    // rifles
        "5",        // submachine guns
        "7",        // machine guns
        "8,9",      // pistols
        "10,11,1972"    // blades and a mallet
    ];
    WeaponMaster_WeaponGroupListData = groups[group];
}
