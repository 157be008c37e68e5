// What the bots of squads do: their ways, their work on the bomb, their grenades.
#include "bots/controller.h"
#include "bots/jump.h"
#include "bots/squads/actions.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/room_info.h"
#include "tests/support/allocations.h"
#include "tests/support/squads_match.h"

#include <algorithm>
#include <initializer_list>

namespace {

class SquadBots : public SquadsMatch {
protected:
    /// All others live on where nobody finds them: the round doesn't end.
    void LeaveAlone(std::initializer_list<int> bots) {
        constexpr LTVector kFarAway{0, 9000, 90000};
        // Slots 0 to 2 are one team, 8 to 10 the other.
        for (const int slot : {0, 1, 2, 8, 9, 10}) {
            if (std::ranges::find(bots, slot) != bots.end()) continue;
            // Characters that aren't squad bots have no squad or controller to clear; they are
            // only moved.
            if (auto* const bot = dynamic_cast<AIServerObject_Squad_Bot*>(GetCharacterInSlot(slot))) {
                // The squad lets go of the bot before its movement and states are cleared, for an
                // order that came afterwards could set it walking again.
                Squad(slot).LeaveBot();
                bot->GetMoveController().Reset();
                bot->GetController()->ClearStates();
            }
            g_pServer->SetPosition(GetCharacterInSlot(slot)->m_hObject, kFarAway);
        }
    }
    static LTRotation RotationOf(const CCharacter& character) {
        LTRotation rotation;
        g_pServer->GetRotation(character.m_hObject, rotation);
        return rotation;
    }
    template <class Condition>
    bool HappensWithin(float seconds, Condition&& condition) {
        // Looks before each step of 0.1 seconds and once more at the end, so a condition that
        // already holds costs no time. It is called again after it came true and must therefore
        // change nothing.
        for (float time = 0; time < seconds && !condition(); time += 0.1f) Run(0.1f);
        return condition();
    }
};

TEST_F(SquadBots, AttackersFetchAndPlantTheC4) {
    BeginWithSquads(3);
    DropC4({1000, 0, 1000});
    LeaveAlone({1, 2});
    EXPECT_TRUE(HappensWithin(60, [] { return g_pExplosive->m_nState == BombState::Planted; }));
    EXPECT_EQ(g_pExplosive->m_nSite, 0);
    Run(1);
    // Whoever planted no longer has the bomb in hand, so within this second it must have taken up
    // another weapon.
    for (const int slot : {1, 2}) EXPECT_NE(Bot(slot).GetActiveWeapon(), nullptr) << slot;
}

TEST_F(SquadBots, OfTeam1AttackWhereTheMapGivesThemTheC4) {
    BeginWithSquads(3);
    // Set before the round ends, since it only counts for the next one. Ten seconds are enough to
    // get past the pause between the two.
    GetRoomInfo()->nBombTeam = 1;  // as the map may say, from the next round on
    g_pRoundMgr->EndRound({.m_nRoundWinner = 1});
    Run(10);
    ASSERT_FALSE(g_pRoundMgr->IsBetweenRounds());
    // The new round must have tied the bots of team 1 to a mediator before the bomb is dropped for
    // them.
    ASSERT_TRUE(Bot(9).GetMediator() && Bot(10).GetMediator());
    DropC4({1000, 0, 1000});
    LeaveAlone({9, 10});
    EXPECT_TRUE(HappensWithin(60, [] { return g_pExplosive->m_nState == BombState::Planted; }));
}

TEST_F(SquadBots, WhoJumpsPastTheSiteComesBackToPlant) {
    BeginWithSquads(3);
    // One of the two bots carries the bomb from the start; if it isn't the first it has to be the
    // second, which the next line makes sure of.
    const int slot = GetWeapon(Bot(1).GetWeaponSlotItem(kTargetSlotBomb)) ? 1 : 2;
    ASSERT_TRUE(GetWeapon(Bot(slot).GetWeaponSlotItem(kTargetSlotBomb)));
    LeaveAlone({slot});
    Run(5);  // it looks after itself from then on
    CSquadAIServerObject& squad = Squad(slot);
    Bot(slot).ForceLeaderSquadMove();
    Run(0.1f);
    squad.AssignOrderAt(kOrderNextStep, kSite);
    Bot(slot).SetMoveStance(BotStance::Run, true);
    g_pServer->SetPosition(Bot(slot).m_hObject, {0, 140, -330});
    // The planting is ordered and begun first, and only then does the jump carry the bot on along
    // z. It has to notice that it has left the site and walk back, all within the seven seconds.
    squad.GetThink().AddPlantC4();
    squad.GetThink().Process();
    Bot(slot).GetJump()->JumpForwards({0, 0, 1}, 970);
    EXPECT_TRUE(HappensWithin(7, [] { return g_pExplosive->m_nState == BombState::Planted; }));
}

TEST_F(SquadBots, KeepTheC4InHandAsLongAsTheyPlant) {
    BeginWithSquads(3);
    const int slot = GetWeapon(Bot(1).GetWeaponSlotItem(kTargetSlotBomb)) ? 1 : 2;
    LeaveAlone({slot});
    Run(5);  // it looks after itself from then on
    AIServerObject_Squad_Bot& bot = Bot(slot);
    // Without its squad, no order interrupts what the test has the bot do.
    Squad(slot).LeaveBot();
    bot.GetMoveController().Stop();
    bot.ForceLeaderSquadMove();
    Run(0.2f);
    // This change of weapon is still under way when the planting begins. It must not take the bomb
    // out of the bot's hand when it would be due, which 1.5 seconds leave time for.
    bot.StartWeaponChange(kTargetSlotSecondary);
    bot.StartPlantC4();
    Run(1.5f);
    EXPECT_EQ(bot.GetCurrentWeaponSlot(), kTargetSlotBomb);
    // Leaving the planting for another state brings back the primary weapon, not the secondary
    // that was asked for before.
    bot.ForceLeaderSquadMove();
    Run(0.2f);
    EXPECT_EQ(bot.GetCurrentWeaponSlot(), kTargetSlotPrimary);
}

TEST_F(SquadBots, DefendersDefuseTheC4) {
    BeginWithSquads(3);
    // With the attackers out of the way, nothing keeps the defenders from the bomb.
    LeaveAlone({9, 10});
    // The test plants the bomb itself, in the name of user number 100, so no attacker is needed
    // for it.
    ASSERT_TRUE(g_pExplosive->Plant(kSite, {}, 0, 100, true));
    EXPECT_TRUE(HappensWithin(40, [] { return g_pExplosive->m_nState == BombState::Defused; }));
}

TEST_F(SquadBots, WhoIsAttackedStopsDefusing) {
    BeginWithSquads(3);
    LeaveAlone({9});
    ASSERT_TRUE(g_pExplosive->Plant(kSite, {}, 0, 100, true));
    ASSERT_TRUE(HappensWithin(40, [] { return g_pExplosive->IsBeingDefused(); }));
    // What was heard so far is dropped, so that the shots counted below come after the attack.
    ForgetMessages();
    // Puts the enemy 400 units ahead of the bot in the direction it faces, where it can't miss
    // him.
    g_pServer->SetPosition(GetCharacterInSlot(0)->m_hObject,
                           Bot(9).GetPosition() + 400 * GetRotationForward(RotationOf(Bot(9))));
    EXPECT_TRUE(HappensWithin(1, [] { return !g_pExplosive->IsBeingDefused(); }));
    EXPECT_TRUE(HappensWithin(10, [&] { return At(0).CountHeard(MSG_SC_FIRE) > 0; })) << "and fights";
}

TEST_F(SquadBots, RushAtTheirEnemyOnceTheyHaveOnlyAKnifeLeft) {
    BeginWithSquads(3);
    LeaveAlone({9});
    Run(5);  // they don't fight at once
    g_pServer->SetPosition(Bot(1).m_hObject, Bot(9).GetPosition() + 1500 * GetRotationForward(RotationOf(Bot(9))));
    // Enough health for the target to outlive the whole test; otherwise the fight could end before
    // the bot changes its behaviour.
    Bot(1).m_nHealth = 30000;
    ASSERT_TRUE(HappensWithin(3, [] { return Squad(9).IsInAttackSubState(); }));
    // The numbers of two sub-states of the attack, as GetSubState returns them.
    constexpr int kKeepAway = 2, kRushPast = 1;
    // Set by hand, and checked again a second later: with ammunition left, the bot has no reason
    // to give it up.
    Squad(9).SetSubState(kKeepAway);
    Run(1);
    EXPECT_EQ(Squad(9).GetSubState(), kKeepAway);
    // Both the clip and the reserve have to be empty, or the bot would simply reload. A slot may
    // also hold no gun at all.
    for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary})
        if (CWeapon* const gun = GetWeapon(Bot(9).GetWeaponSlotItem(slot))) gun->m_nClip = 0, gun->m_nReserve = 0;
    EXPECT_TRUE(HappensWithin(10, [] { return Squad(9).GetSubState() == kRushPast; }));
}

