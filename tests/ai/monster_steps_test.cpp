// How monsters move, by what the clients hear and where they stand then. The tests take each step themselves.

#include "ai/level/map_tables.h"
#include "ai/manager/spawn_work.h"
#include "ai/path_util.h"
#include "ai/server_object.h"
#include "host/data_files.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/object_messages.h"
#include "shell/random.h"
#include "tests/ai/monsters_fixture.h"
#include "tests/support/allocations.h"
#include "world/door.h"

namespace {

// Sets up a world whose time moves only when a test moves it. Start writes the rows and builds the
// level, Place puts one monster where a test wants it and gives it what a step needs, and Walk
// takes the steps. Place sets a speed of 300 and Walk steps by 0.1 s, so a step is 30 units, and
// many distances and tolerances below rest on that.
class MonsterSteps : public MonstersFixture {
protected:
    using MonstersFixture::MonstersFixture;

    /// Monsters with the keys from 1 on, on a floor at height 0 with a platform of 400 and a wall of 300. The next one
    /// of a key comes 6 s after a death.
    void Start(int count, int lives = 1) {
        std::string rows;
        for (int key = 1; key <= count; ++key)
            rows += Row(std::to_string(key) + " 1 10 " + std::to_string(lives) + " 2 0", 6);
        // This already starts a world, but with an empty level. Enter replaces the level and
        // starts the world again, while the rows stay in their table.
        StartMonsters(rows);
        host::Level level;
        level.boxes = {{{-5000, -20, -5000}, {5000, 0, 5000}},
                       {{2000, 0, -500}, {3000, 400, 500}},
                       {{-5000, 0, 1000}, {5000, 300, 1020}}};
        Enter(std::move(level));
    }
    void Enter(host::Level level) {
        engine.SetLevel("test", std::move(level));
        StartWorld();
        // Place looks the monsters up by key right after Enter, so the manager must have brought
        // them into play by the time it returns.
        RunManager(0.1f);
        RunFrames(2);
        RunManager(0.1f);
    }
    AIServerObject& Place(int key, const LTVector& place) {
        AIServerObject& monster = Monster(key);
        // Place is called again for a monster that comes back, so the path helper and the timers
        // are made only where they are missing.
        if (!monster.m_pPathUtil) monster.m_pPathUtil = std::make_shared<AIObjectPathUtil>();
        if (!monster.m_pTimeControllerMgr) {
            monster.m_pTimeControllerMgr = std::make_unique<TimeControllerManager>();
            for (TimeController*& timer : monster.m_pTimer) timer = monster.m_pTimeControllerMgr->CreateController();
            monster.m_pPatrolTimer = monster.m_pTimeControllerMgr->CreateController();
        }
        g_pServer->SetNextUpdate(monster.m_hObject, 0);
        g_pPhysics->SetDims(monster.m_hObject, {30, 70, 30});
        g_pServer->SetPosition(monster.m_hObject, place);
        monster.m_fMoveSpeed = 300;
        monster.m_fAnimRate = 1;
        monster.m_bCanMove = false;
        // Ground points come out this much above the surface: at 140 on the floor, at 540 on the
        // platform of 400.
        monster.m_fHoverHeight = 140;
        // The position was set without the manager, so its grid has to be told where the monster
        // stands now.
        Manager().UpdateGridCell(&monster);
        return monster;
    }
    void Walk(AIServerObject& monster, float seconds) {
        // Neither the timers nor the step are handed a time, so the frame has to move the clock
        // before them. One second makes ten rounds.
        for (float time = 0; time < seconds; time += 0.1f) {
            engine.RunFrame(0.1f);
            monster.m_pTimeControllerMgr->Update();
            monster.MoveStep();
            monster.ResendVelocity();
        }
    }
};

TEST_F(MonsterSteps, LeadAlongAPath) {
    Start(1);
    CPlayerObj& player = AddPlayer(8, 1);
    AIServerObject& monster = Place(1, {0, 140, 0});
    ASSERT_TRUE(monster.FollowPath({600, 0, 0}));
    Walk(monster, 1);
    EXPECT_NEAR(monster.GetPosition().x, 300, 1);
    EXPECT_NEAR(monster.GetPosition().y, 140, 1);
    EXPECT_EQ(CountHeard(player, MSG_SC_AI_WALL_NAVI_ROT), 1u);
    EXPECT_EQ(CountHeard(player, MSG_SC_AIPOSVELOCITY), 5u) << "every second step";
    EXPECT_FALSE(monster.m_bPathFinished);
    EXPECT_EQ(CountAllocations([&] { monster.MoveStep(); }), 0);
    Walk(monster, 1.5f);
    EXPECT_TRUE(monster.m_bPathFinished);
    // The tolerance of 31 lets it stop one step of 30 short of the goal.
    EXPECT_NEAR(monster.GetPosition().x, 600, 31);
    EXPECT_FALSE(monster.m_bMoving);
}

TEST_F(MonsterSteps, LeadRoundCratesUpTheRampAndThroughADoorThatOpens) {
    Start(1);
    const std::string arena = host::DataFiles({"sample"}).ReadText("worlds/arena.txt").value();
    Enter(host::ParseLevel(arena, "arena", LinkModule(&SetMasterDatabase, &ObjectDLLSetup).classes));
    // Has to follow Enter, because StartWorld loads the plain mesh into the same manager and would
    // replace this one.
    LoadNavigation(*g_pNavMeshManager, arena);
    const auto walkTo = [&](AIServerObject& monster, const LTVector& goal) {
        bool isReached = false;
        // FollowPath is expected to return true even for the shed behind its closed door. Arrival
        // is therefore judged by isReached and by a last position within 50 of the goal, height
        // left aside.
        EXPECT_TRUE(monster.FollowPath(goal, &isReached));
        Walk(monster, 20);
        return isReached && HorizontalDistance(monster.GetPosition(), goal) < 50;
    };
    AIServerObject& monster = Place(1, {-800, 140, -1300});
    EXPECT_TRUE(walkTo(monster, {-800, 0, -700})) << "behind the crates";
    EXPECT_TRUE(walkTo(monster, {-1420, 120, 0})) << "on the platform";
    EXPECT_NEAR(monster.GetPosition().y, 260, 5);

    const LTVector shed{-1800, 0, 1200};
    EXPECT_FALSE(walkTo(monster, shed));
    EXPECT_GT(monster.GetPosition().x, -1605);
    MessageWriter open = Pack(kObjectMessageUse);
    open.WriteBits(Door::kOpening, 8);
    g_pServer->SendToObject(open, {}, g_pServer->FindObjects("ShedDoor").at(0));
    Walk(monster, 3);
    EXPECT_TRUE(walkTo(monster, shed));
}

TEST_F(MonsterSteps, GoAroundOthersWhoStandInTheWay) {
    constexpr int kLives = 8;
    Start(2, kLives);
    Place(2, {400, 140, 0});
    SRand(1);
    int left = 0, right = 0;
    const AIServerObject* const first = &Monster(1);
    for (int life = 0; life < kLives; ++life) {
        AIServerObject& monster = Place(1, {0, 140, 0});
        // Each life gets the same object again, so a side remembered from the life before would
        // show in the counts below.
        ASSERT_EQ(&monster, first);
        ASSERT_TRUE(monster.FollowPath({800, 0, 0}));
        float low = 0, high = 0;
        for (int step = 0; step < 60 && !monster.m_bPathFinished; ++step) {
            Walk(monster, 0.1f);
            low = std::min(low, monster.GetPosition().z);
            high = std::max(high, monster.GetPosition().z);
        }
        EXPECT_TRUE(monster.m_bPathFinished);
        // Both monsters have 30 as their size to the side, so passing the other one takes about
        // the sum, 60. A walk straight through it would count for neither side.
        left += low < -60;
        right += high > 60;
        Slay(monster);
        // One second more than the respawn interval of 6.
        RunManager(7);
    }
    EXPECT_EQ(left + right, kLives);
    EXPECT_TRUE(left > 0 && right > 0) << "each life chooses its side";
}

TEST_F(MonsterSteps, StandOnTheGroundThatIsThere) {
    Start(1);
    AIServerObject& monster = Place(1, {0, 140, 0});
    struct Case {
        LTVector point;
        float height;
        bool found = true;
    };
    // The result depends on how far the ground is from the point. Up to 600 above the floor, or
    // 100 below its top, the answer is 0 + 140. At 601 the height comes back as it was, yet counts
    // as found. Inside the platform, at 390 or 300, its top gives 400 + 140. From -200 the answer
    // is 0, without the hover height. At -500, or at x 6000 beyond the floor's edge, nothing is
    // found and the height stays.
    for (const Case& one : {Case{{0, 50, 0}, 140},
                            {{0, -100, 0}, 140},
                            {{0, 600, 0}, 140},
                            {{0, 601, 0}, 601},
                            {{0, -200, 0}, 0},
                            {{2500, 390, 0}, 540},
                            {{2500, 300, 0}, 540},
                            {{0, -500, 0}, -500, false},
                            {{6000, 50, 0}, 50, false}}) {
        bool found = true;
        EXPECT_NEAR(monster.FindGroundPoint(one.point, false, &found).y, one.height, 0.1f)
            << one.point.x << ' ' << one.point.y;
        EXPECT_EQ(found, one.found) << one.point.x << ' ' << one.point.y;
    }
}

TEST_F(MonsterSteps, OfAJumpEndOnTheGround) {
    Start(1);
    CPlayerObj& player = AddPlayer(8, 1);
    AIServerObject& monster = Place(1, {0, 140, 0});
    const auto jump = [&](const LTVector& to, float rate, float degrees) {
        monster.WallNaviJump(monster.GetPosition(), to, {}, rate, degrees);
        float highest = 0;
        for (int step = 0; step < 200 && monster.m_eSpecialMove != 0; ++step) {
            engine.RunFrame(0.1f);
            monster.UpdateSpawnMovement();
            highest = std::max(highest, monster.GetPosition().y);
        }
        EXPECT_EQ(monster.m_eSpecialMove, 0);
        return highest;
    };
    // The arc has to rise above the goal's height of 300, but the landing is on the ground below
    // the goal plus the hover height.
    EXPECT_GT(jump({1000, 300, 0}, 10, 45), 300);
    EXPECT_EQ(monster.GetPosition(), (LTVector{1000, 140, 0}));
    jump({2500, 500, 0}, 10, 60);
    EXPECT_EQ(monster.GetPosition(), (LTVector{2500, 540, 0})) << "the second one lands as well";
    jump({0, 0, 0}, 10, -90);
    EXPECT_EQ(monster.GetPosition(), (LTVector{0, 140, 0}));
    const auto jumps = Heard<GAMEPROTO_SC_AIWALLNAVIJUMP>(player, MSG_SC_AI_WALL_NAVI_JUMP);
    ASSERT_EQ(jumps.size(), 3u);
    EXPECT_EQ(jumps[2].m_Jump.m_fAngle, -90) << "clients know this number";

    ForgetMessages();
    // From height 140 the goal lies 760 up, while a line at 5 degrees rises only about 87 over
    // 1000 units, so no speed gets there. The second jump has a usable angle but a rate of 0.
    jump({1000, 900, 0}, 10, 5);
    jump({1000, 0, 0}, 0, 45);
    EXPECT_EQ(CountHeard(player, MSG_SC_AI_WALL_NAVI_JUMP), 0u) << "neither would ever arrive";
}

TEST_F(MonsterSteps, HaveTheSpeedOfAllThatSlowsThem) {
    Start(1);
    AIServerObject& monster = Place(1, {});
    monster.m_fSlowFactor = 0.5f;
    EXPECT_EQ(monster.GetMoveSpeed(), 150);
    monster.SetTimedSpeedFactor(1, 0.5f);
    EXPECT_EQ(monster.GetMoveSpeed(), 75);
    // A slow factor of 0 counts as no slowing rather than as a stop, and an animation rate above 1
    // adds nothing. That leaves 300 * 0.5 from the timed factor.
    monster.m_fSlowFactor = 0;
    monster.m_fAnimRate = 1.3f;
    EXPECT_EQ(monster.GetMoveSpeed(), 150);
    monster.m_TimedSpeed.Update();
    for (int i = 0; i < 11; ++i) {
        engine.RunFrame(0.1f);
        monster.m_TimedSpeed.Update();
    }
    EXPECT_EQ(monster.GetMoveSpeed(), 300);
    monster.m_eBehaviorState = 5;
    monster.m_fMoveSpeed = 2500;
    EXPECT_EQ(monster.GetMoveSpeed(), 2000);
}

TEST_F(MonsterSteps, PatrolFromPointToPoint) {
    Start(1);
    AIServerObject& monster = Place(1, {0, 140, 0});
    const LTVector points[] = {{0, 0, 0}, {300, 0, 0}, {300, 0, 300}};
    for (int i = 0; i < 3; ++i) g_pAIRespawnPointManager->AddRespawnPoint(70 + i, {.m_vPosition = points[i]});
    monster.m_eMoveAnim = 34;
    monster.m_vecPatrolPoints = {70, 71, 72};
    // 12 steps make 360 units. The first point is where the monster stands, 300 units lead to the
    // second, and the rest already goes into z.
    Walk(monster, 1.2f);
    EXPECT_NEAR(monster.GetPosition().x, 300, 1);
    EXPECT_GT(monster.GetPosition().z, 10) << "already on the way to the last one";
    Walk(monster, 1.5f);
    EXPECT_NEAR(monster.GetPosition().z, 300, 31);
    EXPECT_TRUE(monster.m_vecPatrolPoints.empty());
}

TEST_F(MonsterSteps, FlyAlongNodesWithoutLeaps) {
    Start(1);
    AIServerObject& monster = Place(1, {0, 500, 0});
    const LTVector nodes[] = {{0, 500, 0}, {100, 500, 0}, {200, 500, 0}, {300, 500, 0}, {400, 500, 0}};
    for (int i = 0; i < 5; ++i)
        g_pAIMapNodeManager->Add(i, {.m_vPosition = nodes[i], .m_nIndex = i, .m_nNextIndex = i < 4 ? i + 1 : -1});
    monster.SetAIKind(151);
    monster.m_bMoving = true;
    float farthest = 0, longestStep = 0;
    const auto fly = [&](int start) {
        monster.m_nDestinationKey = start;
        monster.m_bCanMove = true;
        for (int step = 0; step < 200; ++step) {
            const LTVector before = monster.GetPosition();
            engine.RunFrame(0.01f);
            monster.UpdateWanderingFlight();
            farthest = std::max(farthest, monster.GetPosition().x);
            longestStep = std::max(longestStep, VectorDistance(before, monster.GetPosition()));
        }
    };
    fly(77);
    EXPECT_EQ(monster.GetPosition(), (LTVector{0, 500, 0})) << "there is no such node";
    fly(0);
    EXPECT_NEAR(farthest, 400, 10);
    // At 300 a second a frame of 0.01 s moves it about 3 units, while a leap from node to node
    // would be 100.
    EXPECT_LT(longestStep, 20);
}

TEST_F(MonsterSteps, FlyStraight) {
    Start(1);
    CPlayerObj& player = AddPlayer(8, 1);
    AIServerObject& monster = Place(1, {0, 140, 0});
    monster.StartStraightFly({0, 500, 0}, {0, 500, 400}, 1000);
    EXPECT_EQ(CountHeard(player, MSG_SC_SET_STRAIGHTFLY), 1u);
    int steps = 0;
    for (; monster.m_eSpecialMove != 0 && steps < 100; ++steps) {
        engine.RunFrame(0.1f);
        monster.UpdateSpawnMovement();
    }
    // 400 units at 1000 a second take 0.4 s, which is four frames, and the fifth ends the flight.
    EXPECT_EQ(steps, 5);
    EXPECT_NEAR(monster.GetPosition().z, 400, 1);
}

// Adds one player as the target. The tests set his position directly, so distances along z are
// exact: the monster starts at z 0 and the wall begins at 1000.
class MonsterReach : public MonsterSteps {
protected:
    MonsterReach() : MonsterSteps({"", "(WeaponClass 7) (AmmoDamage 10)"}) {}  // a blade: whoever has a gun aims

