// What the tower has beside its levels: bosses, the lift, ground that burns, and the bonus stage.
#include "character/damage.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/rule.h"
#include "modes/tower_canyon/server_object.h"
#include "modes/tower_canyon/tower/bonus_patterns.h"
#include "player/player_obj.h"
#include "protocol/ai_rounds.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "tests/support/own_scripts.h"
#include "tests/support/played_match.h"
#include "tests/support/reports.h"
#include "world/damage_site.h"

#include <functional>

namespace {

// Plays whole matches of the tower on scripts written by the test itself. Begin writes them and
// starts the match, WaitFor and Shoot carry it from level to level, and ForEachHeard reads
// afterwards what a client was told.
class TowerFloors : public PlayedMatch {
protected:
    // Variants of the mode, passed on as the match's winType.
    static constexpr int kEasy = 16, kHard = 18;
    // The script in Begin compares with 234 as a bare number, so kPenguin can't change without it.
    enum Row { kBoss = 222, kDummy = 226, kPenguin = 234 };

    /// `levels` are the rows of host table 22 whose monsters come in each, and `bonus` those of the bonus stage.
    void Begin(int variant, const std::string& levels, std::string_view objects, std::string_view more = "",
               const std::string& bonus = "[]") {
        // The number of levels is taken from the length of the list, so the match ends after
        // exactly the levels a test names, in the easy as in the hard variant.
        const std::string count = "AI3_RIVERARIV_MAX_ROUND_";
        m_Scripts.Add("Script_Host/AI3_RiveRariv/AI3_RiveRariv_BaseData.nut",
                      "local levels = " + levels + "; " + count + "EASY <- levels.len(); " + count +
                          "HARD <- levels.len(); AI3_RoundClearPoint <- 0; function RiveRariv_LoadAllScripts() {}" + R"(
            function GetRiveRarivRoundClearPoint(level) { ::AI3_RoundClearPoint = level; }
            class Dummy { function Respawn(m) { AI3_SetUpMonster(m, 100, 0.0); m.StuckLifeTime = 0.0; } }
            class Penguin { function Respawn(m) { AI3_SetUpMonster(m, 1000, 400.0); } })");
        // Turns each inner list into one respawn row: "[[222], [226]]" gives level 1 with a boss
        // and level 2 with a dummy, one monster for each number. Kind 234 becomes a Penguin of
        // 1000 health and any other a Dummy of 100. The bonus row is numbered 99 and added only if
        // the list isn't empty.
        m_Scripts.Add("Script_Host/AI3_RiveRariv/AI3_RiveRariv_RespawnData.nut",
                      "AI3_TestLevels <- " + levels + "; AI3_TestBonus <- " + bonus + ";" + R"(
            function AI3_AddTestLevel(rows, level, kinds) {
                local row = AI3RespawnData();
                row.m_Round = level;
                row.m_RespawnMaxCount = 9;
                foreach (kind in kinds) {
                    local entry = RespawnAIDataEx();
                    entry.m_AIName = kind == 234 ? "Penguin" : "AI3ServerObject";
                    entry.m_scriptName = kind == 234 ? "Penguin" : "Dummy";
                    entry.m_modelId = kind;
                    entry.m_AICount = 1;
                    row.push_back(entry);
                }
                rows.push_back(row);
            }
            function RiveRariv_SetRespawnData(rows) {
                foreach (i, kinds in ::AI3_TestLevels) AI3_AddTestLevel(rows, i + 1, kinds);
                if (::AI3_TestBonus.len() > 0) AI3_AddTestLevel(rows, 99, ::AI3_TestBonus);
            })");
        m_Scripts.Add("Script_Host/AI3_RiveRariv/AI3_RiveRariv_BonusSystem.nut", more);
        // The scripts and folders have to be ready before the match begins. A test with further
        // scripts adds them before it calls Begin.
        engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"});
        // The world consists of one respawn point and whatever objects the test appends to it as
        // text.
        PlayedMatch::Begin({.gameType = kGameTypeAI3, .winType = variant, .rounds = 1, .users = Users({8, 9})},
                           std::string("AIRespawnPoint\n Name AIRespawnPoint1\n Pos 0 90 1500\n").append(objects));
    }

