// What a bot can do, without anybody who decides for it.
#include "bots/bot.h"
#include "bots/aim.h"
#include "bots/animation.h"
#include "bots/controller.h"
#include "bots/jump.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "nav/flight.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "protocol/player.h"
#include "protocol/player_motion.h"
#include "protocol/throwing.h"
#include "shell/random.h"
#include "tests/support/allocations.h"
#include "tests/support/bots_match.h"

namespace {

using Bots = BotsMatch;

TEST_F(Bots, SeeWhoStandsInFrontOfThemAndNoWalls) {
    // The wall covers x from 400 to 600 only, so the first checks, made along x 0, pass beside it.
    BeginWith("box 400 0 -100  600 400 -50\n");
    AIServerObject_Bot& bot = Bot(8);
    const HOBJECT anna = At(0).Character().m_hObject;
    Look(bot, {0, 0, -1});
    EXPECT_EQ(bot.FindAttackTarget(2000, 0.7f, false), anna);
    EXPECT_FALSE(bot.FindAttackTarget(800, 0.7f, false)) << "too far away";
    Look(bot, {0, 0, 1});
    EXPECT_FALSE(bot.FindAttackTarget(2000, 0.7f, false)) << "its own team, and somebody behind it";
    EXPECT_FALSE(bot.CanSeeTarget(anna, 2000, 0.7f));
    // It still looks away from her, but at a distance of 150 the direction no longer matters.
    Put(bot, {0, 0, 150});
    EXPECT_TRUE(bot.CanSeeTarget(anna, 2000, 0.7f)) << "so near it notices everybody";

    Put(At(0).Character(), {500, 0, -500});
    Put(bot, {500, 0, 500});
    Look(bot, {0, 0, -1});
    EXPECT_FALSE(bot.FindAttackTarget(2000, 0.7f, false)) << "behind the wall";
    // She is 50 behind the wall and 150 from the bot. So close, the wall doesn't hide her either.
    Put(At(0).Character(), {500, 0, -150});
    Put(bot, {500, 0, 0});
    EXPECT_TRUE(bot.CanSeeTarget(anna, 2000, 0.7f)) << "close behind it";
    Put(At(0).Character(), {500, 0, -500});
    // The line from x 900 to x 500 crosses the wall's depth at about x 680 to 660, past its end at
    // 600, so the view is free.
    Put(bot, {900, 0, 500});
    EXPECT_TRUE(bot.FindAttackTarget(2000, 0.7f, false));
}

TEST_F(Bots, FightWhoStandsHighAboveThem) {
    BeginWith({}, 6, 3);
    AIServerObject_Bot& bot = Bot(8);
    CPlayerObj& anna = At(0).Character();
    Put(bot, {0, 0, 300});
    // Seen from 300 away, 500 up is an angle of about 59 degrees. Looking straight ahead misses
    // her; once the aim is raised to her, she is within view.
    Put(anna, {0, 500, 0});
    Look(bot, {0, 0, -1});
    EXPECT_FALSE(bot.CanSeeTarget(anna.m_hObject, 2000, 0.7f)) << "it looks straight ahead";
    bot.GetAim()->AimAt(anna.m_hObject);
    EXPECT_TRUE(bot.CanSeeTarget(anna.m_hObject, 2000, 0.7f));

    anna.m_nHealth = 30000;
    Put(bot, {0, 0, 50});
    Put(anna, {0, 100, 0});
    bot.GetAim()->AimAt(anna.m_hObject);
    // The blows are dealt directly, without the animation that StartMeleeAttack waits for. Her
    // health is raised so that she outlives all twenty, and one that lands is enough.
    for (int blow = 0; blow < 20; ++blow) bot.MeleeHit(2);
    EXPECT_LT(anna.m_nHealth, 30000);
}

TEST_F(Bots, FireBurstsReloadAndChangeToThePistol) {
    BeginWith({}, 0, 5);
    AIServerObject_Bot& bot = Bot(8);
    CPlayerObj& anna = At(0).Character();
    bot.SetAttackTarget(anna.m_hObject);
    bot.GetAim()->AimAt(anna.m_hObject);
    CWeapon& gun = *bot.GetActiveWeapon();
    const int rounds = gun.m_nClip;
    // The burst is worked off while time runs. All four rounds must be out within the second,
    // which fails if a shot is dropped because the last one's animation still plays.
    bot.StartBurst(4);
    EXPECT_TRUE(bot.IsBurstRunning());
    Run(1);
    EXPECT_FALSE(bot.IsBurstRunning());
    EXPECT_EQ(gun.m_nClip, rounds - 4) << "none is lost to the animation of the one before";
    const auto shots = At(0).Heard<GAMEPROTO_SC_FIRE>(MSG_SC_FIRE);
    ASSERT_EQ(shots.size(), 4u);
    EXPECT_LT(shots[0].m_vDirection.z, -0.9f);
    // Counts the shots whose first bullet struck her first. One is enough, since they may scatter.
    const auto hits = std::ranges::count_if(
        shots, [&](const GAMEPROTO_SC_FIRE& shot) { return shot.m_Bullets[0].m_Hits[0].m_hObject == anna.m_hObject; });
    EXPECT_GT(hits, 0);
    EXPECT_LT(anna.m_nHealth, 100);

    anna.m_nHealth = 30000;
    // One round for a burst of three: it fires that one and begins to reload by itself. It can't
    // act until the clip is full.
    gun.SetClipAmmo(1);
    bot.StartBurst(3);
    Run(0.5f);
    EXPECT_EQ(gun.m_nClip, 0);
    EXPECT_FALSE(bot.CanAct());
    Run(3);
    EXPECT_EQ(gun.m_nClip, gun.GetMaxClip());

    // With the clip empty and nothing in reserve a reload is impossible, so the next weapon comes
    // out instead.
    gun.SetClipAmmo(1);
    gun.SetReserveAmmo(0);
    bot.StartBurst(1);
    Run(1);
    EXPECT_EQ(bot.GetCurrentWeaponSlot(), kTargetSlotSecondary);
    EXPECT_TRUE(bot.CanAct());
}

TEST_F(Bots, RunOnWhileTheyFire) {
    BeginWith();
    AIServerObject_Bot& bot = Bot(8);
    Put(bot, {0, 0, 4000});
    Look(bot, {0, 0, -1});
    ASSERT_TRUE(bot.RequestPathToPosition({0, kBodyHeight, 0}, BotStance::Run));
    Run(1);
    // The run's own animation has been sent by now and is forgotten. Whatever is heard for the
    // legs from here on would be caused by the firing.
    ForgetMessages();
    bot.SetAttackTarget(At(0).Character().m_hObject);
    bot.StartBurst(2);
    Run(1);
    const auto shown = At(0).Heard<GAMEPROTO_SC_ANIM>(MSG_SC_ANIM);
    EXPECT_GT(std::ranges::count(shown, bot.m_nUpperTracker, &GAMEPROTO_SC_ANIM::m_nTracker), 1);
    EXPECT_EQ(std::ranges::count(shown, bot.m_nLowerTracker, &GAMEPROTO_SC_ANIM::m_nTracker), 0);

    // The name of what the legs play at this moment. No time passes between the calls and the
    // checks below, so the legs must change within StopMoving and RequestPathToPosition, although
    // the arms are busy with a reload.
    const auto legs = [&] {
        const int playing = g_pModel->NowPlaying(bot.m_hObject, bot.m_nLowerTracker).animation;
        return g_pModel->AnimationName(bot.m_hObject, playing);
    };
    bot.GetAnimation()->PlayReload(-1);
    bot.StopMoving(BotStance::Stand);
    EXPECT_EQ(legs(), "M-idle-rifle");
    ASSERT_TRUE(bot.RequestPathToPosition({0, kBodyHeight, 0}, BotStance::Run));
    EXPECT_EQ(legs(), "M-run");
}

TEST_F(Bots, StrikeOnceTheKnifeIsThere) {
    BeginWith({}, 6, 3);
    AIServerObject_Bot& bot = Bot(8);
    CPlayerObj& anna = At(0).Character();
    ASSERT_EQ(bot.GetWeaponSlotClass(), kTargetSlotMelee);
    anna.m_nHealth = 30000;
    Put(bot, {0, 0, 120});
    bot.SetAttackTarget(anna.m_hObject);
    bot.GetAim()->AimAt(anna.m_hObject);
    for (int blow = 0; blow < 8; ++blow) {
        ASSERT_TRUE(bot.StartMeleeAttack(anna.m_hObject, false));
        // Taken anew for every blow, since she may have lost health in the one before. After 0.1
        // seconds it must be unchanged, and after 1.6 seconds the blow is over.
        const int health = anna.m_nHealth;
        EXPECT_TRUE(bot.GetAnimation()->IsMeleeInProgress());
        Run(0.1f);
        EXPECT_EQ(anna.m_nHealth, health) << "the arm is still up";
        Run(1.5f);
        EXPECT_FALSE(bot.GetAnimation()->IsMeleeInProgress());
    }
    EXPECT_LT(anna.m_nHealth, 30000);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_FIRE), 8u);

    // A blow ends with the life in which it began.
    ForgetMessages();
    bot.StartMeleeAttack(anna.m_hObject, true);
    DamageStruct{.m_fDamageAmount = 1000}.Send({}, bot.m_hObject, true);
    ASSERT_FALSE(bot.IsAlive());
    // Six seconds cover the death and the return. Nobody decides for the bot here, so a message
    // about fire could only come from the blow of its old life.
    Run(6);
    ASSERT_TRUE(bot.IsAlive());
    EXPECT_EQ(At(0).CountHeard(MSG_SC_FIRE), 0u);
}

