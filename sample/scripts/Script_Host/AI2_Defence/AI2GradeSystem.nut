// How strong monsters are, by round from 0 on: factors of health, speed and the damage that they take, and what is added
// to the damage that they do.
AI2_GradeInfo <- "";
function GetAI2GradeInfo(kind, round) {
    AI2_GradeInfo <- (1 + 0.2 * round) + ", " + (1 + 0.02 * round) + ", 1, " + (round / 3);
}
