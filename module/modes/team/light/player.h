// A player of the light team match. The server measures how long he defuses.
#pragma once

#include "player/player_obj.h"

#include <optional>

class GamePlayer_LightTeamMatch : public CPlayerObj {
public:
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    bool OnReqCanDefuseC4() override;
    void OnCancelDefuseC4() override;
    bool OnDefuseC4Success() override;  ///< false also when he can't have done it yet: he may say it again

    bool IsDefusing() const;  ///< no longer once he has cut the wrong wire: the bomb is about to explode
    bool IsLastOneManThreeKill() const { return m_bLastOneMan && m_nLastOneManKills >= 3; }

    // The rule sets them for each round.
    bool m_bLastOneMan = false;  ///< nobody else of his team was left
    int m_nLastOneManKills = 0;  ///< since then

private:
    bool IsDefuseTimeElapsed();

    std::optional<std::uint32_t> m_DefuseStart;  ///< clock, ms
};
