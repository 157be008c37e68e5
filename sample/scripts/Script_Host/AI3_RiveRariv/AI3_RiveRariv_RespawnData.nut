// Who comes in the tower. A row sends a monster every so many seconds, or with 0 as many at once as may live.

// Rows of host table 22.
AI3_MonsterRows <- {BabyBeast = 221, GlacialBeast = 222, MachineGargoyle = 223, Blaster = 225, FireSpeedilo = 226,
                    MagmaDemolisher = 227, ExploBot = 228, Frostbite = 229, FrostSubject = 230,
                    BonusRoundFireSpeedilo = 232, BonusRoundMagmaDemolisher = 233, Penguin = 234, Persona = 235,
                    WingedTearer = 236};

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

// After each boss the lift goes on: two floors down, then back up to the top.
function RiveRariv_SetRespawnData(rows) {
    local add = AI3_AddRow;
    add(rows, 1, 0, 0.0, 2.0, 5, {FireSpeedilo = 6});

    add(rows, 2, 2, 0.0, 0.0, 1, {GlacialBeast = 1});
    add(rows, 2, 0, 10.0, 5.0, 2, {FireSpeedilo = 2, Frostbite = 1});

    add(rows, 3, 2, 0.0, 0.0, 1, {MachineGargoyle = 1});
    add(rows, 3, 1, 10.0, 10.0, 1, {ExploBot = 2});

    add(rows, 4, 2, 0.0, 0.0, 1, {Persona = 1});
    add(rows, 4, 0, 10.0, 10.0, 1, {Blaster = 2});

    add(rows, 5, 0, 0.0, 5.0, 3, {MagmaDemolisher = 1, Blaster = 2, FrostSubject = 2});
    add(rows, 5, 1, 10.0, 5.0, 2, {FireSpeedilo = 3, BabyBeast = 1});
    add(rows, 5, 4, 5.0, 4.0, 2, {WingedTearer = 3});

    add(rows, 6, 2, 0.0, 0.0, 1, {GlacialBeast = 1});
    add(rows, 7, 2, 0.0, 0.0, 1, {MachineGargoyle = 1});
    for (local level = 6; level <= 7; ++level) add(rows, level, 0, 10.0, 5.0, 3, {Frostbite = 2, FrostSubject = 2});

    // The bonus stage
    add(rows, 99, 3, 0.0, 0.0, 1, {Penguin = 1});
    add(rows, 99, 0, 5.0, 1.5, 5, {BonusRoundFireSpeedilo = 40});
    add(rows, 99, 1, 10.0, 8.0, 1, {BonusRoundMagmaDemolisher = 5});
}
