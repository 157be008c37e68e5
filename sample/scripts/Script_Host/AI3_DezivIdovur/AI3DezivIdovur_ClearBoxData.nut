// The boxes for a mission of the canyon: percent of the grades 1, 2 and 3, and of a special box, which there is only with
// the mission beside it.

AI3_DezivIdovur_MissionClearBoxPercent <- "";
function GetDezivIdovurMissionClearBoxPercent(mission, difficulty) {
    ::AI3_DezivIdovur_MissionClearBoxPercent =
        "60," + (30 - 4 * difficulty) + "," + (10 + 4 * difficulty) + "," + (10 + 5 * difficulty);
}
