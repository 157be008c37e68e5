// Missions with weapons, targets and orders: each is played to its end, and somebody wins and somebody loses it.
#include "equipment/weapon.h"
#include "modes/kings/cards/motions.h"
#include "protocol/air_strike.h"
#include "protocol/damage.h"
#include "protocol/kings.h"
#include "protocol/player_requests.h"
#include "protocol/purchase.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "tests/modes/kings/kings_match.h"

#include <algorithm>

namespace {

// Plays missions through simulated clients. Each test sets the level's points and script values
// with Play, then sends requests or lets time pass with Run, and checks what the clients heard,
// their health and their scores. The tests share one match from the base fixture, and heard
// messages pile up until ForgetMessages drops them, so counts and scores depend on when it was
// last called. Play has to come first, and ExpectWinners runs on to the result stage, so whatever
// needs the mission to be under way comes before it.
class ArmedMissions : public KingsMissionTest {
protected:
    struct Level {
        std::string objects;
        std::string_view script;
    };

    /// Answers when the mission of this kind begins. Player 0 commands.
    void Play(MissionCardKind kind, const Level& level = {}, std::initializer_list<int> slots = {0, 1, 8, 9}) {
        // The 30 is the card's time in seconds, so script intervals longer than that keep an event
        // out of the mission altogether.
        PlayMission(kind, 30, slots, level.objects, level.script);
        // This tenth counts towards the timings in the tests: after a further Run(9.8f) the
        // mission is 9.9 seconds old.
        Run(0.1f);
    }
    void ExpectWinners(std::initializer_list<int> winners) {
        RunTo(kKingsResult);
        for (const auto& [slot, user] : room.users) {
            // The commander isn't judged here, and neither is anybody who has left.
            if (slot == 0 || !At(slot).IsInside()) continue;
            // The list has to be complete, since whoever is inside and not named must have failed.
            EXPECT_EQ(Role(slot), std::ranges::count(winners, slot) ? kKingsSucceeded : kKingsFailed) << slot;
        }
    }
    /// Of the last score that the player was told of his; 0 for none.
    int Score(int slot) const {
        // There is no break on a match, so a later notice replaces an earlier one. After
        // ForgetMessages the score reads 0 until the next notice comes.
        int score = 0;
        for (const auto& notice :
             At(slot).Heard<GAMEPROTO_SC_KIGNS_MISSIONCARD_SCORE_INFO>(MSG_SC_KIGNS_MISSIONCARD_SCORE_INFO))
            if (notice.m_nPlayer == slot) score = notice.m_nScore;
        return score;
    }
    /// Objects that the clients have been told of, in order.
    std::vector<GAMEPROTO_SC_KINGS_OBJECT_ADD> Objects() const {
        // Player 8 is the witness for all. The list grows during the mission, so an index keeps
        // naming the same object as long as the messages aren't forgotten.
        return At(8).Heard<GAMEPROTO_SC_KINGS_OBJECT_ADD>(MSG_SC_KINGS_OBJECT_CREATE);
    }
    /// The numbers of the last message of this kind, 32 bits each.
    std::vector<int> Numbers(int slot, std::uint32_t message, int count) const {
        const std::vector<MessageReader> heard = Heard(At(slot).Client(), message);
        if (heard.empty()) return {};
        // Reading moves the reader on, so a copy is read.
        MessageReader reader = heard.back();
        std::vector<int> numbers;
        for (; count > 0; --count) numbers.push_back(static_cast<int>(reader.ReadBits(32)));
        return numbers;
    }
    int Health(int slot) const { return At(slot).Character().m_nHealth; }
    std::uint16_t WeaponOf(int slot) const {
        const CWeapon* const weapon = At(slot).Character().m_pWeapon;
        return weapon ? weapon->m_nWeaponId : kNoWeapon;
    }
    // This sends the throw alone. The harm is reported apart from it, by SufferExplosion or by the
    // message for a landed axe.
    void Throw(std::uint16_t weapon) {
        At(0).Say(
            MSG_CS_THROWGRENADE,
            GAMEPROTO_CS_THROWGRENADE{.m_vPosition = At(0).Eyes(), .m_vVelocity = {0, 0, 900}, .m_nWeaponId = weapon});
    }
};

// ---- The commander attacks

TEST_F(ArmedMissions, GrenadesOfTheCommanderHaveToBeSurvived) {
    constexpr std::uint16_t kGrenade = 1537;
    Play(kCardGrenade);
    EXPECT_EQ(WeaponOf(0), kGrenade);
    // The messages are forgotten in each round, so every throw has to be announced by exactly one
    // message of its own.
    for (int i = 0; i < 3; ++i) {
        ForgetMessages();
        Throw(kGrenade);
        EXPECT_EQ(At(8).CountHeard(MSG_SC_THROWGRENADE), 1u);
        Run(1);
        EXPECT_EQ(WeaponOf(0), kGrenade) << "he has the next one";
    }
    At(0).SufferExplosion(At(0).Feet(), kGrenade, 0);
    EXPECT_EQ(Health(0), 100);
    At(8).SufferExplosion(At(8).Feet(), 112, 0);
    EXPECT_EQ(Health(8), 100) << "only these grenades hurt";
    At(8).SufferExplosion(At(8).Feet(), kGrenade, 0);
    EXPECT_LT(Health(8), 100);
    // One explosion has hurt him already, and up to nine more may follow. The loop stops at his
    // death, so the number of grenades needed isn't fixed here.
    for (int i = 0; i < 9 && At(8).Character().m_bAlive; ++i) {
        Throw(kGrenade);
        At(8).SufferExplosion(At(8).Feet(), kGrenade, 0);
        Run(1);
    }
    EXPECT_FALSE(At(8).Character().m_bAlive);
    // Players 1 and 9 were never hit and live to the end, which is all that this mission asks of
    // them.
    ExpectWinners({1, 9});
}

// The wait starts at 5 seconds, loses 1 before each use and doesn't fall below 2. The speed is in
// units per second.
constexpr std::string_view kBarriers =
    "Kings_LaserTrap_AddLaserTrapInterval <- 5.0; Kings_LaserTrap_LaserTrapDecreaseOffset <- 1.0;"
    "Kings_LaserTrap_LimitiedLaserTrapInterval <- 2.0; Kings_LaserTrap_LaserTrapSpeed <- 200.0;";

TEST_F(ArmedMissions, BarriersOfLightComeFasterAndFaster) {
    // The lane runs from z = 500 to z = 100. At 200 units per second a barrier needs 2 seconds for
    // these 400 units.
    Play(kCardLaserTrap, {.objects = Point(7000, 0, 500) + Point(7001, 0, 100), .script = kBarriers});
    // Player 9 reports five hits at the very beginning. They cost him his life but must not get
    // him kicked.
    for (int i = 0; i < 5; ++i) {
        At(9).Say(MSG_SC_KINGS_DAMAGE_LASERTRAP, GAMEPROTO_CS_DAMAGE{.m_bSelf = true});
        At(9).StandAt(At(9).Feet());
    }
    std::size_t passed = 0;
    std::vector<int> times;  // seconds
    // Here time counts tenths of a second. The 3000 steps are a limit of 300 seconds, in case the
    // mission doesn't end by itself.
    for (int time = 0; time < 3000 && Stage() == kKingsMission; ++time, Run(0.1f)) {
        // This catches up with the barriers announced since the last step. Player 1 acknowledges
        // each of them and player 8 all but the first, and that one gap is enough to make him
        // fail.
        for (; passed < At(1).CountHeard(MSG_SC_KINGS_CREATE_LASERTRAP); ++passed) {
            // Whole seconds are kept, so a barrier at step 40 or at step 49 counts as second 4,
            // and small delays don't matter.
            times.push_back(time / 10);
            At(1).Say(MSG_SC_KINGS_CREATE_LASERTRAP_ACK);
            if (passed > 0) At(8).Say(MSG_SC_KINGS_CREATE_LASERTRAP_ACK);  // he has missed the first one
        }
        // After 2.5 seconds the barrier is calculated to be at 500 - 500 = 0, past the lane's end
        // at 100. It still moves but is hidden. The tolerance of 60 is 0.3 seconds of its way.
        if (time != 25) continue;
        const HOBJECT trap = Objects().at(0).m_hObject;
        EXPECT_NEAR(PlaceOf(trap).z, 500 - 2.5 * 200, 60);
        EXPECT_FALSE(g_pCommon->Flags(trap, FlagWord::Main) & kFlagVisible) << "the lane ends here";
    }
    // The loop must have ended with the mission and not with its own limit.
    ASSERT_NE(Stage(), kKingsMission);
    ASSERT_GE(times.size(), 5u);
    // How many barriers come depends on the mission's length, so the first five are compared.
    times.resize(5);
    // The waits are 5 - 1 = 4, then 3, then 2, and 2 again because of the lower limit: 0, 4, 7, 9,
    // 11.
    EXPECT_EQ(times, (std::vector{0, 4, 7, 9, 11}));
    ExpectWinners({1});
    EXPECT_FALSE(At(9).IsAlive());
    EXPECT_EQ(At(9).CountHeard(MSG_SC_SERVER_KICKED), 0u) << "who runs into them cheats nobody";
    EXPECT_NE(WeaponOf(0), 1503) << "the designator was for the mission";

    // ChooseMission forgets the old messages, so the count below is that of the new mission. Its
    // second barrier is due after 4 seconds; had the wait stayed at 2, another would have come
    // within these 3.6.
    ChooseMission();
    Run(3.6f);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_KINGS_CREATE_LASERTRAP), 1u) << "it begins slowly again";
}

