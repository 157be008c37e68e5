/*
 * Plays coin matches through the messages of clients and checks chains, theft, scores, notices and
 * the report. BeginCoins lays out the points and starts the room. Take puts a player at a free
 * coin and sends his request, so the rule decides as in a real match. Five coins make a chain,
 * which is paid and laid out again; a kill moves coins from one chain to another. ExpectOrder then
 * compares the chains with the coins of the level. The members observer, away and sharesNumber
 * have to be set before BeginCoins, and StartRoundTimer jumps to a later part of the match.
 */
#include "modes/arcade/coins/notices.h"
#include "modes/arcade/coins/player.h"
#include "modes/arcade/coins/rule.h"
#include "protocol/arcade.h"
#include "protocol/round.h"
#include "protocol/user_stat.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "tests/modes/arcade/gathering_fixture.h"
#include "tests/support/allocations.h"
#include "tests/support/reports.h"

#include <algorithm>
#include <bit>

namespace {

// Ten players get 25 normal coins, so 28 points leave some free for coins that are laid out again.
constexpr int kNormalPoints = 28, kGoldPoints = 4;

class CoinMatch : public GatheringFixture {
protected:
    void BeginCoins(std::initializer_list<int> slots = {0, 1, 8, 9}, int winType = kWinByTime, int goal = 10,
                    bool isTest = false) {
        std::string points;
        // The points stand 50 apart along x, from -800 to 750. The first 28 have type 0, the last
        // four type 3.
        for (int i = 0; i < kNormalPoints + kGoldPoints; ++i)
            points += "SheepRespawnPoint\n Name SheepRespawnPoint" + std::to_string(sharesNumber ? 0 : i) + "\n Type " +
                      std::to_string(i < kNormalPoints ? 0 : 3) + "\n Pos " + std::to_string(i * 50 - 800) + " 20 0\n";
        auto users = Users(slots);
        if (observer) users[*observer].isObserver = true;
        Begin({.gameType = kGameTypeCoin,
               .winType = winType,
               .goal = goal,
               .respawnTime = 1,
               .startWithAnyPlayer = isTest,
               .users = users},
              points);
        Run(4);  // at first nobody can be hurt
        ForgetMessages();
    }
    std::optional<int> observer;
    bool sharesNumber = false;  ///< all points the same one

