// The machines of the tower: a boss that flies, and the minions that it calls.
#include "ai/kinds.h"
#include "character/damage.h"
#include "modes/tower_canyon/monsters/machine_gargoyle.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "tests/support/tower_match.h"

#include <set>
#include <string>
#include <utility>
#include <vector>

namespace {

// AddMonster takes this row, and HeardSteps() expects it in the first 32 bits of each skill
// notice.
enum Row { kMachineGargoyle = 223 };
// Goes into nAILevel after BeginTower. The tests that wait for the eye beam set it.
constexpr int kHardFloor = 99;

// The box is the gargoyle's perch: the test with the bots finds it at (0, 620, 600), 120 above
// this Pos. The three CargoHelicopter points are where geckos leap to, so at most three of them
// can sit at once, each on its own.
constexpr const char* kLevel =
    "WorldModel\n Name WorldModel_Mach_Gargoyle_01\n Pos 0 500 600\n Dims 80 20 80\n"
    "WayPoint\n Name A\n Pos -1500 400 500\n PointType CargoHelicopter\n"
    "WayPoint\n Name B\n Pos 0 400 1500\n PointType CargoHelicopter\n"
    "WayPoint\n Name C\n Pos 1500 400 500\n PointType CargoHelicopter\n";

// Shared by the tests of the gargoyle, the gecko and the battery bot. A test begins the tower,
// sets script values, adds a monster and lets time run; it then judges by the notices player 8 has
// heard, by the living monsters and by the health of players 8 and 9.
struct Machines : TowerMatch {
    // With a fixed seed the draws for skills, targets and landing places repeat from run to run.
    void SetUp() override { SeedRandom(3); }

    /// What clients hear of the gargoyle's skills, from behind the name of the step.
    std::vector<MessageReader> HeardSteps(std::string_view step) const {
        std::vector<MessageReader> steps;
        // Taken by value, as each read moves the reader on. A reader that is kept stands right
        // behind the step's name, so a caller begins with the step's own fields.
        for (MessageReader notice : Heard(At(8).Client(), MSG_SC_AI3MODE_AI_SKILL_INFO)) {
            EXPECT_EQ(notice.ReadBits(32), kMachineGargoyle);
            // Not compared, but it has to be read to get to the bit behind it.
            notice.ReadBits(32);
            // The bit says whether a name follows. The order of the conditions matters: the string
            // is read only behind a 1, and a notice with a 0 is passed over.
            if (notice.ReadBits(1) == 1 && notice.ReadString(32) == step) steps.push_back(notice);
        }
        return steps;
    }
    /// It doesn't go anywhere, and uses only the skill with that cool time.
    MachineGargoyle& AddGargoyle(const std::string& skill, const LTVector& place = {-500, 90, 1400}) {
        // A cool time of 0 switches a skill off, so all five are cleared first. The script is
        // changed before the monster is added, so the values hold from its first frame.
        for (const char* const other : {"ConEW", "EW", "CallBot", "CallMachineGecko", "EyeBeam"})
            RunScriptString(std::string("MachineGargoyle.") + other + "CoolTime <- 0.0;");
        // Has to come after the loop, which would clear it again. For "EW" this leaves EWCoolTime
        // at 1.0 and the other four at 0.0.
        RunScriptString("MachineGargoyle." + skill + "CoolTime <- 1.0;");
        // The cast to a reference throws if the row gives another class, so a wrong row ends the
        // test here.
        auto& gargoyle = dynamic_cast<MachineGargoyle&>(AddMonster("MachineGargoyle", kMachineGargoyle, place));
        gargoyle.m_fMoveSpeed = 1;
        return gargoyle;
    }
    // Goes through the manager's whole map; the cast drops objects of other classes, and the dead
    // are left out. The list is true only for the moment of the call and owns nothing, so ask
    // again after time has run.
    static std::vector<AI3ServerObject*> Living(int row) {
        std::vector<AI3ServerObject*> found;
        for (const auto& [index, object] : GetAI3Manager()->m_mapAIObjects)
            if (auto* const monster = dynamic_cast<AI3ServerObject*>(object); monster && monster->m_bAlive)
                if (monster->m_nKindId == row) found.push_back(monster);
        return found;
    }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }
};

