// Matches on the defence maps: from the order to the report, won, lost and left.
#include "tests/support/defence_match.h"
#include "protocol/ai.h"
#include "protocol/ai_rounds.h"
#include "protocol/damage.h"
#include "protocol/object_messages.h"
#include "protocol/presence.h"
#include "protocol/score_board.h"
#include "protocol/sender_notices.h"
#include "protocol/user_stat.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/room_info.h"
#include "tests/match/match_player.h"
#include "tests/support/reports.h"
#include "world/level_object.h"

namespace {

/// Two rounds of two monsters, who walk to the core and do no more. The second one there would lose the match.
class Defence : public DefenceRounds {
protected:
    // The scripts below set AI2_NumofGameClearPoint to the same 3, so change both together. A
    // monster costs the core 2: the first to arrive brings the sum to 2, which the core survives,
    // and the second brings it to 4, past the limit.
    static constexpr int kCoreLimit = 3;
    // The way leads from the start point at x -1800 to way point 1 at x 1700, which lies inside
    // the volume around the core and names itself as its next, so the walk ends there. The trigger
    // and the volume belong together by the name Finish.
    static constexpr const char* kLevel = R"(
DefenseCore
    Name Core
    Pos 1800 100 0
AI2EventVolumeTrigger_Finish
    Name Finish
AI2EventVolume
    Pos 1800 100 0
    Dims 500 100 500
    TriggerEventName Finish
AI2StartPoint
    Name AI2StartPoint1
    Pos -1800 90 0
    GroupType 1
    Index 101
    NextIndex 1
    TeamIndex 1
AI2MapWayPoint
    Index 1
    Pos 1700 90 0
    NextIndex 1
)";