TEST_F(SquadBots, AnswerFireThroughThinWalls) {
    struct Wall {
        const char* surface;
        int x, thickness;
        bool isPassed;
    };
    // Surface and thickness decide together: surface 1 lets a shot through at 10 but not at 60,
    // surface 2 still does at 60, and surface 3 doesn't even at 10.
    constexpr Wall kWalls[]{
        {"1", -1500, 10, true}, {"1", -900, 60, false}, {"2", 900, 60, true}, {"3", 1500, 10, false}};
    std::string level;
    // Each wall is 400 wide and 500 high and begins at z = 500. The first one becomes "box -1700 0
    // 500 -1300 500 510".
    for (const Wall& wall : kWalls)
        level += std::string("surface ") + wall.surface + "\nbox " + std::to_string(wall.x - 200) + " 0 500 " +
                 std::to_string(wall.x + 200) + " 500 " + std::to_string(500 + wall.thickness) + "\n";
    BeginWithSquads(3, level);
    LeaveAlone({});
    AIServerObject_Squad_Bot& bot = Bot(9);
    const HOBJECT enemy = Bot(1).m_hObject;
    for (const Wall& wall : kWalls) {
        SCOPED_TRACE(wall.x);
        const auto x = static_cast<float>(wall.x);
        // The bot stands at z = 200 and its enemy at z = 900, so the wall at 500 is between them.
        g_pServer->SetPosition(bot.m_hObject, {x, 140, 200});
        g_pServer->SetPosition(enemy, {x, 140, 900});
        Run(1.5f);  // it forgets who has hit it
        EXPECT_FALSE(bot.HasLineOfSight(enemy));
        // The hit is what opens the view: the same question is answered with no before it and, if
        // the wall can be passed, with yes after it.
        DamageStruct{.m_fDamageAmount = 1, .m_eDamageType = kDamageShot}.Send(enemy, bot.m_hObject);
        EXPECT_EQ(bot.HasLineOfSight(enemy), wall.isPassed);
        DamageStruct shot{.m_fDamageAmount = 100};
        // Goes by the bot's last look. If that went through a wall, the shot loses damage and is
        // marked.
        bot.AdjustHit(shot);
        if (wall.isPassed) EXPECT_LT(shot.m_fDamageAmount, 100);
        EXPECT_EQ(shot.m_bNoHitEffects, wall.isPassed) << "a kill is told as one through a wall";

        const HOBJECT near = Bot(2).m_hObject;
        // A second target stands 100 units beside the bot with no wall between. After this look
        // the same shot must keep its full 100 and get no mark, so nothing of the wall may linger.
        g_pServer->SetPosition(near, bot.GetPosition() + LTVector{100, 0, 0});
        EXPECT_TRUE(bot.CanSeeTarget(near, 1000, 0)) << "there it needn't look";
        shot = {.m_fDamageAmount = 100};
        bot.AdjustHit(shot);
        EXPECT_EQ(shot.m_fDamageAmount, 100);
        EXPECT_FALSE(shot.m_bNoHitEffects);
    }
}

