// Matches of the tower by their scripts: from level to level, won, lost and left.
#include "character/damage.h"
#include "data/item_bute.h"
#include "modes/tower_canyon/damage_chart.h"
#include "modes/tower_canyon/low_level_party.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/player.h"
#include "modes/tower_canyon/rule.h"
#include "modes/tower_canyon/server_object.h"
#include "protocol/ai_rounds.h"
#include "protocol/items.h"
#include "protocol/user_stat.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "tests/match/match_player.h"
#include "tests/support/own_scripts.h"
#include "tests/support/played_match.h"
#include "tests/support/reports.h"

namespace {

/// Two levels with monsters who do nothing: two at once, then two of three at a time. One that is called "Nobody"
/// doesn't exist; it has the scripts of the others.
class TowerLevels : public PlayedMatch {
protected:
    // The foreach index counts from 0, so level + 1 gives levels 1 and 2. Level 1 lists three
    // monsters, but model 9999 has no row, so two can be killed there; level 2 has three. That is
    // where the counts 2, 3 and 5 of the tests come from.
    static constexpr std::string_view kRows = R"(
        function RiveRariv_SetRespawnData(rows) {
            foreach (level, monsters in [["Dummy", "Nobody", "Dummy"], ["Dummy", "Dummy", "Dummy"]]) {
                local row = AI3RespawnData();
                row.m_Round = level + 1;
                row.m_RespawnMaxCount = 2;
                foreach (kind in monsters) {
                    local entry = RespawnAIDataEx();
                    entry.m_AIName = kind;
                    entry.m_scriptName = "Dummy";
                    entry.m_modelId = kind == "Dummy" ? 226 : 9999;
                    entry.m_AICount = 1;
                    row.push_back(entry);
                }
                rows.push_back(row);
            }
        })";

    // The scripts have to be in the folder before SetDataFolders and PlayedMatch::Begin start the
    // match, so a test that needs other scripts adds them before it calls this. lastLevel becomes
    // the script's last easy level; 0 stands for scripts that have none. A Dummy is set up with
    // 50, so that one shot of KillMonsters is enough for it.
    void Begin(std::string_view rows = kRows, int lastLevel = 2) {
        m_Scripts.Add("Script_Host/AI3_RiveRariv/AI3_RiveRariv_RespawnData.nut", rows);
        m_Scripts.Add("Script_Host/AI3_RiveRariv/AI3_RiveRariv_BaseData.nut",
                      "AI3_RIVERARIV_MAX_ROUND_EASY <- " + std::to_string(lastLevel) + R"(;
                       AI3_RoundClearPoint <- 0;
                       function GetRiveRarivRoundClearPoint(level) {}
                       function RiveRariv_LoadAllScripts() {}
                       class Dummy { function Respawn(m) { AI3_SetUpMonster(m, 50, 0.0); m.StuckLifeTime = 0.0; } })");
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
        PlayedMatch::Begin({.gameType = kGameTypeAI3, .winType = kEasy, .rounds = 1, .users = Users({8, 9})},
                           "AIRespawnPoint\n    Name AIRespawnPoint1\n    Pos 0 90 1500\n");
    }

