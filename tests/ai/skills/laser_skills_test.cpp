// Lasers, beams and breaths of bosses: whom they find, when, and what is left when they are broken off.

#include "ai/skills/laser_tools.h"
#include "ai/skills/parked_monsters.h"
#include "character/find_character.h"
#include "data/host_tables.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "script/script_host.h"
#include "tests/ai/chains_fixture.h"
#include "tests/ai/skills/skills_fixture.h"

namespace {

// Tests beam, breath and cube skills of a boss in a small simulated level. A test writes skill
// rows and passes them to Start, starts a skill by its type, lets Run advance the world in steps
// of 0.05 seconds, and then compares the monster's fields, the players' health and the notices a
// player has heard. The constructor adds the points that the sweeping skills need, since Start
// reads them when it builds the level. The last two tests stand on ChainsFixture instead and check
// how a boss's skill stops or commands the chain behind it.
struct LaserSkills : SkillsFixture {
    LaserSkills() {
        // Six points of each type, index 0 to 5, stand 300 cm apart along x, from 0 to 1500.
        for (const char* const type : {"BreathType1_StripPoint", "BreathType2_LinePoint"})
            for (int i = 0; i < 6; ++i)
                m_sPlaces += "SLNode\n    Name " + std::string(type) + std::to_string(i) + "\n    Type " + type +
                             "\n    Index " + std::to_string(i) + "\n    Pos " + std::to_string(i * 300) + " 10 500\n";
    }

