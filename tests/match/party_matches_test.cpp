// What belongs to a mode happens in the sample's match of it.
#include "bots/bot.h"
#include "bots/controller.h"
#include "character/character_mgr.h"
#include "modes/arcade/escape/rule.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "tests/match/match_player.h"
#include "tests/support/allocations.h"

#include <algorithm>
#include <array>
#include <functional>
#include <ranges>
#include <set>

namespace {

struct VipMatch : MatchPlayer {};

TEST_F(VipMatch, HeFightsHisWayOutOrDiesAndHisHuntersFlyAway) {
    const EscapeMatch& rule = GameRule_EscapeTeamMatch::GetInstance();
    std::array<int, 7> events{};
    StartServer(0);
    // The events add up over four seeds; no single match has to bring all of them.
    for (const unsigned seed : {1, 2, 3, 4}) {
        Describe("vip");
        OrderDescribed();
        // The random numbers belong to the ground of the match just ordered, so the seed has to
        // come after OrderDescribed and before the first frame.
        match->Ground().random.seed(seed);
        ASSERT_TRUE(RunToEnd(900)) << LastLines(story);
        EXPECT_TRUE(match->WentWell());
        // Adds this match's counts before End, while the match still exists. The shorter of the
        // two ranges sets how many are added.
        std::ranges::transform(events, rule.m_anEvents, events.begin(), std::plus());
        match->End();
    }
    for (const EscapeEvent event : {EscapeEvent::VipKilled, EscapeEvent::PlayerEscaped, EscapeEvent::VipEscaped})
        EXPECT_GT(events[static_cast<std::size_t>(event)], 0) << testing::PrintToString(events);
    EXPECT_TRUE(WasTold("The VIP kills "));
}

struct SampleStory {
    const char* match;
    std::vector<const char*> parts;
};
struct SampleMatch : MatchPlayer, testing::WithParamInterface<SampleStory> {};

TEST_P(SampleMatch, HasAllThatBelongsToIt) {
    constexpr unsigned kMatches = 10;  // not every one has all of it
    // A copy, because parts that were found are struck off and the next match only has to bring
    // the rest.
    std::vector<const char*> missing = GetParam().parts;
    StartServer(0);
    for (unsigned played = 0; played < kMatches && !missing.empty(); ++played) {
        Describe(GetParam().match);
        OrderDescribed();
        // Each attempt gets a seed of its own, so a further match can bring what the earlier ones
        // lacked.
        match->Ground().random.seed(Seed() + played);
        ASSERT_TRUE(RunToEnd(1800)) << LastLines(story);
        EXPECT_TRUE(match->WentWell());
        std::erase_if(missing, [this](const char* part) { return WasTold(part); });
        match->End();
    }
    EXPECT_TRUE(missing.empty()) << testing::PrintToString(missing) << LastLines(story);
}
const SampleStory kStories[] = {
    {"weapon-master", {"at level 2", "at level 3", "at level 4", "at level 5", "at level 6", "is the weapon master"}},
    {"big-heads",
     {"Show time of team 0.", "Show time of team 1.", "is over", "with the Trench spade", "Best big head: "}},
    {"tagging", {" begins to plant the GPS."}},
    {"limited-weapons", {" kills ", ". 30 : ", "has won the round. It stands 30 : "}},
    {"front", {"A tower of team 0 kills ", "A soldier of team 1 kills ", "The camp of team"}},
    {"terminator", {" becomes the terminator."}},
    {"coins", {" has won, with the most points for coins."}},
    {"ghost-injection", {"with the Field knife", "with the Ranger rifle", "has won the round"}},
    {"canyon", {"The gunman is dazed", "Mission 3 is cleared", "Team 1 has won"}},
    {"canyon-hard",
     {"plants an explosive", "Uranus breathes fire on his way", "Mission 6 begins", "Mission 5 is cleared",
      "Team 1 has won"}},
};
INSTANTIATE_TEST_SUITE_P(Sample, SampleMatch, testing::ValuesIn(kStories), [](const auto& info) {
    // NameOfSample takes the info of a test whose parameter is a plain name, so one is built from
    // the match's name and the index.
    return MatchPlayer::NameOfSample({info.param.match, info.index});
});

struct NeckAttacks : MatchPlayer {};

TEST_F(NeckAttacks, CountAsOftenInTheStoryAsInTheResult) {
    BeginSample("neck-attack");
    ASSERT_TRUE(RunToEnd(900));
    EXPECT_TRUE(WasTold(" breaks the neck of "));
    const auto end = std::ranges::find_if(story, [](const auto& line) { return line.find("It stands ") != line.npos; });
    ASSERT_NE(end, story.end());
    // The 7 is the length of "stands " with its space: "It stands 5 : 3." leaves "5 : 3.", and
    // exactly this, up to the end of the line, must also follow "has won, ".
    const std::string score = end->substr(end->find("stands ") + 7);
    EXPECT_TRUE(WasTold("has won, " + score)) << score << LastLines(story);
}

// The states, steps and allocations gather over all matches of a test, so a state that shows up in
// one of them counts for the whole test.
struct BotStates : MatchPlayer {
    std::set<int> states;
    int steps = 0, taken = 0;  ///< memory

