// Skills of the bear, its weapons and the phoenix. Most of them only need a monster.

#include "ai/skills/phoenix_tornado.h"
#include "data/host_tables.h"
#include "player/carry.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "script/script_host.h"
#include "tests/ai/skills/skills_fixture.h"

namespace {

// The skills read these globals when they are used. The damages all differ, so lost health shows
// which skill caused it. Times are in milliseconds, and ranges and sizes in engine units. A
// FrontRange of 200 makes the bear land at 800 when its victim stands at 1000.
constexpr const char* kScripts =
    "Arena_BigBear_Ambush_Speed <- 10; Arena_BigBear_Ambush_Angle <- 45; Arena_BigBear_Ambush_FrontRange <- 200;"
    "Arena_BigBear_Ambush_Size <- 300; Arena_BigBear_Ambush_Damage <- 11;"
    "Arena_BigBear_Roar_Damage <- 12; Arena_BigBear_Roar_Hit_Size <- 1200; Arena_BigBear_Roar_ChargeTime <- 500;"
    "Arena_BigBear_Roar_HitDelayTime <- 200;"
    "Arena_BigBear_Cannon_Boom_Damage <- 13; Arena_BigBear_Cannon_Boom_Size <- 100;"
    "Arena_BigBear_Cannon_Fire_Speed <- 10; Arena_BigBear_Cannon_Fire_Angle <- 45;"
    "Arena_BigBear_Cannon_Boom_FireStayTime <- 500;"
    "Arena_BigBear_Gatling_FireTime <- 1500; Arena_BigBear_Gatling_MoveSpeed <- 1;"
    "Arena_BigBear_Gatling_BulletZoneDamage <- 7; Arena_BigBear_Gatling_BulletZoneRange <- 150;"
    "Arena_BigBear_Gatling_BulletZoneGapTime <- 500; Arena_BigBear_Gatling_MoveStartStayTime <- 300;"
    "Arena_BigBear_Launcher_TargetCount <- 100; Arena_BigBear_Launcher_Range <- 100;"
    "Arena_BigBear_Launcher_Damage <- 15; Arena_BigBear_Launcher_Fire_StayTime <- 200;"
    "Arena_BigBear_Launcher_TargetTime_Min <- 100; Arena_BigBear_Launcher_TargetTime_Max <- 900;"
    "Arena_BigBear_Launcher_FlyTime_Min <- 300; Arena_BigBear_Launcher_FlyTime_Max <- 600;"
    "AI_BossPhoenixBreath_BreathTime <- 1500; AI_BossPhoenixBreath_ChaseSpeed <- 1;"
    "AI_BossPhoenixBreath_MagmaDamage <- 8; AI_BossPhoenixBreath_MagmaRange <- 150;"
    "AI_BossPhoenixBreath_MagmaLifeTime <- 2000; AI_BossPhoenixBreath_MagmaGapTime <- 500;"
    "AI_BossPhoenixFeather_Range <- 100; AI_BossPhoenixFeather_Damage <- 16;"
    "AI_BossPhoenixFeather_TargetTime <- 100; AI_BossPhoenixFeather_FlyTime <- 100;"
    "AI_BossPhoenixFeather_WarningTime <- 100;"
    "AI_BossPhoenixTornado_Speed <- 1.5; AI_BossPhoenixTornado_Range <- 150; AI_BossPhoenixTornado_FlyTime <- 3000;"
    "AI_BossPhoenixTornado_ActivateTime <- 2000; AI_BossPhoenixTornado_Damage <- 20;";

struct ArenaSkills : SkillsFixture {
    using SkillsFixture::SkillsFixture;

