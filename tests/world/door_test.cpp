/*
 * Opens, closes and damages doors in small levels while RunFor moves time on. A door is driven by
 * a character in its box, by object messages or by damage. It is judged by how far it has slid, by
 * the states it announced and by what the level lets through. States forgets the messages it has
 * read, so an expectation covers what happened since the previous call.
 */
#include "world/door.h"
#include "character/damage_types.h"
#include "protocol/object_messages.h"
#include "protocol/world.h"
#include "shell/level_rays.h"
#include "tests/world/level_fixture.h"
#include "world/object_property.h"

namespace {

class Doors : public LevelFixture {
protected:
    // The value follows the message number; with kObjectMessageUse it is the movement asked for.
    static void Send(const Door& door, ObjectMessage number, std::uint32_t value = 0, unsigned bits = 8) {
        MessageWriter message = Pack(number);
        message.WriteBits(value, bits);
        g_pServer->SendToObject(message, {}, door.m_hObject);
    }
    /// What everybody has heard of a door since the last call.
    std::vector<int> States(const Door& door) {
        std::vector<int> states;
        for (const auto& notice : Heard<GAMEPROTO_SC_DOOR_STATE>({}, MSG_SC_DOOR_STATE))
            if (notice.m_hDoor == door.m_hObject) states.push_back(notice.m_nState);
        // This drops the notices of other doors as well, not just those returned.
        ForgetMessages();
        return states;
    }
    static float Height(const Door& door) { return door.GetSlidPosition().y; }

