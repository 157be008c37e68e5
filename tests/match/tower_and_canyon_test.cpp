// Ten matches of tower and canyon in one process, in new worlds and in the one that is there. People come late and
// leave, some matches are left by all.
#include "tests/match/match_player.h"

#include <algorithm>
#include <span>

namespace {

// Plays the plans one after the other and checks that each match tells the same story and sends
// the same report, byte by byte, as the first with the same map and the same way of ending. Play
// orders a match and drives it frame by frame, and ComeAndGo moves people in and out at fixed
// seconds.
constexpr std::uint32_t kFrames = 30;  // in a second

struct Plan {
    const char* name;
    bool loadsWorld;
    bool isLeft;  ///< by everybody, one after the other
};
constexpr Plan kPlans[] = {{"tower", true, false},  {"canyon", true, false}, {"tower", true, true},
                           {"tower", false, false}, {"canyon", true, true},  {"canyon", false, false},
                           {"tower", true, false},  {"tower", false, true},  {"canyon", true, false},
                           {"canyon", false, true}};

struct TowerAndCanyon : MatchPlayer {
    void Play(const Plan& plan) {
        Describe(plan.name);
        description.mapOptions.loadWorld = plan.loadsWorld;
        // The match is ordered without the last user. The extracted node keeps his slot as its
        // key, and ComeAndGo adds him at second 30.
        auto late = description.room.users.extract(std::prev(description.room.users.end()));
        reports.clear();
        OrderDescribed();
        story.clear();
        for (std::uint32_t frame = 0; frame < 900 * kFrames && !match->IsOver() && reports.empty(); ++frame) {
            // Both generators start anew from the frame number, so what earlier matches have drawn
            // can't change this one.
            SRand(frame);
            SeedRandom(frame);
            engine.RunFrame(1.0f / kFrames);
            HearServerApp();
            match->Update(1.0f / kFrames);
            if (frame % kFrames == 0) ComeAndGo(frame / kFrames, plan.isLeft, late);
        }
        match->End();
        // One more frame after the end, so that a report sent twice is heard too and spoils the
        // count of one.
        engine.RunFrame(1.0f / kFrames);
        HearServerApp();
        ForgetMessages();
        // If Anna's line is missing, find gives the end and the whole story is erased, which the
        // next assertion notices.
        story.erase(story.begin(), std::ranges::find(story, "Anna enters."));  // the level's things are put in order
        ASSERT_FALSE(story.empty());
    }
    static std::span<const char> Bytes(const GameEndImage& report) {
        return {reinterpret_cast<const char*>(&report), sizeof report};
    }
    void ComeAndGo(std::uint32_t second, bool isLeft, std::map<int, host::RoomUser>::node_type& late) {
        constexpr std::uint32_t kFirstLeaver = 60;
        if (second == 14) Player(1).Leave();
        if (second == 20) EXPECT_TRUE(Player(1).Enter());
        if (second == 30) AddLate(late.key(), late.mapped());
        // One leaves each second: with 8 players, player 0 goes at 60 and player 7 at 67. The
        // lower bound comes first, as the unsigned difference would wrap before second 60.
        if (isLeft && second >= kFirstLeaver && second < kFirstLeaver + match->Ground().players.size())
            Player(second - kFirstLeaver).Leave();
    }
};

TEST_F(TowerAndCanyon, GoLikeTheFirstAndReportOnce) {
    StartServer(kGameTypeAI3);
    std::map<std::pair<std::string, bool>, std::pair<std::vector<std::string>, GameEndImage>> firsts;
    for (const Plan& plan : kPlans) {
        SCOPED_TRACE(std::string(plan.name) + (plan.loadsWorld ? " in a new world" : "") +
                     (plan.isLeft ? ", left" : ""));
        Play(plan);
        ASSERT_EQ(reports.size(), 1u) << LastLines(story);
        EXPECT_EQ(reports[0].m_nOutcome, !plan.isLeft);
        // The key leaves out loadsWorld, so new and reused worlds must agree. try_emplace keeps an
        // entry that is there: the fourth and the seventh plan are both compared with the first.
        const auto [first, isNew] = firsts.try_emplace({plan.name, plan.isLeft}, story, reports[0]);
        if (isNew) continue;
        ExpectSameStory(story, first->second.first);
        const auto report = Bytes(reports[0]);
        // Comparing the offset of the first difference with the size makes a failure name the
        // byte.
        EXPECT_EQ(std::ranges::mismatch(report, Bytes(first->second.second)).in1 - report.begin(), report.size());
    }
}

}  // namespace
