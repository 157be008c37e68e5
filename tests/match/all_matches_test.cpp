// All matches of the sample in turn in one process, twice, with people who come late, leave and come back.
#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "shell/globals.h"
#include "tests/match/match_player.h"
#include "tests/support/allocations.h"

namespace {

constexpr std::size_t kGroups = 6;    // that run side by side
constexpr float kSeconds = 75;        // of each match
constexpr std::size_t kNoise = 2048;  // bytes: queues take their memory in pieces

struct AllMatches : MatchPlayer, testing::WithParamInterface<std::size_t> {
    using Users = std::map<int, host::RoomUser>;

    /// Answers what has happened.
    std::vector<std::string> PlayGroup() {
        engine.clock = {};
        StartServer(0);
        story.clear();
        const std::vector<std::string> names = ListSample();
        for (std::size_t i = GetParam(); i < names.size(); i += kGroups) {
            story.push_back("--- " + names[i]);
            Play(names[i]);
        }
        match.reset();
        description = {};
        ForgetMessages();
        log = {};
        return std::exchange(story, {});
    }

    void Play(const std::string& name) {
        SCOPED_TRACE(name);
        Describe(name);
        Users& users = description.room.users;
        const auto last = std::prev(users.end());
        const auto late = last->second.isComputer || users.size() == 1 ? Users::node_type() : users.extract(last);
        OrderDescribed();
        const std::size_t told = story.size();
        for (std::uint32_t frame = 0; frame < kSeconds * 60 && !match->IsOver(); ++frame) {
            SRand(frame);
            SeedRandom(frame);
            RunFrame();
            if (late) ComeAndGo(frame, late.key(), late.mapped());
        }
        EXPECT_TRUE(match->WentWell());
        EXPECT_TRUE(std::any_of(story.begin() + static_cast<std::ptrdiff_t>(told), story.end(), IsHit) ||
                    IsMonsterHurt());
        match->End();
        engine.RunFrame(kFrame);
        ForgetMessages();  // what is said of this match is none of the next one's business
    }

    /// A boss may outlast the time without killing anybody.
    static bool IsMonsterHurt() {
        return g_pAIServerObjectManager &&
               std::ranges::any_of(g_pAIServerObjectManager->m_mapAIObjects, [](const auto& entry) {
                   return entry.second->m_nHealth < entry.second->m_nMaxHealth;
               });
    }

    void ComeAndGo(std::uint32_t frame, int lateSlot, const host::RoomUser& late) {
        switch (frame) {
            case 30: return Player(0).Leave();  // while the others still come
            case 5 * 60: EXPECT_TRUE(Player(0).Enter()); return;
            case 14 * 60: return Player(1).Leave();
            case 15 * 60: return AddLate(lateSlot, late);
            case 20 * 60: EXPECT_TRUE(Player(1).Enter()); return;
            case 30 * 60: return Player(2).Leave();
        }
    }
};

TEST_P(AllMatches, GoTheSecondTimeLikeTheFirst) {
    const std::vector<std::string> first = PlayGroup();
    const std::size_t bytes = CountLiveBytes();
    ExpectSameStory(PlayGroup(), first);
    EXPECT_LT(CountLiveBytes(), bytes + kNoise);
}
INSTANTIATE_TEST_SUITE_P(Matches, AllMatches, testing::Range(std::size_t{0}, kGroups));

}  // namespace
