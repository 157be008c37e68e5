// Weapons that are mounted in a level.
#pragma once

#include "engine/object.h"

class CMountedObject : public BaseClass {
public:
    CMountedObject();
    ~CMountedObject() override;

    virtual void SendInit(HCLIENT client);  ///< what a client must know of it; null: all
};

class CMountedObjectMgr {
public:
    static CMountedObjectMgr& GetInstance();

    void Clear();                        ///< before a world starts
    CMountedObject* GetMount(int index);  ///< null for a bad index
    void SendInitTo(HCLIENT client);  ///< the disabled mounts, to a client that starts
};
