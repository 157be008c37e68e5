// A server with all its checks on reports nobody who plays honestly, in any match, on any usual line.
#include "cheat/checks.h"
#include "cheat/game_option.h"
#include "protocol/movement.h"
#include "protocol/weapon.h"
#include "tests/match/match_player.h"

namespace {

// Sample matches are played with the strict options in force, and the log must hold no line that
// IsReport recognizes. The constructor lays the options file down before a server starts, and the
// destructor puts a mild one in its place. Play runs one match on one server, while
// PlayOnTwoServers moves it to a second one midway. The derived fixtures reuse this with fewer
// users or other samples.
struct StrictServer : MatchPlayer, testing::WithParamInterface<std::string> {
    StrictServer() {
        std::filesystem::create_directories(folder);
        std::filesystem::copy_file("sample/strict/GameOption.ini", folder / "GameOption.ini",
                                   std::filesystem::copy_options::overwrite_existing);
    }
    ~StrictServer() override {
        match.reset();
        WriteFile("GameOption.ini", "[Common]\nversion=1\n");  // the tests after this one want no checks
        // The options are a singleton that outlives this fixture, so changing the file isn't
        // enough: they must be read again.
        EXPECT_TRUE(CGameOption::GetInstance().Load());
    }

    static bool IsReport(const std::string& line) {
        return line.starts_with("!hack") || line.find("HACK DETECTED") != line.npos ||
               line.find("[SkillHack]") != line.npos || line.find("[RoundKick]") != line.npos;
    }
    /// The cameras of those who are dead, or wait for their turn, jump from one to the other.
    void LetOthersWatch(std::uint32_t frame) const {
        if (frame % 30 != 0) return;
        for (const auto& player : match->Ground().players) {
            if (!player->IsInside() || player->IsAlive()) continue;
            // Only multiples of 30 get here, so frame % 60 is 0 or 30 and x is -750 or 750: a jump
            // of 1500 every half second.
            const LTVector place{frame % 60 * 50 - 750.0f, 400, 0};
            player->Say(MSG_CS_VELANDROT, GAMEPROTO_CS_VELANDROT{.m_vPosition = place, .m_nInterval = 50});
            player->Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
        }
    }
    void Play(host::SlowLine line) {
        StartServer(0);
        // Makes sure that the checks are on, as silence would otherwise prove nothing.
        ASSERT_GT(std::ranges::count_if(GetCheckOptions(), &ICheckHack::IsActive), 10);
        OrderDescribed(std::move(line));
        for (std::uint32_t frame = 0; frame < kSeconds * 60 && !match->IsOver(); ++frame) {
            SRand(frame + Seed());  // the module takes its seed from the time of day
            SeedRandom(frame + Seed());
            RunFrame();
            LetOthersWatch(frame);
        }
        EXPECT_TRUE(match->WentWell()) << LastLines(story);
        EXPECT_TRUE(WasAnybodyHit());
        // GoogleTest evaluates the streamed part only on failure, when there is a report to find;
        // otherwise this would dereference the end of the log.
        EXPECT_EQ(std::ranges::count_if(log, IsReport), 0) << *std::ranges::find_if(log, IsReport);
        match->End();
    }
    /// The match goes on on another server after a while.
    void PlayOnTwoServers() {
        BeginSample(GetParam());
        for (std::uint32_t frame = 0; frame < kSeconds * 60 && !match->IsOver(); ++frame) {
            SRand(frame + Seed());
            SeedRandom(frame + Seed());
            RunFrame();
            if (frame != 45 * 60) continue;
            // Taken while the old match still stands, since End and EndWorld follow. Resume comes
            // last, because it needs the new match that OrderDescribed has ordered.
            GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
            ForgetMessages();
            match->End();
            engine.EndWorld();
            ForgetMessages();
            OrderDescribed();
            Resume(state);
        }
        EXPECT_EQ(std::ranges::count_if(log, IsReport), 0) << *std::ranges::find_if(log, IsReport);
        match->End();
    }
    static constexpr float kSeconds = 150;
};

TEST_P(StrictServer, TrustsHonestPlayers) {
    Describe(GetParam());
    Play({});
}
TEST_P(StrictServer, TrustsHonestPlayersOnSlowLines) {
    Describe(GetParam());
    Play({20, 400, Seed()});
}
INSTANTIATE_TEST_SUITE_P(Matches, StrictServer, testing::ValuesIn(StrictServer::ListSample()),
                         StrictServer::NameOfSample);

struct StrictCamps : StrictServer {};
TEST_P(StrictCamps, AreShotDownByHonestPlayers) {
    Describe(GetParam());
    auto& users = description.room.users;
    // The comparison spares slot kMaxPlayers / 2 itself, the first of the upper half. It has to
    // happen before Play, which orders the match from this description.
    std::erase_if(users, [](const auto& user) { return user.first > kMaxPlayers / 2; });  // one defends his camp alone
    Play({});
}
INSTANTIATE_TEST_SUITE_P(Matches, StrictCamps, testing::Values("pass"), StrictServer::NameOfSample);

struct StrictServers : StrictServer {};
TEST_P(StrictServers, TrustThoseWhoComeFromAnotherOne) { PlayOnTwoServers(); }
INSTANTIATE_TEST_SUITE_P(Matches, StrictServers, testing::Values("bomb", "money", "soccer", "spy", "tagging"),
                         StrictServer::NameOfSample);

}  // namespace
