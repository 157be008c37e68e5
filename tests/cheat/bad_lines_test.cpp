// Honest people on bad lines, in a match whose server throws out whoever seems to cheat.
#include "cheat/options.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "protocol/throwing.h"
#include "tests/support/packed_tables.h"
#include "tests/support/played_match.h"

namespace {

// Plays whole matches through clients. Run lets server and clients hear each other, while Stall
// only passes server time, so a client goes on believing what it last heard. What a client says is
// handled at once, so the tests can ask for the verdict right after a report.
struct BadLines : PlayedMatch {
    BadLines() { engine.SetDataFolders({"sample/strict", PackedTables(), "sample"}); }
    ~BadLines() override {
        for (ICheckHack* const option : GetCheckOptions()) option->m_bActive = false;  // the tests after this one
    }
    // Repeated reports arrive in the same instant, like a bunch released by a bad line. The tests
    // reckon ten of them to a second.
    static void Report(MatchClient& player, const LTVector& place, int times = 1) {
        for (int i = 0; i < times; ++i)
            player.Say(MSG_CS_VELANDROT, GAMEPROTO_CS_VELANDROT{.m_vPosition = place, .m_nInterval = 10});
    }
    static bool IsReported(const MatchClient& player) { return player.Character().m_bHackReported; }
    /// Nothing gets through to the clients, nor from them.
    void Stall(int seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) engine.RunFrame(1.0f / 60);
    }
};

TEST_F(BadLines, BringTwoReportsOfALongFallAtOnce) {
    Begin();
    constexpr LTVector kTop{0, 5000, 0};
    for (const int slot : {0, 8}) {
        At(slot).Character().SendPlayerWarp(kTop);
        Run(0.1f);
        // Confirms the warp from the client's side, so the fall below starts from a place that
        // both sides agree on.
        Report(At(slot), kTop, 3);
    }
    Report(At(8), {0, 90, 0});
    EXPECT_TRUE(IsReported(At(8))) << "nobody is down at once";
    for (int report = 1; report <= 24; ++report) {
        const float time = static_cast<float>(report) / 10;
        // The fall follows 850 t², so after 2.4 s it has covered 4896 and ends at a height of 104.
        // Reports come in pairs, each followed by 0.2 s, so the second of a pair is always ahead
        // of its time.
        Report(At(0), kTop - LTVector{0, 850 * time * time, 0});
        ASSERT_FALSE(IsReported(At(0))) << time;
        if (report % 2 == 0) Run(0.2f);
    }
    // The height is nearly that of the last report, so only the 400 to the side can give the
    // player away.
    Report(At(0), {400, 90, 0});
    EXPECT_TRUE(IsReported(At(0))) << "nobody falls sideways";
}

TEST_F(BadLines, StallWhileTheServerMovesPeopleOn) {
    Begin();
    // Warps the player to the mirrored z while her client hears nothing, then reports the old
    // place for the whole stall. Returns that place so the caller can test what is accepted later.
    const auto moveOn = [&](MatchClient& player, int seconds) {
        const LTVector old = player.Middle();
        player.Character().SendPlayerWarp({old.x, old.y, -old.z});
        Stall(seconds);
        Report(player, old, seconds * 10);
        EXPECT_FALSE(IsReported(player)) << seconds;
        return old;
    };
    const LTVector old = moveOn(At(0), 4);
    Run(0.1f);  // now she hears of it, and says that she is there
    Report(At(0), At(0).Middle(), 3);
    EXPECT_FALSE(IsReported(At(0)));
    // Reporting the new place has ended the leniency, so the old one now counts as a jump.
    Report(At(0), old);
    EXPECT_TRUE(IsReported(At(0))) << "nobody has sent her back";

    Report(At(8), moveOn(At(8), 4) + LTVector{400, 0, 0});
    EXPECT_TRUE(IsReported(At(8))) << "that is a third place";
    // Even after 11 s the reports themselves are forgiven; the verdict falls only in the Run that
    // follows.
    moveOn(At(1), 11);
    Run(0.1f);
    EXPECT_TRUE(IsReported(At(1))) << "patience has an end";
}

TEST_F(BadLines, StallAsARoundBegins) {
    Begin({.users = Users({0, 1, 8})});
    for (const int slot : {0, 1}) At(slot).TakeWeapon(kTargetSlotPrimary);
    Run(4);  // nobody is hurt just after his respawn
    At(0).Shoot(At(8), 120, 2);
    const CPlayerObj& character = At(0).Character();
    const std::uint32_t life = character.m_nRespawnCount;
    // Stops within a second of the respawn, before any client has heard of it, and gives up after
    // 30 s.
    for (int second = 0; second < 30 && character.m_nRespawnCount == life; ++second) Stall(1);
    ASSERT_GT(character.m_nRespawnCount, life);
    // Middle is still the place from the client's last life. At ten reports a second, 100 stand
    // for 10 s of not hearing, which is forgiven, and 300 for 30 s, which is not.
    for (const auto& [slot, reports] : {std::pair(0, 100), {1, 300}}) {
        Report(At(slot), At(slot).Middle(), reports);
        At(slot).Shoot(At(8), 5);
        EXPECT_EQ(IsReported(At(slot)), reports == 300) << "in the end everybody has to hear of it";
    }
}

TEST_F(BadLines, BringSeveralAxesAtOnce) {
    constexpr std::uint16_t kAxe = 1379;
    Begin({.throwingAxes = true, .users = Users({0, 8})});
    At(0).Character().GiveWeapon(kAxe);
    At(0).TakeWeapon(kTargetSlotMelee);
    Run(1);
    ASSERT_EQ(At(0).WeaponIn(kTargetSlotMelee), kAxe);
    const auto countThrown = [&](int axes) {
        // Clears what the other client has heard, so the count covers this burst alone.
        ForgetMessages();
        for (int i = 0; i < axes; ++i)
            At(0).Say(MSG_CS_THROWGRENADE,
                      GAMEPROTO_CS_THROWGRENADE{
                          .m_vPosition = At(0).Eyes(), .m_vVelocity = {0, 0, 2000}, .m_nWeaponId = kAxe});
        return At(8).CountHeard(MSG_SC_THROWGRENADE);
    };
    EXPECT_EQ(countThrown(1), 1u);
    for (int pause = 0; pause < 4; ++pause) {
        Stall(3);
        // How many of the three get through is left open; what matters is that such bunches, four
        // times over, don't add up to a verdict.
        countThrown(3);
        EXPECT_FALSE(IsReported(At(0))) << pause;
    }
    Stall(3);
    // A pause of 3 s earns no stock of throws: one of the 16 goes out, and this many at once is no
    // longer put down to the line.
    EXPECT_EQ(countThrown(16), 1u);
    EXPECT_TRUE(IsReported(At(0)));
}

}  // namespace
