/*
 * Plays short defence matches on small levels written as text and checks them from the clients'
 * side. A test puts players, monsters or towers in place, sends the request a client would send,
 * lets time run, and then reads health, fuel and the messages that the clients in slots 8 and 9
 * have heard. Those messages pile up until they are forgotten, so the counts in a test are running
 * totals and the order of its steps matters. Some tests go through the volumes and pumps of the
 * level; others create the tower, bomb or door manager themselves and drive it directly.
 */
#include "character/damage.h"
#include "equipment/special_weapons.h"
#include "modes/defence/level/stage_doors.h"
#include "modes/defence/tower_controller.h"
#include "modes/defence/weapons/crossbow_bombs.h"
#include "player/launches.h"
#include "protocol/ai_rounds.h"
#include "protocol/air_strike.h"
#include "protocol/defence_level.h"
#include "script/script_host.h"
#include "shell/map_kinds.h"
#include "tests/support/defence_match.h"

#include <limits>
#include <set>

namespace {

/// On the monsters' way, from which the players keep away, are a fence, a place to jump and the finish. In front of the
/// players one can pay for the fence, for a tower, and for nothing.
constexpr std::string_view kLevel = R"(
DefenseCore
    Name Core
    Pos  0 100 -1800
AI2EventVolume
    Name FinishGround
    Pos  0 100 -1500
    Dims 200 100 200
    TriggerEventName Finish
AI2EventVolumeTrigger_Finish
    Name Finish
AI2EventVolume
    Name FenceGround
    Pos  0 100 -900
    Dims 200 100 200
    TriggerEventName FenceTrigger
AI2EventVolumeTrigger_Fence
    Name FenceTrigger
    ParentObject Fence
AI2DefenceFence
    Name Fence
    Pos  0 100 -900
AI2DefenceTower
    Name Tower
    Pos  -1000 100 -500
AI2FuelChargeArea
    Name FencePump
    Pos  -500 100 -500
    Dims 100 100 100
    ActivateOBJ Fence
AI2FuelChargeArea
    Name TowerPump
    Pos  500 100 -500
    Dims 100 100 100
    ActivateOBJ Tower
AI2FuelChargeArea
    Name DryPump
    Pos  1500 100 -500
    Dims 100 100 100
    ActivateOBJ Core
)";

// Slots 8 and 9 are the two players of these matches. The helpers which look things up by name or
// through the game rule need a running match, so BeginDefence or Begin has to come first.
class Defences : public DefenceMatch {
protected:
    using Touch = GAMEPROTO_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH;
    using StructureState = GAMEPROTO_SC_AI2_DEFENCESTRUCTURE_STATE;

    // at(0) throws when the level has no object of that name, so a misspelt name ends the test at
    // once instead of passing on an empty handle.
    static HOBJECT Named(std::string_view name) { return g_pServer->FindObjects(name).at(0); }
    void GoTo(int slot, const LTVector& feet) {
        At(slot).StandAt(feet);
        Run(0.5f);
    }
    // Setting the position alone tells nobody that the monster has come. The half second gives the
    // volumes at the new place time to notice it before the caller checks anything.
    void MoveTo(const AI2ServerObject& monster, const LTVector& place) {
        g_pServer->SetPosition(monster.m_hObject, place);
        Run(0.5f);
    }
    /// He offers all his fuel, and hears whether that is enough.
    bool Pay(int slot) {
        At(slot).Say(MSG_CS_AI2MODE_FUEL_CHARGE);
        // Answers to earlier payments are still in the list, so the last one belongs to this
        // request. Its first bit says whether the payment was accepted. There must be at least one
        // answer, since back() needs an element.
        return Heard(At(slot).Client(), MSG_SC_AI2MODE_FUEL_CHARGE_ACK).back().ReadBits(1) != 0;
    }
    // The look of the fence is in the low four bits of its user flags. The tests meet 0 while it
    // is off, 1 while it is on, and 2 while a monster is being shocked in it.
    static std::uint32_t FenceLook() { return g_pCommon->Flags(Named("Fence"), FlagWord::User) & 0xF; }
    void FireTower(int slot, const LTVector& point) {
        MessageWriter shot = Pack(MSG_CS_AI2MODE_DEFENCETOWER_FIRE_REQ);
        shot.WritePosition(point);
        At(slot).Say(shot);
    }
    /// Having aimed for so long.
    void OrderStrike(int slot, const LTVector& target, std::uint32_t milliseconds = 1000) {
        // What counts is the difference between the two times, not the 5000 they start from: the
        // default gives 5000 to 6000, one second of aiming, which is enough. With 400 it is 5000
        // to 5400, and the order is refused.
        At(slot).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE,
                     GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE{
                         .m_vTarget = target, .m_nStartTime = 5000, .m_nEndTime = 5000 + milliseconds});
    }
    static EquipManagerList& Managers() { return dynamic_cast<CGameRuleAI2Mode*>(GetGameRule())->m_EquipManagers; }
};

