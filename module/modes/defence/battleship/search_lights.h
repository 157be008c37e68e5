// The search lights of the BattleShip map. The clients own them; the server says which of them are on, and where they
// go: along a path at a time of the round or when the core is hit, or after a monster.
#pragma once

#include "engine/types.h"
#include "script/ai_mode_records.h"

#include <vector>

class AI2BattleShip_SearchLightSystem {
public:
    void Load();  ///< from the scripts
    void ArmRound(int round);
    void ArmForMonster(int round, int aiKind, int aiIndex);
    void OnMonsterDied(int aiIndex);
    void ArmCore();
    void AllOff();
    void ResetClock() { m_fClock = 0; }
    void Update(float seconds);  ///< while monsters are fought
    void SendLitLights(HCLIENT client) const;

private:
    std::vector<SearchLightData> m_RoundLights;
    std::vector<SearchLightData_AI> m_MonsterLights;
    std::vector<SearchLightData_DefenceCore> m_CoreLights;
    float m_fClock = 0;  ///< seconds of the round
};
