// BrokenStation in its hard form: elites and what their deaths bring, the core's recovery, the door, and heroes.
#include "modes/defence/station_hard/rewards.h"
#include "modes/defence/station_hard/rule.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/room_info.h"
#include "tests/support/monster_trial.h"
#include "world/door.h"
#include "world/level_object.h"

namespace {

// Plays the hard BrokenStation, sub type 7, in three settings. EliteMonsters puts a list of elites
// through the shared trial of two lives, EliteMonster looks at what one death leaves behind, and
// HardStation plays five short rounds on scripts of its own. A HardStation test begins the match,
// kills the elite of a round, lets the break pass and then reads what the clients heard or what
// the rule holds. Messages pile up until ForgetMessages, so a test calls it before the step whose
// messages it wants to see alone.
constexpr int kHard = 7;

/// Their deaths bring no fuel beside their own.
constexpr const char* kBuffScript = "Script_Host/AI2_BrokenStationHard/EliteAIKilled_RandomBuff.nut";

// The sub type is set in the constructor, before a test begins its match, so the whole trial runs
// in the hard form.
struct EliteMonsters : MonsterTrial {
    EliteMonsters() {
        subType = kHard;
        m_Scripts.Add(kBuffScript, "");
    }
};

TEST_P(EliteMonsters, FightAndComeBackAsNew) { LiveTwice(); }

// The script of EliteDemolisher sets the rate of its skill to 100, so that the one skill expected
// of it doesn't hang on chance.
INSTANTIATE_TEST_SUITE_P(All, EliteMonsters,
                         testing::Values(MonsterKind{.name = "EliteStagger", .row = 194, .attacks = {8}},
                                         MonsterKind{.name = "EliteSparkMole", .row = 195, .attacks = {16, 8}},
                                         MonsterKind{.name = "EliteEnergySpeater", .row = 196, .attacks = {44, 46}},
                                         MonsterKind{.name = "EliteBigCrawler", .row = 197, .attacks = {16, 8}},
                                         MonsterKind{.name = "EliteDemolisher",
                                                     .row = 199,
                                                     .attacks = {16, 8},
                                                     .skills = 1,
                                                     .script = "EliteDemolisher_SkillActiveRate <- 100"},
                                         MonsterKind{
                                             .name = "EliteDisaster", .row = 200, .attacks = {8, 16}, .skills = 1}),
                         MonsterTrial::GetName);

struct EliteMonster : DefenceMatch {
    EliteMonster() { subType = kHard; }
};

TEST_F(EliteMonster, LeavesItsSmallOnesToAPlayer) {
    BeginDefence();
    Run(5);  // people are safe at first
    AI2ServerObject& big = AddMonster({-500, 90, 400}, 50, "EliteBigCrawler", 197);
    // The shot takes 50, just the health it was given, so this one shot kills it and player 8 is
    // its killer.
    At(8).ShootObject(big.m_hObject, 50);
    Run(0.1f);
    const auto isSmall = [](const auto& entry) {
        // The cast is to a reference: an object of another class in this map would throw, not be
        // passed over in the count.
        return dynamic_cast<const AI2ServerObject&>(*entry.second).m_strTypeName == "EliteCrawler";
    };
    EXPECT_EQ(std::ranges::count_if(g_pAIServerObjectManager->m_mapAIObjects, isSmall), 2);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CHATTING_MESSAGE_ELITEKILLED), 1u);
    Run(5);
    EXPECT_LT(Player(8).m_nHealth, Player(8).m_nMaxHealth) << "they go for him";

    AddMonster({-500, 90, 400}, 50, "EliteStagger", 194).DieAtFinish();
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CHATTING_MESSAGE_ELITEKILLED), 1u) << "it has got through";
}

/// Five rounds with one elite each, who stands still.
class HardStation : public DefenceRounds {
protected:
    // Members are built before this body runs, so the folder of m_Scripts is there although it is
    // declared further down.
    HardStation() {
        subType = kHard;
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
    }

