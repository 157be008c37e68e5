// What players of the sheep and of the coin mode have alike.
#pragma once

#include "modes/arcade/gathering/sheep_base.h"
#include "modes/arcade/shown_score.h"
#include "player/player_obj.h"

class GatheringPlayer : public CPlayerObj, public SheepCarrier, public HasShownScore {
public:
    void SetupWeaponSlots(bool refill) override;
};