TEST_F(ArmedMissions, AirStrikesHurtEverybodyButTheCommander) {
    // The long interval keeps further barriers out of the way. Bombs come 2 seconds after the call
    // and hurt 1.5 seconds later.
    Play(kCardLaserTrap, {.script = "Kings_LaserTrap_AddLaserTrapInterval <- 100.0; Kings_AirStrike_StartWait <- 2.0;"
                                    "Kings_AirStrike_DamageTime <- 1.5; Kings_AirStrike_DamageRange <- 50.0;"});
    // Sends a target as three raw floats and then two numbers that lie aimed apart. Of these
    // differences 400 is refused and 500 is enough.
    const auto call = [this](int caller, const LTVector& target, std::uint32_t aimed) {
        MessageWriter request = Pack(MSG_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE);
        request.WriteRaw(&target, 96);
        request.WriteBits(1000, 32);
        request.WriteBits(1000 + aimed, 32);
        Send(At(caller).Client(), request);
    };
    using Fire = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK;
    using Bombs = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKEBOMB_ATTACK;
    const LTVector place = At(0).Character().GetPosition();
    ASSERT_EQ(WeaponOf(0), 1503);
    // Three calls that are refused: one by a follower, one aimed too briefly and one at a target
    // too far away. They don't stand in the way of the good call that follows.
    call(8, place, 1000);
    call(0, place, 400);
    call(0, place + LTVector{0, 0, 15400}, 1000);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK), 0u);
    call(0, place, 500);
    const auto announced = At(8).Heard<Fire>(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK);
    ASSERT_EQ(announced.size(), 1u);
    EXPECT_EQ(announced[0].m_vTarget, place);
    // This is the whole time until the harm, 2 + 1.5 seconds.
    EXPECT_FLOAT_EQ(announced[0].m_fSeconds, 3.5f);
    // The checks lie on both sides of each limit: 1.9 and 2.2 seconds around the bombs at 2, then
    // 3.4 and 3.8 around the harm at 3.5.
    Run(1.9f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKEBOMB_ATTACK), 0u);
    Run(0.3f);
    const auto bombs = At(8).Heard<Bombs>(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKEBOMB_ATTACK);
    ASSERT_EQ(bombs.size(), 1u);
    EXPECT_FLOAT_EQ(bombs[0].m_fSeconds, 1.5f);
    // The script's range is multiplied by 100, so 50 becomes 5000 units.
    EXPECT_FLOAT_EQ(bombs[0].m_fRange, 5000);
    Run(1.2f);
    EXPECT_EQ(Health(8), 100);
    Run(0.4f);
    EXPECT_EQ(Health(8), 40);
    // The target was his own place, so it isn't distance that spares him.
    EXPECT_EQ(Health(0), 100);

    // Now the range is 50 units around player 9, and player 8 is outside it.
    RunScriptString("Kings_AirStrike_DamageRange <- 0.5;");
    call(0, At(9).Character().GetPosition(), 1000);
    Run(4);
    EXPECT_FALSE(At(9).Character().m_bAlive);
    EXPECT_TRUE(At(8).Character().m_bAlive);
    GAMEPROTO_CS_KINGS_AIRSTRIKE_INFO_REQ info{.m_bFlag = true, .m_nValue = -3, .m_fTime = 2};
    // Both ask, but one message arrives: the follower's request isn't passed on.
    for (const int slot : {0, 8}) At(slot).Say(MSG_CS_KINGS_AIRSTRIKE_INFO_REQ, info);
    const auto seen = At(9).Heard<GAMEPROTO_SC_KINGS_AIRSTRIKE_INFO_ACK>(MSG_SC_KINGS_AIRSTRIKE_INFO_ACK);
    ASSERT_EQ(seen.size(), 1u) << "the dead see where the commander aims";
    EXPECT_EQ(seen[0].m_nValue, -3);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_KINGS_AIRSTRIKE_INFO_ACK), 0u);
    // One coordinate that isn't a number makes the whole request void, so the count stays at 1.
    info.m_vVectors[2].y = std::numeric_limits<float>::quiet_NaN();
    At(0).Say(MSG_CS_KINGS_AIRSTRIKE_INFO_REQ, info);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_KINGS_AIRSTRIKE_INFO_ACK), 1u);

    ForgetMessages();
    const int shots = At(0).Character().m_pWeapon->m_nClip;
    // No time passes between these calls, so it is the clip and not a delay that ends them.
    for (int i = 0; i < 100; ++i) call(0, place, 1000);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK), static_cast<std::size_t>(shots));
}

