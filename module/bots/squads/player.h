// People in kGameTypeBotTeamMatch. Who dies with the C4 in his hand tells the command of the squads.
#pragma once

#include "bots/squads/mediator.h"
#include "player/findable_player.h"

class GamePlayer_BotMode_TeamMatch : public FindablePlayer, public CColleagueClass {
public:
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
};
