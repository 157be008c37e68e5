// Who comes in the canyon. The first stage is over when its mission is, the second one with its last monster, and the
// others with their boss.

AI3_MonsterRows.HauntedTrooper <- 244;
AI3_MonsterRows.Humpty <- 245;
AI3_MonsterRows.SkullTrooper <- 246;
AI3_MonsterRows.HollowSkel <- 248;
AI3_MonsterRows.WesleyLongbill <- 247;
AI3_MonsterRows.Uranus <- 249;

function AI3DezivIdovur_AddMonsters(rows) {
    local add = AI3_AddRow;
    add(rows, 1, 0, 0.0, 3.0, 4, {HauntedTrooper = 6, HollowSkel = 6});
    add(rows, 2, 1, 0.0, 3.0, 4, {Humpty = 1, SkullTrooper = 2, HauntedTrooper = 3, HollowSkel = 2});
    add(rows, 3, 2, 0.0, 0.0, 1, {WesleyLongbill = 1});
    add(rows, 3, 2, 5.0, 5.0, 2, {SkullTrooper = 3, HauntedTrooper = 3});
    add(rows, 4, 3, 0.0, 0.0, 1, {Uranus = 1});
    add(rows, 4, 3, 10.0, 10.0, 1, {HauntedTrooper = 3});
}
