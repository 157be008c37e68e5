// People leave a match and come back: they begin like everybody.
#include "character/character_mgr.h"
#include "character/damage.h"
#include "data/tp_bute.h"
#include "player/function_items.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/throwing.h"
#include "protocol/user_stat.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/shell_state.h"
#include "tests/support/played_match.h"
#include "tests/support/reports.h"

namespace {

// Plays matches in which somebody leaves his slot and enters it again, then compares his character
// and the user reports with what they were before. Reports pile up among the messages of the
// engine, so the tests forget the old ones before the step whose report they count. Without that,
// the exact counts would include earlier reports.
class Comeback : public PlayedMatch {
protected:
    // The user of slot 8 owns one stack of three items, which the tests of used items count down
    // from. The other tests leave the default, as they don't look at it.
    void BeginMonsters(int item = kCoin) {
        constexpr int kQuarry = 11, kEasy = 5;
        host::Room match{.gameType = kGameTypeAI, .winType = kEasy, .rounds = 1, .users = Users({8, 9})};
        match.users[8].items = {{.id = item, .count = 3, .serial = 7}};
        Begin(match, {}, kQuarry);
    }
    // A failed assertion in here ends this helper, not the test that calls it.
    void LeaveAndComeBack(int slot) {
        At(slot).Leave();
        Run(1);
        ASSERT_TRUE(At(slot).Enter());
    }
    // Empties the messages after reading, so the next call finds just the reports sent since this
    // one.
    std::vector<UserStatImage> TakeReports() {
        const auto reports = ReadReports<UserStatImage>(engine, AppNotice::UserReport);
        ForgetMessages();
        return reports;
    }

    static constexpr std::uint16_t kGrenade = 12;
    static constexpr int kCoin = 999;  // no item of the sample: the count alone matters
};

TEST_F(Comeback, BringsAllLivesAndNoOldTimeIsPaidAgain) {
    BeginMonsters();
    const int lives = At(8).Character().m_nBaseLife;
    ASSERT_GT(lives, 0);
    // Runs once more than there are lives in reserve: with 3 of them he dies four times, as the
    // life he begins with isn't counted among them.
    for (int life = 0; life <= lives; ++life) {
        RunUntil([&] { return At(8).Character().m_bAlive; });
        Run(4);  // in which nothing hurts
        // The damage needs a living target that is no longer protected, hence the two waits before
        // it.
        DamageStruct{.m_fDamageAmount = 500}.Send({}, At(8).Character().m_hObject, true);
        ASSERT_FALSE(At(8).Character().m_bAlive);
    }
    Run(70);
    ForgetMessages();
    LeaveAndComeBack(8);
    const std::vector<UserStatImage> first = TakeReports();
    ASSERT_EQ(first.size(), 1u);
    EXPECT_GT(first[0].m_nGP, 0);
    EXPECT_EQ(At(8).Character().m_nBaseLife, lives);
    Run(15);
    EXPECT_TRUE(At(8).Character().m_bAlive);
    At(8).Leave();
    const std::vector<UserStatImage> second = TakeReports();
    ASSERT_EQ(second.size(), 1u);
    // The first report has paid for the long wait before he left. Anything above zero here would
    // be that same time, paid a second time.
    EXPECT_EQ(second[0].m_nGP, 0);
}

/// The bonus for kills has the rate of one table for who leaves, and of another one for the host of a match that moves.
TEST_F(Comeback, PaysMonstersByTheWayInWhichOneLeaves) {
    BeginMonsters();
    // Sets the kills by hand and asks the manager what they earn without the bonus, so the
    // expected sums below follow from its own answer.
    const auto earned = [&](int slot) {
        At(slot).Character().m_tScore[kScoreAIKills] = 1'000'050;
        return g_pRoundMgr->m_EPMgr.LogUserEP(At(slot).Character().m_nUsn);
    };
    // Both sums are taken before anybody leaves, while both characters are still seated.
    const int ofLeaver = earned(9), ofHost = earned(8);
    ForgetMessages();
    At(9).Leave();
    const std::vector<UserStatImage> leavers = TakeReports();
    ASSERT_EQ(leavers.size(), 1u);
    // If the manager said 100, the leaver would get (100 + 640) * 1.75 = 1295 and the host below
    // (100 + 2000) * 1.75 = 3675. The cast cuts off a fraction.
    EXPECT_EQ(leavers[0].m_nEP, static_cast<int>((ofLeaver + 20 * 32) * 1.75));
    // Makes slot 8 the host by hand, since he is the one expected to hear the statistics at the
    // hand-over.
    g_pSShell->m_nHostSlot = 8;
    engine.ReceiveFromServerApp(host::OrderHandOver());
    const auto told = At(8).Heard<GAMEPROTO_SC_HOST_USER_STAT>(MSG_SC_HOST_USER_STAT);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].m_nEP, static_cast<int>((ofHost + 20 * 100) * 1.75));
}

