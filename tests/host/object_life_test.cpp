/*
 * Checks when and in which order the engine calls its objects and the shell, and what it keeps for
 * clients and models. A test installs hooks, runs frames by hand and compares the notes that the
 * Probe objects and the shell have written. TakeNotes empties the log, so each comparison covers
 * just what happened since the log was last emptied. Most of the rules concern work put off within
 * a frame: updates, removals, dropped clients and creation messages.
 */
#include "tests/host/probe.h"

namespace {

using ObjectLife = EngineTest;

host::LevelObject Placed(const char* name) {
    host::LevelObject object;
    object.info.objectClass = &kProbeClass;
    object.info.name = name;
    return object;
}

TEST_F(ObjectLife, LevelComesToLifeInOrder) {
    host::Level level;
    level.objects = {Placed("a"), Placed("b")};
    // This object is made after the level's own, yet before AllObjectsCreated goes out, so it must
    // get that message along with the others.
    shell.onStarted = [&] { Make(Body("late", {})); };
    Probe::s_Reaction = [&](Probe& probe, EngineMessage message, void*) {
        if (probe.name == "a" && message == EngineMessage::InitialUpdate) Make(Body("made", {}));
    };
    engine->SetLevel("Maps\\One", level);
    // World names match without regard to case or the kind of slash: this loads what was set as
    // "Maps\\One".
    ASSERT_TRUE(engine->LoadWorld("maps/one"));
    ASSERT_TRUE(engine->StartWorld());

    // Level objects are finished one by one: what a makes in its InitialUpdate has its own pre and
    // initial before b begins. AllObjectsCreated waits until the shell has started and then
    // follows the order of creation, which puts made between a and b.
    EXPECT_EQ(TakeNotes(),
              (Notes{"shell starting", "a pre", "a initial", "made pre", "made initial", "b pre", "b initial",
                     "shell started", "late pre", "late initial", "a all", "made all", "b all", "late all"}));
}

TEST_F(ObjectLife, CreatorSetsObjectUpBeforeAllObjectsCreated) {
    shell.onUpdate = [&] {
        // The hook runs again in the second frame; without this check it would make another x and
        // spoil the notes compared there.
        if (!server.FindObjects("x").empty()) return;
        const HOBJECT object = Make(Body("x", {}));
        Probe::s_Notes.push_back("set up");
        // The creator still has to set the object up, so clients don't count it as ready until the
        // frame has gone on to AllObjectsCreated.
        EXPECT_FALSE(server.IsReadyOnClients(object));
    };
    engine->RunFrame();
    EXPECT_EQ(TakeNotes(), (Notes{"shell update", "x pre", "x initial", "set up", "x all"}));
    EXPECT_TRUE(server.IsReadyOnClients(server.FindObjects("x").front()));

    // Made between two frames, the object gets AllObjectsCreated at the start of the next frame,
    // before the shell's update. One made within the shell's update gets it after that update.
    Make(Body("outside", {}));  // by the test itself
    engine->RunFrame();
    EXPECT_EQ(TakeNotes(), (Notes{"outside pre", "outside initial", "outside all", "shell update"}));
}

TEST_F(ObjectLife, UpdatesWhatIsDueAndEndsWhatWasRemoved) {
    const HOBJECT a = Make(Body("a", {})), b = Make(Body("b", {})), c = Make(Body("c", {}));
    for (const HOBJECT object : {a, b, c}) server.SetNextUpdate(object, 1.0f / 60);
    Probe::s_Reaction = [&](Probe& probe, EngineMessage message, void*) {
        if (probe.name != "a" || message != EngineMessage::Update) return;
        // b is due in this very frame but comes after a. Once removed it gets no update, and its
        // handle leads to null at once, even while the frame is still running.
        server.RemoveObject(b);
        server.SetNextUpdate(c, 0.00001f);  // in the next frame at the earliest
        // Longer than one default frame and shorter than two, so a skips the second frame and is
        // updated again in the third.
        server.SetNextUpdate(a, 0.02f);
        EXPECT_EQ(server.ObjectOf(b), nullptr);
    };
    TakeNotes();
    for (int i = 0; i < 3; ++i) engine->RunFrame();
    EXPECT_EQ(TakeNotes(), (Notes{"a all", "b all", "c all", "shell update", "a update", "b ends", "shell update",
                                  "c update", "shell update", "a update"}));
    EXPECT_TRUE(server.FindObjects("b").empty());
}

// FrameTime within an update tells how long the object has waited since it asked, without the time
// it was inactive or had asked for nothing.
TEST_F(ObjectLife, FrameTimeLeavesOutWhatTheObjectDidNotWaitFor) {
    const HOBJECT object = Make(Body("a", {}));
    std::vector<float> times;
    Probe::s_Reaction = [&](Probe&, EngineMessage message, void*) {
        if (message == EngineMessage::Update) times.push_back(server.FrameTime(object));
    };
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) engine->RunFrame(0.1f);
    };
    server.SetNextUpdate(object, 0.5f);
    run(2);
    server.SetActive(object, false);
    // The 0.5 s run out during these frames, but an inactive object gets no update.
    run(10);
    EXPECT_TRUE(times.empty());
    server.SetActive(object, true);
    run(1);  // it has been due for long
    run(7);  // and waits for nothing
    server.SetNextUpdate(object, 0.2f);
    run(2);
    ASSERT_EQ(times.size(), 2u);
    // Two frames before the pause and one after it make 0.3 s; the ten inactive frames would have
    // made it 1.3 s.
    EXPECT_NEAR(times[0], 0.3f, 1e-4f);
    // Counted from the second SetNextUpdate: two frames of 0.1 s. The seven idle frames before it
    // are left out.
    EXPECT_NEAR(times[1], 0.2f, 1e-4f);
    EXPECT_FLOAT_EQ(server.FrameTime(object), 0.1f);
}