    // The manager's map also holds objects that are dead or of another class; the cast gives null
    // for the latter. The pointers are for use at once, because the next step of the match can
    // change who lives.
    static std::vector<AI3ServerObject*> Monsters() {
        std::vector<AI3ServerObject*> living;
        for (const auto& [index, object] : GetAI3Manager()->m_mapAIObjects)
            if (auto* const monster = dynamic_cast<AI3ServerObject*>(object); monster && monster->m_bAlive)
                living.push_back(monster);
        return living;
    }
    /// Until so many have come and died. The first ones come after a pause.
    void KillMonsters(int count) {
        // 1200 steps of 0.1 are two minutes of match time at most. The count falls by one with
        // each shot, so a call may reach over the end of a level into the next one.
        for (int i = 0; i < 1200 && count > 0; ++i) {
            Run(0.1f);
            const auto living = Monsters();
            // m_RespawnMaxCount is 2 in both levels, so a third living monster would mean that the
            // limit isn't kept, also in level 2, where three are due.
            EXPECT_LE(living.size(), 2u);
            if (living.empty()) continue;
            // The shots come from slot 8 alone and take 60 each. The damage chart of the first
            // test counts on both.
            At(8).ShootObject(living.front()->m_hObject, 60);
            --count;
        }
        // A failed ASSERT leaves only this helper, and the test that called it goes on.
        ASSERT_EQ(count, 0);
    }
    void Hurt(int slot, float damage) {
        DamageStruct{.m_fDamageAmount = damage}.Send({}, At(slot).Character().m_hObject, true);
    }
    /// Until he has no life left.
    void Finish(int slot) {
        const CPlayerObj& player = At(slot).Character();
        const RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[slot];
        // Being dead isn't enough: while a respawn is still due he comes back and has to be killed
        // again. Only both together say that his lives are used up.
        const auto isOut = [&] { return !player.m_bAlive && record.m_fTimeToRespawn == kNoRespawn; };
        for (int i = 0; i < 600 && !isOut(); ++i) {
            if (player.m_bAlive) Hurt(slot, 100000);
            // Asking once more before time passes keeps the clock where it was when he lost his
            // last life. Tests that count seconds afterwards depend on that.
            if (!isOut()) Run(0.2f);
        }
        ASSERT_TRUE(isOut());
    }
    // This asks the rule itself, not the report, which can come later. A cast to a reference
    // throws if the rule is of another class, so it never gives a wrong answer.
    bool HasEnded() const { return dynamic_cast<CAI3Base_GameRule&>(*GetAI3Rule()).m_End.IsOver(); }
    CAI3Base_PlayerController& Player(int slot) {
        return dynamic_cast<CAI3Base_PlayerController&>(At(slot).Character());
    }

    static constexpr int kEasy = 16;
    // The least that the other scripts must define for a match to start. The functions have empty
    // bodies and so return null. The one map point is called "1", and Begin places AIRespawnPoint1
    // for it.
    const OwnScripts m_Scripts{{"Script_Host/AI3_RiveRariv/AI3_RiveRariv_RespawnGroup.nut",
                                "AI3RiveRariv_MaxMapPoint <- 1; AI3RiveRariv_MapPoint0 <- \"1\";"},
                               {"Script_Host/AI3_RiveRariv/AI3_RiveRariv_BonusSystem.nut", ""},
                               {"Script_Host/AI3_RiveRariv/AI3_RiveRariv_GradeSystem.nut",
                                "AI3_RiveRariv_GradeInfo <- AI3_RiveRarivSkillDamageInfo <- \"\";"
                                "function GetRiveRarivLevelGrade(difficulty) {}"
                                "function GetRiveRarivAddSkillDamage(boss, difficulty) {}"
                                "function GetRiveRarivAutoBalanceHPRate(players) {}"
                                "Val_AI3_RiveRariv_AutoBalance_HPRate <- 1.0;"}};
};

