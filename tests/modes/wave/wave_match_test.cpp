// Matches of the Wave modes: points, levels, people who come and go, and the report.
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/replication.h"
#include "modes/wave/team_stats.h"
#include "modes/wave/wave_rule.h"
#include "player/player_obj.h"
#include "protocol/damage.h"
#include "protocol/score_board.h"
#include "protocol/user_stat.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "tests/support/played_match.h"
#include "tests/support/reports.h"

namespace {

// Slots 0 and 1 play for team 0 and slots 8 and 9 for team 1, so At(8) is always an opponent of
// At(0). The helpers keep time themselves: Kill, WaitFor and LetOpponentIn run the match on, and a
// test must allow for those seconds.
struct WaveMatches : PlayedMatch {
    static constexpr float kProtection = 4;  ///< seconds after a spawn, and some more

    /// For one team alone.
    void BeginWithoutOpponents() {
        Begin({.gameType = kGameTypeWave, .startWithAnyPlayer = true, .users = Users({0, 1})});
    }
    /// With him the match counts.
    HCLIENT LetOpponentIn() {
        // The id must be the one under which AddClient connects below, and the room has to hear of
        // the user before he connects. Afterwards he enters the world and reports his first
        // update, as any client does, and a second passes before the caller looks at the result.
        const host::RoomUser late{
            .id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}};
        engine.ReceiveFromServerApp(host::OrderLateUser(room, 8, late));
        const HCLIENT client = engine.AddClient("late");
        EXPECT_TRUE(engine.EnterWorld(client));
        Send(client, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
        Run(1);
        return client;
    }

    /// As a structure does when it falls.
    static void GivePoints(int team, int points) {
        // Team and points go out in 8 bits each, so neither may be negative or above 255. The
        // message goes to the round manager's object, not to a player.
        MessageWriter message;
        message.WriteBits(50, 32);
        message.WriteBits(static_cast<std::uint32_t>(team), 8);
        message.WriteBits(static_cast<std::uint32_t>(points), 8);
        g_pServer->SendToObject(message, {}, g_pRoundMgr->m_hObject);
    }

    static const PlayerReplicationInfo& Info(const MatchClient& player) {
        // The level of -1 fits no expectation, so a player without a record fails a comparison
        // instead of crashing the test. It is static because the function returns a reference to
        // it.
        static const PlayerReplicationInfo none{.m_Level = -1};
        const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(player.Object());
        return info ? *info : none;
    }

    /// Of the first who has left.
    UserStatImage ReadLeaveReport() const { return ReadReports<UserStatImage>(engine, kLeaverReport).at(0); }

    // Shoots 60 points every half second until the victim is dead, which takes two hits from 100
    // health. The 20 tries last ten seconds, longer than kProtection, so it also works on somebody
    // who has only just spawned. A failed ASSERT leaves only this helper, and the test itself goes
    // on.
    void Kill(MatchClient& killer, MatchClient& victim) {
        for (int shots = 0; shots < 20 && victim.Character().IsAlive(); ++shots) {
            killer.Shoot(victim, 60);
            Run(0.5f);
        }
        ASSERT_FALSE(victim.Character().IsAlive());
    }