// M-skill_04 and M-skill_06 are missing from this list on purpose of the floor: they are named in
// the next test, which sets nAILevel to 99.
TEST_F(Machines, GargoyleFightsOnNormalFloorsAndComesBackAsNew) {
    BeginTower(kLevel);
    ASSERT_TRUE(
        RunScriptString("MachineGargoyle.ConEWCoolTime <- 3.0; MachineGargoyle.EWCoolTime <- 1.3;"
                        "MachineGargoyle.CallBotCoolTime <- 2.1; MachineGargoyle.CallMachineGeckoCoolTime <- 4.7;"));
    LiveTwice(
        {"MachineGargoyle",
         kMachineGargoyle,
         {"M-Rezen", "M-combo1_Claws", "M-combo2_Claws", "M-skill_01_1", "M-skill_01_2", "M-skill_01_3", "M-skill_02_2",
          "M-skill_02_3", "M-skill_03_1", "M-skill_03_2", "M-skill_03_3", "M-skill_03_4", "M-skill_05"}});
}

TEST_F(Machines, GargoyleFightsOnHardFloorsAndComesBackAsNew) {
    BeginTower(kLevel);
    GetRoomInfo()->nAILevel = kHardFloor;
    // With 30.0 for both wave skills, against 2.1 for the bots and 1.3 for the beam, nearly the
    // whole fight is left to the latter two.
    ASSERT_TRUE(
        RunScriptString("MachineGargoyle.ConEWCoolTime <- 30.0; MachineGargoyle.EWCoolTime <- 30.0;"
                        "MachineGargoyle.CallBotCoolTime <- 2.1; MachineGargoyle.EyeBeamCoolTime <- 1.3;"
                        "MachineGargoyle.EyeBeamRange <- 0;"));
    LiveTwice({"MachineGargoyle",
               kMachineGargoyle,
               {"M-skill_03_1", "M-skill_03_2", "M-skill_03_3", "M-skill_04_1", "M-skill_04_2", "M-skill_06_1",
                "M-skill_06_2", "M-skill_06_3"}});
}

TEST_F(Machines, GeckoFightsAndComesBackAsNew) {
    BeginTower(kLevel);
    LiveTwice({"MachineGecko", kGeckoKind, {"M-Jump_Ready", "M-Land", "M-combo1_Claws", "M-combo2_Claws"}});
}

TEST_F(Machines, GeckoFightsFromTheFloorWhereThereIsNothingToLeapTo) {
    // Without kLevel there is no CargoHelicopter point, so M-Jump_Ready and M-Land, which the test
    // above names, can't be asked for here.
    BeginTower();
    LiveTwice({"MachineGecko", kGeckoKind, {"M-combo1_Claws", "M-combo2_Claws"}});
}

TEST_F(Machines, EachWaveOfTheGargoyleHitsOnce) {
    BeginTower(kLevel);
    const MachineGargoyle& gargoyle = AddGargoyle("ConEW");
    // Kept from before the waves: its height is what tells a high wave from a low one below.
    const LTVector place = PlaceOf(gargoyle);
    // One ConEW makes three EnergyWaveFire steps, so this is the moment when the last wave of the
    // first series has left.
    RunUntil([&] { return HeardSteps("EnergyWaveFire").size() == 3; });
    MessageReader charge = HeardSteps("EnergyWaveCharge").front();
    EXPECT_EQ(charge.ReadBits(1), 1u);  // a series
    EXPECT_EQ(charge.ReadBits(1), 0u);  // the first one
    for (MessageReader wave : HeardSteps("EnergyWaveFire")) {
        // The reads must follow the order of the fields: direction, position, then 16 bits. The
        // gargoyle stands at z 1400 and the players at lower z, hence -1.
        EXPECT_NEAR(wave.ReadDirection().z, -1, 0.01f);
        const bool isHigh = wave.ReadPosition().y > place.y;
        EXPECT_EQ(wave.ReadBits(16), isHigh ? 1500u : 1200u);
    }
    // Gives the last wave the time to reach the players. Player 8 then has lost 100 - 40 = 60 to
    // the series; a wave that hit him again on its way would take him below 40.
    Run(2);
    EXPECT_EQ(Health(8), 40);
    EXPECT_EQ(Health(9), 100);
}

TEST_F(Machines, GargoyleGetsOverItsWavesWhenTheServerStalls) {
    BeginTower(kLevel);
    const MachineGargoyle& gargoyle = AddGargoyle("ConEW");
    RunUntil([&] { return gargoyle.IsSkillActive(); });
    // Nine frames of a whole second each, so that the times of several waves pass within a single
    // frame.
    for (int i = 0; i < 9; ++i) engine.RunFrame(1);
    // The test has no EXPECT of its own. It rests on this wait: the skill must end within the
    // limit of 10.
    RunUntil([&] { return !gargoyle.IsSkillActive(); }, 10);
}