TEST_F(ArmedMissions, EachAxeLandsOnce) {
    constexpr std::uint16_t kAxe = 1544;
    Play(kCardThrowAxe);
    // The client in slot reports that the axe of thrower has landed where player 8 stands.
    const auto land = [this](int slot, int thrower) {
        MessageWriter message = Pack(MSG_CS_KINGS_REQ_THROWINGAXE_BOMB);
        message.WriteBits(static_cast<std::uint32_t>(thrower), 8);
        message.WriteDirection(At(8).Character().GetPosition());
        Send(At(slot).Client(), message);
    };
    ASSERT_EQ(WeaponOf(0), kAxe);
    land(0, 0);
    EXPECT_EQ(Health(8), 100) << "he hasn't thrown one";
    Throw(kAxe);
    Run(1);
    // Neither a report by somebody else nor one that names another thrower counts. They don't use
    // up the axe either, since the commander's own report still hurts afterwards.
    land(8, 0);
    land(0, 8);
    EXPECT_EQ(Health(8), 100);
    land(0, 0);
    // The second report of the same axe is ignored. One hit costs 60, which leaves 40; a second
    // would have killed him.
    land(0, 0);
    EXPECT_EQ(Health(8), 40);
    EXPECT_EQ(Health(0), 100);
    Run(2);
    Throw(kAxe);
    // This is a new throw, so it counts again, and 60 is more than the 40 he has left.
    land(0, 0);
    EXPECT_FALSE(At(8).Character().m_bAlive);
    ExpectWinners({1, 9});
}

