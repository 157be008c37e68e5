// The managers that the shell owns while a server runs. Everybody else reaches them through globals.h.
#pragma once

#include "character/character_mgr.h"
#include "rules/vote_kick.h"
#include "shell/random.h"
#include "world/start_point.h"

struct ShellManagers {
    ShellManagers();
    ~ShellManagers();  ///< also takes them out of the globals
    ShellManagers(const ShellManagers&) = delete;
    ShellManagers& operator=(const ShellManagers&) = delete;

    CCharacterMgr characterMgr;
    VoteKickPoll voteKickPoll;
    ProbabilityTables probabilityTables;
    GameStartPoint startPoint;
};