TEST_F(Machines, GargoyleCallsBotsAndIsToughOnItsPerch) {
    BeginTower(kLevel);
    MachineGargoyle& gargoyle = AddGargoyle("CallBot");
    // Gives the health that one and the same shot takes. What 100 comes to after the monster's own
    // rates doesn't matter, since the results are only compared with each other.
    const auto hurt = [&] {
        const int health = gargoyle.m_nHealth;
        At(8).ShootObject(gargoyle.m_hObject, 100);
        return health - gargoyle.m_nHealth;
    };
    const int usual = hurt();
    // The comparison is exact, so the wait ends when it sits on the perch and not while it flies
    // there.
    RunUntil([&] { return PlaceOf(gargoyle) == LTVector{0, 620, 600}; });
    // Whole numbers, with the multiplication first: a usual loss of 75 gives 225 / 10 = 22. On the
    // perch it takes three tenths.
    EXPECT_EQ(hurt(), usual * 3 / 10);
    // From the moment the flag is up, shots hurt as usual again, though the skill isn't over.
    RunUntil([&] { return gargoyle.m_bStateFlag; });
    EXPECT_EQ(hurt(), usual);
    // When the flag drops it is back on the ground, 1000 away from the perch as seen from above.
    RunUntil([&] { return !gargoyle.m_bStateFlag; });
    EXPECT_NEAR(PlaceOf(gargoyle).y, 98, 1);
    EXPECT_NEAR(HorizontalDistance(PlaceOf(gargoyle), {0, 0, 600}), 1000, 5);
    RunUntil([&] { return Living(kBatteryBotKind).size() == 2; }, 3);
    for (const AI3ServerObject* const bot : Living(kBatteryBotKind)) EXPECT_FALSE(bot->m_bScoreDamage);
}

// The two that the gargoyle calls and the one the test adds make up the maximum of 3, so it must
// count geckos that it hasn't called itself.
TEST_F(Machines, GargoyleCallsOnlySoManyGeckosAndEachHasAPlaceOfItsOwn) {
    BeginTower(kLevel);
    ASSERT_TRUE(RunScriptString("MachineGargoyle.CallMachineGeckoMax <- 3; MachineGecko.JumpInterval <- 1.0;"));
    AddGargoyle("CallMachineGecko");
    // The third is added only once both are there; added earlier, it would take the place of a
    // called one.
    RunUntil([&] { return Living(kGeckoKind).size() == 2; });
    AddMonster("MachineGecko", kGeckoKind, {0, 90, 1000});
    std::set<std::pair<float, float>> places;
    // 200 steps of 0.1 are 20 seconds. With a JumpInterval of 1.0 each gecko leaps many times, and
    // the count has to be 3 after every step.
    for (int i = 0; i < 200; ++i) {
        Run(0.1f);
        const std::vector<AI3ServerObject*> geckos = Living(kGeckoKind);
        ASSERT_EQ(geckos.size(), 3u);
        // Places taken at this moment. Geckos with m_bHoldPosition set are in the air and don't
        // count. An insert that fails means that two sit on the same point.
        std::set<std::pair<float, float>> present;
        for (const AI3ServerObject* const gecko : geckos)
            if (!gecko->m_bHoldPosition) EXPECT_TRUE(present.insert({PlaceOf(*gecko).x, PlaceOf(*gecko).z}).second);
        // Moves over only the places not seen before. Positions can be compared exactly because a
        // gecko sits right on its point, so 20 seconds of leaping add up to the three points of
        // kLevel.
        places.merge(present);
    }
    EXPECT_EQ(places.size(), 3u);
}

TEST_F(Machines, EyeBeamRunsAfterItsTarget) {
    BeginTower(kLevel);
    GetRoomInfo()->nAILevel = kHardFloor;
    ASSERT_TRUE(RunScriptString("MachineGargoyle.EyeBeamTargetSpeed <- 2000.0;"));
    // Puts the two players apart, so that a beam on one can't hurt the other.
    At(9).StandAt({-500, 0, -1500});
    AddGargoyle("EyeBeam", {0, 90, 700});
    RunUntil([&] { return !HeardSteps("EyeBeamReady").empty(); });
    MessageReader ready = HeardSteps("EyeBeamReady").front();
    // Only read to get to the speed and the target behind it.
    ready.ReadPosition();
    EXPECT_EQ(ready.ReadBits(16), 2000u);
    // Either player may be drawn, so the notice decides whom the test moves.
    MatchClient& target = ready.ReadObject() == At(8).Character().m_hObject ? At(8) : At(9);
    // He moves after the beam has been announced. A beam that kept its first aim would miss the
    // 100 allowed below.
    target.StandAt({1000, 0, -800});
    RunUntil([&] { return !HeardSteps("EyeBeamFire").empty(); });
    EXPECT_LT(HorizontalDistance(HeardSteps("EyeBeamFire").front().ReadPosition(), {1000, 0, -800}), 100);
    EXPECT_EQ(target.Character().m_nHealth, 60);
    // The target has lost 40, and 200 - 40 = 160 for both shows that the other one has lost
    // nothing.
    EXPECT_EQ(Health(8) + Health(9), 160);
}

