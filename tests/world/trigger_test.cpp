/*
 * Plays levels with triggers and checks what they do to doors, lamps and messages. Use sends an
 * object message straight to a trigger, while one test sends a client's request and so takes the
 * path that players take. Doors, levers and countdowns need time, so the tests let frames run
 * between an action and the look at its result. Where the exact moment matters, the clock is set
 * and the trigger updated by hand.
 */
#include "world/trigger.h"
#include "host/data_files.h"
#include "protocol/level_events.h"
#include "protocol/object_messages.h"
#include "protocol/world_machines.h"
#include "tests/world/level_fixture.h"
#include "world/door.h"

namespace {

class Triggers : public LevelFixture {
protected:
    static bool IsVisible(std::string_view name) {
        return (g_pCommon->Flags(Find(name), FlagWord::Main) & kFlagVisible) != 0;
    }
    static float OpenedBy(std::string_view door) {
        // A sliding door keeps its object where it is and tracks how far it has slid separately,
        // so the distance is 0 while closed and 100 for an open Gate.
        return VectorDistance(Find<Door>(door).GetSlidPosition(), PlaceOf(Find(door)));
    }
    static void Use(HOBJECT user, std::string_view trigger, ObjectMessage number = kObjectMessageUse) {
        MessageWriter message = Pack(number);
        message.WriteBits(1, 1);
        g_pServer->SendToObject(message, user, Find(trigger));
    }
};

TEST_F(Triggers, OpenTheShedOfTheSampleLevel) {
    StartLevel(host::DataFiles({"sample"}).ReadText("worlds/arena.txt").value());
    CCharacter& player = Add(0, 0);
    PutAt(player, {-1500, 90, 1000});
    Use(player.m_hObject, "ShedSwitch");
    // The lamps change at once, before a frame has run; the door below needs its time to slide.
    EXPECT_TRUE(IsVisible("ShedLampOn"));
    EXPECT_FALSE(IsVisible("ShedLampOff"));
    RunFor(3);
    EXPECT_EQ(OpenedBy("ShedDoor"), 250);

    PutAt(player, {-1800, 90, 1205});
    RunFor(1.9f);
    EXPECT_EQ(OpenedBy("ShedLocker"), 0);
    // He leaves before the locker has moved. It opens all the same, so a countdown once begun
    // doesn't depend on his staying.
    PutAt(player, {-1500, 90, 1000});
    RunFor(2);
    EXPECT_EQ(OpenedBy("ShedLocker"), 100);

    Use(player.m_hObject, "ShedSwitch");
    RunFor(3);
    EXPECT_EQ(OpenedBy("ShedDoor"), 0);

    // The locker is still open here, and the start of a round has to close it.
    g_pRoundMgr->NotifyRegisteredObjectsRoundStart();
    RunFor(2);
    EXPECT_EQ(OpenedBy("ShedLocker"), 0);
    EXPECT_FALSE(IsVisible("ShedLampOn"));
}

TEST_F(Triggers, OfTheLeverKindHaveToBeHeld) {
    StartLevel(R"(
Door
    Name             Gate
    OpenType         Trigger(OnOff)
    SlidingVelocity  0 100 0
Trigger
    Name             Lever
    TriggerType      Lever
    TriggerModelLever Handle
    TargetObj0       Gate
    LeverAxis        1 0 0
    HingeOffset      0 10 0
WorldModel
    Name             Handle
)");
    CCharacter& user = Add(0, 0);
    const HOBJECT player = user.m_hObject;
    Use(player, "Lever");
    RunFor(1);
    // Held for one second, the lever hasn't come far enough, and letting go must not let it
    // finish.
    Use(player, "Lever", kObjectMessageRelease);
    RunFor(4);
    EXPECT_EQ(OpenedBy("Gate"), 0);

    Use(player, "Lever");
    RunFor(1);
    // No release is sent: his death alone has to count as letting go. The 8 seconds that follow
    // are enough to open the gate when somebody holds on, as the last part shows.
    user.m_bAlive = false;
    RunFor(8);
    EXPECT_EQ(OpenedBy("Gate"), 0) << "nobody holds it any more";
    user.m_bAlive = true;
    // Starts as half a turn about x, with w at 0, so the check of w fails if GetRotation writes
    // nothing.
    LTRotation handle{1, 0, 0, 0};
    g_pServer->GetRotation(Find("Handle"), handle);
    EXPECT_NEAR(handle.w, 1, 0.001f) << "it has turned back";

    Use(player, "Lever");
    RunFor(8);
    EXPECT_EQ(OpenedBy("Gate"), 100);
    g_pServer->GetRotation(Find("Handle"), handle);
    // A quarter turn about x: the sine of half the angle, 45 degrees, is 0.707. The handle is 10
    // away from its hinge along y, so the turn carries it 10 along z.
    EXPECT_NEAR(handle.x, std::sqrt(0.5f), 0.02f);
    EXPECT_NEAR(PlaceOf(Find("Handle")).z, 10, 0.3f) << "it turns about its hinge";
}

TEST_F(Triggers, AreOnlyUsedByThoseWhoMay) {
    StartLevel(R"(
Trigger
    Name             Off
    StartOn          0
    TriggerModelOn   Lamp
Trigger
    Name             On
    TriggerModelOn   Lamp
    UIGuideTextPath  Interface/Trigger_GuideUI_12.dtx
WorldModel
    Name             Lamp
)");
    ASSERT_EQ(m_Created.size(), 2u);
    MessageReader created = m_Created[1].Reader();
    EXPECT_EQ(created.ReadBits(16), std::uint32_t{MSG_SC_TRIGGER});
    // The 12 is taken from the file name in UIGuideTextPath. It follows the message number, so the
    // reads have to keep this order.
    EXPECT_EQ(created.ReadBits(32), 12u) << "its picture";

    const HCLIENT client = Join();
    const HOBJECT player = g_pServer->ClientObject(client)->m_hObject;
    // Earlier messages are forgotten first, so the result counts what this one use has caused.
    const auto uses = [&](std::string_view trigger, HOBJECT user) {
        ForgetMessages();
        Use(user, trigger);
        return Heard({}, MSG_SC_TRIGGER_ONOFF_REPLAY).size();
    };
    g_pServer->SetPosition(player, {0, 0, 999});
    // Off refuses the player even within reach, but obeys another object in the next line: being
    // switched off binds players, not triggers that set off triggers.
    EXPECT_EQ(uses("Off", player), 0u);
    EXPECT_EQ(uses("Off", Find("On")), 1u) << "no player";
    EXPECT_EQ(uses("On", player), 1u);
    // The limit itself is already too far: 999 works, 1000 doesn't.
    g_pServer->SetPosition(player, {0, 0, 1000});
    EXPECT_EQ(uses("On", player), 0u);
    EXPECT_NE(m_Log.find("Distance is over"), std::string::npos);
}

TEST_F(Triggers, OpenWhatPlayersCantOpenThemselves) {
    StartLevel(R"(
Door
    Name             Vault
    OpenType         Trigger(OnOff)
    SlidingVelocity  0 100 0
Trigger
    Name             Button
    TargetObj0       Vault
)");
    const HCLIENT client = Join();
    // A request has to fail because of what it names, not because its sender is dead.
    dynamic_cast<CCharacter&>(*g_pServer->ClientObject(client)).m_bAlive = true;
    for (const char* const used : {"Vault", "Button"}) {
        MessageWriter request = Pack(MSG_TRIGGER_ON);
        request.WriteObject(Find(used));
        Send(client, request);
        RunFor(2);
        // The door is asked for first and has to stay shut; the same request then opens it by way
        // of its trigger.
        EXPECT_EQ(OpenedBy("Vault"), used == std::string_view("Button") ? 100 : 0);
    }
}

TEST_F(Triggers, CanBeTheirOwnTargets) {
    StartLevel(R"(
Trigger
    Name             A
    TargetObj0       B
    LinkTriggerObj   B
Trigger
    Name             B
    TargetObj0       A
    TargetObj1       B
    LinkTriggerObj   A
)");
    // A sets off B, which leads back to A and to itself. The use has to end with a line in the log
    // instead of going round forever.
    Use({}, "A");
    EXPECT_FALSE(Heard({}, MSG_SC_TRIGGER_ONOFF_REPLAY).empty());
    EXPECT_NE(m_Log.find("A: it is its own target"), std::string::npos);
}

TEST_F(Triggers, WithADelayActInTheirOrderOnceInARound) {
    StartLevel(R"(
DelayTrigger
    Name             Alarm
    CollisionBox     Room
    TargetTeam       GR
    DelayTime        0.5
    ActionType1      PlayEffect
    ActionType2      ShowMessage
    ActionType3      PlaySound
    ActionType4      OpenDoor
    SoundName        siren
    SoundDelayTime   0.25
    MessageIndex     7
    MessageColor     255 128 0
WorldModel
    Name             Room
    Dims             100 100 100
)");
    const auto heard = [&](std::uint32_t number) { return Heard({}, number).size(); };
    Add(0, 0);
    RunFor(2);
    EXPECT_EQ(heard(MSG_SC_DELAYTRIGGER_INFO), 0u) << "he is of the other team";

    // Steps that meet the end of a countdown exactly.
    CCharacter& character = Add(8, 1);
    // Moves the clock by an exact amount and updates the trigger directly, so no length of a frame
    // blurs the moment at which a countdown ends.
    const auto pass = [&](std::uint32_t milliseconds) {
        engine.SetMilliseconds(g_pServer->Milliseconds() + milliseconds);
        g_pServer->ObjectOf(Find("Alarm"))->EngineMessageFn(EngineMessage::Update, nullptr, 0);
    };
    // This update notices the player and starts the half second. He then walks away, and the
    // countdown goes on without him.
    pass(0);
    PutAt(character, {500, 0, 0});
    pass(250);
    EXPECT_EQ(heard(MSG_SC_DELAYTRIGGER_SHOWMESSAGE), 0u);
    pass(250);
    const auto message = HeardOnce<GAMEPROTO_SC_DELAYTRIGGER_SHOWMESSAGE>({}, MSG_SC_DELAYTRIGGER_SHOWMESSAGE);
    // The level's 255 128 0 become FF, 80 and 00 behind a full alpha of FF. It names no duration,
    // so the 3 seconds are a default.
    EXPECT_EQ(message.m_nColor, 0xFFFF8000);
    EXPECT_EQ(message.m_fSeconds, 3);
    EXPECT_EQ(heard(MSG_SC_DELAYTRIGGER_PLAYEFFECT), 0u) << "it has none";
    EXPECT_EQ(heard(MSG_SC_DELAYTRIGGER_PLAYSOUND), 0u);
    // The sound waits for its own delay after the countdown: 500 + 250 = 750 milliseconds in all.
    pass(250);
    EXPECT_EQ(heard(MSG_SC_DELAYTRIGGER_PLAYSOUND), 1u);

    PutAt(character, {});
    // He is back for longer than the delay, yet nothing more is sent until the reset below. After
    // that he needn't enter again, since he is still standing there.
    pass(0), pass(2000);
    EXPECT_EQ(heard(MSG_SC_DELAYTRIGGER_SHOWMESSAGE), 1u);
    g_pServer->SendToObject(Pack(kObjectMessageReset), {}, Find("Alarm"));
    pass(0), pass(500);
    EXPECT_EQ(heard(MSG_SC_DELAYTRIGGER_SHOWMESSAGE), 2u);
}

}  // namespace