    static GameRule_CoinMode& Rule() { return GameRule_CoinMode::GetInstance(); }
    static GamePlayer_CoinMode& Of(const MatchClient& player) {
        return dynamic_cast<GamePlayer_CoinMode&>(player.Character());
    }
    // The slot is given apart from the sender, so that a test can also ask in the name of somebody
    // else.
    static void Ask(MatchClient& player, HOBJECT object, int slot) {
        player.Say(MSG_CS_SHEEP_FOLLOW,
                   GAMEPROTO_CS_SHEEP_FOLLOW{.m_nId = object.id, .m_nPlayer = static_cast<std::uint8_t>(slot)});
    }
    /// Gold coins are laid for him.
    static void Take(MatchClient& player, int kind, int count = 1) {
        for (; count > 0; --count) {
            if (kind == kCoinGold) Rule().m_Coins.SpawnCoin(kCoinGold);
            const CSheepBase* const coin = FindFree(kind);
            // When no coin is free this leaves Take alone, and the test goes on.
            ASSERT_NE(coin, nullptr);
            player.StandAt({coin->m_vSpawnPosition.x, 0, coin->m_vSpawnPosition.z});
            // The request is dealt with inside Say. The next turn of the loop therefore finds
            // another free coin without a Run in between.
            Ask(player, coin->m_hObject, player.Slot());
        }
    }
    /// Of MSG_SC_SHEEP_MESSAGE, as `widths` has them.
    std::vector<int> HearNotice(const MatchClient& player, int kind, std::initializer_list<unsigned> widths) const {
        std::vector<int> found;
        for (MessageReader reader : FindHeard(engine, player.Client(), MSG_SC_SHEEP_MESSAGE)) {
            // The kind comes first, and notices of other kinds are passed over. The numbers of
            // several notices follow each other in one list, so an expected pair also shows that
            // there was just one notice.
            if (reader.ReadBits(8) != static_cast<std::uint32_t>(kind)) continue;
            for (const unsigned width : widths) {
                const std::uint32_t value = reader.ReadBits(width);
                // Eight bits are taken as signed, so 0xFF becomes -1, which marks an empty place.
                found.push_back(width == 8 ? static_cast<std::int8_t>(value) : static_cast<int>(value));
            }
        }
        return found;
    }
    /// Whatever has happened, each coin has a point of its own, and nobody else has it in his chain.
    void ExpectOrder(int normal, int gold) const {
        std::vector<int> points;
        std::vector<HOBJECT> carried;
        std::array<int, 2> count{};
        // The chains come first, and each coin in them has to name its carrier as owner. The loop
        // over the level then looks for the same coins in this list.
        for (const auto& [slot, user] : room.users)
            if (const GamePlayer_CoinMode* const player = GetCoinPlayer(slot))
                for (const CSheepBase* const coin : player->GetCarried()) {
                    EXPECT_EQ(coin->GetOwner(), player->m_hObject);
                    carried.push_back(coin->m_hObject);
                }
        LevelList<CSheepBase>::ForEach([&](const CSheepBase& coin) {
            // at() throws for a kind other than 0 and 1, so a coin of a third kind can't go
            // unnoticed.
            ++count.at(static_cast<std::size_t>(coin.GetKind()));
            // This holds for carried coins as well: their point stays occupied, and no second coin
            // may have its number.
            EXPECT_TRUE(Rule().m_Coins.m_Points.FindPoint(coin.m_nPoint)->m_bOccupied);
            EXPECT_EQ(std::ranges::count(points, coin.m_nPoint), 0);
            points.push_back(coin.m_nPoint);
            EXPECT_EQ(std::ranges::count(carried, coin.m_hObject), coin.IsFree() ? 0 : 1);
        });
        EXPECT_EQ(count, (std::array{normal, gold}));
        // What the rule counts itself has to agree with the coins found in the level.
        EXPECT_EQ(Rule().m_Coins.CountCoins(kCoinNormal), normal);
        EXPECT_EQ(Rule().m_Coins.CountCoins(kCoinGold), gold);
    }
};

TEST_F(CoinMatch, FiveMakeAChainAndGoldDoublesIt) {
    BeginCoins();
    // Four players get 20 coins. For ten it is 25, as SurplusCoinsGoWithTheNextChain shows.
    ExpectOrder(20, 0);
    MatchClient &anna = At(0), &ben = At(8);
    Take(anna, kCoinNormal, 4);
    EXPECT_EQ(Of(anna).GetCoinScore(), 20);
    const auto told = ben.Heard<GAMEPROTO_SC_SHEEP_FOLLOW>(MSG_SC_SHEEP_FOLLOW);
    ASSERT_EQ(told.size(), 4u);
    EXPECT_EQ(told[3].m_nScore, 5);
    // The six places not named here have to be 0, since the message is about the one coin just
    // taken.
    EXPECT_EQ(told[3].m_nIds, (std::array<std::uint32_t, 7>{Of(anna).GetCarried()[3]->m_hObject.id}));
    Take(anna, kCoinNormal);
    // The fifth coin brings 5 and the chain 15. These are the 20 of the notice, and 40 in all.
    EXPECT_EQ(Of(anna).GetCoinScore(), 40);
    EXPECT_EQ(HearNotice(ben, kCoinNoticeChain, {32, 8}), (std::vector{20, 0}));
    const auto back = ben.Heard<GAMEPROTO_SC_COIN_RESPAWN>(MSG_SC_COIN_RESPAWN);
    ASSERT_EQ(back.size(), 1u);
    EXPECT_TRUE(back[0].m_bBanked);
    for (std::size_t i = 0; i < kChainLength; ++i) {
        // The banked coins are still the same objects. Clients learn their points from this
        // message, so it has to match the level.
        const CSheepBase* const coin = FindSheep(HOBJECT{back[0].m_nIds[i]});
        ASSERT_NE(coin, nullptr);
        EXPECT_EQ(coin->m_nPoint, back[0].m_nPoints[i]);
        EXPECT_EQ(coin->m_vSpawnPosition.x, back[0].m_vPositions[i].x);
        EXPECT_TRUE(coin->IsFree());
    }

    ForgetMessages();
    Take(anna, kCoinGold);
    Take(anna, kCoinNormal, 4);
    // Gold brings 30. With it in the chain a normal coin counts 10 instead of 5 and the chain 30
    // instead of 15, so 100 points are added to the 40.
    EXPECT_EQ(Of(anna).GetCoinScore(), 40 + 30 + 4 * 10 + 30);
    EXPECT_EQ(Of(anna).m_anCoins, (std::array<int, kCoinCounters>{9, 1, 0, 0, 1, 1, 0, 0, 4, 0}));
    EXPECT_EQ(HearNotice(ben, kCoinNoticeGoldChain, {32, 8}), (std::vector{40, 0}));
    EXPECT_EQ(GetShownScore(&anna.Character()), 140);
    ExpectOrder(20, 1);

    // Where a gold coin lies now, all hear a little later.
    ForgetMessages();
    // The notice is due about 5 s after the chain: not yet after 4.9 s, but after 5.1 s.
    Run(4.9f);
    EXPECT_TRUE(HearNotice(ben, kCoinNoticeGold, {32, 32}).empty());
    Run(0.2f);
    EXPECT_EQ(HearNotice(ben, kCoinNoticeGold, {32, 32}),
              (std::vector<int>{kGoldCoinBack, FindFree(kCoinGold)->m_nPoint}));
}

TEST_F(CoinMatch, AKillerTakesWhatHeHasRoomFor) {
    BeginCoins();
    MatchClient &anna = At(0), &ben = At(8);
    Take(anna, kCoinNormal, 2);
    ForgetMessages();
    Kill(ben, anna);
    // Stolen coins go into the killer's chain, but bring no points by themselves.
    EXPECT_EQ(Kinds(Of(ben)), (std::vector{0, 0}));
    EXPECT_EQ(Of(ben).GetCoinScore(), 0);
    auto told = anna.Heard<GAMEPROTO_SC_SHEEP_FOLLOW>(MSG_SC_SHEEP_FOLLOW);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].m_nPlayer, 8);
    EXPECT_EQ(told[0].m_nOldPlayer, 0);
    // The message also comes when no coin is left to lay out; an id of 0 is an empty place.
    EXPECT_EQ(anna.Heard<GAMEPROTO_SC_COIN_RESPAWN>(MSG_SC_COIN_RESPAWN).at(0).m_nIds[0], 0u);

    // Three and four make one chain. What is left lies about again.
    Take(ben, kCoinNormal);
    Run(5);
    Take(anna, kCoinNormal, 3);
    Take(anna, kCoinGold);
    const int before = Of(ben).GetCoinScore();
    ForgetMessages();
    // Ben has three coins and room for two. He takes the gold first and one normal coin, and the
    // gold makes his chain worth 30. Anna's other two find no place.
    Kill(ben, anna);
    EXPECT_EQ(Of(ben).GetCoinScore(), before + 30);
    EXPECT_TRUE(Kinds(Of(ben)).empty());
    EXPECT_TRUE(Kinds(Of(anna)).empty());
    // 30 points, the thief 8, his victim 0, then the kinds he took: 1 is gold, 0 is normal, -1
    // fills the rest.
    EXPECT_EQ(HearNotice(anna, kCoinNoticeStolenGoldChain, {32, 8, 8, 8, 8, 8, 8, 8}),
              (std::vector{30, 8, 0, 1, 0, -1, -1, -1}));
    EXPECT_EQ(anna.CountHeard(MSG_SC_SHEEP_FOLLOW), 0u);
    const auto back = anna.Heard<GAMEPROTO_SC_COIN_RESPAWN>(MSG_SC_COIN_RESPAWN);
    // The first message has Ben's chain of five. The second has all four that Anna carried, so two
    // coins are in both.
    ASSERT_EQ(back.size(), 2u);
    EXPECT_NE(back[0].m_nIds[4], 0u);
    EXPECT_NE(back[1].m_nIds[3], 0u) << "the taken ones, too";
    EXPECT_EQ(back[1].m_nIds[4], 0u);
    // Two from the first kill and two from this one. What Anna has lost must give the same sum.
    EXPECT_EQ(Of(ben).CountStolen(), 4);
    EXPECT_EQ(Of(anna).m_anCoins[kCoinsLost] + Of(anna).m_anCoins[kGoldLost], 4);
    ExpectOrder(20, 1);
}

