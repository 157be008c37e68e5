/*
 * Plays through the levels of a fight against monsters: what ends one, what the next one brings,
 * and how bonus missions run and pay. The fixture writes small tables, puts two players of one
 * client into slots 8 and 9 and starts the round. A test then changes the shared room or round
 * manager and calls CheckRoundEnd, or Check to let time pass first. A false from it can still mean
 * that a level has ended, so tests also look at the room's level, the scores and the messages
 * heard. Tables and missions have to be in place before their level begins.
 */
#include "rules/ai_levels.h"
#include "data/ep_bute.h"
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "player/player_obj.h"
#include "protocol/ai_rounds.h"
#include "protocol/game_end.h"
#include "protocol/match_course.h"
#include "protocol/match_notices.h"
#include "protocol/object_messages.h"
#include "protocol/pickups.h"
#include "protocol/score_board.h"
#include "rules/game_end_record.h"
#include "rules/round_end_ai.h"
#include "shell/random.h"
#include "shell/shell_state.h"
#include "tests/rules/round_fixture.h"

namespace {

// The table rows of the levels begin with these two numbers, 0 5, and have to change along with
// them.
constexpr int kMap = 0;
constexpr int kStage = 5;

/// Two players against monsters, on a map with three levels and some later ones.
class AILevels : public RoundFixture {
protected:
    void SetTable(int id, const std::string& text) { engine.SetTable(id, host::ParseHostTable(text, "table")); }

    void SetUp() override {
        StartFight(kGameTypeAI);
        g_pSShell->m_nMapIndex = kMap;
        RoomInfo& room = *GetRoomInfo();
        room.nStage = kStage;
        room.nAILevel = 1;
        room.nGoal = 25;
        m_Client = engine.AddClient();
        for (const std::uint8_t slot : {8, 9}) {
            CPlayerObj& player = Enter<CPlayerObj>(slot, 1);
            // The life bonus of the boss level, 3, comes on top of this and makes 5.
            player.m_nBaseLife = 2;
            player.m_hClient = m_Client;
        }
        // Level 1 asks for 25 kills and pays 3, level 2 asks for 10 and pays 4, level 3 asks for 5
        // and pays nothing. No row has level 4, so the round is won after level 3. Rows may end
        // before the last columns.
        SetTable(kAILevelTable,
                 "map:i stage:i level:i kill_quota:i time_limit:i clear_reward:i life_bonus:i special_weapon_time:i "
                 "special_weapon_chance:f special_weapon:i special_candidates:i special_picks:i\n"
                 "0 5 1 25 300 3 0\n0 5 2 10 60 4 1\n0 5 3 5 50 0 0\n"
                 "0 5 30 5 100 2 0\n0 5 31 9 500 0 3 400 0 1 2 1\n");
        // The name unused_0..1 stands for two columns, so a row has five values: the map is the
        // third, then come the stage kind 4 and the difficulty 2.
        SetTable(kAIMapTable, "unused_0..1:i map:i stage_kind:i difficulty:i\n0 0 0 4 2\n");
        // GetInstance gives each test the same event, so the owner an earlier test left in it is
        // cleared before the round starts.
        Event().m_pOwner = nullptr;
        g_pRoundMgr->SetRoundEndEvent(&Event());
        Event().OnRoundStart();
        // What is left of it is added to the limit of the next level, except for the boss level,
        // which starts with its own 500.
        g_pRoundMgr->SetRoundTime(100);
        ForgetMessages();
    }

    static RoundEndEventAI& Event() { return RoundEndEventAI::GetInstance(); }
    static CPlayerObj& Player(int slot) { return dynamic_cast<CPlayerObj&>(*g_pCharacterMgr->GetCharacter(slot)); }
    static int Points(int slot) { return Player(slot).m_tScore[kScoreAIKills]; }
    static void Kill(int count) { g_pRoundMgr->m_TeamTable.AddRoundDeaths(kPlayerTeam, count); }

    /// Sends the round manager the end of a level.
    void EndLevel(HOBJECT sender, int level) {
        // With level 0 and no sender the next level comes at the following check; with a player as
        // sender and level 3 it comes at once. A level without a row, such as 4, lets the next
        // check end the round as won.
        MessageWriter message = Pack(kObjectMessageAILevel);
        message.WriteBits(static_cast<std::uint32_t>(level), 32);
        g_pServer->SendToObject(message, sender, g_pRoundMgr->m_hObject);
    }

