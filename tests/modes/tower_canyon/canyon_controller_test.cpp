// What drives the canyon's monsters that think in states: their targets, their events, their leaps.
#include "ai/scripted/weapon.h"
#include "modes/tower_canyon/canyon/object_controller.h"
#include "modes/tower_canyon/defense_core.h"
#include "modes/tower_canyon/monsters/common/leaps.h"
#include "shell/math.h"
#include "tests/support/tower_match.h"

namespace {

constexpr int kFireSpeedilo = 226;

/// Has one state, which keeps what it hears.
class Thinker : public AI3DezivIdovur_ObjectController {
public:
    using AI3DezivIdovur_ObjectController::AI3DezivIdovur_ObjectController;
    // The handler notes the event and, through the comma, returns true. Both functions hold this,
    // so the object must stay where it was made; AddThinker keeps it on the heap.
    bool Init() override {
        DefineState(0, {.update = [this] { ++m_nUpdates; },
                        .event = [this](int event, int) { return m_Events.push_back(event), true; }});
        return true;
    }
    // State 0 is entered after the base class has reset itself. It must have been defined by then,
    // so Init has to run before Reset.
    void Reset() override {
        AI3DezivIdovur_ObjectController::Reset();
        FSM::ChangeState(0);
    }
    int Count(int event) const { return static_cast<int>(std::ranges::count(m_Events, event)); }

