// People in kGameTypeBotDeathMatch and kGameTypeBotMixedMatch. Bots hear them and search for them.
#pragma once

#include "player/findable_player.h"

class GamePlayer_AIBotMode : public FindablePlayer {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;

    // The room may have only pistols, or only knives.

    bool AllowSlot151(int slot) override;
    void SetupWeaponSlots(bool refill) override;
};
