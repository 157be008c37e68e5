// What belongs to a mode happens in the sample's match of it.
#include "modes/arcade/escape/rule.h"
#include "tests/match/match_player.h"

#include <functional>

namespace {

struct VipMatch : MatchPlayer {
    const SteadyTime time;
};

TEST_F(VipMatch, HeFightsHisWayOutOrDiesAndHisHuntersFlyAway) {
    const EscapeMatch& rule = GameRule_EscapeTeamMatch::GetInstance();
    std::array<int, 7> events{};
    StartServer(0);
    for (const unsigned seed : {1, 2, 3, 4}) {
        Describe("vip");
        OrderDescribed();
        match->Ground().random.seed(seed);
        ASSERT_TRUE(RunToEnd(900)) << testing::PrintToString(story);
        EXPECT_TRUE(match->WentWell());
        std::ranges::transform(events, rule.m_anEvents, events.begin(), std::plus());
        match->End();
    }
    for (const EscapeEvent event : {EscapeEvent::VipKilled, EscapeEvent::PlayerEscaped, EscapeEvent::VipEscaped})
        EXPECT_GT(events[static_cast<std::size_t>(event)], 0) << testing::PrintToString(events);
    EXPECT_TRUE(WasTold("The VIP kills "));
}

struct PartyStory {
    const char* match;
    std::vector<const char*> parts;
};
struct PartyMatch : MatchPlayer, testing::WithParamInterface<PartyStory> {
    const SteadyTime time;
};

TEST_P(PartyMatch, HasAllThatBelongsToIt) {
    StartServer(0);
    Describe(GetParam().match);
    OrderDescribed();
    ASSERT_TRUE(RunToEnd(900)) << testing::PrintToString(story);
    for (const char* const part : GetParam().parts)
        EXPECT_TRUE(WasTold(part)) << part << " is missing in " << testing::PrintToString(story);
}
INSTANTIATE_TEST_SUITE_P(Sample, PartyMatch,
                         testing::Values(PartyStory{"weapon-master",
                                                    {"at level 2", "at level 3", "at level 4", "at level 5",
                                                     "at level 6", "is the weapon master"}},
                                         PartyStory{"big-heads",
                                                    {"Show time of team 0.", "Show time of team 1.", "is over",
                                                     "with the Trench spade", "Best big head: "}},
                                         PartyStory{
                                             "ghost-injection",
                                             {"with the Field knife", "with the Ranger rifle", "has won the round"}}),
                         [](const auto& info) {
                             return MatchPlayer::NameOfSample({info.param.match, info.index});
                         });

}  // namespace
