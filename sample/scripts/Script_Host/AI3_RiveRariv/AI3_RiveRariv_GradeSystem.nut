// How strong monsters are in the tower, by difficulty from 0 to 4: health that is added, damage that they take in
// percent, what players' growth adds in percent, and damage that is added to every hit.

AI3_RiveRariv_GradeInfo <- "";
function GetRiveRarivLevelGrade(difficulty) {
    local grades = ["0,300,100,0", "50,275,100,1", "100,250,100,2", "200,200,100,4", "500,70,100,12"];
    ::AI3_RiveRariv_GradeInfo = grades[difficulty];
}

// Damage that is added to single skills of a boss: their names and values.
AI3_RiveRarivSkillDamageInfo <- "";
function GetRiveRarivAddSkillDamage(boss, difficulty) {
    ::AI3_RiveRarivSkillDamageInfo = "";
    if (boss == "MachineGargoyle")
        ::AI3_RiveRarivSkillDamageInfo = "EnergyWave," + 2 * difficulty + ",EyeBeam," + 4 * difficulty;
    if (boss == "Persona")
        ::AI3_RiveRarivSkillDamageInfo = "SpitFire," + 2 * difficulty + ",Grenade," + 4 * difficulty;
}

// Small parties meet monsters with less health.
Val_AI3_RiveRariv_AutoBalance_HPRate <- 1.0;
function GetRiveRarivAutoBalanceHPRate(players) { ::Val_AI3_RiveRariv_AutoBalance_HPRate = 0.5 + 0.1 * players; }