TEST_F(SquadBots, TakeNoMemoryForTheirSteps) {
    BeginWithSquads(3);
    Run(10);  // they fight by now
    // One step of the rules and of the four squad bots, without the rest of what Run does.
    const auto act = [] {
        RuleHook_Update(0.1f);
        for (const int slot : {1, 2, 9, 10}) Bot(slot).Update();
    };
    constexpr int kSteps = 200;
    int free = 0;
    // Run stands in the loop's header so that the match goes on between the measured steps while
    // its own allocations aren't counted.
    for (int i = 0; i < kSteps; ++i, Run(0.1f)) free += CountAllocations(engine, act) == 0;
    // The limit is 200 * 9 / 10 = 180, so at least 181 steps have to do without memory.
    EXPECT_GT(free, kSteps * 9 / 10) << "only new orders take some";
}

TEST_F(SquadBots, WalkToTheEndOfTheirWayAndJumpToPoints) {
    BeginWithSquads(3);
    LeaveAlone({});
    AIServerObject_Squad_Bot& bot = Bot(1);
    BotMode::MoveController& mover = bot.GetMoveController();
    bot.SetMoveStance(BotStance::Run, true);
    const LTVector from{1700, 140, 1700}, to{1700, 140, 700};
    g_pServer->SetPosition(bot.m_hObject, from);
    mover.SetDestination(to);
    EXPECT_FALSE(mover.IsIdle());
    Run(0.5f);
    // At 970 a second, half a second gives at most 485. The range from 250 to 600 leaves room for
    // setting off and for the length of a step.
    const float way = VectorDistance(bot.GetPosition(), from);
    EXPECT_GT(way, 250);
    EXPECT_LT(way, 600) << "it runs 970 in a second at most";
    // The whole way is 1000 units, a little over one second at full speed, so two seconds in all
    // are enough to arrive.
    Run(1.5f);
    EXPECT_TRUE(mover.IsIdle());
    EXPECT_LT(VectorDistance(bot.GetPosition(), to), 1);

    // The bot stands at z = 700 and the target is at z = 1100, a jump of 400 units.
    bot.JumpLeaderTo(from - LTVector{0, 0, 600});
    EXPECT_TRUE(mover.IsJumping());
    float highest = 0;
    for (int i = 0; i < 20; ++i) {
        Run(0.1f);
        highest = std::max(highest, bot.GetPosition().y);
    }
    // On the ground its position is at y = 140, so it must have risen by more than 100.
    EXPECT_GT(highest, 240);
    EXPECT_FALSE(mover.IsJumping());
    EXPECT_LT(VectorDistance(bot.GetPosition(), from - LTVector{0, 0, 600}), 1);
}