// ---- The bomb

class HotBomb : public ArmedMissions {
protected:
    // The script of the test is put behind the common values, so it can add to them or replace
    // them. Five people play, so the bomb has somewhere to go when its bomber leaves or dies.
    void Begin(std::string_view script) {
        Play(kCardThrowBomb,
             {.script = std::string("Kings_ThrowBomb_BombDistance <- 50.0; Kings_ThrowBomb_DamageRatio <- 0.5;") +
                        std::string(script)},
             {0, 1, 2, 8, 9});
    }
    // Answers -1 when no such message has been heard, which differs from 0, the commander.
    int Last(std::uint32_t number) const {  ///< the first player that the last message of this kind names
        const std::vector<MessageReader> heard = Heard(At(0).Client(), number);
        return heard.empty() ? -1 : static_cast<int>(MessageReader(heard.back()).ReadBits(8));
    }
    int Bomber() const { return Last(MSG_SC_KINGS_BOMBER_TARGET_CHANGED); }
    // This is a request and no more. The tests let 1.1 seconds pass before they look at who has
    // the bomb.
    void Pass(int from, int to) {
        MessageWriter message = Pack(MSG_CS_KINGS_REQ_BOMBER_CHANGE);
        message.WriteBits(static_cast<std::uint32_t>(to), 8);
        Send(At(from).Client(), message);
    }
    // Never the bomber himself; for a bomber other than 8 or 9 it is player 8.
    int Other(int bomber) const { return bomber == 8 ? 9 : 8; }
};