    /// The player stands on the nodes 0 to 12 and on node 20.
    void StartArena() {
        // The places have to be complete before Start reads them. The other nodes are far away in
        // a corner, so what happens there can't hurt the player.
        for (int node = 0; node < 34; ++node)
            m_sPlaces += "SLNode\n    Name N" + std::to_string(node) + "\n    Index " + std::to_string(node) +
                         "\n    Pos " + (node < 13 || node == 20 ? "1000 70 0" : "-1500 70 -1500") + "\n";
        Start("1 2 1000 0\n");
        ASSERT_TRUE(RunScriptString(kScripts));
    }
    bool Use(int type) {
        // The table is written anew with a single row, so the monster has just this skill. Health
        // and messages are reset as well, and a loop over several types can judge each one by
        // itself. The player must exist, since his health is written here.
        SetTable(kSkillTable, kSkillColumns + ("1 " + std::to_string(type) + " 9000 1000 0 0 0 0 0 0 Begin Run " +
                                               "RunUntilTheVeryEnd\n"));
        Prepare(*monster);
        player->m_nHealth = 100;
        ForgetMessages();
        return monster->UseSkill(monster->m_pSkillList->GetSkill(static_cast<std::uint32_t>(type)));
    }
};

TEST_F(ArenaSkills, HurtWhomTheyReach) {
    StartArena();
    // What the launcher should send: phase 1 once, then phases 2 and 4 for each of its 21 shots.
    std::vector<int> salvo{1};
    salvo.insert(salvo.end(), 21, 2);
    salvo.insert(salvo.end(), 21, 4);
    struct Case {
        SkillType type;
        int damage, mostHits;
        std::vector<int> phases;
    };
    // A hit has to take exactly the skill's damage, and mostHits limits how often it may come. The
    // gatling's zones, for example, may take 7 to 42. Even that leaves the player alive, so no
    // death disturbs the phases.
    for (const Case& one : {Case{kSkillBigBearAmbush, 11, 1, {1, 2, 3, 4}},
                            {kSkillBigBearRoar, 12, 1, {4, 6}},
                            {kSkillBigBearCannon, 13, 1, {2, 3, 4}},
                            {kSkillBigBearGatling, 7, 6, {2, 3, 0}},
                            {kSkillBigBearLauncher, 15, 1, salvo},
                            {kSkillBossPhoenixBreath, 8, 5, {2, 3, 0}},
                            {kSkillBossPhoenixFeather, 16, 1, {1, 2, 4}}}) {
        SCOPED_TRACE(one.type);
        ASSERT_TRUE(Use(one.type));
        EXPECT_LT(RunToEnd(), 12);
        std::vector<int> phases = GetPhases();
        // The launcher's shots overlap, so phases 2 and 4 can come mixed. Sorting leaves only
        // their numbers to compare. For the other skills the order counts.
        if (one.type == kSkillBigBearLauncher) std::ranges::sort(phases);
        EXPECT_EQ(phases, one.phases);
        const int lost = 100 - player->m_nHealth;
        EXPECT_GE(lost, one.damage);
        EXPECT_LE(lost, one.damage * one.mostHits);
        EXPECT_EQ(lost % one.damage, 0);
        EXPECT_FALSE(monster->m_pCurrentSkill);
    }
}

TEST_F(ArenaSkills, LandInFrontOfTheFarthest) {
    StartArena();
    CPlayerObj& nearer = AddPlayer(9, 1);
    g_pServer->SetPosition(nearer.m_hObject, {-500, 70, 0});
    // Aims at the player at 1000 and not at the one at -500. Landing 200 before him, at 800, it
    // reaches him with its size of 300, while the other is 1300 away.
    ASSERT_TRUE(Use(kSkillBigBearAmbush));
    RunToEnd();
    const auto leaps = Heard<GAMEPROTO_SC_PHOENIX_TARGETINFO>(*player, MSG_SC_PHOENIX_TARGETINFO);
    ASSERT_EQ(leaps.size(), 1u);
    EXPECT_NEAR(leaps[0].m_vPosition.x, 800, 1);
    EXPECT_NEAR(monster->GetPosition().x, 800, 20);
    EXPECT_EQ(nearer.m_nHealth, 100);
}

TEST_F(ArenaSkills, DontFollowWhoRunsFromAShell) {
    StartArena();
    ASSERT_TRUE(Use(kSkillBigBearCannon));
    Run(1);
    // The shell is meant for the place where he stood. 500 to the side is well beyond its size of
    // 100, so he is hurt only if it follows him.
    g_pServer->SetPosition(player->m_hObject, {1000, 70, 500});
    RunToEnd();
    EXPECT_EQ(player->m_nHealth, 100);
}

TEST_F(ArenaSkills, EndWhenTheirVictimLeaves) {
    StartArena();
    for (const SkillType type :
         {kSkillBigBearAmbush, kSkillBigBearCannon, kSkillBigBearGatling, kSkillBossPhoenixBreath}) {
        SCOPED_TRACE(type);
        ASSERT_TRUE(Use(type));
        Run(0.2f);
        // The victim goes while the skill is running. It has to notice that and end early, and not
        // use the removed player.
        g_pServer->RemoveObject(player->m_hObject);
        EXPECT_LT(RunToEnd(), 4);
        Run(2);
        EXPECT_FALSE(monster->UseSkill(monster->m_pSkillList->GetSkill(type))) << "there is nobody";
        EXPECT_FALSE(monster->m_pCurrentSkill);
        // The next pass needs a player again, because Use writes his health and the skill needs a
        // victim.
        player = &AddPlayer(8, 1);
        g_pServer->SetPosition(player->m_hObject, {1000, 70, 0});
    }
}

TEST_F(ArenaSkills, AreOverOnceTheMonsterLetsThemGo) {
    StartArena();
    for (const int type : {66, 67, 68, 69, 70, 73, 74, 75}) {
        SCOPED_TRACE(type);
        ASSERT_TRUE(Use(type));
        Run(1);
        // Drops the skill set in the middle of the skill. Messages are forgotten only afterwards,
        // so any phase heard later comes from a skill that went on. The speed shows that a skill
        // which slowed the monster has given it back.
        monster->SetSkillSet(-1);
        ForgetMessages();
        Run(1);
        EXPECT_TRUE(GetPhases().empty());
        EXPECT_EQ(monster->m_fMoveSpeedRate, 1);
    }
}

// ---- Tornadoes

struct Firebird : AIServerObject, ArenaPhoenix {};

// The first is the player's own weapon, the second the one he has in hand while a tornado holds
// him.
constexpr std::uint16_t kRifle = 1, kHeldItem = 1142;

struct Tornadoes : ArenaSkills {
    Tornadoes() : ArenaSkills({"", "(AmmoDamage 10) (AmmoPerMagazine 30)", GetOtherWeapons(kHeldItem)}) {}

