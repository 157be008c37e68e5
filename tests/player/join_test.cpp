/*
 * Checks what the server tells a player who joins, and what it gives him in matches against
 * monsters. The first half sends the first update or asks for one player's description, partly
 * through OnMessage and partly by calling the handler, and then counts the messages each client
 * has heard. The second half covers the boost points and the gauge that is kept beside them: how a
 * late player gets them, how attacks earn them and how a round kick spends them. Costs and section
 * values are read from host tables that the tests write as text.
 */
#include "ai/level/event_objects.h"
#include "data/host_tables.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/combat.h"
#include "protocol/match_course.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "rules/ai_levels.h"
#include "tests/player/life_fixture.h"

namespace {

struct PlayerJoin : LifeFixture {
    // The place in the list is the weapon's id, so id 1 is the weapon for slot 6, which the tests
    // use as the bomb.
    PlayerJoin() : LifeFixture({"", "(TargetSlot 6) (WeaponClass 9)"}) {}

    // Gives the body alone, for handlers that are called directly; requests that go through
    // OnMessage are built with Pack, which takes the message number too.
    template <class Request>
    static MessageWriter Write(Request request) {
        MessageWriter message;
        request.Write(message);
        return message;
    }
    static bool SendFirstUpdate(CPlayerObj& player) {
        return player.OnMsgFirstUpdate({}, Write(GAMEPROTO_CS_FIRSTUPDATE{}));
    }
};

// Players are added as 2, 9, 0 and 5 to show that the answer goes by slot and not by arrival,
// apart from the asker himself.
TEST_F(PlayerJoin, DescribesTheOthersInTheirOrder) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(2, 0);
    AddPlayer(9, 1);
    AddPlayer(0, 0).m_nBaseLife = 3;
    CPlayerObj& carrier = AddPlayer(5, 0);
    carrier.SetWeaponSlotItem(kTargetSlotBomb, CreateWeapon(1, 5));
    carrier.m_pWeapon = GetWeapon(carrier.GetWeaponSlotItem(kTargetSlotBomb));
    carrier.m_nCharacterKind = kCharacterComputer;
    // Both slots get the same accessory value, but slot 5 was made a computer player above, so
    // just slot 0 may be described with the 7.
    for (const int slot : {0, 5}) GetUserInfoSlot(slot)->tAccessory[0].anValue[2] = 7;
    ASSERT_TRUE(SendFirstUpdate(player));

    std::vector<int> slots;
    for (const auto& description : Heard<GAMEPROTO_SC_PLAYERIN>(player, MSG_SC_PLAYERIN)) {
        slots.push_back(description.m_nPlayer);
        EXPECT_EQ(description.m_nMoreUserValues[0], description.m_nPlayer == 0 ? 7 : 0) << "accessories of people";
    }
    EXPECT_EQ(slots, (std::vector{2, 0, 5, 9})) << "everybody hears of himself first";
    // Index 1 is slot 0, the first one described after the asker.
    EXPECT_EQ(Heard<GAMEPROTO_SC_PLAYERIN>(player, MSG_SC_PLAYERIN)[1].m_nLives, 3);
    EXPECT_EQ(CountHeard(player, MSG_SC_ANIM), 6u);
    EXPECT_EQ(CountHeard(player, MSG_SC_C4_CARRIEDBY), 1u);
    EXPECT_EQ(CountHeard(player, MSG_SC_ROUNDSTART), 1u);
    EXPECT_EQ(CountHeard(player, MSG_SC_SETCURWEAPON), 1u);
    EXPECT_TRUE(player.m_bJoined);
    // The answer is meant for the asker; the others don't hear the round start again.
    EXPECT_EQ(CountHeard(carrier, MSG_SC_ROUNDSTART), 0u);