    void WaitFor(MatchClient& player) {
        for (int i = 0; i < 20 && !player.IsAlive(); ++i) Run(1);
        ASSERT_TRUE(player.IsAlive());
        // The player who has come back is still protected, and a shot at him now would take
        // nothing. After these four seconds the next Shoot counts.
        Run(kProtection);
    }
};

TEST_F(WaveMatches, PayKillsAndEndWithThreePoints) {
    Begin({.gameType = kGameTypeWave});
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    Run(kProtection);
    // Ada's 40 leave 60, so that one shot of Anna's is enough for the kill. The damage is then
    // split exactly 40 to 60, on which the experience below depends.
    ada.Shoot(ben, 40);
    Run(0.5f);
    EXPECT_EQ(Info(ben).m_Health, 60);
    Kill(anna, ben);
    EXPECT_EQ(Info(anna).m_KillCount, 1);
    // The kill pays 50, and half as much, 25, is there for those who helped. Ada did 40 of the 100
    // points of damage, so she gets 25 * 40 / 100 = 10.
    EXPECT_EQ(Info(anna).m_Exp, 50);
    EXPECT_EQ(Info(ada).m_nAssists, 1);
    EXPECT_EQ(Info(ada).m_Exp, 10);  // two fifths of the half
    EXPECT_EQ(Info(ben).m_DeathCount, 1);
    EXPECT_EQ(ada.Heard<GAMEPROTO_SC_ASSIST_INFO>(MSG_SC_ASSIST_INFO).size(), 1u);
    EXPECT_EQ(anna.CountHeard(MSG_SC_ASSIST_INFO), 0u);
    WaitFor(ben);

    GivePoints(0, 2);
    EXPECT_TRUE(WaveTeamStats::GetInstance().IsSuper(0));
    // Team 1 gets its point while the match is still open. The next point is the third of team 0
    // and decides it.
    GivePoints(1, 1);
    GivePoints(0, 1);
    Run(0.1f);
    // Ben's protection has run out in WaitFor, so if he keeps his 100 health it can't be due to
    // that.
    anna.Shoot(ben, 60);
    EXPECT_EQ(ben.Character().m_nHealth, 100) << "the match is decided";

    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nWinnerScore, 3u);
    EXPECT_EQ(report.m_nLoserScore, 1u);
    EXPECT_EQ(report.m_nKills[0], 1);
    EXPECT_EQ(report.m_nWaveAssists[1], 1);
    EXPECT_EQ(report.m_nWaveLevel[0], 1);
    // Ada's 40 and Anna's 60. The shot after the decision adds nothing.
    EXPECT_EQ(report.m_WaveStats[8].m_nDmgFromPlayer, 100u);
    EXPECT_GT(report.m_nFirstDeath, 0u);
    // Ben is the only one who has died, so his first death is also that of the match.
    EXPECT_EQ(report.m_nWaveFirstDeath[8], report.m_nFirstDeath);
    EXPECT_EQ(report.m_nUserNumber[2], -1);
    // Asked for directly, since Info would hide the missing record behind its stand-by one.
    EXPECT_EQ(FindPlayerReplicationInfo(anna.Object()), nullptr);
}

/// Hers take no health, but she has shot across him.
TEST_F(WaveMatches, CountHitsByTheVictimsMates) {
    Begin({.gameType = kGameTypeWave});
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8), &bea = At(9);
    Run(kProtection);
    bea.Shoot(ben, 60);
    ada.Shoot(ben, 40);
    Run(0.5f);
    // Bea's shot hit him but took nothing: 100 - 40 = 60. Anna therefore still needs only one
    // shot, and the sum of all hits becomes 60 + 40 + 60 = 160.
    ASSERT_EQ(ben.Character().m_nHealth, 60);
    Kill(anna, ben);
    EXPECT_EQ(bea.CountHeard(MSG_SC_ASSIST_INFO), 1u);
    EXPECT_EQ(Info(bea).m_Exp, 0);
    // The half of the kill's pay is 25, and 25 * 40 / 160 = 6.25, of which the whole 6 count.
    // Bea's hit makes Ada's share smaller although it earns Bea herself nothing.
    EXPECT_EQ(Info(ada).m_Exp, 6) << "40 points of 160, of the half";
}

