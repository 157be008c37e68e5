/*
 * Tests the parts of one scripted monster by driving them by hand: damage and reuse, its
 * inventory's attacks, the choice of a target, the behaviour tree, the states and jumps. The
 * monster doesn't walk, and its targets only note the blows they get, so a test sets distances and
 * health itself and reads the hits. Which parts move on depends on what a test calls: Run advances
 * the inventory alone, while the controller needs its own Update. Resetting the monster between
 * two lives has to clear attack, timers, skills and states, and several tests check that nothing
 * is left over.
 */
#include "ai/scripted/behavior_tree.h"
#include "ai/scripted/controller_ex.h"
#include "ai/scripted/inventory.h"
#include "ai/scripted/server_object_ex.h"
#include "ai/scripted/target_finders.h"
#include "ai/scripted/tree_leaves.h"
#include "ai/scripted/weapon.h"
#include "ai/skills/parked_monsters.h"
#include "ai/skills/skill.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "player/player_obj.h"
#include "protocol/monster_notices.h"
#include "shell/math.h"
#include "tests/support/fighters.h"

#include <string>
#include <vector>

namespace {

struct Target : CPlayerObj {
    // Health isn't touched, so a target survives any number of blows and keeps the health that the
    // choice by HP was set up with.
    bool ApplyDamage(HOBJECT, DamageStruct& hit) override {
        hits.push_back(hit.m_fDamageAmount);
        return true;
    }
    std::vector<float> hits;
};

/// Stands where it is and says where it wants to go.
struct Fighter : AIServerObjectEx {
    void InitialUpdate(void* data, float value, bool aiObject) override {
        AIServerObjectEx::InitialUpdate(data, value, aiObject);
        // The controller is fetched after the base's InitialUpdate. A derived fighter with its own
        // CreateController gets that one here.
        controller = GetController();
        m_bAlive = true;
        m_fSearchRange = 5000;
        // A little more than a quarter turn, 1.571, to either side. Targets straight along the x
        // axis are therefore still seen by a monster that faces along z.
        m_fSearchRangeAngle = 1.6f;
    }
    // Claims success without moving, so targets have to be brought into reach by the test.
    bool FollowPath(const LTVector& point, bool*) override {
        way = point;
        return true;
    }
    void StopMoving() override { way = {}; }

    AIObjectControllerEx* controller = nullptr;
    LTVector way;
};

// What belongs to one life. ResetForReuse puts these members back to the initial values given
// here, so a new member needs one that suits a fresh monster.
struct StingerLife {
    int m_nStings = 3;
    std::vector<int> m_Pains;
};
struct Stinger : WithLife<AIServerObjectEx, StingerLife> {
    void OnHurt(HOBJECT, const DamageStruct&, int damage) override { m_Pains.push_back(damage); }
};

class ScriptedMonsters : public FightFixture {
protected:
    void SetUp() override {
        StartFight(kGameTypeAI);
        monster = &Create<Fighter>("AIServerObjectEx");
    }

    Target& AddTarget(int slot, const LTVector& position, int health = 100) {
        auto& target = Add<Target>(static_cast<std::uint8_t>(slot), 1);
        target.m_nHealth = health;
        g_pCommon->SetFlags(target.m_hObject, FlagWord::Kind, kKindPlayer, ~0u);
        g_pServer->SetPosition(target.m_hObject, position);
        RunFrames(2);
        return target;
    }
    // Weapon 0 is taken into use whatever number the new one has, so a second call leaves the
    // first weapon in the monster's hand. Ranges are in metres: fire range 3 is 300 units and
    // damage range 4 is 400.
    AIWeaponEx& AddWeapon(int damage) {
        auto& weapon = dynamic_cast<AIWeaponEx&>(*monster->m_pInventory->CreateWeapon("AIWeaponEx"));
        monster->m_pInventory->ChangeWeaponByIndex(0);
        weapon.SetFireType(0, AIWeapon::kCustomFire);
        weapon.SetFireInterval(0, 1);
        weapon.SetFireAttackDelay(0, 0.5f);
        weapon.SetFireDamageAmount(0, damage);
        weapon.SetFireRange(0, 3);
        weapon.SetDamageRange(0, 4);
        return weapon;
    }
    // Runs no engine frames and doesn't update the controller, so only attacks and the inventory's
    // own timers move on.
    void Run(float seconds) {
        for (float time = 0; time < seconds; time += 0.1f) monster->m_pInventory->Update(0.1f);
    }

