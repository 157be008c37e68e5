// People whose score board the round manager fills in. No match has them.
#include "bots/score_table.h"
#include "player/player_obj.h"
#include "shell/class_registration.h"

class GamePlayer_TeamMatch : public CPlayerObj {
public:
    void OnScoreInfoOnOff() override { RequestScoreTable(this); }
};
REGISTER_CLASS(GamePlayer_TeamMatch);