    // Before the round has begun, the same request brings the time left but neither a round start
    // nor a weapon in hand.
    g_pRoundMgr->m_bRoundStarted = false;
    ForgetMessages();
    ASSERT_TRUE(SendFirstUpdate(player));
    EXPECT_EQ(CountHeard(player, MSG_SC_ROUNDSTART) + CountHeard(player, MSG_SC_SETCURWEAPON), 0u);
    EXPECT_EQ(CountHeard(player, MSG_SC_ROUNDTIMELEFT), 1u);
}

TEST_F(PlayerJoin, WhoAsksAgainAndAgainIsAnsweredOnceASecond) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(2, 0);
    const auto ask = [&] {
        ForgetMessages();
        for (int i = 0; i < 10; ++i) {
            GAMEPROTO_CS_FIRSTUPDATE request;
            // All ten carry the same sequence, which would normally be a miss from the second on;
            // repeated first updates aren't counted, as the last check shows.
            request.m_nSequence = 1;
            player.OnMessage({}, Pack(MSG_CS_FIRSTUPDATE, request));
        }
        // The ping setting is part of each answer, so its count tells how many of the ten requests
        // were answered.
        return CountHeard(player, MSG_SC_PINGSET);
    };
    EXPECT_EQ(ask(), 2u) << "the first time, and once more";
    EXPECT_EQ(ask(), 0u);
    // No time passes between the first two rounds of asking; this full second earns exactly one
    // more answer.
    engine.RunFrame(1);
    EXPECT_EQ(ask(), 1u);
    EXPECT_EQ(player.m_nSequenceMisses, 0);
}

TEST_F(PlayerJoin, ABrokenRequestChangesNothing) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(2, 0);
    AddPlayer(3, 0);
    // An empty body must be refused before anything is sent or the player is marked as joined.
    EXPECT_FALSE(player.OnMsgFirstUpdate({}, MessageWriter()));
    EXPECT_TRUE(engine.sent.messages.empty());
    EXPECT_FALSE(player.m_bJoined);
    EXPECT_FALSE(player.OnPlayerInReq(MessageWriter()));
    EXPECT_EQ(CountHeard(player, MSG_SC_PLAYERIN), 0u);
}

TEST_F(PlayerJoin, DescribesOnePlayerOnRequest) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(2, 0);
    AddPlayer(3, 0).m_nVVIPWeaponValue = 7;
    const struct {
        std::uint8_t slot;
        // Slot 3 is described. The asker's own slot, an empty one and one out of range bring no
        // description, yet the handler returns true for them, since the request itself was well
        // formed.
        std::size_t count;
    } cases[] = {{3, 1}, {2, 0}, {4, 0}, {255, 0}};
    GetRoomExtInfo()->bResumed = true;  // the attached effects go out as well, to whoever is there
    for (const auto& expected : cases) {
        ForgetMessages();
        EXPECT_TRUE(player.OnPlayerInReq(Write(GAMEPROTO_CS_PLAYERIN_REQ{.m_nPlayer = expected.slot, .m_nEcho = 77})));
        const auto heard = Heard<GAMEPROTO_SC_PLAYERIN>(player, MSG_SC_PLAYERIN);
        ASSERT_EQ(heard.size(), expected.count) << int{expected.slot};
        for (const auto& description : heard) {
            // The echo comes back unchanged, so the client can tell which request is being
            // answered.
            EXPECT_EQ(description.m_nEcho, 77);
            EXPECT_EQ(description.m_nCharacterWeapon, -1);
        }
    }
}

TEST_F(PlayerJoin, HelpsALatePlayerAgainstMonstersOnlyOnce) {
    StartFight(kGameTypeAI);
    SetAIMap(kStageBackground);
    CPlayerObj& player = AddPlayer(9, 0);
    GetUserInfoSlot(9)->nSavedAIScore = 3;
    ASSERT_TRUE(SendFirstUpdate(player));
    EXPECT_EQ(player.m_Boost.m_nPoints, 10000);
    EXPECT_EQ(player.m_fRoundKickGauge, 10000.0f);
    EXPECT_EQ(player.m_tScore[kScoreAIKills], 29);
    EXPECT_EQ(CountHeard(player, MSG_SC_AIMOD_HAVE_SCORE_INFO), 1u);

    // Stands for points already spent: a second first update must neither refill them nor add the
    // kills again.
    player.m_Boost.m_nPoints = 100;
    ASSERT_TRUE(SendFirstUpdate(player));
    EXPECT_EQ(player.m_Boost.m_nPoints, 100);
    EXPECT_EQ(player.m_tScore[kScoreAIKills], 29);
}