    // The first living monster of that kind in the manager's map, or null. Dead ones can still be
    // in the map, so without the check for life a test could get the monster of the level before.
    static AI3ServerObject* Find(int row) {
        for (const auto& [index, object] : GetAI3Manager()->m_mapAIObjects)
            if (auto* const monster = dynamic_cast<AI3ServerObject*>(object); monster && monster->m_bAlive)
                if (monster->m_nKindId == row) return monster;
        return nullptr;
    }
    // The default argument is evaluated where WaitFor is called, so a timeout is reported at the
    // line of the test. If nothing has come the exception ends the test before anyone uses a null
    // reference.
    AI3ServerObject& WaitFor(int row, std::source_location where = std::source_location::current()) {
        RunUntil([=] { return Find(row) != nullptr; }, 60, where);
        AI3ServerObject* const monster = Find(row);
        if (!monster) throw std::runtime_error("no monster of row " + std::to_string(row) + " has come");
        return *monster;
    }
    // Far more than a Dummy's 100 health, so one shot is enough.
    void Shoot(const AI3ServerObject& monster) { At(8).ShootObject(monster.m_hObject, 60000); }
    /// Every one of the match that says so.
    template <class Tell>
    void ForEachHeard(int slot, Tell tell) const {
        // Goes through the messages in the order they were sent, so callers can check a sequence.
        // What went to all clients before this player came is included as well.
        for (const SentMessage& message : engine.sent.messages) {
            if (message.to != SentMessage::To::Client && message.to != SentMessage::To::AllClients) continue;
            // A message without a client is meant for everybody and counts for each slot.
            if (message.client && message.client != At(slot).Client()) continue;
            MessageReader reader = message.Reader();
            // The number takes the first 16 bits; after that the reader stands at the content,
            // which is what the callback gets.
            const std::uint32_t number = reader.ReadBits(16);
            tell(number, reader);
        }
    }
    // Rounded to whole units, so that heights can be compared as text.
    static std::string Number(float value) { return std::to_string(std::lround(value)); }

    // A single map point, to go with the one AIRespawnPoint1 that Begin writes.
    const OwnScripts m_Scripts{{"Script_Host/AI3_RiveRariv/AI3_RiveRariv_RespawnGroup.nut",
                                "AI3RiveRariv_MaxMapPoint <- 1; AI3RiveRariv_MapPoint0 <- \"1\";"}};
};

// --- The lift

constexpr std::string_view kLift = R"(
AI3RiveRarivElevator
    Name Lift
    Pos 0 0 0
AI3RiveRarivElevatorHook
    Pos 0 0 0
    Index 0
AI3RiveRarivElevatorHook
    Pos 0 -500 0
    Index 1
AI3RiveRarivElevatorHook
    Pos 0 -6500 0
    Index 2
AI3RiveRarivElevatorDoor
    Pos 0 100 50
    Index 4
    SlidingVelocity 0 0 200
AmmoSupplySite
    Pos 1500 90 1500
    Dims 200 0 0
    Index 2
)";