TEST_F(CoinMatch, SurplusCoinsGoWithTheNextChain) {
    BeginCoins({0, 1, 2, 3, 4, 8, 9, 10, 11, 12});
    ExpectOrder(25, 0);
    MatchClient &anna = At(0), &ben = At(8);
    Take(anna, kCoinNormal, 4);
    Take(ben, kCoinNormal, 3);
    // Nine players get 20 coins, but the five too many stay in the level until a full chain can be
    // removed.
    At(4).Leave();
    ForgetMessages();
    Kill(ben, anna);  // his chain is full then: all five go, and she had two of them
    ExpectOrder(20, 0);
    const auto gone = FindHeard(engine, anna.Client(), MSG_SC_SHEEP_DELETE);
    ASSERT_EQ(gone.size(), 1u);
    EXPECT_EQ(MessageReader(gone[0]).ReadBits(32), 5u);
    const auto back = anna.Heard<GAMEPROTO_SC_COIN_RESPAWN>(MSG_SC_COIN_RESPAWN);
    ASSERT_EQ(back.size(), 2u);
    // Ben's chain is deleted instead of laid out, so his message is empty. The second one has the
    // two coins of Anna's that he had no room for.
    EXPECT_EQ(back[0].m_nIds[0], 0u);
    EXPECT_NE(back[1].m_nIds[1], 0u);
    EXPECT_EQ(back[1].m_nIds[2], 0u);
}

