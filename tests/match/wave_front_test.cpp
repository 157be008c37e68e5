// The sample's match of two teams with soldiers, towers and camps.
#include "modes/wave/wave_rule.h"
#include "tests/match/match_player.h"

namespace {

// Plays the match of two teams until a camp falls, looks for its stages in the story, and orders
// it again to see the towers back. The second test empties one team while a newcomer is still
// connecting: he alone must keep the match undecided, and once he goes the other team has won.
struct WaveFront : MatchPlayer {};

TEST_F(WaveFront, IsWonByWhoeverBringsDownACamp) {
    frameTime = 2 * kFrame;
    BeginSample("front");
    ASSERT_TRUE(RunToEnd(720)) << LastLines(story);
    EXPECT_TRUE(match->WentWell());
    for (const char* const part : {"A tower of team 0 falls", "A tower of team 1 falls", "An armoured car", "is open",
                                   "The camp of team", " kills ", "has won"})
        EXPECT_TRUE(WasTold(part)) << part << " is missing in " << LastLines(story);

    match->End();
    ForgetMessages();
    story.clear();
    OrderDescribed();
    Run(45);
    EXPECT_TRUE(WasTold("A tower of team")) << "the next match has towers again: " << LastLines(story);
}

/// He belongs to his team from the moment on at which he connects.
TEST_F(WaveFront, IsNotLostWhileSomebodyLoadsForATeam) {
    BeginSample("front");
    Run(15);
    // A copy of the first user, which keeps his team but gets an id, a name and a number of its
    // own.
    host::RoomUser late = description.room.users.begin()->second;
    const int team = late.team;
    late.id = late.name = "late";
    late.number = 2001;
    std::vector<host::MadeUpPlayer*> mates;
    for (const auto& player : match->Ground().players)
        if (player->Who().team == team) mates.push_back(player.get());
    const std::uint8_t slot = mates.back()->Slot();
    mates.back()->Leave();
    // He has left already and must not be told to leave again with the others.
    mates.pop_back();
    OrderLate(slot, late);
    host::MadeUpPlayer loading(match->Ground(), {late.id, late.id, slot, team});
    ASSERT_TRUE(loading.Connect());
    for (host::MadeUpPlayer* const mate : mates) mate->Leave();
    EXPECT_FALSE(GetWaveRule()->IsDecided());
    loading.Leave();
    EXPECT_TRUE(GetWaveRule()->IsDecided()) << "now there is nobody";
    // The teams are 0 and 1, so this is the other one: if team 0 is empty, team 1 wins.
    EXPECT_EQ(GetWaveRule()->m_nWinnerTeam, 1 - team);
}

}  // namespace