TEST_F(Comeback, IsPaidForTheNextGrenade) {
    Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 20, .respawnTime = 3});
    const auto throwGrenade = [&] {
        At(0).TakeWeapon(kTargetSlotThrowable1);
        At(0).Say(MSG_CS_THROWGRENADE,
                  GAMEPROTO_CS_THROWGRENADE{
                      .m_vPosition = At(0).Middle(), .m_vVelocity = {0, 100, 800}, .m_nWeaponId = kGrenade});
    };
    throwGrenade();  // and hits nobody
    LeaveAndComeBack(0);
    RunUntil([&] { return At(0).Character().m_bAlive; });
    Run(1);
    throwGrenade();
    Run(3);
    // The blast is dealt directly in the name of slot 0, so the test doesn't depend on where the
    // second grenade flies. The kill has to count although an earlier grenade was thrown before he
    // left.
    At(8).SufferBlast(At(8).Middle(), {.weapon = kGrenade, .damage = 130, .radius = 600}, 0);
    ASSERT_FALSE(At(8).Character().m_bAlive);
    EXPECT_EQ(At(0).Character().m_tScore[kScoreKills], 1);
}

TEST_F(Comeback, BringsNoMoney) {
    host::Room match{.gameType = kGameTypeMoneyMatch, .rounds = 3, .users = Users({0, 1, 8, 9})};
    Begin(match);
    EXPECT_EQ(At(0).Character().m_nGameMoney, GetTPBute()->GameStartTP);
    // An amount that would show up again if his old money came back with him.
    At(0).Character().m_nGameMoney = 50;
    LeaveAndComeBack(0);
    EXPECT_EQ(At(0).Character().m_nGameMoney, GetTPBute()->GameStartTP);
}

TEST_F(Comeback, FollowsAReportOfHisItems) {
    constexpr int kSecondChance = 141;  // of the sample
    BeginMonsters(kSecondChance);
    CPlayerObj& character = At(8).Character();
    const int lives = character.m_nBaseLife;
    for (int life = 0; life <= lives; ++life) {
        RunUntil([&] { return character.m_bAlive; });
        Run(4);  // in which nothing hurts
        DamageStruct{.m_fDamageAmount = 500}.Send({}, character.m_hObject, true);
    }
    // He asks for the item when his lives are used up, so coming alive again afterwards is the
    // work of the item.
    ASSERT_TRUE(!character.m_bAlive && IsOutOfLives(g_pRoundMgr->m_RespawnInfo[8]));
    At(8).Say(MSG_CS_USEFUNCITEM_REQ, GAMEPROTO_CS_USEFUNCITEM_REQ{.m_nItemId = kSecondChance});
    RunUntil([&] { return character.m_bAlive; });
    ForgetMessages();
    At(8).Leave();
    const std::vector<UserStatImage> reports = TakeReports();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].m_nItem[0], kSecondChance);
    // One of the three was used: the report carries the 2 that remain and, apart from them, the 1
    // that was spent.
    EXPECT_EQ(reports[0].m_nItemValue[0], 2u) << "are left";
    EXPECT_EQ(reports[0].m_nItemExtra[0], 1u) << "was used";
}

