// What sets a map's events off, how they follow each other, and what a player who joins is shown of them.
#include "ai/level/event_objects.h"
#include "ai/level/map_object_registry.h"
#include "character/damage.h"
#include "player/player_obj.h"
#include "protocol/player_health.h"
#include "protocol/round.h"
#include "rules/ai_levels.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "shell/room_info.h"
#include "shell/shell_state.h"
#include "tests/ai/level/events_fixture.h"
#include "world/breakable.h"

#include <algorithm>
#include <map>

namespace {

using Numbers = std::vector<int>;

// Values for the action column. With kSlowMotion the param decides: 2301 begins it and 2302 ends
// it.
constexpr int kText = 3, kSlowMotion = 8, kDelay = 14;

// Most rows here show a text whose number is the row's id, so the list from Texts tells which rows
// were performed and in which order.
class EventTriggers : public EventsFixture {
protected:
    /// What the others have been told goes to him alone.
    void SendStateTo(int slot) {
        // What was heard while the events ran would otherwise be counted as part of the state.
        ForgetMessages();
        SendAIEventStateTo(At(slot).Client());
    }
};

// A row's next ones are performed along with it, its linked ones after its delay. Row 1 brings 10
// at once and 11 after 1.5 seconds. Row 13 shows nothing itself: it puts 4 seconds before 14.
TEST_F(EventTriggers, FollowEachOtherAtOnceAndAfterDelays) {
    SetEvents({
        {.id = 1,
         .action = kText,
         .param = 1,
         .trigger = kTriggerTime,
         .condition = 2,
         .more = "next_1 10 next_2 13 delay 1.5 linked_1 11"},
        {.id = 2, .action = kText, .param = 2, .trigger = kTriggerTime, .condition = 2, .round = 2},
        {.id = 10, .action = kText, .param = 10, .more = "next_1 12 next_2 15"},
        {.id = 11, .action = kText, .param = 11, .more = "linked_1 11"},
        {.id = 12, .action = kText, .param = 12, .source = "2,3"},
        {.id = 13, .action = kDelay, .more = "delay 4 linked_1 14"},
        {.id = 14, .action = kText, .param = 14, .source = "1,2"},
        {.id = 15, .action = kText, .param = 15},
    });
    Play();
    // Row 1 waits for second 2 of the round. Setting the clock back makes the times below count
    // from here, however long the start took.
    g_pRoundMgr->m_fRoundPlayTime2 = 0;
    Run(2);
    EXPECT_EQ(Texts(), Numbers{});
    Run(1.6f);
    // Row 12 is for levels 2 and 3, so it isn't shown, and neither is 15, which stands behind it
    // in row 10's list. Row 13 is in row 1's own list and still runs, as the 14 further down
    // proves. Row 2 belongs to level 2.
    EXPECT_EQ(Texts(), (Numbers{1, 10})) << "the next one is for other levels, which ends the chain";
    Run(2.2f);
    EXPECT_EQ(Texts(), (Numbers{1, 10, 11}));
    Run(3.5f);
    const Numbers texts = Texts();
    EXPECT_EQ(std::ranges::count(texts, 14), 1);
    // Row 11 links to itself without a delay. It must come back at a steady pace and not endlessly
    // within one step.
    EXPECT_GE(std::ranges::count(texts, 11), 4) << "it follows itself, once a second";
    // The time of row 1 has long passed and stays so, yet the row goes off a single time.
    EXPECT_EQ(std::ranges::count(texts, 1), 1);
}

// One row for each kind of trigger. Each message is sent twice: once so that it should match and,
// for most, once with a wrong number, sender or count that must do nothing.
TEST_F(EventTriggers, AreSetOffByTheLevelAndItsMonsters) {
    // The text's number is the row's id, so the lists below read as the rows that went off.
    const auto row = [](int id, int trigger, const char* source = "", int condition = 0, int round = 1) {
        return Event{.id = id,
                     .action = kText,
                     .param = id,
                     .trigger = trigger,
                     .source = source,
                     .condition = condition,
                     .round = round};
    };
    // Row 1 has blanks around its names, and one of these names isn't in the level: Crate must be
    // recognised all the same. Row 6 differs from row 5 in its level alone and must stay silent.
    SetEvents({
        row(1, kTriggerDestroyed, " Crate , Nothing"),
        row(2, kTriggerObjectState, "Crate", 2),
        row(3, kTriggerDoor, "Gate", kObjectMessageDoorCloses),
        row(4, kTriggerSwitches, "Gate"),
        row(5, kTriggerAIDeath),
        row(6, kTriggerAIDeath, "", 0, 2),
        row(7, kTriggerGroupsCreated, "3,5"),
        row(8, kTriggerSkillStart, "", 12),
        row(9, kTriggerAIKindDeath, "", 84),
        row(10, kTriggerLevelStart, "", 7),
        row(11, kTriggerDeaths, "", 2),
    });
    Play(
        "Breakable\n    Name  Crate\n    Damage1  100\n    DamageableFlag  \"Damageable Player\"\nDoor\n    Name  "
        "Gate\n    MaxOpenSliding  100\n"
        "    SlidingVelocity  0 100 0\n    DoorType  Trigger(OnOff)\n");
    Run(1.1f);
    // The start of the round itself, with a closed gate and all objects whole, must not look like
    // an event.
    EXPECT_EQ(Texts(), Numbers{});

    const auto heard = [&](auto act) {
        ForgetMessages();
        act();
        return Texts();
    };
    // Only builds the call. The message is copied into it, so it can be sent later, after heard
    // has forgotten the older texts.
    const auto tell = [](MessageWriter message, HOBJECT sender = {}) { return [=] { Tell(message, sender); }; };
    EXPECT_EQ(heard(tell(Pack(kObjectMessageAIDied))), Numbers{5});
    EXPECT_EQ(heard(tell(Pack(kObjectMessageAIDied))), Numbers{}) << "once is enough";
    EXPECT_EQ(heard(tell(With(kObjectMessageGroupCreated, 5))), Numbers{});
    // Group 5 is reported twice. Two reports aren't two groups: row 7 waits until 3 has come as
    // well.
    EXPECT_EQ(heard(tell(With(kObjectMessageGroupCreated, 5))), Numbers{});
    EXPECT_EQ(heard(tell(With(kObjectMessageGroupCreated, 3))), Numbers{7});
    EXPECT_EQ(heard(tell(With(kObjectMessageSkillStarted, 11), Find("Gate"))), Numbers{});
    EXPECT_EQ(heard(tell(With(kObjectMessageSkillStarted, 12), Find("Gate"))), Numbers{8});
    EXPECT_EQ(heard(tell(With(kObjectMessageAIKindDied, 84))), Numbers{9});
    EXPECT_EQ(heard(tell(With(kObjectMessageDamage, 1), Find("Crate"))), Numbers{});
    // The right message from the wrong object: row 1 listens to Crate and not to Gate.
    EXPECT_EQ(heard(tell(Pack(kObjectMessageDestroyed), Find("Gate"))), Numbers{});
    // A real blow instead of a message made by hand. 1000 is far more than the crate's 100, so it
    // passes through state 2 and is destroyed in one go, and the texts must come in that order.
    EXPECT_EQ(heard([] { DamageStruct{.m_fDamageAmount = 1000}.Send({}, Find("Crate")); }), (Numbers{2, 1}));

    MessageWriter open = Pack(kObjectMessageUse);
    open.WriteBits(1, 8);
    // One use brings two texts: opening the gate counts as a switch, and when it shuts again
    // within the 1.2 seconds, row 3 follows.
    EXPECT_EQ(heard([&] {
                  g_pServer->SendToObject(open, {}, Find("Gate"));
                  Run(1.2f);
              }),
              (Numbers{4, 3}))
        << "it closes by itself; at the round's start it was shut already";

    // Five deaths before the level starts. Row 11 needs two, so if these counted, it would go off
    // together with row 10. After the start it takes one death here and another one below.
    g_pRoundMgr->m_TeamTable.AddRoundDeaths(kPlayerTeam, 5);
    EXPECT_EQ(heard([&] {
                  Tell(With(kObjectMessageAILevel, 1));
                  g_pRoundMgr->m_TeamTable.AddRoundDeaths(kPlayerTeam, 1);
                  Run(1.1f);
              }),
              Numbers{10})
        << "deaths count from the start of the level";
    g_pRoundMgr->m_TeamTable.AddRoundDeaths(kPlayerTeam, 1);
    EXPECT_EQ(heard([&] { Run(1.1f); }), Numbers{11});
}

struct Mines : EventsFixture {};

TEST_F(Mines, ComeBackWhenTheirTimeIsOver) {
    Play("Breakable\n    Name  Mine\n    Pos  100 0 0\n    Damage1  10\n    AIBombBreakableIndex  5\n");
    // A mine that is out of play is somewhere else, so its place tells whether it is there.
    const auto isThere = [] { return PlaceOf(Find("Mine")) == LTVector{100, 0, 0}; };
    g_pAIMapObjectRegistry->ArmBombBreakables(5, 2, 2, GetRoomInfo()->nAILevel);
    // It is gone 1.4 seconds after being armed and back after 3.0, so its time has to end between
    // the two checks.
    Run(1.4f);
    EXPECT_FALSE(isThere());
    Run(1.6f);
    EXPECT_TRUE(isThere());
}

// A state has to be built from what has already happened. Rows 10 and 11 name each other, row 13
// is still to come, row 14 has a long delay of its own, row 15 isn't part of a state, and row 2
// would show another sky but waits for second 900.
TEST_F(EventTriggers, AreShownToWhoeverJoins) {
    SetRows("024_ai_maps", "0 0 11 4 0\n");
    SetEvents({
        {.id = 1,
         .action = 30,
         .param = 4600,
         .texts = {"5"},
         .trigger = kTriggerAIDeath,
         .more = "next_1 10 next_2 12 linked_1 13"},
        {.id = 2, .action = 30, .param = 4600, .texts = {"6"}, .trigger = kTriggerTime, .condition = 900},
        {.id = 10, .action = kText, .param = 10, .more = "next_1 11"},
        {.id = 11, .action = kText, .param = 11, .more = "next_1 10"},
        {.id = 12,
         .action = kSlowMotion,
         .param = 2301,
         .texts = {"0.5", "0.6"},
         .more = "delay 1 next_1 14 next_2 15"},
        {.id = 13, .action = kText, .param = 13},
        {.id = 14, .action = kText, .param = 14, .more = "delay 60"},
        {.id = 15, .action = 28},
        {.id = 16, .action = kSlowMotion, .param = 2302},
        {.id = 17, .action = 30, .param = 4600, .texts = {"7"}},
    });
    Play();
    Tell(Pack(kObjectMessageAIDied));
    // Without a time scale this gives 0, which fails the next check instead of reading an empty
    // optional.
    const float factor = g_pServer->TimeScale().value_or(0);
    EXPECT_EQ(factor, 0.5f);

    SendStateTo(8);
    // Following 10 to 11 and back must stop after one turn. The delay of 60 on row 14 comes after
    // its text and doesn't hold it back.
    EXPECT_EQ(Texts(8), (Numbers{10, 11, 14})) << "each once, and not 13, which hasn't come yet";
    // Takes the last sky that was sent, as that is the one the client ends up with. 0 means that
    // none was sent.
    const auto getSky = [&] {
        const std::vector<MessageReader> skies = Heard(At(8).Client(), MSG_SC_EVENT_SKYBOXVIEW);
        return skies.empty() ? 0 : MessageReader(skies.back()).ReadBits(8);
    };
    EXPECT_EQ(getSky(), 5u);
    // Row 15 was performed too, but its message isn't repeated for someone who joins.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_INIT_TACKLE), 0u);
    ASSERT_FALSE(At(8).Heard<GAMEPROTO_SC_TIME_LAPSE>(MSG_SC_TIME_LAPSE).empty());
    // The row gives two factors, and the third is filled up with 1.
    EXPECT_EQ(At(8).Heard<GAMEPROTO_SC_TIME_LAPSE>(MSG_SC_TIME_LAPSE)[0].m_fFactors, (std::array{0.5f, 0.6f, 1.0f}));
    // SendStateTo has made everybody's messages forgotten, so anything heard by slot 9 would have
    // come from the state that was meant for 8.
    EXPECT_EQ(Texts(9), Numbers{});
    EXPECT_EQ(At(9).CountHeard(MSG_SC_TIME_LAPSE), 0u);

    // Ending the slow motion has to take its beginning out of the state as well, or the next one
    // to join would run at half speed by himself.
    Fire(16);
    SendStateTo(8);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_TIME_LAPSE), 0u) << "it is over";
    EXPECT_FALSE(g_pServer->TimeScale());

    Run(2.2f);
    Fire(17);
    // Changes nothing but the level's number. Sky 7 was set in level 1, so it is left out from now
    // on.
    GetRoomInfo()->nAILevel = 2;
    SendStateTo(8);
    EXPECT_EQ(getSky(), 0u) << "of the level before";
}

