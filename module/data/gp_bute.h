// The table of game points: what players earn in each game type.
#pragma once

#include "data/record_types.h"

/// The fields have the names of their keys in the table.
struct GPTeamMatch {
    std::int32_t LevelPlay = 0, LevelWin = 0, RoundWin = 0, RoundPlay = 0;
    std::int32_t KillEnemy = 0, Killed = 0, LevelLose = 0, RoundLose = 0;
};

struct GPTeamDeathMatch {
    std::int32_t LevelPlay = 0, LevelWin = 0, LevelLose = 0, KillEnemy = 0, Killed = 0;
};

struct GPDeathMatch {
    std::int32_t LevelPlay = 0, KillEnemy = 0, Killed = 0;
};

struct GPGhostTeam {
    std::int32_t LevelWin = 0, RoundWin = 0, RoundPlay = 0, KillEnemy = 0, Killed = 0, LevelLose = 0, RoundLose = 0;
};

/// GR are the amounts of the first team, BL those of the second.
struct GPGhostMatch {
    float AcquireGPBLRate = 0;
    std::int32_t LevelPlayGR = 0, LevelPlayBL = 0;
    GPGhostTeam GR, BL;
};

struct GPAIMatch {
    std::int32_t LevelPlay = 0, HostValue35 = 0, HostValue36 = 0, Killed = 0;
};

struct GPEscapeTeamMatch {
    std::int32_t LevelPlay = 0, KillEnemy = 0, Killed = 0, HostValue36 = 0;
};

struct GPBute {
    GPTeamMatch TeamMatch;
    GPTeamDeathMatch TeamDeathMatch;
    GPDeathMatch DeathMatch;
    GPGhostMatch GhostMatch;
    GPDeathMatch NanoMatch;
    GPAIMatch AIMatch;
    GPDeathMatch Nano3Match;
    GPDeathMatch Zeda4Match;
    GPDeathMatch Nano5Match;
    GPTeamMatch LightTeamMatch;
    GPTeamMatch CaptainMatch;
    GPDeathMatch KingsMode;
    GPEscapeTeamMatch EscapeTeamMatch;
    GPDeathMatch WeaponMaster;
};
static_assert(sizeof(GPBute) == 300);

bool LoadGPButeTable();
void ClearGPButeTable();
const GPBute* GetGPBute();  ///< null when it is not loaded
