// Ground of the tower that burns during a level, by the numbers of the damage sites 1 to 4. Times in seconds.

function AI3_AddDamageZone(zones, level, sites, start, warning, damage, pause) {
    local zone = AI3RiveRarivDZData();
    zone.m_nRound = level;
    zone.m_fStartCoolTime = start; // whole seconds
    zone.m_fFirstTime = warning;
    zone.m_fSecondTime = damage;
    zone.m_fLoopTime = pause;
    foreach (site in sites) zone.push_back(site);
    zones.push_back(zone);
}

function RiveRariv_SetDemageZoneData(zones) {
    local add = AI3_AddDamageZone;
    add(zones, 3, [1, 4], 10.0, 3.0, 4.0, 6.0);
    for (local level = 4; level <= 7; ++level) {
        add(zones, level, [1, 2], 10.0, 3.0, 5.0, 5.0);
        add(zones, level, [3, 4], 18.0, 3.0, 5.0, 5.0);
    }
}