/// Down, to the bottom, back up, and no further after the last boss. No level begins while it moves.
TEST_F(TowerFloors, LiftGoesOnAfterEachBoss) {
    // Set before Begin, so that slot 9 isn't there at the start and can come in later.
    away = {9};
    Begin(kHard, "[[222], [222], [222], [222]]", kLift);
    // Inside the supply site of kLift and far from the cabin, so slot 8 doesn't ride along.
    At(8).StandAt({1500, 0, 1500});
    std::vector<bool> supplies;
    for (int level = 1; level <= 4; ++level) {
        AI3ServerObject& boss = WaitFor(kBoss);
        // Comes for levels 3 and 4, which is why the report gives slot 9 two boss kills and slot 8
        // all four.
        if (level == 3) ASSERT_TRUE(At(9).Enter());
        // Asked while the boss is still alive. The site has Index 2 and supplies in the second
        // level alone, though the player doesn't move from it.
        supplies.push_back(IsObjectInAmmoSupplySite(At(8).Object()));
        // A Dummy's script gives no boss index, so the test sets it, counted from 0.
        boss.m_nBossIndex = level - 1;
        Shoot(boss);
        ASSERT_FALSE(boss.m_bAlive);
    }
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nOutcome, 1);
    EXPECT_EQ(report.m_nBossKills[8], 4);
    EXPECT_EQ(report.m_nBossKills[9], 2);
    EXPECT_EQ(supplies, (std::vector{false, true, false, false}));

    const auto listen = [this](int slot) {
        std::vector<std::string> heard;
        ForEachHeard(slot, [&](std::uint32_t number, MessageReader message) {
            if (number == MSG_SC_LEVELEND) {
                GAMEPROTO_SC_LEVELEND level;
                level.Read(message);
                heard.push_back("level " + std::to_string(level.m_nLevel));
            } else if (number == MSG_SC_AI3RIVERARIV_ELEVATOR_CHANGE_STATE) {
                // The order of reading is that of the message: state, place, and one more number.
                // "1 -500 1" is state 1 at height -500 with a 1 behind it.
                const std::uint32_t state = message.ReadBits(32);
                const float height = message.ReadPosition().y;
                heard.push_back(std::to_string(state) + " " + Number(height) + " " +
                                std::to_string(message.ReadBits(32)));
            } else if (number == MSG_SC_AI3RIVERARIV_ELEVATOR_CREATE) {
                heard.push_back("cabin " + Number(message.ReadPosition().y));
            } else if (number == MSG_SC_AI3RIVERARIV_ELEVATORDOOR_CREATE) {
                const std::uint32_t index = message.ReadBits(32);
                heard.push_back("door " + std::to_string(index) + " " + Number(message.ReadPosition().y));
            } else if (number == MSG_SC_AI3_BOSSCLEAR_RANKDATA) {
                heard.push_back("ranks");
            }
        });
        return heard;
    };
    using Story = std::vector<std::string>;
    // The heights are those of the hooks: 0, -500 and -6500. The first two rides end with state 0,
    // and the next level is heard only after that. Nothing follows the last "ranks", so there is
    // no ride after the fourth boss.
    EXPECT_EQ(listen(8), (Story{"level 1", "ranks",                                         //
                                "1 -500 1", "2 -500 0", "0 -500 1", "level 2", "ranks",     //
                                "3 -6500 2", "4 -6500 1", "0 -6500 2", "level 3", "ranks",  //
                                "6 0 2", "level 4", "7 0 2", "8 0 2", "9 0 2", "0 0 2", "ranks"}));
    // Slot 9 comes when the cabin is at the bottom. The door is placed 100 above the cabin's
    // origin, so it is told at -6500 + 100 = -6400. The three are searched for as a run within the
    // story, because other messages lie before and after them.
    const Story late = listen(9), greeting{"cabin -6500", "door 4 -6400", "10 -6500 2"};
    EXPECT_FALSE(std::ranges::search(late, greeting).empty()) << testing::PrintToString(late);
}

/// Also when all leave in the middle of a ride.
TEST_F(TowerFloors, BeginsAnewWhenAllHaveLeft) {
    // The damage site is there only to be switched on by hand, so that there is more to put back
    // than the lift.
    Begin(kEasy, "[[222], [226]]", std::string(kLift) + "DamageSite\n Name DamageSite_3F_00\n Pos 0 100 0\n");
    AI3ServerObject& boss = WaitFor(kBoss);
    boss.m_nBossIndex = 0;
    Shoot(boss);
    const HOBJECT cabin = g_pServer->FindObjects("Lift").front(),
                  site = g_pServer->FindObjects("DamageSite_3F_00").front();
    const auto height = [&] { return PlaceOf(cabin).y; };
    // One player stands in the cabin and the other well beside it, to tell who is carried.
    At(8).StandAt({100, 0, 0});
    At(9).StandAt({1500, 0, 1500});
    // The first ride goes from 0 to -500, so at -100 the cabin is surely on its way.
    RunUntil([&] { return height() < -100; });
    const auto goesAlong = [&](int slot) {
        return IsCarriedAt(dynamic_cast<CPlayerObj&>(At(slot).Character()), {100, -300, 0});
    };
    EXPECT_TRUE(goesAlong(8) && !goesAlong(9));
    // Switched on before they leave, or finding it off afterwards would say nothing.
    g_pServer->SendToObject(Pack(kObjectMessageDamageSiteOn), {}, site);
    for (const int slot : {8, 9}) At(slot).Leave();
    Run(2);
    // The cabin is back at its start, neither stopped halfway nor arrived below.
    EXPECT_EQ(height(), 0);
    EXPECT_FALSE(dynamic_cast<DamageSite&>(*g_pServer->ObjectOf(site)).IsOn());
}

