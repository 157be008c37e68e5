// Weapons that are mounted in a level.
#pragma once

#include "engine/types.h"

class CMountedObjectMgr {
public:
    static CMountedObjectMgr& GetInstance();

    void Clear();                     ///< before a world starts
    void SendInitTo(HCLIENT client);  ///< the disabled mounts, to a client that starts
};
