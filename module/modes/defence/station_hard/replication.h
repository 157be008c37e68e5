// Who runs fast: the clients show it.
#pragma once

#include "engine/types.h"
#include "shell/room_info.h"

#include <array>

class AI2ModeReplicationServerAgent {
public:
    void Update();                         ///< each frame: tells everybody what has changed
    void SendAllTo(HCLIENT client) const;  ///< he has come into the match
    void RemovePlayer(int slot);           ///< he leaves it

private:
    std::array<bool, kMaxPlayers> m_abSent{};  ///< by slot
};