    Fighter* monster = nullptr;
};

using Hits = std::vector<float>;

TEST_F(ScriptedMonsters, BeginEachLifeAnewAndHearWhatHurtsThem) {
    auto& stinger = Create<Stinger>("AIServerObjectEx");
    stinger.SetAIIndex(5);
    stinger.m_bAlive = true;
    stinger.m_nHealth = 100;
    stinger.m_nStings = 1;
    const auto hit = [&](float damage) {
        DamageStruct blow{.m_fDamageAmount = damage, .m_tWeaponType = kScriptedHit, .m_eDamageType = kDamageUnscaled};
        return stinger.ApplyDamage({}, blow);
    };
    EXPECT_TRUE(stinger.CanBeKilled());
    // While the cap holds, the blow of 100 is refused whole because it would take all the health.
    // The one of 30 goes through and leaves 70, which the last blow takes exactly, once the guard
    // is off. That one kills, so OnHurt isn't called for it.
    stinger.StartHitCap(2);
    EXPECT_FALSE(stinger.CanBeKilled());
    EXPECT_FALSE(hit(100));
    EXPECT_TRUE(hit(30));
    EXPECT_EQ(stinger.m_Pains, std::vector{30});
    stinger.m_bDeathGuard = false;
    EXPECT_TRUE(hit(70));
    EXPECT_FALSE(stinger.m_bAlive);
    EXPECT_EQ(stinger.m_Pains, std::vector{30}) << "whoever dies feels nothing more";

    stinger.ResetForReuse();
    EXPECT_EQ(stinger.m_nStings, 3);
    EXPECT_TRUE(stinger.m_Pains.empty());
}

TEST_F(ScriptedMonsters, WaitOutsideTheLevelUntilTheyAreSpawned) {
    RunFrames(1);
    // Parking also stops the think timer. OnSpawn has to start it again, or the monster would
    // stand in the level without thinking.
    Park(*monster);
    EXPECT_TRUE(IsParked(*monster));
    EXPECT_FALSE(monster->m_pTimer[kThinkTimer]->IsRunning());
    monster->OnSpawn({100, 0, 200}, {}, 0);
    EXPECT_FALSE(IsParked(*monster));
    EXPECT_TRUE(monster->m_pTimer[kThinkTimer]->IsRunning());
    EXPECT_EQ(monster->CCharacter::GetPosition(), (LTVector{100, 0, 200}));
}

TEST_F(ScriptedMonsters, HitWithTheWeaponInUse) {
    // The reach is measured on the ground: 400 along x counts, 900 of height doesn't.
    Target& target = AddTarget(8, {400, 900, 0});
    // The first weapon stays in use, so the blows are 10 + 2 = 12.
    AddWeapon(10).SetDamageBonus(2);
    AddWeapon(30).m_fDamageScale = 1.15f;
    monster->controller->SetTarget(target.m_hObject, 0);
    AIInventory& inventory = *monster->m_pInventory;
    inventory.StartAttack(0);
    Run(0.4f);
    EXPECT_EQ(target.hits, Hits{}) << "the blow takes half a second";
    Run(0.3f);
    EXPECT_EQ(target.hits, Hits{12}) << "four metres away, whatever the height";
    // The interval of 1 s would leave room for a second blow in these 2 s. One request makes one
    // attack, so only one comes.
    inventory.StartAttack(0);
    Run(2);
    EXPECT_EQ(target.hits, (Hits{12, 12})) << "asked for once more";

    inventory.ChangeWeaponByIndex(1);
    Run(0.1f);
    // 30 * 1.15 is 34.5, and the fraction is dropped.
    inventory.StartAttack(0);
    Run(1);
    EXPECT_EQ(target.hits, (Hits{12, 12, 34}));
    // Lets the last attack's interval run out, so that the next request can fail only because of
    // the distance: 401 is just past the 400 of the damage range.
    Run(1);
    g_pServer->SetPosition(target.m_hObject, {401, 0, 0});
    inventory.StartAttack(0);
    Run(3);
    EXPECT_EQ(target.hits.size(), 3u) << "out of reach";

    std::string errors;
    engine.onPrint = [&](PrintLevel, std::string_view text) { errors += text; };
    EXPECT_EQ(inventory.CreateWeapon("CPlayerObj"), nullptr);
    engine.onPrint = {};
    EXPECT_NE(errors.find("CPlayerObj"), errors.npos);

    // The weapon is taken away in the middle of an attack. Neither the blow still to come nor a
    // new request may then reach for it, and the emptied inventory has to accept a weapon again.
    inventory.StartAttack(0);
    inventory.Clear();
    EXPECT_EQ(monster->GetCurrentWeapon(), nullptr);
    inventory.StartAttack(0);
    RunFrames(1);
    Run(2);
    AddWeapon(5);
    EXPECT_NE(monster->GetCurrentWeapon(), nullptr);
}

TEST_F(ScriptedMonsters, BeginTheirNextLifeWithoutAnAttack) {
    const Target& target = AddTarget(8, {400, 0, 0});
    AddWeapon(10);
    AIInventory& inventory = *monster->m_pInventory;
    monster->controller->SetTarget(target.m_hObject, 0);
    inventory.StartAttack(0);
    // 0.1 s is missing until the blow. If it survived the reset it would land during the next 0.4
    // s, before the new attack's own 0.5 s are over.
    Run(0.4f);
    monster->RequestStopAttack();
    inventory.SetTimer(1, false, "another");
    monster->ResetForReuse();
    EXPECT_FALSE(inventory.IsTimerRunning("another"));

    monster->controller->SetTarget(target.m_hObject, 0);
    inventory.StartAttack(0);
    Run(0.4f);
    EXPECT_EQ(target.hits, Hits{}) << "the old blow is forgotten";
    // Asked for while the first attack is still under way, and carried out after it. That makes
    // two blows, where a remembered order to stop would have prevented them.
    inventory.StartAttack(0);
    Run(2);
    EXPECT_EQ(target.hits, (Hits{10, 10})) << "and so is the order to stop";
}

TEST_F(ScriptedMonsters, ChooseTheirTargetByAgroType) {
    // Slots 8 to 10 are the proper candidates. The other three would each win some choice if they
    // weren't left out: 11 and 13 as the nearest or the weakest, 12 as the farthest or the
    // strongest.
    AddTarget(8, {300, 0, 0}, 50);
    AddTarget(9, {100, 0, 0}, 70);
    AddTarget(10, {900, 0, 0}, 60);
    AddTarget(11, {10, 0, -5}, 1);     // behind
    AddTarget(12, {9000, 0, 0}, 900);  // too far away
    GetUserInfoSlot(AddTarget(13, {5, 0, 0}, 2).tCharacterIndex)->bComputer = true;
    AIObjectControllerEx& controller = *monster->controller;
    const auto slotOfTarget = [&] {
        const CCharacter* const target = controller.GetTargetCharacter();
        return target ? target->tCharacterIndex : -1;
    };
    const auto choose = [&](BehaviorTreeNode& finder, int agroType) {
        // The finder keeps a target it has, so without this the first choice would stand for all
        // the others.
        controller.ClearTarget();
        controller.m_nAgroType = agroType;
        finder.Tick(controller);
        return slotOfTarget();
    };
    monster->m_bRandomSearchInterval = false;
    AgroTargetFinder finder;
    finder.Initialise(controller);
    const std::pair<int, int> expected[] = {{kAgroFar, 10},    {kAgroNear, 9}, {kAgroMostHP, 9},
                                            {kAgroLeastHP, 8}, {0, -1},        {7, -1}};
    for (const auto& [agroType, slot] : expected) EXPECT_EQ(choose(finder, agroType), slot) << agroType;

    EXPECT_NE(choose(finder, kAgroMostDamage), -1) << "anybody while nobody has hurt it";
    // Each hit is cut to a whole number before it is added: 12 + 3 is 15, whereas the sum of 16.6
    // would give 16. What the monster does to itself isn't counted.
    const DamageStruct hits[] = {{.m_fDamageAmount = 12.7f}, {.m_fDamageAmount = 3.9f}};
    const HOBJECT attacker = g_pCharacterMgr->GetCharacter(8)->m_hObject;
    for (const DamageStruct& hit : hits) controller.OnDamaged(attacker, &hit);
    controller.OnDamaged(monster->m_hObject, &hits[0]);
    EXPECT_EQ(std::pair(controller.GetDamageBy(attacker), controller.GetDamageBy(monster->m_hObject)),
              std::pair(15, 0));
    EXPECT_EQ(choose(finder, kAgroMostDamage), 8);
    controller.m_nAgroType = kAgroNear;
    finder.Tick(controller);
    EXPECT_EQ(slotOfTarget(), 8) << "it doesn't search while it has one";
    // With this set the finder searches although there is a target, and changes from slot 8 to the
    // nearer slot 9.
    controller.m_bReSearchWithTarget = true;
    finder.Tick(controller);
    EXPECT_EQ(slotOfTarget(), 9);

    // Slot 12 is 9000 away, beyond the search range of 5000, and is found now that the monster has
    // had a target before.
    controller.m_bHadTarget = true;
    EXPECT_EQ(choose(finder, kAgroMostHP), 12) << "later on all players count";
    controller.m_bHadTarget = false;
    // Slot 13 is left alive: a computer player isn't taken even when nobody else remains.
    for (int slot = 8; slot < 13; ++slot) g_pCharacterMgr->GetCharacter(slot)->m_bAlive = false;
    for (int agroType = kAgroRandom; agroType <= kAgroLeastHP; ++agroType) EXPECT_EQ(choose(finder, agroType), -1);
}

TEST_F(ScriptedMonsters, FollowTheNearestPlayerAndAttack) {
    AIObjectControllerEx& controller = *monster->controller;
    AddWeapon(10);
    // No target after 0.3 s, one after 0.8 s: the first search waits for this delay.
    monster->m_fFirstSearchDelay = 0.5f;
    monster->m_fSearchInterval = 0.1f;
    controller.BuildBehaviorTree();
    controller.Reset();
    Target& target = AddTarget(8, {1000, 0, 0});
    const auto run = [&](float seconds) {
        for (float time = 0; time < seconds; time += 0.1f) {
            engine.RunFrame(0.1f);
            controller.Update();
            monster->m_pInventory->Update(0.1f);
        }
    };
    run(0.3f);
    EXPECT_FALSE(controller.HasTarget());
    run(0.5f);
    EXPECT_EQ(controller.GetTargetHandle(), target.m_hObject);
    // 200 is within the fire range of 300. The monster doesn't walk in this test, so it couldn't
    // have struck from 1000 away. The attacks come from the tree, without a request by the test.
    g_pServer->SetPosition(target.m_hObject, {200, 0, 0});
    run(5);
    EXPECT_GE(target.hits.size(), 2u);

    // The pending target is the same player, so the monster could take him up again as soon as it
    // drops him. He has to be alive for that.
    monster->m_hPendingTarget = target.m_hObject;
    target.m_bAlive = false;
    run(0.1f);
    EXPECT_FALSE(controller.HasTarget());
    run(0.1f);
    EXPECT_FALSE(controller.HasTarget()) << "the dead one isn't taken up again";
    target.m_bAlive = true;
    run(0.1f);
    EXPECT_TRUE(controller.HasTarget());
}

TEST_F(ScriptedMonsters, TellTheirStateOnceAFrame) {
    const HCLIENT client = engine.AddClient();
    AIObjectControllerEx& controller = *monster->controller;
    controller.DefineState(1, {.begin = [] {}});
    controller.DefineState(2, {});
    monster->SetAIKind(7);
    monster->SetAIIndex(3);
    ForgetMessages();
    // One message for state 1 is expected in all. State 0 is replaced before an Update could tell
    // it, and the further Updates don't repeat state 1. The change to state 2, which has no
    // functions and follows without an engine frame, adds none either.
    controller.FSM::ChangeState(0);
    controller.FSM::ChangeState(1);
    for (int i = 0; i < 3; ++i) controller.Update();
    controller.FSM::ChangeState(2);
    controller.Update();
    const auto state = HeardOnce<GAMEPROTO_SC_AIMODE_FSM_STATE>(client, MSG_SC_AIMODE_FSM_STATE);
    EXPECT_EQ(std::tuple(state.m_nAIKind, state.m_nAIIndex, state.m_nState), std::tuple(7, 3, 1));
}

TEST_F(ScriptedMonsters, DoNothingMoreAfterTheRound) {
    AIObjectControllerEx& controller = *monster->controller;
    int ticks = 0;
    controller.m_pTree = std::make_unique<CallFunction>([&] { ++ticks; });
    // The reset comes from inside a state's own function, so the controller is cleared while its
    // Update is still running. Neither the rest of that Update nor the next one may tick the tree
    // again.
    controller.DefineState(0, {.update = [&] {
                               if (ticks == 2) monster->ResetForReuse();  // as the end of a round does it
                           }});
    controller.FSM::ChangeState(0);
    monster->SetAIIndex(3);
    for (int i = 0; i < 3; ++i) controller.Update();
    EXPECT_EQ(ticks, 2);
}

/// As most scripted monsters have it: a tree, and no states.
struct TreeController : AIObjectControllerEx {
    using AIObjectControllerEx::AIObjectControllerEx;
    // Defines no states, so any that are found after a reset would be left over from the life
    // before.
    bool Init() override { return true; }
    bool HasStates() const { return !m_States.empty(); }
};

struct TreeFighter : Fighter {
    std::unique_ptr<AIObjectController> CreateController() override { return std::make_unique<TreeController>(this); }
};

struct RunningSkill : Skill {
    // Assigns and returns true at once.
    bool End() override { return hasEnded = true; }
    bool hasEnded = false;
};

TEST_F(ScriptedMonsters, GetStatesAndSkillsForOneLife) {
    engine.SetTable(kAIDataTable, host::ParseHostTable("id:i\n1\n", "29"));
    auto& fighter = Create<TreeFighter>("AIServerObjectEx");
    auto& controller = dynamic_cast<TreeController&>(*fighter.controller);
    // The monster holds a plain pointer to these locals. Both InitSkill and InitPatternState end
    // the running skill and let go of it, so none is left when the test returns.
    RunningSkill first, second;
    fighter.m_pCurrentSkill = &first;
    fighter.InitSkill(3, 2);
    EXPECT_TRUE(first.hasEnded && !fighter.m_pCurrentSkill) << "it belongs to the old set";
    // The duration is given in seconds and kept in milliseconds.
    EXPECT_EQ(std::pair(fighter.m_nCurrentSkillId, fighter.m_nSkillTimerDuration), std::pair(3, 2000));

    fighter.m_pCurrentSkill = &second;
    fighter.InitPatternState(1);
    EXPECT_TRUE(second.hasEnded && !fighter.m_pCurrentSkill);
    controller.AIObjectController::ChangeState(kAIStateGuard);
    controller.Update();
    ASSERT_NE(controller.GetCurrentState(), nullptr);
    EXPECT_EQ(controller.GetCurrentState()->m_eKind, kAIStateGuard);
    fighter.ResetForReuse();
    EXPECT_FALSE(controller.HasStates()) << "the next script may want none";
}

TEST_F(ScriptedMonsters, Jump) {
    AIObjectControllerEx& controller = *monster->controller;
    monster->m_fArcGravity = 980;
    const LTVector target{600, 100, 0};
    // The third argument is the launch angle in radians. Rising by tan(1) over 600 units gives
    // 934, and gravity has to take 834 of it to end at height 100: 490 * t * t = 834, so t is
    // about 1.3 s. The top of the arc is then near 260.
    controller.SetJump(target, 1, 1, 0);
    float highest = 0;
    int frames = 0;
    // The limit of 100 frames, 5 s, makes a jump that doesn't end fail instead of hanging the
    // test.
    do {
        engine.RunFrame(0.05f);
        controller.UpdateJump();
        monster->UpdateWallJump();
        highest = std::max(highest, monster->GetPosition().y);
    } while (controller.IsBusy() && ++frames < 100);
    EXPECT_GT(highest, 200);
    EXPECT_NEAR(static_cast<float>(frames) * 0.05f, 1.3f, 0.2f);
    EXPECT_EQ(monster->GetPosition(), target);

    // From 600, 100 an angle of 0.1 rises only about 60 over the 600 units, but the target is 800
    // higher. Without a solution the monster is put at the target at once, rather than staying
    // busy with a jump that can't end.
    controller.SetJump({0, 900, 0}, 1, 0.1f, 0);
    engine.RunFrame(0.05f);
    controller.UpdateJump();
    EXPECT_EQ(monster->GetPosition(), (LTVector{0, 900, 0})) << "no arc is that flat";
    EXPECT_FALSE(controller.IsBusy());
}

}  // namespace