/// Nobody would end its slow motion.
TEST_F(TowerFloors, BossWhoDiesAfterTheMatchChangesNothing) {
    Begin(kEasy, "[[222]]", kLift);
    AI3ServerObject& boss = WaitFor(kBoss);
    boss.m_nBossIndex = 0;
    for (const int slot : {8, 9}) {
        // With no life left they stay dead, and the match is lost while the boss still lives.
        At(slot).Character().m_nBaseLife = 0;
        DamageStruct{.m_fDamageAmount = 100000}.Send({}, At(slot).Character().m_hObject, true);
    }
    EXPECT_EQ(RunToReport().m_nOutcome, 0);
    // Sent directly and not shot, because both players are dead. The boss does die, but the time
    // must go on at its usual pace.
    DamageStruct{.m_fDamageAmount = 100000}.Send(At(8).Object(), boss.m_hObject, true);
    EXPECT_FALSE(boss.m_bAlive);
    EXPECT_FALSE(g_pServer->TimeScale());
}

// With false the last player is dead when the boss dies; with true he is alive and leaves a second
// later.
struct LastBoss : TowerFloors, testing::WithParamInterface<bool> {};

/// A quarter of a minute lies between his death and the victory.
TEST_P(LastBoss, WinsTheMatchAlsoForADeadOrLeavingParty) {
    Begin(kEasy, "[[222]]", kLift);
    AI3ServerObject& boss = WaitFor(kBoss);
    boss.m_nBossIndex = 0;
    At(9).Leave();
    At(8).Character().m_nBaseLife = 0;
    if (!GetParam()) DamageStruct{.m_fDamageAmount = 100000}.Send({}, At(8).Object(), true);
    // The last player has been dead for three seconds when the boss falls. The loss isn't settled
    // by then, so the boss's death still wins the match.
    Run(3);
    DamageStruct{.m_fDamageAmount = 100000}.Send(At(8).Object(), boss.m_hObject, true);
    ASSERT_FALSE(boss.m_bAlive);
    Run(1);
    // In the time between the boss's death and the victory, when nobody is left to receive it.
    if (GetParam()) At(8).Leave();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nOutcome, 1);
    // Users are numbered 100 plus their slot; slot 8 has its place in the report even after
    // leaving.
    EXPECT_EQ(report.m_nUserNumber[8], 108);
}
INSTANTIATE_TEST_SUITE_P(DeadOrGone, LastBoss, testing::Bool());

// --- Ground that burns

