// What monsters do by the state and the row of behaviour that their control row names.

#include "ai/skills/skill.h"
#include "ai/states/controller.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "protocol/ai.h"
#include "tests/ai/monsters_fixture.h"

namespace {

class MonsterStates : public MonstersFixture {
protected:
    /// A player stands ten metres before them.
    CPlayerObj& StartWithPlayer(const std::string& rows) {
        StartMonsters("");
        host::Level level;
        // The upper side of the floor lies at height 0, and the player is put at 90.
        level.boxes = {{{-5000, -20, -5000}, {5000, 0, 5000}}};
        engine.SetLevel("test", std::move(level));
        SetTable(kAIObjectTypeTable, "id:i ai_kind:i health:i corpse_time:f speed:f\n10 1 100 5 400\n");
        // At a distance of 1000 the player is within the sight range of 3000 but outside the
        // attack range of 300, so a monster has to walk before it can attack.
        SetTable(kAIWeaponTable, "id:i weapon:i attack_range:f chase_range:f sight_range:f\n1 1 300 250 3000\n");
        SetTable(kAIDataTable,
                 "id:i think_interval:i start_move:i can_attack:i attack_delay:i attack_delay_2:i targeting_type:i "
                 "scan_interval:i\n1 100 2 1 500 500 1 100\n");
        SetRows(rows);
        StartWorld();
        CPlayerObj& player = AddPlayer(8, 1);
        g_pServer->SetPosition(player.m_hObject, {0, 90, 1000});
        return player;
    }
    void Live(float seconds) {
        // Runs in frames of a tenth of a second; Live(0.1f) is exactly one.
        for (float time = 0; time < seconds; time += 0.1f) engine.RunFrame(0.1f);
    }
};

// Two monsters differ just in their start state: with 2 the hunter goes to the player, with 3 the
// guard stays where it is.
TEST_F(MonsterStates, HuntOrStandGuard) {
    const CPlayerObj& player =
        StartWithPlayer(Row("1 1 10 1 2 0") + "  start_state 2\n" + Row("2 1 10 1 2 0") + "  start_state 3\n");
    Live(1);
    AIServerObject &hunter = Monster(1), &guard = Monster(2);
    // Read after the first second, so that what happens while the monsters come into the world
    // doesn't count as leaving the post.
    const LTVector post = guard.GetPosition();
    ForgetMessages();
    Live(6);
    EXPECT_EQ(hunter.m_Target.m_hObject, player.m_hObject);
    // The attack range is 300; the other 50 are leeway for where the hunter stops.
    EXPECT_LT(VectorDistance(hunter.GetPosition(), {0, 90, 1000}), 350);
    EXPECT_EQ(guard.GetPosition(), post);
    const std::size_t attacks = CountHeard(player, MSG_SC_AI_ANIMATION);
    EXPECT_GT(attacks, 2u) << "of the hunter";
    // Six seconds with an attack delay of 500 leave room for about twelve attacks, and the way
    // there takes some of that time.
    EXPECT_LT(attacks, 12u) << "half a second lies between two";
}

TEST_F(MonsterStates, AttackWhoComesToTheirPost) {
    const CPlayerObj& player = StartWithPlayer(Row("1 1 10 1 2 0") + "  start_state 3\n");
    Live(1);
    EXPECT_EQ(CountHeard(player, MSG_SC_AI_ANIMATION), 0u);
    // From 1000 away to 200, which is inside the attack range of 300.
    g_pServer->SetPosition(player.m_hObject, {0, 90, 200});
    Live(3);
    EXPECT_GT(CountHeard(player, MSG_SC_AI_ANIMATION), 1u);
}

TEST_F(MonsterStates, AttackNeitherInASkillNorAfterDeath) {
    const CPlayerObj& player = StartWithPlayer(Row("1 1 10 1 2 0") + "  start_state 2\n");
    Live(5);
    AIServerObject& monster = Monster(1);
    // Without delays two seconds are ample for an attack, so a count of zero means that attacks
    // are held back.
    monster.m_nAttackDelay = monster.m_nAttackDelay2 = 0;
    const auto countAttacks = [&] {
        ForgetMessages();
        Live(2);
        return CountHeard(player, MSG_SC_AI_ANIMATION);
    };
    // Both objects live on the stack and the monster keeps a pointer to the skill, so the pointer
    // must be cleared before the test ends.
    SkillInfo info;
    info.m_bUsableInAction = true;
    Skill skill;
    skill.m_nType = kSkillLaser;
    skill.m_pInfo = &info;
    monster.m_pCurrentSkill = &skill;
    EXPECT_GT(countAttacks(), 0u) << "this one shows nothing of its own";
    // The laser holds attacks back once it has an animation. The speed skill below has the same
    // animation and doesn't.
    info.m_Animations[0] = "laser";
    EXPECT_EQ(countAttacks(), 0u);
    skill.m_nType = kSkillSpeed;
    EXPECT_GT(countAttacks(), 0u);
    monster.m_pCurrentSkill = nullptr;

    const auto isAboutToAttack = [&] {
        return monster.m_pTimer[kThinkTimer]->m_bDone && monster.m_pTimer[kAttackTimer]->m_bDone;
    };
    // Waits up to twenty frames for a moment when both timers have run out and the player is in
    // range. The monster would attack next, so the silence after its death is due to the death and
    // not to a delay.
    for (int i = 0; i < 20 && !isAboutToAttack(); ++i) Live(0.1f);
    ASSERT_TRUE(isAboutToAttack() && monster.m_bInAttackRange);
    Slay(monster);
    EXPECT_EQ(countAttacks(), 0u);
}

TEST_F(MonsterStates, AreMetWhereAKickHasThrownThem) {
    CPlayerObj& player = StartWithPlayer(Row("1 1 10 1 2 0") + "  start_state 3\n");
    Live(1);
    AIServerObject& monster = Monster(1);
    monster.m_fKnockWeight = 100;
    player.m_fKnockDistance = 500;
    const int cell = monster.GetGridCell();
    DamageStruct{.m_fDamageAmount = 1, .m_eDamageType = kDamageRoundKick}.Send(player.m_hObject, monster.m_hObject,
                                                                               true);
    // No frame has run since the kick, so the throw itself must have entered the monster in its
    // new grid cell.
    EXPECT_NE(monster.GetGridCell(), cell);
}

// Monster 2 names monster 1 as its leader by linked_ai_index. It has no target of its own after
// six seconds, although its leader has long had one, and takes the player as its target after the
// leader is hit.
TEST_F(MonsterStates, CallTheirFollowersWhenTheyAreHurt) {
    const CPlayerObj& player = StartWithPlayer(Row("1 1 10 1 2 0") + "  start_state 2\n" + Row("2 1 10 1 2 0") +
                                               "  start_state 0  linked_ai_index 1\n");
    Live(6);
    EXPECT_EQ(Monster(1).m_Target.m_hObject, player.m_hObject);
    EXPECT_FALSE(Monster(2).m_Target.m_hObject);
    // Ten of the leader's 100 health, so it survives to call.
    DamageStruct{.m_fDamageAmount = 10, .m_tWeaponType = 1, .m_eDamageType = kDamageShot}.Send(
        player.m_hObject, Monster(1).m_hObject, true);
    Live(1);
    EXPECT_EQ(Monster(2).m_Target.m_hObject, player.m_hObject);
}

}  // namespace
