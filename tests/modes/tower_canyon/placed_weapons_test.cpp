// Drones, launchers and missile cases, chosen and placed by the clients' messages.
#include "ai/kinds.h"
#include "ai/level/drop_box_handler.h"
#include "character/damage.h"
#include "equipment/weapon.h"
#include "modes/defence/defence_weapon.h"
#include "modes/tower_canyon/player.h"
#include "protocol/defence_weapons.h"
#include "protocol/drones_and_missiles.h"
#include "protocol/items.h"
#include "protocol/pickups.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "tests/support/tower_match.h"

#include <limits>

namespace {

// Begin() gives player 8 his choice, Place() waits until it is charged and sets it up, and
// AddDummy() supplies targets whose Lost() health shows each hit. What the clients are told is
// mostly checked with player 9, who is only a bystander.
class PlacedWeapons : public TowerMatch {
protected:
    // So much that no weapon here kills a dummy. Lost() subtracts from it, so it holds only for
    // monsters that were given this health.
    static constexpr int kHealth = 50000;
    static constexpr int kDrone = 4, kLauncher = 5, kCashDrone = 6, kMissiles = 7;  ///< among those to bring along

    // The script hands its result over in a global. 226 is the kind of the dummies; a drone that
    // asked with another kind would hurt them 9 times as much and not 0.75.
    static constexpr const char* kHurtsLess =
        "function Get_AI3DefenceWeapon_DroneDamageRate(kind) { ::AI3_DroneDamageRate = kind == 226 ? 0.75 : 9.0; }";

    void Begin(int choice, std::string_view objects = {}, int map = 0) {
        BeginTower(objects, map, {.type = static_cast<std::uint8_t>(choice), .level = 1});
    }
    /// Once it is charged. It stands before its owner, who looks along z.
    CAI2DefenceWeapon& Place() {
        // Noted before the message that uses the weapon up, since FindByKind() needs it
        // afterwards.
        const int kind = Player().m_DefenceSystem.m_nAI3SelectedKind;
        // Asks once a second until the item is in his hand, 50 times at most. If he holds it
        // already, nothing is sent.
        for (int i = 0; i < 50 && !Player().HoldsSpecialItem(); ++i) {
            Run(1);
            At(8).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_CHOICE, GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE{});
        }
        // The object and the player each keep a rotation. Both are set to none, so that the weapon
        // comes to stand on the side of larger z.
        g_pServer->SetRotation(At(8).Object(), {});
        Player().m_rRotation = {};
        At(8).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
        CAI2DefenceWeapon* const weapon = Player().m_DefenceSystem.FindByKind(kind);
        // An ASSERT can't be used in a function that returns a value, so it throws.
        if (!weapon) throw std::runtime_error("nothing was placed");
        Run(0.1f);
        // After the short run, so that the notices of the placing are gone and a test counts only
        // what follows.
        ForgetMessages();
        return *weapon;
    }
    CAI3Base_PlayerController& Player() { return dynamic_cast<CAI3Base_PlayerController&>(At(8).Character()); }

    /// It does nothing.
    AI3ServerObject& AddDummy(const LTVector& place) {
        constexpr int kFireSpeedilo = 226;
        AI3ServerObject& monster = AddMonster("FireSpeedilo", kFireSpeedilo, place);
        monster.m_bHoldPosition = true;
        monster.m_fStuckLifeTime = 0;
        // Both values, so that the dummy starts with full health.
        monster.m_nHealth = monster.m_nMaxHealth = kHealth;
        return monster;
    }
    static int Lost(const AI3ServerObject& monster) { return kHealth - monster.m_nHealth; }

    using Shoot = GAMEPROTO_SC_AIMODE_MISSILE_SHOOT;
    using Boom = GAMEPROTO_CS_AIMODE_MISSILE_BOOM;
    std::vector<Shoot> Missiles() const { return At(9).Heard<Shoot>(MSG_SC_AIMODE_MISSILE_SHOOT); }
};