// The sound is reached through a link, a second after its chain began, and has to be in the state
// all the same. Param 2105 with the same name ends it and takes it out again.
TEST_F(EventTriggers, ShowNobodyWhatIsOver) {
    SetEvents({{.id = 1, .action = kText, .param = 1, .trigger = kTriggerAIDeath, .more = "delay 1 linked_1 2"},
               {.id = 2, .action = 7, .param = 2104, .texts = {"siren"}},
               {.id = 3, .action = 7, .param = 2105, .texts = {"siren"}}});
    Play();
    Tell(Pack(kObjectMessageAIDied));
    Run(2.2f);
    SendStateTo(8);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI_EVENT_SOUND), 1u);
    Fire(3);
    SendStateTo(8);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI_EVENT_SOUND), 0u);
}

/// Also where the first level's events are shown to whoever joins later.
TEST_F(EventTriggers, ShowNobodyTheOverlayOfALevelThatIsOver) {
    SetRows("024_ai_maps", "0 0 11 6 0\n");
    SetEvents({{.id = 1, .action = 11, .param = 2501, .trigger = kTriggerAIDeath}});
    Play();
    Tell(Pack(kObjectMessageAIDied));
    const auto isShown = [&] {
        // Not shown can mean two things: no overlay is sent at all, or the last one sent switches
        // it off. Either will do.
        SendStateTo(8);
        const auto overlays = At(8).Heard<GAMEPROTO_SC_SCREEN_OVERLAY>(MSG_SC_SCREEN_OVERLAY);
        return !overlays.empty() && overlays.back().m_bOn;
    };
    EXPECT_TRUE(isShown());
    // Ends the level by the rules themselves, whereas the other tests just write the new number
    // into the room's information.
    ASSERT_FALSE(RoundEndEventAI::GetInstance().EndLevel(2));
    EXPECT_FALSE(isShown());
}