TEST_F(SquadBots, GetOffShelvesAndOverNoWallsOrEdges) {
    // The first box is a shelf whose top is at y = 170, the second a wall 250 high across the way
    // at z = 1000.
    BeginWithSquads(3, "box 1850 150 -1300  2000 170 -1100\nbox 200 0 1000  500 250 1020\n");
    LeaveAlone({});
    AIServerObject_Squad_Bot& bot = Bot(1);
    BotMode::MoveController& mover = bot.GetMoveController();
    // 310 is the top of the shelf plus the 140 by which a standing bot's position lies above its
    // ground.
    g_pServer->SetPosition(bot.m_hObject, {1960, 310, -1200});
    mover.SetDestination({1700, 140, -400});
    Run(2);
    EXPECT_LT(VectorDistance(bot.GetPosition(), {1700, 140, -400}), 1) << "its ways lead over the ground below";

    bot.SetMoveStance(BotStance::Run, true);
    g_pServer->SetPosition(bot.m_hObject, {350, 140, 600});
    mover.SetDestination({350, 140, 1900});
    // The bot runs towards a point behind the wall, so a jump in its direction would carry it
    // over. It has to come down before z = 1000.
    mover.RandomJump();
    Run(0.2f);
    ASSERT_FALSE(bot.GetJump()->IsOnLand());
    while (!bot.GetJump()->IsOnLand()) {
        EXPECT_LT(bot.GetPosition().z, 1000);
        Run(0.1f);
    }

    g_pServer->SetPosition(bot.m_hObject, {1300, 140, 0});
    mover.SetDestination({1900, 140, 0});
    Run(0.3f);
    // Here the jump must not happen at all: the bot is still on land after the call.
    mover.RandomJump();
    EXPECT_TRUE(bot.GetJump()->IsOnLand());
}

