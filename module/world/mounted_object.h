// Weapons that are mounted in a level.
#pragma once

class CMountedObjectMgr {
public:
    static CMountedObjectMgr& GetInstance();

    void Clear();  ///< before a world starts
};