TEST_F(TowerLevels, AreWonOneAfterTheOther) {
    // Has to be set before Begin, which starts the match with slot 8 alone. Slot 9 enters in the
    // middle of level 2 and so hears how far the match has come.
    away = {9};
    Begin();
    KillMonsters(2);
    // The first kill of level 2. Two of its three monsters are left, and this is the number that
    // the one who joins is told.
    KillMonsters(1);
    ASSERT_TRUE(At(9).Enter());
    auto greetings = Heard(At(9).Client(), MSG_SC_AI3_LOGIN_INFO);
    ASSERT_EQ(greetings.size(), 1u);
    std::vector<std::uint32_t> values;
    // The fields are packed without gaps, so the widths must be read in just this order: one bit,
    // two bytes, then 16 bits.
    for (const int bits : {1, 8, 8, 16}) values.push_back(greetings[0].ReadBits(bits));
    EXPECT_EQ(values, (std::vector<std::uint32_t>{1, 2, 2, 2})) << "he joins, last level, this one, monsters";
    KillMonsters(2);

    const GameEndImage report = RunToReport();
    std::vector<std::pair<int, int>> levels;
    for (const auto& level : Heard<GAMEPROTO_SC_LEVELEND>(At(8).Client(), MSG_SC_LEVELEND))
        levels.emplace_back(level.m_nLevel, level.m_nGoal);
    // The goal of level 1 is 3 although only two monsters were killed there: the one without a
    // model counts in the goal, but doesn't keep the level from being won.
    EXPECT_EQ(levels, (std::vector<std::pair<int, int>>{{1, 3}, {2, 3}}));

    // Nothing but what is said here, and the players' scores.
    EXPECT_EQ(report.m_nOutcome, 1);
    EXPECT_EQ(report.m_nAIResultFlags, 1u);
    EXPECT_EQ(report.m_nAILevel, 2);
    EXPECT_EQ(report.m_nCharacterCount, 2);
    // Slot 7 has no player and is marked with -1. The users of these matches have the number of
    // their slot plus 100, so slot 8 is 108.
    EXPECT_EQ(report.m_nUserNumber[7], -1);
    EXPECT_EQ(report.m_nUserNumber[8], 108);
    EXPECT_EQ(report.m_nTeam[9], 1);
    EXPECT_EQ(report.m_nAIRounds[8], 2);
    // The length depends on the pauses between monsters and levels, so only a range is asked for.
    EXPECT_GT(report.m_AISection[0].m_nDuration, 5000u);
    EXPECT_LT(report.m_AISection[0].m_nDuration, 60000u);
    EXPECT_EQ(report.m_nItem[8][29], 0);
    EXPECT_EQ(report.m_nBestPlayer + report.m_nKing + report.m_nMatchValue, 0);
    const auto charts = At(8).Heard<GAMEPROTO_SC_AI3_DAMAGE_CHART>(MSG_SC_AI3_PLAYER_DAMAGE_CHART);
    ASSERT_EQ(charts.size(), 1u);
    EXPECT_EQ(charts[0].m_nPlayer, 8);
    EXPECT_EQ(charts[0].m_nKills, 5);
    // Five shots of 60 count in full, 5 * 60 = 300, though a Dummy is set up with only 50.
    EXPECT_EQ(charts[0].m_nDamage, 300);
}

TEST_F(TowerLevels, PayTheVictoryToWhoIsThere) {
    Begin();
    KillMonsters(2);
    KillMonsters(3);
    // Time for the rule to notice the last death. The next line makes sure that the match isn't
    // over yet, so slot 9 leaves after the last kill but before the end.
    Run(1);
    ASSERT_FALSE(HasEnded());
    At(9).Leave();
    // Leaving sends a report of that one user at once. It is read here, before the report of the
    // match, and has to show no points for the victory.
    const auto leavers = ReadReports<UserStatImage>(engine, AppNotice::UserReport);
    ASSERT_EQ(leavers.size(), 1u);
    const GameEndImage report = RunToReport();
    EXPECT_GT(report.m_nEP[8], 0);
    EXPECT_EQ(leavers[0].m_nEP, 0);
}

/// They are out of lives. One comes back when his time has run out, and the match goes on as long as he fights.
TEST_F(TowerLevels, AreLostWhenNobodyCanFight) {
    Begin();
    Finish(8);
    // Part of the countdown of slot 8 passes while slot 9 still fights. It goes on when slot 9 is
    // out as well, and ends within the 8 seconds after that.
    Run(35);
    Finish(9);
    Run(8);  // his countdown brings the first one back
    EXPECT_TRUE(At(8).Character().m_bAlive);
    // Slot 9 is still out. One living player is enough to keep the match going.
    Run(5);
    EXPECT_FALSE(HasEnded());
    Finish(8);
    // Both are out now, yet the rule doesn't end the match at once: after 9 seconds it still
    // waits, and RunToReport has to run on until it gives up.
    Run(9);
    EXPECT_FALSE(HasEnded());
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nOutcome, 0);
    EXPECT_EQ(report.m_nAILevel, 1);
}

// A player without lives gets another one when his countdown ends, as the test before this shows.
// Once he has asked to end the game, that no longer happens, while the match goes on for the
// other.
TEST_F(TowerLevels, WhoGivesUpStaysOut) {
    Begin();
    Finish(8);
    At(8).Say(MSG_CS_TRYENDGAME);
    Run(60);
    EXPECT_FALSE(At(8).Character().m_bAlive);
    EXPECT_TRUE(At(9).Character().m_bAlive);
    EXPECT_FALSE(HasEnded());
}

TEST_F(TowerLevels, AreLostWhenTheLastFighterLeaves) {
    Begin();
    Finish(8);
    // The one who stays has no life, so with the last living player gone the match is lost, even
    // though a countdown could still bring slot 8 back.
    At(9).Leave();
    EXPECT_EQ(RunToReport().m_nOutcome, 0);
}