// One world serves several matches, so whatever the events have changed in it has to be undone
// between them: the time scale, the global flag, the hold, and the note that row 1 has already
// gone off.
TEST_F(EventTriggers, BeginAnewWithEachMatchOfAWorld) {
    SetEvents({
        {.id = 1, .action = kText, .param = 1, .trigger = kTriggerAIDeath, .more = "next_1 2 next_2 3 next_3 4"},
        {.id = 2, .action = kSlowMotion, .param = 2301, .texts = {"0"}},
        {.id = 3, .action = 28},
        {.id = 4, .action = 39, .param = 4900},
    });
    Play();
    Tell(Pack(kObjectMessageAIDied));
    EXPECT_EQ(Texts(), Numbers{1});
    // A factor of 0 is allowed and stops time altogether. It isn't the same as having no time
    // scale, which is what the new match must begin with.
    EXPECT_EQ(g_pServer->TimeScale(), 0.0f);
    EXPECT_TRUE(g_bUnlimitedTackle && g_pSShell->m_bEventHold);

    ForgetMessages();
    engine.ReceiveFromServerApp(host::OrderRoom(room));
    EXPECT_FALSE(g_pServer->TimeScale());
    EXPECT_FALSE(g_bUnlimitedTackle || g_pSShell->m_bEventHold);
    const auto lapses = At(8).Heard<GAMEPROTO_SC_TIME_LAPSE>(MSG_SC_TIME_LAPSE);
    // The clients have to be told as well. Otherwise the server would run at normal speed and they
    // would stand still.
    ASSERT_EQ(lapses.size(), 1u);
    EXPECT_FALSE(lapses[0].m_bOn);

    // Called twice on purpose: a second start must not make the death count double. The text comes
    // once, and that it comes at all shows that row 1 is ready again.
    StartAIEvents();  // the next round
    StartAIEvents();
    Tell(Pack(kObjectMessageAIDied));
    EXPECT_EQ(Texts(), Numbers{1});
}