TEST_F(HotBomb, GoesFromHandToHandAndHurtsWhoeverHasItLast) {
    // A fuse of 60 seconds outlasts the mission of 30, so here it is the mission's end that sets
    // off the bomb.
    Begin("Kings_ThrowBomb_BombTime <- 60.0;");
    EXPECT_EQ(Bomber(), -1) << "it takes a second";
    Run(1.1f);
    const int first = Bomber();
    ASSERT_GT(first, 0);
    const int second = Other(first);
    Pass(second, first);
    Run(1.1f);
    EXPECT_EQ(Bomber(), first) << "only who has it";
    Pass(first, 0);
    Run(1.1f);
    EXPECT_EQ(Bomber(), 0) << "the commander may get it, too";
    // Both requests come from the bomber without a pause. The first one is carried out and the
    // second has no effect.
    Pass(0, second);
    Pass(0, first);
    Run(1.1f);
    EXPECT_EQ(Bomber(), second) << "one at a time";
    Run(8);
    EXPECT_EQ(Bomber(), second) << "a person keeps it";

    // The damage ratio of 0.5 halves the shot: 100 - 40 * 0.5 = 80. Who doesn't have the bomb
    // isn't hurt at all.
    At(0).Shoot(At(second), 40);
    EXPECT_EQ(Health(second), 80);
    At(0).Shoot(At(first), 40);
    EXPECT_EQ(Health(first), 100);
    At(second).Leave();
    Run(0.1f);
    const int third = Bomber();
    EXPECT_NE(third, second) << "his neighbour has it now";
    // Whoever holds the bomb now dies with it and is the one follower to fail.
    RunTo(kKingsResult);
    EXPECT_EQ(Last(MSG_SC_KINGS_BOMBER_DEAD), third);
    for (const int slot : {1, 2, 8, 9})
        if (slot != second) EXPECT_EQ(Role(slot), slot == third ? kKingsFailed : kKingsSucceeded) << slot;
}

TEST_F(HotBomb, ExplodesWithItsFuseAndWithItsBomber) {
    // The fuse burns from the mission's start, including the second before anybody has the bomb.
    // It is checked at about 3.8 and 4.2 seconds.
    Begin("Kings_ThrowBomb_BombTime <- 4.0;");
    Run(3.7f);
    const int first = Bomber();
    EXPECT_EQ(At(0).CountHeard(MSG_SC_KINGS_BOMBER_DEAD), 0u);
    Run(0.4f);
    EXPECT_FALSE(At(first).Character().m_bAlive);
    Run(1.1f);
    const int second = Bomber();
    ASSERT_NE(second, first) << "there is a next one";
    // The first explosion would otherwise be counted along with the second bomber's.
    ForgetMessages();
    Kill(At(0), At(second));
    EXPECT_EQ(At(0).CountHeard(MSG_SC_KINGS_BOMBER_DEAD), 1u);
    EXPECT_EQ(At(second).CountHeard(MSG_SC_YOUDEAD), 1u) << "the shot and his own bomb kill him once";
    EXPECT_EQ(Last(MSG_SC_KINGS_BOMBER_DEAD), second);
}

// ---- Targets

const std::string kTargetPoints = Point(1001, 0, 0) + Point(1002, 200, 0) + Point(1003, 400, 0) + Point(1004, 600, 0);

TEST_F(ArmedMissions, FixedTargetsStandUpAgain) {
    // Equal limits make the targets stand up after exactly 3 seconds. The commander's place is
    // given as a number and the followers' as a string, and both forms have to work.
    Play(kCardShootFixedTarget,
         {.objects = kTargetPoints + Point(20, 0, -900) + Point(21, 0, -700),
          .script = "Kings_FixedTarget_RespawnMinTime <- 3; Kings_FixedTarget_RespawnMaxTime <- 3;"
                    "Kings_UseMissionCardRespawn_ShootFixedTarget <- true;"
                    "Kings_CommanderRespawnInfo_ShootFixedTarget <- 20;"
                    "Kings_FollowerRespawnInfo_ShootFixedTarget <- \"21\";"});
    const auto places = At(8).Heard<GAMEPROTO_SC_KINGS_POSANDROTATION>(MSG_SC_KINGS_POSANDROTATION);
    ASSERT_EQ(places.size(), 2u);
    EXPECT_NEAR(places[0].m_vAngles.y, 0, 0.001) << "he looks at his followers";
    EXPECT_NEAR(places[1].m_vAngles.y, 0, 0.001) << "and they look where he does";
    // Point puts its places 90 above the ground by default, while StandAt takes the feet.
    for (const int slot : {0, 1}) At(slot).StandAt(At(slot).Character().GetPosition() - LTVector{0, 90, 0});

    const auto targets = Objects();
    ASSERT_EQ(targets.size(), 4u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_KINGS_OBJECT_INIT_FIXED_TARGET), 4u);
    // The first hit knocks the target down, so the second one, by player 1, scores nothing until
    // it stands again.
    At(0).ShootObject(targets[0].m_hObject, 30);
    At(1).ShootObject(targets[0].m_hObject, 30);
    EXPECT_EQ(Score(0), 1);
    EXPECT_EQ(Score(1), 0) << "it is down";
    At(8).ShootObject(targets[1].m_hObject, 30, 2);
    EXPECT_EQ(Score(8), 2) << "in the middle";
    // Two targets have fallen, which makes two messages. They are still down after 2.8 seconds,
    // and by 3.3 both have risen, which makes four.
    Run(2.8f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_KINGS_OBJECT_FIXED_TARGET_STATE), 2u);
    Run(0.5f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_KINGS_OBJECT_FIXED_TARGET_STATE), 4u);
    At(1).ShootObject(targets[0].m_hObject, 30);
    EXPECT_EQ(Score(1), 1);
    At(0).Shoot(At(9), 30);
    EXPECT_EQ(Health(9), 100) << "nobody is a target";
    // Player 1 has one point, player 8 two and the commander one; player 9 has none and fails.
    ExpectWinners({1, 8});
}