// The wall at z -1400 hides the second dummy, which must stay unhurt even when the owner and his
// drone come close to it.
TEST_F(PlacedWeapons, DroneShootsBesideItsOwner) {
    Begin(kDrone, "box -1500 0 -1400  500 300 -1380\n");
    ASSERT_TRUE(RunScriptString(kHurtsLess));
    // Only the handle is kept: the drone is gone at the end, and a reference to it would be left
    // hanging.
    const HOBJECT drone = Place().m_hObject;
    Run(3);
    EXPECT_NEAR(VectorDistance(PlaceOf(drone), PlaceOf(At(8).Object())), 330, 20);
    AI3ServerObject &monster = AddDummy({-500, 90, 1200}), &hidden = AddDummy({-500, 90, -1600});
    ForgetMessages();
    Run(2);
    const int lost = Lost(monster);
    EXPECT_GT(lost, 100);
    // The rate of the script applies to each shot: 32 * 0.75 = 24, so any number of shots gives a
    // multiple of 24.
    EXPECT_EQ(lost % 24, 0) << "three quarters of 32";
    EXPECT_EQ(Player().m_nDefenceWeaponDamage, lost);
    const auto shots =
        At(9).Heard<GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_FIRE>(MSG_SC_AIMODE_DEFENCEWEAPON_DRONE_FIRE);
    ASSERT_GE(shots.size(), 1u);
    EXPECT_EQ(shots[0].m_hWeapon, drone);
    EXPECT_EQ(shots[0].m_nTarget, monster.GetAIIndex());

    At(8).StandAt({-500, 0, -1200});
    Run(6);
    EXPECT_LT(VectorDistance(PlaceOf(drone), PlaceOf(At(8).Object())), 400) << "it comes after him";
    EXPECT_EQ(Lost(hidden), 0);
    // About 36 seconds after it was placed, the drone has run out of time and its object is gone.
    Run(25);
    EXPECT_EQ(g_pServer->ObjectOf(drone), nullptr);
}

TEST_F(PlacedWeapons, CashDroneHurtsAllKindsAlike) {
    Begin(kCashDrone);
    ASSERT_TRUE(RunScriptString(kHurtsLess));
    Place();
    Run(3);
    const AI3ServerObject& monster = AddDummy({-500, 90, 1000});
    // Short steps, so that it stops at the first shot. With the rate of 0.75 the 62 would be about
    // 46.
    for (int i = 0; i < 30 && Lost(monster) == 0; ++i) Run(0.05f);
    EXPECT_EQ(Lost(monster), 62) << "it is always one of the best";
}

// The wall is 1500 high and spans the level, so the drone can't follow by flying. On this map it
// is moved over with one warp.
TEST_F(PlacedWeapons, DroneOfTheCanyonJumpsOverWalls) {
    constexpr int kCanyon = 45;
    Begin(kDrone, "box -2000 0 -1000  2000 1500 -980\n", kCanyon);
    const HOBJECT drone = Place().m_hObject;
    Run(3);
    At(8).StandAt({-500, 0, -1700});
    Run(6);
    using Warp = GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_DRONE_WARP;
    EXPECT_EQ(At(9).Heard<Warp>(MSG_SC_AIMODE_DEFENCEWEAPON_DRONE_WARP).size(), 1u);
    EXPECT_LT(VectorDistance(PlaceOf(drone), PlaceOf(At(8).Object())), 400);
}

TEST_F(PlacedWeapons, LauncherFiresAlsoAtWhatNothingHurtsYet) {
    Begin(kLauncher);
    Place();
    // The flag keeps damage off the dummy, so the test looks at the shots and not at the health.
    AddDummy({-500, 90, 1000}).m_bRestrictDamage = true;
    Run(3);
    EXPECT_GT(At(9).CountHeard(MSG_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_FIRE), 0u);
}

