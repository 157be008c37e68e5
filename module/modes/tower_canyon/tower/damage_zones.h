// Damage sites of the tower that go on and off during a level, each after a warning.
#pragma once

#include "engine/types.h"
#include "script/ai_mode_records.h"
#include "shell/timers.h"

#include <array>

class AI3RiveRarivDamageZoneSystem {
public:
    void Init();               ///< finds the level's sites and reads the scripts
    void ArmLevel(int level);  ///< those that it doesn't have are off
    void SwitchOff();
    void Update();
    void SyncClient(HCLIENT client) const;

private:
    enum Phase { kOff, kArmed, kWarning, kHurting, kPause };
    struct Site {
        HOBJECT m_hSite;
        Phase m_ePhase = kOff;
        TimeController m_Timer;
        float m_fWarningTime = 0;  ///< seconds, like the next ones
        float m_fDamageTime = 0;
        float m_fPauseTime = 0;
    };

    void Begin(std::size_t index, Phase phase);

    std::array<Site, 4> m_Sites;
    AI3RiveRarivDZDataScriptArray m_Data;
};
