// From which start points of the BattleShip each kind comes.
function BattleShip_SetTeamIndex(teams) {
    foreach (kind in ["BigCrawler", "SpeediloHost", "JetPackTrooper", "JetPackDemolisher", "MortarBot"])
        teams.push_back(1, kind);
    foreach (kind in ["EnergySpeater", "SuicideBoomCrawler", "BattleShipHarpoonDrone", "NormalJetPackTrooper",
                      "ForceFieldTrooper"])
        teams.push_back(2, kind);
    teams.push_back(3, "Cocoon");
    teams.push_back(4, "BossChildCocoon");
    teams.push_back(5, "MotherCrawler");
    teams.push_back(6, "Behemoth");
    teams.push_back(7, "ReactorBehemoth");
}