TEST_F(Bots, ThrowGrenadesOverWallsAndTakeTheirGunAgain) {
    BeginWith("box -500 0 500  500 250 550\n");
    AIServerObject_Bot& bot = Bot(8);
    bot.SetAttackTarget(At(0).Character().m_hObject);
    Look(bot, {0, 0, -1});
    bot.StartWeaponChange(kTargetSlotMelee);
    Run(1);
    // The knife comes first so that it was the last weapon before the throwable. The bot still
    // goes back to its primary gun afterwards. With kWeaponSlots as its goal the change ends with
    // a throwable in hand.
    bot.StartWeaponChange(kWeaponSlots);
    Run(1);
    ASSERT_TRUE(bot.IsHoldingThrowable());
    const int weapon = bot.GetActiveWeapon()->m_nWeaponId;
    bot.GetActiveWeapon()->m_nReserve = 1;  // besides the one in its hand
    // Its own team is on this side, so the burst must not throw. Exactly two throws are heard at
    // the end, which shows that nothing was used up here.
    Look(bot, {0, 0, 1});
    bot.StartBurst(1);
    Run(2);
    EXPECT_EQ(bot.GetCurrentWeaponSlot(), kTargetSlotPrimary) << "nothing is thrown towards its own side";
    Look(bot, {0, 0, -1});
    bot.TakeWeapon(kTargetSlotThrowable1);
    // One in its hand and one in reserve make two throws. After the first the next is already in
    // its hand, and after the second it takes its gun.
    for (int left = 2; left > 0; --left) {
        EXPECT_TRUE(bot.IsHoldingThrowable()) << left;
        bot.StartBurst(1);
        Run(2);
    }
    const auto thrown = At(0).Heard<GAMEPROTO_SC_THROWGRENADE>(MSG_SC_THROWGRENADE);
    ASSERT_EQ(thrown.size(), 2u);
    EXPECT_EQ(thrown[0].m_nPlayer, 8);
    EXPECT_LT(thrown[0].m_vVelocity.z, 0);
    // The wall is 250 high, so the throw has to go up steeply as well as towards her.
    EXPECT_GT(thrown[0].m_vVelocity.y, 1000);
    // The landing is matched by the grenade's kind and the place it was thrown from, and must give
    // back the very entry of the weapon that was noted before it left the hand.
    EXPECT_EQ(TakeGrenadeLanding(bot, GetWeaponBute(weapon)->SubType, thrown[0].m_vPosition), GetWeaponBute(weapon))
        << "clients report its blast";
    EXPECT_EQ(bot.GetCurrentWeaponSlot(), kTargetSlotPrimary);
    EXPECT_FALSE(bot.HasThrowable());
}