TEST_F(TowerLevels, WaitForThoseWhoStillLoad) {
    // Like away, this must be set before Begin. Slot 9 belongs to the match but has no living
    // character yet.
    loading = {9};
    Begin();
    // Nobody fights now, but one is still expected. For 20 seconds that must not count as a
    // defeat, and afterwards he has to come to life in the same match.
    At(8).Leave();
    Run(20);
    EXPECT_FALSE(HasEnded());
    At(9).FinishLoading();
    RunUntil([this] { return At(9).Character().m_bAlive; });
    EXPECT_FALSE(HasEnded());
}

TEST_F(TowerLevels, AreLostWhenWhoLoadsNeverFinishes) {
    loading = {9};
    Begin();
    At(8).Leave();
    // A respawn that is due for somebody who never finishes loading could look like a fighter
    // about to come back. The match must be lost in spite of it.
    g_pRoundMgr->SetTimeToRespawn(9, 5, CRoundMgr::kRespawnTimeFixed);  // as for one who comes later
    Run(60);
    EXPECT_EQ(RunToReport().m_nOutcome, 0);
}

// With true the players leave after the victory; with false they stay and lose all their lives.
struct WonTower : TowerLevels, testing::WithParamInterface<bool> {};

/// Whatever happens before the report, also when all leave.
TEST_P(WonTower, StaysWon) {
    Begin();
    // Both levels in one call: two monsters in level 1 and three in level 2.
    KillMonsters(5);
    Run(1);
    for (const int slot : {8, 9}) {
        if (GetParam()) {
            At(slot).Leave();
            continue;
        }
        // Without further lives Finish is done soon, so both players are out before the report is
        // sent.
        Player(slot).m_nBaseLife = 0;
        Finish(slot);
    }
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nOutcome, 1);
    EXPECT_EQ(report.m_nAILevel, 2);
    // Slot 9 is named in the report even when he has left before it.
    EXPECT_EQ(report.m_nUserNumber[9], 109);
    // The report that was just read is among these messages. Without clearing them the last check
    // would find it again and couldn't tell whether a second one was sent.
    engine.sent.messages.clear();
    Run(20);
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_TRUE(ReadReports<GameEndImage>(engine, AppNotice::MatchReport).empty());
}
INSTANTIATE_TEST_SUITE_P(DeadOrGone, WonTower, testing::Bool());

// What is wrong with the scripts, and the text that the log must hold for it. The first field
// becomes part of the test's name, so it has to be unique and may hold letters, digits and
// underscores only.
struct Lack {
    const char* what;
    std::string_view rows;
    int lastLevel;
    std::string_view line;
};
struct PoorTower : TowerLevels, testing::WithParamInterface<Lack> {};

/// One line says it, and the match is no victory.
TEST_P(PoorTower, ComesToItsEnd) {
    std::string log;
    // Set before Begin, because some of the lines may be printed while the scripts load. It holds
    // a reference to the local log, so it is taken away again before the log's life ends.
    engine.onPrint = [&](PrintLevel, std::string_view text) { log += text; };
    Begin(GetParam().rows, GetParam().lastLevel);
    EXPECT_EQ(RunToReport().m_nOutcome, 0);
    engine.onPrint = {};
    const std::size_t place = log.find(GetParam().line);
    ASSERT_NE(place, log.npos) << log;
    // The second search starts one character after the first find. A line that is printed again
    // with every step or every monster fails here.
    EXPECT_EQ(log.find(GetParam().line, place + 1), log.npos) << log;
}
// No rows at all; a row whose m_RespawnMaxCount is never set; rows of a model that doesn't exist;
// and a last level of 0. The third case asks for two such monsters in each of two levels and still
// expects a single line.
INSTANTIATE_TEST_SUITE_P(
    Lacks, PoorTower,
    testing::Values(
        Lack{"rows", "function RiveRariv_SetRespawnData(rows) {}", 2, "RiveRariv: no monsters come in level 1"},
        Lack{"life",
             "function RiveRariv_SetRespawnData(rows) { local row = AI3RespawnData();"
             "row.m_Round = 1; row.push_back(RespawnAIDataEx()); rows.push_back(row); }",
             2, "RiveRariv: a row of level 1 lets no monster live"},
        Lack{"kinds",
             "function RiveRariv_SetRespawnData(rows) { foreach (level in [1, 2]) { local row = AI3RespawnData();"
             "row.m_Round = level; row.m_RespawnMaxCount = 1; local entry = RespawnAIDataEx();"
             "entry.m_AIName = entry.m_scriptName = \"Dummy\"; entry.m_modelId = 9999; entry.m_AICount = 2;"
             "row.push_back(entry); rows.push_back(row); } }",
             2, "Dummy: host table 22 has no row 9999"},
        Lack{"levels", "function RiveRariv_SetRespawnData(rows) {}", 0, "RiveRariv: the scripts have no last level"}),
    [](const auto& info) { return info.param.what; });