    using Ints = std::vector<int>;
};

TEST_F(Doors, OpenForWhoeverTouchesTheirBoxAndCloseBehindHim) {
    StartLevel(R"(
Door
    Name             Gate
    Dims             50 50 5
    MaxOpenSliding   100
    SlidingVelocity  0 100 0
    AutoOpendTime    0.5
    CollisionBox2    Doorway
WorldModel
    Name             Doorway
    Dims             50 50 100
)");
    const Door& gate = Find<Door>("Gate");
    CCharacter& character = Add(0, 0);
    PutAt(character, {0, 0, 300});
    RunFor(1);
    EXPECT_EQ(States(gate), Ints{});

    // The doorway reaches to 100 along z, far beyond the gate's own 5, so 90 touches it. Sliding
    // 100 at 100 per second takes one second, and the arrival isn't announced.
    PutAt(character, {0, 0, 90});
    RunFor(2);
    EXPECT_EQ(States(gate), Ints{Door::kOpening});
    EXPECT_EQ(Height(gate), 100);

    PutAt(character, {0, 0, 300});
    // Half a second of waiting and one second of sliding fit into these three.
    RunFor(3);
    EXPECT_EQ(States(gate), Ints{Door::kClosing});
    EXPECT_EQ(Height(gate), 0);

    character.m_bAlive = false;
    PutAt(character, {0, 0, 90});
    RunFor(2);
    EXPECT_EQ(States(gate), Ints{}) << "his client looks around, which moves him";
}

TEST_F(Doors, AreNoWallsWhileTheyAreOpen) {
    StartLevel(R"(
Door
    Name             Gate
    Dims             50 50 5
    OpenType         Trigger(OnOff)
    SlidingVelocity  0 100 0
)");
    const Door& gate = Find<Door>("Gate");
    const LTVector before{0, 0, -100}, behind{0, 0, 100}, body{20, 50, 20};
    // Asks in three ways whether the gate is open and makes sure they agree: a ray through the
    // level, the way of a body and the door's own switch.
    const auto isOpen = [&] {
        const bool isSeenThrough = !IsLevelBetween(before, behind);
        EXPECT_EQ(IsWayThroughMovedPart(before, behind, body), isSeenThrough);
        EXPECT_EQ(gate.IsSwitchedOn(), isSeenThrough);
        return isSeenThrough;
    };
    EXPECT_FALSE(isOpen());
    Send(gate, kObjectMessageUse, Door::kOpening);
    RunFor(2);
    EXPECT_TRUE(isOpen());
    // At x = 100 the path misses the gate, which needs 50 plus 20 for the body. Nothing blocks it
    // there, but no moved part has opened it either, so the answer is no.
    EXPECT_FALSE(IsWayThroughMovedPart(before + LTVector{100, 0, 0}, behind + LTVector{100, 0, 0}, body))
        << "beside it";

    Send(gate, kObjectMessageUse, Door::kClosing);
    RunFor(2);
    // The ray is blocked as soon as the gate is shut, while the way through stays granted for a
    // while. Two seconds later both say closed.
    EXPECT_TRUE(IsLevelBetween(before, behind));
    EXPECT_TRUE(IsWayThroughMovedPart(before, behind, body)) << "he went before it closed, and has a slow line";
    RunFor(2);
    EXPECT_FALSE(isOpen());
}

TEST_F(Doors, StayOpenUntilTheyAreToldToClose) {
    StartLevel(R"(
Door
    Name             Hatch
    OpenType         Trigger(OnOff)
    SlidingVelocity  0 100 0
)");
    const Door& hatch = Find<Door>("Hatch");
    Send(hatch, kObjectMessageUse, Door::kOpening);
    RunFor(0.5f);
    // Half a second at 100 per second would be 50; the range from 29 to 51 leaves room for frames
    // that pass before the door moves.
    EXPECT_NEAR(Height(hatch), 40, 11);
    // Without a time for closing it just stays there. The 100 is also the travel of a door that
    // names none.
    RunFor(5);
    EXPECT_EQ(Height(hatch), 100);
    Send(hatch, kObjectMessageUse, Door::kClosing);
    RunFor(2);
    EXPECT_EQ(Height(hatch), 0);
    EXPECT_EQ(States(hatch), (Ints{Door::kOpening, Door::kClosing}));

    Send(hatch, kObjectMessageUse, Door::kOpening);
    RunFor(2);
    // Called just to drop the notice of the opening, so that the one from the reset stands alone
    // below.
    States(hatch);
    Send(hatch, kObjectMessageReset);
    // No time passes between the order and this check, so a reset puts the door back at once
    // instead of sliding it. The clients are still told that it closes.
    EXPECT_EQ(Height(hatch), 0);
    EXPECT_EQ(States(hatch), Ints{Door::kClosing});
}

TEST_F(Doors, OpenWhenTheyAreDamagedEnough) {
    StartLevel(R"(
Door
    Name             Barrier
    OpenType         Trigger(LockedOnOff)
    DamageableFlag   "Damageable All"
    Damage           100
    SlidingVelocity  0 100 0
    AutoOpendTime    0.5
)");
    const Door& barrier = Find<Door>("Barrier");
    const CCharacter& attacker = Add(0, 0);
    const auto hit = [&](float amount, int type = kDamageShot) {
        DamageStruct{.m_fDamageAmount = amount, .m_eDamageType = type}.Send(attacker.m_hObject, barrier.m_hObject,
                                                                            true);
        return States(barrier);
    };
    EXPECT_TRUE(barrier.IsDamageableBy(kDamageableByAI));
    EXPECT_TRUE(barrier.IsUseBlocked());
    EXPECT_EQ(hit(30), Ints{Door::kHit});
    // A negative amount is announced as a hit but doesn't count: 30 + 30 + 40 makes exactly the
    // 100 that open the barrier. Flash damage isn't even announced.
    EXPECT_EQ(hit(-500), Ints{Door::kHit});
    EXPECT_EQ(hit(500, kDamageFlash), Ints{});
    EXPECT_EQ(hit(30), Ints{Door::kHit});
    EXPECT_EQ(hit(40), (Ints{Door::kOpening, Door::kHit}));
    EXPECT_EQ(hit(500), Ints{}) << "it is open already";
    EXPECT_TRUE(barrier.IsUseBlocked()) << "while it opens";
    RunFor(3);
    // Once it has been forced and has finished moving, the lock no longer keeps anybody from using
    // it.
    EXPECT_FALSE(barrier.IsUseBlocked());

    const auto beginRound = [&] {
        Send(barrier, kObjectMessageReset);
        RunFor(1);
        States(barrier);
    };
    beginRound();
    // Two hits of 60 would make 120 and open the barrier if damage outlived the round.
    EXPECT_EQ(hit(60), Ints{Door::kHit});
    beginRound();
    EXPECT_EQ(hit(60), Ints{Door::kHit}) << "it is as good as new";
}

TEST_F(Doors, FollowTheirParents) {
    StartLevel(R"(
Door
    Name             Inner
    DoorType         StepSliding
    OpenType         Trigger(OnOff)
    Child            Outer
    SlidingVelocity  0 100 0
Door
    Name             Outer
    DoorType         StepSliding
    OpenType         Trigger(OnOff)
    Parent           Inner
    MaxOpenSliding   200
    SlidingVelocity  0 100 0
)");
    const Door &inner = Find<Door>("Inner"), &outer = Find<Door>("Outer");
    // The order goes to the outer part, yet the inner one moves too. The outer stops 10 beyond the
    // inner's 100, although its own limit is 200.
    Send(outer, kObjectMessageUse, Door::kOpening);
    RunFor(3);
    EXPECT_EQ(Height(inner), 100);
    EXPECT_EQ(Height(outer), 110) << "a little further";
}

TEST_F(Doors, ReportTheMistakesOfALevel) {
    StartLevel(R"(
Door
    Name             A
    DoorType         StepSliding
    Parent           B
    Child            Nobody
    SlidingVelocity  0 100 0
Door
    Name             B
    DoorType         StepSliding
    OpenType         Sideways
    Parent           A
Door
    Name             C
    DoorType         StepSliding
    Parent           Start
GameStartPoint
    Name             Start
)");
    // The level starts in spite of its mistakes. A and B name each other as parent, and B's half
    // of that ring is refused. C names an object that is no door.
    for (const char* const mistake : {"A: there is no object \"Nobody\"", "B: there is no OpenType \"Sideways\"",
                                      "B: it can't follow \"A\"", "C: it can't follow \"Start\""})
        EXPECT_NE(m_Log.find(mistake), std::string::npos) << mistake << " is missing in " << m_Log;
    // Doors with such mistakes must still take orders without running in circles; getting through
    // these two seconds is the whole check.
    for (const char* const name : {"A", "B", "C"}) Send(Find<Door>(name), kObjectMessageUse, Door::kOpening);
    RunFor(2);
}

TEST_F(Doors, TellAClientWhatItNeedsToShowThem) {
    StartLevel(R"(
Door
    Name                 Gate
    MaxOpenSliding       120.7
    SlidingVelocity      0 0 -50
    EffectObject         Steam
    IndexForAINavigator  3
GameStartPoint
    Name                 Steam
    Pos                  1 2 3
)");
    const Door& gate = Find<Door>("Gate");
    ASSERT_EQ(m_Created.size(), 1u);
    // Read expects the reader behind the message number, so the number is taken off first.
    MessageReader created = m_Created[0].Reader();
    EXPECT_EQ(created.ReadBits(16), std::uint32_t{MSG_SC_DOOR});
    GAMEPROTO_SC_DOOR description;
    description.Read(created);
    // The fraction of 120.7 is cut off, not rounded.
    EXPECT_EQ(description.m_fTravel, 120);
    EXPECT_EQ(description.m_vVelocity, (LTVector{0, 0, -50}));
    EXPECT_EQ(description.m_vEffectPosition, (LTVector{1, 2, 3}));
    EXPECT_FALSE(description.m_bHasOpenEffect);
    EXPECT_EQ(created.ReadBits(32), 3u) << "the way through it, behind the message itself";

    // The second client is there to show that the answer goes to the one who asked and not to
    // everybody.
    const HCLIENT client = Join(), other = Join();
    ForgetMessages();
    g_pServer->SendToObject(Pack(kObjectMessageStateRequest), g_pServer->ClientObject(client)->m_hObject,
                            gate.m_hObject);
    EXPECT_EQ(Heard(client, MSG_SC_DOOR_STATE).size(), 1u);
    EXPECT_TRUE(Heard(other, MSG_SC_DOOR_STATE).empty());
}

TEST_F(Doors, OfferALevelEditorTheirChoices) {
    const ClassDef* const door = g_pServer->FindClass("Door");
    std::vector<std::string> choices;
    // Damage has no fixed choices, so the hook says no. Both calls share the vector, and the last
    // check would show anything the first had left in it.
    EXPECT_FALSE(door->createPlugin()->PreHook("", "Damage", choices));
    EXPECT_TRUE(door->createPlugin()->PreHook("", "DoorType", choices));
    EXPECT_EQ(choices, (std::vector<std::string>{"Sliding", "StepSliding"}));
}

}  // namespace
