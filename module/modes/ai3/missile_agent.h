// Missiles in flight, in all matches against monsters.
#pragma once

#include "engine/message.h"

#include <cstdint>

struct MissileLaunchInfo {
    int m_nKind = 2;              ///< 2: no missile
    std::uint8_t m_nOwner = 255;  ///< player slot, 255: no missile
    int m_nTargetIndex = -1;      ///< AI index
    LTVector m_vStart, m_vTarget;
    LTRotation m_rRotation;
    float m_fValue1 = 0, m_fValue2 = 0;
    int m_nDamage = 0;
    float m_fRadius = 0;
};

class AIModeMissileAgent {
public:
    bool Launch(const MissileLaunchInfo& info);
    void OnMissileBoom(HCLIENT client, MessageReader message);  ///< from behind its number
    void RemoveArrived();                                       ///< each frame
    void RemoveAll();
};