TEST_F(TowerFloors, SitesBurnAfterAWarningUntilTheLevelEnds) {
    std::string sites;
    // Four sites in a row at x = -900, -300, 300 and 900, named from 00 to 03.
    for (int i = 0; i < 4; ++i)
        sites += "DamageSite\n Name DamageSite_3F_0" + std::to_string(i) + "\n Pos " + std::to_string(i * 600 - 900) +
                 " 100 500\n Dimension 200 100 200\n DamagePerUpdate 10\n UpdateInterval 0.5\n";
    // Sites are counted from 1 here: 2 means DamageSite_3F_01, while 0 and 5 match none of the
    // four and are passed over. The zone belongs to round 1.
    m_Scripts.Add("Script_Host/AI3_RiveRariv/AI3_RiveRariv_DamageZone.nut", R"(
        function RiveRariv_SetDemageZoneData(zones) {
            local zone = AI3RiveRarivDZData();
            zone.m_nRound = 1;
            zone.m_fStartCoolTime = 10.9;
            zone.m_fFirstTime = 1.0;
            zone.m_fSecondTime = 1.7;
            zone.m_fLoopTime = 2.0;
            foreach (site in [0, 2, 5]) zone.push_back(site);
            zones.push_back(zone);
        })");
    away = {9};
    Begin(kEasy, "[[226], [226]]", sites);
    // On the second site, the one that will burn.
    At(8).StandAt({-300, 0, 500});
    // The story's clock starts when the first level is announced, not at the start of the match.
    RunUntil([this] { return At(8).CountHeard(MSG_SC_LEVELEND) == 1; });
    ForgetMessages();
    std::vector<std::string> story;
    // Eighteen seconds in steps of a tenth, long enough for two complete fires.
    for (int tenth = 0; tenth < 180; ++tenth) {
        const int health = At(8).Character().m_nHealth;
        Run(0.1f);
        // Each effect is read as a bit for on or off, one bit that is skipped, 8 bits of kind, 16
        // bits of site and its place.
        for (MessageReader effect : Heard(At(8).Client(), MSG_SC_EVENT_START_EFFECT)) {
            const bool on = effect.ReadBits(1) != 0;
            effect.ReadBits(1);
            const std::uint32_t kind = effect.ReadBits(8), site = effect.ReadBits(16);
            EXPECT_EQ(site, 1u);
            EXPECT_EQ(effect.ReadPosition(), (LTVector{-300, 100, 500}));
            // Times are whole seconds, cut off by the division: step 109 is "11". A warning is
            // told by its kind, so it is asked for before on and off.
            story.push_back(std::to_string((tenth + 1) / 10) + (kind == 3 ? " warning" : on ? " burns" : " ends"));
        }
        // Looked at after the messages of the same step, so that a hurt is written behind the
        // "burns" that caused it.
        if (At(8).Character().m_nHealth < health) story.emplace_back("hurts");
        ForgetMessages();
    }
    // The fire follows its warning by 1.0 second, burns for 1.7, and the next warning comes 2.0
    // after its end. A hurt every 0.5 seconds fits three times into 1.7, at 0.5, 1.0 and 1.5.
    EXPECT_EQ(story, (std::vector<std::string>{"10 warning", "11 burns", "hurts", "hurts", "hurts", "12 ends",
                                               "14 warning", "15 burns", "hurts", "hurts", "hurts", "17 ends"}));
    const auto& site =
        dynamic_cast<const DamageSite&>(*g_pServer->ObjectOf(g_pServer->FindObjects("DamageSite_3F_01").front()));
    RunUntil([&] { return site.IsOn(); });
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    EXPECT_EQ(At(9).CountHeard(MSG_SC_EVENT_START_EFFECT), 1u) << "who comes now sees the fire";
    // The effect is repeated to the newcomer alone; slot 8 has seen it start.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_EVENT_START_EFFECT), 0u);
    ForgetMessages();
    // Killing the only monster ends the level in the middle of a fire, which has to go out within
    // a second.
    Shoot(WaitFor(kDummy));
    RunUntil([&] { return !site.IsOn(); }, 1);
    EXPECT_TRUE(std::ranges::any_of(Heard(At(8).Client(), MSG_SC_EVENT_START_EFFECT), [](MessageReader effect) {
        constexpr std::uint32_t kDamageEffect = 4;
        const bool isOn = effect.ReadBits(1) != 0;
        effect.ReadBits(1);
        // The operands read from the message, so their order is the order of its fields: the kind
        // has to be taken before the site.
        return !isOn && effect.ReadBits(8) == kDamageEffect && effect.ReadBits(16) == 1;
    })) << "clients see no fire where there is none";
    // Longer than the 3 seconds from the end of a fire to the next one, so a zone that still ran
    // would have lit the site again.
    Run(8);
    EXPECT_FALSE(site.IsOn());
}

// --- The bonus stage

constexpr std::string_view kBonusRound = R"(
    AI3_RiveRariv_BonusRound_ClearRoundNumber <- 1;
    AI3_RiveRariv_BonusRoundTime <- 10.0;
    AI3_RiveRariv_BonusRoundReward_RecoveryHP_HPRate <- 30.0;
    AI3_RiveRariv_BonusRoundReward_RandomBox_HPRate <- 60.0;
    AI3_RiveRariv_BonusRound_MaxPattern <- 1;
    AI3_RiveRariv_BonusRound_Pattern1 <- "1,2";)";

