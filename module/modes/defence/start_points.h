// Where monsters of a defence map appear: the level's start points, by team.
#pragma once

#include "engine/types.h"

#include <map>
#include <vector>

class AI2StartPoint;

/// Where a monster is placed.
struct MonsterPlace {
    LTVector position;
    LTRotation rotation;
    int groupType = 0;  ///< the way point at which it starts
    int number = 0;     ///< of the start point
};

class AI2StartPointMgr {
public:
    void Register(HOBJECT point);  ///< each once
    void Clear();                  ///< the world goes

    /// False when the team has no point that is switched on. They take turns.
    bool PickStartPoint(int team, MonsterPlace& place);
    bool PickMarkedStartPoint(int team, MonsterPlace& place);  ///< three draws; the mark goes
    void MarkStartPoints(int team, int number);
    LTVector GetStartPointPosition(int team, int number) const;  ///< zero for none

    void DisableStartPoints(int number);  ///< of all teams, until they are restored
    void RestoreDisabledStartPoints();
    void BeginMatch();  ///< all are free, marked and switched on

private:
    std::vector<AI2StartPoint*> PointsOf(int team) const;

    std::map<int, std::vector<HOBJECT>> m_Points;  ///< by team
    std::vector<HOBJECT> m_Disabled;
};