// The outsider is alive and on the same team, just like the other, so the slot decides: 12 is
// healed and 13 is not. The newcomer and the dead player stay at 20 as well.
TEST_F(PlayerJoin, HealsThosePlayingAgainstMonsters) {
    StartFight(kGameTypeAI);
    CPlayerObj& newcomer = AddPlayer(9, 0);
    CPlayerObj& other = AddPlayer(12, 0);
    CPlayerObj& dead = AddPlayer(10, 0);
    CPlayerObj& outsider = AddPlayer(13, 0);
    dead.m_bAlive = false;
    for (CPlayerObj* const player : {&newcomer, &other, &dead, &outsider}) player->m_nHealth = 20;
    newcomer.AnnounceIntrusion();
    EXPECT_EQ(other.m_nHealth, 100);
    EXPECT_EQ(Heard<GAMEPROTO_SC_INTRUSION_INFO>(other, MSG_SC_INTRUSION_INFO).at(0).m_nPlayer, 9);
    for (const CPlayerObj* const player : {&newcomer, &dead, &outsider}) EXPECT_EQ(player->m_nHealth, 20);
}

TEST_F(PlayerJoin, EarnsBoostPointsUpToALimit) {
    StartFight(kGameTypeAI);
    CPlayerObj& player = AddPlayer(9, 0);
    const auto earn = [&](BoostState before, int points) {
        player.m_Boost = before;
        // A value no gauge would hold, to show afterwards whether the call has set the gauge.
        player.m_fRoundKickGauge = -1;
        player.ApplyAttackBonus(points);
        return player.m_Boost.m_nPoints;
    };
    // 8000 + 5000 is cut to 10000, and the gauge follows the points. While the boost is active the
    // points end at 0, and a negative bonus changes neither points nor gauge.
    EXPECT_EQ(earn({.m_nPoints = 8000}, 5000), 10000);
    EXPECT_EQ(player.m_fRoundKickGauge, 10000.0f);
    EXPECT_EQ(earn({.m_bActive = true, .m_nPoints = 8000}, 5000), 0);
    EXPECT_EQ(earn({.m_nPoints = 8000}, -1), 8000);
    EXPECT_EQ(player.m_fRoundKickGauge, -1.0f);
    // The count has to cover index 1, where the item lies. Its value is a percentage: 1000 becomes
    // 1500.
    player.m_nInventoryCount = 2;
    GetUserInfoSlot(9)->tItem[1] = {.nType = kUseBoostPoints, .nValue = 50};
    EXPECT_EQ(earn({}, 1000), 1500);
    // In another game type nothing is earned, even with the item.
    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    EXPECT_EQ(earn({}, 1000), 0);
}

TEST_F(PlayerJoin, PaysForARoundKick) {
    StartFight(kGameTypeAI);
    CPlayerObj& player = AddPlayer(9, 0);
    // Having exactly the cost is enough: 1000 is paid down to 0. With 500 the kick is refused and
    // the points are kept, though the answer reports a gauge of 0.
    const struct {
        int points, left;
        float gauge;
        bool kicks;
    } cases[] = {{3000, 2000, 2000, true}, {1000, 0, 0, true}, {500, 500, 0, false}};
    player.m_fRoundKickCost = 1000;
    for (const auto& expected : cases) {
        ForgetMessages();
        player.m_Boost.m_nPoints = expected.points;
        player.m_fRoundKickGauge = static_cast<float>(expected.points);
        player.SendRoundKickResult(1000, false);
        const auto heard = Heard<GAMEPROTO_SC_RES_ROUNDKICK>(player, MSG_SC_RES_ROUNDKICK);
        ASSERT_EQ(heard.size(), 1u);
        EXPECT_EQ(heard[0].m_bRunning, expected.kicks) << expected.points;
        EXPECT_EQ(heard[0].m_fGauge, expected.gauge);
        EXPECT_EQ(heard[0].m_fCost, 1000.0f);
        EXPECT_EQ(player.m_Boost.m_nPoints, expected.left);
        EXPECT_EQ(player.m_bRoundKick, expected.kicks);
    }
}