TEST_F(WaveMatches, KnowWhoComesBackAndEndWithoutAnOpponent) {
    Begin({.gameType = kGameTypeWave});
    MatchClient &anna = At(0), &ben = At(8), &bea = At(9);
    // Two kills bring 2 * 50 = 100 experience, which is enough for level 2.
    for (int kills = 0; kills < 2; ++kills) {
        Kill(anna, ben);
        WaitFor(ben);
    }
    EXPECT_EQ(Info(anna).m_Level, 2);
    // The report splits this number into 16-bit words, the lower first: 0x0003 is 3 and 0x0001 is
    // 1. The third word of the report is another value and stays 0.
    FindPlayerReplicationInfo(anna.Object())->m_nBomberCount = 0x10003;
    anna.Leave();
    Run(1);
    EXPECT_EQ(ReadLeaveReport().m_nWaveValue, (std::array<std::uint16_t, 3>{3, 1, 0})) << "32 bits and 16";
    EXPECT_EQ(ReadLeaveReport().m_nWaveLevel, 2);
    // Damage counts only as far as there was health to take. Each kill is a hit of 60 and one that
    // finds just 40 left, so two kills make 200 and not 240.
    EXPECT_EQ(ReadLeaveReport().m_WaveStats.m_nDmgToPlayer, 200u);
    ForgetMessages();
    ASSERT_TRUE(anna.Enter());
    WaitFor(anna);
    EXPECT_EQ(Info(anna).m_Level, 2);
    EXPECT_EQ(GetWaveRule()->m_byRejoinCount[0], 1);
    std::size_t whole = 0;
    // Each message is copied, so reading it here doesn't move the one that was kept. Its first 16
    // bits tell which kind of update it is, and only those of kind 12 are counted. Three are
    // expected: for Ada, Ben and Bea.
    for (MessageReader message : FindHeard(engine, anna.Client(), MSG_SC_PLAYER_REPLICATIONINFO))
        whole += message.ReadBits(16) == 12;
    EXPECT_EQ(whole, 3u) << "of everybody who was there";

    ForgetMessages();
    // Bea still stands for team 1, so the match goes on after Ben has left. Only when she goes too
    // is the team empty, and team 0 wins with the full 3 points although nobody has given it one.
    ben.Leave();
    Run(1);
    EXPECT_FALSE(GetWaveRule()->m_bGameOver);
    bea.Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nWinnerScore, 3u);
}

TEST_F(WaveMatches, GiveNoLevelsToWhoSaysAgainThatHeHasLoaded) {
    Begin({.gameType = kGameTypeWave});
    FindPlayerReplicationInfo(At(0).Object())->m_Level = 9;
    // The level of the team is worked out again with the 9 in it. If a repeated message made a
    // newcomer of slot 1, he could be raised towards it, so his level of 1 shows that nothing was
    // given.
    WaveTeamStats::GetInstance().RecomputeTeamLevel(0);
    for (const int slot : {0, 1}) At(slot).FinishLoading();
    EXPECT_EQ(Info(At(0)).m_Level, 9);
    EXPECT_EQ(Info(At(1)).m_Level, 1);
}

TEST_F(WaveMatches, KeepTheirResultWhenTheWinnersLeave) {
    Begin({.gameType = kGameTypeWave});
    // The losers' point comes first because the 3 points for team 0 end the match.
    GivePoints(1, 1);
    GivePoints(0, 3);
    Run(1);
    // A team that is empty loses a match that is still open, so they leave only after the
    // decision. The result that was reached must outlast them.
    At(0).Leave();
    At(1).Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nWinnerScore, 3u);
    EXPECT_EQ(report.m_nLoserScore, 1u);
    for (const std::uint8_t honoured : {report.m_nBestPlayer, report.m_nDecidingKiller, report.m_nFirstKiller})
        EXPECT_EQ(honoured, kNoPlayer) << "nobody has shot";
}

TEST_F(WaveMatches, TellOfLevelsThatBeginAnew) {
    Begin({.gameType = kGameTypeWave});
    FindPlayerReplicationInfo(At(0).Object())->m_Level = 5;
    // Level 5 is sent to everybody in this time and then forgotten. What is heard afterwards comes
    // from StartMatch alone.
    Run(0.1f);
    ForgetMessages();
    GetWaveRule()->StartMatch();
    Run(0.1f);
    std::vector<std::uint32_t> levels;
    // The order of the reads is that of the message: 16 bits for its kind, the object, then 16
    // bits for the level. The object is read only when the kind is 2. Exactly one such message
    // about slot 0 may reach Ben, with level 1.
    for (MessageReader message : Heard(At(8).Client(), MSG_SC_PLAYER_REPLICATIONINFO))
        if (message.ReadBits(16) == 2 && message.ReadObject() == At(0).Object()) levels.push_back(message.ReadBits(16));
    EXPECT_EQ(levels, std::vector{1u});
}