TEST_F(Machines, EyeBeamStaysWhereItsTargetHasDied) {
    constexpr LTVector kPlace{1500, 0, -1500};
    BeginTower(kLevel);
    GetRoomInfo()->nAILevel = kHardFloor;
    ASSERT_TRUE(RunScriptString("MachineGargoyle.EyeBeamTargetSpeed <- 9000.0;"));
    // Leaves player 8 as the only one to aim at.
    At(9).Leave();
    At(8).StandAt(kPlace);
    AddGargoyle("EyeBeam", {0, 90, 700});
    RunUntil([&] { return !HeardSteps("EyeBeamReady").empty(); });
    // Enough for the beam to get to him: even from the gargoyle itself it is 1500 by 2200, about
    // 2660, which takes 0.3 seconds at 9000.
    Run(0.4f);
    DamageStruct{.m_fDamageAmount = 100000}.Send({}, At(8).Character().m_hObject, true);
    // He is to come back almost at once, while the beam still runs. It has to stay by kPlace and
    // not follow him to where he reappears.
    g_pRoundMgr->SetTimeToRespawn(8, 9, CRoundMgr::kRespawnTimeNano);
    RunUntil([&] { return !HeardSteps("EyeBeamFire").empty(); });
    EXPECT_LT(HorizontalDistance(HeardSteps("EyeBeamFire").front().ReadPosition(), kPlace), 200);
}

TEST_F(Machines, GeckoLeapsWhenItIsHurt) {
    BeginTower(
        "WayPoint\n Name A\n Pos 0 400 1500\n PointType CargoHelicopter\n"
        "WayPoint\n Name B\n Pos 900 400 1500\n PointType CargoHelicopter\n");
    // The long interval keeps it from leaping by itself, so a leap after the first one comes from
    // the shots.
    ASSERT_TRUE(RunScriptString("MachineGecko.JumpInterval <- 100.0; MachineGecko.Jump <- 100.0;"));
    const AI3ServerObject& gecko = AddMonster("MachineGecko", kGeckoKind, {-500, 90, 1400});
    RunUntil([&] { return !gecko.m_bHoldPosition; });
    // A sitting gecko is 80 below its way point, here 400 - 80.
    EXPECT_EQ(PlaceOf(gecko).y, 320);
    const float x = PlaceOf(gecko).x;
    // A small hit must not drive it off; the stronger ones in the loop may.
    At(8).ShootObject(gecko.m_hObject, 10);
    Run(1);
    EXPECT_EQ(PlaceOf(gecko).x, x);
    for (int i = 0; i < 20 && PlaceOf(gecko).x == x; ++i) {  // its own place may be drawn again
        At(8).ShootObject(gecko.m_hObject, 21);
        Run(2);
    }
    EXPECT_TRUE(gecko.m_bAlive);
    // The points are at x 0 and 900, so 900 - x is the other one, whichever it sat on.
    EXPECT_EQ(PlaceOf(gecko).x, 900 - x);
}

TEST_F(Machines, HitsInTheAirDontPutOffTheNextLeap) {
    BeginTower(
        "WayPoint\n Name A\n Pos -1500 400 1500\n PointType CargoHelicopter\n"
        "WayPoint\n Name B\n Pos 1500 400 1500\n PointType CargoHelicopter\n");
    // The points are 3000 apart, so a leap at this speed takes about 3 seconds, which leaves room
    // for many hits in the air.
    ASSERT_TRUE(
        RunScriptString("MachineGecko.JumpInterval <- 5.0; MachineGecko.JumpSpeed <- 6.0; MachineGecko.Jump <- 100.0;"
                        "MachineGecko.JumpDamage <- 0.0;"));
    const AI3ServerObject& gecko = AddMonster("MachineGecko", kGeckoKind, {-1500, 90, 1400});
    RunUntil([&] { return !gecko.m_bHoldPosition; });
    // Waits for the start of a leap from one point to the other; the first leap came from the
    // ground.
    RunUntil([&] { return gecko.m_bHoldPosition; });
    float time = 0;
    for (; gecko.m_bHoldPosition && time < 10; time += 0.1f) {
        At(8).ShootObject(gecko.m_hObject, 1);
        Run(0.1f);
    }
    EXPECT_NEAR(time, 3, 0.3f);
    for (; !gecko.m_bHoldPosition && time < 10; time += 0.1f) Run(0.1f);
    // The time counts from the take-off. An interval of 5 that runs on during the flight ends near
    // 5. If the last hit, shortly before 3, began it anew, it would end near 8.
    EXPECT_LT(time, 7);
}

