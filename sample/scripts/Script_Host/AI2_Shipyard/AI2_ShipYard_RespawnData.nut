// Who comes to the Shipyard, and when. A row sends one monster every few seconds, drawn from its list, as long as no
// more than so many of its own live. The rows of a priority begin when all of the one before are dead.

function AddRespawnRow(rows, round, priority, start, interval, alive, monsters) {
    local row = RespawnData();
    row.m_Round = round;
    row.m_RespawnPrioirty = priority;
    row.m_fStartTime = start;
    row.m_fRespawnTime = interval;
    row.m_RespawnMaxCount = alive;
    foreach (kind, count in monsters) {
        local entry = RespawnAIData();
        entry.m_AIName = kind;
        entry.m_AICount = count;
        row.push_back(entry);
        row.m_TotalAICount += count;
    }
    rows.push_back(row);
}

function Shipyard_SetRespawnData(rows) {
    local add = AddRespawnRow;
    add(rows, 1, 0, 1.0, 1.5, 6, {BigCrawler = 6, Stagger = 3, WaterSpeedilo = 2});
    add(rows, 2, 0, 1.0, 1.5, 8, {BigCrawler = 5, KaboomPot = 3});
    add(rows, 2, 1, 1.0, 2.0, 4, {SparkMole = 3, Stagger = 3});
    // From here on at the second core.
    add(rows, 3, 0, 1.0, 1.5, 8, {Sprinter = 5, AcidPot = 3, HarpoonDrone = 3, MachinegunDrone = 2});
    add(rows, 3, 1, 1.0, 2.0, 4, {StoneLouser = 2, EnergySpeater = 2});
    add(rows, 4, 0, 1.0, 1.5, 8, {Sprinter = 6, AcidPot = 3});
    add(rows, 4, 1, 2.0, 2.0, 2, {Demolisher = 1, Disaster = 1});
    add(rows, 4, 2, 1.0, 2.0, 4, {SharkMerMan = 2, SiceCrab = 2});
    for (local round = 5; round <= 15; ++round) {
        add(rows, round, 0, 1.0, 1.5, 5, {Sprinter = 2, AcidPot = 1});
        add(rows, round, 1, 1.0, 2.0, 3, round % 2 ? {EnergySpeater = 1} : {StoneLouser = 1});
    }
    add(rows, 15, 0, 1.0, 1.0, 1, {TriPod = 1}); // its death wins the match
}
