// What the monsters of the canyon have to destroy.
#pragma once

#include "engine/object.h"

class AI3DefenseCore : public BaseClass {
public:
    int GetKind() const;  ///< 32 and 33: the first and the second wall core
    float GetHealth() const;
};
