// Who comes to the BattleShip, and when. The rows are explained in AI2_Shipyard/AI2_ShipYard_RespawnData.nut.

function BattleShip_SetRespawnData(rows) {
    local add = AddRespawnRow;
    add(rows, 1, 0, 0.5, 1.5, 6, {BigCrawler = 4, SpeediloHost = 4});
    add(rows, 2, 0, 1.0, 1.5, 6, {SuicideBoomCrawler = 4, NormalJetPackTrooper = 3, Cocoon = 2});
    add(rows, 3, 0, 1.0, 1.5, 6, {JetPackTrooper = 3, EnergySpeater = 3});
    add(rows, 3, 1, 1.0, 2.0, 4, {BattleShipHarpoonDrone = 4});
    add(rows, 4, 0, 1.0, 1.5, 6, {MortarBot = 2, ForceFieldTrooper = 2, SpeediloHost = 4});
    add(rows, 4, 1, 1.0, 2.0, 2, {JetPackDemolisher = 1});
    // Only the death of the boss ends its round. The others come until then.
    add(rows, 5, 0, 1.0, 1.0, 1, {MotherCrawler = 1});
    add(rows, 5, 0, 10.0, 8.0, 1, {BigCrawler = 40});
    for (local round = 6; round <= 14; ++round) {
        if (round == 10) continue;
        add(rows, round, 0, 1.0, 1.0, 6, {SpeediloHost = 2, NormalJetPackTrooper = 1, SuicideBoomCrawler = 1});
        add(rows, round, 1, 1.0, 1.5, 4, round % 2 ? {JetPackDemolisher = 1, Cocoon = 1}
                                                   : {ForceFieldTrooper = 1, JetPackTrooper = 1});
    }
    add(rows, 10, 0, 1.0, 1.0, 1, {Behemoth = 1});
    add(rows, 10, 0, 15.0, 8.0, 1, {SpeediloHost = 40});
    add(rows, 15, 0, 1.0, 1.0, 1, {ReactorBehemoth = 1});
    add(rows, 15, 0, 15.0, 8.0, 1, {BattleShipHarpoonDrone = 40});
}
