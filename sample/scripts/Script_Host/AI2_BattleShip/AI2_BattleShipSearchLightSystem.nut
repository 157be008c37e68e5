// The search lights of the BattleShip. Times in seconds, radii in cm. A path leads over nodes of the level.

function BattleShip_SetLight(light, node, start, length, color) {
    light.nLightNodeIndex = node;
    light.fElapsedTime = start;
    light.fDulationTime = length;
    light.fMinRadius = 200.0;
    light.fMaxRadius = 400.0;
    light.nRed = color[0];
    light.nGreen = color[1];
    light.nBlue = color[2];
}

// They sweep over the bow at a time of the round.
function AI2BattleShip_SetSearchLightSystem(lights) {
    for (local round = 1; round <= 15; ++round)
        foreach (index, first in [60, 64]) {
            local light = AI2BattleShip_SearchLightData();
            BattleShip_SetLight(light, 1 + index, 2.0 + 3 * index, 20.0, [255, 255, 220]);
            light.nRoundNum = round;
            for (local point = first; point < first + 4; ++point) light.push_back(point);
            lights.push_back(light);
        }
}

// One follows each boss. Kinds are those of the monsters' table: mother crawler, Behemoth, reactor Behemoth.
function AI2BattleShip_SetSearchLightSystem_AI(lights) {
    foreach (round, kind in {[5] = 43, [10] = 54, [15] = 55}) {
        local light = AI2BattleShip_SearchLightData_AI();
        BattleShip_SetLight(light, 4, 1.0, 60.0, [255, 120, 80]);
        light.nRoundNum = round;
        light.nAITableIndex = kind;
        lights.push_back(light);
    }
}

// It searches the stern when the core is hit.
function AI2BattleShip_SetSearchLightSystem_DefenceCore(lights) {
    local light = AI2BattleShip_SearchLightData_DefenceCore();
    BattleShip_SetLight(light, 3, 0.5, 10.0, [255, 60, 60]);
    light.fCoolTime = 15.0;
    light.push_back(68);
    light.push_back(69);
    lights.push_back(light);
}