    /// Of the level that comes next.
    BonusLevel& AddMission(BonusLevel bonus) {
        // Read from the room now, so the room's level has to be set before this call and may move
        // on only after it.
        bonus.m_nLevel = GetRoomInfo()->nAILevel + 1;
        bonus.m_nSequence = 1;
        g_pRoundMgr->m_BonusLevels.push_back(std::make_unique<BonusLevel>(bonus));
        // The mission itself lies on the heap, so the reference holds while the list grows.
        return *g_pRoundMgr->m_BonusLevels.back();
    }
    void Check(float seconds) {
        engine.RunFrame(seconds);
        Event().CheckRoundEnd();
    }
    // In the tests below 1 is heard when a mission begins, 2 when it ends well or is cut short by
    // the end of its level, and 3 when the target to be held is gone.
    std::vector<int> MissionResults() {
        std::vector<int> results;
        for (const auto& notice : Heard<GAMEPROTO_SC_AI_BONUSLEVELMISSION>(m_Client, MSG_SC_BONUSMISSION))
            results.push_back(notice.m_nResult);
        return results;
    }

    /// Of both, as the first of them was shown it last.
    std::vector<int> ShownScores() {
        const auto boards = Heard<GAMEPROTO_SC_ALLSCORES>(m_Client, MSG_SC_ALLSCORES);
        std::vector<int> scores;
        if (boards.size() < 2) return scores;
        for (const auto& row : boards[boards.size() - 2].m_Rows) scores.push_back(row.m_nAIScore);
        return scores;
    }