TEST_F(PlacedWeapons, LauncherHurtsThoseAroundItsTarget) {
    Begin(kLauncher);
    Place();
    // One behind the launcher, and two beside the target at distances of 200 and 1000.
    const AI3ServerObject &behind = AddDummy({-500, 90, -600}), &target = AddDummy({-500, 90, 1000}),
                          &near = AddDummy({-300, 90, 1000}), &far = AddDummy({500, 90, 1000});
    for (int i = 0; i < 100 && Lost(target) == 0; ++i) Run(0.05f);
    EXPECT_GE(Lost(target), 140);
    EXPECT_LE(Lost(target), 200);
    // 200 is half of a range of 400, and the damage falls off evenly with the distance. The 1
    // allows for rounding.
    EXPECT_NEAR(Lost(near), Lost(target) / 2.0f, 1) << "at half the range of the blast";
    EXPECT_EQ(Lost(far), 0);
    // Long enough for about seven shots. The target stays the same, so the targeting is announced
    // just once.
    Run(10);
    EXPECT_EQ(Lost(behind), 0);
    using Fire = GAMEPROTO_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_FIRE;
    const auto shots = At(9).Heard<Fire>(MSG_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_FIRE);
    EXPECT_NEAR(static_cast<double>(shots.size()), 7, 1);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AIMODE_DEFENCEWEAPON_GRADELAUNCHER_TARGETING), 1u);
}

TEST_F(PlacedWeapons, MonstersForgetAGunThatIsPickedUp) {
    Begin(0);
    const HOBJECT gun = Place().m_hObject;
    const AI3ServerObject& monster = AddDummy({-500, 90, 1000});
    // The monster turns to the gun only after being shot by it, so the wait also proves that the
    // gun has fired.
    RunUntil([&] { return monster.GetTargetHandle() == gun; });
    ASSERT_EQ(monster.GetTargetHandle(), gun) << "it has shot at the monster";
    At(8).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_PICKUP,
              GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_PICKUP{.m_nKind = kDefenceSentryGun, .m_hWeapon = gun});
    ASSERT_TRUE(Player().HoldsSpecialItem());
    // The gun's object goes with the pickup, and a target left set would point to nothing.
    EXPECT_FALSE(monster.GetTargetHandle());
}

/// The one in his hand is lost with his life.
TEST_F(PlacedWeapons, WhoDiesWithHisGunInHandGetsAnother) {
    Begin(0);
    const HOBJECT first = Place().m_hObject;
    At(8).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_PICKUP,
              GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_PICKUP{.m_nKind = kDefenceSentryGun, .m_hWeapon = first});
    ASSERT_TRUE(Player().HoldsSpecialItem());
    // No attacker, and far more than he has, so he is sure to die with the gun in his hand.
    DamageStruct{.m_fDamageAmount = 100000}.Send({}, At(8).Object(), true);
    ASSERT_FALSE(Player().m_bAlive);
    RunUntil([this] { return Player().m_bAlive; });
    EXPECT_FALSE(g_pServer->ObjectOf(first));
    // Place() waits until a new one is charged. Another handle shows that the first wasn't given
    // back.
    EXPECT_NE(Place().m_hObject, first);
}

/// What he has out of a care package is taken back while he looks for a place.
TEST_F(PlacedWeapons, WhoHoldsOneKeepsTheRifleBehindALentGun) {
    constexpr int kCanyon = 45, kMachineGun = 11;
    using Box = GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN;
    Begin(0, "GameStartPoint\n Name ItemBox09\n Pos -500 0 0\n", kCanyon);
    // Waits for the charge first, so that the choice below works at once, while he still has the
    // lent gun.
    RunUntil([this] { return Player().m_DefenceSystem.CanUseAI3Selection(); });
    const std::uint16_t rifle = Player().m_pWeapon->m_nHandle;
    // A single box with a single content, at the very place where player 8 stands, so he can touch
    // it without moving.
    BoxGroup group{.count = 1,
                   .spots = {{engine.objects.Named("ItemBox09").front(), "ItemBox09"}},
                   .kinds = {kBoxSpecialWeapon},
                   .specials = {kMachineGun}};
    GetDropBoxHandler()->SpawnBoxGroup(group);
    At(8).Say(MSG_CS_TOUCH_DISTRIBUTIONBOX,
              GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX{.m_nBoxId =
                                                     At(8).Heard<Box>(MSG_SC_DISTRIBUTIONBOX_RESPAWN).back().m_nBoxId});
    ASSERT_TRUE(Player().HasSpecialWeapon());
    At(8).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_CHOICE, GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE{});
    ASSERT_TRUE(Player().HoldsSpecialItem());
    // The lent gun runs out while the sentry gun is in his hand. That must neither take the item
    // from him nor lose the rifle.
    RunUntil([this] { return !Player().HasSpecialWeapon(); });
    EXPECT_TRUE(Player().HoldsSpecialItem());
    // He still holds the item, so this places it right away. After that the rifle must be in the
    // slot, in his hand and in what his client has been told.
    Place();
    EXPECT_EQ(Player().GetWeaponSlotItem(kTargetSlotPrimary), rifle);
    EXPECT_EQ(Player().m_pWeapon->m_nHandle, rifle);
    EXPECT_EQ(At(8).WeaponIn(kTargetSlotPrimary), Player().m_pWeapon->m_nWeaponId);
}