TEST_F(WaveMatches, GiveHealthWithALevelAlsoToWhoHasNoCard) {
    Begin({.gameType = kGameTypeWave});
    MatchClient &anna = At(0), &ben = At(8);
    Run(kProtection);
    // Anna goes from 100 to 70. Level 2 adds 10 to her maximum and the same 10 to her health,
    // hence 110 and 80: she keeps her wound of 30.
    ben.Shoot(anna, 30);
    for (int kills = 0; kills < 2; ++kills) {
        Kill(anna, ben);
        WaitFor(ben);
    }
    ASSERT_EQ(Info(anna).m_Level, 2);
    EXPECT_EQ(anna.Character().m_nMaxHealth, 110);
    EXPECT_EQ(anna.Character().m_nHealth, 80);
    EXPECT_EQ(Info(anna).m_Health, 80);
}

/// It gives him 20 points for each of Ben's deaths.
TEST_F(WaveMatches, KnowWhomAFirstAidKitHeals) {
    host::Room ordered{.gameType = kGameTypeWave, .users = Users({0, 1, 8, 9})};
    ordered.users[0].items.push_back({.id = 140});
    Begin(std::move(ordered));
    MatchClient &anna = At(0), &ben = At(8);
    Run(kProtection);
    // Anna falls to 40, and the first kill brings her to 60. The second brings 80, and the 10 of
    // level 2 make it 90.
    ben.Shoot(anna, 60);
    Kill(anna, ben);
    EXPECT_EQ(anna.Character().m_nHealth, 60);
    EXPECT_EQ(Info(anna).m_Health, 60);
    WaitFor(ben);
    Kill(anna, ben);
    ASSERT_EQ(Info(anna).m_Level, 2);
    EXPECT_EQ(anna.Character().m_nHealth, 90) << "and 10 for her level";
    EXPECT_EQ(Info(anna).m_Health, 90);
}

TEST_F(WaveMatches, TellNewcomersHowFarAStrikeIs) {
    Begin({.gameType = kGameTypeWave});
    // She has to be away while the calls are counted, so that the only message she hears is the
    // one for newcomers.
    At(1).Leave();
    for (int kills = 0; kills < 3; ++kills) WaveTeamStats::GetInstance().AddBomberCall(&At(0).Character());
    ForgetMessages();
    ASSERT_TRUE(At(1).Enter());
    Run(0.5f);
    std::vector<MessageReader> counts = Heard(At(1).Client(), MSG_SC_WAVE_BOMBERCOUNT);
    ASSERT_EQ(counts.size(), 1u);
    EXPECT_EQ(counts[0].ReadBits(8), 3u);
    EXPECT_EQ(counts[0].ReadBits(8), 0u);
}

/// What she has done while she waited for them doesn't count.
TEST_F(WaveMatches, TellHowFarAStrikeIsWhenOpponentsCome) {
    BeginWithoutOpponents();
    for (int kills = 0; kills < 3; ++kills) WaveTeamStats::GetInstance().AddBomberCall(&At(0).Character());
    const HCLIENT client = LetOpponentIn();
    ASSERT_TRUE(g_pRoundMgr->m_bCountedRound);
    // Anna may have heard of her own three calls before, so the last message is the one that
    // matters. Its first count must be 0 again for her and for the opponent who came late.
    for (const HCLIENT each : {At(0).Client(), client})
        EXPECT_EQ(Heard(each, MSG_SC_WAVE_BOMBERCOUNT).back().ReadBits(8), 0u);
}

TEST_F(WaveMatches, TellNewcomersOfTheKillsOfAllRounds) {
    Begin({.gameType = kGameTypeSuperSoldierTM, .rounds = 5});
    MatchClient &anna = At(0), &ada = At(1);
    Run(kProtection);
    // With both opponents dead the round is over. Waiting until slot 8 lives again puts the test
    // into the next round, where the two kills must still be on the board.
    Kill(anna, At(8));
    Kill(anna, At(9));
    RunUntil([&] { return At(8).IsAlive(); });
    ada.Leave();
    ForgetMessages();
    ASSERT_TRUE(ada.Enter());
    Run(0.5f);
    const auto boards = ada.Heard<GAMEPROTO_SC_ALLSCORES>(MSG_SC_ALLSCORES);
    ASSERT_EQ(boards.size(), 1u);
    EXPECT_EQ(boards[0].m_nTeamScores[0], 2);
    EXPECT_EQ(boards[0].m_nTeamScores[1], 0);
}