    // m_Scripts is a member and is built before this body runs, so its folder is there to be
    // named.
    Defence() { engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"}); }

    void Begin() { BeginAt(kLevel); }
    void BeginAt(std::string_view objects) {
        constexpr int kEasy = 5;
        // The call is qualified because the Begin of this class hides the one of PlayedMatch. The
        // order asks for one round, yet the match has two: AI2_MAXROUND_EASY in the scripts
        // decides, and the tests expect a goal of 2.
        PlayedMatch::Begin({.gameType = kGameTypeAI2,
                            .winType = kEasy,
                            .rounds = 1,
                            .startWithAnyPlayer = isTestRoom,
                            .users = Users({8, 9})},
                           objects);
    }

    // BeginAt copies it into the order, so a test has to set it before Begin.
    bool isTestRoom = false;  ///< it has a reward code of its own

    // Waits up to six seconds for both monsters, which covers the pause before a round and the 0.2
    // s between the two. An ASSERT in here leaves just this function: the failure is recorded, but
    // the calling test goes on.
    void KillRound(MatchClient& killer) {
        for (int i = 0; i < 60 && Monsters().size() < 2; ++i) Run(0.1f);
        ASSERT_EQ(Monsters().size(), 2u);
        // The list is asked anew for each shot, since the dead drop out of it. A monster has 50
        // HP, so two shots of 30 are enough unless something alters the damage: about four for the
        // round, and 20 is a generous bound.
        for (int shots = 0; shots < 20 && !Monsters().empty(); ++shots) {
            killer.ShootObject(Monsters().front()->m_hObject, 30);
            Run(0.2f);
        }
        ASSERT_TRUE(Monsters().empty());
    }
    // Reads the newest message of that number as a row of 32-bit values. The reader moves on with
    // each ReadBits, so the values come in the order in which they were written. If nothing was
    // heard, the result is empty and a comparison fails without reading anything.
    std::vector<std::uint32_t> HeardNumbers(const MatchClient& client, std::uint32_t number, int count) {
        std::vector<std::uint32_t> numbers;
        auto messages = Heard(client.Client(), static_cast<MessageNumber>(number));
        for (int i = 0; !messages.empty() && i < count; ++i) numbers.push_back(messages.back().ReadBits(32));
        return numbers;
    }

private:
    // Small numbers keep the matches short and let each test tell where a value comes from.
    // GetAI2Rank hands the reward back as the rank when at least some minutes count, else 9, so
    // the report shows which way was taken. The respawn table is rough on purpose: its count is
    // two thousand million, row 1 is absent and row 3 breaks off after two values, and still rows
    // 0 and 2 must bring two monsters in each round.
    const OwnScripts m_Scripts{{"Script_Host/AI2_Defence/AI2BaseData.nut", R"(
            AI2_MAXROUND_EASY <- 2;
            AI2_NumofGameClearPoint <- 3;
            AI2_WaitGameStartTime <- 0.7;
            AI2_LevelBreakTime <- 1.0;
            AI2_WaitGameEndTime <- 1.0;
            AI2_RoundClearPoint <- 7;
            function GetDefenceRoundClearPoint(round) {}
            AI2_Rank <- 0;
            function GetAI2Rank(score, reward, minutes) { AI2_Rank <- minutes > 0 ? reward : 9; }
            function InitializeToAI_BrokenStation(name, monster) {
                monster.HP = 50; monster.Speed = 400; monster.CoreDamage = 2; monster.SearchRange = 0;
            })"},
                               {"Script_Host/AI2_Defence/AI2FarmingSystem.nut", R"(
            AI2_Round1_5_Player1_GetItem_Percent <- 7;
            AI2_Round1_5_Player2_GetItem_Percent <- 12;)"},
                               {"Script_Host/AI2_Defence/AI2RespawnInfo.nut", R"(
            AI2_ControlCount <- 1;
            AI2_ControlData0 <- "0, 1, BigCrawler,2";
            AI2_RespawnCount <- 2000000000;
            AI2_RespawnData0 <- "1, 0,0, 0, 0.2";
            AI2_RespawnData2 <- "2, 0,0, 0, 0.2";
            AI2_RespawnData3 <- "2, 0";
            AI2_EventRespawnCount <- 0;)"}};
};

TEST_F(Defence, IsWonWithTheLastRound) {
    // Slot 9 stays out at first. Begin uses this list, so it is filled before.
    away = {9};
    Begin();
    MatchClient &anna = At(8), &ben = At(9);
    KillRound(anna);
    Run(0.1f);
    // The first of two rounds is over: two kills, and the 7 points of AI2_RoundClearPoint.
    const auto end = HeardOnce<GAMEPROTO_SC_LEVELEND>(anna.Client(), MSG_SC_LEVELEND);
    EXPECT_EQ(end.m_nLevel, 1);
    EXPECT_EQ(end.m_nGoal, 2);
    EXPECT_EQ(end.m_nKills, 2);
    EXPECT_EQ(end.m_nPoints, 7);
    EXPECT_EQ(anna.CountHeard(MSG_SC_AIMODE_INFINITE_AMMO), 1u);

    // He enters between the rounds and must be told how things stand: nothing lost yet of the 3
    // the core can bear, and the count of monsters for the round to come.
    ASSERT_TRUE(ben.Enter());
    Run(0.5f);
    EXPECT_EQ(HeardNumbers(ben, MSG_SC_AI2MODE_GAMESCORE_NOTIFY, 2), (std::vector<std::uint32_t>{0, kCoreLimit}));
    EXPECT_EQ(HeardNumbers(ben, MSG_SC_AI2MODE_CLEARMONSTERCOUNT_NOTIFY, 3), (std::vector<std::uint32_t>{2, 0, 2}));

    KillRound(anna);
    std::vector<int> grades;
    // Slot 8 was alone when the first round started and has company at the second, so the two
    // starts go out under different item percentages of the script, 7 for one player and 12 for
    // two.
    for (const auto& start : Heard<GAMEPROTO_SC_AI2ROUNDSTART>(anna.Client(), MSG_SC_AI2MODE_ROUNDSTART))
        grades.push_back(start.m_nGrade);
    EXPECT_EQ(grades, (std::vector{1, 2})) << "7 and 12 percent of the kills bring an item";
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 1);
    EXPECT_EQ(report.m_nOutcome, 1);
    EXPECT_EQ(report.m_nAIResultFlags, 1u);
    EXPECT_EQ(report.m_nAILevel, 2);
    // The users of these matches are numbered 100 plus their slot, so slot 8 is 108. A slot that
    // nobody was ordered for, such as 0 below, carries -1.
    EXPECT_EQ(report.m_nUserNumber[8], 108);
    EXPECT_EQ(report.m_nAIRounds[8], 2);
    EXPECT_EQ(report.m_nAIRounds[9], 1) << "he came in the second round";
    EXPECT_GT(report.m_nAIReward[8], 0);
    // The rank equals the reward just when GetAI2Rank was given more than zero minutes. A rank of
    // 9 would mean that the time of the match was not counted.
    EXPECT_EQ(report.m_nAI2Rank[8], report.m_nAIReward[8]);
    EXPECT_GT(report.m_nAI2ClearTime[8], 0u);
    EXPECT_EQ(report.m_nUserNumber[0], -1);
}

TEST_F(Defence, ShowsWhatARoundWasWorthToEach) {
    Begin();
    KillRound(At(8));
    Run(0.1f);
    // Both must get the same board, also the one who has shot nothing.
    for (const int slot : {8, 9}) {
        const auto boards = At(slot).Heard<GAMEPROTO_SC_ALLSCORES>(MSG_SC_ALLSCORES);
        ASSERT_FALSE(boards.empty());
        std::vector<int> scores;
        for (const auto& row : boards.back().m_Rows) scores.push_back(row.m_nAIScore);
        // Slot 8 did the shooting, so his row follows his kill score, divided by ten as whole
        // numbers. Slot 9 has no kills, and his row is the 7 of AI2_RoundClearPoint.
        EXPECT_EQ(scores, (std::vector{Player(8).m_tScore[kScoreAIKillScore] / 10, 7}));
    }
}

/// Somebody gets to the core in the very frame in which the last round ends.
TEST_F(Defence, StaysWonWhenTheCoreIsHitTooLate) {
    constexpr float kFrame = 1.0f / 60;
    Begin();
    MatchClient& anna = At(8);
    KillRound(anna);
    RunUntil([&] { return Monsters().size() == 2; });
    for (AI2ServerObject* const monster : Monsters()) anna.ShootObject(monster->m_hObject, 10000);
    // Goes on frame by frame to stop right where the second round ends. A longer step could run
    // past that moment, and the late hit would then test something else.
    for (int i = 0; i < 60 && anna.CountHeard(MSG_SC_LEVELEND) < 2; ++i) Run(kFrame);
    ASSERT_EQ(anna.CountHeard(MSG_SC_LEVELEND), 2u);
    // The damage is the whole limit at once, so it would lose the match on its own if the rule
    // still counted it. It must leave no message and no change of the outcome.
    TellRule(Pack(CoreDamageMessage{.m_nDamage = kCoreLimit}), {});
    const GameEndImage report = RunToReport();
    EXPECT_EQ(anna.CountHeard(MSG_SC_AI2MODE_ENTERFINISHZONE), 0u);
    EXPECT_EQ(report.m_nOutcome, 1);
    EXPECT_EQ(report.m_nAI2Rank[8], report.m_nAIReward[8]) << "that of a core that was held";
}

/// Boxes also those who leave before the report, each once; the victory only who is there.
TEST_F(Defence, PaysItsWinners) {
    constexpr std::string_view kCode = "1000000101";
    isTestRoom = true;
    Begin();
    KillRound(At(8));
    KillRound(At(8));
    // Half of the second that AI2_WaitGameEndTime leaves between the victory and the report.
    // Leaving and coming back both have to happen within it.
    Run(0.5f);
    At(9).Leave();
    // Who leaves early gets a report of his own. It carries the code of the box at once, but no
    // EP, because those are paid with the report of the match.
    const auto leavers = ReadReports<UserStatImage>(engine, AppNotice::UserReport);
    ASSERT_EQ(leavers.size(), 1u);
    EXPECT_EQ(leavers[0].m_nUserNumber, 109);
    EXPECT_EQ(leavers[0].m_RewardCode[0].View(), kCode);
    ASSERT_TRUE(At(9).Enter());
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_RewardCode[0][8].View(), kCode);
    EXPECT_EQ(report.m_RewardCode[1][8].View(), kCode);
    EXPECT_GT(report.m_nEP[8], 0);
    EXPECT_EQ(leavers[0].m_nEP, 0);
    EXPECT_EQ(report.m_nUserNumber[9], 109);
    // Both reports reach the same user, so a code here as well would give him the box twice. His
    // EP are full, since he is there again when the victory is paid.
    EXPECT_EQ(report.m_RewardCode[0][9].View(), "") << "he has come back, and had it already";
    EXPECT_EQ(report.m_nEP[9], report.m_nEP[8]);
}

