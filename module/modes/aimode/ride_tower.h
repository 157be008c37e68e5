// Towers in which players ride.
#pragma once

#include "engine/object.h"

class AIRideTower : public BaseClass {
public:
    static constexpr int kRidden = 4;

    int m_nState = 0;
    float m_fHealth = 100;
};

AIRideTower* FindRideTower(HOBJECT object);  ///< null for none