TEST_F(TowerLevels, KnowAllPointsThatTheScriptsName) {
    // The same path as in m_Scripts, so this text takes the place of the default one. Three points
    // are announced, but AI3RiveRariv_MapPoint1 is left out on purpose.
    m_Scripts.Add("Script_Host/AI3_RiveRariv/AI3_RiveRariv_RespawnGroup.nut",
                  "AI3RiveRariv_MaxMapPoint <- 3; AI3RiveRariv_MapPoint0 <- AI3RiveRariv_MapPoint2 <- \"1\";");
    Begin();
    for (int i = 0; i < 200 && Monsters().empty(); ++i) Run(0.1f);
    CAI3Base_GameRule& rule = *GetAI3Rule();
    // Any living monster will do, since only the lookup of the groups matters. Group 1 has to be
    // noted as missing, and group 2 has to be found behind the gap.
    for (const int group : {0, 1, 2}) rule.SpawnAtGroupPoint(*Monsters().front(), group);
    EXPECT_TRUE(rule.m_Missing.contains("group 1"));
    EXPECT_FALSE(rule.m_Missing.contains("group 2"));
}

TEST_F(TowerLevels, CoinsBringBackTheFallen) {
    constexpr std::uint16_t kChance = 141, kKit = 140;  // items of the sample
    Begin();
    CAI3Base_PlayerController& helper = Player(8);
    // The count goes with the entries: slot 0 of the inventory holds the kit, 1 and 2 hold a coin
    // each.
    helper.m_nInventoryCount = 3;
    helper.m_aInventory[0] = {.nId = kKit, .nType = kUseKillHeal, .nCount = 1};
    for (const int i : {1, 2}) helper.m_aInventory[i] = {.nId = kChance, .nType = kUseRevive, .nCount = 1};
    // Slot 8 is the one who asks; the slot given here is whom he wants to bring back. Older
    // messages are forgotten first, so that an empty result means that this request had no answer.
    const auto ask = [this](int slot, std::uint16_t item) {
        ForgetMessages();
        GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ request;
        request.m_nPlayer = static_cast<std::int16_t>(slot);
        request.m_nItemId = item;
        At(8).Say(MSG_CS_AI3_RESURRECTION_REQ, request);
        return At(8).Heard<GAMEPROTO_SC_USEFUNCITEM_ACK>(MSG_SC_USEFUNCITEM_ACK);
    };
    EXPECT_TRUE(ask(9, kChance).empty()) << "he lives";
    Finish(9);
    // Not a slot, empty slots, the helper himself and the largest number that fits into the field.
    // Each must be passed over without an answer and without using up a coin.
    for (const int slot : {-1, 7, 8, 10, 13, 32767}) EXPECT_TRUE(ask(slot, kChance).empty()) << slot;
    // He owns the kit, but it is of the wrong type; 9999 he doesn't own at all.
    EXPECT_TRUE(ask(9, kKit).empty());
    EXPECT_TRUE(ask(9, 9999).empty());

    const auto answers = ask(9, kChance);
    ASSERT_EQ(answers.size(), 1u);
    // The one who is brought back stands first, the one who paid second.
    EXPECT_EQ(answers[0].m_nPlayers, (std::array<std::uint8_t, 2>{9, 8}));
    EXPECT_EQ(At(9).Heard<GAMEPROTO_SC_USEFUNCITEM_ACK>(MSG_SC_USEFUNCITEM_ACK).size(), 1u);
    EXPECT_EQ(helper.m_aInventory[1].nCount + helper.m_aInventory[2].nCount, 1) << "one coin is enough";
    // A coin is left, so it is the respawn already on its way that stops a second one from being
    // spent.
    EXPECT_TRUE(ask(9, kChance).empty()) << "he comes back already";
    Run(2);
    EXPECT_TRUE(At(9).Character().m_bAlive);
}

