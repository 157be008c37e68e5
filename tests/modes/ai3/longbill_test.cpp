// The gunman of the canyon: his states, and what players do about his explosive and his gas.
#include "modes/ai3/canyon/player.h"
#include "modes/ai3/defense_core.h"
#include "modes/ai3/monsters/longbill_controller.h"
#include "modes/ai3/monsters/longbill_objects.h"
#include "protocol/longbill.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"
#include "tests/support/tower_match.h"

namespace {

using State = WesleyLongbillMind::State;
constexpr int kRow = 247, kCanyonMap = 45;

/// He comes from the far end. A wall hides the place to the left, where he turns his back to people.
constexpr const char* kLevel = R"(
box -900 0 1100  -500 300 1160
SLNode
    Pos -1500 90 1500
    Index 4500
    Type LightWayPoint
SLNode
    Pos 1500 90 1500
    Index 4501
    Type LightWayPoint
SLNode
    Pos -700 90 1460
    Index 100
    Type LightWayPoint
SLNode
    Pos 700 90 1060
    Index 101
    Type LightWayPoint
    Rotation 0 180 0
SLNode
    Pos 0 90 1800
    Index 200
    Type LightWayPoint
SLNode
    Pos 0 90 1000
    Index 300
    Type LightWayPoint
SLNode
    Pos 0 90 700
    Index 301
    Type LightWayPoint
AI3WallCore2
    Name Core
    Pos 1200 90 700
)";

struct Longbill : TowerMatch {
    void SetUp() override { SeedRandom(3); }

    AI3ServerObject& Begin(const char* script = "0", std::string_view level = kLevel) {
        BeginTower(level, kCanyonMap);
        const std::string values(script);
        EXPECT_TRUE(RunScriptString("local w = WesleyLongbill; w.PointCountLeapJump = 2; w.PointCountHide = 2;"
                                    "w.PointCountAimShooting = 1;" + values));
        AI3ServerObject& boss = AddMonster("WesleyLongbill", kRow, {0, 90, 1400});
        Run(0.6f);
        return boss;
    }
    static WesleyLongbillController& Mind(const AI3ServerObject& boss) {
        return dynamic_cast<WesleyLongbillController&>(*boss.m_pController);
    }
    static int StateOf(const AI3ServerObject& boss) { return Mind(boss).GetState(); }
    void RunUntil(const std::function<bool()>& isDone, float seconds = 60) {
        for (float time = 0; time < seconds && !isDone(); time += 0.1f) Run(0.1f);
        ASSERT_TRUE(isDone());
    }
    void RunUntilState(const AI3ServerObject& boss, int state) {
        RunUntil([&] { return StateOf(boss) == state; });
    }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }
};

TEST_F(Longbill, DoesAllThatHeCan) {
    AI3ServerObject& boss = Begin();
    std::set<int> states;
    for (int i = 0; i < 3000; ++i) {
        Run(0.1f);
        states.insert(StateOf(boss));
        for (const int slot : {8, 9}) At(slot).Character().m_nHealth = 100;
    }
    EXPECT_EQ(states, std::set<int>{});
}

}  // namespace
