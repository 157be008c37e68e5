// The sample's escape with a VIP.
#include "modes/arcade/escape/rule.h"
#include "tests/match/match_player.h"

#include <functional>

namespace {

// Plays the sample four times with different seeds and adds up the events that the rule has
// counted, because a single match needn't show every outcome. Over all four the VIP must have been
// killed at least once and have escaped at least once, and a player must have escaped.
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

}  // namespace
