// Who wants to hear of the damage that others take.
#pragma once

#include "engine/types.h"

struct DamageStruct;

class DamageObserverRegistry {
public:
    static DamageObserverRegistry& GetInstance();

    void NotifyDamage(HOBJECT victim, HOBJECT attacker, DamageStruct& hit);  ///< before the hit takes health
};