/// What the application says of his items when it seats him anew counts again.
TEST_F(Comeback, BringsNoUsedUpItems) {
    BeginMonsters();
    OwnedItem& item = At(8).Character().m_aInventory[0];
    // Imitates one use without playing it: the count goes from 3 to 2 and the uses from 0 to 1.
    --item.nCount;
    ++item.nUses;
    LeaveAndComeBack(8);
    // Coming back by himself keeps the smaller count. The uses start at zero again, or the next
    // report would count the same one twice.
    EXPECT_EQ(At(8).Character().m_aInventory[0].nCount, 2);
    EXPECT_EQ(At(8).Character().m_aInventory[0].nUses, 0u) << "that use is reported";
    At(8).Leave();
    // The order still carries the three items with which the room was made, and it overrides the 2
    // he had left.
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 8, room.users.at(8)));
    ASSERT_TRUE(At(8).Enter());
    EXPECT_EQ(At(8).Character().m_aInventory[0].nCount, 3);
}

// --- Whose place it is

/// He has lost his line, and the engine hasn't noticed yet.
TEST_F(Comeback, ASeatedUserNeedntWaitUntilHisOldLineCloses) {
    Begin();
    const HCLIENT old = At(0).Client();
    // Introduces itself just like the seated user while his old line is still open.
    const HCLIENT thief = engine.AddClient(At(0).Who().introduction);
    EXPECT_FALSE(engine.EnterWorld(thief)) << "nobody is pushed out by his name";
    EXPECT_TRUE(At(0).Character().m_bAlive);

    // The order is what makes the difference: the same introduction that was refused above is let
    // in after it.
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 0, room.users.at(0)));
    const HCLIENT anew = engine.AddClient(At(0).Who().introduction);
    EXPECT_TRUE(engine.EnterWorld(anew));
    Run(0.1f);
    EXPECT_FALSE(engine.IsConnected(old));
    // Being replaced counts as one leave, with one report, although the old client never left by
    // itself.
    EXPECT_EQ(ReadReports<UserStatImage>(engine, AppNotice::UserReport).size(), 1u);
}

TEST_F(Comeback, WhoFollowsAKickedPlayerIsLetIn) {
    Begin({.users = Users({0, 8})});
    // The kick names the user's number, and the slot goes to somebody else right after it.
    engine.ReceiveFromServerApp(host::OrderKick(room.users.at(0).number));
    const host::RoomUser next{.id = "next", .number = 500, .character = 1, .weapons = {101}};
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 0, next));
    const HCLIENT client = engine.AddClient("next");
    EXPECT_TRUE(engine.EnterWorld(client));
    // Leaves time for a kick that stuck to the slot to hit the newcomer, or for the match to end
    // because of it.
    Run(5);
    EXPECT_TRUE(engine.IsConnected(client));
    EXPECT_FALSE(g_pRoundMgr->m_bGameEnded);
}

TEST_F(Comeback, TheReportLeavesOutWhoHasLostHisPlace) {
    Begin({.rounds = 1, .users = Users({0, 1, 8})});
    Run(4);
    Kill(At(0), At(8));
    const host::RoomUser next{.id = "next", .number = 500, .character = 1, .weapons = {101}};
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 0, next));
    At(0).FinishLoading();  // he asks again for what he knows, which doesn't make him the next one
    const GameEndImage report = RunToReport();
    // The slot belongs to a user who never entered, so the report shows it as empty: no number,
    // and none of the kills made there before.
    EXPECT_EQ(report.m_nUserNumber[0], -1);
    EXPECT_EQ(report.m_nKills[0], 0);
    EXPECT_EQ(report.m_nUserNumber[1], room.users.at(1).number);
    const auto leavers = ReadReports<UserStatImage>(engine, AppNotice::UserReport);
    ASSERT_EQ(leavers.size(), 1u);
    // The kill isn't lost: it went out with the report about the one who lost his place.
    EXPECT_EQ(leavers[0].m_nKills, 1);
}

}  // namespace