TEST_F(Defence, PaysWhoComesForTheVictory) {
    loading = {9};
    Begin();
    KillRound(At(8));
    KillRound(At(8));
    Run(0.5f);
    // The victory stands already, but the report is still to come. Who finishes loading in between
    // counts as present and gets the same EP as the one who fought.
    At(9).FinishLoading();
    const GameEndImage report = RunToReport();
    EXPECT_GT(report.m_nEP[8], 0);
    EXPECT_EQ(report.m_nEP[9], report.m_nEP[8]);
}

TEST_F(Defence, PaysNobodyWhoStillLoads) {
    isTestRoom = true;
    loading = {9};
    Begin();
    KillRound(At(8));
    KillRound(At(8));
    const GameEndImage report = RunToReport();
    EXPECT_GT(report.m_nAIReward[8], 0);
    // He is listed under his number all the same, so the report knows him, but the reward and the
    // code stay empty.
    EXPECT_EQ(report.m_nUserNumber[9], 109);
    EXPECT_EQ(report.m_nAIReward[9], 0);
    EXPECT_EQ(report.m_RewardCode[0][9].View(), "");
}

/// It has begun without them.
TEST_F(Defence, OpensOnceForWhoComesFirst) {
    isTestRoom = true;
    loading = {8, 9};
    Begin();
    At(8).FinishLoading();
    // Long enough for the starting pause of 0.7 s to pass several times, and too short for another
    // round: at a speed of 400 the monsters have covered some 1200 of the 3500 units to the way
    // point.
    Run(3);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_ROUNDSTART), 1u);
}