TEST_F(ObjectLife, NothingIsLeftInTheNextMatch) {
    shell.onEnter = [&](HCLIENT) { return server.CreateObject(&kProbeClass, Body("player", {})); };
    const HCLIENT client = engine->AddClient("x");
    const BaseClass* const player = engine->EnterWorld(client);
    ASSERT_EQ(server.ClientObject(client), player);
    const HOBJECT handle = player->m_hObject;
    // Set so that the next match can show that it doesn't inherit it: TimeScale must be empty
    // there.
    server.SetTimeScale(0.5f);
    TakeNotes();

    engine.reset();
    // When the engine goes, a client first leaves the world, then its object is destroyed, and
    // last the client itself is removed.
    EXPECT_EQ(TakeNotes(), (Notes{"shell exit", "player ends", "shell removes"}));
    EXPECT_EQ(server.ObjectOf(handle), nullptr);  // also between the matches
    engine = std::make_unique<HeadlessEngine>(ModuleLink{kProbeClasses, &shell});
    EXPECT_EQ(server.ObjectOf(handle), nullptr);
    EXPECT_EQ(server.ClientObject(client), nullptr);
    EXPECT_EQ(server.TimeScale(), std::nullopt);
    EXPECT_EQ(server.GameTime(), 0);
}

TEST_F(ObjectLife, DroppedClientLeavesOnceAfterTheCall) {
    const HCLIENT client = engine->AddClient("x");
    engine->EnterWorld(client);
    shell.onUpdate = [&] {
        const bool wasConnected = engine->IsConnected(client);
        server.DropClient(client);
        server.DropClient(client);
        // Dropping a client takes effect after the shell's call has returned, so nothing changes
        // within it. The second call in the same frame adds no second exit, and in the next frame
        // the client is already gone.
        EXPECT_EQ(engine->IsConnected(client), wasConnected);
    };
    TakeNotes();
    engine->RunFrame();
    engine->RunFrame();
    EXPECT_EQ(TakeNotes(), (Notes{"shell update", "shell exit", "shell removes", "shell update"}));
}

