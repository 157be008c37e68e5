// Missiles in flight, in all matches against monsters.
#pragma once

#include "engine/message.h"
#include "protocol/object_messages.h"

#include <vector>

using MissileLaunchInfo = LaunchMissileMessage;

class AIModeMissileAgent {
public:
    bool Launch(const MissileLaunchInfo& info);
    void OnMissileBoom(HCLIENT client, MessageReader message);  ///< from behind its number
    void RemoveArrived();                                       ///< each frame
    void RemoveAll();

private:
    std::vector<HOBJECT> m_Missiles;
};
