// Kings matches: four people fight for the command, and one of them wins it.
#pragma once

#include "data/host_tables.h"
#include "host/host_tables.h"
#include "modes/kings/player.h"
#include "modes/kings/rule.h"
#include "protocol/kings.h"
#include "protocol/kings_choice.h"
#include "script/script_host.h"
#include "tests/support/played_match.h"

#include <algorithm>
#include <string>

/// With a single mission card, in which there is nothing to do.
class KingsMatchTest : public PlayedMatch {
protected:
    using Choice = GAMEPROTO_CS_KINGS_REQ_MISSION_CHOICE_CHANGE;

    // The table has to be set before the match begins. Its single row is a card of kind 0 that
    // lasts 20 seconds.
    KingsMatchTest() { engine.SetTable(kMissionCardTable, host::ParseHostTable("kind:i time:i\n0 20\n", "cards")); }

    void BeginKings(std::initializer_list<int> slots = {0, 1, 8, 9}, std::string_view objects = {}) {
        host::Room kings{.gameType = kGameTypeKings};
        kings.users = Users(slots);
        Begin(kings, objects);
    }
    static int Stage() { return GameRule_KingsMode::GetInstance().m_nStage; }
    void RunTo(int stage) {
        // Gives up after 300 * 0.25 = 75 seconds. The stage may be up to a quarter of a second old
        // on return.
        for (int i = 0; i < 300 && Stage() != stage; ++i) Run(0.25f);
        ASSERT_EQ(Stage(), stage);
    }
    void WinFight(int winner) {
        for (const auto& [slot, user] : room.users)
            if (slot != winner && At(slot).IsInside()) Kill(At(winner), At(slot));
    }
    /// From the choice on; answers when the next fight is being prepared.
    void PassMissions(int commander) {
        // A commander has two missions before the next fight, and he has to choose for each of
        // them.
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

/// A marked place of the level.
inline std::string Point(int index, int x, int z, int y = 90) {
    // The arguments are x, z and then y, but the level's text wants x, y, z.
    return "KingsMapPoint\n Pos " + std::to_string(x) + " " + std::to_string(y) + " " + std::to_string(z) +
           "\n PointIndex " + std::to_string(index) + "\n";
}

/// With a mission of one kind, which player 0 commands.
class KingsMissionTest : public KingsMatchTest {
protected:
    /// Answers when the mission begins.
    void PlayMission(MissionCardKind kind, int time, std::initializer_list<int> slots, std::string_view objects,
                     std::string_view scripts, bool commanderHit = false) {
        // Row 0 is out of the rotation, which leaves row 1, the kind under test, to be offered. It
        // has to be in place before the match begins.
        engine.SetTable(
            kMissionCardTable,
            host::ParseHostTable("kind:i in_rotation:i time:i success_points:i fail_points:i commander_hit:i\n"
                                 "0 0 20 0 0 0\n" +
                                     std::to_string(kind) + " 1 " + std::to_string(time) + " 10 2 " +
                                     std::to_string(commanderHit) + "\n",
                                 "cards"));
        BeginKings(slots, objects);
        // The script runs after the match has begun and before any mission. The negative chance
        // rules out the random card.
        ASSERT_TRUE(RunScriptString("Kings_Probability_MissionCard_RandomCard_Chance <- -1;" + std::string(scripts)));
        RunTo(kKingsCommanderFight);
        // The winner of the fight takes command, so all the others have to die by player 0.
        WinFight(0);
        ChooseMission();
    }
    /// The next time that he can.
    void ChooseMission() {
        RunTo(kKingsChoice);
        // Card 1 is the second row of the table in PlayMission. The last offer counts, since
        // earlier missions have left theirs behind.
        const auto offers = At(0).Heard<GAMEPROTO_SC_KINGS_MISSION_CHOICE>(MSG_SC_KINGS_MISSION_CHOICE).back().m_nCards;
        const auto offer = static_cast<int>(std::ranges::find(offers, 1) - offers.begin());
        ASSERT_LT(offer, kKingsOffers) << "it isn't offered";
        // From here on the clients' messages belong to this mission alone.
        ForgetMessages();
        At(0).Say(MSG_CS_KINGS_REQ_MISSION_CHOICE_CHANGE, Choice{.m_nOffer = offer, .m_bFinal = true});
        // Small steps of a sixtieth stop close to the mission's beginning; the quarters of RunTo
        // would blur the timings that the tests check.
        for (int i = 0; i < 1000 && Stage() != kKingsMission; ++i) Run(1 / 60.0f);
        ASSERT_EQ(Stage(), kKingsMission);
    }
};