TEST_F(WaveMatches, ScoreNoMates) {
    Begin({.gameType = kGameTypeWave, .teamDamage = true});
    Run(kProtection);
    // Damage among mates is switched on, or this kill couldn't happen. Only the second kill, of an
    // opponent, scores, so the board shows 1 and not 2.
    Kill(At(0), At(1));
    Kill(At(0), At(8));
    At(9).Leave();
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    Run(0.5f);
    const auto boards = At(9).Heard<GAMEPROTO_SC_ALLSCORES>(MSG_SC_ALLSCORES);
    ASSERT_EQ(boards.size(), 1u);
    EXPECT_EQ(boards[0].m_nTeamScores[0], 1);
}

TEST_F(WaveMatches, LeaveTheirWoundsToWhoGainsALevel) {
    Begin({.gameType = kGameTypeWave});
    Run(kProtection);
    for (const TechCardType card : {kCardMarksman, kCardJuggernaut}) {
        CPlayerObj& anna = At(0).Character();
        ASSERT_TRUE(ReplaceTechCard(&anna, card));
        PlayerReplicationInfo& info = *FindPlayerReplicationInfo(anna.m_hObject);
        // Covers a player who is unhurt, one who is wounded and one who is nearly dead. With a
        // maximum of 100 and 60 health the wounds are 40, and if the level raised the maximum to
        // 110 the health would have to be 70.
        for (const int health : {anna.m_nMaxHealth, 60, 3}) {
            info.m_Health = anna.m_nHealth = health;
            const int wounds = anna.m_nMaxHealth - health, before = anna.m_nMaxHealth;
            ++info.m_Level;
            GetWaveRule()->WaveHook29(&anna);
            EXPECT_GE(anna.m_nMaxHealth, before);
            EXPECT_EQ(anna.m_nMaxHealth - anna.m_nHealth, wounds) << card;
            EXPECT_EQ(info.m_Health, anna.m_nHealth);
        }
    }
    // Replaces the function that gives health with a level by one that sets health and maximum to
    // the same value. The rule must then leave the health as the script has set it, and not take
    // off the 97 or more points that were missing before.
    ASSERT_TRUE(
        RunScriptString("function SetHP_LevelUP(player) { GetHP(player.m_Level);"
                        "player.m_Health = player.m_MaxHealth = ::CurHP; }"));
    CPlayerObj& anna = At(0).Character();
    anna.m_nHealth = 3;
    GetWaveRule()->WaveHook29(&anna);
    EXPECT_EQ(anna.m_nHealth, anna.m_nMaxHealth) << "the level heals him";
}

TEST_F(WaveMatches, OfSuperSoldiersGrowWithTheScore) {
    host::Room ordered{
        .gameType = kGameTypeSuperSoldierTD, .winType = kWinByKills, .goal = 4, .rounds = 1, .respawnTime = 5};
    for (const int slot : {0, 8})
        ordered.users[slot] = {
            .character = 1, .weapons = {101, 108, 110, 112}, .techCard = {.type = static_cast<std::int8_t>(slot + 1)}};
    Begin(std::move(ordered));
    MatchClient &anna = At(0), &ben = At(8);
    // Five of these would pay experience in the other Wave mode's way, but here the level must
    // stay at 1.
    for (int towers = 0; towers < 5; ++towers) GetWaveRule()->WaveHook44(1, 1);
    EXPECT_EQ(Info(anna).m_Level, 1) << "not by his experience";
    // The goal is 4 kills, and the 19 steps from level 1 to 20 are spread over half of them. One
    // kill gives 19 / 2 = 9 whole steps, so both sides stand at level 10, the one who died as
    // well.
    Kill(anna, ben);
    Run(1);
    EXPECT_EQ(Info(ben).m_Level, 10);  // 19 levels in 2 kills
    EXPECT_EQ(Info(anna).m_Level, 10);

    // Counts from 1 because one kill has been made already. Three more reach the goal of 4 and end
    // the match.
    for (int kills = 1; kills < 4; ++kills) {
        WaitFor(ben);
        Kill(anna, ben);
    }
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nBagCard[0][0], 1);
    EXPECT_EQ(report.m_nBagKills[0][0], 4);
    EXPECT_EQ(report.m_nBagCard[8][0], 9);
    EXPECT_EQ(report.m_nBagDeaths[8][0], 4);
}