    /// Its report comes when everybody has left, and isn't the next match's.
    void EndEarly() {
        match->End();
        engine.RunFrame(kFrame);
        ForgetMessages();
    }
    void WatchBots(bool countsMemory) {
        for (int slot = 0; slot < kMaxPlayers; ++slot) {
            auto* const bot = dynamic_cast<AIServerObject_Bot*>(g_pCharacterMgr->GetCharacter(slot));
            if (!bot || !bot->IsAlive() || g_pRoundMgr->IsBetweenRounds()) continue;
            states.insert(bot->GetController()->GetCurrentStateKind());
            if (!countsMemory) continue;
            const int living = CountPlayers(IsLiving);
            // This is a real update, not a rehearsal: the bot acts and may kill somebody. Hence
            // the living are counted before and after it.
            const int needed = CountAllocations(engine, [&] { bot->Update(); });
            if (CountPlayers(IsLiving) != living) continue;  // a death takes some
            taken += needed;
            ++steps;
        }
    }
};

/// Over the side of a ramp, past bots that stand on guard, and away from a closed door.
TEST_F(BotStates, NobodyGetsStuckOnHisWay) {
    constexpr float kLongest = 10;  // seconds
    StartServer(0);
    for (unsigned played = 0; played < 12; ++played) {
        Describe(played % 2 == 0 ? "bots-kills" : "bots-knives");
        description.room.goal = 60;
        OrderDescribed();
        // The two kinds alternate and each pair shares a seed: matches 0 and 1 use 1, matches 10
        // and 11 use 6.
        match->Ground().random.seed(played / 2 + 1);
        struct Stop {
            LTVector m_vPlace;
            float m_fSeconds = 0;
        };
        std::array<Stop, kMaxPlayers> stops;
        for (int step = 0; step < 400 && !match->IsOver(); ++step) {
            Run(0.5f);
            for (int slot = 0; slot < kMaxPlayers; ++slot) {
                auto* const bot = dynamic_cast<AIServerObject_Bot*>(g_pCharacterMgr->GetCharacter(slot));
                Stop& stop = stops[static_cast<std::size_t>(slot)];
                // The test for a bot has to stay first, as the others use the pointer. Being dead,
                // between rounds, in another state or more than 100 units from the noted place
                // starts the clock again.
                if (!bot || !bot->IsAlive() || g_pRoundMgr->IsBetweenRounds() ||
                    bot->GetController()->GetCurrentStateKind() != kBotStateDefaultMove ||
                    VectorDistance(stop.m_vPlace, bot->GetPosition()) > 100) {
                    // Sets the seconds back to 0 as well, through the default of the member.
                    stop = {bot ? bot->GetPosition() : LTVector{}};
                    continue;
                }
                stop.m_fSeconds += 0.5f;
                const LTVector& place = stop.m_vPlace;
                // Twenty looks in a row within 100 units of one place make 10 seconds and fail; 19
                // make 9.5 and pass. Walking in a small circle counts as stuck, too.
                EXPECT_LT(stop.m_fSeconds, kLongest) << description.map << " " << played << ": " << slot << " at "
                                                     << place.x << " " << place.y << " " << place.z;
            }
        }
        EndEarly();
    }
}

TEST_F(BotStates, AreAllUsedAndTakeNoMemory) {
    constexpr std::array kMatches{"bots-kills", "bots-knives", "bots-mixed"};
    const auto isMissing = [this](int state) {
        return state != kBotStateMovingGuard && !states.contains(state);  // which is rare
    };
    const auto all = std::views::iota(int{kBotStateDefaultIdle}, kBotStateTracedAttackByJump + 1);
    StartServer(0);
    // Plays three matches at least, one of each kind. After that it goes on only while a state
    // hasn't been seen, up to 20 in all.
    for (unsigned played = 0; played < 3 || (played < 20 && std::ranges::any_of(all, isMissing)); ++played) {
        Describe(kMatches[played % kMatches.size()]);
        description.room.goal = 60;
        OrderDescribed();
        match->Ground().random.seed(played);
        for (int frame = 0; frame < 200 * 60 && !match->IsOver(); ++frame) {
            RunFrame();
            // Every frame adds states, but memory is counted from frame 1230 on and then at each
            // 30th frame, so allocations of the first 1200 frames stay out of the ratio.
            WatchBots(frame > 20 * 60 && frame % 30 == 0);
        }
        EndEarly();
    }
    EXPECT_TRUE(std::ranges::none_of(all, isMissing)) << testing::PrintToString(states);
    EXPECT_GT(steps, 1000);
    // This is an integer division: with 1049 steps the limit is 20, so 19 allocations pass and 20
    // don't.
    EXPECT_LT(taken, steps / 50) << "but for what is looked up once, like how a bot uses its next weapon";
}

}  // namespace