TEST_F(Defence, IsLostWithTheCore) {
    Begin();
    const GameEndImage report = RunToReport();
    // Nobody shoots. The first arrival reports 2 and the match goes on, the second reports 4
    // against the limit of 3. HeardNumbers looks at the last message, hence the 4.
    EXPECT_EQ(HeardNumbers(At(8), MSG_SC_AI2MODE_ENTERFINISHZONE, 2), (std::vector<std::uint32_t>{4, kCoreLimit}));
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nOutcome, 0);
    EXPECT_EQ(report.m_nAILevel, 1);
    EXPECT_EQ(report.m_nAI2Rank[8], 9) << "no minute counts";
    EXPECT_EQ(report.m_nAI2ClearTime[8], 0u);
}

/// What a killed monster leaves runs on while the players wait for the next round.
TEST_F(Defence, IsLostWithTheCoreBetweenTwoRounds) {
    constexpr float kFrame = 1.0f / 60, kNearTheCore = 1270;
    Begin();
    MatchClient& anna = At(8);
    anna.StandAt({1800, 90, 0});
    // The monsters walk to x 1700, so at 1270 the first has about a second left at a speed of 400.
    // The second follows 0.2 s behind, which is some 80 units.
    const auto isNear = [](const AI2ServerObject* monster) { return PlaceOf(*monster).x > kNearTheCore; };
    for (int i = 0; i < 1200 && std::ranges::none_of(Monsters(), isNear); ++i) Run(kFrame);
    ASSERT_EQ(Monsters().size(), 2u);
    // Both die at once, so the round ends as cleared while the core is still untouched. The checks
    // below hold this order fast: the end of the round has been heard, and no loss at the core.
    for (AI2ServerObject* const monster : Monsters()) anna.ShootObject(monster->m_hObject, 10000);
    Run(0.1f);
    ASSERT_EQ(anna.CountHeard(MSG_SC_LEVELEND), 1u);
    ASSERT_EQ(anna.CountHeard(MSG_SC_AI2MODE_ENTERFINISHZONE), 0u);
    // Together with the 0.1 s before, this makes 0.95 s of the break of 1.0 s. The core has to
    // fall within it, before the next round can start.
    Run(0.85f);
    ASSERT_EQ(anna.CountHeard(MSG_SC_LEVELSTART), 0u) << "it is still the break";
    // The factor 1u makes the limit unsigned like the number heard. With at(0) an empty answer
    // fails the test by an exception instead of reading past the end.
    ASSERT_GT(HeardNumbers(anna, MSG_SC_AI2MODE_ENTERFINISHZONE, 2).at(0), 1u * kCoreLimit);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nOutcome, 0);
    // The level has already moved on to 2 with the end of the first round, although the checks
    // below show that no second round was announced.
    EXPECT_EQ(report.m_nAILevel, 2);
    EXPECT_EQ(report.m_nAI2ClearTime[8], 0u);
    EXPECT_EQ(anna.CountHeard(MSG_SC_GAMEEND), 1u);
    EXPECT_EQ(anna.CountHeard(MSG_SC_LEVELSTART), 0u);
    EXPECT_EQ(anna.CountHeard(MSG_SC_AI2MODE_ROUNDSTART), 1u) << "no other round begins";
}