TEST_F(ObjectLife, KeepsWhatWasSentInOrder) {
    engine->sent.isOn = true;
    const HCLIENT client = engine->AddClient("x");
    const HOBJECT object = Make(Body("a", {}));
    const auto message = [](std::uint32_t number) {
        MessageWriter writer;
        writer.WriteBits(number, 16);
        return writer;
    };
    server.SendToClient(message(1), client, Delivery::Guaranteed);
    // An empty client handle reaches nobody, so number 2 isn't recorded and number 3 lands at
    // index 1.
    server.SendToClient(message(2), {}, Delivery::Guaranteed);  // nobody
    server.SendToAllClients(message(3), Delivery::Unreliable);
    server.SetCreationMessage(object, message(4));
    // The later creation message replaces the earlier one. It is recorded when the next frame
    // runs, not at the call, so 5 is the one that arrives.
    server.SetCreationMessage(object, message(5));

    ASSERT_EQ(engine->sent.messages.size(), 2u);
    EXPECT_EQ(engine->sent.messages[0].client, client);
    EXPECT_EQ(engine->sent.messages[1].Reader().ReadBits(16), 3u);
    EXPECT_TRUE(engine->sent.creationMessages.empty());
    engine->RunFrame();
    ASSERT_EQ(engine->sent.creationMessages.size(), 1u);
    EXPECT_EQ(engine->sent.creationMessages[0].Reader().ReadBits(16), 5u);
}

TEST_F(ObjectLife, TellsModelsOfTheKeysTheyReach) {
    host::ModelData model;
    model.animations = {{"Idle", 500, {1, 2, 3}, {}}, {"Walk", 1000, {40, 90, 40}, {{"Left", 0}, {"Right", 600}}}};
    engine->SetModel("Soldier", model);
    ObjectCreateInfo info = Body("a", {});
    // Model names match without case, so "SOLDIER" finds the data set for "Soldier". No data was
    // set for "other", and creating the object must cope with that.
    info.childModels = {"SOLDIER", "other"};
    const HOBJECT object = Make(info);
    std::vector<std::string> keys;
    Probe::s_Reaction = [&](Probe&, EngineMessage message, void* data) {
        if (message != EngineMessage::ModelKeys) return;
        for (const std::string& key : *static_cast<std::vector<std::string>*>(data)) keys.push_back(key);
    };
    ILTModel& models = *server.Model();
    const int walk = models.FindAnimation(object, "walk");
    ASSERT_EQ(walk, 1);
    models.Play(object, ILTModel::kMainTracker, walk, true, 2);
    // Each frame moves the animation by 100 ms * 2 = 200 ms, so ten frames make 2000 ms, two
    // rounds of 1000. The key at 0 is told at the start and again at both wraps, the key at 600
    // once a round: five keys, ending at time 0.
    for (int i = 0; i < 10; ++i) engine->RunFrame(0.1f);  // two rounds at double speed

    EXPECT_EQ(keys, (Notes{"Left", "Right", "Left", "Right", "Left"}));
    EXPECT_EQ(models.NowPlaying(object, ILTModel::kMainTracker).time, 0u);
    models.Play(object, ILTModel::kMainTracker, 0, false, 1);
    for (int i = 0; i < 10; ++i) engine->RunFrame(0.1f);
    // Without looping the time stops at the animation's length: ten frames at normal speed would
    // make 1000 ms, but Idle lasts 500.
    EXPECT_EQ(models.NowPlaying(object, ILTModel::kMainTracker).time, 500u);  // it has ended
    EXPECT_EQ(models.NowPlaying(object, 3).animation, -1);

    keys.clear();
    models.Play(object, ILTModel::kMainTracker, walk, true, 3e38f);  // as fast as a client may say
    for (int i = 0; i < 10; ++i) engine->RunFrame(0.1f);
    // At this rate one frame would cover an immense number of rounds. The keys told must stay
    // bounded: 40 in ten frames is 4 a frame, which is two rounds of two keys.
    EXPECT_LE(keys.size(), 40u);
    models.SetRate(object, ILTModel::kMainTracker, 3e38f);
    // There is nothing to compare here: the frame just has to come to an end with a rate near the
    // largest float, set while the animation plays.
    engine->RunFrame(0.1f);
}

}  // namespace