TEST_F(ArmedMissions, MovingTargetsGlideByAndGo) {
    // The way is 900 units long and takes 3 seconds, so a target moves 300 units per second.
    Play(kCardShootMoveTarget,
         {.objects = Point(3000, 0, 0) + Point(3001, 900, 0),
          .script = "Kings_ShootMove_TargetMoveTime <- 3; Kings_ShootMove_TargetRespawnMinTime <- 10.0;"
                    "Kings_ShootMove_TargetRespawnMaxTime <- 10.0;"});
    // The mission is 9.9 seconds old here and 11.1 after the next run. The target that came at 10
    // has then been under way for about a second, near x = 300.
    Run(9.8f);
    EXPECT_TRUE(Objects().empty());
    Run(1.2f);
    ASSERT_EQ(Objects().size(), 1u);
    const HOBJECT target = Objects()[0].m_hObject;
    EXPECT_NEAR(PlaceOf(target).x, 300, 80);
    At(0).ShootObject(target, 30);
    EXPECT_EQ(Score(0), 1);
    Run(3);
    At(9).ShootObject(target, 30);
    EXPECT_EQ(Score(9), 0) << "it has gone";
    // At about 21 seconds the second target is there. The wait of 10 seconds thus runs from the
    // coming of the first one, not from its going at 13.
    Run(7);
    ASSERT_EQ(Objects().size(), 2u);
    At(8).ShootObject(Objects()[1].m_hObject, 30);
    ExpectWinners({8});
}

TEST_F(ArmedMissions, SomeNumbersAreToBeLeftAlone) {
    Play(kCardShootNumberTarget,
         {.objects = kTargetPoints, .script = "NumberIgnoreCountMax <- 1; NumberFontMoveTime <- 2.0;"});
    // The message holds a float as raw bits, the count, and then 16 bits of number and one bit of
    // "leave alone" for each target. It has to be read in this order.
    MessageReader numbers = Heard(At(8).Client(), MSG_SC_KINGS_NUMBER_TARGET_IGNOREDAMAGE_INFO).at(0);
    EXPECT_EQ(numbers.ReadBits(32), std::bit_cast<std::uint32_t>(2.0f));
    ASSERT_EQ(numbers.ReadBits(32), 4u);
    std::vector<HOBJECT> good, bad;
    for (std::uint32_t number = 1; number <= 4; ++number) {
        EXPECT_EQ(numbers.ReadBits(16), number);
        const GAMEPROTO_SC_KINGS_OBJECT_ADD target = Objects().at(number - 1);
        EXPECT_EQ(target.m_nKind, static_cast<int>(number) + 8);
        (numbers.ReadBits(1) ? bad : good).push_back(target.m_hObject);
    }
    // With the script's maximum of 1, one number is forbidden and three are to be shot.
    ASSERT_EQ(bad.size(), 1u);
    Run(2);
    At(9).ShootObject(bad[0], 30);
    EXPECT_EQ(Score(9), 0);
    At(0).ShootObject(good[0], 30);
    At(8).ShootObject(good[1], 30);
    // One good number is left, so the mission goes on; the forbidden one still stands after the
    // next shot and doesn't keep it going.
    Run(1);
    EXPECT_EQ(Stage(), kKingsMission);
    At(8).ShootObject(good[2], 30);
    Run(0.6f);
    EXPECT_EQ(Stage(), kKingsResult) << "there is nothing left to shoot at";
    ExpectWinners({8});
}