/// It ends its round as it takes the core.
TEST_F(Defence, IsLostWhenTheLastMonsterTakesTheCore) {
    Begin();
    MatchClient& anna = At(8);
    // The second round is left alone, so its two monsters arrive one after the other. The last one
    // leaves the round without monsters, which would count as its end, and also takes the core
    // past the limit. The loss must come first: no second end of a round, and the match ends once.
    KillRound(anna);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(HeardNumbers(anna, MSG_SC_AI2MODE_ENTERFINISHZONE, 2), (std::vector<std::uint32_t>{4, kCoreLimit}));
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nOutcome, 0);
    EXPECT_EQ(report.m_nAILevel, 2);
    EXPECT_EQ(anna.CountHeard(MSG_SC_LEVELEND), 1u) << "of the first round";
    EXPECT_EQ(anna.CountHeard(MSG_SC_GAMEEND), 1u);
}

/// Whatever the level or the scripts lack, a line says it, and the match comes to its end. Nobody has won it.
TEST_F(Defence, EndsWithoutCoreAndPlaces) {
    std::string log;
    // The lambda holds a reference to the local log, while the engine belongs to the fixture and
    // outlives this body. That is why the handler is taken away again before the log goes.
    engine.onPrint = [&](PrintLevel, std::string_view text) { log += text; };
    BeginAt("");
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nUserNumber[8], 108);
    EXPECT_EQ(report.m_nOutcome, 0);
    engine.onPrint = {};
    // Each line has to come exactly once: the second search starts behind the first hit and must
    // find nothing. The row "2, 0" is printed with a space for its comma, hence the two spaces in
    // the expected text.
    for (const std::string_view line :
         {"BrokenStation: the level has no DefenseCore", "BrokenStation: the level has no AI2EventVolume with",
          "BrokenStation: the level has no AI2MapWayPoint", "BigCrawler: the level has no open AI2StartPoint of team 1",
          "AI2_RespawnData3 isn't a whole row: 2  0"}) {
        const std::size_t place = log.find(line);
        EXPECT_NE(place, log.npos) << log;
        EXPECT_EQ(log.find(line, place + 1), log.npos) << "twice: " << line;
    }
}