TEST_F(PlayerJoin, SlidingAndKickComeFromTheLevelsTables) {
    StartFight(kGameTypeAI);
    CPlayerObj &player = AddPlayer(9, 0), &other = AddPlayer(10, 0);
    GetUserInfoSlot(9)->bInUse = false;  // the section's weapon for both
    SetAIMap(kStageArena);
    // A heading such as tackle_1..2 stands for two columns, so this row gives the sections 2 and 3
    // and weapon 1.
    engine.SetTable(kAISectionTable,
                    host::ParseHostTable("map:i stage:i tackle_flag:i tackle_1..2:f weapon:i\n1 0 1 2 3 1\n", "54"));
    engine.SetTable(kSlidingTable,
                    host::ParseHostTable("id:i cost:i value:f duration:f regain_interval:f regain_rate:i\n"
                                         "0 30 1.5 2.5 3.5 4\n",
                                         "67"));
    // The sixth value, 6, is the one that arrives as the knock height.
    engine.SetTable(kRoundKickTable, host::ParseHostTable("id:i cost:i value_1..6:f\n0 700 1 2 3 4 5 6\n", "68"));
    // Nearly empty, so that the 100 in the message proves the gauge is filled anew.
    player.m_Tackle.m_nGauge = 5;
    player.InitSlidingAndRoundKick();
    const auto tackle = Heard<GAMEPROTO_SC_INIT_TACKLE>(player, MSG_SC_INIT_TACKLE);
    ASSERT_EQ(tackle.size(), 1u);
    EXPECT_EQ(tackle[0].m_nGauge, 100);
    // The tackle values of one player go to the others as well.
    EXPECT_EQ(CountHeard(other, MSG_SC_INIT_TACKLE), 1u);
    EXPECT_EQ(tackle[0].m_nCost, 30);
    EXPECT_EQ(tackle[0].m_fSections, (std::array<float, 2>{2, 3}));
    const auto kick = Heard<GAMEPROTO_SC_RES_ROUNDKICK>(player, MSG_SC_RES_ROUNDKICK);
    ASSERT_EQ(kick.size(), 1u);
    EXPECT_EQ(kick[0].m_fCost, 700.0f);
    EXPECT_EQ(kick[0].m_nWeaponId, 1);
    EXPECT_EQ(player.m_fKnockHeight, 6.0f);

    ForgetMessages();
    // These switches are global, so they are put back right after the call, before a check could
    // fail and leave them on for other tests.
    g_bUnlimitedTackle = g_bUnlimitedRoundKick = true;
    player.InitSlidingAndRoundKick();
    g_bUnlimitedTackle = g_bUnlimitedRoundKick = false;
    EXPECT_EQ(Heard<GAMEPROTO_SC_INIT_TACKLE>(player, MSG_SC_INIT_TACKLE).at(0).m_nCost, 0);
    EXPECT_EQ(Heard<GAMEPROTO_SC_RES_ROUNDKICK>(player, MSG_SC_RES_ROUNDKICK).at(0).m_fCost, 0);
    EXPECT_EQ(player.m_fRoundKickGauge, 10000) << "whoever comes while they cost nothing can kick, too";

    ForgetMessages();
    GetRoomInfo()->nGameType = kGameTypeNano;
    player.InitSlidingAndRoundKick();
    // The earlier calls had set weapon 1; a mode without round kicks has to take it away again,
    // and silently.
    EXPECT_EQ(player.m_nRoundKickWeapon, -1);
    EXPECT_TRUE(engine.sent.messages.empty());
}

}  // namespace