TEST_F(Defences, FenceShocksForFuel) {
    BeginDefence(kLevel);
    MatchClient &payer = At(8), &other = At(9);
    const LTVector inFence{0, 90, -900}, away{0, 90, 500};
    AI2ServerObject& early = AddMonster(away);
    // This one goes in before anybody has paid, so it must keep its full speed. The check after
    // the payment uses a new monster, which enters a working fence.
    MoveTo(early, inFence);
    EXPECT_EQ(early.m_fMoveSpeedRate, 1) << "it is off";
    EXPECT_EQ(FenceLook(), 0u);

    GoTo(8, {-500, 0, -500});
    ASSERT_EQ(payer.Heard<Touch>(MSG_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH).size(), 1u);
    const int price = payer.Heard<Touch>(MSG_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH)[0].m_nPrice;
    EXPECT_EQ(other.CountHeard(MSG_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH), 0u);
    // Adding the difference sets his fuel to exactly one less than the price, whatever he had
    // before. With a price of 100 and 30 in hand it would add 69 and leave him 99.
    Player(8).AddFuel(price - 1 - Player(8).GetFuel());
    EXPECT_FALSE(Pay(8)) << "one is missing";
    EXPECT_EQ(Player(8).GetFuel(), price - 1);
    // From one below the price this takes him to one above it, so a payment of exactly the price
    // leaves 1. Had the pump taken all he offered, he would be left with 0.
    Player(8).AddFuel(2);
    EXPECT_TRUE(Pay(8));
    EXPECT_EQ(Player(8).GetFuel(), 1);
    // Paying for a fence that is on is answered with yes but costs nothing. It doesn't start the
    // fence again either, for the other player still hears of a single change of state.
    EXPECT_TRUE(Pay(8)) << "it works already";
    EXPECT_EQ(Player(8).GetFuel(), 1);
    const auto states = other.Heard<StructureState>(MSG_SC_AI2MODE_DEFENCESTRUCTURE_STATE);
    ASSERT_EQ(states.size(), 1u);
    EXPECT_TRUE(states[0].m_bActive);
    EXPECT_EQ(states[0].m_hStructure, Named("Fence"));

    AI2ServerObject& late = AddMonster(away);
    MoveTo(late, inFence);
    // The fence slows a monster and leaves its health alone: it still has its full 1000.
    EXPECT_LT(late.m_fMoveSpeedRate, 1);
    EXPECT_EQ(late.m_nHealth, 1000);
    EXPECT_EQ(FenceLook(), 2u);
    MoveTo(late, away);
    EXPECT_EQ(FenceLook(), 1u);

    GoTo(8, {-500, 0, 0});
    EXPECT_EQ(payer.CountHeard(MSG_SC_AI2MODE_FUEL_CHARGE_AREA_UNTOUCH), 1u);
    // The message told for how long the fence works. The three moves since then have already used
    // up 1.5 s, so waiting for the whole time again ends well after it has switched off.
    Run(states[0].m_fTime);
    EXPECT_EQ(FenceLook(), 0u);
    ASSERT_EQ(other.CountHeard(MSG_SC_AI2MODE_DEFENCESTRUCTURE_STATE), 2u);
    EXPECT_FALSE(other.Heard<StructureState>(MSG_SC_AI2MODE_DEFENCESTRUCTURE_STATE)[1].m_bActive);

    // The pump at this place is tied to the core, which can't be fed. He gets no offer, so the
    // count stays at the one touch from the fence's pump.
    GoTo(8, {1500, 0, -500});
    EXPECT_EQ(payer.CountHeard(MSG_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH), 1u) << "this one feeds nothing";
}