TEST_F(CoinMatch, WhoDiesAloneOrLeavesLosesThemToNobody) {
    BeginCoins();
    MatchClient &anna = At(0), &ben = At(8);
    Take(anna, kCoinNormal, 3);
    // The blast has an attacker, but it is Anna herself, so the coins mustn't count as stolen.
    anna.SufferBlast(anna.Feet(), {.weapon = 112, .damage = 500, .radius = 300}, anna.Slot());
    Run(0.1f);
    ASSERT_FALSE(anna.Character().m_bAlive);
    EXPECT_TRUE(Kinds(Of(anna)).empty());
    EXPECT_EQ(Of(anna).CountStolen(), 0);
    EXPECT_FALSE(ben.Heard<GAMEPROTO_SC_COIN_RESPAWN>(MSG_SC_COIN_RESPAWN).at(0).m_bBanked);
    ExpectOrder(20, 0);

    Take(ben, kCoinNormal, 4);
    // This update makes Ben the leader, with 20 points against Anna's 15. Otherwise his leaving
    // would change nothing.
    Run(0.1f);
    ForgetMessages();
    ben.Leave();
    const auto reports = ReadReports<UserStatImage>(engine, kLeaverReport);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].m_nPickupScore, 20u);
    EXPECT_EQ(reports[0].m_nPickedUp, 4);
    Run(0.1f);
    EXPECT_EQ(Rule().m_nLeader, 0) << "he isn't there any more";
    ExpectOrder(20, 0);
}