    HCLIENT m_Client;
};

TEST_F(AILevels, FollowEachOtherUntilTheLastIsWon) {
    Kill(24);
    EXPECT_FALSE(Event().CheckRoundEnd());
    EXPECT_EQ(Event().GetCurrentLevel(), 1);
    Kill(1);
    g_pRoundMgr->m_fRoundTimeLeft = 0;  // the goal comes first
    EXPECT_FALSE(Event().CheckRoundEnd());
    EXPECT_EQ(GetRoomInfo()->nAILevel, 2);
    // The kills so far and the quota of level 2, 25 + 10; the message below tells the quota alone.
    EXPECT_EQ(GetRoomInfo()->nGoal, 35);
    EXPECT_EQ(g_pRoundMgr->m_fRoundTimeLeft, 60);
    // A reward counts tenfold in points: 3 gives 30, and the board shows 3.
    EXPECT_EQ(Points(8), 30);
    EXPECT_EQ(ShownScores(), (std::vector{3, 3}));
    const auto notice = HeardOnce<GAMEPROTO_SC_LEVELEND>(m_Client, MSG_SC_LEVELEND);
    EXPECT_EQ(std::tuple(notice.m_nLevel, notice.m_nGoal, notice.m_nKills), std::tuple(2, 10, 25));

    EndLevel({}, 0);
    EXPECT_EQ(GetRoomInfo()->nAILevel, 2) << "at the next check";
    EXPECT_FALSE(Event().CheckRoundEnd());
    EXPECT_EQ(GetRoomInfo()->nAILevel, 3);
    // Level 2 was left with 25 kills, so its quota of 10 isn't owed any more: level 3 wants 25 + 5
    // = 30.
    Kill(5);
    EXPECT_TRUE(Event().CheckRoundEnd());
    EXPECT_EQ(Event().GetResult().m_nRoundWinner, 1);
    EXPECT_EQ(ShownScores(), (std::vector{7, 7}));
    EXPECT_EQ(g_pRoundMgr->m_nAIResultFlags, 1);
}

TEST_F(AILevels, CanBeLeftForAnotherOrForTheEnd) {
    EndLevel(Player(8).m_hObject, 3);
    EXPECT_EQ(GetRoomInfo()->nAILevel, 3);
    // The 4 of level 2, which was skipped, and not the 3 of level 1.
    EXPECT_EQ(Points(9), 40) << "for the level before";
    // The 100 that were left and the 50 of level 3.
    EXPECT_EQ(g_pRoundMgr->m_fRoundTimeLeft, 150);
    EndLevel(Player(8).m_hObject, 4);
    EXPECT_TRUE(Event().CheckRoundEnd());
    EXPECT_EQ(Event().GetResult().m_nRoundWinner, 1);
}

TEST_F(AILevels, EndWithTheirDropObjects) {
    const BonusLevel& mission =
        AddMission({.m_fBaseTime = 60, .m_nKind = BonusLevel::ClearTargets, .m_nTimerMode = 1, .m_nTargetsLeft = 1});
    g_pRoundMgr->m_bDropBroken = true;
    EXPECT_FALSE(Event().CheckRoundEnd());
    EXPECT_EQ(GetRoomInfo()->nAILevel, 2);
    EXPECT_FALSE(Event().CheckRoundEnd());
    EXPECT_EQ(GetRoomInfo()->nAILevel, 2) << "once";
    // With a mission waiting on this level the same flag starts the mission and leaves the level
    // as it is.
    g_pRoundMgr->m_bDropBroken = true;
    EXPECT_FALSE(Event().CheckRoundEnd());
    EXPECT_EQ(GetRoomInfo()->nAILevel, 2);
    EXPECT_TRUE(mission.m_bStarted) << "it begins with them";
}

TEST_F(AILevels, AreLostWhenTheTimeIsOver) {
    GetRoomInfo()->nAILevel = kBossLevel;
    g_pRoundMgr->m_fRoundTimeLeft = 0;
    EXPECT_TRUE(Event().CheckRoundEnd());
    EXPECT_EQ(Event().GetResult().m_nRoundWinner, 0);
    EXPECT_EQ(g_pRoundMgr->m_nAIResultFlags, 2);
    g_pRoundMgr->SetRoundTime(-1);
    EXPECT_FALSE(Event().CheckRoundEnd()) << "no limit";
    GetRoomInfo()->nGameType = kGameTypeAI3;
    g_pRoundMgr->SetRoundTime(0);
    EXPECT_FALSE(Event().CheckRoundEnd()) << "its rule ends rounds";
}

TEST_F(AILevels, GiveAWeaponForTheBossToThoseWhoAreDrawn) {
    Enter<CPlayerObj>(10, 1).m_bAlive = false;  // without lives, he counts for nothing
    g_pRoundMgr->m_RespawnInfo[10].m_fTimeToRespawn = kNoRespawn;
    GetRoomInfo()->nAILevel = kLevelBeforeBoss;
    Event().EndLevel();
    EXPECT_EQ(g_pRoundMgr->m_fRoundTimeLeft, 500) << "a time of its own";
    // Two candidates and one pick: chance decides which of the two gets it, so the sum is tested.
    const int drawn = (Player(8).m_LevelWeapon.m_nWeaponId == 1) + (Player(9).m_LevelWeapon.m_nWeaponId == 1);
    EXPECT_EQ(drawn, 1);
    EXPECT_EQ(Player(10).m_LevelWeapon.m_nWeaponId, kNoWeapon);
    EXPECT_EQ(g_pRoundMgr->m_AIStats.m_nLevelWeapons, 1);
    EXPECT_EQ(g_pRoundMgr->m_fSpecialRoundTimer, 400);
    EXPECT_EQ(g_pRoundMgr->m_AIStats.m_Sections[1].m_nPlayers, 3);
    EXPECT_EQ(Player(9).m_nSecondLife, 3);
    const auto lives = HeardOnce<GAMEPROTO_SC_SET_BASE_LIFFE>(m_Client, MSG_SC_SET_BASE_LIFFE);
    EXPECT_EQ(std::pair(lives.m_nLives[8], lives.m_nLives[10]), std::pair(std::uint8_t{5}, std::uint8_t{0}));
}

TEST_F(AILevels, GiveChancesOfAWeaponForTheBossAlsoToWhoIsOutOfLives) {
    // Without the columns for candidates and picks each player is tried by chance, and 101 percent
    // can't fail.
    SetTable(kAILevelTable,
             "map:i stage:i level:i time_limit:i special_weapon_time:i special_weapon_chance:f special_weapon:i\n"
             "0 5 30 100 0 0 0\n0 5 31 500 400 101 1\n");
    Enter<CPlayerObj>(10, 1).m_bAlive = false;
    g_pRoundMgr->m_RespawnInfo[10].m_fTimeToRespawn = kNoRespawn;
    GetRoomInfo()->nAILevel = kLevelBeforeBoss;
    Event().EndLevel();
    EXPECT_EQ(g_pRoundMgr->m_AIStats.m_nLevelWeapons, 3);
    EXPECT_EQ(Player(10).m_LevelWeapon.m_nWeaponId, 1);
}

TEST_F(AILevels, TheLastTwoAreTimedForEachPlayer) {
    const auto durations = [] {
        const auto report = NewGameEndReport();
        FillReportSlot(*report, 8);
        return std::pair(report->m_AISectionPlayer[0][8].m_nDuration, report->m_AISectionPlayer[1][8].m_nDuration);
    };
    const auto pass = [this](std::uint32_t time) { engine.SetMilliseconds(engine.clock.Milliseconds() + time); };
    // A start time of 0 counts as none, so the clock must not stand at 0 for the first stamp.
    pass(1000);
    Event().StampSectionTimers(30);
    pass(2000);
    EXPECT_EQ(durations(), std::pair(2000u, 0u)) << "the match may end here";
    Event().StampSectionTimers(31);
    pass(3000);
    Event().StampSectionTimers(32);
    pass(4000);
    // Stamp 31 has ended the first section and begun the second, and 32 has ended that one; the
    // last 4000 belong to neither.
    EXPECT_EQ(durations(), std::pair(2000u, 3000u));

    Player(8).m_nActionStart = Player(8).m_nAction2Start = 0;  // he has come after their start
    Event().StampSectionTimers(31);
    Player(8).m_nActionStart = 0;
    Event().StampSectionTimers(32);
    EXPECT_EQ(durations(), std::pair(0u, 0u));
}

TEST_F(AILevels, WeaponsComeByChance) {
    CPlayerObj& player = Player(8);
    // Less than one percent is nothing: a true 0.9 percent would win at least once in 200 tries
    // about five times out of six.
    for (int i = 0; i < 200; ++i) EXPECT_FALSE(Event().TryGiveLevelWeapon(&player, 0.9f, 1, 10));
    int won = 0;
    for (int i = 0; i < 1000; ++i) won += Event().TryGiveLevelWeapon(&player, 50, 1, 10);
    EXPECT_NEAR(won, 500, 100);
    EXPECT_EQ(g_pRoundMgr->m_AIStats.m_nLevelWeapons, won);
    player.m_bBossSkillWeapon = true;
    EXPECT_FALSE(Event().GiveLevelWeapon(&player, 1, 10));
}

TEST_F(AILevels, MissionIsWonOnceItsTargetsAreGone) {
    SetTable(kAIBonusMissionTable, "map:i stage:i level:i reward:i\n0 5 2 7\n");
    BonusLevel& bonus = AddMission({.m_fBaseTime = 60, .m_nKind = BonusLevel::ClearTargets, .m_nTargetsLeft = 1});
    Event().EndLevel();
    Check(1);
    EXPECT_TRUE(bonus.m_bActive && bonus.m_bStarted);
    EXPECT_EQ(bonus.m_fCountdown, 59);
    bonus.m_nTargetsLeft = 0;
    Check(1);
    Check(1);
    EXPECT_EQ(MissionResults(), (std::vector{1, 2}));
    // 30 for level 1 and 7 * 10 for the mission, paid once though two checks have followed.
    EXPECT_EQ(Points(8), 30 + 70);
    EXPECT_EQ(ShownScores(), (std::vector{10, 10}));
}

TEST_F(AILevels, MissionHoldsATargetToTheEnd) {
    BonusLevel& held = AddMission({.m_fBaseTime = 5, .m_nKind = BonusLevel::HoldTarget, .m_nTargetsLeft = 1});
    Event().EndLevel();
    Check(4);
    EXPECT_EQ(MissionResults(), (std::vector{1}));
    // 4 + 2 seconds are more than the 5, and the target is still there. Further down it is missing
    // from the start, and the mission is lost at the first check without waiting for the time.
    Check(2);
    EXPECT_FALSE(held.m_bActive);
    EXPECT_EQ(MissionResults(), (std::vector{1, 2}));

    ForgetMessages();
    AddMission({.m_fBaseTime = 5, .m_nKind = BonusLevel::HoldTarget, .m_nTargetsLeft = 0});
    Event().EndLevel();
    Check(1);
    EXPECT_EQ(MissionResults(), (std::vector{1, 3}));
}

TEST_F(AILevels, MissionPaysSecondsAtStopPointsOnce) {
    SetTable(kAIBonusMissionTable, "map:i stage:i level:i base_time:i stop_time:i\n0 5 12 10 25\n");
    engine.RunFrame(50);  // time before the mission counts for nothing
    BonusLevel& bonus = AddMission({.m_fBaseTime = 20, .m_nKind = BonusLevel::StopPoints});
    Event().EndLevel();
    Check(1);
    EXPECT_EQ(bonus.m_afStopSeconds[0], 2) << "two for each second";
    g_pRoundMgr->ResetBonusStopPoint(9, m_Client);
    g_pRoundMgr->ResetBonusStopPoint(13, m_Client);
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_AI_BONUSLEVEL_STOPPOINT>(m_Client, MSG_SC_BONUSMISSION_ADDTIMEPOINT).m_nPoints, 2);
    Check(1);
    EXPECT_EQ(std::pair(bonus.m_afStopSeconds[0], bonus.m_afStopSeconds[1]), std::pair(4.0f, 2.0f));
    Check(1);  // from now on he earns again
    Check(1);
    // One step of 2 in the three checks since his reset; the others brought him nothing.
    EXPECT_EQ(bonus.m_afStopSeconds[1], 4);
    const int before = Points(8);
    // This makes 22 seconds, past the 20 of the mission, so the long frame earns nothing: slot 8
    // keeps 4 * 2 = 8 seconds, worth 80 points.
    Check(18);
    Check(1);
    EXPECT_EQ(MissionResults(), (std::vector{1, 2}));
    EXPECT_EQ(Points(8) - before, 80);
}

