// A weapon that a player has placed in the level, and the base of all kinds of them.
#pragma once

#include "modes/ai2/defence_system.h"
#include "world/level_object.h"

#include <cstdint>

class CAI2DefenceWeapon : public LevelObject {
public:
    bool m_bRemoveRequested = false;  ///< its owner's system takes it away with the next update
    bool m_bPickedUp = false;         ///< lifted, and hidden meanwhile
    HOBJECT m_hOwner;
    int m_nOwnerIndex = -1;  ///< slot
    int m_nKind = kDefenceNone;
    int m_nItemId = kNoWeapon;  ///< of grade 1
    int m_nHP = 0;
    int m_nMaxHP = 0;
    float m_fRange = 0;  ///< cm
    int m_nMaxGrade = 1;
    int m_nGrade = 1;
    float m_fLifeTime = 0;  ///< seconds, 0 for no end
    float m_fElapsed = 0;
    int m_nMode = 0;  ///< of the owner's class, as in CAI2DefenceSystem
};
