// Who comes in the tower. A row sends a monster every so many seconds, or with 0 as many at once as may live.

// Rows of host table 22.
AI3_MonsterRows <- {FireSpeedilo = 226, MagmaDemolisher = 227, ExploBot = 228, Frostbite = 229, FrostSubject = 230,
                    Blaster = 225};

function AI3_AddRow(rows, level, group, start, interval, alive, monsters) {
    local row = AI3RespawnData();
    row.m_Round = level;
    row.m_fStartTime = start;
    row.m_fRespawnTime = interval;
    row.m_RespawnMaxCount = alive;
    row.m_RespawnPointGroup = group;
    foreach (kind, count in monsters) {
        local entry = RespawnAIDataEx();
        entry.m_AIName = kind;
        entry.m_scriptName = kind;
        entry.m_modelId = ::AI3_MonsterRows[kind];
        entry.m_AICount = count;
        row.push_back(entry);
    }
    rows.push_back(row);
}

function RiveRariv_SetRespawnData(rows) {
    local add = AI3_AddRow;
    add(rows, 1, 0, 0.0, 2.0, 5, {FireSpeedilo = 6});
    add(rows, 2, 0, 0.0, 2.0, 4, {FireSpeedilo = 4, Frostbite = 2});
    add(rows, 2, 1, 5.0, 0.0, 2, {ExploBot = 3});
    for (local level = 3; level <= 5; ++level) {
        add(rows, level, 0, 0.0, 2.0, 5, {MagmaDemolisher = 2, Blaster = 2, FrostSubject = 2});
        add(rows, level, 1, 5.0, 3.0, 3, {FireSpeedilo = 2 * level});
    }
}