TEST_F(AILevels, MissionPaysNoSecondsWhenItsLevelEndsEarly) {
    SetTable(kAIBonusMissionTable, "map:i stage:i level:i base_time:i stop_time:i\n0 5 12 10 25\n");
    AddMission({.m_fBaseTime = 60, .m_nKind = BonusLevel::StopPoints});
    Event().EndLevel();
    for (int second = 0; second < 5; ++second) Check(1);
    ForgetMessages();
    Event().EndLevel();
    EXPECT_EQ(MissionResults(), (std::vector{2}));
    EXPECT_TRUE(Heard(m_Client, MSG_SC_BONUSMISSION_ADDTIMEPOINT).empty());
    // The rewards of levels 1 and 2 alone; what was gathered in the five checks is lost.
    EXPECT_EQ(ShownScores(), (std::vector{3 + 4, 3 + 4}));
}

TEST_F(AILevels, BonusRoundIsBombed) {
    SetTable(kAIMapTable, "unused_0..1:i map:i stage_kind:i difficulty:i\n0 0 0 7 2\n");
    SetTable(kAISectionTable, "map:i stage:i bombing_interval:f first_bombing:f\n0 5 0 3\n");
    GetRoomInfo()->nAILevel = 15;
    SetTable(kAILevelTable, "map:i stage:i level:i kill_quota:i time_limit:i\n0 5 16 1 100\n");
    AddMission({.m_fBaseTime = 90, .m_nKind = BonusLevel::ClearTargets, .m_nTargetsLeft = 1});
    Event().EndLevel();
    // Exactly 3 seconds are not enough, the time has to be exceeded. The same holds for the 10
    // seconds up to the second bombing.
    Check(3);
    EXPECT_TRUE(Heard(m_Client, MSG_SC_BONUSROUND_BOMBING_START).empty());
    Check(0.5f);
    const auto bombing = HeardOnce<GAMEPROTO_SC_BONUSROUND_BOMBING>(m_Client, MSG_SC_BONUSROUND_BOMBING_START);
    // An interval of 0 gives way to 10 seconds, and 60 / 10 = 6.
    EXPECT_EQ(bombing.m_nBombsPerMinute, 6) << "the table's interval can't be";
    Check(10);
    EXPECT_EQ(Heard(m_Client, MSG_SC_BONUSROUND_BOMBING_START).size(), 1u);
    Check(0.5f);
    EXPECT_EQ(Heard(m_Client, MSG_SC_BONUSROUND_BOMBING_START).size(), 2u);
}

TEST_F(AILevels, TimeShownIsAtMostThatOfTheMission) {
    g_pRoundMgr->SendBonusTimeLeft(true, false, false);
    EXPECT_TRUE(Heard(m_Client, MSG_SC_AI_BONUS_STAGE_TIME).empty());
    BonusLevel bonus{.m_fBaseTime = 60, .m_fCountdown = 70};
    g_pRoundMgr->m_pBonusLevel = &bonus;
    g_pRoundMgr->SendBonusTimeLeft(true, false, false);
    // The mission is a local of this test, so the round manager must not keep its address.
    g_pRoundMgr->m_pBonusLevel = nullptr;
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_BONUSTIMELEFT>(m_Client, MSG_SC_AI_BONUS_STAGE_TIME).m_fSeconds, 60);
}

}  // namespace
