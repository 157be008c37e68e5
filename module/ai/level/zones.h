// Zones by which monsters and start points are chosen. They enter by themselves once all objects of a level exist.
#pragma once

class CActiveRespawnZoneMgr {
public:
    static CActiveRespawnZoneMgr& GetInstance();

    void Clear();
};

class CSubAIDodgeZoneMgr {
public:
    static CSubAIDodgeZoneMgr& GetInstance();

    void Clear();
};