TEST_F(WaveMatches, AreDecidedByPointsWhateverRoundFollows) {
    Begin({.gameType = kGameTypeSuperSoldierTD, .winType = kWinByKills, .goal = 1, .respawnTime = 5});
    Run(kProtection);
    Kill(At(1), At(8));
    // Team 0 has won the round by its kill, while team 1 gets the three points. The points decide
    // the match, and they have to outlast the change to the next round, for which the ten seconds
    // leave time.
    GivePoints(1, 3);
    Run(10);
    EXPECT_GT(g_pRoundMgr->m_iCurrentRoundNum, 1);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 1);
    EXPECT_EQ(report.m_nWinnerScore, 3u);
    EXPECT_EQ(report.m_nCharacterCount, 4);
    // Slot 1 is the only one who has killed, and keeps these honours although his team has lost.
    EXPECT_EQ(report.m_nBestPlayer, 1);
    EXPECT_EQ(report.m_nDecidingKiller, 1);
    EXPECT_EQ(report.m_nFirstKiller, kNoPlayer) << "the first kill is no honour here";
}

TEST_F(WaveMatches, OfSuperSoldiersKeepTheirScoreOnAnotherServer) {
    Begin({.gameType = kGameTypeSuperSoldierTD, .winType = kWinByKills, .goal = 4, .respawnTime = 5});
    Run(kProtection);
    Kill(At(0), At(8));
    Move();
    const auto boards = At(8).Heard<GAMEPROTO_SC_ALLSCORES>(MSG_SC_ALLSCORES);
    ASSERT_FALSE(boards.empty());
    EXPECT_EQ(boards.back().m_nTeamScores[0], 1);
    EXPECT_EQ(boards.back().m_nTeamScores[1], 0);
}

TEST_F(WaveMatches, OfSuperSoldiersInRoundsHaveTheHighestLevel) {
    host::Room ordered{.gameType = kGameTypeSuperSoldierTM};
    for (const int slot : {0, 8})
        ordered.users[slot] = {.character = 1, .weapons = {101}, .techCard = {.type = kCardMedic}};
    Begin(std::move(ordered));
    MatchClient& anna = At(0);
    EXPECT_EQ(Info(anna).m_Level, 20);
    EXPECT_EQ(anna.Character().m_nHealth, 100);
    // None of these is a bag he has: one is negative and two are too high. Asking for them must
    // not harm him.
    for (const int bag : {-1, 7, 127}) {
        GAMEPROTO_CS_WEAR_SACK_REQ request;
        request.m_nBag = static_cast<decltype(request.m_nBag)>(bag);
        anna.Say(MSG_CS_WEAR_SACK_REQ, request);
    }
    EXPECT_TRUE(anna.IsAlive());

    const auto changesBag = [](MatchClient& player) {  // its card comes with it
        // Another card is put in first, so that finding the Medic again proves that the request
        // was granted. Bag 0 was ordered with the Medic.
        ReplaceTechCard(&player.Character(), kCardShock);
        player.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
        return FindTechCard(player.Object())->GetCardType() == kCardMedic;
    };
    Run(kProtection);
    EXPECT_TRUE(changesBag(anna) && changesBag(At(8)));
    Run(1);
    anna.Shoot(At(8), 20);
    EXPECT_FALSE(changesBag(At(8))) << "he is wounded";
    const auto asksForItsCard = [](MatchClient& player) {
        MessageWriter request = Pack(MSG_CS_TECHCARD_CHANGE);
        request.WriteBits(kCardMedic, 16);
        player.Say(request);
        return FindTechCard(player.Object())->GetCardType() == kCardMedic;
    };
    ReplaceTechCard(&anna.Character(), kCardShock);
    EXPECT_TRUE(asksForItsCard(anna));
    // Bags and cards can be changed only early in a round, and these 30 seconds take Anna past
    // that time. Slot 8 is refused earlier because of his wound, but may choose again once he is
    // dead.
    Run(30);
    EXPECT_FALSE(changesBag(anna)) << "it is too late";
    EXPECT_FALSE(asksForItsCard(anna));
    Kill(anna, At(8));
    ReplaceTechCard(&At(8).Character(), kCardShock);
    EXPECT_TRUE(asksForItsCard(At(8))) << "it is for the next round";

    // The span looks at the user's own bags, so the writes change what CreateTechCardsForMatch
    // reads. Bag 1 differs from bag 0 only by its card, and m_nBag must name it before the cards
    // are made.
    std::span bags = GetUserInfoSlot(0)->tBag;
    bags[1] = bags[0];
    bags[1].tTechCard.nType = kCardShield;
    anna.Character().m_nBag = 1;
    CreateTechCardsForMatch();
    EXPECT_EQ(FindTechCard(anna.Object())->GetCardType(), kCardShield) << "each bag has its own";
}