/// In the canyon no monster goes for the gun itself.
TEST_F(PlacedWeapons, SentryGunDrawsTheShieldedTrooperToItsOwner) {
    // kShields is the state of the controller that the loop below waits for, up to 200 * 0.05 = 10
    // seconds.
    constexpr int kSentryGun = 0, kShields = 6;
    Begin(kSentryGun);
    ASSERT_TRUE(RunScriptString("SkullTrooper.Shield_Probability <- 1.0; SkullTrooper.Shield_Duration <- 5.0;"));
    Place();
    AI3ServerObject& monster = AddMonster("SkullTrooper", kSkullTrooperKind, {-500, 90, 1000});
    monster.m_nHealth = monster.m_nMaxHealth = kHealth;
    for (int i = 0; i < 200 && monster.GetAI3Controller()->GetState() != kShields; ++i) Run(0.05f);
    // Lets it choose its target within the state before the target is checked.
    Run(0.5f);
    EXPECT_EQ(monster.GetAI3Controller()->GetState(), kShields);
    EXPECT_EQ(monster.m_hTarget, At(8).Object());
}

/// Nothing hurts it before it has landed.
TEST_F(PlacedWeapons, ClaymoreWaitsForTheTrooperToLand) {
    constexpr int kClaymore = 2, kHumpty = 245;
    Begin(kClaymore, "SLNode\n Pos 0 90 900\n Index -1\n Type TwisterWayPoint\n");
    // Moved onto the line from the monster at z 1800 to the node at z 900 and beyond, so that it
    // has to come by.
    g_pServer->SetPosition(Place().m_hObject, {0, 0, 600});
    AI3ServerObject& monster = AddMonster("Humpty", kHumpty, {0, 90, 1800});
    monster.m_nHealth = monster.m_nMaxHealth = kHealth;
    for (int i = 0; i < 100 && At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_CLAYMORE_BOOM) == 0; ++i) Run(0.1f);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_CLAYMORE_BOOM), 1u);
    // A blast before the landing would be the only one and would take nothing, so a loss shows
    // that the claymore has waited.
    EXPECT_GT(Lost(monster), 0);
}

