// Kings matches: four people fight for the command, and one of them wins it.
#pragma once

#include "host/host_tables.h"
#include "modes/kings/player.h"
#include "modes/kings/rule.h"
#include "protocol/kings_choice.h"
#include "tests/support/played_match.h"

/// With a single mission card, in which there is nothing to do.
class KingsMatchTest : public PlayedMatch {
protected:
    using Choice = GAMEPROTO_CS_KINGS_REQ_MISSION_CHOICE_CHANGE;

    KingsMatchTest() { engine.SetTable(100, host::ParseHostTable("kind:i time:i\n0 20\n", "cards")); }

    void BeginKings(std::initializer_list<int> slots = {0, 1, 8, 9}, std::string_view objects = {}) {
        host::Room kings{.gameType = kGameTypeKings};
        for (const int slot : slots) kings.users[slot] = {.character = 1, .weapons = {101, 108, 110, 112}};
        Begin(kings, objects);
    }
    static int Stage() { return GameRule_KingsMode::GetInstance().m_nStage; }
    void RunTo(int stage) {
        for (int i = 0; i < 300 && Stage() != stage; ++i) Run(0.25f);
        ASSERT_EQ(Stage(), stage);
    }
    void Kill(MatchClient& killer, MatchClient& victim) {
        for (int shots = 0; shots < 10 && victim.Character().m_bAlive; ++shots) killer.Shoot(victim, 30), Run(0.2f);
        ASSERT_FALSE(victim.Character().m_bAlive);
    }
    void WinFight(int winner) {
        for (const auto& [slot, user] : room.users)
            if (slot != winner && At(slot).IsInside()) Kill(At(winner), At(slot));
    }
    /// From the choice on; answers when the next fight is being prepared.
    void PassMissions(int commander) {
        for (int mission = 0; mission < 2; ++mission) {
            RunTo(kKingsChoice);
            At(commander).Say(MSG_CS_KINGS_REQ_MISSION_CHOICE_CHANGE, Choice{.m_nOffer = 0, .m_bFinal = true});
            RunTo(kKingsResult);
        }
        RunTo(kKingsTransition);
        Run(2);
    }
    KingsRole Role(int slot) const { return GetKingsRole(&At(slot).Character()); }
};