// The fence has to be on for this to mean anything, so slot 8 pays first. A look of 1 then says
// that it works and shocks nobody, although a computer player stands in it; a monster there would
// have made it 2.
TEST_F(Defences, FenceSparesComputerPlayers) {
    host::Room order{.gameType = kGameTypeAI2, .users = Users({8, 9})};
    order.users[9].isComputer = true;
    Begin(order, kLevel);
    Rule().m_bSpawnPaused = true;
    Player(8).AddFuel(500);
    GoTo(8, {-500, 0, -500});
    ASSERT_TRUE(Pay(8));
    g_pServer->SetPosition(g_pCharacterMgr->GetCharacter(9)->m_hObject, {0, 90, -900});
    Run(0.5f);
    EXPECT_EQ(FenceLook(), 1u);
}

// Whoever enters late must be told the state of things that were switched on before he came. Slot
// 9 is away while slot 8 pays for the fence and then for the tower, which makes slot 8 its rider.
// Messages are forgotten just before slot 9 enters, so what he hears can come only from his
// entering.
TEST_F(Defences, WhoComesInTheMiddleSeesWhatWorks) {
    using Equip = GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK;
    BeginDefence(kLevel);
    At(9).Leave();
    GoTo(8, {-500, 0, -500});
    ASSERT_TRUE(Pay(8));
    GoTo(8, {500, 0, -500});
    ASSERT_TRUE(Pay(8));
    Run(1);
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    Run(0.1f);
    // A set of handles makes the check independent of the order of the messages and of a structure
    // being reported twice.
    std::set<std::uint32_t> working;
    for (const StructureState& state : At(9).Heard<StructureState>(MSG_SC_AI2MODE_DEFENCESTRUCTURE_STATE))
        if (state.m_bActive) working.insert(state.m_hStructure.id);
    EXPECT_EQ(working, (std::set{Named("Fence").id, Named("Tower").id}));
    const auto riders = At(9).Heard<Equip>(MSG_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK);
    ASSERT_EQ(riders.size(), 1u);
    EXPECT_EQ(riders[0].m_hRider, At(8).Object());
}

TEST_F(Defences, MonstersReachTheFinishOnce) {
    BeginDefence(kLevel);
    // A player may walk into the finish and live; it takes monsters only.
    GoTo(8, {0, 0, -1500});
    EXPECT_TRUE(At(8).Character().IsAlive());
    for (const int damage : {3, 4}) {
        AI2ServerObject& monster = AddMonster({0, 90, 500});
        monster.m_nCoreDamage = damage;
        MoveTo(monster, {100, 90, -1500});
        EXPECT_FALSE(monster.m_bAlive);
    }
    auto reports = Heard(At(9).Client(), MSG_SC_AI2MODE_ENTERFINISHZONE);
    ASSERT_EQ(reports.size(), 2u);
    // The reports carry a running total, not the damage of one monster. The second is higher than
    // the first by 4, the damage of the second monster, so the test needn't know where the total
    // began.
    EXPECT_EQ(reports[1].ReadBits(32) - reports[0].ReadBits(32), 4u);
}

TEST_F(Defences, TowerShootsForWhoHasPaid) {
    BeginDefence(kLevel);
    MatchClient &rider = At(9), &other = At(8);
    GoTo(9, {500, 0, -500});
    ASSERT_TRUE(Pay(9));
    EXPECT_EQ(
        other.Heard<GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK>(MSG_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK).at(0).m_hRider,
        rider.Object());
    std::vector<AI2ServerObject*> monsters;
    // They stand in a row 20 apart, from x 0 to x 120, and the target at x 60 is the place of the
    // fourth.
    for (int i = 0; i < 7; ++i) monsters.push_back(&AddMonster({i * 20.0f, 90, 1400}));
    // Counts monsters that have lost health, not hits. A second shot at the same ones wouldn't
    // show here, which is why the notices of fire are counted as well.
    const auto countHurt = [&] {
        return std::ranges::count_if(monsters,
                                     [](const AI2ServerObject* monster) { return monster->m_nHealth < 1000; });
    };
    const LTVector target{60, 90, 1400};
    FireTower(9, target);
    EXPECT_EQ(countHurt(), 0) << "it isn't ready yet";
    Run(1);
    // Neither of these may do harm: slot 8 isn't the rider, and the rider's own shot aims at a
    // point that is not a number. The tower is ready by now, as the shot after them shows.
    FireTower(8, target);
    FireTower(9, {std::numeric_limits<float>::quiet_NaN(), 0, 0});
    EXPECT_EQ(countHurt(), 0);
    FireTower(9, target);
    FireTower(9, target);
    EXPECT_EQ(countHurt(), 3 + 2);
    EXPECT_EQ(other.CountHeard(MSG_SC_AI2MODE_DEFENCETOWER_FIRE), 1u) << "the second shot comes too early";

    // Death takes the rider out of the tower, and the others are told. Coming back to life doesn't
    // put him in again, so his next shot is ignored and the count of shots stays at one.
    rider.Character().OnDeath(nullptr, {});
    EXPECT_EQ(other.CountHeard(MSG_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_ACK), 1u);
    rider.Character().Respawn(false, 0, kNoPlayer);
    Run(1.1f);
    FireTower(9, target);
    EXPECT_EQ(other.CountHeard(MSG_SC_AI2MODE_DEFENCETOWER_FIRE), 1u) << "he is back, but not in the tower";
    Run(1);
    GoTo(8, {500, 0, -500});
    const int fuel = Player(8).GetFuel();
    EXPECT_TRUE(Pay(8));
    // The tower is free again but not paid for: the next rider's fuel goes down as well.
    EXPECT_LT(Player(8).GetFuel(), fuel) << "the next one can have it";
}

