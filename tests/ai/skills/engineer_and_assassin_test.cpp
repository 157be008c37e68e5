// Spins at a node, and the skills of engineer and assassin. All of them only need a monster.

#include "ai/skills/assassin_skills.h"
#include "ai/skills/engineer_skills.h"
#include "ai/states/controller.h"
#include "data/host_tables.h"
#include "protocol/boss.h"
#include "protocol/fire.h"
#include "script/script_host.h"
#include "shell/room_info.h"
#include "tests/ai/skills/skills_fixture.h"
#include "tests/support/allocations.h"

namespace {

// Tests below repeat some of these: 7 as the bonus of the fury, 10 and 30 as health gained in
// hiding, 300 and 0.5 as range and interval of the aura. Whoever changes one has to change its
// test.
constexpr const char* kScripts =
    "AI_BossSpinAttack_CoolTime_1 <- 4000; AI_BossDashAttack_CoolTime <- 4000; AI_BossFireCannon_CoolTime_1 <- 4000;"
    "AI_BossFireCannon_Boom_Size <- 150; AI_BossFireCannon_Fire_ShotInterval <- 300;"
    "AI_BossFireCannon_ShotCount_1 <- 2; AI_BossFireCannon_Fire_Speed <- 100;"
    "AI_AssassinFury_PowerUp <- 7; AI_AssassinFury_MoveSpeed <- 1.5;"
    "AI_AssassinSpinAttack_Damage <- 5; AI_AssassinSpinAttack_Length <- 300; AI_AssassinSpinAttack_Delay <- 0.5;"
    "AI_AssassinSpinAttack_MoveSpeed <- 2;"
    "AI_AssassinCutNeck_Damage <- 30; AI_AssassinCutNeck_MoveSpeed <- 2;"
    "AI_AssassinInvisible_GainPerTick <- 10; AI_AssassinInvisible_TotalGainHP <- 30;"
    "AI_AssassinInvisible_PhaseDamage_2 <- 10; AI_AssassinInvisible_PhaseDamage_3 <- 20;"
    "AI_AssassinInvisible_PhaseDamage_4 <- 30; AI_AssassinInvisible_PhaseDamage_End <- 40;";

// StartFight loads places and scripts once. After that each Use puts in a new pair of skill rows
// and starts the first of them, so one test can go through several skills.
struct EngineerAndAssassin : SkillsFixture {
    void StartFight() {
        // The node at x 400 is where SpinAtTheirNode ends, and HideOnARoute walks from point 7
        // towards point 8.
        m_sPlaces =
            "SLNode\n    Name Spin\n    Index 200\n    Pos 400 0 0\n"
            "AIRespawnPoint\n    Name AIRespawnPoint7\n    Pos -900 70 300\n"
            "AIRespawnPoint\n    Name AIRespawnPoint8\n    Pos 0 70 300\n";
        Start("1 2 1000 0\n");
        ASSERT_TRUE(RunScriptString(kScripts));
    }
    /// With a duration of 3 s, and a second skill beside it.
    bool Use(SkillType type, const std::string& values = "0 0 0 0 0 0", SkillType other = kSkillPlain2) {
        SetTable(kSkillTable, kSkillColumns + ("1 " + std::to_string(type) + " 3000 1000 " + values +
                                               " Begin Run RunUntilTheVeryEnd Begin\n2 " + std::to_string(other) +
                                               " 1000 1000 " + values + " Begin Run RunUntilTheVeryEnd\n"));
        // Comes after the table, since it gives the monster the skills of the new rows. Messages
        // are dropped before the start and not after it, so those that the start itself sends can
        // be counted.
        Prepare(*monster);
        ForgetMessages();
        return monster->UseSkill(Get(type));
    }
    ServerSkill* Get(SkillType type) {
        AISkillSlot* const slot = monster->m_pSkillList->FindSlot(type);
        return slot ? slot->m_pSkill : nullptr;
    }
    // Gives the loss since the last call and heals the player to 100 again: at 80 it returns 20.
    // It takes 100 as full, so it is of no use once he has been given 1000.
    int TakeLoss() { return 100 - std::exchange(player->m_nHealth, 100); }
    void Place(float x) { g_pServer->SetPosition(player->m_hObject, {x, 70, 0}); }
};

TEST_F(EngineerAndAssassin, SpinAtTheirNode) {
    StartFight();
    monster->m_eBehaviorState = kAIStateRandomNode;
    monster->m_pController->ChangeState(kAIStateRandomNode);
    for (const SkillType type : {kSkillSpinAttackTwohand, kSkillSpinAttackOnehand}) {
        SCOPED_TRACE(type);
        ASSERT_TRUE(Use(type, "500 0 0 0 0 0"));
        Run(1);
        EXPECT_TRUE(GetPhases().empty()) << "it is on its way";
        // The limit is 6 s, as the way to the node comes before the 3 s of the spin.
        EXPECT_LT(RunToEnd(), 6);
        EXPECT_EQ(GetPhases(), (std::vector{1, 2, 3, 4}));
        EXPECT_NEAR(monster->GetPosition().x, 400, 30);

        ForgetMessages();
        // Use would prepare the monster anew, so the skill is started directly. The way falls
        // away, and the limit drops from 6 to 4 s.
        ASSERT_TRUE(monster->UseSkill(Get(type)));
        EXPECT_LT(RunToEnd(), 4);
        EXPECT_EQ(GetPhases(), (std::vector{1, 2, 3, 4})) << "once more, from where it stands";
    }
}

TEST_F(EngineerAndAssassin, DontSpinWithoutANode) {
    // StartFight isn't called, so the node named Spin is missing. The refusal must also leave the
    // skill inactive.
    Start("1 46 1000 0\n");
    EXPECT_FALSE(monster->UseSkill(Get(kSkillSpinAttackTwohand)));
    EXPECT_FALSE(Get(kSkillSpinAttackTwohand)->m_bActive);
}

TEST_F(EngineerAndAssassin, SpinAmongThePlayers) {
    StartFight();
    // The first value of the row, 300, is the reach, and its edge is outside: at 300 nothing is
    // lost, at 299 the 20 of the second value.
    for (const auto& [x, loss] : {std::pair(300.0f, 0), {299.0f, 20}}) {
        Place(x);
        ASSERT_TRUE(Use(kSkillSpinAttack, "300 20 0 0 0 0", kSkillFireCannon));
        EXPECT_TRUE(Get(kSkillFireCannon)->IsReady());
        EXPECT_LT(RunToEnd(), 3);
        EXPECT_EQ(GetPhases(), (std::vector{1, 2, 3, 4}));
        EXPECT_EQ(TakeLoss(), loss);
        EXPECT_FALSE(Get(kSkillFireCannon)->IsReady()) << "one rests while the other is used";
    }
}

TEST_F(EngineerAndAssassin, DashThroughAPlayer) {
    StartFight();
    ASSERT_TRUE(Use(kSkillDashAttack, "4 25 200 0 0 0"));
    const auto targets = Heard<GAMEPROTO_SC_PHOENIX_TARGETINFO>(*player, MSG_SC_PHOENIX_TARGETINFO);
    ASSERT_EQ(targets.size(), 1u);
    EXPECT_EQ(std::pair(targets[0].m_nPlayer, targets[0].m_nSkillType), std::pair(std::uint8_t{8}, std::uint8_t{59}));
    Run(0.7f);
    EXPECT_EQ(monster->m_fMoveSpeedRate, 4);
    EXPECT_LT(RunToEnd(), 4);
    EXPECT_EQ(GetPhases(), (std::vector{1, 2, 3}));
    EXPECT_EQ(TakeLoss(), 25) << "once in a dash";
    EXPECT_EQ(monster->m_fMoveSpeedRate, 1);

    ASSERT_TRUE(Use(kSkillDashAttack, "4 25 200 0 0 0"));
    Run(0.7f);
    // Breaking off in mid-dash has to give back the speed, or he would keep running at rate 4.
    monster->SetSkillSet(-1);
    EXPECT_EQ(monster->m_fMoveSpeedRate, 1);
    player->m_bAlive = false;
    EXPECT_FALSE(Use(kSkillDashAttack)) << "there is nobody to run at";
    EXPECT_FALSE(Get(kSkillDashAttack)->m_bActive);
}

TEST_F(EngineerAndAssassin, LeaveFiresBehind) {
    StartFight();
    constexpr const char* kValues = "200 20 2500 12 2 0";  // fire: size, damage, life; blast; shells
    ASSERT_TRUE(Use(kSkillFireCannon, kValues, kSkillSpinAttack));
    EXPECT_LT(RunToEnd(), 3);
    EXPECT_EQ(GetPhases(), (std::vector{2, 4, 5}));
    const auto shells = Heard<GAMEPROTO_SC_AI_FIRECANNON_FIRE>(*player, MSG_SC_FIRECANNON_FIRE);
    ASSERT_EQ(shells.size(), 2u);
    EXPECT_EQ(std::pair(shells[1].m_nShellId, shells[1].m_vTarget), std::pair(1, LTVector{1000, 70, 0}));
    EXPECT_FALSE(Get(kSkillSpinAttack)->IsReady());
    EXPECT_FALSE(Get(kSkillFireCannon)->Start(true)) << "too many shells are around";
    Run(1);
    EXPECT_EQ(CountAllocations(engine, [] { g_pSkillManager->Update(); }), 0);
    // Two blasts of 12 and at least 5 from the fire, which makes 29.
    EXPECT_GE(TakeLoss(), 2 * 12 + 5);
    // The shells fell at x 1000 and the fire has a size of 200, so 1201 is just outside.
    Place(1201);
    Run(0.2f);
    // The loss up to here is thrown away, since a last burn may still fall in the first 0.2 s
    // after the move.
    TakeLoss();
    Run(0.3f);
    EXPECT_EQ(TakeLoss(), 0) << "outside the fire";
    Run(2);
    EXPECT_EQ(CountHeard(*player, MSG_SC_FIRECANNON_OUTFIRE), 2u);

    ASSERT_TRUE(Use(kSkillFireCannon, kValues));
    // After 1 s only the first of the two shells burns, so breaking off must put out one fire, not
    // two.
    Run(1);
    ForgetMessages();
    monster->SetSkillSet(-1);
    EXPECT_EQ(CountHeard(*player, MSG_SC_FIRECANNON_OUTFIRE), 1u) << "the clients draw no fire that is none";
}

TEST_F(EngineerAndAssassin, MakeScreensBlinkInTheirFire) {
    StartFight();
    player->m_nHealth = 1000;
    ASSERT_TRUE(Use(kSkillFireCannon, "200 20 9000 0 1 0"));
    Run(5);
    EXPECT_GT(CountHeard(*player, MSG_SC_AE_BLINK), 10u);
    ForgetMessages();
    Place(1201);
    Run(0.5f);
    EXPECT_EQ(CountHeard(*player, MSG_SC_AE_BLINK), 1u) << "no longer, once he is out of it";
}

TEST_F(EngineerAndAssassin, BurnAnewWhoStandsOutsideTheirFirstFire) {
    StartFight();
    player->m_nHealth = 1000;
    ASSERT_TRUE(Use(kSkillFireCannon, "200 20 9000 0 2 0"));
    Run(1);
    // The first fire burns at x 1000, so at 1500 he is out of it and only the second reaches him.
    Place(1500);  // where the second one falls
    Run(4);
    ASSERT_EQ(CountHeard(*player, MSG_SC_FIRECANNON_FIRE), 2u);
    ForgetMessages();
    Run(1);
    std::vector<MessageReader> blinks = Heard(player->m_hClient, MSG_SC_AE_BLINK);
    EXPECT_GT(blinks.size(), 10u);
    for (MessageReader& blink : blinks) {
        blink.ReadBits(32);
        EXPECT_EQ(blink.ReadBits(1), 0u) << "the first fire ends his time in the second one";
    }
    EXPECT_LT(player->m_nHealth, 940);
}

TEST_F(EngineerAndAssassin, HealInHiding) {
    StartFight();
    // He gains 10 in each tick until 30 are reached: from 50 to 60 after 1 s, and 80 at the end.
    monster->m_nHealth = 50;
    ASSERT_TRUE(Use(kSkillAssassinInvisible, "0 0 0 0 0 0", kSkillAssassinCutNeck));
    EXPECT_EQ(monster->GetPosition().x, 0) << "without a route he stays where he is";
    Run(1);
    EXPECT_NEAR(monster->m_nHealth, 60, 1);
    // Looks every 0.05 s so that it stops right when the hiding ends, before the strike that
    // follows is over too. It gives up after 3 s.
    for (int i = 0; i < 60 && Get(kSkillAssassinInvisible)->m_bActive; ++i) Run(0.05f);
    EXPECT_NEAR(monster->m_nHealth, 80, 1);
    EXPECT_EQ(monster->m_pCurrentSkill, Get(kSkillAssassinCutNeck)) << "then he strikes";

    ASSERT_TRUE(Use(kSkillAssassinInvisible, "0 0 0 0 0 0", kSkillAssassinCutNeck));
    auto& skill = dynamic_cast<ServerAssassinInvisibleSkill&>(*Get(kSkillAssassinInvisible));
    // The limits of the script are 10, 20, 30 and 40, and only a larger figure passes one. Each is
    // taken by itself: the first three already add up to 41, yet the skill is still active after
    // 31 and only ends with 41.
    for (const int damage : {10, 11, 20, 21, 31}) skill.OnDamageTaken(damage);
    EXPECT_EQ(GetPhases(), (std::vector{1, 2, 3}));
    EXPECT_TRUE(skill.m_bActive);
    skill.OnDamageTaken(41);
    EXPECT_FALSE(skill.m_bActive);
    EXPECT_FALSE(monster->m_bPatrolLoop);
    EXPECT_EQ(monster->m_pCurrentSkill, Get(kSkillAssassinCutNeck));
}

TEST_F(EngineerAndAssassin, HideOnARoute) {
    StartFight();
    // A route lists the numbers of respawn points. He is set down at point 7, x -900, as the skill
    // starts, so the route has to be there before Use.
    Manager().m_vecPatrolRoutes = {{7, 8}};
    monster->m_nHealth = 50;
    ASSERT_TRUE(Use(kSkillAssassinInvisible));
    const auto places = Heard<GAMEPROTO_SC_AI_FORCE_POS>(*player, MSG_SC_AI_FORCE_POS);
    ASSERT_EQ(places.size(), 1u);
    EXPECT_EQ(places[0].m_vPosition, (LTVector{-900, 70, 300}));
    EXPECT_EQ(monster->GetPosition(), places[0].m_vPosition);
    EXPECT_TRUE(monster->m_bPatrolLoop);
    Run(2);
    EXPECT_GT(monster->GetPosition().x, -700) << "he walks along it";
    monster->SetSkillSet(-1);
    EXPECT_FALSE(monster->m_bPatrolLoop);
}

TEST_F(EngineerAndAssassin, GrowFurious) {
    StartFight();
    const float bonus = GetRoomInfo()->fAIAttackBonus;
    ASSERT_TRUE(Use(kSkillAssassinFury));
    EXPECT_FALSE(monster->m_bCanEngage);
    // The fury is over after about 1 s, not the 3 s of the row, but its speed and the attack bonus
    // stay.
    EXPECT_NEAR(RunToEnd(), 1, 0.2f);
    EXPECT_TRUE(monster->m_bCanEngage);
    EXPECT_EQ(GetPhases(), (std::vector{1, 0}));
    EXPECT_EQ(monster->m_fMoveSpeedRate, 1.5f);
    EXPECT_EQ(GetRoomInfo()->fAIAttackBonus, bonus + 7);

    ASSERT_TRUE(Use(kSkillAssassinFury));
    monster->SetSkillSet(-1);
    EXPECT_TRUE(monster->m_bCanEngage) << "broken off, he hunts again";
}

TEST_F(EngineerAndAssassin, WhirlTheirBlade) {
    StartFight();
    ASSERT_TRUE(Use(kSkillAssassinSpinAttack));
    // The aura begins between 0.3 and 0.6 s after the start and lasts until the 3 s of the row are
    // over, 0.6 + 2.4.
    Run(0.3f);
    EXPECT_FALSE(monster->m_bAuraAttack);
    Run(0.3f);
    EXPECT_TRUE(monster->m_bAuraAttack);
    EXPECT_EQ(std::pair(monster->m_fAuraRange, monster->m_fAuraInterval), std::pair(300.0f, 0.5f));
    EXPECT_NEAR(RunToEnd(), 2.4f, 0.2f);
    EXPECT_FALSE(monster->m_bAuraAttack);
    EXPECT_EQ(CountHeard(*player, MSG_SC_END_SKILL), 1u);
}

TEST_F(EngineerAndAssassin, RunTheirTargetDown) {
    StartFight();
    for (const auto& [ambush, rate] : {std::pair(false, 2.0f), {true, 3.0f}}) {
        // The plain skill is only started to load both rows and then ended, so that the flag can
        // be set before the cut begins. As the second row, the cut has a duration of 1 s.
        Use(kSkillPlain2, "300 60 0 0 0 0", kSkillAssassinCutNeck);
        monster->m_pCurrentSkill->End();
        Get(kSkillAssassinCutNeck)->m_bPhaseFlag = ambush;
        ASSERT_TRUE(monster->UseSkillById(kSkillAssassinCutNeck));
        Run(0.2f);
        EXPECT_EQ(monster->m_fMoveSpeedRate, 0);
        Run(0.4f);
        EXPECT_EQ(monster->m_fMoveSpeedRate, rate);
        EXPECT_TRUE(monster->m_bSkillLock);
        EXPECT_LT(RunToEnd(), 1);
        // The flag must be used up, or the next cut would be an ambush too.
        EXPECT_FALSE(monster->m_bSkillLock || Get(kSkillAssassinCutNeck)->m_bPhaseFlag);
        EXPECT_EQ(monster->m_fMoveSpeedRate, 1);
    }
    monster->SetTarget(kAITargetNone, {});
    EXPECT_FALSE(monster->UseSkill(Get(kSkillAssassinCutNeck)));
}

/// One whose arm reaches its target.
struct Cutter : AIServerObject {
    bool IsWithinReach(HOBJECT from, HOBJECT to, float reach) override {
        return from == m_hObject && IsWithinDistance(from, to, reach);
    }
    // Notes the blow instead of dealing it and always reports a hit, so the test can compare
    // victim, reach, damage and damage type.
    bool AttackHitTest(AITargetRecord& target, float reach, float, float damage, int damageType) override {
        blows.emplace_back(target.m_hObject, reach, damage, damageType);
        return true;
    }
    std::vector<std::tuple<HOBJECT, float, float, int>> blows;
};

TEST_F(EngineerAndAssassin, StrikeWhomTheyReach) {
    StartFight();
    Use(kSkillAssassinCutNeck, "300 60 0 0 0 0");
    auto& cutter = Create<Cutter>("AIServerObject", {.position = {400, 70, 0}, .modelFile = "monster.ltb"});
    cutter.m_nCurrentSkillId = 1;
    ASSERT_TRUE(cutter.m_pSkillList->Init(&cutter));
    cutter.m_bAlive = true;
    cutter.SetTarget(kAITargetCharacter, player->m_hObject);
    ASSERT_TRUE(cutter.UseSkillById(kSkillAssassinCutNeck));
    // The cutter starts 600 from the player and reaches 300, so it has to run half the way before
    // it strikes. After 0.55 s it already stands.
    Run(0.55f);
    ASSERT_NE(cutter.m_pCurrentSkill, nullptr);
    EXPECT_EQ(cutter.m_fMoveSpeedRate, 0) << "it strikes";
    // The blow falls at the key of the animation, which is given by hand here. The 300 comes from
    // the row and the 30 from the script.
    cutter.m_pCurrentSkill->OnSkillKey();
    EXPECT_EQ(cutter.blows, (std::vector{std::tuple(player->m_hObject, 300.0f, 30.0f, 36)}));
    Run(0.5f);
    EXPECT_EQ(cutter.m_pCurrentSkill, nullptr) << "long before its time is over";
    EXPECT_EQ(cutter.m_fMoveSpeedRate, 1);
}

}  // namespace