TEST_F(CoinMatch, WhoComesLateSeesAllCoinsAndGetsAHeadStart) {
    away = {9, 10};
    observer = 10;
    BeginCoins({0, 8, 9, 10});
    MatchClient &anna = At(0), &late = At(9);
    Take(anna, kCoinNormal, 2);
    Take(anna, kCoinGold);  // 40 points
    Run(1);
    ForgetMessages();
    ASSERT_TRUE(late.Enter());
    ASSERT_TRUE(At(*observer).Enter());
    Run(4);
    const auto coins = late.Heard<GAMEPROTO_SC_SHEEP_CREATE>(MSG_SC_SHEEP_CREATE);
    // 20 normal coins and one of gold. The three that Anna carries come with her slot 0.
    EXPECT_EQ(coins.size(), 21u);
    EXPECT_EQ(std::ranges::count(coins, 0, &GAMEPROTO_SC_SHEEP_CREATE::m_nPlayer), 3);
    EXPECT_EQ(late.CountHeard(MSG_SC_SHEEP_RESPAWNPOINT), 2u);
    // He begins with 30 where Anna has 40. The one notice about it names slot 9, so the observer
    // has caused none.
    EXPECT_EQ(Of(late).GetCoinScore(), 30);
    EXPECT_EQ(HearNotice(anna, kCoinNoticeHeadStart, {32, 8}), (std::vector{0, 9}));
    EXPECT_TRUE(late.Character().m_bAlive);

    // Who only watches has none, and is no opponent. He hears how it ends.
    EXPECT_EQ(Of(At(*observer)).GetCoinScore(), 0);
    // When slots 8 and 9 are gone, Anna and the observer remain, and that ends the match.
    At(8).Leave();
    late.Leave();
    Run(0.1f);
    EXPECT_GE(Rule().m_eState, kGatheringOver);
    EXPECT_EQ(At(*observer).CountHeard(MSG_SC_ALLSCORES), 1u);
}

TEST_F(CoinMatch, OnlyFitRequestsAreHeard) {
    BeginCoins();
    MatchClient &anna = At(0), &ben = At(8);
    const CSheepBase& coin = *FindFree(kCoinNormal);
    const LTVector place = coin.m_vSpawnPosition;
    // The limit is 350 in a straight line, height included, so standOff works out the way along z:
    // its square is distance² - height². The height is measured once, before she moves, and has to
    // be the same where she is put.
    const float height = anna.Character().GetPosition().y - place.y;
    const auto standOff = [&](float distance) {
        anna.StandAt({place.x, 0, place.z + std::sqrt(distance * distance - height * height)});
    };
    standOff(351);
    Ask(anna, coin.m_hObject, 0);
    standOff(349);
    // She is near enough now, so the wrong slot is the one reason left to refuse her.
    Ask(anna, coin.m_hObject, 8);
    Ask(anna, coin.m_hObject, 255);
    // No object, the largest id, Anna herself and the round manager. The last two exist, so
    // finding an object isn't enough: it has to be a coin.
    for (const HOBJECT object : {HOBJECT{}, HOBJECT{0xFFFFFFFF}, anna.Object(), g_pRoundMgr->m_hObject})
        Ask(anna, object, 0);
    MessageWriter cut = Pack(MSG_CS_SHEEP_FOLLOW);
    // The message ends before the slot. What is missing mustn't be read as 0, because that is
    // Anna's own slot and would make the request fit.
    cut.WriteBits(coin.m_hObject.id, 32);
    anna.Say(cut);
    EXPECT_TRUE(coin.IsFree());
    ExpectOrder(20, 0);
    // From the same place the proper request works, so the refusals above had to do with their
    // contents.
    Ask(anna, coin.m_hObject, 0);
    EXPECT_EQ(coin.GetOwner(), anna.Object());
    ben.StandAt(anna.Feet());
    Ask(ben, coin.m_hObject, 8);
    EXPECT_EQ(coin.GetOwner(), anna.Object()) << "it is taken";

    // Nor does anything change hands when the winner is known.
    g_pRoundMgr->StartRoundTimer(0);
    Run(0.1f);
    const CSheepBase& other = *FindFree(kCoinNormal);
    anna.StandAt({other.m_vSpawnPosition.x, 0, other.m_vSpawnPosition.z});
    Ask(anna, other.m_hObject, 0);
    EXPECT_TRUE(other.IsFree());
}

