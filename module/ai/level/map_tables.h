// Points, regions and nodes of a level that the AI modes use. The level's objects enter them while it comes to life.
#pragma once

#include "engine/types.h"

class AIFlyNodeManager {
public:
    void Clear();
};

class AIMapNodeManager {
public:
    void Clear();
};

class AIMapPointManager {
public:
    void Clear();
};

class AIMapRegionManager {
public:
    void Clear();
    void BuildPointLists();  ///< when the first client enters the world
};

struct AIRespawnPointData {
    LTVector m_vPosition;
    LTRotation m_rRotation;
    int m_nIndex = 0;
};

class AIRespawnPointManager {
public:
    void Clear();
    AIRespawnPointData* FindRespawnPoint(int number);  ///< null for none
};

class MoveLimitPointManager {
public:
    void Clear();
};