TEST_F(TowerLevels, ShieldsTakeAPartOfTheDamage) {
    Begin();
    struct Hit {
        int shield, type, damage, taken, left;
    };
    // With 100 points of shield a blow of 100 loses 31 and costs the shield 48, so 69 get through
    // and 52 points stay. 48 points are just enough for the same. Type 4 takes the last 10 points
    // and hurts more than without a shield, 107. Type 5 passes the shield by.
    for (const Hit& hit : {Hit{100, 0, 100, 69, 52}, Hit{10, 4, 100, 107, 0}, Hit{48, 0, 100, 69, 0},
                           Hit{100, 5, 100, 100, 100}, Hit{0, 0, 100, 100, 0}}) {
        Player(8).m_nShield = hit.shield;
        // AbsorbByShield changes the damage in place, so it gets a copy.
        int damage = hit.damage;
        Player(8).AbsorbByShield(hit.type, damage);
        EXPECT_EQ(damage, hit.taken) << hit.shield;
        EXPECT_EQ(Player(8).m_nShield, hit.left) << hit.shield;
    }
}

TEST_F(TowerLevels, BeginnersGetALifeFromVeterans) {
    Begin();
    // Sets both levels and has the party judged again in the running match. The result is the role
    // of slot 8, then that of slot 9.
    const auto play = [this](int first, int second) {
        GetUserInfoSlot(8)->nPVLevel = static_cast<std::uint8_t>(first);
        GetUserInfoSlot(9)->nPVLevel = static_cast<std::uint8_t>(second);
        GetAI3Rule()->m_LowLevelParty.Evaluate(-1);
        return std::pair(Player(8).m_nPartyRole, Player(9).m_nPartyRole);
    };
    using Roles = std::pair<int, int>;
    // The limits from both sides: 10 is still a beginner and 11 isn't, 20 is a veteran and 19
    // isn't. Both must be there before anyone has a role.
    EXPECT_EQ(play(10, 19), Roles(0, 0));
    EXPECT_EQ(play(11, 20), Roles(0, 0));
    EXPECT_EQ(Player(8).m_nExtraLife, 0);
    EXPECT_EQ(play(10, 20), Roles(1, 2));
    EXPECT_EQ(Player(8).m_nExtraLife, 1);
    // Taken away by hand, so that a life given a second time would show in the checks below.
    Player(8).m_nExtraLife = 0;
    EXPECT_EQ(play(1, 50), Roles(1, 2));
    At(8).FinishLoading();  // he may say so again
    EXPECT_EQ(Player(8).m_nExtraLife, 0) << "once";
    // Leaving and entering must bring his role back but not the life.
    At(8).Leave();
    ASSERT_TRUE(At(8).Enter());
    Run(1);
    EXPECT_EQ(Player(8).m_nPartyRole, 1);
    EXPECT_EQ(Player(8).m_nExtraLife, 0) << "also when he comes back";
    // Without the veteran the party is no longer one, and the beginner loses his role.
    At(9).Leave();
    EXPECT_EQ(Player(8).m_nPartyRole, 0);
}

