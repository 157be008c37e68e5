// From which start points of the Shipyard each kind comes: 1 leads to the first core, 2 to the second one.
function Shipyard_SetTeamIndex(teams) {
    foreach (kind in ["BigCrawler", "Stagger", "KaboomPot", "SparkMole", "WaterSpeedilo", "SiceCrab"])
        teams.push_back(1, kind);
    foreach (kind in ["Sprinter", "AcidPot", "StoneLouser", "EnergySpeater", "Demolisher", "Disaster", "HarpoonDrone",
                      "MachinegunDrone", "SharkMerMan"])
        teams.push_back(2, kind);
    teams.push_back(3, "TriPod");
}
