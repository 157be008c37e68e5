// A player in a match against monsters.
#pragma once

#include "player/player_obj.h"

struct GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE;

class AIModePlayerController : public CPlayerObj {
public:
    ~AIModePlayerController() override;

    virtual void ResetAIMode();  ///< when a match starts, and when he comes in
    bool OnExclusiveWeaponFire(const GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE& message);
};
