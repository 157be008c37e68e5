// Points, regions and nodes of a level that the AI modes use. The level's objects enter them while it comes to life.
#pragma once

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

class AIRespawnPointManager {
public:
    void Clear();
};

class MoveLimitPointManager {
public:
    void Clear();
};
