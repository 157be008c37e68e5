// The base of the monsters of tower and canyon.
#pragma once

#include "ai/server_object_ex.h"

class AI3ServerObject : public AIServerObjectEx {
public:
    float m_fStuckLifeTime = 0;  ///< seconds that it may stand still before it goes
};