    /// A monster at the origin with a weapon, and a player.
    AIServerObject& StartWithPlayer(const LTVector& place) {
        Start(2);
        m_pPlayer = &AddPlayer(8, 1);
        g_pPhysics->SetDims(m_pPlayer->m_hObject, {30, 70, 30});
        g_pCommon->SetFlags(m_pPlayer->m_hObject, FlagWord::Main, kBody, kBody);
        g_pServer->SetPosition(m_pPlayer->m_hObject, place);
        RunFrames();  // the clients know him from then on
        AIServerObject& monster = Place(1, {0, 140, 0});
        // Far off behind the monster, so the second one is in no line of fire until a test puts it
        // there.
        Place(2, {0, 140, -4000});
        monster.m_pWeapon = &Give(*m_pPlayer, 1, 0);
        monster.m_AIData.nAttackDamage = 20;
        return monster;
    }
    static constexpr std::uint32_t kBody = kFlagVisible | kFlagSolid;
    CPlayerObj* m_pPlayer = nullptr;
};

TEST_F(MonsterReach, EndsAtWallsButNotAtOtherMonsters) {
    AIServerObject& monster = StartWithPlayer({0, 140, 900});
    const float range = 2000;
    const auto canHit = [&](const LTVector& place, float accuracy) {
        g_pServer->SetPosition(m_pPlayer->m_hObject, place);
        return monster.CanHitTarget(m_pPlayer->m_hObject, {.range = &range, .accuracy = accuracy});
    };
    EXPECT_TRUE(canHit({0, 140, 900}, 1));
    EXPECT_FALSE(canHit({0, 140, 900}, 0));
    EXPECT_TRUE(canHit({0, 140, 199}, 0)) << "so near it can't miss";
    EXPECT_FALSE(canHit({0, 140, 1100}, 1)) << "behind the wall";
    EXPECT_FALSE(canHit({2100, 140, 0}, 1)) << "out of reach";
    g_pServer->SetPosition(monster.m_hObject, {0, 140, 920});
    EXPECT_TRUE(canHit({0, 140, 1100}, 1)) << "so near no wall helps";
    g_pServer->SetPosition(monster.m_hObject, {0, 140, 0});
    Place(2, {0, 140, 500});
    EXPECT_TRUE(canHit({0, 140, 900}, 1));
}

TEST_F(MonsterReach, HurtsWhoIsThere) {
    AIServerObject& monster = StartWithPlayer({0, 140, 150});
    monster.m_listPlayerInfo = {{.hCharacter = m_pPlayer->m_hObject}};
    AITargetRecord target;
    EXPECT_FALSE(monster.AttackHitTest(target, 0, 0, 0, 2));
    target.Set(kAITargetCharacter, m_pPlayer->m_hObject);
    const int health = m_pPlayer->m_nHealth;
    EXPECT_TRUE(monster.AttackHitTest(target, 0, 0, 0, 2));
    EXPECT_EQ(m_pPlayer->m_nHealth, health - 20);
    monster.SetFacingVector({0, 0, -1});
    // True tells that the attack was carried out, not that it hurt someone, so each call is
    // followed by a look at his health.
    EXPECT_TRUE(monster.AttackHitTest(target, 0, 1, 0, 2));
    EXPECT_EQ(m_pPlayer->m_nHealth, health - 20) << "he stands behind it";
    monster.SetFacingVector({0, 0, 1});
    EXPECT_TRUE(monster.AttackHitTest(target, 0, 1, 0, 2));
    EXPECT_EQ(m_pPlayer->m_nHealth, health - 40);
    g_pServer->SetPosition(m_pPlayer->m_hObject, {0, 140, 300});
    // He stands 300 away, so a reach of 250 falls short and 400 gets him. The calls above gave 0
    // and still hit at 150.
    EXPECT_TRUE(monster.AttackHitTest(target, 250, 1, 0, 2));
    EXPECT_EQ(m_pPlayer->m_nHealth, health - 40) << "that blow is too short";
    EXPECT_TRUE(monster.AttackHitTest(target, 400, 1, 0, 2));
    EXPECT_EQ(m_pPlayer->m_nHealth, health - 60);

    monster.SetAttackStance(true, 3, 700, 0);
    const auto pass = [&](float distance) {
        g_pServer->SetPosition(m_pPlayer->m_hObject, {0, 140, distance});
        // 31 frames are 3.1 s, so the wait of 3 s set above is over before each pass. Of the two
        // updates that follow, only one may hurt.
        for (int i = 0; i < 31; ++i) engine.RunFrame(0.1f);
        const int before = m_pPlayer->m_nHealth;
        monster.UpdateProximityAttack();
        monster.UpdateProximityAttack();
        return before - m_pPlayer->m_nHealth;
    };
    pass(5000);
    EXPECT_EQ(pass(700), 0);
    EXPECT_EQ(pass(699), 20) << "once in three seconds";
}

TEST_F(MonsterReach, OfWallsIsTheSafestZone) {
    AIServerObject& monster = StartWithPlayer({0, 140, 0});
    // -1 stands for no zone. The search flag alone isn't enough: m_bWallNavi has to be set too,
    // and then there must be zones to choose from.
    monster.m_nSearchFlag = 4;
    EXPECT_EQ(monster.ChooseZone(), -1) << "it hunts";
    monster.m_bWallNavi = true;
    EXPECT_EQ(monster.ChooseZone(), -1) << "the level has none";
    Manager().SetDodgeZonePoint(3, {1000, 0, 0}, false);
    Manager().SetDodgeZonePoint(7, {4000, 0, 0}, false);
    Manager().SetDodgeZonePoint(9, {2000, 0, 0}, false);
    EXPECT_EQ(monster.ChooseZone(), 7) << "far from everybody";
    // Weight counts against a zone: 7 loses although it is the farthest, and 9 at 2000 still beats
    // 3 at 1000.
    Manager().m_pWork->m_aDodgeZones[7].weight = 5;
    EXPECT_EQ(monster.ChooseZone(), 9);
}

}  // namespace
