// What the monsters of the canyon have to destroy: the cores of its walls.
#pragma once

#include "engine/object.h"

#include <string>

class AI3DefenseCore : public BaseClass {
public:
    int GetKind() const;  ///< 32 and 33: the first and the second wall core
    float GetHealth() const;
    float GetMaxHealth() const;
    float GetRadius() const;  ///< how far from its centre it can be reached

protected:
    std::string m_strScriptClass;  ///< has "Health" and "Radius"
    int m_nKind = 32;

private:
    float m_fMaxHealth = 0;
    float m_fRadius = 0;
    float m_fHealth = 0;
};
