/*
 * Plays scripted monsters through a whole match: they are created from a script class, search,
 * walk, fight, change phase, die and are used again. The fixture puts its own manager in the
 * global place, loads the script and makes a listener the receiver of what the rule is told. Make
 * builds a monster with its weapons, behaviour tree and two states, and queues it for the manager.
 * Play then advances engine, round time and manager together, and the tests compare health,
 * messages and the listener's records.
 */
#include "ai/scripted/behavior_tree.h"
#include "ai/scripted/controller_ex.h"
#include "ai/scripted/inventory.h"
#include "ai/scripted/object_manager_ex.h"
#include "ai/scripted/server_object_ex.h"
#include "ai/scripted/tree_leaves.h"
#include "ai/scripted/weapon.h"
#include "modes/aimode/ai_mode_player.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "tests/ai/monsters_fixture.h"

#include <utility>

namespace {

/// What the rule is told.
struct Listener : BaseClass {
    std::uint32_t ObjectMessageFn(HOBJECT, MessageReader message) override {
        // Reading the number moves the reader on, so Unpack gets it at the first field of the
        // message.
        const std::uint32_t number = message.ReadBits(32);
        if (number == kObjectMessageAIPhase) phases.push_back(Unpack<AIPhaseMessage>(message).m_nPhase);
        if (number == kObjectMessageMonsterDied) {
            const auto death = Unpack<MonsterDiedMessage>(message);
            isSpecialKill = death.m_bSpecialKill;
            dead.push_back(death.m_nAIIndex);
        }
        return 0;
    }
    std::vector<int> phases, dead;
    bool isSpecialKill = false;
};

/// Monsters of a script in a match against monsters. They claw, and shoot once they are hurt.
class ScriptedMatch : public MonstersFixture {
protected:
    void SetUp() override {
        StartMonsters("");
        // The global has to point to this manager before the match is prepared and monsters are
        // made. The old one is kept for TearDown.
        previous = std::exchange(g_pAIServerObjectManager, &manager);
        manager.PrepareMatch();
        manager.StartRound(0);
        // Script distances are in metres and the engine's units are centimetres: a SearchRange of
        // 30 becomes 3000. The claw does 10 damage from 2 m and the gun 45 from 20 m, and both
        // strike 0.1 s after they begin. Damages of 10 and 45 let a test tell from the lost health
        // which weapon was at work.
        ASSERT_TRUE(RunScriptString(R"(
            ::Brute <- {
                function Init(monster) {
                    monster.Speed = 500;
                    monster.HP = 200;
                    monster.SearchRange = 30;
                    monster.SearchRangeAngle = 360;
                    monster.SearchInterval = 0.1;
                    monster.AddWeapon("AIWeaponEx", "Claw");
                    monster.AddWeapon("AIWeaponEx", "Gun");
                }
            };
            ::Arm <- function(weapon, damage, range) {
                weapon.SetFireType(0, WeaponType.CUSTOM_FIRE);
                weapon.SetFireInterval(0, 0.5);
                weapon.SetFireAttackDelay(0, 0.1);
                weapon.SetFireDamageAmount(0, damage);
                weapon.SetFireRange(0, range);
                weapon.SetDamageRange(0, range + 1);
            };
            ::Claw <- { function Init(weapon) { ::Arm(weapon, 10, 2); } };
            ::Gun <- { function Init(weapon) { ::Arm(weapon, 45, 20); } };
        )"));
        listener = &Create<Listener>("BaseClass");
        // Messages for the rule go to the object of the round manager, so they end up in the
        // listener.
        g_pRoundMgr->m_hObject = listener->m_hObject;
    }
    void TearDown() override {
        // The global is put back before the manager is emptied, so it doesn't keep pointing to a
        // member of this fixture.
        g_pAIServerObjectManager = previous;
        manager.Clear();
    }

    /// As the modes do it.
    AIServerObjectEx& Make(const LTVector& place) {
        AIServerObjectEx& monster = *manager.CreateAI3Object(10, "AIServerObjectEx", "Brute");
        // Init adds the weapons, so the inventory is emptied before it. That way the claw has
        // index 0 and the gun index 1, which the states below rely on, also when the manager hands
        // out a used monster.
        monster.m_pInventory->Clear();
        CallScriptMemberFunction("Brute", "Init", monster);
        monster.m_pInventory->InitScripts();
        monster.ApplyTuning();
        monster.AddAllPlayersAsAggroCandidates();
        AIObjectControllerEx& brain = *monster.GetController();
        // The parallel node runs both branches in a tick, so the monster can strike while it
        // searches or walks. In a single priority node the attack would have to compete with the
        // movement.
        auto tree = std::make_unique<ParallelNode>();
        auto& moves = tree->Add<PriorityNode>();
        moves.Add<SearchNearestCharacter>(true);
        moves.Add<MoveTowardTarget>();
        tree->Add<PriorityNode>().Add<CallFunction>([&brain] { brain.AttackIfInRange(0); });
        brain.m_pTree = std::move(tree);
        // With 200 health the monster changes to state 1 at half of it, and there takes the gun.
        // The functions refer to the monster and its controller, so they mustn't outlive them.
        // ChangeState is qualified because AIObjectController has one of its own for the AI
        // states.
        brain.DefineState(0, {.update = [&] {
                              if (monster.m_nHealth <= 100) brain.FSM::ChangeState(1);
                          }});
        brain.DefineState(1, {.begin = [&] { monster.ChangeWeaponByIndex(1); }});
        brain.FSM::ChangeState(0);
        monster.OnSpawn(place, {}, 0);
        manager.QueuePendingAdd(&monster);
        return monster;
    }
    CPlayerObj& AddFighter(std::uint8_t slot, const LTVector& place) {
        CPlayerObj& player = AddPlayer<AIModePlayerController>(slot, 1);
        player.m_bFirstUpdateDone = true;
        player.m_nHealth = player.m_nMaxHealth = 1000;
        g_pServer->SetPosition(player.m_hObject, place);
        return player;
    }
    // The manager is updated after the engine frame and the round time, so phases that depend on
    // time see the new value.
    void Play(float seconds) {
        for (float time = 0; time < seconds; time += 0.1f) {
            engine.RunFrame(0.1f);
            g_pRoundMgr->m_fRoundPlayTime += 0.1f;
            manager.Update(0.1f);
        }
    }

    AIServerObjectManagerEx manager;
    AIServerObjectManager* previous = nullptr;
    Listener* listener = nullptr;
};

TEST_F(ScriptedMatch, AMonsterFightsWithTwoWeapons) {
    CPlayerObj& player = AddFighter(8, {0, 0, 1500});
    AIServerObjectEx& monster = Make({0, 0, 0});
    const int index = monster.GetAIIndex();
    EXPECT_EQ(monster.m_nHealth, 200);
    Play(1);
    EXPECT_EQ(CountHeard(player, MSG_SC_AI_ADD), 1u);
    EXPECT_GT(CountHeard(player, MSG_SC_AIPOSVELOCITY), 0u);
    Play(5);
    EXPECT_EQ(monster.GetTargetHandle(), player.m_hObject);
    EXPECT_NEAR(VectorDistance(monster.GetPosition(), player.GetPosition()), 180, 60) << "as near as its claws need";
    const int afterClaws = player.m_nHealth;
    EXPECT_LT(afterClaws, 1000);
    // Claws take 10 at a time. A remainder would mean that the gun had fired already.
    EXPECT_EQ((1000 - afterClaws) % 10, 0);

    ForgetMessages();
    // 200 - 120 leaves 80, below the 100 at which state 0 changes to state 1. The player then
    // moves to 2800, about 1500 from the monster: far beyond the claws but within the 2000 of the
    // gun, so it needn't come nearer. Losing more than 45 takes more than one shot.
    Hit(player, monster, 120);
    EXPECT_EQ(monster.m_nHealth, 80);
    g_pServer->SetPosition(player.m_hObject, {0, 0, 2800});
    Play(3);
    EXPECT_EQ(CountHeard(player, MSG_SC_AIMODE_FSM_STATE), 1u);
    EXPECT_GT(VectorDistance(monster.GetPosition(), player.GetPosition()), 700) << "it shoots from where it is";
    EXPECT_LT(player.m_nHealth, afterClaws - 45);

    EXPECT_EQ(listener->dead, std::vector<int>{});
    Hit(player, monster, 200);
    EXPECT_EQ(listener->dead, std::vector<int>{index});
    EXPECT_FALSE(listener->isSpecialKill);
    const int atItsDeath = player.m_nHealth;
    // Someone who joins after the death has to hear of the monster and also that it is dead. The
    // other player's health shows that the dead monster doesn't go on shooting.
    CPlayerObj& late = AddFighter(9, {});
    GetUserInfoSlot(9)->nTeamNumber = 1;
    GetUserInfoSlot(9)->bJoinedLate = true;
    Play(3);
    EXPECT_EQ(player.m_nHealth, atItsDeath);
    EXPECT_EQ(CountHeard(late, MSG_SC_AI_ADD), 1u);
    EXPECT_EQ(CountHeard(late, MSG_SC_AI2MODE_DEADAI), 1u);
}

TEST_F(ScriptedMatch, AMonsterComesBackAsANewOne) {
    AddFighter(8, {0, 0, 1500});
    AIServerObjectEx& monster = Make({0, 0, 0});
    Play(1);
    const float range = monster.m_fSearchRange;
    EXPECT_EQ(range, 3000);
    // Changed by hand, to see below that the next life doesn't inherit it.
    monster.m_bFlatFacing = true;
    monster.KillSelf();
    EXPECT_TRUE(listener->isSpecialKill);
    Play(8);
    EXPECT_EQ(manager.m_mapAIObjects.size(), 0u);
    EXPECT_FALSE(monster.m_hPendingTarget || monster.GetTargetHandle());

    // The same address shows that the manager used the dead monster again. Its range has to be
    // 3000 once more: converting the old value a second time would give 300000.
    ASSERT_EQ(&Make({0, 0, 500}), &monster);
    EXPECT_EQ(monster.m_fSearchRange, range);
    EXPECT_EQ(monster.m_nHealth, 200);
    EXPECT_FALSE(monster.m_bFlatFacing);
    Play(5);
    EXPECT_TRUE(monster.GetTargetHandle());
    monster.KillSelf();
    EXPECT_EQ(listener->dead.size(), 2u);

    // The handle is taken before Clear, because the monster can't be asked for its weapon
    // afterwards.
    const HOBJECT weapon = monster.GetCurrentWeapon()->m_hObject;
    manager.Clear();
    RunFrames(2);
    EXPECT_EQ(g_pServer->ObjectOf(weapon), nullptr) << "its weapons go with it";
}

TEST_F(ScriptedMatch, OnlyTheMonsterOfAMissingRowIsMissing) {
    std::string errors;
    engine.onPrint = [&](PrintLevel level, std::string_view text) {
        if (level == PrintLevel::Error) errors += text;
    };
    EXPECT_EQ(manager.CreateAI3Object(4711, "AIServerObjectEx", "Brute"), nullptr);
    EXPECT_NE(errors.find("4711"), errors.npos);
    EXPECT_EQ(manager.CreateAI3Object(10, "AIServerObject", "Brute"), nullptr) << "that class knows no scripts";
    // The function refers to the local string, so it is taken away before that goes out of scope.
    engine.onPrint = {};
    EXPECT_TRUE(manager.m_mapAIObjects.empty());
    EXPECT_NE(manager.CreateAI3Object(10, "AIServerObjectEx", "Brute"), nullptr);
}

TEST_F(ScriptedMatch, PhasesFollowHealthOrTime) {
    AIServerObjectEx& monster = Make({});
    // The triggers are percentages of health. Those for 4 and -1 name phases that don't exist and
    // have no effect: 3 stays the last one.
    monster.SetHPTrigger(2, 50);
    monster.SetHPTrigger(3, 50);
    monster.SetHPTrigger(4, 50);
    monster.SetHPTrigger(-1, 50);
    Play(1);
    EXPECT_EQ(listener->phases, std::vector<int>{1});
    CPlayerObj& player = AddFighter(8, {0, 0, 9000});
    // 100 of 200 is exactly 50 percent, which meets the triggers of phases 2 and 3 at once. A call
    // of CheckPhase still takes one step, and the next step comes while the match plays on.
    Hit(player, monster, 100);
    EXPECT_TRUE(monster.CheckPhase());
    EXPECT_EQ(monster.m_nPhase, 2) << "one step at a time";
    Play(1);
    EXPECT_EQ(listener->phases.back(), 3);
    EXPECT_FALSE(monster.CheckPhase()) << "that was the last one";

    AIServerObjectEx& clock = Make({900, 0, 0});
    // With this setting the trigger is compared with the round's play time instead of health, so
    // 30 now means 30 s. After a few seconds of play it is still phase 1.
    clock.m_nPhaseTrigger = 2;
    clock.SetHPTrigger(2, 30);
    Play(1);
    EXPECT_EQ(clock.m_nPhase, 1);
    g_pRoundMgr->m_fRoundPlayTime = 30;
    clock.CheckPhase();
    EXPECT_EQ(clock.m_nPhase, 2);
}

TEST_F(ScriptedMatch, HealthCallsBackOnce) {
    AIServerObjectEx& monster = Make({});
    CPlayerObj& player = AddFighter(8, {0, 0, 9000});
    Play(1);
    std::vector<int> called;
    // The thresholds are percent of 200 health, so 140 and 80. The hits leave 190, then 130, which
    // calls the first, and its own hit leaves 129. That is still below 140, so a callback that
    // stayed registered during its call would call itself without end. The hit of 100 then leaves
    // 29 and calls the second.
    monster.AddHPCallback(70, [&] {
        called.push_back(70);
        Hit(player, monster, 1);  // hurts it while it is called
    });
    monster.AddHPCallback(40, [&] { called.push_back(40); });
    Hit(player, monster, 10);
    EXPECT_EQ(called, std::vector<int>{});
    Hit(player, monster, 60);
    EXPECT_EQ(called, std::vector<int>{70});
    Hit(player, monster, 100);
    Hit(player, monster, 1);
    EXPECT_EQ(called, (std::vector<int>{70, 40}));
}

TEST_F(ScriptedMatch, AMonsterTurnsOnItsFirstAttacker) {
    // Both stand 9000 away, beyond the search range of 3000, so the monster can get a target only
    // through being hit.
    CPlayerObj& first = AddFighter(8, {0, 0, 9000});
    CPlayerObj& second = AddFighter(9, {0, 0, 9000});
    AIServerObjectEx& monster = Make({});
    Play(1);
    first.m_bAlive = false;
    Hit(first, monster, 1);
    EXPECT_FALSE(monster.GetTargetHandle()) << "he is dead";
    first.m_bAlive = true;
    Hit(first, monster, 1);
    // The second attacker does more damage, yet the first one stays the target.
    Hit(second, monster, 5);
    EXPECT_EQ(monster.GetTargetHandle(), first.m_hObject);
    EXPECT_TRUE(monster.CompareAggro(first.m_hObject, second.m_hObject));
    EXPECT_FALSE(monster.CompareAggro(second.m_hObject, first.m_hObject));
    // The second argument decides: after 2 the monster still has a target, after 12 both the
    // target and the pending one are gone.
    manager.NotifyTargetLost(first.m_hObject, 2);
    EXPECT_TRUE(monster.GetTargetHandle());
    manager.NotifyTargetLost(first.m_hObject, 12);
    EXPECT_FALSE(monster.GetTargetHandle() || monster.m_hPendingTarget);
}

TEST_F(ScriptedMatch, AMonsterSearchesInFrontOfItself) {
    AIServerObjectEx& monster = Make({});
    monster.m_fSearchRange = 1000;
    monster.m_fSearchRangeMin = 100;
    monster.m_fSearchRangeAngle = 0.8f;
    const LTVector position = monster.GetPosition();
    // The monster faces along z. Up to the minimum range of 100 it notices places behind it too,
    // and both range limits are inclusive. The angle is in radians to either side: 500, 500 lies
    // at 0.785 and is inside 0.8, while 500, 400 lies at 0.896 and is outside. Seen from the x
    // axis the latter is at 0.675, so turning the monster brings it in.
    const std::pair<LTVector, bool> places[] = {{{0, 0, -100}, true},  {{0, 0, -101}, false}, {{0, 0, 1000}, true},
                                                {{0, 0, 1001}, false}, {{500, 0, 500}, true}, {{500, 0, 400}, false}};
    for (const auto& [place, isInside] : places)
        EXPECT_EQ(monster.IsInSearchArea(position + place), isInside) << place.x << " " << place.z;
    monster.SetFacing({1, 0, 0});
    EXPECT_TRUE(monster.IsInSearchArea(position + LTVector{500, 0, 400}));
    monster.m_bFlatFacing = true;
    // Straight up leaves nothing once the height is taken out, so the old direction is kept rather
    // than a zero vector.
    monster.SetFacing({0, 1, 0});
    EXPECT_EQ(monster.m_vFacingDirection, (LTVector{1, 0, 0}));
}

TEST_F(ScriptedMatch, SpecialAmmunitionSlowsItsWeapon) {
    AIServerObjectEx& monster = Make({});
    const auto& weapon = dynamic_cast<AIWeaponEx&>(*monster.GetCurrentWeapon());
    WeaponBute ice;
    ice.SpecialWeaponType = 4;
    ice.SpecialWeaponEffectTimePerAmmo = 1;
    // A rate of 0.5 halves the walking speed and doubles the fire interval from 0.5 to 1 s. The
    // effect lasts 1 s, so after 1.5 s both are back.
    ice.SpecialWeaponSpeedRatePerAmmo = 0.5f;
    Play(1);
    monster.AddSlowEffect({.m_tWeaponType = 1}, ice);
    EXPECT_EQ(monster.m_fMoveSpeedRate, 0.5f);
    EXPECT_EQ(weapon.GetFireInterval(0), 1) << "twice as long";
    Play(1.5f);
    EXPECT_EQ(monster.m_fMoveSpeedRate, 1);
    EXPECT_EQ(weapon.GetFireInterval(0), 0.5f);
}

}  // namespace
