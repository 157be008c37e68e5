// A match without the module: objects that do what a test tells them, and a shell that notes its calls.
#pragma once

#include "host/headless_engine.h"
#include "host/server_interface.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

// Notes each engine message and then passes it to the test's reaction. Both the log and the
// reaction are static because the engine constructs the objects itself, so a test has no instance
// to prepare beforehand.
struct Probe : BaseClass {
    using Reaction = std::function<void(Probe&, EngineMessage, void* data)>;
    static inline std::vector<std::string> s_Notes;  ///< "name message", in order
    static inline Reaction s_Reaction;

    // Shows when the object is really destroyed. The reaction isn't called here, so a test can see
    // the end but not act on it.
    ~Probe() override { s_Notes.push_back(name + " ends"); }

    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        // A message without an entry makes at() throw std::out_of_range, so a new EngineMessage
        // that reaches a Probe needs a line here. An empty text leaves just the object's name in
        // the notes.
        static const std::map<EngineMessage, const char*> names = {
            {EngineMessage::PreCreate, " pre"},       {EngineMessage::InitialUpdate, " initial"},
            {EngineMessage::Update, " update"},       {EngineMessage::AllObjectsCreated, " all"},
            {EngineMessage::ModelKeys, " keys"},      {EngineMessage::Touch, " touch"},
            {EngineMessage::PublishToSpectators, ""}, {EngineMessage::Save, ""}};
        // PreCreate is the message that carries the create info. The name must be taken before the
        // note is built, or the note would be " pre" instead of "a pre".
        if (message == EngineMessage::PreCreate) name = static_cast<ObjectCreateInfo*>(data)->name;
        s_Notes.push_back(name + names.at(message));
        // Comes after the note, so whatever the reaction causes, such as another object's
        // messages, follows this message in the log.
        if (s_Reaction) s_Reaction(*this, message, data);
        return BaseClass::EngineMessageFn(message, data, value);
    }

    std::string name;
};

// Construction happens in storage that the caller provides, of at least objectSize bytes. destruct
// therefore runs just the destructor, which is virtual and so reaches ~Probe, and leaves the
// memory to its owner.
inline const ClassDef kProbeClass{
    .name = "Probe",
    .construct = [](void* storage) -> BaseClass* { return new (storage) Probe; },
    .destruct = [](BaseClass* object) { object->~BaseClass(); },
    .objectSize = sizeof(Probe),
};
inline const ClassDef* const kProbeClasses[] = {&kProbeClass};

/// What a test doesn't need does nothing.
struct ProbeShell : IServerShell {
    std::function<void()> onStarting, onStarted, onUpdate;
    std::function<BaseClass*(HCLIENT)> onEnter;

    const char* GetInterfaceClassName() override { return "ProbeShell"; }
    StartResult OnServerInitialized(std::uint8_t, bool, bool, bool) override { return StartResult::Ok; }
    StartResult StartTablePublisher() override { return StartResult::Ok; }
    StartResult StartTablePublisherEx() override { return StartResult::Ok; }
    void OnServerTerm() override { Probe::s_Notes.push_back("shell term"); }
    std::uint32_t ServerAppMessageFn(MessageReader) override { return 0; }
    void OnAddClient(HCLIENT) override {}
    void OnRemoveClient(HCLIENT) override { Probe::s_Notes.push_back("shell removes"); }
    void OnWorldStarting() override { Note("shell starting", onStarting); }
    void OnWorldStarted() override { Note("shell started", onStarted); }
    // Without a hook the client enters with no object. Entering writes no note of its own, unlike
    // leaving.
    BaseClass* OnClientEnterWorld(HCLIENT client) override { return onEnter ? onEnter(client) : nullptr; }
    void OnClientExitWorld(HCLIENT, std::uint8_t) override { Probe::s_Notes.push_back("shell exit"); }
    void Update(float) override { Note("shell update", onUpdate); }
    void OnClientMessage(HCLIENT, MessageReader) override {}
    void SRand(std::uint32_t) override {}
    void ComputeTableDigests(std::span<std::byte, 2560>, std::uint8_t, int) override {}
    bool IsMatchOver() override { return false; }
    void ConsolePrint(std::string_view) override {}
    void SpectatingServerMessageFn(MessageReader) override {}

private:
    // Notes the call before running the hook, so what the hook causes comes after it in the log.
    static void Note(const char* what, const std::function<void()>& reaction) {
        Probe::s_Notes.push_back(what);
        if (reaction) reaction();
    }
};

class EngineTest : public testing::Test {
protected:
    using Notes = std::vector<std::string>;

    // The log and the reaction are static and outlast a test; an old reaction would use references
    // to locals that are gone. The body runs after the members are initialised, so notes written
    // while the engine starts are dropped too.
    EngineTest() { Probe::s_Notes.clear(), Probe::s_Reaction = nullptr; }

    // The size is set after CreateObject has returned, so the object handles PreCreate and
    // InitialUpdate without it. If creation fails, the handle is empty.
    HOBJECT Make(const ObjectCreateInfo& info, const LTVector& dims = {}) {
        const BaseClass* const object = server.CreateObject(&kProbeClass, info);
        if (!object) return {};
        server.Physics()->SetDims(object->m_hObject, dims);
        return object->m_hObject;
    }
    // Leaves objectClass unset, since Make hands the class to CreateObject itself.
    static ObjectCreateInfo Body(const char* name, const LTVector& position, std::uint32_t flags = kFlagSolid) {
        ObjectCreateInfo info;
        info.name = name;
        info.objectType = ObjectType::Model;
        info.position = position;
        info.flags = flags;
        return info;
    }
    // Clears the notes of the start, so a test sees just what comes later. A failed ASSERT here
    // leaves this function but not the test that called it.
    void StartLevel(host::Level level) {
        engine->SetLevel("level", std::move(level));
        ASSERT_TRUE(engine->LoadWorld("Level") && engine->StartWorld());
        Probe::s_Notes.clear();
    }
    LTVector PositionOf(HOBJECT object) {
        LTVector position;
        EXPECT_TRUE(server.GetPosition(object, position));
        return position;
    }
    static Notes TakeNotes() { return std::exchange(Probe::s_Notes, {}); }

    // Must be declared before the engine, which keeps a pointer to it: members are destroyed in
    // reverse order, and the engine still calls the shell while it ends.
    ProbeShell shell;
    std::unique_ptr<HeadlessEngine> engine = std::make_unique<HeadlessEngine>(ModuleLink{kProbeClasses, &shell});
    // Stays usable without an engine: a test may reset the engine, make a new one and go on with
    // this reference.
    ILTServer& server = TheServer();
};