TEST_F(Defences, AirStrikeFallsWhereItsOwnerHasAimed) {
    BeginDefence(kLevel);
    AI2ServerObject &near = AddMonster({0, 90, 1400}), &far = AddMonster({0, 90, 300});
    const LTVector target{300, 0, 1400};
    // He owns no strike yet, so this order must come to nothing. The check for it follows below,
    // together with the order for an infinite place and the one from slot 9, who has bought none.
    OrderStrike(8, target);
    ASSERT_EQ(Choose(8, kDefenceAirStrike, kShopAirStrike), kChoiceDone);
    OrderStrike(8, {std::numeric_limits<float>::infinity(), 0, 0});
    OrderStrike(9, target);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK), 0u)
        << "nobody who may has ordered one";
    // The refused order for an infinite place hasn't used up the weapon, so the first of these two
    // succeeds. It takes the weapon out of his hands, and the second has nothing to fire.
    OrderStrike(8, target);
    OrderStrike(8, target);
    using Ack = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK;
    const auto strikes = At(9).Heard<Ack>(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK);
    ASSERT_EQ(strikes.size(), 1u);
    EXPECT_FALSE(Player(8).HoldsSpecialItem());
    // The answer says in how many seconds the strike falls. At 0.1 s before that nothing has
    // happened, and 0.4 s after it the near monster, some 300 from the target, has lost 400. The
    // far one stands more than 1100 away and keeps its 1000.
    Run(strikes[0].m_fSeconds - 0.1f);
    EXPECT_EQ(near.m_nHealth, 1000);
    Run(0.5f);
    EXPECT_EQ(near.m_nHealth, 600);
    EXPECT_EQ(far.m_nHealth, 1000);

    ASSERT_EQ(Choose(8, kDefenceAirStrike, kShopAirStrike), kChoiceDone);
    OrderStrike(8, target, 400);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK), 1u) << "he has hardly aimed";
}

TEST_F(Defences, MultipleAirStrikeFallsOnARing) {
    BeginDefence(kLevel);
    Managers().CreateForMap(kMapKindShipyard);
    constexpr int kMultipleAirStrike = 15;  // among the special weapons
    AI2ServerObject &middle = AddMonster({0, 90, 1400}), &onRing = AddMonster({0, 90, 600});
    g_pSpecialWeaponMgr->AddSpecialWeapon(1, "", *FindSpecialWeaponSource(kMultipleAirStrike));
    // The 1 is the number under which the weapon was added just above, and 8 is the slot of the
    // player who gets it.
    g_pSpecialWeaponMgr->GiveToPlayer(1, 8);
    OrderStrike(8, {0, 90, 1400});
    OrderStrike(8, {0, 90, 1400});
    using Ack = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKE_FIRE_ACK;
    const auto strikes = At(9).Heard<Ack>(MSG_SC_AI2MODE_DEFENCEWEAPON_MULTIPLE_AIRSTRIKE_FIRE_ACK);
    ASSERT_EQ(strikes.size(), 1u) << "it has one shot";
    const Ack& strike = strikes[0];
    EXPECT_EQ(strike.m_Ring.m_nBlasts, 8);
    Run(strike.m_Strike.m_fSeconds + 0.4f);
    EXPECT_EQ(middle.m_nHealth, 1000);
    // The monster stands 800 from the centre, on one of the eight blasts. They are 45 degrees
    // apart, so neighbours are 2 × 800 × sin 22.5°, about 612, from each other. It therefore loses
    // 200 once, while the monster in the middle is 800 from every blast and loses nothing.
    EXPECT_EQ(onRing.m_nHealth, 800) << "the next blast on the ring is 612 cm away";
}

