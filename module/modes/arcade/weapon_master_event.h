// When a round of the weapon master is over: by the clock alone.
#pragma once

#include "rules/round_end_event.h"

class CRoundEndEventWeaponMaster : public IRoundEndEvent {
public:
    ~CRoundEndEventWeaponMaster() override;
    bool CheckRoundEnd() override;
    void OnLastTeamStanding(std::uint8_t team) override;  ///< announces the player who is left
};
