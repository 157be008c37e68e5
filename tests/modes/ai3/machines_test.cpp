// The machines of the tower: a boss that flies, and the minions that it calls.
#include "modes/ai3/monsters/machine_gargoyle.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "tests/support/tower_match.h"

namespace {

enum Row { kMachineGargoyle = 223, kMachineGecko = 224, kBatteryBot = 231 };
constexpr int kHardFloor = 99;

// The three waypoints lie at height 400, to the left, behind and to the right of the model at
// height 300, which gives the flying boss places to move between.
constexpr const char* kLevel =
    "WorldModel\n Name WorldModel_Mach_Gargoyle_01\n Pos 0 300 600\n Dims 80 20 80\n"
    "WayPoint\n Name A\n Pos -1500 400 500\n PointType CargoHelicopter\n"
    "WayPoint\n Name B\n Pos 0 400 1500\n PointType CargoHelicopter\n"
    "WayPoint\n Name C\n Pos 1500 400 500\n PointType CargoHelicopter\n";

struct Machines : TowerMatch {
    // A fixed seed lets the monsters choose alike in each run, so that the animations listed below
    // turn up within the time they have.
    void SetUp() override { SeedRandom(3); }
};

TEST_F(Machines, GargoyleFightsOnNormalFloorsAndComesBackAsNew) {
    BeginTower(kLevel);
    // Short and uneven cool times, so that each skill comes up often and they don't all fall due
    // together.
    ASSERT_TRUE(
        RunScriptString("MachineGargoyle.ConEWCoolTime <- 3.0; MachineGargoyle.EWCoolTime <- 1.3;"
                        "MachineGargoyle.CallBotCoolTime <- 2.1; MachineGargoyle.CallMachineGeckoCoolTime <- 4.7;"));
    LiveTwice(
        {"MachineGargoyle",
         kMachineGargoyle,
         {"M-Rezen", "M-combo1_Claws", "M-combo2_Claws", "M-skill_01_1", "M-skill_01_2", "M-skill_01_3", "M-skill_02_2",
          "M-skill_02_3", "M-skill_03_1", "M-skill_03_2", "M-skill_03_3", "M-skill_03_4", "M-skill_05"}});
}

// Covers the animations that the test on normal floors doesn't list, those of skills 04 and 06.
// The M-skill_03 calls are listed in both, but their fourth part in the other test alone.
TEST_F(Machines, GargoyleFightsOnHardFloorsAndComesBackAsNew) {
    BeginTower(kLevel);
    // The floor counts as hard by this level, which must be set before the boss is added.
    GetRoomInfo()->nAILevel = kHardFloor;
    // Two of the skills get 30 seconds, which leaves the boss time for the eye beam and for
    // calling its minions.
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
    // The gecko is added directly here rather than called by the boss, and keeps the values of its
    // scripts.
    LiveTwice({"MachineGecko", kMachineGecko, {"M-Jump_Ready", "M-Land", "M-combo1_Claws", "M-combo2_Claws"}});
}

}  // namespace