TEST_F(CoinMatch, GoldComesLateAndAllIsReportedOnce) {
    BeginCoins();
    MatchClient &anna = At(0), &ben = At(8);
    Take(anna, kCoinNormal, 2);
    Take(ben, kCoinNormal, 1);
    // Ben gets two more coins but no points for them. Anna keeps her 10 against his 5, which
    // decides the match below.
    Kill(ben, anna);  // he has three then
    // Gold is announced when 240 s are left: not yet at 240.5, but at 239.5. The later notices
    // have come when 5.5 and 20.5 s have passed.
    g_pRoundMgr->StartRoundTimer(241);
    Run(0.5f);
    EXPECT_EQ(FindFree(kCoinGold), nullptr);
    ForgetMessages();
    Run(1);
    EXPECT_EQ(HearNotice(anna, kCoinNoticeGold, {32}), (std::vector<int>{kGoldCoinAnnounced}));
    Run(4);
    EXPECT_EQ(HearNotice(anna, kCoinNoticeGold, {32}), (std::vector<int>{kGoldCoinAnnounced, kGoldCoinSoon}));
    Run(15);
    EXPECT_EQ(HearNotice(anna, kCoinNoticeGold, {32}),
              (std::vector<int>{kGoldCoinAnnounced, kGoldCoinSoon, kGoldCoinLaid}));
    ExpectOrder(20, 1);
    // Counted after the gold coin has been laid, in an ordinary update without a notice.
    EXPECT_EQ(CountAllocations(engine, [] { RuleHook_Update(1.0f / 60); }), 0);

    g_pRoundMgr->StartRoundTimer(0);
    Run(0.1f);
    const auto end = anna.Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
    ASSERT_EQ(end.size(), 1u);
    EXPECT_EQ(end[0].m_nWinner, 0);
    const GameEndImage report = RunToReport();
    // Read by offset and not by name, so a field that moves or changes its size fails here
    // although the rest still compiles.
    const auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof report>>(report);
    const auto number = [&](std::size_t offset, int width) {
        int value = 0;
        // The lowest byte comes first, so the loop starts at the highest: the bytes 44 and 1 give
        // 1 << 8 | 44 = 300.
        for (int i = width - 1; i >= 0; --i) value = value << 8 | bytes[offset + static_cast<std::size_t>(i)];
        return value;
    };
    struct Field {
        std::size_t offset;
        int width, anna, ben;
    };
    constexpr Field kFields[] = {{0x1B8, 2, 1, 1},  {0x248, 2, 1, 1},  {0x2BC, 4, 100, 108}, {0x445C, 4, 10, 5},
                                 {0x449C, 2, 2, 1}, {0x44BC, 2, 0, 2}, {0x44FC, 2, 0, 0},    {0x5838, 2, 2, 1},
                                 {0x5878, 2, 0, 2}, {0x5898, 2, 2, 0}, {0x415C, 4, 0, 0}};
    for (const Field& field : kFields) {
        EXPECT_EQ(number(field.offset, field.width), field.anna) << std::hex << field.offset;
        // The arrays have one entry for each slot, so Ben's is eight widths further on: 0x2BC + 8
        // * 4 = 0x2DC.
        EXPECT_EQ(number(field.offset + 8 * static_cast<std::size_t>(field.width), field.width), field.ben)
            << std::hex << field.offset;
    }
    EXPECT_EQ(bytes[0x15], 2);
    EXPECT_EQ(bytes[0x2AC], 0xFF);
    EXPECT_EQ(bytes[0x508], 0) << "the winner";
    EXPECT_EQ(bytes[0x50A], 8) << "the best thief";
    EXPECT_EQ(bytes[0x510], 0) << "who has gathered the most";
    EXPECT_EQ(number(0x5958, 4), 15);
    Run(5);
    EXPECT_EQ(Rule().m_eState, kGatheringIdle);
}