    // The states come in the order heard since the last ForgetMessages, so a test can compare the
    // whole history at once.
    std::vector<int> GetLowerLaserStates() {
        std::vector<int> states;
        for (const auto& notice : Heard<GAMEPROTO_SC_LOWERLASER_SET>(*player, MSG_SC_LOWERLASER_SET))
            states.push_back(notice.m_nState);
        return states;
    }
    // The skill must belong to the monster's current set, because the answer of GetSkill is used
    // without a check.
    bool IsActive(SkillType type) const { return monster->m_pSkillList->GetSkill(type)->m_bActive; }
    /// Neither walks nor fights.
    void Calm() {
        // Start gives the monster a speed of 200, so this has to come after it. With 1000 health,
        // damage can be read as a difference: 945 means that 55 were lost.
        monster->m_fMoveSpeed = 0;
        monster->m_bCanEngage = false;
        player->m_nHealth = 1000;
    }
};

TEST_F(LaserSkills, AreHeldUntilAClientEndsThem) {
    // The durations are 0, yet the skills go on: after 5 seconds they are still in the idle phase,
    // and only the client's request brings them to the rising one.
    Start("1 17 0 0\n2 28 0 0\n3 18 0 0\n");
    for (const SkillType type : {kSkillMultiLaser, kSkillRollingLaser2}) {
        SCOPED_TRACE(type);
        ASSERT_TRUE(monster->UseSkillById(type));
        Run(5);
        EXPECT_TRUE(IsActive(type));
        EXPECT_EQ(monster->m_eSkillPhase, kLineIdles);
        EndByClient(type);
        EXPECT_FALSE(IsActive(type));
        EXPECT_EQ(monster->m_eSkillPhase, kLineRises);

        ASSERT_TRUE(monster->UseSkillById(type));
        // Without a request a time limit ends them, somewhere between the 5 seconds above and
        // these 61.
        Run(61);
        EXPECT_FALSE(IsActive(type)) << "no client has said anything";
    }
    // The height must differ by more than 100: exactly 100 is refused, and 101, one line further
    // on, is accepted. No frame runs in between, so the monster's own height is the same in both
    // tries.
    monster->m_vKindTarget.y = monster->GetPosition().y + 100;
    monster->UseSkillById(kSkillRollingLaser);
    EXPECT_FALSE(IsActive(kSkillRollingLaser)) << "not low enough";
    monster->m_vKindTarget.y += 1;
    monster->UseSkillById(kSkillRollingLaser);
    EXPECT_TRUE(IsActive(kSkillRollingLaser));
}

TEST_F(LaserSkills, GoThroughTheirAnimations) {
    // The four animations last 400, 1000, 300 and 1000 ms, and the skill 5000 ms. The checks below
    // fall at about 0.3, 0.5, 1.3, 1.6 and 5.2 seconds after its start.
    Start("1 14 5000 0 0 0 0 0 0 0 Begin Run RunUntilTheVeryEnd Run\n");
    Calm();
    const auto isPlaying = [&](std::string_view name) {
        return g_pModel->NowPlaying(monster->m_hObject, monster->m_nUpperTracker).animation ==
               g_pModel->FindAnimation(monster->m_hObject, name);
    };
    // The facing is cleared first, so that the check after the use proves that the skill itself
    // has turned the monster. The player stands at x 1000, the monster at 0.
    monster->SetFacingVector({});
    ASSERT_TRUE(monster->UseSkillById(kSkillLaser));
    EXPECT_GT(monster->m_vFacing.x, 0.9f) << "at the player";
    Run(0.3f);
    EXPECT_TRUE(isPlaying("Begin"));
    Run(0.2f);
    EXPECT_TRUE(isPlaying("RunUntilTheVeryEnd")) << "the second one gives way at once";
    Run(0.8f);
    EXPECT_FALSE(isPlaying("Run"));
    Run(0.3f);
    EXPECT_TRUE(isPlaying("Run"));
    // This adds up to 5.2 seconds, just past the duration.
    Run(3.6f);
    EXPECT_FALSE(IsActive(kSkillLaser));
    // The cool-down is 0, so the refusal can only come from the missing target.
    monster->SetTarget(kAITargetNone, {});
    monster->m_eTargetingType = 3;
    EXPECT_FALSE(monster->UseSkill(monster->m_pSkillList->GetSkill(kSkillLaser)));
}

TEST_F(LaserSkills, PackTheirTargetsIntoNumbers) {
    // The notice has no list of targets and carries them as digits. m_nTarget is a slot times 10
    // plus the number of targets; m_nAttackPower holds two more slots, each less 8, as tens and
    // units. Slots 9, 11 and 12 could thus come as 93 and 34.
    Start("1 38 1000 0 0 3\n");
    // Setting the set again gives each use a fresh start although no frame runs between them, and
    // forgetting the messages leaves only the notice of this use. If none is heard, an empty
    // notice comes back, whose m_nAIIndex of -1 the end of the test relies on.
    const auto use = [&] {
        monster->SetSkillSet(1);
        ForgetMessages();
        monster->UseSkillById(kSkillTwinLaser);
        const auto heard = Heard<GAMEPROTO_SC_USED_SKILL>(*player, MSG_SC_USED_SKILL);
        return heard.size() == 1 ? heard[0] : GAMEPROTO_SC_USED_SKILL{};
    };
    const auto alone = use();
    // One target in slot 8 gives 8 * 10 + 1 = 81. The unused digits stay 0, which would also stand
    // for slot 8, so the count in m_nTarget has to be read first.
    EXPECT_EQ(std::tuple(alone.m_nTarget, alone.m_nAttackPower, alone.m_vPosition),
              std::tuple(81, 0, LTVector{8, 0, 0}));

    for (const std::uint8_t slot : {9, 11, 12}) AddPlayer(slot, 1);
    std::set<int> found;
    // Each use takes three of the four players, so one is left out every time. Over 50 uses each
    // of them must turn up, which a fixed choice would fail.
    for (int i = 0; i < 50; ++i) {
        const auto notice = use();
        // A set drops duplicates, so its size of 3 below proves that no player is taken twice.
        const std::set<int> slots{notice.m_nTarget / 10, notice.m_nAttackPower % 10 + 8,
                                  notice.m_nAttackPower / 10 + 8};
        EXPECT_EQ(notice.m_nTarget % 10, 3);
        EXPECT_EQ(slots.size(), 3u);
        EXPECT_TRUE(slots.contains(static_cast<int>(notice.m_vPosition.x)));
        found.insert(slots.begin(), slots.end());
    }
    EXPECT_EQ(found, (std::set{8, 9, 11, 12}));
    // With nobody alive the skill must neither start nor send a notice.
    player->m_bAlive = false;
    for (const int slot : {9, 11, 12}) GetCharacterInSlot(slot)->m_bAlive = false;
    EXPECT_EQ(use().m_nAIIndex, -1);
    EXPECT_FALSE(IsActive(kSkillTwinLaser));
}

TEST_F(LaserSkills, LookForPlayersBelow) {
    Start("1 25 1000 2000 0 2 3\n2 2 500 0\n");
    Calm();
    // The monster hangs 500 cm above the player's height of 70.
    g_pServer->SetPosition(monster->m_hObject, {0, 570, 0});
    monster->m_bHoldPosition = true;
    // Waits until the whole history of states equals the given one, at most atMost seconds, and
    // counts its time from zero in each call. A wrong or additional state never matches and fails
    // the comparison after the loop. The monster is put back before every step, so that nothing
    // can move it from its height.
    const auto runTo = [&](std::vector<int> states, float atLeast, float atMost) {
        float time = 0;
        for (; time < atMost && GetLowerLaserStates() != states; time += 0.05f) {
            g_pServer->SetPosition(monster->m_hObject, {0, 570, 0});
            Run(0.05f);
        }
        EXPECT_EQ(GetLowerLaserStates(), states);
        EXPECT_GE(time, atLeast);
    };
    runTo({1}, 0, 3);
    EXPECT_FALSE(monster->m_pCurrentSkill) << "it can use others meanwhile";
    // State 1 lasts about two seconds and state 2 about three, which agrees with the 2 and 3 in
    // the skill's row.
    runTo({1, 2}, 1.9f, 2.2f);
    runTo({1, 2, 3}, 2.9f, 3.2f);
    runTo({1, 2, 3, 0}, 1.9f, 2.2f);
    // The notice that switches the laser off names no player, but still says which skill of which
    // set it was.
    const auto last = Heard<GAMEPROTO_SC_LOWERLASER_SET>(*player, MSG_SC_LOWERLASER_SET).back();
    EXPECT_EQ(std::tuple(last.m_nTarget, last.m_nSkillId, last.m_nSkillSet), std::tuple(kNoPlayer, 1, 1));
    runTo({1, 2, 3, 0, 1}, 0, 0.2f);
    // The set is taken away while the laser is in state 1. The clients must still hear the closing
    // 0, or they would go on showing it.
    monster->SetSkillSet(-1);
    runTo({1, 2, 3, 0, 1, 0}, 0, 0.1f);
}

TEST_F(LaserSkills, FollowAPlayerWithTheirEyes) {
    Start("1 37 0 0 2000 500 0 0 10\n");
    Calm();
    ASSERT_TRUE(monster->UseSkillById(kSkillEyeLaser));
    Run(4);
    const auto getAims = [&] { return Heard<GAMEPROTO_SC_EYELASER_TARGETING>(*player, MSG_SC_EYELASER_TARGETING); };
    ASSERT_GE(getAims().size(), 2u);
    const LTVector start = player->GetPosition();
    // He has stood still so far, so the aim rests exactly on him.
    EXPECT_EQ(getAims().back().m_vTarget, start);
    // The aim must follow at its own speed and not jump the 500 cm. In one second it makes ten
    // steps of 10 cm; the margin of 15 allows for one step more or less.
    g_pServer->SetPosition(player->m_hObject, start + LTVector{500, 0, 0});
    Run(1);
    EXPECT_NEAR(getAims().back().m_vTarget.x, start.x + 100, 15) << "10 cm in 100 ms";
    Run(5.8f);
    EXPECT_EQ(GetPhases(), (std::vector{2, 3, 4, 5, 0}));
    EXPECT_FALSE(IsActive(kSkillEyeLaser));

    ASSERT_TRUE(monster->UseSkillById(kSkillEyeLaser));
    Run(4);
    // The handle is kept because player then points to the newcomer, through whom GetPhases
    // listens from here on. He has to be there before the first one goes, or nobody could hear how
    // the skill ends.
    const HCLIENT client = player->m_hClient;
    player = &AddPlayer(9, 1);
    engine.RemoveClient(client);
    // Covers both cases, whether or not the character is still in its slot after its client has
    // gone.
    if (CCharacter* const left = GetCharacterInSlot(8)) g_pServer->RemoveObject(left->m_hObject);
    ForgetMessages();
    Run(0.2f);
    EXPECT_FALSE(IsActive(kSkillEyeLaser)) << "he has left";
    EXPECT_EQ(GetPhases(), std::vector{0}) << "the clients draw no spot that is none";
}

TEST_F(LaserSkills, SweepAlongPointsOfTheLevel) {
    Start("1 41 0 0 30 1 0 0 4\n2 42 0 0 30 0 0 0 3\n3 41 0 0 0 1 0 0 4\n4 42 0 0 30 4 0 0 4\n");
    Calm();
    // 300 cm a second, from point to point 300 cm
    for (const auto& [type, seconds] : {std::pair(kSkillEyeLaserCircle, 3.0f), {kSkillEyeLaserLine, 2.0f}}) {
        SCOPED_TRACE(type);
        ForgetMessages();
        ASSERT_TRUE(monster->UseSkillById(type));
        // About 3.1 seconds pass before the sweep starts. Three stretches of 300 cm then take 3
        // seconds and two take 2. This stops 0.3 seconds before the end of the sweep, and the next
        // step goes 0.15 seconds past it, so phase 4 may come neither early nor late.
        Run(3.1f + seconds - 0.3f);
        EXPECT_EQ(GetPhases(), (std::vector{2, 3}));
        Run(0.45f);
        EXPECT_EQ(GetPhases(), (std::vector{2, 3, 4}));
        Run(4.8f);
        EXPECT_EQ(GetPhases(), (std::vector{2, 3, 4, 5, 0}));
        EXPECT_FALSE(IsActive(type));
        const auto way = Heard<GAMEPROTO_SC_EYELASER_TARGETING_NODE>(*player, MSG_SC_EYELASER_TARGETING_NODE);
        // One notice with the speed serves the whole sweep, unlike the repeated aims of the laser
        // that follows a player.
        ASSERT_EQ(way.size(), 1u);
        EXPECT_EQ(std::tuple(way[0].m_nSkillType, way[0].m_fSpeed), std::tuple(static_cast<int>(type), 30.0f));
    }
    // The set now has the skills 3 and 4. Skill 3 has a speed of 0, and skill 4 has a 4 where
    // skill 2 has a 0, although the level's points end at index 5.
    SetTable(kSkillSetTable, kSetColumns + std::string("1 1 1 0 0 3 4 0 0 3 3\n"));
    monster->SetSkillSet(1);
    for (const SkillType type : {kSkillEyeLaserCircle, kSkillEyeLaserLine}) {
        monster->UseSkillById(type);
        EXPECT_FALSE(IsActive(type)) << "no speed, no way";
    }
}

TEST_F(LaserSkills, HitWhoTouchesTheirBeam) {
    struct Case {
        LTVector centre;
        bool isHit;
    };
    // The radius is 60 and touching counts: 60 cm beside the beam is a hit, 60.1 is none. The beam
    // starts at its origin, so a sphere behind it is missed, and it ends at 50000: a centre at
    // 50061 is 61 cm past that. The direction has a length of 5, so it needn't be normalized.
    for (const Case& one : {Case{{100, 0, 0}, true},
                            {{100, 60, 0}, true},
                            {{100, 60.1f, 0}, false},
                            {{-100, 0, 0}, false},
                            {{49990, 0, 0}, true},
                            {{50061, 0, 0}, false},
                            {{}, true}})
        EXPECT_EQ(BeamHitsSphere({}, {5, 0, 0}, one.centre, 60), one.isHit) << one.centre.x << ' ' << one.centre.y;
    // Without a direction there is no beam, and even a sphere around its origin isn't hit.
    EXPECT_FALSE(BeamHitsSphere({}, {}, {}, 60));
}

TEST_F(LaserSkills, OfCubesHurtWhoStaysInThem) {
    Start("1 50 0 0 20\n2 53 1000 0\n");
    Calm();
    ASSERT_TRUE(monster->UseSkillById(kSkillCubeLaser));
    Run(3.4f);
    EXPECT_EQ(player->m_nHealth, 1000);
    // The margin of 6 admits 950 and 940, as the last portion of 10 may fall just before or after
    // this moment.
    Run(3.4f);
    EXPECT_NEAR(player->m_nHealth, 945, 6) << "20 a second, for three seconds, in portions of 10";
    Run(1.6f);
    EXPECT_EQ(GetPhases(), (std::vector{1, 2, 3, 4, 5}));
    EXPECT_FALSE(IsActive(kSkillCubeLaser));

    monster->UseSkillById(kSkillCubeLaserControl);
    EXPECT_FALSE(IsActive(kSkillCubeLaserControl)) << "not before his first phase";
    // From the first phase on the skill is accepted. What it commands is tested with a chain
    // further down.
    monster->m_nPhaseValue = 1;
    Run(0.1f);
    EXPECT_TRUE(monster->UseSkill(monster->m_pSkillList->GetSkill(kSkillCubeLaserControl)));
}

TEST_F(LaserSkills, BreatheOverTheFloor) {
    Start("1 52 0 0 50 20 0 0 0 0 Begin\n");
    Calm();
    CPlayerObj& higher = AddPlayer(9, 1);
    higher.m_nHealth = 1000;
    ASSERT_TRUE(monster->UseSkillById(kSkillFloorBreath));
    // For 6.5 seconds both players are put back before each step, 800 cm from the boss and exactly
    // 50 and 51 cm above its position. One centimetre decides: the lower one burns and the higher
    // one doesn't.
    for (int i = 0; i < 130; ++i) {
        const LTVector place = monster->GetPosition();
        g_pServer->SetPosition(player->m_hObject, place + LTVector{800, 50, 0});
        g_pServer->SetPosition(higher.m_hObject, place + LTVector{800, 51, 0});
        Run(0.05f);
    }
    // 60 lost are three seconds at the 20 a second of the row.
    EXPECT_NEAR(player->m_nHealth, 940, 3);
    EXPECT_EQ(higher.m_nHealth, 1000);
    EXPECT_EQ(GetPhases(), (std::vector{1, 2, 3, 4}));
    EXPECT_FALSE(IsActive(kSkillFloorBreath));
}

TEST_F(LaserSkills, ThrowAMonsterThatWaited) {
    constexpr int kPoison = 40;
    Start("1 51 0 0 40 300 0.5 0.5\n");
    SetTable(kAIObjectTypeTable, "id:i ai_kind:i health:i corpse_time:f life_time:f\n10 1 100 5 0\n40 1 50 1 30\n");
    // The row must be there before the set is given again below, because the waiting monster is
    // created with the set. The one that Start gave came too early for it.
    Manager().m_vecEventControlRows.push_back(std::make_shared<AICreateRecord>(AICreateRecord{.nControlKey = kPoison,
                                                                                              .nRound = 1,
                                                                                              .nObjectTypeId = kPoison,
                                                                                              .nStatId = 1,
                                                                                              .nAITableIndex = 1,
                                                                                              .nWeaponId = 1,
                                                                                              .nCount = 500}));
    // Finds the living monsters with this key, either those still waiting or those already thrown.
    const auto find = [](bool parked) {
        std::vector<AIServerObject*> found;
        for (const auto& [index, object] : Manager().m_mapAIObjects)
            if (auto* const one = dynamic_cast<AIServerObject*>(object);
                one && one->m_bAlive && one->m_nOwnerIndex == kPoison && IsParked(*one) == parked)
                found.push_back(one);
        return found;
    };
    Calm();
    monster->SetSkillSet(1);
    ASSERT_EQ(find(true).size(), 1u);
    g_pSShell->m_vMapOffset = {1000, 0, 0};
    // Longer than the life time of 30 seconds in its row, which would have ended a monster that
    // ages.
    Run(40);
    ASSERT_EQ(find(true).size(), 1u) << "it doesn't age";
    g_pServer->SetPosition(monster->m_hObject, {0, 70, 0});
    ASSERT_TRUE(monster->UseSkillById(kSkillCubePoison));
    Run(2.1f);
    ASSERT_EQ(find(false).size(), 1u);
    EXPECT_EQ(find(true).size(), 1u) << "the next one";
    AIServerObject& thrown = *find(false)[0];
    // The monster stands at x 0 and the map offset at 1000, so 500 is halfway, in line with the
    // 0.5 of the skill's row.
    EXPECT_NEAR(thrown.m_vSpawnMoveTo.x, 500, 1);
    Run(1);
    EXPECT_GT(thrown.GetPosition().x, 100);

    // Start and goal are the same point, so the throw has no direction. The monster must leave its
    // waiting place all the same.
    g_pSShell->m_vMapOffset = monster->GetPosition();  // no way at all
    monster->UseSkillById(kSkillCubePoison);
    Run(2.3f);
    ASSERT_EQ(find(false).size(), 2u);
    for (AIServerObject* const one : find(false)) EXPECT_GT(one->GetPosition().x, -1000) << "it has left its place";

    // Broken off before the throw, the skill must not use up the waiting monster.
    monster->UseSkillById(kSkillCubePoison);
    monster->m_pCurrentSkill->End();
    EXPECT_EQ(find(true).size(), 1u) << "it is still there for the next time";
    // The waiting one goes with the set, but those already thrown live on.
    monster->SetSkillSet(-1);
    EXPECT_EQ(find(true).size(), 0u);
    EXPECT_EQ(find(false).size(), 2u);
}

TEST_F(LaserSkills, BurnAndRollOverPlayers) {
    Start("1 71 0 0 0 0 0 0 0 0 Run\n2 72 0 0 0 0 0 0 0 0 Run\n");
    ASSERT_TRUE(RunScriptString(
        "AI_BossMultiBeam_ShotTime <- 2000; AI_BossMultiBeam_Speed <- 300; AI_BossMultiBeam_Damage <- 50;"
        "AI_BossLaserWave_ZoneSize <- 1.0; AI_BossLaserWave_Speed <- 1.0; AI_BossLaserWave_Damage <- 30;"));
    // The skills read the script's values when they are configured, so the set is given again
    // after the script has run.
    monster->SetSkillSet(1);
    Calm();
    Run(2.5f);
    EXPECT_EQ(player->m_nHealth, 970) << "it begins with a wave";
    // Lets the wave run out, so that the loss measured next is the beam's alone.
    Run(3);
    ForgetMessages();
    player->m_nHealth = 1000;
    ASSERT_TRUE(monster->UseSkillById(kSkillMultiBeam));
    Run(3.5f);
    // 50 a second for a shot time of 2000 ms makes 100.
    EXPECT_NEAR(player->m_nHealth, 900, 11);
    const auto beams = Heard<GAMEPROTO_SC_MULTIBEAM_BEAM>(*player, MSG_SC_MULTIBEAM_BEAM);
    ASSERT_GT(beams.size(), 40u);
    EXPECT_EQ(beams.back().m_nBeamCount, 1);
    EXPECT_EQ(GetPhases(), (std::vector{3, 4}));
    EXPECT_FALSE(IsActive(kSkillMultiBeam));

    ASSERT_TRUE(monster->UseSkillById(kSkillMultiBeam));
    Run(1.2f);
    monster->m_pCurrentSkill->End();
    // Read after the end and not before the skill, since the beam may already have burnt him in
    // these 1.2 seconds.
    const int health = player->m_nHealth;
    Run(1);
    EXPECT_EQ(player->m_nHealth, health) << "broken off";

    // The same wave took 30 from him at the start of the test.
    player->m_bRoundKick = true;
    ASSERT_TRUE(monster->UseSkillById(kSkillLaserWave));
    Run(2.5f);
    EXPECT_EQ(player->m_nHealth, health) << "he has avoided it";
}

// ---- A chain behind its boss

TEST_F(ChainsFixture, StandsStillWhileItsBossBreathes) {
    StartChains(Walker("1 20 5 0 0 0") + Walkers(2, 2));
    RunManager(3);
    ASSERT_EQ(GetChains(), (std::vector<std::vector<int>>{{1, 2, 3}}));
    SetTable(kSkillTable, "id:i type:i duration:i cool_down:i p_1..6:f animation_1..4:t\n1 52 0 0 50 0\n2 53 9000 0\n");
    SetTable(kSkillSetTable,
             "id:i rate_0..3:f skill_0..3:i condition_0..3:i\n1 1 1 0 0 1 2 0 0 3 3\n2 1 0 0 0 1 0 0 0 3\n");
    AIServerObject &boss = Monster(1), &cube = Monster(2);
    ASSERT_EQ(Manager().GetGroupHead(), &boss);
    // Four ways to lose a breath: its end, the loss of the set, an emptied list and the boss's
    // death. Death comes last, because the boss can't be used after it.
    const std::function<void()> breaks[] = {[&] { boss.m_pCurrentSkill->End(); }, [&] { boss.SetSkillSet(-1); },
                                            [&] { boss.m_pSkillList->Clear(); }, [&] { Slay(boss); }};
    for (const auto& breakOff : breaks) {
        SCOPED_TRACE(&breakOff - breaks);
        // The round before may have taken the set away, so each one gives it again and sets the
        // chain moving.
        boss.SetSkillSet(1);
        Manager().ResumeFirstGroupIfFree();
        ASSERT_TRUE(cube.m_bMoving);
        // After a restart the breath is refused, and a refused skill must not stop the chain, for
        // nothing would end to set it going again.
        Chains().m_bAfterRestart = true;
        boss.UseSkillById(kSkillFloorBreath);
        EXPECT_TRUE(cube.m_bMoving) << "refused";
        Chains().m_bAfterRestart = false;
        ASSERT_TRUE(boss.UseSkillById(kSkillFloorBreath) && boss.m_pCurrentSkill);
        EXPECT_FALSE(cube.m_bMoving);
        breakOff();
        g_pSkillManager->Update();
        EXPECT_TRUE(cube.m_bMoving);
    }
}

TEST_F(ChainsFixture, UsesTheSkillThatItsBossWants) {
    StartChains(Walker("1 20 5 0 0 0") + Walkers(2, 2));
    RunManager(3);
    AddPlayer(8, 1);
    SetTable(kSkillTable, "id:i type:i duration:i cool_down:i p_1..6:f animation_1..4:t\n1 53 9000 0\n2 50 0 0 20\n");
    SetTable(kSkillSetTable,
             "id:i rate_0..3:f skill_0..3:i condition_0..3:i\n1 1 0 0 0 1 0 0 0 3\n2 1 0 0 0 2 0 0 0 3\n");
    AIServerObject &boss = Monster(1), &cube = Monster(2), &other = Monster(3);
    // Only the boss and the second monster get a set. The boss's skill has no laser of its own to
    // fire: it makes the cube use skill 2.
    boss.SetSkillSet(1);
    cube.SetSkillSet(2);
    boss.UseSkillById(kSkillCubeLaserControl);
    EXPECT_FALSE(cube.m_pCurrentSkill) << "not before his first phase";
    boss.m_nPhaseValue = 1;
    g_pSkillManager->Update();
    SpreadOut(2000);
    RunManager(1);
    ASSERT_TRUE(cube.m_bMoving && cube.GetPathPointCount() > 0);
    ASSERT_TRUE(boss.UseSkillById(kSkillCubeLaserControl));
    EXPECT_TRUE(cube.m_pCurrentSkill && cube.m_pCurrentSkill->m_bActive);
    // It has been given no set here, so the command must pass it by.
    EXPECT_FALSE(other.m_pCurrentSkill);

    boss.m_pCurrentSkill->End();
    cube.m_pCurrentSkill->End();
    // After two seconds both must have a path again, or the chain would stay where the skills had
    // stopped it.
    for (int i = 0; i < 40; ++i) engine.RunFrame(0.05f);
    EXPECT_TRUE(boss.m_bMoving && boss.GetPathPointCount() > 0);
    EXPECT_TRUE(cube.m_bMoving && cube.GetPathPointCount() > 0) << "it goes on behind its boss";
}

}  // namespace
