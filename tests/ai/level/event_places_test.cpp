// Events that burrows and switches set off, and those of the sample.
#include "ai/level/event_objects.h"
#include "character/damage.h"
#include "player/player_obj.h"
#include "protocol/round.h"
#include "tests/ai/level/events_fixture.h"

namespace {

using Numbers = std::vector<int>;

// The tests of burrows send the event object what a burrow would tell it, with the player as the
// sender. The tests of scenes answer for the clients through SayHolds, since the hold depends on
// what they say.
class EventPlaces : public EventsFixture {
protected:
    /// His client says whether its scene holds the match.
    void SayHolds(int slot, bool holds) const {
        // The answer has the same content as the server's own message of this kind, so that struct
        // is sent under the client's number.
        GAMEPROTO_SC_AI_CUT_SCENE_ALLSTOP_FLAG answer;
        answer.m_bAllStop = holds;
        At(slot).Say(MSG_CS_AI_CUT_SCENE_ALLSTOP_FLAG, answer);
    }
};

TEST_F(EventPlaces, AtBurrowsCountEachPlayerOnce) {
    // Whoever uses the burrow, the texts are read from slot 8. Forgetting first makes each result
    // show that one use and nothing older.
    const auto use = [&](int slot) {
        ForgetMessages();
        Tell(With(kObjectMessageBurrowSite, 0), At(slot).Object());
        return Texts(8);
    };
    // Row 1 has condition 1 and is used up by the first player. Row 2 counts once for each player.
    // Row 3 belongs to level 2 and waits until all players have been there.
    SetEvents({
        {.id = 1, .action = 3, .param = 1, .trigger = kTriggerBurrow, .source = "Hole", .condition = 1},
        {.id = 2, .action = 3, .param = 2, .trigger = kTriggerBurrow, .source = "Hole"},
        {.id = 3, .action = 3, .param = 3, .trigger = kTriggerBurrowByAll, .source = "Hole", .round = 2},
    });
    Play("AIBurrowSite\n    Name  Hole\n");
    EXPECT_EQ(use(8), (Numbers{1, 2}));
    EXPECT_EQ(use(8), Numbers{});
    EXPECT_EQ(use(9), Numbers{2}) << "the first one can be used once";

    GetRoomInfo()->nAILevel = 2;
    EXPECT_EQ(use(8), Numbers{});
    // A second use by the same player mustn't be counted as a second player.
    EXPECT_EQ(use(8), Numbers{}) << "he isn't everybody";
    At(9).Leave();
    Run(0.1f);
    // The event isn't set off when the other one leaves but at the next use, when the players
    // still there are counted anew. Had it come with his leaving, this use would bring nothing.
    EXPECT_EQ(use(8), Numbers{3}) << "now he is";
    EXPECT_EQ(use(8), Numbers{});
}

// One of the two players is a computer player. The trigger that waits for all must be content with
// the human one, who is alone in using the burrow.
TEST_F(EventPlaces, AtBurrowsDontWaitForComputerPlayers) {
    SetEvents({{.id = 1, .action = 3, .param = 1, .trigger = kTriggerBurrowByAll, .source = "Hole"}});
    host::Room description{.gameType = kGameTypeAI, .winType = 5, .users = Users({8, 9})};
    description.users[9].isComputer = true;
    Begin(description, "AIBurrowSite\n    Name  Hole\n");
    ForgetMessages();
    Tell(With(kObjectMessageBurrowSite, 0), At(8).Object());
    EXPECT_EQ(Texts(8), Numbers{1});
}

TEST_F(EventPlaces, AtBurrowsTellPlayersWithoutUserNumbersApart) {
    SetEvents({{.id = 1, .action = 3, .param = 1, .trigger = kTriggerBurrowByAll, .source = "Hole"}});
    Play("AIBurrowSite\n    Name  Hole\n");
    // Both now have the same number, -1. If visits were remembered by that number alone, the first
    // use would count for both of them and the text would come one player too early.
    for (const int slot : {8, 9}) GetUserInfoSlot(slot)->nUserNumber = -1;
    ForgetMessages();
    Tell(With(kObjectMessageBurrowSite, 0), At(8).Object());
    EXPECT_EQ(Texts(8), Numbers{});
    Tell(With(kObjectMessageBurrowSite, 0), At(9).Object());
    EXPECT_EQ(Texts(8), Numbers{1});
}

// A player who leaves and enters again without a new order for his slot is still the same one. His
// earlier visit must be kept while he is away.
TEST_F(EventPlaces, AtBurrowsAreRememberedForWhoeverComesLater) {
    SetEvents({{.id = 1, .action = 11, .param = 2501, .trigger = kTriggerBurrow, .source = "Hole"},
               {.id = 2, .action = 3, .param = 2, .trigger = kTriggerBurrow, .source = "Hole"}});
    Play("AIBurrowSite\n    Name  Hole\n");
    const auto use = [&] { Tell(With(kObjectMessageBurrowSite, 0), At(9).Object()); };
    use();
    EXPECT_EQ(At(8).CountHeard(MSG_SC_SCREEN_OVERLAY), 1u);

    At(9).Leave();
    Run(0.1f);
    At(9).Enter();
    Run(0.1f);
    ForgetMessages();
    use();
    EXPECT_EQ(Texts(8), Numbers{}) << "he has been there before";
}

// The opposite case: the slot stays the same but the player in it changes. A visit must count
// neither for nor against the one who follows him.
TEST_F(EventPlaces, AtBurrowsKnowPlayersAndNotSlots) {
    SetEvents({{.id = 1, .action = 3, .param = 1, .trigger = kTriggerBurrow, .source = "Hole"},
               {.id = 2, .action = 3, .param = 2, .trigger = kTriggerBurrowByAll, .source = "Hole", .round = 2}});
    Play("AIBurrowSite\n    Name  Hole\n");
    const auto use = [&](int slot) {
        ForgetMessages();
        Tell(With(kObjectMessageBurrowSite, 0), At(slot).Object());
        return Texts(8);
    };
    int number = 500;
    const auto replace = [&] {
        At(9).Leave();
        Run(0.1f);
        // A copy of the user in slot 9 with nothing but a new number, so this number is all that
        // can tell the two apart.
        host::RoomUser other = room.users.at(9);
        other.number = number++;
        engine.ReceiveFromServerApp(host::OrderLateUser(room, 9, other));
        At(9).Enter();
        // use sends this player's object along, so he has to be there and alive before the test
        // goes on.
        RunUntil([&] { return At(9).Object() && At(9).Character().IsAlive(); });
    };
    EXPECT_EQ(use(9), Numbers{1});
    replace();
    EXPECT_EQ(use(9), Numbers{1}) << "somebody else";

    GetRoomInfo()->nAILevel = 2;
    EXPECT_EQ(use(9), Numbers{});
    replace();
    // The first player in slot 9 was at the burrow on this level, and 8 is there now. If slots
    // were remembered, that would make everybody, and the text would come here.
    EXPECT_EQ(use(8), Numbers{}) << "the new one hasn't been there";
    EXPECT_EQ(use(9), Numbers{2});
}

// The level has no objects of its own, so Lever and Crank exist because row 1 names them as its
// source. Its text has to wait until both are switched on, by params 2701 and 2703.
TEST_F(EventPlaces, MakeTheirOwnSwitches) {
    SetEvents({{.id = 1, .action = 3, .param = 1, .trigger = kTriggerSwitches, .source = "Lever, Crank"},
               {.id = 2, .action = 13, .param = 2701, .texts = {"Lever"}},
               {.id = 3, .action = 13, .param = 2703, .texts = {"Crank"}}});
    Play();
    Fire(2);
    Run(1.2f);
    EXPECT_EQ(Texts(), Numbers{});
    Fire(3);
    Run(1.2f);
    EXPECT_EQ(Texts(), Numbers{1});
    // The next match starts without them: switches made for one level must not be left in the
    // world.
    engine.ReceiveFromServerApp(host::OrderRoom(room));
    EXPECT_TRUE(g_pServer->FindObjects("Lever").empty());
}

// Slot 10 watches, and slot 11 has entered the world but isn't playing yet. Neither answers, and
// the answers of 8 and 9 have to be enough for the hold to begin.
TEST_F(EventPlaces, AreAlsoHeldWhileOthersLoadOrWatch) {
    host::Room description{.gameType = kGameTypeAI, .winType = 5, .users = Users({8, 9, 10})};
    description.users[10].isObserver = true;
    Begin(description);
    engine.ReceiveFromServerApp(host::OrderLateUser(
        room, 11, {.id = "late", .name = "late", .number = 500, .team = 1, .character = 1, .weapons = {101}}));
    ASSERT_TRUE(engine.EnterWorld(engine.AddClient("late")));
    PlayAICutScene(1);
    Run(1);
    EXPECT_FALSE(g_pSShell->m_bEventHold);
    for (const int slot : {8, 9}) SayHolds(slot, true);
    EXPECT_TRUE(g_pSShell->m_bEventHold);
}

/// Who comes later has no scene to end, and nobody waits for who has left.
TEST_F(EventPlaces, AreHeldOnlyForThoseWhoWatchTheScene) {
    // Keeps slot 10 out at the start, so that he can join in the middle of a scene.
    away = {10};
    Begin({.gameType = kGameTypeAI, .winType = 5, .users = Users({8, 9, 10})});
    // Plays a new scene on each call, since the answers to an old one have been used up.
    const auto hold = [&](std::initializer_list<int> slots) {
        PlayAICutScene(1);
        Run(1);
        for (const int slot : slots) SayHolds(slot, true);
        return g_pSShell->m_bEventHold;
    };
    ASSERT_TRUE(hold({8, 9}));
    ASSERT_TRUE(At(10).Enter());
    RunUntil([&] { return At(10).IsAlive(); });
    // Slot 10 joined after the scene had begun and never said that he holds. The end must not wait
    // for him.
    for (const int slot : {8, 9}) SayHolds(slot, false);
    EXPECT_FALSE(g_pSShell->m_bEventHold);

    ASSERT_TRUE(hold({8, 9, 10}));
    // This time 10 has answered as well, so two of three aren't enough and the hold lasts until he
    // leaves. It then ends at once, without any time running.
    for (const int slot : {8, 9}) SayHolds(slot, false);
    EXPECT_TRUE(g_pSShell->m_bEventHold);
    At(10).Leave();
    EXPECT_FALSE(g_pSShell->m_bEventHold);

    ASSERT_TRUE(hold({8, 9}));
    ASSERT_TRUE(At(10).Enter());
    // Nobody reports the end here. Those who held the scene are gone, and the one who stays never
    // saw it.
    for (const int slot : {8, 9}) At(slot).Leave();
    EXPECT_FALSE(g_pSShell->m_bEventHold);
}

// The clients decide about the hold, so this test sends answers that are too early, repeated, too
// late or missing. None of them may stop the match for good.
TEST_F(EventPlaces, AreHeldByNoClientForEver) {
    Play();
    const auto hold = [&] {
        for (const int slot : {8, 9}) SayHolds(slot, true);
        return g_pSShell->m_bEventHold;
    };
    const auto show = [&] {
        PlayAICutScene(1);
        Run(0.1f);
        ForgetMessages();
    };
    EXPECT_FALSE(hold()) << "there is no scene";
    show();
    ASSERT_TRUE(hold());
    // Ten answers from one client still count as one player. If they were merely added up, they
    // would stand in for slot 9.
    for (int i = 0; i < 10; ++i) SayHolds(8, false);
    EXPECT_TRUE(g_pSShell->m_bEventHold);
    // Deals 10 damage in the name of the event object and reports whether health was lost, so it
    // tells both whether the hold protects the player and whether the protection ends with it.
    const auto hurt = [&] {
        const int health = At(8).Character().m_nHealth;
        DamageStruct{.m_fDamageAmount = 10}.Send(g_pSShell->m_hAIEventObject, At(8).Object(), true);
        return At(8).Character().m_nHealth < health;
    };
    EXPECT_FALSE(hurt()) << "he can't step aside";
    // Slot 9 stays silent, so a time limit has to end the hold. It lies within these 31 seconds.
    Run(31);
    EXPECT_FALSE(g_pSShell->m_bEventHold) << "the other one never says that the scene is over";
    EXPECT_TRUE(hurt());
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI_CUT_SCENE_ALLSTOP_FLAG), 1u);

    // Late reports for a scene that has already run out, and then new claims to hold it. Neither
    // may bring the hold back before another scene is shown.
    SayHolds(9, false);
    SayHolds(8, false);
    EXPECT_FALSE(hold()) << "once for each scene";
    show();
    ASSERT_TRUE(hold());
    engine.ReceiveFromServerApp(host::OrderRoom(room));
    EXPECT_FALSE(g_pSShell->m_bEventHold) << "nor over the end of the match";
}

// The zone is large enough to contain the player. Its number comes from the map and may be
// anything: a list with a place for each number up to it would need a billion entries.
TEST_F(EventPlaces, AreDodgeZonesOfAnyNumber) {
    Play("AIDodgeZone\n    Dims       5000 5000 5000\n    ZoneIndex  1000000000\n");
    EXPECT_EQ(At(8).Character().FindDodgeZone(), 1'000'000'000);
    Run(0.1f);
}

// Built on PlayedMatch and not on EventsFixture, whose constructor empties the table of monsters.
// The events here are therefore those of the sample tables as they are.
struct SampleEvents : PlayedMatch {};
TEST_F(SampleEvents, BringSupplyBoxes) {
    Begin({.gameType = kGameTypeAI, .winType = 5, .users = {{8, {.character = 1, .weapons = {101}}}}});
    Run(13);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI_EVENTMESSAGE), 1u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_DISTRIBUTIONBOX_RESPAWN), 2u);
}

}  // namespace