TEST_F(CoinMatch, KillsCountUntilItsReport) {
    BeginCoins();
    MatchClient &killer = At(0), &first = At(8), &second = At(9);
    Kill(killer, first);
    // Runs until the end has been announced. The second kill falls between that and the report,
    // and still has to be in it.
    RunUntil([&] { return killer.CountHeard(MSG_SC_ROUNDEND) > 0; }, 601);
    Kill(killer, second);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nKills[0], 2);
    EXPECT_EQ(report.m_nDeaths[8], 1);
    EXPECT_EQ(report.m_nDeaths[9], 1);
}

TEST_F(CoinMatch, MayBeForPoints) {
    BeginCoins({0, 1, 8, 9}, kWinByScore, 60);
    MatchClient& anna = At(0);
    EXPECT_EQ(g_pRoundMgr->m_fRoundTimeLeft > 1100, true);
    Take(anna, kCoinNormal, 4);
    Run(0.1f);
    // 20 of 60 points are a third, too few for gold. Four more coins after the chain bring the 40
    // to 60, which is the goal.
    EXPECT_EQ(Rule().m_eGoldPhase, kGoldCoinsNone);
    Take(anna, kCoinNormal, 1);  // with the chain 40: more than six tenths
    Run(0.1f);
    EXPECT_EQ(Rule().m_eGoldPhase, kGoldCoinsAnnounced);
    Take(anna, kCoinNormal, 4);
    Run(0.1f);
    EXPECT_GE(Rule().m_eState, kGatheringOver);
}

TEST_F(CoinMatch, CanBeTriedOut) {
    BeginCoins({0, 8}, kWinByTime, 10, true);
    MatchClient& anna = At(0);
    anna.Command("/ct score 2147483647");
    // Two coins would bring 10 points, which a signed int can't hold on top of its largest value.
    Take(anna, kCoinNormal, 2);
    EXPECT_EQ(Of(anna).GetCoinScore(), 2147483647) << "there are no more points";
    anna.Command("/ct killall");
    EXPECT_TRUE(Kinds(Of(anna)).empty());
    ExpectOrder(0, 1);
    // Commands may be written in capitals, and the score can also be lowered.
    anna.Command("/CT Score 77");
    EXPECT_EQ(Of(anna).GetCoinScore(), 77);
    anna.Command("/ct rpview 5");
    EXPECT_EQ(HearNotice(anna, kCoinNoticeView, {32}), std::vector{5});
    anna.Command("/ct steal 3");
    EXPECT_EQ(At(8).Heard<GAMEPROTO_SC_SHEEP_FOLLOW>(MSG_SC_SHEEP_FOLLOW).back().m_nScore, 300);
    anna.Command("/ct gameend");
    EXPECT_EQ(Rule().m_eState, kGatheringOver);
}

TEST_F(CoinMatch, NobodyInheritsTheHonoursOfWhoLeavesBeforeTheReport) {
    BeginCoins();
    Take(At(0), kCoinNormal, 2);
    g_pRoundMgr->StartRoundTimer(0);
    // The end has to come first, with Anna as the leader, so that there is something to take back
    // when she leaves.
    Run(1);
    ASSERT_EQ(Rule().m_nLeader, 0);
    At(0).Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nBestPlayer, kNoPlayer) << "his slot may have somebody else by now";
    EXPECT_EQ(report.m_nFirstKiller, kNoPlayer);
}