/// Who has gone before the announcement is named all the same.
TEST_F(TowerLevels, BossesBringRanksAndBoxes) {
    // One entry is 100 for each boss, so chance has no say. In the third place it gives graded box
    // 3 for boss 0, in the fourth it gives the chance box for boss 5.
    m_Scripts.Add("Script_Host/AI3_RiveRariv/AI3_RiveRariv_ClearBoxData.nut", R"(
        AI3_RiveRariv_BossClearBoxPercent <- "";
        function GetRiveRarivBossClearBoxPercent(boss, difficulty) {
            ::AI3_RiveRariv_BossClearBoxPercent = boss == 0 ? "0,0,100,0,7,7" : "0,0,0,100";
        })");
    Begin();
    for (int i = 0; i < 200 && Monsters().empty(); ++i) Run(0.1f);
    AI3ServerObject& boss = *Monsters().front();
    // Enough that 30 and 40 don't kill it; the boss must live on while both rounds are computed
    // from the same damage.
    boss.m_nHealth = 100000;
    At(9).ShootObject(boss.m_hObject, 30);
    At(8).ShootObject(boss.m_hObject, 40);
    ForgetMessages();
    CAI3Base_GameRule& rule = *GetAI3Rule();
    // The boss's own index is the loop variable, so the same monster is first boss 0 and then boss
    // 5. Ranks come first, then the boxes, and only then are both collected and sent.
    for (boss.m_nBossIndex = 0; boss.m_nBossIndex <= 5; boss.m_nBossIndex += 5) {
        rule.m_BossRanks.ComputeRanks(boss);
        rule.m_BossBoxes.DrawBoxes(boss.m_nBossIndex);
        if (boss.m_nBossIndex == 5) At(9).Leave();
        rule.m_BossRanks.CollectBoxResults();
        rule.m_BossRanks.SendRankData();
    }
    EXPECT_EQ(Player(8).m_anGradedBox[0], 3);
    EXPECT_EQ(Player(8).m_anChanceBox[2], 1);
    std::vector<std::vector<std::uint32_t>> ranks;
    for (MessageReader message : Heard(At(8).Client(), MSG_SC_AI3_BOSSCLEAR_RANKDATA)) {
        std::vector<std::uint32_t>& values = ranks.emplace_back();
        // Boss and number of players take 8 and 16 bits; then each of the two players has 8, 8,
        // 32, 8 and 1. IsPastEnd shows that the message really was that long.
        for (const int bits : {8, 16, 8, 8, 32, 8, 1, 8, 8, 32, 8, 1}) values.push_back(message.ReadBits(bits));
        EXPECT_FALSE(message.IsPastEnd());
    }
    // Boss and number of players; of each his slot, grade, damage to the boss, graded box and chance box.
    EXPECT_EQ(ranks, (std::vector<std::vector<std::uint32_t>>{{0, 2, 8, kRankA, 40, 3, 0, 9, kRankA, 30, 3, 0},
                                                              {5, 2, 8, kRankA, 40, 0, 1, 9, kRankA, 30, 0, 0}}));
}

TEST(AI3Ranks, GrowWithThePoints) {
    const AI3RankPoints points{.m_anDifficulty = {0, 0, 10},
                               .m_anPlace = {5},
                               .m_nMaxDamagePoints = 20,
                               .m_nDamageDivisor = 100,
                               .m_nAlive = 1,
                               .m_anThreshold = {0, 16, 26, 30, 36}};
    struct Case {
        int difficulty, damage, place;
        bool isAlive;
        int grade;
    };
    // Points are added up: 10 for difficulty 2, 1000 / 100 = 10 for damage, 5 for the first place
    // and 1 for being alive make 26, just enough for AA. Dead with 1500 it is 10 + 15 + 5 = 30, an
    // S. Damage gives 20 at most, hence 36 and SS. Difficulty 7 and place 9 lie outside the tables
    // and add nothing, which leaves 20, an A.
    for (const Case& player :
         {Case{2, 0, 0, true, kRankB}, Case{2, 199, 0, true, kRankA}, Case{2, 1000, 0, true, kRankAA},
          Case{2, 1500, 0, false, kRankS}, Case{2, 99999, 0, true, kRankSS}, Case{7, 99999, 9, false, kRankA},
          Case{2, -5000, 0, true, kRankB}})
        EXPECT_EQ(points.ComputeGrade(player.difficulty, player.damage, player.place, player.isAlive, false),
                  player.grade)
            << player.damage;
    EXPECT_EQ(AI3RankPoints{}.ComputeGrade(0, 1000, 0, true, true), kRankSS) << "nothing divides by 0";
}

struct TowerMatches : MatchPlayer {};

/// With made-up players, to its end, and again in the world that is there.
TEST_F(TowerMatches, GoTheSecondTimeLikeTheFirst) {
    // The server starts once, and all three matches are played in it one after the other. Anything
    // that the won or the lost match leaves behind would change the story of the third.
    StartServer(kGameTypeAI3);
    const std::vector<std::string> first = PlayToEnd("tower", true);
    EXPECT_TRUE(std::ranges::any_of(first, [](const auto& line) { return line.ends_with("Team 1 has won."); }));
    const std::vector<std::string> lost = PlayToEnd("tower-lost", false);
    EXPECT_TRUE(std::ranges::any_of(lost, [](const auto& line) { return line.ends_with("The monsters have won."); }));
    ExpectSameStory(PlayToEnd("tower", false), first);
}

}  // namespace