/// Who would come after the fifth kill never does: there are two.
TEST_F(DefenceMatch, EndsRoundsThatWaitForTooManyKills) {
    BeginDefence(R"(
AI2StartPoint
    Name AI2StartPoint1
    Pos -1800 90 0
    TeamIndex 1
)");
    // Row 1 waits for five kills, but row 0 brings two monsters and nothing else does. Five can't
    // be reached, so the rule has to give the row up when both are dead or the round would never
    // end.
    ASSERT_TRUE(RunScriptString(R"(
        AI2_ControlCount <- 1; AI2_ControlData0 <- "0, 1, Stagger,2";
        AI2_RespawnCount <- 2; AI2_RespawnData0 <- "1, 0,0, 0, 0.1"; AI2_RespawnData1 <- "1, 1,5, 0, 0.1";
        AI2_EventRespawnCount <- 0;)"));
    // The match has begun with other tables, so they are read again after the script has changed
    // them. Spawning is released last, when the new rows are in place.
    Rule().ReadRespawnTables();
    Rule().m_bSpawnPaused = false;
    Run(1);
    ASSERT_EQ(Monsters().size(), 2u);
    for (AI2ServerObject* const monster : Monsters()) At(8).ShootObject(monster->m_hObject, 10000);
    Run(1);
    EXPECT_GT(GetRoomInfo()->nAILevel, 1) << "it doesn't wait for the corpses";
}

/// Or the match would stand still once nobody is left and no monster reaches the core.
TEST_F(DefenceMatch, BringsBackEvenWhoHasNoLifeLeft) {
    BeginDefence();
    const auto isOut = [this](int slot) {
        return !Player(slot).m_bAlive && g_pRoundMgr->GetTimeToRespawn(static_cast<std::uint8_t>(slot)) == kNoRespawn;
    };
    // Hits both again and again, for up to a minute of match time, until their lives are used up.
    // Once is not enough, because they return after a death and nothing hurts them at first.
    for (int i = 0; i < 300 && !(isOut(8) && isOut(9)); ++i) {
        for (const int slot : {8, 9})
            if (!isOut(slot)) DamageStruct{.m_fDamageAmount = 100000}.Send({}, Player(slot).m_hObject, true);
        Run(0.2f);
    }
    ASSERT_TRUE(isOut(8) && isOut(9));
    // What was said during the deaths is dropped, so the counts below speak of the request alone.
    // The end of his game goes to him who asks, not to the other.
    ForgetMessages();
    At(9).Say(Pack(MSG_CS_TRYENDGAME));
    Run(1);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_GAMEEND), 0u);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_GAMEEND), 1u);
    // Slot 8 has been out for a second already, so this wait is sure to go past his return.
    Run(GetRoomInfo()->fReviveWait);
    EXPECT_TRUE(Player(8).m_bAlive);
    EXPECT_FALSE(Player(9).m_bAlive) << "he has ended his game";
}

/// Already when his last one has begun.
TEST_F(DefenceMatch, ShowsTheLongWaitToWhoHasNoLifeInStock) {
    constexpr std::uint16_t kNoWait = 65535;
    BeginDefence();
    int returns = 0, waits = 0;
    // Kills him once for each life and stops when he has no respawn left. He needs to be alive and
    // vulnerable again each time, or the message about his death would be missing.
    for (bool isOut = false; !isOut; ++returns) {
        RunUntil([this] { return Player(8).m_bAlive; }, 10);
        Run(4);  // nothing hurts him at first
        ForgetMessages();
        DamageStruct{.m_fDamageAmount = 100000}.Send({}, Player(8).m_hObject, true);
        const auto deaths = Heard<GAMEPROTO_SC_YOUDEAD>(At(8).Client(), MSG_SC_YOUDEAD);
        ASSERT_EQ(deaths.size(), 1u);
        isOut = g_pRoundMgr->GetTimeToRespawn(8) == kNoRespawn;
        // Read after the death, when the life has been taken off. With zero in stock the message
        // names the long wait in whole seconds, before that it carries kNoWait.
        const bool isLast = Player(8).m_nBaseLife == 0;
        EXPECT_EQ(deaths[0].m_nRoomTime, isLast ? static_cast<int>(GetRoomInfo()->fReviveWait) : kNoWait)
            << "death " << returns;
        waits += isLast;
    }
    EXPECT_GT(returns, 2);
    // The wait is shown at two deaths: the one that starts his last life, and the one that ends
    // it. With more than two deaths in all, at least one must have come without it.
    EXPECT_EQ(waits, 2);
}