    std::vector<int> m_Events;
    int m_nUpdates = 0;
};

// Gives an ordinary monster a Thinker in place of its own controller, so that tests see which
// events the shared controller code raises without a real monster's states reacting to them.
struct CanyonMinds : TowerMatch {
    AI3ServerObject& AddThinker(const LTVector& place) {
        AI3ServerObject& monster = AddMonster("FireSpeedilo", kFireSpeedilo, place);
        monster.m_fStuckLifeTime = 0;
        auto mind = std::make_unique<Thinker>(&monster);
        mind->Init();
        mind->Reset();
        // The monster owns the controller from here on; Mind gets it back through the monster.
        monster.m_pController = std::move(mind);
        return monster;
    }
    static Thinker& Mind(const AI3ServerObject& monster) { return dynamic_cast<Thinker&>(*monster.m_pController); }
    /// A blow that lands in this moment.
    static void Strike(AI3ServerObject& monster) { monster.DelayedAttack(monster.GetCurrentWeapon()); }
};

TEST_F(CanyonMinds, HearOfTheirLandingOnceAndOfTimePassing) {
    BeginTower();
    AI3ServerObject& monster = AddThinker({0, 90, 1500});
    Run(4.3f);  // half a second later it begins to think
    EXPECT_EQ(Mind(monster).Count(kCanyonLanded), 1);
    // Of 4.3 s the first 0.5 pass before it thinks. The remaining 3.8 hold three full seconds, one
    // tick for each.
    EXPECT_EQ(Mind(monster).Count(kCanyonTick), 3);
    At(8).ShootObject(monster.m_hObject, 60000);
    ASSERT_FALSE(monster.m_bAlive);
    const int updates = Mind(monster).m_nUpdates;
    Run(1);
    EXPECT_EQ(Mind(monster).m_nUpdates, updates);
}

TEST_F(CanyonMinds, TurnOnWhoHasHurtThemEnough) {
    BeginTower();
    AI3ServerObject& monster = AddThinker({0, 90, 1500});
    At(8).ShootObject(monster.m_hObject, 20);
    EXPECT_EQ(monster.m_hTarget, At(8).Object());  // the first one, as all monsters do
    At(9).ShootObject(monster.m_hObject, 20);
    EXPECT_EQ(monster.m_hTarget, At(8).Object());
    // Damage of all shooters is added up: 20 + 20 = 40 is too little, and these 10 make 50, which
    // turns the monster to whoever dealt the last of it. The 40 that follow are again too little.
    At(9).ShootObject(monster.m_hObject, 10);
    EXPECT_EQ(monster.m_hTarget, At(9).Object());
    At(8).ShootObject(monster.m_hObject, 40);
    EXPECT_EQ(monster.m_hTarget, At(9).Object());  // the sum has begun anew
}

TEST_F(CanyonMinds, LeapNearTheNodeOfTheirRespawnPoint) {
    BeginTower("SLNode\n Pos 0 90 -500\n Index 3\n Type TwisterWayPoint\n");
    AI3ServerObject& monster = AddThinker({0, 90, 1500});
    // Lets the monster begin to think and hear of its first landing, so that the landing counted
    // at the end is that of the leap.
    Run(0.6f);
    // There is no node 4, so that request is refused. It comes first, while the monster is still
    // on the ground and can leap afterwards.
    for (const int node : {4, 3}) {
        monster.m_nSpawnNodeId = node;
        Mind(monster).m_Events.clear();
        Mind(monster).RequestWarp();
        Run(0.1f);
        EXPECT_EQ(Mind(monster).Count(node == 3 ? kCanyonWarpBegun : kCanyonWarpRefused), 1);
        EXPECT_EQ(IsLeaping(monster), node == 3);
    }
    Run(5);
    EXPECT_EQ(Mind(monster).Count(kCanyonLanded), 1);
    EXPECT_LE(VectorDistance(PlaceOf(monster), {0, 90, -500}), 300);
}

/// Cores are large: whoever can reach their edge can hurt them. A wall that stands further away is in the way.
TEST_F(CanyonMinds, StrikeAtWallCoresFromTheirEdge) {
    // The box is a wall between z = 700 and 720. It covers x = -1500, where the monster later
    // faces Hidden, but not x = 0, the line to Core.
    BeginTower(
        "AI3WallCore1\n Name Core\n Pos 0 90 1500\n"
        "box -1900 0 700  -1000 400 720\n"
        "AI3WallCore1\n Name Hidden\n Pos -1500 90 1500\n");
    const auto find = [](const char* name) {
        return LevelList<AI3DefenseCore>::Find(
            [=](const AI3DefenseCore& core) { return g_pServer->ObjectName(core.m_hObject) == name; });
    };
    AI3DefenseCore *const core = find("Core"), *const hidden = find("Hidden");
    ASSERT_TRUE(core && hidden);
    const float health = core->GetHealth(), radius = core->GetRadius();
    ASSERT_GT(health, 100);
    ASSERT_GT(radius, 100);

    AI3ServerObject& monster = AddThinker({0, 90, 0});
    // It must not walk, because the ranges below count on 1500 between it and the middle of the
    // core.
    monster.m_bHoldPosition = true;
    AIWeapon& weapon = *monster.GetCurrentWeapon();
    auto& claws = dynamic_cast<AIWeaponEx&>(weapon);
    Mind(monster).SetTarget(core->m_hObject, 0);
    EXPECT_EQ(Mind(monster).GetAttackRange(0), monster.GetFireRange(0) + radius);
    EXPECT_TRUE(Mind(monster).MayStopAtTarget());
    // Ten short of the edge, then ten beyond it. With a radius of 200, for example, the edge is
    // 1300 away: 1290 misses and 1310 hits.
    claws.m_DamageRange[0] = 1500 - radius - 10;
    Strike(monster);
    EXPECT_EQ(core->GetHealth(), health);
    claws.m_DamageRange[0] = 1500 - radius + 10;
    Strike(monster);
    EXPECT_LT(core->GetHealth(), health);

    Mind(monster).SetTarget(hidden->m_hObject, 0);
    monster.m_bHoldPosition = false;
    g_pServer->SetPosition(monster.m_hObject, {-1500, 90, 0});
    // The wall keeps it from stopping here to strike, but it must not give up its target for that.
    EXPECT_FALSE(Mind(monster).MayStopAtTarget());
    Run(0.1f);
    EXPECT_EQ(monster.m_hTarget, hidden->m_hObject);
}

}  // namespace
