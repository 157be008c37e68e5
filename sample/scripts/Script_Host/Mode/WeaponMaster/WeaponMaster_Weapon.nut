// The weapon master: what each level puts into the first four slots, by groups of weapons, -1 for nothing; and which slot
// comes into the hand. The last level gives one weapon out of all groups that it names.

WeaponMaster_SelectRandomGroup <- -1;    // which of the lists below; -1: drawn for each match
WeaponMaster_WeaponRandomGroupNum <- 2;

WeaponMaster_WeaponData <- "";
WeaponMaster_WeaponSelectData <- 0;

function GetWeaponMaster_WeaponData(list, level)
{
    local lists = [
        [["0,3,4,-1", 0], ["1,3,4,-1", 0], ["2,-1,4,-1", 0], ["0,-1,4,-1", 0], ["-1,3,4,-1", 1], ["4", 2]],
        [["1,3,4,-1", 0], ["0,3,4,-1", 0], ["0,-1,4,-1", 0], ["2,-1,4,-1", 0], ["-1,3,4,-1", 1], ["4", 2]]
    ];
    local row = lists[list][level - 1];
    WeaponMaster_WeaponData = row[0];
    WeaponMaster_WeaponSelectData = row[1];
}