    void SetUp() override {
        StartArena();
        bird = std::make_unique<Firebird>();
        // The bird isn't created by the server. It borrows the monster's object, so two C++
        // objects share a handle until TearDown.
        bird->m_hObject = monster->m_hObject;
        bird->m_bAlive = true;
        skill = g_pSkillManager->CreateSkill(kSkillBossPhoenixTornado);
        skill->SetOwner(bird.get());
        player->m_nBag = 0;
        // The rifle is in his bag as well as in his hand, so there is a weapon to go back to when
        // a tornado lets him go.
        GetUserInfoSlot(8)->tBag[0].anWeapon = {kRifle, kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon};
        Give(*player, kRifle, 0);
        player->CCharacter::SetCurrentWeapon(kTargetSlotPrimary, {});
        ForgetMessages();
    }
    void TearDown() override {
        // The skill outlives the bird and has it as its owner, so it has to forget it first. Then
        // the borrowed handle is taken away, because the object belongs to the monster, and only
        // after that is the bird destroyed.
        skill->Forget();
        bird->m_hObject = {};
        bird.reset();
        ArenaSkills::TearDown();
    }
    void Fly(float seconds) {
        for (float time = 0; time < seconds; time += 0.05f) {
            Run(0.05f);
            // Nobody else updates the bird's tornadoes, so it is done here after each step, with
            // the server's time in milliseconds.
            bird->UpdateTornadoes(g_pServer->Milliseconds());
        }
    }
    std::unique_ptr<Firebird> bird;
    ServerSkill* skill = nullptr;
};

TEST_F(Tornadoes, CatchAPlayerAndDropHim) {
    ASSERT_TRUE(skill->Start(true));
    EXPECT_EQ(bird->m_fMoveSpeedRate, 1.5f);
    // The tornado needs 2 s before it is active. After 2.5 s the player isn't held yet although he
    // stands on its node, and after 3.5 s he is.
    Fly(2.5f);
    EXPECT_EQ(CountHeard(*player, MSG_SC_PHOENIX_TARGETINFO), 1u);
    EXPECT_FALSE(player->m_bHeldByTornado) << "it has just risen";
    Fly(1);
    EXPECT_TRUE(player->m_bHeldByTornado);
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kHeldItem);
    // Being carried allows a great difference in height above the same place, but not one of 9000
    // along the ground.
    EXPECT_TRUE(IsCarriedAt(*player, {1000, 1500, 0}));
    EXPECT_FALSE(IsCarriedAt(*player, {1000, 70, 9000}));
    // 900 from the nodes is well beyond the tornado's range of 150, so he isn't caught again and
    // the damage below comes from one drop.
    g_pServer->SetPosition(player->m_hObject, {1000, 70, 900});  // out of the way of the others
    Fly(3);
    EXPECT_EQ(player->m_nHealth, 100);
    // This goes from 6.5 to 8 s after the start, and he is dropped in between. The drop costs 20,
    // and he gets his rifle back.
    Fly(1.5f);
    EXPECT_FALSE(player->m_bHeldByTornado);
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kRifle);
    EXPECT_EQ(player->m_nHealth, 80);
    Fly(4);
    EXPECT_FALSE(skill->m_bActive);
    EXPECT_EQ(bird->m_fMoveSpeedRate, 1);
    EXPECT_EQ(CountHeard(*player, MSG_SC_PHOENIX_TARGETINFO), 4u);
    // The skill is over before its last tornadoes are. They need this time to leave their nodes.
    Fly(4);
    for (int node = 0; node < kPhoenixNodes; ++node) EXPECT_FALSE(bird->HasTornadoOnNode(node));
}