TEST_F(Bots, WalkToAPlaceAndPastEachOther) {
    BeginWith();
    AIServerObject_Bot &one = Bot(8), &other = Bot(9);
    // They start at opposite ends of one line, so each has to get round the other to arrive.
    Put(one, {-1000, 0, 0});
    Put(other, {1000, 0, 0});
    ASSERT_TRUE(one.RequestPathToPosition({1000, kBodyHeight, 0}, BotStance::Run));
    ASSERT_TRUE(other.RequestPathToPosition({-1000, kBodyHeight, 0}, BotStance::Walk));
    Run(1);
    // The distance each has covered after one second. Walking is about 0.65 of running, for
    // example 520 against 800.
    const float run = Feet(one).x + 1000, walk = 1000 - Feet(other).x;
    EXPECT_GT(run, 700);
    EXPECT_NEAR(walk / run, 0.65f, 0.05f);
    // Five seconds in all are enough for the slower one as well: even 0.6 times 700 makes 2100,
    // and the way is 2000 long.
    Run(4);
    EXPECT_NEAR(Feet(one).x, 1000, 60);
    EXPECT_NEAR(Feet(other).x, -1000, 60);
    EXPECT_FALSE(one.GetCurrentPoint());
    EXPECT_EQ(one.GetMoveStance(), BotStance::Stand) << "it doesn't run on the spot";
    EXPECT_NEAR(Feet(one).y, 0, 1);
    ForgetMessages();
    Run(0.5f);
    // Messages about velocity may still come while they stand, but each must say zero.
    for (const auto& told : At(0).Heard<GAMEPROTO_SC_VELOCITY>(MSG_SC_VELOCITY))
        EXPECT_EQ(LTVector(told.m_Velocity), LTVector{}) << "they stand";
}

