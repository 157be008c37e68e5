// What monsters do with their skills, and what is left of them.

#include "ai/states/controller.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "protocol/monster_notices.h"
#include "script/script_host.h"
#include "tests/ai/skills/skills_fixture.h"
#include "tests/support/allocations.h"

namespace {

// Tests the life of skills in general: how they are configured, chosen, started, ended and handed
// on to other monsters. Start writes the tables and sets up monster and player, a test then uses a
// skill and lets Run advance the world, and IsAtRest tells whether the monster has been left as it
// was. Hurt damages by way of ApplyDamage, so skills that delay a death can step in. Rows and
// scripts are read when a skill is configured, so a changed table counts only after the set has
// been given again.
struct MonsterSkills : SkillsFixture {
    bool IsAtRest(const AIServerObject& one) const {
        return one.m_fMoveSpeedRate == 1 && !one.m_bSkillLock && !one.m_pCurrentSkill;
    }
    void Hurt(AIServerObject& one, float amount) {
        DamageStruct hit{.m_fDamageAmount = amount, .m_tWeaponType = 1, .m_eDamageType = kDamageShot};
        one.ApplyDamage(player->m_hObject, hit);
    }
};

// The four kinds share all their values, so differences between them come from the kind alone.
// They last 3 seconds, cool down for 5, and wind up with "Begin", which takes 400 ms.
constexpr const char* kRushes =
    "1  0 3000 5000 300 60 0 0 0 0 Begin Run RunUntilTheVeryEnd\n"
    "2 12 3000 5000 300 60 0 0 0 0 Begin Run RunUntilTheVeryEnd\n"
    "3 15 3000 5000 300 60 0 0 0 0 Begin Run RunUntilTheVeryEnd\n"
    "4 13 3000 5000 300 60 0 0 0 0 Begin Run RunUntilTheVeryEnd\n";

TEST_F(MonsterSkills, RushAtTheirTargets) {
    Start(kRushes);
    struct Case {
        SkillType type;
        float windUpRate, runRate;
        bool isLocked = true;
    };
    // 1000 cm in a second, by one who runs 200
    for (const Case& one :
         {Case{kSkillDash, 1, 5, false}, {kSkillCharge, 0, 4}, {kSkillSwing, 0, 4}, {kSkillBurrowRespawn, 1, 3}}) {
        SCOPED_TRACE(one.type);
        Prepare(*monster);
        ForgetMessages();
        ASSERT_TRUE(monster->UseSkillById(one.type));
        const auto used = Heard<GAMEPROTO_SC_USED_SKILL>(*player, MSG_SC_USED_SKILL);
        ASSERT_EQ(used.size(), 1u);
        EXPECT_EQ(used[0].m_nSkillType, one.type);
        // A dash is announced without a target, the others with the player's slot.
        EXPECT_EQ(used[0].m_nTarget, one.type == kSkillDash ? kNoPlayer : 8);
        Run(0.2f);
        EXPECT_EQ(monster->m_fMoveSpeedRate, one.windUpRate);
        Run(0.4f);
        // Only the dash may be off by up to 0.5; the others must hit their rate exactly.
        EXPECT_NEAR(monster->m_fMoveSpeedRate, one.runRate, one.type == kSkillDash ? 0.5f : 0);
        EXPECT_EQ(monster->m_bSkillLock, one.isLocked);
        const float before = monster->GetPosition().x;
        for (int i = 0; i < 10; ++i) {
            Run(0.05f);
            // Skills are updated in every frame, so a running one must not allocate.
            EXPECT_EQ(CountAllocations([] { g_pSkillManager->Update(); }), 0);
        }
        EXPECT_GT(monster->GetPosition().x, before + 100);
        // About 3.6 seconds after the start the skill is over but not yet cooled down. At 8.6,
        // past 3 and 5 together, it is.
        Run(2.5f);
        EXPECT_TRUE(IsAtRest(*monster));
        EXPECT_FALSE(monster->m_pSkillList->GetSkill(one.type)->IsReady()) << "it cools down";
        Run(5);
        EXPECT_TRUE(monster->m_pSkillList->GetSkill(one.type)->IsReady());
    }
}

TEST_F(MonsterSkills, LeaveNothingWhenTheyAreBrokenOff) {
    Start(kRushes);
    for (const SkillType type : {kSkillCharge, kSkillSwing, kSkillBurrowRespawn}) {
        SCOPED_TRACE(type);
        // Answers true only in the middle of a rush, with lock and skill in place, so that there
        // is something to clean up. The dash is missing from the list because it sets no lock.
        const auto rush = [&] {
            Prepare(*monster);
            monster->UseSkillById(type);
            Run(0.6f);
            return monster->m_bSkillLock && monster->m_pCurrentSkill;
        };
        ASSERT_TRUE(rush());
        // Checked without a frame in between: the loss of the set has to undo rate and lock at
        // once.
        monster->SetSkillSet(-1);
        EXPECT_TRUE(IsAtRest(*monster));
        EXPECT_FALSE(monster->m_pSkillList->IsEnabled());

        ASSERT_TRUE(rush());
        EndByClient(type);
        EXPECT_TRUE(IsAtRest(*monster));
        // A late update of the ended skill would show here as a changed rate.
        Run(1);
        EXPECT_TRUE(IsAtRest(*monster)) << "a skill that has ended moves nobody";
    }
}

TEST_F(MonsterSkills, LeaveNothingWhenAnotherOneHasTakenTheirPlace) {
    // The first three change the speed rate, to 0, 4 and 2.5. The fourth replaces them as the
    // current skill.
    Start("1 11 3000 0\n2 12 3000 0 300 60 0 0 0 0 Begin Run RunUntilTheVeryEnd\n3 1 3000 0 2.5\n4 2 3000 0\n");
    for (const SkillType type : {kSkillLockOn, kSkillCharge, kSkillSpeed}) {
        SCOPED_TRACE(type);
        Prepare(*monster);
        monster->UseSkillById(type);
        Run(0.6f);
        EXPECT_NE(monster->m_fMoveSpeedRate, 1);
        // The monster now points to the new skill only, while the old one has still altered its
        // rate. Taking the set away must undo that too.
        monster->UseSkillById(kSkillPlain2);  // as its chain commands
        monster->SetSkillSet(-1);
        EXPECT_TRUE(IsAtRest(*monster));
    }
}

TEST_F(MonsterSkills, OfADeadMonsterGoToTheNextOne) {
    Start(kRushes, 2);
    monster->UseSkillById(kSkillCharge);
    Run(0.6f);
    // Kept to compare addresses: the next monster must get this very object, taken from the pool.
    const Skill* const skill = monster->m_pCurrentSkill;
    const int index = monster->GetAIIndex();
    Hurt(*monster, 1000);
    EXPECT_FALSE(monster->m_bAlive);
    RunManager(6);
    ASSERT_FALSE(Manager().GetAIObject(index)) << "it is back in its pool";
    EXPECT_TRUE(IsAtRest(*monster));
    Run(0.1f);
    AIServerObject& other = Monster(2);
    other.SetSkillSet(1);
    EXPECT_EQ(other.m_pSkillList->GetSkill(kSkillCharge), skill);
    // The first round may still enlarge the pools. From the second on, giving a set must manage
    // with what they hold.
    for (int i = 0; i < 3; ++i) {
        g_pSkillManager->Update();
        const int allocations = CountAllocations([&] { other.SetSkillSet(1); });
        if (i > 0) EXPECT_EQ(allocations, 0) << "the pools have grown";
    }
    EXPECT_FALSE(skill->m_bActive);
    // The skill must not be found under the dead monster's index any more, or a late request could
    // reach it through its new owner.
    EXPECT_EQ(g_pSkillManager->FindActiveSkill(kSkillCharge, static_cast<std::uint32_t>(index)), nullptr);

    g_pSkillManager->Shutdown();  // monsters can outlive it to the end of a frame
    // After the shutdown the list must answer null instead of handing out a skill that is gone.
    EXPECT_FALSE(other.m_pSkillList->GetSkill(kSkillCharge));
}

TEST_F(MonsterSkills, ChangeTheirSpeed) {
    Start("1 1 1000 0 2.5\n2 11 1000 0\n3 31 1000 0\n");
    // Each lasts 1000 ms: at 0.5 seconds the rate holds, at 1.2 it must be back at 1.
    for (const auto& [type, rate] : {std::pair(kSkillSpeed, 2.5f), {kSkillLockOn, 0.0f}, {kSkillMultiLockOn, 0.0f}}) {
        ASSERT_TRUE(monster->UseSkillById(type));
        Run(0.5f);
        EXPECT_EQ(monster->m_fMoveSpeedRate, rate);
        EXPECT_FALSE(monster->m_pSkillList->ChooseSkill()) << "one at a time";
        Run(0.7f);
        EXPECT_TRUE(IsAtRest(*monster));
    }
}

TEST_F(MonsterSkills, CarryOutADeathInTheirOwnTime) {
    Start("1 4 1000 0\n2 55 1000 0\n");
    // Ten times its health, yet the death waits for the skill's 1000 ms. It still lives at 0.9
    // seconds and is dead at 1.2.
    Hurt(*monster, 1000);
    EXPECT_TRUE(monster->m_bAlive) << "it explodes first";
    Request(*player, &CPlayerObj::OnInterruptSkill,
            GAMEPROTO_CS_INTERRUPT_SKILL_REQ{.m_nSkillType = kSkillSelfDestruct, .m_nAIIndex = monster->GetAIIndex()});
    // The request gets no answer, and the checks that follow show that it changes no time either.
    EXPECT_EQ(CountHeard(*player, MSG_SC_INTERRUPT_SKILL_ACK), 0u);
    Run(0.9f);
    EXPECT_TRUE(monster->m_bAlive) << "no client can hasten it";
    Run(0.3f);
    EXPECT_FALSE(monster->m_bAlive);
}

TEST_F(MonsterSkills, KillAtTheirEnd) {
    for (const int type : {19, 20, 21, 22, 27, 55}) {
        SCOPED_TRACE(type);
        // One start with six monsters serves all types, since each round uses one up. Types 19 to
        // 22 take the monsters 1 to 4, 27 the fifth and 55 the sixth.
        if (type == 19) Start("1 19 1000 0\n", 6);
        SetTable(kSkillTable, kSkillColumns + ("1 " + std::to_string(type) + " 1000 0\n"));
        AIServerObject& one = Monster(type == 27 ? 5 : type == 55 ? 6 : type - 18);
        one.SetSkillSet(1);
        // Halved damage must not let the monster survive its own skill.
        one.m_AIData.fDamageScale = 0.5f;  // of hits by others
        ASSERT_TRUE(one.UseSkillById(type));
        Run(0.95f);
        EXPECT_TRUE(one.m_bAlive);
        Run(0.25f);
        EXPECT_FALSE(one.m_bAlive);
    }
}

TEST_F(MonsterSkills, KillSomebodyWithoutHealthAlsoInAChain) {
    Start("1 20 500 0\n");
    // Neither the state in a chain nor a health that is already 0 may keep the skill's end from
    // killing: it can't rely on damage bringing the health down.
    monster->m_eBehaviorState = kAIStateOneWayInChain;
    monster->m_nHealth = 0;  // knocked down
    ASSERT_TRUE(monster->UseSkillById(kSkillJumaBackStep));
    Run(0.6f);
    EXPECT_FALSE(monster->m_bAlive);
}

TEST_F(MonsterSkills, ExplodeAfterADeath) {
    // Row 41 isn't in the set. Its 80 and 300 agree with the results: the monster at 200 cm loses
    // something but less than 80, the one at 400 loses nothing, and the exploding one stays whole.
    Start("1 40 1000 0\n41 0 0 0 80 300\n", 3);
    AIServerObject &near = Monster(2), &far = Monster(3);  // 200 and 400 cm away
    auto* const skill = dynamic_cast<ServerAIDestructSkill*>(monster->m_pSkillList->GetSkill(kSkillAIDestruct));
    ASSERT_NE(skill, nullptr);
    skill->DeathBlast(monster);
    EXPECT_EQ(monster->m_nHealth, 100);
    EXPECT_LT(near.m_nHealth, 100);
    EXPECT_GT(near.m_nHealth, 20);
    EXPECT_EQ(far.m_nHealth, 100);

    ASSERT_TRUE(monster->UseSkillById(kSkillAIDestruct));
    Run(3);
    EXPECT_TRUE(monster->m_bAlive && skill->m_bActive) << "once in use, it never ends";
}

TEST_F(MonsterSkills, AreChosenByTheirConditions) {
    Start("1 2 1000 0\n2 3 1000 0\n");
    g_pServer->SetPosition(monster->m_hObject, {0, 70, 0});
    g_pServer->SetPosition(player->m_hObject, {300, 170, 0});  // 316 cm away
    // Draws 1000 times without using the skill, so no draw blocks the next. The set is given again
    // after the table has changed, or the old conditions would still count.
    const auto countChosen = [&](const std::string& set) {
        SetTable(kSkillSetTable, kSetColumns + set);
        monster->SetSkillSet(1);
        int chosen = 0;
        for (int i = 0; i < 1000; ++i) chosen += monster->m_pSkillList->ChooseSkill() != nullptr;
        return chosen;
    };
    struct Case {
        const char* set;
        int chosen;
    };
    const std::string zeros = " 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0";
    // Certain results must be exact; only the 600 gets a margin of 60, about four standard
    // deviations. The two rates of 0.3 leave 0.4 for choosing nothing.
    for (const Case& one :
         {Case{"1 1 0 0 0 1 0 0 0 3 0 0 0", 1000},
          {"1 0 0 0 0 1 0 0 0 3 0 0 0", 0},          // a rate of 0
          {"1 0.3 0.3 0 0 1 2 0 0 3 3 0 0", 600},    // the others add up to 1
          {"1 1 0 0 0 1 0 0 0 0 0 0 0  99 120", 0},  // health: the first that fits, with a chance of 0
          {"1 1 0 0 0 1 0 0 0 1 0 0 0  400", 0},
          {"1 1 0 0 0 1 0 0 0 7 0 0 0  100", 1000},
          {"1 1 0 0 0 1 0 0 0 7 0 0 0  99", 0},
          {"1 1 0 0 0 1 0 0 0 5 0 0 0  999", 0}})
        EXPECT_NEAR(countChosen(one.set), one.chosen, one.chosen % 1000 ? 60 : 0) << one.set;
    // The chance of each condition stands behind all thresholds.
    const auto withChances = [&](const std::string& kind, const std::string& two, const std::string& chances) {
        // The two values, three zeros and the fifteen of the constant fill the 20 thresholds, so
        // the chances begin exactly at their first column.
        return countChosen("1 1 0 0 0 1 0 0 0 " + kind + " 0 0 0  " + two + " 0 0 0" + zeros + " " + chances + "\n");
    };
    EXPECT_EQ(withChances("0", "99 120", "0 1"), 1000);
    EXPECT_NEAR(withChances("0", "100 120", "0.5 1"), 500, 60);
    // The distance includes the height: measured flat it would be 300, which fits the 316 with its
    // chance of 0.
    EXPECT_EQ(withChances("1", "316 317", "0 1"), 1000);
    EXPECT_EQ(withChances("2", "317 0", "1 1"), 1000);
    // Both thresholds fit and each is drawn for itself: 1 - 0.5 * 0.5 = 0.75.
    EXPECT_NEAR(withChances("6", "317 318", "0.5 0.5"), 750, 60) << "each one has its own chance";
    EXPECT_EQ(CountAllocations([&] { monster->m_pSkillList->ChooseSkill(); }), 0);
}

// Configures a skill from row 1 without any monster, so that its values can be read directly. The
// table, and the script if one is needed, must be set before it is made.
template <class Info>
struct Probe : TunedSkill<Info> {
    explicit Probe(std::uint32_t type) : TunedSkill<Info>(type) {
        this->m_nSkillId = 1;
        ConfigureSkill(*this);
    }
    // The arrow leads to the tuned values, the dot to fields of the skill itself, such as
    // m_nCoolDown.
    const Info* operator->() const { return &this->m_Info; }
};

TEST_F(MonsterSkills, TakeTheirValuesFromRowsAndScripts) {
    Start("1 1 2000 700 1 2 3 4 5 300.7 One \"\" Three \"\" 1\n");
    const Probe<WeaknessSkillInfo> weakness(kSkillWeakness);
    EXPECT_EQ(std::tuple(weakness->m_fStageDelay, weakness->m_fBreakDamage, weakness->m_fDamageThreshold),
              std::tuple(1.0f, 5.0f, 4.0f));
    EXPECT_EQ(weakness->m_Animations, (std::array<std::string, 4>{"One", "", "Three", ""}));
    EXPECT_TRUE(weakness->m_bUsableInAction);
    // The second value, 2, is taken as degrees: 2 * pi / 180 = 0.0349.
    EXPECT_FLOAT_EQ(Probe<ChargeSkillInfo>(kSkillCharge)->m_fAngle, 0.034906585f);
    // The 300.7 of the row loses its fraction in whole-number fields.
    EXPECT_EQ(Probe<CatapultSkillInfo>(kSkillCatapult)->m_nBurstSize, 300);
    EXPECT_EQ(Probe<RollingLaserSkillInfo>(kSkillRollingLaser)->m_nRolling5, 300);
    EXPECT_EQ(Probe<GrabSkillInfo>(kSkillGrab)->m_nCarryTime, 3) << "the second value isn't used";

    ASSERT_TRUE(
        RunScriptString("AI_BossFireCannon_Fire_Damage <- 70; AI_BossFireCannon_Boom_Size <- 250.5;"
                        "AI_BossFireCannon_CoolTime_1 <- 9000; AI_BossFireCannon_ShotCount_1 <- 4;"
                        "AI_BossSpinAttack_CoolTime_1 <- 50; AI_AssassinCutNeck_Damage <- 40;"));
    const Probe<FireCannonSkillInfo> cannon(kSkillFireCannon);
    // The script names no fire size, so it stays at 1.
    EXPECT_EQ(std::tuple(cannon->m_fFireSize, cannon->m_fFireDamage, cannon->m_fBoomSize, cannon->m_nShotCount),
              std::tuple(1.0f, 70.0f, 250.5f, 4));
    EXPECT_EQ(cannon.m_nCoolDown, 9000u);
    EXPECT_EQ(Probe<AssassinCutNeckInfo>(kSkillAssassinCutNeck)->m_nDamage, 40);
    EXPECT_EQ(Probe<SpinAttackSkillInfo>(kSkillSpinAttack).m_nCoolDown, 50u) << "the row's doesn't count";
}

TEST_F(MonsterSkills, ThatAreMissingAreNamedOnce) {
    std::vector<std::string> faults;
    // Set before Start, because the faults are printed while the monsters get their sets. Three
    // monsters share the set, yet each fault may appear once.
    engine.onPrint = [&](PrintLevel level, std::string_view text) {
        if (level == PrintLevel::Error) faults.emplace_back(text);
    };
    Start("1 8 1000 0\n2 2 1000 0 0 0 0 0 0 0 Juggle\n4 2 -5 -5\n", 3);
    EXPECT_EQ(faults, (std::vector<std::string>{"Host table 32, row 1: there is no skill of type 8",
                                                "Host table 32, row 2: monsters of kind 1 have no animation \"Juggle\"",
                                                "Host table 32 has no row 3"}));
    const Skill* const last = monster->m_pSkillList->ChooseSkill();
    ASSERT_NE(last, nullptr) << "it has the others";
    // The -5 of the row becomes 0. In an unsigned field it would otherwise turn into a huge
    // duration.
    EXPECT_EQ(last->m_nDuration, 0u);
}

}  // namespace