TEST_F(DefenceMatch, WhoComesBackBeginsWithoutFuel) {
    BeginDefence();
    At(9).Leave();
    Run(1);
    ASSERT_TRUE(At(9).Enter());
    Run(1);
    // At the start of a match the players have fuel, so zero here can't be a value nobody touched.
    // Otherwise leaving and returning would be a way to fill up.
    EXPECT_EQ(Player(9).GetFuel(), 0);
}

TEST_F(DefenceMatch, WhoComesLateKnowsHowTheOthersAre) {
    BeginDefence();
    Run(4);  // nothing hurts them at first
    DamageStruct{.m_fDamageAmount = 40}.Send({}, Player(8).m_hObject, true);
    const int health = Player(8).m_nHealth;
    ASSERT_LT(health, Player(8).m_nMaxHealth);
    At(9).Leave();
    Run(1);
    // Leaves just what is sent on his entering. One message is expected, about the other player
    // with his reduced health, and none about himself.
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    const auto heard = Heard<GAMEPROTO_SC_HPINFO>(At(9).Client(), MSG_SC_HP_INFO);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].m_hObject, Player(8).m_hObject);
    EXPECT_EQ(heard[0].m_nHealth, health);
}

/// His predecessor's line is still open when he comes.
TEST_F(DefenceMatch, WhoGetsAPlaceGetsNoFuelWithIt) {
    BeginDefence();
    const host::RoomUser next{.id = "next", .number = 500, .team = 1, .character = 1, .weapons = {101}};
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 9, next));
    // The slot has been given to a new user without any Leave of the old one, so for a moment two
    // lines belong to one place. The first update then brings the new one into the world.
    const HCLIENT client = Join("next");
    Send(client, Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
    Run(1);
    // Asks for the character that stands in the slot now and compares its client, so that the fuel
    // checked is not that of the predecessor.
    const auto* const newcomer = dynamic_cast<const CAI2PlayerController*>(g_pCharacterMgr->GetCharacter(9));
    ASSERT_TRUE(newcomer && newcomer->m_hClient == client && IsInWorld(9));
    EXPECT_EQ(newcomer->GetFuel(), 0);
}

struct EmptyDefence : PlayedMatch {};

TEST_F(EmptyDefence, EndsUnwon) {
    // Empty scripts define neither rounds nor monsters, and no objects are given. The match must
    // still report itself, unwon and at level 0.
    const OwnScripts scripts{{"Script_Host/AI2_Defence/AI2BaseData.nut", ""},
                             {"Script_Host/AI2_Defence/AI2RespawnInfo.nut", ""}};
    engine.SetDataFolders({scripts.folder, PackedTables(), "sample"});
    Begin({.gameType = kGameTypeAI2, .users = Users({8, 9})});
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nOutcome, 0);
    EXPECT_EQ(report.m_nAILevel, 0);
}

struct LeftDefence : Defence, testing::WithParamInterface<bool> {};

/// Whoever leaves last ends the match, as it stands then.
TEST_P(LeftDefence, IsReportedOnce) {
    const bool isWon = GetParam();
    Begin();
    KillRound(At(8));
    // The parameter decides whether the second round is cleared too. Half a second later the match
    // is either in the break or waiting for its report, each of which lasts one second.
    if (isWon) KillRound(At(9));
    Run(0.5f);
    for (const int slot : {8, 9}) At(slot).Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, isWon);
    EXPECT_EQ(report.m_nOutcome, isWon);
    // Level 2 in both cases: either the second round is won, or it was the next to come. The clear
    // time tells them apart, as it is set for a victory alone.
    EXPECT_EQ(report.m_nAILevel, 2);
    EXPECT_EQ(report.m_nUserNumber[9], 109);
    EXPECT_EQ(report.m_nAI2ClearTime[9] > 0, isWon);
}
INSTANTIATE_TEST_SUITE_P(WonOrNot, LeftDefence, testing::Bool());

