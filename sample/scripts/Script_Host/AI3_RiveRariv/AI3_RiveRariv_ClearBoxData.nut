// The boxes for a boss of the tower. Bosses 0 to 2 have boxes of three grades: percent of the grades 1, 2 and 3 in the
// first three columns. Bosses 3 to 5 have a special box: percent in the last column.

AI3_RiveRariv_BossClearBoxPercent <- "";
function GetRiveRarivBossClearBoxPercent(boss, difficulty) {
    ::AI3_RiveRariv_BossClearBoxPercent = boss < 3 ? "60," + (30 - 4 * difficulty) + "," + (10 + 4 * difficulty) + ",0"
                                                   : "0,0,0," + (10 + 5 * difficulty);
}
