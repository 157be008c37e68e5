// The canyon: a party crosses it stage by stage, with missions, wall cores to hold, and two bosses.
#pragma once

#include "modes/ai3/canyon/missions.h"
#include "modes/ai3/rule.h"

/// What belongs to one match.
struct DezivIdovurMatch {
    CAI3DezivIdovurMissionMgr m_Missions;
};

class CAI3DezivIdovur_GameRule : public RuleOfMatch<CAI3Base_GameRule, DezivIdovurMatch> {
public:
    CAI3DezivIdovur_GameRule();

    const char* GetPlayerClass() override { return "CAI3DezivIdovur_PlayerController"; }
    int GetMaxRound() override;
};