TEST_F(SquadBots, ThrowOneGrenadeForEachOrder) {
    BeginWithSquads(3);
    LeaveAlone({1});
    Run(6);  // they don't fight at once
    AIServerObject_Squad_Bot& bot = Bot(1);
    Squad(1).LeaveBot();
    bot.GetMoveController().Stop();
    ASSERT_TRUE(bot.HasGrenadeAmmo());
    ForgetMessages();
    // The same order is repeated for three seconds, as a plan would do with each step. The bot has
    // to remember that it has thrown.
    for (int i = 0; i < 30; ++i) {
        bot.PrepareGrenadeThrow({}, bot.GetPosition());
        Run(0.1f);
    }
    EXPECT_EQ(At(8).CountHeard(MSG_SC_THROWGRENADE), 1u);
    EXPECT_FALSE(bot.IsHoldingThrowable());
    // The stance outlasts the throw and has to be ended by a call; only then does the bot return
    // to moving with its squad.
    bot.EndGrenadeStance();
    Run(0.3f);
    EXPECT_EQ(bot.GetController()->GetCurrentStateKind(), kBotStateSquadMove);
}

TEST_F(SquadBots, GoOnAfterTheyHaveStoodOnGuard) {
    BeginWithSquads(3);
    LeaveAlone({1});
    CSquadAIServerObject& squad = Squad(1);
    squad.SetOrder(kOrderFallback);
    CAction_SquadThink& plan = squad.GetThink();
    // Removes what the order has planned, so that standing by is the only thing left to do.
    plan.EndAllSubActions();
    plan.AddStandBy(Bot(1).GetPosition(), {}, 2, false);
    ASSERT_TRUE(HappensWithin(1, [&] { return squad.GetSubState() == kSquadGuards; }));
    ASSERT_TRUE(HappensWithin(4, [&] { return !plan.Does(kSquadActionStandBy); }));
    // The next action has to clear the guard's sub-state, which would otherwise still hold
    // although the guard is over.
    plan.AddGrenade(Bot(1).GetPosition(), 2);
    Run(0.3f);
    EXPECT_EQ(squad.GetSubState(), kSquadSubStateNone);
}

TEST_F(SquadBots, AnActionMayBringTheOrderThatEndsIt) {
    BeginWithSquads(3);
    CSquadAIServerObject& squad = Squad(1);
    squad.SetOrder(kOrderFallback);
    CAction_SquadThink& plan = squad.GetThink();
    plan.EndAllSubActions();
    plan.AddMove({});  // nowhere: it wants another order
    // The move asks for a new order while it is being processed, and that order ends the running
    // action. Process must survive the loss of the action it is working on.
    plan.Process();
    EXPECT_FALSE(plan.Does(kSquadActionMove));
    EXPECT_TRUE(HappensWithin(10, [&] { return plan.Does(kSquadActionMove, kSquadActionPlantC4); })) << "and gets one";
}

}  // namespace