TEST_F(PlacedWeapons, MissilesStartInSetsAndLeaveNothing) {
    Begin(kMissiles);
    const CAI2DefenceWeapon& weapon = Place();
    const AI3ServerObject &first = AddDummy({-500, 90, 1000}), &second = AddDummy({0, 90, 1000});
    AddDummy(PlaceOf(weapon.m_hObject) + LTVector{0, 90, 200});  // too close
    std::vector<int> starts;                                     // tenths of a second after the first one
    std::map<int, int> targets;
    for (int i = 0; i < 90; ++i) {
        // Counted before and after the step: each missile that started within it is noted with the
        // number of the step.
        const std::size_t before = Missiles().size();
        Run(0.1f);
        for (std::size_t shot = before; shot < Missiles().size(); ++shot) starts.push_back(i);
    }
    ASSERT_GE(starts.size(), 6u);
    // Two missiles 0.3 seconds apart, a second later three more, and 4.2 seconds after the first
    // one the next set begins. Each may be off by 0.3.
    const int expected[] = {0, 3, 13, 16, 19, 42};
    for (int i = 0; i < 6; ++i) EXPECT_NEAR(starts[i] - starts[0], expected[i], 3) << i;
    // The first five are sorted by the x of their targets, -500 or 0. Shared out in turn that is 3
    // and 2, so at least 2 for each.
    for (int i = 0; i < 5; ++i) ++targets[static_cast<int>(Missiles()[i].m_vTarget.x)];
    EXPECT_EQ(targets.size(), 2u);
    for (const auto& [x, count] : targets) EXPECT_GE(count, 2) << "nobody gets a second one before all have one";
    // The damage comes with a client's report, and none is sent here. The missiles must still
    // vanish by themselves.
    EXPECT_EQ(Lost(first) + Lost(second), 0) << "nobody has seen them hit";
    EXPECT_EQ(g_pServer->ObjectOf(Missiles()[0].m_hMissile), nullptr);
}

TEST_F(PlacedWeapons, MissileBlastsOnceWhereItsOwnerSeesIt) {
    Begin(kMissiles);
    const HOBJECT weapon = Place().m_hObject;
    const AI3ServerObject &target = AddDummy({-500, 90, 1000}), &beside = AddDummy({-350, 90, 1000}),
                          &far = AddDummy({-500, 90, -1900});
    const auto report = [&](int slot, const Boom& boom) { At(slot).Say(MSG_CS_AIMODE_MISSILE_BOOM, boom); };
    const auto sayWhere = [&](const LTVector& start, const LTRotation& rotation = {}) {
        At(8).Say(
            MSG_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO,
            GAMEPROTO_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO{
                .m_hWeapon = weapon, .m_nKind = kDefenceSpikeMissile, .m_vPosition = start, .m_rRotation = rotation});
    };
    const LTVector muzzle = PlaceOf(weapon) + LTVector{0, 100, 0};
    // Only the first of the three is a fitting muzzle. The second is far from the weapon, and the
    // third has a rotation that isn't of unit length; the start of the missile shows that both
    // were passed over.
    sayWhere(muzzle);
    sayWhere(PlaceOf(far));
    sayWhere(muzzle + LTVector{0, 50, 0}, {0, 1000, 0, 1});
    for (int i = 0; i < 100 && Missiles().empty(); ++i) Run(0.05f);
    ASSERT_EQ(Missiles().size(), 1u);
    const Shoot shot = Missiles()[0];
    EXPECT_LT(VectorDistance(shot.m_vStart, muzzle), 5);
    EXPECT_EQ(shot.m_Kind.m_MidPoints.size(), 1u);

    const Boom boom{.m_hMissile = shot.m_hMissile, .m_vPoint = PlaceOf(target)};
    // Four reports that must do nothing: from a player who isn't the owner, with a point that is
    // no number, with a point far off the target, and with a handle that is no missile. They
    // mustn't use the missile up either, as the right report still has to count.
    report(9, boom);
    report(8, {.m_hMissile = shot.m_hMissile, .m_vPoint = {std::numeric_limits<float>::quiet_NaN(), 0, 0}});
    report(8, {.m_hMissile = shot.m_hMissile, .m_vPoint = PlaceOf(far)});
    report(8, {.m_hMissile = target.m_hObject, .m_vPoint = PlaceOf(target)});
    EXPECT_EQ(Lost(target) + Lost(far), 0);
    Run(shot.m_Kind.m_fMostSeconds);  // the report takes its time
    // The same report twenty times within one frame, and once more after it, takes 140 a single
    // time.
    for (int i = 0; i < 20; ++i) report(8, boom);
    EXPECT_EQ(Lost(target), 140);
    // 150 from the point of the blast, so the radius is 300 and half of the 140 is left.
    EXPECT_EQ(Lost(beside), 70) << "at half of its radius";
    Run(0.1f);
    report(8, boom);
    EXPECT_EQ(Lost(target), 140);
}

}  // namespace
