/*
 * Checks the demolition objective by driving it by hand, and apart from it how call names are made
 * from patterns. The fixture hands a DemolitionOperation to an objectives manager and records what
 * its three callbacks say. The tests act on the global g_pExplosive directly; the operation takes
 * notice of this at the next Update, so a change must be followed by one before its events or
 * results can be checked.
 */
#include "modes/team/objectives.h"
#include "equipment/explosive.h"
#include "modes/team/spy/call_names.h"
#include "protocol/notices.h"
#include "shell/room_info.h"
#include "tests/support/match_fixture.h"
#include "tests/support/packed_tables.h"

namespace {

using TeamMatch::DemolitionOperation;

constexpr std::uint16_t kBomb = 15;  // of sample/butes/
constexpr int kPlanter = 100, kDefuser = 108;

struct Demolition : MatchFixture {
    Demolition() {
        engine.SetDataFolders({PackedTables()});
        StartMatch(kGameTypeTeamMatch);
        // Slot 8 gets the number 100 + 8 = 108, which is kDefuser; slots 0 and 1 are on the
        // planter's team.
        for (const int slot : {0, 1, 8}) {
            UserInfo& user = *GetUserInfoSlot(slot);
            user.bInUse = true;
            user.nUserNumber = kPlanter + slot;
            user.nTeam = static_cast<std::uint8_t>(TeamOfSlot(slot));
        }
        bomb->m_OnBombGiven = [this](std::uint8_t player) { carrier = player; };
        bomb->m_OnEvent = [this](auto event, int user) { events.emplace_back(static_cast<int>(event), user); };
        bomb->m_OnResult = [this](std::uint8_t result) { results.push_back(result); };
        EXPECT_TRUE(objectives.AddOperation(0, bomb));
    }
    // Clears the lists after the first Update, so that tests see just what follows. The carrier is
    // kept, as it is set during that very start.
    void Start() {
        objectives.Start();
        objectives.Update(0.1f);
        events.clear();
        results.clear();
    }
    void Plant() { ASSERT_TRUE(g_pExplosive->Plant({}, {}, 0, kPlanter, true)); }

    std::shared_ptr<DemolitionOperation> bomb = std::make_shared<DemolitionOperation>(kBomb);
    TeamMatch::OperationalObjectivesManager objectives;
    std::uint8_t carrier = kNoPlayer;
    std::vector<std::pair<int, int>> events;
    std::vector<int> results;
};

TEST_F(Demolition, GivesTheBombToWhoMayCarryIt) {
    Start();
    EXPECT_EQ(carrier, kNoPlayer) << "nobody may";
    EXPECT_TRUE(Heard({}, MSG_SC_C4_CARRIEDBY).empty());
    bomb->m_MayCarry = [](std::uint8_t player, bool) { return player != 0; };
    Start();
    EXPECT_EQ(carrier, 1) << "8 is of the other team";
    EXPECT_EQ(GetUserInfoSlot(1)->anWeapon.back(), kBomb);
    EXPECT_EQ(Heard({}, MSG_SC_C4_CARRIEDBY).size(), 1u);
    objectives.Stop();
    EXPECT_EQ(GetUserInfoSlot(1)->anWeapon.back(), kNoWeapon);
    // The operation from the fixture still holds its place after Stop, so a second one for the
    // same 0 is refused.
    EXPECT_FALSE(objectives.AddOperation(0, std::make_shared<DemolitionOperation>(kBomb)));
}

TEST_F(Demolition, EndsWithItsRound) {
    Start();
    Plant();
    objectives.Stop();
    EXPECT_EQ(g_pExplosive->m_nState, BombState::None) << "or it goes off in the pause";
}

TEST_F(Demolition, TellsWhatHappensToTheBombAndOnceHowItEnds) {
    Start();
    Plant();
    objectives.Update(0.1f);
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(g_pExplosive->StartDefuse(kDefuser, {}));
        objectives.Update(0.1f);
        ASSERT_TRUE(g_pExplosive->CancelDefuse(kDefuser));
        objectives.Update(0.1f);
    }
    using Events = std::vector<std::pair<int, int>>;
    // Each cancelled defusal brings the planted state, 2, back with -1 for nobody.
    EXPECT_EQ(events, (Events{{2, kPlanter}, {3, kDefuser}, {2, -1}, {3, kDefuser}, {2, -1}}));
    g_pExplosive->Explode();
    for (int i = 0; i < 3; ++i) objectives.Update(0.1f);
    EXPECT_EQ(results, std::vector{1});

    Start();
    Plant();
    // No Update lies between planting and defusing, so the planting is never reported and 4 is the
    // single event.
    g_pExplosive->DefuseSuccess(kDefuser);
    for (int i = 0; i < 3; ++i) objectives.Update(0.1f);
    EXPECT_EQ(events, (Events{{4, kDefuser}}));
    EXPECT_EQ(results, std::vector{0});
}

TEST(CallNames, OnlyAPatternForOneNumberGetsIt) {
    // A pattern is filled in when it asks for exactly one plain number; the others come back
    // unchanged, with %% still as two signs. The huge width is refused too.
    constexpr std::pair<const char*, const char*> kCases[] = {
        {"BlackList%02d", "BlackList07"},
        {"100%% %d", "100% 7"},
        {"%s", "%s"},
        {"%d of %d", "%d of %d"},
        {"%n", "%n"},
        {"Nobody", "Nobody"},
        {"100%%", "100%%"},
        {"%", "%"},
        {"%999999999d", "%999999999d"},
    };
    for (const auto& [pattern, name] : kCases) EXPECT_EQ(Spy::MakeCallName({pattern, ""}, 0, 7), name);
}

}  // namespace
