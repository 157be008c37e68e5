// How strong monsters are, by round from 0 on: factors of health, speed and the damage that they take, and what is added
// to the damage that they do.
AI2Shipyard_GradeInfo <- "";
function GetAI2ShipyardGradeInfo(kind, round) {
    ::AI2Shipyard_GradeInfo <- (1 + 0.15 * round) + ", " + (1 + 0.02 * round) + ", 1, " + (round / 4);
}