TEST_F(ArmedMissions, FloatTargetsComeInWavesOfOneShotEach) {
    // Equal limits for power and speed and no spread take chance out of the flight, so the
    // targets' places can be checked.
    Play(kCardShootFloatTarget,
         {.objects = Point(2001, 0, 0, 500) + Point(2011, 300, 0),
          .script = "Kings_ShootFloat_ShootCountDownTime <- 1000; Kings_ShootFloat_ShootPowerMin <- 100;"
                    "Kings_ShootFloat_ShootPowerMax <- 100; Kings_ShootFloat_ShootSpreadDegree <- 0;"
                    "Kings_ShootFloat_VelocityRatioMin <- 1.0; Kings_ShootFloat_VelocityRatioMax <- 1.0;"});
    // The two numbers are the phase and its length in milliseconds: 1 second of countdown, then 6
    // seconds of shooting.
    EXPECT_EQ(Numbers(8, MSG_SC_KIGNS_SHOOT_FIXED_TARGET_COUNTDOWN, 2), (std::vector{0, 1000}));
    Run(1.1f);
    EXPECT_EQ(Numbers(8, MSG_SC_KIGNS_SHOOT_FIXED_TARGET_COUNTDOWN, 2), (std::vector{1, 6000}));
    const auto targets = Objects();
    ASSERT_EQ(targets.size(), 4u) << "one for each player";
    Run(1);
    const LTVector place = PlaceOf(targets[0].m_hObject);
    EXPECT_NEAR(place.x, 300, 60);
    // It has risen above both points of the level, which are at 500 and 90.
    EXPECT_GT(place.y, 530);
    At(8).ShootObject(targets[0].m_hObject, 30, 2);
    // Asking for ammunition doesn't get him a second shot in this wave. His hit in the middle
    // counts one point here, not two.
    At(8).Say(MSG_CS_BUYAMMO, GAMEPROTO_CS_BUYAMMO{.m_nSlot = kTargetSlotPrimary, .m_bFull = true});
    Run(1);
    At(8).ShootObject(targets[1].m_hObject, 30, 2);
    EXPECT_EQ(Score(8), 1) << "he had a single shot";
    At(0).ShootObject(targets[1].m_hObject, 30);
    EXPECT_EQ(Score(0), 1);
    Run(4.5f);
    ASSERT_EQ(Objects().size(), 8u);
    // Index 4 is the first target of the second wave, in which everybody may shoot again.
    At(9).ShootObject(Objects()[4].m_hObject, 30);
    RunTo(kKingsResult);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_KINGS_OBJECT_INIT_FLOAT_TARGET), 16u) << "four waves";
    // The limit of one shot ends with the mission, and his clip is usable again.
    EXPECT_TRUE(At(8).Character().m_pWeapon->HasClipAmmoForShot());
    ExpectWinners({8, 9});
}

// ---- Orders

class OrderedActions : public ArmedMissions {
protected:
    /// False for one that would need another weapon in hand.
    bool Perform(int slot, int motion) {
        // The index is the number of the motion. An empty name marks those that Perform leaves to
        // its caller; a number beyond the table throws.
        constexpr std::array<const char*, 16> kAnimations{"",
                                                          "M-run",
                                                          "M-run-bside",
                                                          "M-run-lside",
                                                          "M-run-rside",
                                                          "M-walk",
                                                          "M-c-idle",
                                                          "M-jump",
                                                          "",
                                                          "",
                                                          "",
                                                          "M-shoot",
                                                          "M-reload",
                                                          "",
                                                          "",
                                                          ""};
        const char* const animation = kAnimations.at(static_cast<std::size_t>(motion));
        if (!*animation) return false;
        At(slot).Animate(animation, MatchClient::kUpperBody);
        return true;
    }
};

