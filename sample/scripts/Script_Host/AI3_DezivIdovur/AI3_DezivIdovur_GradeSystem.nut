// How strong monsters are in the canyon, by difficulty from 0 to 4: health that is added, damage that they take in
// percent, what players' growth adds in percent, and damage that is added to every hit.

AI3_DezivIdovur_GradeInfo <- "";
function GetDezivIdovurLevelGrade(difficulty) {
    local grades = ["0,100,100,0", "50,100,100,2", "150,90,100,5", "300,80,100,8", "500,70,100,12"];
    ::AI3_DezivIdovur_GradeInfo = grades[difficulty];
}

// Damage that is added to single skills of a boss: their names and values.
AI3_DezivIdovurSkillDamageInfo <- "";
AI3_DezivIdovurBossSkills <- {
    WesleyLongbill = ["SettingC4", "MeleeAttack", "NormalAttack", "HidingShooting", "AimShooting"],
    Uranus = ["Beam", "TentacleLaser", "ActionBreath", "Missile", "Earthquake"]
};
function GetDezivIdovurAddSkillDamage(boss, difficulty) {
    ::AI3_DezivIdovurSkillDamageInfo = "";
    if (!(boss in ::AI3_DezivIdovurBossSkills)) return;
    foreach (skill in ::AI3_DezivIdovurBossSkills[boss])
        ::AI3_DezivIdovurSkillDamageInfo += skill + "," + 2 * difficulty + ",";
}

// Small parties meet monsters with less health.
Val_AI3_DezivIdovur_AutoBalance_HPRate <- 1.0;
function GetDezivIdovurAutoBalanceHPRate(players) { ::Val_AI3_DezivIdovur_AutoBalance_HPRate = 0.5 + 0.1 * players; }