/// From the ground to a ledge, over a gap between two, and down again.
TEST_F(Bots, JumpFromPointToPointAndNoFarther) {
    BeginWith("box -2000 0 1500  -1000 200 2500\nbox -400 0 1500  400 200 2500\n");
    AIServerObject_Bot& bot = Bot(8);
    // The first two points lie on the two boxes with a gap of 600 between them, the third on the
    // ground before them and the fourth on the second box again. The bot starts on the ground
    // beside the first box.
    const LTVector places[] = {{-1200, 200, 2000}, {-300, 200, 2000}, {0, 0, 1000}, {0, 200, 1700}};
    for (int i = 0; i < 4; ++i) AddPathPoint(i + 1, places[i]);
    for (const BotStance stance : {BotStance::Run, BotStance::Walk}) {
        Put(bot, {-1200, 0, 1300});
        for (int i = 0; i < 4; ++i) {
            // Every landing leaves it standing, so the stance has to be set again before the next
            // jump.
            bot.SetMoveStance(stance, true);
            bot.JumpToPathPoint(i + 1);
            EXPECT_TRUE(bot.IsLinkJumpPending());
            Run(0.3f);
            EXPECT_FALSE(bot.GetJump()->IsOnLand()) << i;
            Run(1.7f);
            EXPECT_TRUE(bot.GetJump()->IsOnLand()) << i;
            EXPECT_LT(VectorDistance(Feet(bot), places[i]), 20)
                << i << ' ' << Feet(bot).x << ' ' << Feet(bot).y << ' ' << Feet(bot).z;
            EXPECT_EQ(bot.GetMoveStance(), BotStance::Stand);
        }
    }
}

TEST_F(Bots, LeapUpAtOnceOnFlatGround) {
    BeginWith();
    AIServerObject_Bot& bot = Bot(8);
    AddPathPoint(1, {0, 0, 1500});
    bot.JumpToPathPoint(1);
    // It is up in the first step, without a run-up. After that the gains shrink evenly: 8.4, 6.0
    // and 3.6, so 2.4 less each time.
    for (const float height : {120.8f, 129.2f, 135.2f, 138.8f}) {
        Run(0.1f);
        EXPECT_NEAR(Feet(bot).y, height, 1);
    }
}

TEST_F(Bots, LeapToWhereTheyGo) {
    BeginWith();
    AIServerObject_Bot& bot = Bot(8);
    const LTVector goal{800, kBodyHeight, 1000};
    ASSERT_TRUE(bot.RequestPathToPosition(goal, BotStance::Run));
    // This takes its goal from the path that was just requested, so the path must be there first.
    bot.JumpToCurrentPoint();
    ASSERT_FALSE(bot.GetJump()->IsOnLand());
    RunUntil([&] { return bot.GetJump()->IsOnLand(); }, 2);
    EXPECT_NEAR(Feet(bot).x, goal.x, 30);
}

TEST_F(Bots, LeapDownNoFartherThanTheyAim) {
    for (const float height : {400.0f, 1500.0f}) {
        BeginWith("box -500 0 500  500 " + std::to_string(height) + " 1500\n");
        AIServerObject_Bot& bot = Bot(8);
        Put(bot, {0, height, 1000});
        // From x 0 and z 1000 a leap of 800 and -300 ends at x 800 and z 700, beyond the box's
        // side at 500. The longer fall from 1500 must not carry it any farther than the one from
        // 400.
        bot.GetJump()->JumpForwards({800, 0, -300}, 940, 1);
        ASSERT_FALSE(bot.GetJump()->IsOnLand());
        RunUntil([&] { return bot.GetJump()->IsOnLand(); }, 4);
        EXPECT_LT(VectorDistance(Feet(bot), {800, 0, 700}), 1) << height << ": " << Feet(bot).x << ' ' << Feet(bot).z;
    }
}

