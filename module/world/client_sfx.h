// The base of effects that clients run by themselves.
#pragma once

#include "world/level_object.h"

class CClientSFX : public LevelObject {
public:
    /// 0 or less for none. Unless its state is kept, the object is active as long as it is updated.
    virtual void SetNextUpdate(float seconds, bool keepState);
};