// One chain changes five things: a crate that can't be damaged, slow motion, a gray screen, a zone
// and a sound. The match has two rounds, and the second must begin with none of them left.
TEST_F(EventTriggers, LeaveNothingBehindForTheNextRound) {
    SetEvents({{.id = 1, .action = 1, .param = 3300, .texts = {"Crate"}, .more = "next_1 2 next_2 3 next_3 4 next_4 5"},
               {.id = 2, .action = kSlowMotion, .param = 2301, .texts = {"0.5"}},
               {.id = 3, .action = 9, .param = 2601},
               {.id = 4, .action = 16, .param = 3000, .texts = {"Pool", "18", "4.5"}},
               {.id = 5, .action = 7, .param = 2104, .texts = {"siren"}}});
    Begin({.gameType = kGameTypeAI, .winType = 5, .rounds = 2, .users = Users({8, 9})},
          "Breakable\n    Name  Crate\n    Damage1  100\nCSubGravityZone\n    Name  Pool\n    Dims  10 10 10\n");
    const auto& crate = dynamic_cast<Breakable&>(*g_pServer->ObjectOf(Find("Crate")));
    Fire(1);
    EXPECT_FALSE(crate.IsDamageableBy(1));
    EXPECT_TRUE(g_pServer->TimeScale());
    // From here on, what the clients hear comes from the change of rounds.
    ForgetMessages();
    g_pRoundMgr->EndRound({.m_nRoundWinner = 0});
    RunUntil([] { return g_pRoundMgr->m_bRoundStarted; });
    EXPECT_TRUE(crate.IsDamageableBy(1));
    EXPECT_FALSE(g_pServer->TimeScale());
    const auto gray = At(8).Heard<GAMEPROTO_SC_GRAY_SCREEN>(MSG_SC_GRAY_SCREEN);
    const auto zones = At(8).Heard<GAMEPROTO_SC_CHANGE_ZONE_PROPS>(MSG_SC_CHANGE_ZONE_PROPS);
    const auto sounds = At(8).Heard<GAMEPROTO_SC_AIEVENT_SOUND>(MSG_SC_AI_EVENT_SOUND);
    // The checks below use the first element of each list, so this has to stop the test when one
    // is empty.
    ASSERT_TRUE(gray.size() == 1 && zones.size() == 1 && sounds.size() == 1);
    EXPECT_FALSE(gray[0].m_bOn);
    // The level gives the pool no priority, so it is enough to know that the event's 4.5 is gone.
    EXPECT_NE(zones[0].m_fValue, 4.5f);
    EXPECT_EQ(sounds[0].m_nMode, 0) << "it ends";
}

