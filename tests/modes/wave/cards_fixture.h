// A Wave match in which Anna, in slot 0, has a tech card, and everybody stands close together. She alone owns cards:
// one of each kind.
#pragma once

#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/replication.h"
#include "player/player_obj.h"
#include "tests/support/played_match.h"

class CardsFixture : public PlayedMatch {
protected:
    void BeginWith(TechCardType type, int gameType = kGameTypeWave, int level = 20, std::string_view objects = {}) {
        constexpr int kFirstCard = 150, kLastCard = 164;  // items
        host::Room room{.gameType = gameType, .users = Users({0, 1, 8, 9})};
        for (int card = kFirstCard; card <= kLastCard; ++card) room.users[0].items.push_back({.id = card});
        Begin(std::move(room), objects);
        At(0).TakeWeapon(kTargetSlotPrimary);  // she has shown her card
        float x = 0;
        for (const int slot : {0, 1, 8, 9}) At(slot).StandAt({x += 100, 0, 0});
        FindPlayerReplicationInfo(At(0).Object())->m_Level = level;
        ASSERT_TRUE(ReplaceTechCard(&At(0).Character(), type));
        Run(3.5f);  // nobody is hurt before
        ForgetMessages();
    }
    void ChangeCard(int slot, TechCardType type) {
        MessageWriter request = Pack(MSG_CS_TECHCARD_CHANGE);
        request.WriteBits(type, 16);
        Send(At(slot).Client(), request);
    }
    TechCard& Card() const { return *FindTechCard(At(0).Object()); }
    static int Health(const MatchClient& player) { return player.Character().m_nHealth; }
};