TEST_F(Machines, BatteryBotPowersWhatASwitchDrives) {
    BeginTower(
        "DamageSite\n Name Fire\n Pos 500 100 0\n Dimension 300 100 300\n DamagePerUpdate 5\n UpdateInterval 0.5\n"
        "Trigger\n Name Trigger0\n Pos -1000 150 -1000\n Dims 9 9 9\n LinkTriggerObj Fire\n"
        "WayPoint\n Name A\n Pos -500 50 1500\nWayPoint\n Name B\n Pos -1000 50 -800\n"
        "WayPoint\n Name C\n Pos -1000 50 1000\nWayPoint\n Name D\n Pos 0 0 0\n");
    // The fire burns for 2.2 seconds and takes 5 every 0.5, so about four or five times. The
    // bounds of 75 and 85 allow for three to five.
    ASSERT_TRUE(RunScriptString("BatteryBot.TriggerTime <- 2.2;"));
    const AI3ServerObject& bot = AddMonster("BatteryBot", kBatteryBotKind, {-500, 90, 1000});
    bool hasComeBy = false;
    RunUntil([&] {
        // Has to remember, as the condition is asked again and again and the bot passes point C
        // long before it dies beside the switch.
        hasComeBy |= HorizontalDistance(PlaceOf(bot), {-1000, 0, 1000}) < 150;
        return !bot.m_bAlive;
    });
    EXPECT_TRUE(hasComeBy);
    EXPECT_LT(HorizontalDistance(PlaceOf(bot), {-1000, 0, -800}), 151);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_EVENT_START_EFFECT), 2u);
    // Well over the 2.2 seconds, so the fire has gone out and the losses are final.
    Run(5);
    EXPECT_EQ(Health(8), 100);
    EXPECT_LE(Health(9), 85);
    EXPECT_GE(Health(9), 75);

    const AI3ServerObject& second = AddMonster("BatteryBot", kBatteryBotKind, {-500, 90, 1000});
    Run(1);
    constexpr int kShocker = 1265;  // only slows it down
    // 500 from this weapon leave it alive, while the single point of an ordinary shot below kills
    // it: what counts is the weapon and not the amount.
    DamageStruct{.m_fDamageAmount = 500, .m_tWeaponType = kShocker}.Send(At(8).Character().m_hObject, second.m_hObject);
    EXPECT_TRUE(second.m_bAlive);
    At(8).ShootObject(second.m_hObject, 1);
    EXPECT_FALSE(second.m_bAlive);
}

TEST_F(Machines, BatteryBotComesBackAsNew) {
    BeginTower("WayPoint\n Name A\n Pos -500 50 1500\nWayPoint\n Name B\n Pos -1000 50 -800\n");
    LiveTwice({"BatteryBot", kBatteryBotKind, {}, {}, false});
}

TEST_F(Machines, BatteryBotWaitsBesideItsSwitchWhileItIsProtected) {
    BeginTower(
        "Trigger\n Name Trigger0\n Pos -500 150 1000\n Dims 9 9 9\n"
        "WayPoint\n Name A\n Pos 1500 50 -1500\nWayPoint\n Name B\n Pos -500 50 1000\n"
        "WayPoint\n Name C\n Pos 1500 50 1000\nWayPoint\n Name D\n Pos 0 0 0\n");
    AI3ServerObject& bot = AddMonster("BatteryBot", kBatteryBotKind, {-500, 90, 1000});
    // The guard is a timer of the bot's own manager, in milliseconds: 3000 is still running after
    // 2.5 seconds and over after 3.5. The bot stands on point B, beside the switch, from the
    // start, so nothing but the guard delays its end.
    bot.m_pSpawnGuardTimer = bot.m_pTimeControllerMgr->CreateController();
    bot.m_pSpawnGuardTimer->Start(3000);
    Run(2.5f);
    EXPECT_TRUE(bot.m_bAlive);
    Run(1);
    EXPECT_FALSE(bot.m_bAlive);
}

}  // namespace