TEST_F(OrderedActions, AreDoneByEachAtHisOwnPace) {
    Play(kCardSpecialAction);
    // The first number is how many orders came before this list, and the other five are the
    // motions.
    const std::vector<int> orders = Numbers(8, MSG_SC_KINGS_ACTION_COMMAND_ORDER, 6);
    ASSERT_EQ(orders.size(), 6u);
    EXPECT_EQ(orders[0], 0);
    EXPECT_EQ(Numbers(9, MSG_SC_KINGS_ACTION_COMMAND_ORDER, 6), orders) << "all have the same";
    for (const int slot : {0, 8}) {
        for (int i = 1; i <= 5; ++i) {
            MatchClient& player = At(slot);
            const int motion = orders[static_cast<std::size_t>(i)];
            // Each order done is worth one point, and the next one isn't counted before it is
            // carried out.
            EXPECT_EQ(Score(slot), i - 1);
            if (motion == kMotionDropGun)
                player.Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotPrimary});
            else if (motion == kMotionTakeSecondGun || motion == kMotionTakeBlade)
                player.TakeWeapon(motion == kMotionTakeSecondGun ? kTargetSlotSecondary : kTargetSlotMelee);
            else if (motion == kMotionStrike || motion == kMotionThrow || motion == kMotionShootSecondGun) {
                // The weapon has to be in hand before the animation starts, since a shot with the
                // second gun and one with the first use the same animation.
                player.TakeWeapon(motion == kMotionStrike  ? kTargetSlotMelee
                                  : motion == kMotionThrow ? kTargetSlotThrowable1
                                                           : kTargetSlotSecondary);
                player.Animate(motion == kMotionStrike ? "M-combo" : "M-shoot", MatchClient::kUpperBody);
            } else {
                // An earlier order may have left another weapon in his hand.
                if (motion == kMotionShoot || motion == kMotionReload) player.TakeWeapon(kTargetSlotPrimary);
                Perform(slot, motion);
            }
            Run(0.5f);
            // The commander stops at two, so player 8 with five is ahead of him while the idle
            // followers are behind.
            if (slot == 0 && i == 2) break;
        }
    }
    EXPECT_EQ(Score(0), 2);
    EXPECT_EQ(Score(8), 5);
    EXPECT_EQ(Numbers(8, MSG_SC_KINGS_ACTION_COMMAND, 1), (std::vector{5}));
    EXPECT_EQ(Numbers(8, MSG_SC_KINGS_ACTION_COMMAND_ORDER, 1), (std::vector{5})) << "he is shown the next ones";
    ExpectWinners({8});
}

TEST_F(OrderedActions, AreCalledFasterAndFaster) {
    // The call times go 2000, 1600, 1200; the next would be 800 but is held at 1000, and so are
    // those after it.
    Play(kCardSpeedSpecialAction,
         {.script = "Kings_SpeedSpecial_ActionTime <- 2000; Kings_SpeedSpecial_ActionReduceTime <- 400;"
                    "Kings_SpeedSpecial_ActionLeastTime <- 1000; Kings_SpeedSpecial_ActionWaitTime <- 500;"});
    std::vector<int> times;
    int right = 0;
    for (int i = 0; i < 3000 && Stage() == kKingsMission; ++i) {
        // With the old messages gone, whatever Numbers finds was called within this step.
        ForgetMessages();
        Run(0.1f);
        const std::vector<int> call = Numbers(8, MSG_SC_KINGS_SPEED_ACTION_COMMAND, 2);
        if (call.empty()) continue;
        times.push_back(call[1]);
        if (times.size() == 1) {
            // Two answers to one call: the first is judged wrong, and the second gets no reply.
            At(9).TakeWeapon(kTargetSlotSecondary);
            At(9).TakeWeapon(kTargetSlotPrimary);
            const auto answers = Heard(At(9).Client(), MSG_SC_KINGS_SPEED_ACTION_COMMAND_RESULT);
            ASSERT_EQ(answers.size(), 1u) << "the first answer counts";
            EXPECT_EQ(MessageReader(answers[0]).ReadBits(1), 0u);
        }
        // Calls that need another weapon are left unanswered, and right stays as it is.
        if (!Perform(8, call[0])) continue;
        // Repeating the right motion must not score twice, so the score rises by one for each
        // call.
        Perform(8, call[0]);
        EXPECT_EQ(Score(8), ++right);
        // The commander answers one call rightly, and player 8 must therefore reach at least two
        // to beat him.
        if (right == 1) Perform(0, call[0]);
    }
    ASSERT_NE(Stage(), kKingsMission);
    ASSERT_GE(times.size(), 5u);
    times.resize(5);
    EXPECT_EQ(times, (std::vector{2000, 1600, 1200, 1000, 1000}));
    EXPECT_GT(right, 1);
    ExpectWinners({8});
}

TEST(OrderedActionList, HasFewThrows) {
    const std::array<int, 2> without{kMotionTakeSecondGun, kMotionTakeBlade};
    for (std::uint32_t seed = 0; seed < 50; ++seed) {
        // A fixed seed makes each list repeatable, and fifty of them give a rare second throw a
        // chance to show up.
        SRand(seed);
        const std::vector<int> actions = BuildActionList(without);
        EXPECT_EQ(actions.size(), 25u);
        EXPECT_LE(std::ranges::count(actions, kMotionThrow), 1);
        for (const int motion : without) EXPECT_EQ(std::ranges::count(actions, motion), 0);
    }
}

}  // namespace