/// Its start brings doors and effects back to where they were, which is no event.
TEST_F(EventTriggers, BeginTheNextRoundWithTheLevelsOwnDoorsAndEffects) {
    // Opening the gate also turns the smoke on. Row 3 is there to give the reset away: if closing
    // the doors for the new round were reported like any other closing, its text would appear.
    SetEvents({{.id = 1, .action = 1, .param = 2001, .texts = {"Gate"}, .more = "next_1 2"},
               {.id = 2, .action = 1, .param = 2003, .texts = {"Smoke"}},
               {.id = 3, .action = kText, .param = 3, .trigger = kTriggerDoor, .source = "Gate", .condition = 2002}});
    Begin({.gameType = kGameTypeAI, .winType = 5, .rounds = 2, .users = Users({8, 9})}, R"(
Door
    Name             Leaf
    Parent           Gate
    Pos              0 0 3100
    Dims             50 50 5
    DoorType         StepSliding
    OpenType         Trigger(OnOff)
    MaxOpenSliding   100
    SlidingVelocity  0 100 0
Door
    Name             Gate
    Pos              0 0 3000
    Dims             50 50 5
    OpenType         Trigger(OnOff)
    MaxOpenSliding   100
    SlidingVelocity  0 100 0
SpecialFX
    Name     Smoke
    FxName   smoke
    StartOn  0
)");
    // The effect exists all the time. This flag decides whether the clients see it.
    const auto isShown = [] { return (g_pCommon->Flags(Find("Smoke"), FlagWord::Main) & kFlagForClients) != 0; };
    Run(2);
    EXPECT_FALSE(isShown());
    Fire(1);
    Run(3);
    EXPECT_TRUE(isShown());
    ForgetMessages();
    g_pRoundMgr->EndRound({.m_nRoundWinner = 0});
    RunUntil([] { return g_pRoundMgr->m_bRoundStarted; });
    // Gives a door that shuts slowly the time to get there, and a report about it the time to
    // arrive, before the texts are checked.
    Run(3);
    EXPECT_FALSE(isShown());
    EXPECT_EQ(Texts(), Numbers{}) << "nobody has shut the gate";
}

// Row 2 is meant for level 1, but level 2 has begun by the time it is due. It has to run all the
// same, since nothing else would bring time back to normal. Row 3 hangs on the same link and is
// dropped as usual.
TEST_F(EventTriggers, EndSlowMotionAlsoInTheNextLevel) {
    SetEvents({{.id = 1,
                .action = kSlowMotion,
                .param = 2301,
                .texts = {"0.5"},
                .trigger = kTriggerAIDeath,
                .more = "delay 1 linked_1 2 linked_2 3"},
               {.id = 2, .action = kSlowMotion, .param = 2302, .source = "1"},
               {.id = 3, .action = kText, .param = 3}});
    Play();
    Tell(Pack(kObjectMessageAIDied));
    EXPECT_TRUE(g_pServer->TimeScale());
    GetRoomInfo()->nAILevel = 2;  // the same death has ended it
    ForgetMessages();
    Run(5);
    EXPECT_FALSE(g_pServer->TimeScale());
    EXPECT_EQ(Texts(), Numbers{}) << "the rest belonged to its level";
}