// One way the bonus stage can go. The defaults describe a lost one, with a result but no reward.
struct PenguinRound {
    const char* what;
    int wounds;           ///< of 1000
    bool isOver = false;  ///< its hunter dies before the time is up
    bool hasResult = true;
    // Seen from the penguin: it kept enough health for the players to be paid.
    bool isWon = false;
    // 0 below 30 percent of its health, 1 from 30 and 2 from 60 percent on, after the two rates in
    // kBonusRound.
    int grade = 0;
    int health = 40;  ///< of a player who had 40
    bool hasBoxes = false;
};

struct BonusStage : TowerFloors, testing::WithParamInterface<PenguinRound> {
    // The way points lie at x = -800 and 800, so passing 600 on both sides shows that it runs from
    // one to the other and back past the middle.
    void ExpectToRun(AI3ServerObject& penguin, int seconds) {
        float least = 0, most = 0;
        for (int i = 0; i < seconds * 10; ++i) {
            Run(0.1f);
            least = std::min(least, penguin.GetPosition().x), most = std::max(most, penguin.GetPosition().x);
        }
        EXPECT_LT(least, -600);
        EXPECT_GT(most, 600);
    }
    /// For whom the server application is to give boxes.
    std::string GetBoxRequests() const {
        std::string users;
        for (const SentMessage& message : engine.sent.messages) {
            if (!IsNotice(message, AppNotice::RandomBoxes)) continue;
            MessageReader request = message.Reader();
            request.ReadBits(8);
            // The notice has five places, each a user number and a bit that is set if the place is
            // taken. Two users give "108 109 0 0 0 ".
            for (int i = 0; i < 5; ++i) {
                const std::uint32_t number = request.ReadBits(32);
                EXPECT_EQ(request.ReadBits(1), number != 0 ? 1u : 0u);
                users += std::to_string(number) + " ";
            }
        }
        return users;
    }
};