TEST_F(WaveMatches, OfSuperSoldiersLeaveTheirCoolDownsToSurvivors) {
    host::Room ordered{.gameType = kGameTypeSuperSoldierTM, .rounds = 3, .users = Users({0, 8})};
    for (auto& [slot, user] : ordered.users) user.techCard = {.type = kCardMarksman};
    // Has to be set before Begin. While slot 8 is loading there is no opponent, and the rule must
    // not have counted yet.
    loading = {8};
    Begin(std::move(ordered));
    EXPECT_FALSE(GetWaveRule()->m_bHasCounted);
    At(8).FinishLoading();
    RunUntil([] { return g_pRoundMgr->m_bCountedRound; });
    EXPECT_TRUE(GetWaveRule()->m_bHasCounted);
    Run(kProtection);
    const TechCard& card = *FindTechCard(At(0).Object());
    Send(At(0).Client(), Pack(MSG_CS_TECHCARD_ACTIVE_PLAY));
    EXPECT_TRUE(card.IsCoolingDown());
    // He takes his primary weapon in hand before Kill shoots, as he has just used his card.
    At(0).TakeWeapon(kTargetSlotPrimary);
    Kill(At(0), At(8));
    RunUntil([&] { return At(8).IsAlive(); });
    // He has lived through the change of rounds, and the same card object is asked again. A new
    // round must not refresh the skill of somebody who didn't die.
    EXPECT_TRUE(At(0).IsAlive());
    EXPECT_TRUE(card.IsCoolingDown());
}

/// A Juggernaut's bags are for who has more health.
TEST_F(WaveMatches, ArmWhoHasPutHisCardAway) {
    host::Room ordered{.gameType = kGameTypeSuperSoldierTM, .rounds = 5, .users = Users({0, 1, 8, 9})};
    for (auto& [slot, user] : ordered.users) user.techCard = {.type = kCardJuggernaut};
    Begin(std::move(ordered));
    Run(kProtection);
    MatchClient &anna = At(0), &ada = At(1);
    MessageWriter none = Pack(MSG_CS_TECHCARD_CHANGE);
    none.WriteBits(0, 16);
    anna.Say(none);
    EXPECT_EQ(FindTechCard(anna.Object()), nullptr);
    // One has put his card away and the other has kept it. Both have to die, so that the next
    // round equips them anew and each is checked for a weapon and a card.
    for (MatchClient* const victim : {&anna, &ada}) Kill(At(8), *victim);
    RunUntil([&] { return anna.IsAlive(); });
    Run(1);
    for (MatchClient* const soldier : {&anna, &ada}) {
        EXPECT_NE(soldier->Character().GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);
        EXPECT_NE(FindTechCard(soldier->Object()), nullptr);
    }
}

struct SuperSoldiers : WaveMatches, testing::WithParamInterface<int> {};

TEST_P(SuperSoldiers, WinWhenTheOthersLeave) {
    Begin({.gameType = GetParam()});
    At(8).Leave();
    // One opponent is still there during this second, so the win can come only from the second one
    // leaving.
    Run(1);
    At(9).Leave();
    EXPECT_EQ(RunToReport().m_nWinner, 0);
}

INSTANTIATE_TEST_SUITE_P(Wave, SuperSoldiers, testing::Values(kGameTypeSuperSoldierTD, kGameTypeSuperSoldierTM));

}  // namespace