    // The start point and the one way point share a place, and the way point leads to itself, so
    // an elite has nowhere to go. The core is 3600 away from it; the core damage in these tests is
    // therefore what TellRule reports. isTestRoom lets the match start with any player.
    void Begin(bool isTestRoom = false, std::initializer_list<int> slots = {8, 9}) {
        PlayedMatch::Begin(
            {.gameType = kGameTypeAI2, .rounds = 1, .startWithAnyPlayer = isTestRoom, .users = Users(slots)}, R"(
DefenseCore
    Name Core
    Pos 1800 100 0
Door
    Name             e_Door0
    Pos              0 100 1900
    OpenType         Trigger(OnOff)
    MaxOpenSliding   100
    SlidingVelocity  0 100 0
AI2StartPoint
    Name AI2StartPoint1
    Pos -1800 90 0
    GroupType 1
    Index 101
    NextIndex 1
    TeamIndex 1
AI2MapWayPoint
    Index 1
    Pos -1800 90 0
    NextIndex 1
)");
    }

    CGameRuleAI2Mode_BrokenStationHard& Rule() {
        return dynamic_cast<CGameRuleAI2Mode_BrokenStationHard&>(*GetGameRule());
    }

    /// Null when none comes within that time.
    static AI2ServerObject* FindElite() {
        // The respawn data bring one elite a round, so the first in the list is the one meant.
        const std::vector<AI2ServerObject*> elites = Monsters();
        return elites.empty() ? nullptr : elites.front();
    }
    // Gives the game time that passed in steps of 0.1 s: 0 if an elite is there already, about 20
    // if none has come.
    float WaitForElite() {
        float waited = 0;
        for (; waited < 20 && !FindElite(); waited += 0.1f) Run(0.1f);
        return waited;
    }
    // Waits for the elite by itself, so calls in a row kill the elites of successive rounds. A
    // failed ASSERT here leaves this helper but not the test that called it.
    void KillElite(int killer) {
        WaitForElite();
        AI2ServerObject* const elite = FindElite();
        ASSERT_NE(elite, nullptr);
        for (int shots = 0; shots < 20 && elite->m_bAlive; ++shots) At(killer).ShootObject(elite->m_hObject, 50);
        ASSERT_FALSE(elite->m_bAlive);
        // Long enough for the news of the death to go out, but much shorter than the break of 0.5
        // s, so a test can still act before the round's recovery.
        Run(0.05f);
    }
    // Reads the given sizes in order from the start of each message and puts all numbers into one
    // flat list. Two messages read as {16, 16, 1} give six numbers, so a comparison checks the
    // number of messages, too. Bits behind the last size are not looked at.
    std::vector<std::uint32_t> HeardNumbers(int slot, MessageNumber number, std::initializer_list<int> bits) {
        std::vector<std::uint32_t> numbers;
        for (MessageReader message : Heard(At(slot).Client(), number))
            for (const int size : bits) numbers.push_back(message.ReadBits(size));
        return numbers;
    }

private:
    // Health 50 and search range 0 make elites that one shot of 50 kills and that see nobody. Four
    // recovery rates are enough for five rounds, as they belong to the breaks between them. The
    // rank function does nothing, so AI2BH_Rank stays 3. Rates of 0 for fuel and ammo and 101 for
    // speed leave speed as the certain buff.
    const OwnScripts m_Scripts{{"Script_Host/AI2_BrokenstationHard/AI2BrokenStationHard_BaseData.nut", R"(
            AI2_MAXROUND_HARD <- 5;
            AI2BH_NumofGameClearPoint <- 50;
            AI2BH_LevelBreakTime <- 0.5;
            AI2BH_WaitGameEndTime <- 0.5;
            for (local i = 1; i < 5; ++i) getroottable()["AI2BH_RoundRecoveryRate" + i] <- 0.1;
            function GetDefenceRoundClearPoint_AI2BH(round) {}
            AI2BH_Rank <- 3;
            function GetAI2BHRank(score, coreDamage, minutes) {}
            function InitializeToAI_BrokenStationHard(name, monster) { monster.HP = 50; monster.SearchRange = 0; })"},
                               {"Script_Host/AI2_BrokenstationHard/AI2BrokenStationHard_RespawnInfo.nut", R"(
            AI2BH_ControlCount <- 1;
            AI2BH_ControlData0 <- "0, 1, EliteStagger,1";
            AI2BH_RespawnCount <- 5;
            for (local i = 0; i < 5; ++i) getroottable()["AI2BH_RespawnData" + i] <- (i + 1) + ", 0,0, 0, 1";
            AI2BH_EventRespawnCount <- 0;)"},
                               {kBuffScript, R"(
            AI2_BrokenStationHard_EliteAIKilled_RandomBuff_AddFuelRate <- 0;
            AI2_BrokenStationHard_EliteAIKilled_RandomBuff_AddFuelAmount <- 30;
            AI2_BrokenStationHard_EliteAIKilled_RandomBuff_SpeedRate <- 101;
            AI2_BrokenStationHard_EliteAIKilled_RandomBuff_SpeedTime <- 2.0;
            AI2_BrokenStationHard_EliteAIKilled_RandomBuff_RecoveryAmmoRate <- 0;)"},
                               {"Script_Host/AI2_BrokenStationHard/AI2BrokenStationHard_FarmingSystem.nut", R"(
            AI2_HunterBox_Round1_5_LimitItem_Num <- 1;
            AI2_HunterBox_MinimumConpensation_Round <- 1;
            AI2_HunterBox_MinimumConpensation_Percent <- 100.0;)"}};
};

TEST_F(HardStation, KilledElitesMakeEverybodyFast) {
    constexpr std::uint32_t kStaggerKind = 32, kSpeed = 1, kNewItem = 5;
    away = {9};
    Begin();
    KillElite(8);
    EXPECT_EQ(HeardNumbers(8, MSG_SC_AI2MODE_CHATTING_MESSAGE_ELITEKILLED, {8, 32}),
              (std::vector<std::uint32_t>{8, kStaggerKind}));
    EXPECT_EQ(HeardNumbers(8, MSG_SC_AI2MODE_BROKENSTATIONHARD_RANDOMBUFF, {32}), (std::vector{kSpeed}));
    EXPECT_EQ(HeardNumbers(8, MSG_SC_AI2MODE_ADD_HUNTERBOX_FARMINGITEM, {16, 32}),
              (std::vector<std::uint32_t>{kNewItem, 3}));
    EXPECT_EQ(HeardNumbers(8, MSG_SC_PLAYER_REPLICATIONINFO, {16, 16, 32}), (std::vector<std::uint32_t>{0, 8, 1}));
    EXPECT_EQ(Player(8).GetBoostDamageFactor(), 1);

    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    // Whoever enters late is told of both players: 8 is still fast, 9 himself is not.
    EXPECT_EQ(HeardNumbers(9, MSG_SC_PLAYER_REPLICATIONINFO, {16, 16, 1}),
              (std::vector<std::uint32_t>{0, 8, 1, 0, 9, 0}));
    ForgetMessages();
    // The buff lasts 2.0 s, so 2.2 s see its end, and the 0 for player 8 is the one message of
    // this kind in that time.
    Run(2.2f);
    EXPECT_EQ(HeardNumbers(9, MSG_SC_PLAYER_REPLICATIONINFO, {16, 16, 32}), (std::vector<std::uint32_t>{0, 8, 0}));

    KillElite(8);
    EXPECT_TRUE(Heard(At(8).Client(), MSG_SC_AI2MODE_ADD_HUNTERBOX_FARMINGITEM).empty()) << "his second chance is 0";
    Player(8).m_Boost = {};  // as at his death
    ForgetMessages();
    // The boost was cleared behind the rule's back; one step is enough for it to notice and tell
    // the others.
    Run(0.1f);
    EXPECT_EQ(HeardNumbers(9, MSG_SC_PLAYER_REPLICATIONINFO, {16, 16, 32}), (std::vector<std::uint32_t>{0, 8, 0}));
    Player(8).m_Boost.m_nPoints = 10000;
    Player(8).SetBoostingDamageAI(8);
    ASSERT_TRUE(Player(8).m_Boost.m_bActive);
    ForgetMessages();
    Run(0.1f);
    EXPECT_TRUE(Heard(At(9).Client(), MSG_SC_PLAYER_REPLICATIONINFO).empty()) << "a skill of his is no such boost";
}

TEST_F(HardStation, HeroesKeepTheirCore) {
    Begin(true, {8, 9, 12});
    TellRule(Pack(CoreDamageMessage{.m_nDamage = 7}), {});
    KillElite(8);
    // The recovery is 0.1 of the 50 clear points, which is 5, so 7 damage becomes 2. The 2.5 s
    // outlast the break of 0.5 s.
    Run(2.5f);
    EXPECT_EQ(Rule().m_nCoreDamage, 2);
    EXPECT_EQ(HeardNumbers(8, MSG_SC_AI2MODE_SHIPYARD_CORE_RECOVERY, {32}), (std::vector<std::uint32_t>{5}));

    // Round 1 is over, so three more kills lead to the break before the fifth and last round.
    for (int round = 2; round <= 4; ++round) KillElite(9);
    const std::vector<HOBJECT> doors = g_pServer->FindObjects("e_Door0");
    const auto& door = dynamic_cast<const Door&>(*g_pServer->ObjectOf(doors.at(0)));
    EXPECT_FALSE(door.IsSwitchedOn());
    // An ordinary break takes 0.5 s here, so most of this wait is for the door.
    EXPECT_NEAR(WaitForElite(), 13.5f, 0.5f) << "nobody comes before the door is open";
    EXPECT_TRUE(door.IsSwitchedOn());

    KillElite(8);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nAIResultFlags, 33u);
    EXPECT_EQ(report.m_nAILevel, 5);
    EXPECT_EQ(report.m_nAI2Rank[8], 3);
    EXPECT_EQ(report.m_RewardCode[2][9].View(), "1000000101");
    EXPECT_EQ(report.m_RewardCode[0][12].View(), "1000000101") << "the fifth player, too";
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_BROKENSTATIONHARD_SUCCESSHEROCLEAR), 1u);
}

