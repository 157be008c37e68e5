// A player in the boss arena.
#pragma once

#include "modes/aimode/ai_mode_player.h"

class BossarenaPlayerController : public AIModePlayerController {
public:
    bool Slot162(MessageReader message) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
};