TEST_F(Tornadoes, LetGoWhomTheyHoldWhenTheyAreCleared) {
    ASSERT_TRUE(skill->Start(true));
    Fly(3.5f);
    ASSERT_TRUE(player->m_bHeldByTornado);
    // Clearing isn't a drop: he is free and has his weapon again, but loses no health.
    bird->ClearTornadoes();
    EXPECT_FALSE(player->m_bHeldByTornado);
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kRifle);
    EXPECT_EQ(player->m_nHealth, 100);
}

TEST_F(Tornadoes, LeaveADeadOneAlone) {
    ASSERT_TRUE(skill->Start(true));
    Fly(3.5f);
    ASSERT_TRUE(player->m_bHeldByTornado);
    g_pServer->SetPosition(player->m_hObject, {1000, 70, 900});
    // Dying ends the hold at the next update. If the tornado kept him on its list, its drop would
    // hurt him in his next life.
    player->OnDeath(nullptr, {});
    Fly(0.1f);
    EXPECT_FALSE(player->m_bHeldByTornado);
    player->Respawn(false, 0, kNoPlayer);
    g_pServer->SetPosition(player->m_hObject, {1000, 70, 900});
    // The protection after a respawn would hide such a blow, so it is switched off.
    player->m_bSuperMode = false;
    Fly(5);
    EXPECT_EQ(player->m_nHealth, player->m_nMaxHealth);
}

TEST_F(Tornadoes, SurviveTheirVictim) {
    ASSERT_TRUE(skill->Start(true));
    Fly(3.5f);
    ASSERT_TRUE(player->m_bHeldByTornado);
    // Less than the 20 of the drop, so he dies at the moment he is let go.
    player->m_nHealth = 10;
    g_pServer->SetPosition(player->m_hObject, {1000, 70, 900});
    Fly(4.5f);
    EXPECT_FALSE(player->m_bAlive) << "the drop kills him";
    EXPECT_FALSE(player->m_bHeldByTornado);

    CPlayerObj& other = AddPlayer(9, 1);
    g_pServer->SetPosition(other.m_hObject, {1000, 70, 0});
    Fly(2);
    ASSERT_TRUE(other.m_bHeldByTornado);
    g_pServer->RemoveObject(other.m_hObject);
    // The new player has the slot of the one who was held when he left. A tornado that remembered
    // its victim by slot would drop the wrong one, and his health shows that it doesn't. He stands
    // out of reach, so he isn't caught himself.
    CPlayerObj& next = AddPlayer(9, 1);  // into the same slot
    g_pServer->SetPosition(next.m_hObject, {1000, 70, 900});
    Fly(10);
    EXPECT_EQ(next.m_nHealth, 100);
    for (int node = 0; node < kPhoenixNodes; ++node) EXPECT_FALSE(bird->HasTornadoOnNode(node));
}

}  // namespace