TEST_F(Bots, FallOffEdgesAndLookForAnotherWay) {
    BeginWith("box -500 0 1500  500 400 2500\n");
    AIServerObject_Bot& bot = Bot(8);
    Put(bot, {0, 400, 1550});
    // A path made by hand leads straight out over the edge, which is 50 in front of the bot. Its
    // first point is where the bot stands, so walking begins at index 1.
    bot.m_Walk.m_Path = {.points = {bot.GetPosition(), {0, 540, 1000}, {0, 540, 500}}, .pointKeys = {-1, 5, 5}};
    bot.m_Walk.m_nPathIndex = 1;
    bot.m_Walk.m_eStance = bot.m_Walk.m_eRequestedStance = BotStance::Run;
    Run(0.3f);
    EXPECT_EQ(bot.GetJump()->GetAirState(), BotAirState::OffTheEdge);
    Run(1);
    EXPECT_TRUE(bot.GetJump()->IsOnLand());
    EXPECT_NEAR(Feet(bot).y, 0, 1);
    Run(2);
    // The points of that path hang at height 540. It reaches z 500 on the ground, so it hasn't
    // given up after the fall.
    EXPECT_NEAR(Feet(bot).z, 500, 60) << "it has gone on over the ground";
}

TEST_F(Bots, StepDownTheRestOfAFall) {
    BeginWith();
    AIServerObject_Bot& bot = Bot(8);
    bot.GetJump()->JumpForwards({0, 0, 1}, 400);
    for (int step = 0; step < 10; ++step) {
        Run(0.1f);
        const float height = Feet(bot).y;
        // No step may end between 1 and 70 above the ground: the rest of the fall is done in one
        // go, so the bot isn't seen hanging just over it.
        EXPECT_TRUE(height < 1 || height > 70) << height;
    }
    EXPECT_TRUE(bot.GetJump()->IsOnLand());
}

TEST_F(Bots, TurnToWhomTheyFollowAsLongAsHeLives) {
    BeginWith();
    AIServerObject_Bot& bot = Bot(8);
    const auto forward = [&] { return GetRotationForward(bot.m_rRotation); };
    Look(bot, {1, 0, 0});
    // The height in this direction must not count. If it did, the bot would look mostly upwards
    // and its z would be about -0.2, not below -0.99.
    bot.GetAim()->LookToward({0, 5, -1});
    EXPECT_GT(forward().x, 0.5f) << "by and by";
    Run(2);
    EXPECT_LT(forward().z, -0.99f);
    ForgetMessages();
    Run(1);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_GUNDIRROT), 0u) << "nothing is new";

    CPlayerObj& anna = At(0).Character();
    bot.GetAim()->SetTrackedTarget(anna.m_hObject);
    Put(anna, {1000, 0, 1000});
    Run(0.2f);
    EXPECT_GT(forward().x, 0.99f);
    // While it follows somebody alive, a wish to look elsewhere doesn't turn it. After her death
    // the same call works again.
    bot.GetAim()->LookToward({0, 0, -1});
    EXPECT_GT(forward().x, 0.99f);
    DamageStruct{.m_fDamageAmount = 1000}.Send({}, anna.m_hObject, true);
    Run(0.2f);
    bot.GetAim()->LookToward({0, 0, -1});
    Run(2);
    EXPECT_LT(forward().z, -0.99f);
}

TEST_F(Bots, HearPeopleWhoAreNear) {
    BeginWith();
    AIServerObject_Bot& bot = Bot(8);
    MatchClient& anna = At(0);
    const float range = bot.GetTuning().m_fHearingRange;
    Put(anna.Character(), anna.Feet());
    // One unit beyond the range and one within it, so that the limit itself is tested.
    for (const float distance : {range + 1, range - 1}) {
        Put(bot, anna.Feet() + LTVector{0, 0, distance});
        // A mark that no real place would give. If it is still there after the shot, the bot heard
        // nothing.
        bot.m_Fight.m_vTrackPosition = {1, 2, 3};
        anna.ShootObject({}, 0);
        Run(0.2f);
        const LTVector expected = distance < range ? anna.Character().GetPosition() : LTVector{1, 2, 3};
        EXPECT_EQ(bot.GetTrackPosition(), expected) << distance;
    }
}