// The bonus stage comes after level 1 and before level 2. The penguin is wounded to the wanted
// health shortly before the time is up, then the result, the rewards and the messages are compared
// with the case.
TEST_P(BonusStage, PaysForThePenguinsHealth) {
    const PenguinRound& round = GetParam();
    // The two indices are those of the pattern "1,2" in kBonusRound.
    std::string nodes;
    for (const auto& [index, x, z] : {std::tuple{1, -800, 1200}, {2, 800, 1200}})
        nodes += "SLNode\n Type TwisterWayPoint\n Index " + std::to_string(index) + "\n Pos " + std::to_string(x) +
                 " 50 " + std::to_string(z) + "\n";
    Begin(kEasy, "[[226], [226]]", nodes, kBonusRound, "[234, 226]");
    Shoot(WaitFor(kDummy));
    // The first level's Dummy is dead and Find passes over it, so this Dummy is the one that came
    // with the penguin.
    AI3ServerObject &penguin = WaitFor(kPenguin), &hunter = WaitFor(kDummy);
    RunUntil([this] { return At(8).CountHeard(MSG_SC_AI3_RIVERARIV_BONUSROUND_START_PROGRESS) == 1; });
    At(8).ShootObject(penguin.m_hObject, 300);
    EXPECT_EQ(penguin.m_nHealth, 1000) << "only monsters hurt it";
    // Nine of the ten seconds of AI3_RiveRariv_BonusRoundTime, so the wounds below still come in
    // time.
    if (!round.isOver) ExpectToRun(penguin, 9);

    CPlayerObj &living = At(8).Character(), &dead = At(9).Character();
    living.m_nHealth = 40;
    // Slot 9 dies for good, to show that the health reward doesn't reach the dead.
    dead.m_nBaseLife = 0;
    DamageStruct{.m_fDamageAmount = 100000}.Send({}, dead.m_hObject, true);
    ASSERT_FALSE(dead.m_bAlive);
    const int nothing = dead.m_nHealth;
    // Sent in the hunter's name, since a player's damage has no effect on the penguin.
    if (round.wounds > 0)
        DamageStruct{.m_fDamageAmount = static_cast<float>(round.wounds)}.Send(hunter.m_hObject, penguin.m_hObject,
                                                                               true);
    // With its only hunter dead the stage closes early, without a result and without rewards.
    if (round.isOver) Shoot(hunter);
    if (round.hasResult) RunUntil([this] { return At(8).CountHeard(MSG_SC_AI3_RIVERARIV_BONUSROUND_END) == 1; });
    EXPECT_EQ(dead.m_nHealth, nothing);
    RunUntil([this] { return At(8).CountHeard(MSG_SC_AI3_RIVERARIV_BONUSROUND_CLOSE) == 1; });
    EXPECT_FALSE(penguin.m_bAlive || hunter.m_bAlive);
    EXPECT_EQ(living.m_nHealth, round.health);
    // Boxes are asked for the dead player too, unlike the health.
    EXPECT_EQ(GetBoxRequests(), round.hasBoxes ? "108 109 0 0 0 " : "");
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3_RIVERARIV_BONUSROUND_PENGUIN_WIN), round.isWon ? 1u : 0u);
    auto results = Heard(At(8).Client(), MSG_SC_AI3_RIVERARIV_BONUSROUND_END);
    ASSERT_EQ(results.size(), round.hasResult ? 1u : 0u);
    if (round.hasResult) {
        // The bit says that the penguin has lost, the opposite of isWon.
        EXPECT_EQ(results[0].ReadBits(1), round.isWon ? 0u : 1u);
        // The share of health that is left. 700 wounds leave 300 / 1000 = 0.3, which is just
        // enough; 701 leave 0.299, which isn't.
        EXPECT_EQ(results[0].ReadFloat(), static_cast<float>(std::max(1000 - round.wounds, 0)) / 1000);
        EXPECT_EQ(results[0].ReadBits(32), static_cast<std::uint32_t>(round.grade));
    }

    Shoot(WaitFor(kDummy));  // of the next level
    EXPECT_EQ(RunToReport().m_nOutcome, 1);
    std::vector<std::array<int, 3>> levels;
    ForEachHeard(8, [&](std::uint32_t number, MessageReader message) {
        // Read runs only for the right message, as the number is compared first.
        if (GAMEPROTO_SC_LEVELEND level; number == MSG_SC_LEVELEND && level.Read(message))
            levels.push_back({level.m_nLevel, level.m_nKind, level.m_nPoints});
    });
    // Level, kind and points: the first level, then the bonus stage as kind 1, then level 2, whose
    // kind tells how the stage went: 2 if it was won and 3 otherwise.
    EXPECT_EQ(levels, (std::vector<std::array<int, 3>>{{1, 0, 0}, {2, 1, 1}, {2, round.isWon ? 2 : 3, 1}}));
}

// 700 and 701 wounds lie on the two sides of the 30 percent.
INSTANTIATE_TEST_SUITE_P(
    Results, BonusStage,
    testing::Values(
        PenguinRound{.what = "Unhurt", .wounds = 0, .isWon = true, .grade = 2, .health = 100, .hasBoxes = true},
        PenguinRound{.what = "Wounded", .wounds = 700, .isWon = true, .grade = 1, .health = 100},
        PenguinRound{.what = "Weak", .wounds = 701}, PenguinRound{.what = "Dead", .wounds = 1000},
        PenguinRound{.what = "NobodyHuntsIt", .wounds = 0, .isOver = true, .hasResult = false}),
    [](const auto& info) { return info.param.what; });