/// A delay of its own lies between the two.
TEST_F(EventTriggers, EndSlowMotionAlsoInTheNextLevelAfterADelay) {
    // The end of the slow motion now stands behind a delay row, which would itself be dropped in
    // level 2. It has to be found through both kinds of connection, the linked and the next rows.
    // Row 4, the text beside it, must still be dropped.
    for (const char* const linked : {"linked_1 2", "next_1 2"}) {
        SCOPED_TRACE(linked);
        SetEvents({{.id = 1,
                    .action = kSlowMotion,
                    .param = 2301,
                    .texts = {"0.5"},
                    .trigger = kTriggerAIDeath,
                    .more = linked},
                   {.id = 2, .action = kDelay, .source = "1", .more = "delay 2 linked_1 3 linked_2 4"},
                   {.id = 3, .action = kSlowMotion, .param = 2302, .source = "1"},
                   {.id = 4, .action = kText, .param = 3, .source = "1"}});
        Play();
        Tell(Pack(kObjectMessageAIDied));
        EXPECT_TRUE(g_pServer->TimeScale());
        GetRoomInfo()->nAILevel = 2;
        ForgetMessages();
        Run(9);
        EXPECT_FALSE(g_pServer->TimeScale());
        EXPECT_EQ(Texts(), Numbers{});
    }
}

// A text can be an object's name or something else, depending on the param. The "7" is reported
// with 2101 but not with 2100, where it can be a number, and neither the "M-Roar" of 2102 nor the
// monster keys of 4702 are looked up as objects.
TEST_F(EventTriggers, ReportOnlyObjectsThatAreMissing) {
    const auto call = [](int id, int variant, const char* text) {
        return Event{.id = id, .action = 2, .param = variant, .texts = {text}};
    };
    SetEvents(
        {call(1, 2100, "Gate"), call(2, 2100, "7"), call(3, 2101, "7"), call(4, 2102, "M-Roar"), call(5, 4702, "3,4")});
    std::vector<std::string> reports;
    // Set before Play, as the reports come while the match begins.
    engine.onPrint = [&](PrintLevel, std::string_view text) {
        if (text.find("has no object") != text.npos) reports.emplace_back(text);
    };
    Play();
    // The function refers to the local list of reports and must not stay in the engine once this
    // test is over.
    engine.onPrint = {};
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_NE(reports[0].find("event 1:"), std::string::npos);
    EXPECT_NE(reports[1].find("event 3:"), std::string::npos);
}

// Tables are data and can hold anything: unknown actions and triggers, negative ids and delays,
// rows that name themselves or none at all, and texts that aren't numbers. The match has to go on
// with all of it.
TEST_F(EventTriggers, SurviveAbsurdRows) {
    SetEvents({
        {.id = -5, .action = 77, .param = -1, .trigger = 99},
        {.id = 1, .action = -3, .trigger = kTriggerAIDeath, .more = "next_1 1 next_2 -7 next_3 4711 linked_1 2"},
        {.id = 2, .action = kSlowMotion, .param = 2301, .texts = {"-1", "nan", "1e99"}, .more = "next_1 2 delay -8"},
        {.id = 3, .action = 13, .param = 2701, .texts = {",,"}},
        {.id = 4, .action = 9, .param = 2601, .texts = {"x y z", "99999999999999"}},
    });
    Play();
    Tell(Pack(kObjectMessageAIDied));
    // A message without any content, so there isn't even a number to read.
    Tell(MessageWriter());
    for (const int id : {2, 3, 4}) Fire(id);
    // Fire forgets what came before, so this counts row 4 alone. Its colours can't be read, and
    // the gray screen is sent nevertheless.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_GRAY_SCREEN), 1u);
    Fire(2);
    // A factor of -1 isn't taken over: time runs at 1. Row 2 also names itself as its next one,
    // which must not keep Fire from returning.
    EXPECT_EQ(g_pServer->TimeScale(), 1.0f);
    // Lets the delay of -8 and whatever is still waiting take their turn.
    Run(2);
}

}  // namespace