TEST_F(Bots, TakeNoMemoryForStepsAndShots) {
    BeginWith("box 300 0 -100  600 400 -50\n");
    AIServerObject_Bot &bot = Bot(8), &other = Bot(9);
    const HOBJECT anna = At(0).Character().m_hObject;
    Put(other, {0, 0, 700});
    At(0).Character().m_bSuperMode = true;  // what hits do to her is her own matter
    Put(bot, {0, 0, 1900});
    bot.GetAim()->AimAt(anna);
    ASSERT_TRUE(bot.RequestPathToPosition({100, kBodyHeight, -900}, BotStance::Run));
    // One step of a fight on the move, with all parts that run while a bot walks, aims and shoots.
    // Each of them must do without new memory once the first steps are through.
    const auto act = [&] {
        bot.SetAttackTarget(bot.FindAttackTarget(3000, 0.5f, false));
        bot.UpdateMovement(0.1f);
        bot.StartBurst(1);
        bot.GetAnimation()->Update();
        bot.GetAim()->Update();
        bot.UpdateArrival();
    };
    for (int i = 0; i < 10; ++i) act();  // the first ones make room
    for (int i = 0; i < 8; ++i) EXPECT_EQ(CountAllocations(engine, act), 0) << i;
    // Eighteen steps of a tenth of a second take it from z 1900 past the bot at 700, so the
    // counting also covered the way round somebody.
    EXPECT_LT(Feet(bot).z, 650) << "it got past the other one";
}

/// Over a link of the navigation mesh.
TEST_F(Bots, FlyFromOneEndOfALinkToTheOther) {
    BeginWith("box -1000 0 500  1000 200 1500\n");
    AIServerObject_Bot& bot = Bot(8);
    const LTVector from{0, kBodyHeight, 0}, to{0, 200 + kBodyHeight, 800};
    // Speed and time are left out here because they follow from the distance, the height and the
    // angle. They must be filled in before StartParabola gets the flight.
    BotFlight flight{.gravity = 1000, .angle = 1.1f, .rate = 2};
    ASSERT_TRUE(CalcLaunchSpeed(800, 200, flight.gravity, flight.angle, flight.speed));
    flight.time = CalcFlightTime(800, flight.speed, flight.angle);
    bot.GetJump()->StartParabola(flight, from, to);
    float highest = 0;
    // The rate of 2 halves the time in the air: about 1.66 seconds by the usual formula become
    // 0.83. The loop stops a tenth early, so its last step ends before the landing.
    for (float time = 0; time < flight.time / flight.rate - 0.1f; time += 0.1f) {
        Run(0.1f);
        EXPECT_TRUE(bot.IsLinkJumpPending());
        EXPECT_LE(bot.GetPosition().z, to.z);
        highest = std::max(highest, bot.GetPosition().y);
    }
    // The arc's top is some 450 above its start and so about 250 above its end. A straight line
    // between the two would never rise above the end.
    EXPECT_GT(highest, to.y + 50);
    Run(0.3f);
    EXPECT_TRUE(bot.GetJump()->IsOnLand());
    EXPECT_LT(VectorDistance(bot.GetPosition(), to), 1);
}

TEST_F(Bots, LoadShellByShellNoMoreThanTheyHave) {
    BeginWith();
    constexpr std::uint16_t kShotgun = 6;
    AIServerObject_Bot& bot = Bot(8);
    bot.SetWeaponSlotItem(kTargetSlotPrimary, CreateWeapon(kShotgun, 8));
    bot.SetCurrentWeapon(kTargetSlotPrimary, {});
    CWeapon& gun = *bot.GetActiveWeapon();
    bot.SetAttackTarget(At(0).Character().m_hObject);
    gun.SetClipAmmo(1);
    gun.SetReserveAmmo(3);
    bot.StartBurst(1);
    Run(0.3f);
    EXPECT_EQ(gun.m_nClip, 0);
    Run(6);
    // The one round in the clip is fired, and three are left. Loading moves them one by one from
    // the reserve to the clip, so the sum must stay at three, however many are in by now.
    EXPECT_EQ(gun.m_nClip + gun.m_nReserve, 3);
    EXPECT_GT(gun.m_nClip, 0);
    EXPECT_TRUE(bot.CanAct());
}

}  // namespace