TEST_F(HardStation, WholeCoreHasNothingToGetBack) {
    Begin();
    KillElite(8);
    Run(2.5f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_SHIPYARD_CORE_RECOVERY), 0u);
}

/// 0.9 has no exact value.
TEST_F(HardStation, CountsItsRecoveryAsScriptsDo) {
    Begin();
    ASSERT_TRUE(RunScriptString("AI2BH_RoundRecoveryRate1 <- 0.9"));
    Rule().ReadMaxRound();
    // 0.9 of 50 is 45, which leaves 49 - 45 = 4. Were the product cut to 44, 5 would be left.
    TellRule(Pack(CoreDamageMessage{.m_nDamage = 49}), {});
    KillElite(8);
    Run(2.5f);
    EXPECT_EQ(Rule().m_nCoreDamage, 4);
}

TEST_F(HardStation, IsLostWithItsCore) {
    Begin();
    KillElite(8);
    // This comes within the break after the kill and uses up all 50 points, before the recovery of
    // 5 could bring the damage down to 45.
    TellRule(Pack(CoreDamageMessage{.m_nDamage = 50}), {});
    const GameEndImage report = RunToReport();
    EXPECT_EQ(Rule().m_nCoreDamage, 50) << "it doesn't recover any more";
    EXPECT_EQ(report.m_nAIResultFlags, 0u);
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_RewardCode[2][8].View(), "");
}

}  // namespace
