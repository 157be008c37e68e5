// A Wave match in which Anna, in slot 0, has a tech card, and everybody stands close together.
#pragma once

#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/replication.h"
#include "player/player_obj.h"
#include "tests/support/played_match.h"

class CardsFixture : public PlayedMatch {
protected:
    void BeginWith(TechCardType type, int gameType = kGameTypeWave, int level = 20, std::string_view objects = {}) {
        Begin({.gameType = gameType}, objects);
        float x = 0;
        for (const int slot : {0, 1, 8, 9}) At(slot).StandAt({x += 100, 0, 0});
        FindPlayerReplicationInfo(At(0).Object())->m_Level = level;
        ASSERT_TRUE(ReplaceTechCard(&At(0).Character(), type));
        Run(3.5f);  // nobody is hurt before
        ForgetMessages();
    }
    TechCard& Card() const { return *FindTechCard(At(0).Object()); }
    static int Health(const MatchClient& player) { return player.Character().m_nHealth; }
};