TEST_F(Defences, LightningStrikesOnceForEachRod) {
    constexpr int kRod = 1615;
    BeginDefence(kLevel);
    Managers().CreateForMap(kMapKindBattleShip);
    AI2ServerObject &target = AddMonster({0, 90, 1400}, 2000), &beside = AddMonster({300, 90, 1400});
    const auto strike = [&](int index, const LTVector& point) {
        At(8).Say(MSG_CS_AI2MODE_LIGHTNINGROD_FIRE,
                  GAMEPROTO_CS_AI2MODE_LIGHTNINGROD_FIRE{.m_nTarget = index, .m_vPoint = point});
    };
    strike(target.GetAIIndex(), {});
    EXPECT_EQ(target.m_nHealth, 2000) << "he has thrown none";
    const auto throwRod = [&] {
        // A throw is imitated by both of its traces, the noted launch and the flag on the player.
        // Without a throw the strike above had no effect.
        NoteLaunch(Player(8), {.weaponId = kRod, .start = At(8).Feet()});
        Player(8).m_bLightningRod = true;
    };
    throwRod();
    strike(target.GetAIIndex(), {});
    // One rod gives one strike. The target loses 1030 by it and its neighbour, 300 away, loses 30;
    // a second strike would have killed the target, which started with 2000.
    strike(target.GetAIIndex(), {});
    EXPECT_EQ(target.m_nHealth, 970);
    EXPECT_EQ(beside.m_nHealth, 970);
    throwRod();
    // An index of -1 means no monster is aimed at, and the point counts instead. It is 700 from
    // one monster and about 760 from the other, so both lose just the 30 of those standing near.
    strike(-1, {300, 90, 700});
    EXPECT_EQ(target.m_nHealth, 940);
    EXPECT_EQ(beside.m_nHealth, 940);
}

TEST_F(Defences, CrossbowBombStaysWhereItsCarrierDies) {
    BeginDefence(kLevel);
    BaseClass* const object =
        g_pServer->CreateObject(g_pServer->FindClass("CAI2DefenceWeapon_CrossBowBombManager"), {});
    auto& bombs = dynamic_cast<CAI2DefenceWeapon_CrossBowBombManager&>(*object);
    // The carrier gets 1500 because the bomb takes 1000 from it: it must live through the first
    // one with 500 left.
    AI2ServerObject &carrier = AddMonster({0, 90, 1400}, 1500), &beside = AddMonster({300, 90, 1400});
    bombs.AddBomb(At(8).Object(), carrier.GetAIIndex(), {});
    Run(2.2f);
    EXPECT_EQ(carrier.m_nHealth, 500);
    EXPECT_EQ(beside.m_nHealth, 900);
    bombs.AddBomb(At(8).Object(), carrier.GetAIIndex(), {});
    // The carrier dies with the second bomb on it. The bomb still goes off where it stood, so the
    // neighbour loses another 100, from 900 to 800, and two explosions have been heard in all.
    carrier.KillSelf();
    Run(2.2f);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_OWNERDEAD), 1u);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_EXPLOSION), 2u);
    EXPECT_EQ(beside.m_nHealth, 800);
}

/// The core of the Shipyard map carries it; here any object does.
TEST_F(Defences, AutomaticTowerShootsForItsOwner) {
    BeginDefence(kLevel);
    // The tower finds these values when it is made below. The core is at z -1800, so the near
    // monster is 1100 cm away and the far one 2100 cm; a range of 15 m lies between them.
    RunScriptString("AI2_ShipyardDefenceTower_Type <- 0; AI2_DefenceTower_SearchRange <- 15.0;");
    const std::unique_ptr<DefenceTowerCycle> tower = MakeCoreTower(Named("Core"));
    AI2ServerObject &near = AddMonster({0, 90, -700}, 5000), &far = AddMonster({0, 90, 300});
    // Moves the tower's own clock in steps of a tenth of a second. The match itself stands still
    // meanwhile, so the monsters stay where they were put.
    const auto run = [&](int seconds) {
        for (int i = 0; i < seconds * 10; ++i) tower->Update(0.1f);
    };
    run(5);
    EXPECT_EQ(near.m_nHealth, 5000) << "nobody has started it";
    tower->Equip(At(8).Object());
    run(17);
    using Fire = AutoTowerFire;
    const auto shots = At(9).Heard<Fire>(MSG_SC_AI2MODE_DEFENCETOWER_FIRE);
    EXPECT_EQ(shots.size(), 9u) << "one in 1.5 s, for 15 s";
    EXPECT_EQ(shots.at(0).m_nTarget, near.GetAIIndex());
    EXPECT_EQ(near.m_nHealth, 5000 - 9 * 200) << "the blast spares its middle";
    EXPECT_EQ(far.m_nHealth, 1000);
    const auto states = At(9).Heard<ShipyardTowerState>(MSG_SC_AI2MODE_DEFENCETOWER_CHANGESTATE);
    EXPECT_EQ(states.back().m_nState, 3);
    EXPECT_EQ(states.back().m_nPlayer, 8);
}

