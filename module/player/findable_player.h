// A player whom monsters, bots and the VIP find when they look for players.
#pragma once

#include "player/player_obj.h"

class FindablePlayer : public CPlayerObj {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
};