/// With made-up players, to its end, and again in the world that is there.
struct DefenceMap : MatchPlayer, testing::WithParamInterface<std::string> {};

TEST_P(DefenceMap, GoesTheSecondTimeLikeTheFirst) {
    StartServer(kGameTypeAI2);
    const std::vector<std::string> first = PlayToEnd(GetParam(), true);
    for (const std::string_view event : {"takes a care package.", "Team 1 has won."})
        EXPECT_TRUE(std::ranges::any_of(first, [=](const auto& line) { return line.ends_with(event); })) << event;
    // The lost match in between is there to leave its traces in the world. The third one must tell
    // the same story as the first nevertheless.
    const std::vector<std::string> lost = PlayToEnd(GetParam() + "-lost", false);
    EXPECT_TRUE(std::ranges::any_of(lost, [](const auto& line) { return line.ends_with("The monsters have won."); }));
    ExpectSameStory(PlayToEnd(GetParam(), false), first);
}

TEST_F(MatchPlayer, ShipyardHasFifteenRoundsAndBombers) {
    StartServer(kGameTypeAI2);
    const std::vector<std::string> story = PlayToEnd("shipyard", true);
    int round = 1;
    // Looks for the next wave only and moves on when it is found, so the waves must come complete
    // and in order. Fifteen of them take the counter from 1 to 16. The space behind the number
    // keeps wave 1 from matching wave 11.
    for (const std::string& line : story) round += line.find("Wave " + std::to_string(round) + " comes") != line.npos;
    EXPECT_EQ(round, 16);
    EXPECT_TRUE(
        std::ranges::any_of(story, [](const auto& line) { return line.ends_with("Bombers fly over the boss."); }));
}
INSTANTIATE_TEST_SUITE_P(Maps, DefenceMap, testing::Values("broken-station", "shipyard", "battle-ship"));

struct DefenceMaps : MatchPlayer {};

TEST_F(DefenceMaps, AreReportedOnceWhenEverybodyLeaves) {
    StartServer(kGameTypeAI2);
    for (const std::string name : {"broken-station", "shipyard", "battle-ship", "broken-station-hard"}) {
        Describe(name);
        OrderDescribed();
        Run(60);
        // Drops what was reported during the minute of play, so that the one report counted below
        // comes from the end of the match.
        reports.clear();
        match->End();
        for (int frame = 0; frame < 60; ++frame) engine.RunFrame(kFrame);
        HearServerApp();
        ASSERT_EQ(reports.size(), 1u) << name;
        EXPECT_EQ(reports[0].m_nOutcome, 0) << name;
        const auto& [slot, last] = *description.room.users.rbegin();  // the others have had reports of their own
        EXPECT_EQ(reports[0].m_nUserNumber[slot], last.number) << name;
        ForgetMessages();
    }
}

/// Ten in one process: in a new world, in the one that is there, and after those on the other maps.
TEST_F(DefenceMaps, GoLikeTheFirstAfterEachOther) {
    StartServer(kGameTypeAI2);
    // Keeps the stories by map, because two of them are compared again after other maps have been
    // played in the same process.
    std::map<std::string, std::vector<std::string>> first;
    for (const std::string name : {"broken-station", "shipyard", "battle-ship-easy", "broken-station-hard"}) {
        SCOPED_TRACE(name);
        first[name] = PlayToEnd(name, true);
        ExpectSameStory(PlayToEnd(name, false), first[name]);
    }
    for (const std::string name : {"broken-station", "battle-ship-easy"}) {
        SCOPED_TRACE(name);
        // True asks for a new world, false above for the one that is there. Anything that outlives
        // a world, such as a global left over from another map, would show here as a different
        // story.
        ExpectSameStory(PlayToEnd(name, true), first[name]);
    }
}

}  // namespace