TEST_F(Defences, CoreTowerIsLeftByItsRiderAlone) {
    BeginDefence(kLevel);
    RunScriptString("AI2_ShipyardDefenceTower_Type <- 1;");
    const std::unique_ptr<DefenceTowerCycle> tower = MakeCoreTower(Named("Core"));
    MatchClient &rider = At(8), &other = At(9);
    AI2ServerObject& monster = AddMonster({0, 90, 1400});
    tower->Equip(rider.Object());
    tower->Update(1);
    // Somebody who isn't the rider can neither fire nor throw the rider out. That the rider's shot
    // still works afterwards shows that the foreign cancel was ignored.
    tower->Fire(other.Object(), {0, 90, 1400});
    tower->Cancel(other.Object());
    EXPECT_EQ(monster.m_nHealth, 1000);
    tower->Fire(rider.Object(), {0, 90, 1400});
    EXPECT_EQ(monster.m_nHealth, 800);
    ForgetMessages();
    // Only the given client is told, as one who comes late would be. It hears of the rider and of
    // state 2; the cancel below then adds state 3, which makes the two states checked at the end.
    tower->Sync(other.Client());
    EXPECT_EQ(other.CountHeard(MSG_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK), 1u);
    EXPECT_EQ(rider.CountHeard(MSG_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK), 0u);
    tower->Cancel(rider.Object());
    const auto states = other.Heard<ShipyardTowerState>(MSG_SC_AI2MODE_DEFENCETOWER_CHANGESTATE);
    ASSERT_EQ(states.size(), 2u);
    EXPECT_EQ(states[0].m_nState, 2);
    EXPECT_EQ(states[1].m_nState, 3);
    EXPECT_FALSE(states[1].m_bAimsItself);
}

TEST_F(Defences, StageDoorsComeBackToTheirPlaces) {
    BeginDefence(R"(
AI2EventSceneObject
    Name 1stLeftDoor
    Pos  100 0 0
AI2EventSceneObject
    Name 2ndRightDoor
    Pos  200 0 0
)");
    AI2StageDoorManager doors;
    const auto places = [] {
        LTVector first, second;
        g_pServer->GetPosition(Named("1stLeftDoor"), first);
        g_pServer->GetPosition(Named("2ndRightDoor"), second);
        return std::pair(first.x, second.x);
    };
    // The second match begins with the right door still at 700, where the first one left it. Its
    // closed place must stay 200: taking the present place for it would open the door to 1200.
    for (int match = 0; match < 2; ++match) {
        doors.FindDoors();
        doors.OpenFirstDoors();
        // Doors move by 500, a left one down the x axis and a right one up: 100 becomes -400, and
        // later 200 becomes 700. Opening the second doors also closes the first.
        EXPECT_EQ(places(), std::pair(-400.0f, 200.0f));
        doors.OpenSecondDoors();
        EXPECT_EQ(places(), std::pair(100.0f, 700.0f));
    }
    doors.SendDoorInfo(At(8).Client());
    using Info = GAMEPROTO_SC_AI2MODESHIPYARD_STAGEDOORINFO;
    const Info info = At(8).Heard<Info>(MSG_SC_AI2MODESHIPYARD_STAGEDOORINFO).at(0);
    EXPECT_EQ(info.m_Doors[3].m_vClosed.x, 200) << "where it is when it is closed";
    // The level has just two of the doors. The entry of one that is missing holds an empty handle.
    EXPECT_EQ(info.m_Doors[1].m_hObject, HOBJECT{});
}

}  // namespace