TEST_F(TowerFloors, NewcomersSeeTheBonusStage) {
    away = {9};
    Begin(kEasy, "[[226], [226]]", "", kBonusRound, "[234, 226]");
    Shoot(WaitFor(kDummy));
    RunUntil([this] { return At(8).CountHeard(MSG_SC_AI3_RIVERARIV_BONUSROUND_START_PROGRESS) == 1; });
    Run(4);
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    auto progress = Heard(At(9).Client(), MSG_SC_AI3_RIVERARIV_BONUSROUND_START_PROGRESS);
    ASSERT_EQ(progress.size(), 1u);
    EXPECT_EQ(progress[0].ReadBits(32), static_cast<std::uint32_t>(Find(kPenguin)->m_nAIIndex));
    // Four of the ten seconds have passed, so the newcomer is told that about six remain.
    EXPECT_NEAR(progress[0].ReadFloat(), 6, 0.2f);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI3_RIVERARIV_BONUSROUND_BONUSROUNDSTART_LOGINPLAYER), 1u);
    // The progress isn't sent again to those who have been there since the start.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI3_RIVERARIV_BONUSROUND_START_PROGRESS), 0u);
}

// The only level is already cleared when the bonus stage begins, yet a match that everybody leaves
// there counts as lost.
TEST_F(TowerFloors, CanBeLostInABonusStageBehindTheLastLevel) {
    Begin(kEasy, "[[226]]", "", kBonusRound, "[234, 226]");
    Shoot(WaitFor(kDummy));
    WaitFor(kPenguin);
    for (const int slot : {8, 9}) At(slot).Leave();
    EXPECT_EQ(RunToReport().m_nOutcome, 0);
}

TEST_F(TowerFloors, GoesDeeperTheHarderItIs) {
    constexpr int kFirstStage = 21;
    Begin(kEasy, "[[226]]", "");
    // Gives the five difficulties the depths 11 to 15, in the order of their stages 21 to 25.
    ASSERT_TRUE(
        RunScriptString("foreach (i, name in [\"EASY\", \"NORMAL\", \"HARD\", \"ASCETICISM\", \"NIGHTMARE\"])"
                        "getroottable()[\"AI3_RIVERARIV_MAX_ROUND_\" + name] <- 11 + i;"));
    for (int difficulty = 0; difficulty < 5; ++difficulty) {
        GetRoomInfo()->nStage = kFirstStage + difficulty;
        EXPECT_EQ(GetAI3Rule()->GetMaxRound(), 11 + difficulty);
    }
    // The stage is still the last one, with a maximum of 15. Of the counters tried, 13 is within
    // it and 14 already past.
    GetAI3Rule()->LoadRespawnData();
    for (const int counter : {13, 14}) {
        GetRoomInfo()->nAILevel = counter;
        EXPECT_EQ(GetAI3Rule()->IsPastMaxRound(), counter == 14);
    }
}

TEST_F(TowerFloors, WaysOfThePenguinAreAsScriptsSay) {
    std::string longRow;
    for (int i = 0; i < 150; ++i) longRow += std::to_string(i) + ",";
    Begin(kEasy, "[[226]]", "");
    struct Case {
        int count, known;
    };
    // A negative count gives no patterns, and one above 100 is cut to 100. The last case names far
    // more patterns than the scripts define, and loading has to bear that.
    for (const Case& scripts : {Case{-5, 0}, Case{3, 3}, Case{250, 100}}) {
        ASSERT_TRUE(RunScriptString("AI3_RiveRariv_BonusRound_MaxPattern <- " + std::to_string(scripts.count) +
                                    "; AI3_RiveRariv_BonusRound_Pattern1 <- \"4,x,-2\";"
                                    "AI3_RiveRariv_BonusRound_Pattern2 <- \"\";"
                                    "AI3_RiveRariv_BonusRound_Pattern3 <- \"" +
                                    longRow + "\";"));
        LoadBonusRoundPatterns();
        EXPECT_EQ(GetBonusRoundPatternCount(), scripts.known);
    }
    // Patterns are numbered from 1. A part that is no number is read as 0 and keeps its place, and
    // negative numbers stay as they are.
    EXPECT_EQ(*GetBonusRoundPattern(1), (std::vector{4, 0, -2}));
    // An empty pattern still counts towards the number of patterns, so whoever asks for one has to
    // expect null.
    EXPECT_EQ(GetBonusRoundPattern(2), nullptr);
    // The row has 150 numbers, of which the first 101 places are the limit.
    EXPECT_EQ(GetBonusRoundPattern(3)->size(), 101u);
}

}  // namespace