TEST_F(CoinMatch, WhoIsBackInTheLastMomentIsPaidWithoutHisOldCoins) {
    BeginCoins();
    Run(60);
    Take(At(0), kCoinNormal, 20);
    At(0).Leave();
    EXPECT_EQ(ReadReports<UserStatImage>(engine, kLeaverReport).at(0).m_nEP, 0);
    // The same user gets his old slot again, so points left over from his first stay would show up
    // in the report.
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 0, room.users[0]));
    ASSERT_TRUE(At(0).Enter());
    Run(0.1f);
    g_pRoundMgr->StartRoundTimer(0);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nPickupScore[0], 0u);
    EXPECT_EQ(report.m_nEP[0], 10) << "for the minute";
}

TEST_F(CoinMatch, EndsForOneAlone) {
    Begin({.gameType = kGameTypeCoin, .goal = 10, .startWithAnyPlayer = true, .users = Users({0})});
    Run(1);
    EXPECT_EQ(Rule().m_eState, kGatheringWait);
}

TEST_F(CoinMatch, AnnouncesItsEndTwiceWhenTheLastOpponentLeavesWithTheLastSecond) {
    BeginCoins({0, 8});
    At(8).Leave();
    // The opponent is gone and the time is up before the next update, and each of the two is
    // announced.
    g_pRoundMgr->StartRoundTimer(0);
    Run(0.1f);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ROUNDEND), 2u);
    RunToReport();
}

TEST_F(CoinMatch, HasNoMoreCoinsWherePointsShareANumber) {
    sharesNumber = true;
    BeginCoins();
    g_pRoundMgr->StartRoundTimer(240);
    // 25 s are enough for the gold coin to be laid. Leaving and coming in then change the number
    // of players, on which the number of coins depends.
    Run(25);
    At(9).Leave();
    ASSERT_TRUE(At(9).Enter());
    // ExpectOrder is of no use here, since it wants a point number of its own for each coin.
    std::array<int, kCoinKinds> count{};
    for (const CSheepBase* const coin : LevelList<CSheepBase>::All())
        ++count.at(static_cast<std::size_t>(coin->GetKind()));
    EXPECT_EQ(count, (std::array{20, 1}));
}

TEST_F(CoinMatch, NobodyWinsOnTheServerThatAllAreLeaving) {
    BeginCoins();
    // Without this order the match would end as soon as the last opponent has left.
    engine.ReceiveFromServerApp(host::OrderHandOver());
    for (const int slot : {1, 8, 9}) At(slot).Leave();
    Run(0.5f);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ROUNDEND), 0u);
}

TEST_F(CoinMatch, ComingInAgainGivesNoHeadStart) {
    BeginCoins();
    MatchClient &anna = At(0), &ben = At(8);
    Take(anna, kCoinNormal, 5);
    Take(ben, kCoinNormal, 1);
    Run(1);
    // He reports the end of loading a second time. He is far behind Anna's 40 points, but no
    // newcomer, so he keeps his 5.
    ben.FinishLoading();
    EXPECT_EQ(Of(ben).GetCoinScore(), 5);
    EXPECT_TRUE(HearNotice(anna, kCoinNoticeHeadStart, {32, 8}).empty());
}

TEST_F(CoinMatch, GoesOnInALevelWithoutPoints) {
    int complaints = 0;
    engine.onPrint = [&](PrintLevel, std::string_view text) {
        complaints += text.find("no SheepRespawnPoint") != text.npos;
    };
    Begin({.gameType = kGameTypeCoin, .winType = kWinByTime, .goal = 1, .users = Users({0, 8})});
    Run(50);
    // The handler refers to the local complaints, while the engine belongs to the fixture and
    // outlives it.
    engine.onPrint = {};
    EXPECT_EQ(complaints, 1);
}

}  // namespace
