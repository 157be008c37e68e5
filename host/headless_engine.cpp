/*
 * Drives the module through its shell and keeps the levels, models, tables and clients of a match.
 * Calls to the shell go through calls.Run, and FinishCalls hangs on whatHasWaited to complete
 * objects and remove dropped clients. A world comes in two steps: LoadWorld puts the level into
 * m_NextLevel and its geometry into the bodies, then StartWorld creates the objects that have a
 * class. A client may be gone after the module has run, so his handle is looked up again instead
 * of keeping an iterator.
 */
#include "host/headless_engine.h"

#include "host/host_tables.h"
#include "host/server_interface.h"
#include "host/text_file.h"

#include <algorithm>
#include <utility>

using namespace host;

namespace {

constexpr std::uint32_t kLevelGeometryFlags = kFlagVisible | kFlagSolid;

// Makes the key under which levels and models are stored and found, so both sides must use it:
// "Worlds\Dust.DAT" becomes "worlds/dust.dat". Only the letters A to Z are lowered.
std::string PlainName(std::string_view file) {
    std::string name(file);
    for (char& letter : name) {
        if (letter == '\\') letter = '/';
        if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
    }
    return name;
}

}  // namespace

HeadlessEngine::HeadlessEngine(const ModuleLink& module)
    : objects(clock, calls, bodies),
      bodies(clock, calls, objects),
      animations(clock, calls, objects),
      m_Module(module) {
    // The keys are views of the names in the class definitions, which must outlive the engine. Of
    // two classes with the same name, the first one stays.
    for (const ClassDef* const one : module.classes) m_ClassesByName.emplace(one->name, one);
    calls.whatHasWaited = [this] { FinishCalls(); };
    objects.findModel = [this](const ObjectCreateInfo& info) { return ModelFor(info); };
    m_SharedBlocks.onFailure = [this](std::string_view why) { Report(PrintLevel::Error, why); };
    // An empty level still gets a world object, so the bodies have one before the first LoadWorld
    // and after each EndWorld.
    CreateWorldObject({});
    SetEngineBehindServer(this);
}

// Goes backwards through the match: players leave the world, clients are removed, the module ends,
// the last objects go. The engine stays behind the server interface until all that is done.
HeadlessEngine::~HeadlessEngine() {
    EndWorld();
    while (!m_Clients.empty()) RemoveClient(m_Clients.begin()->first);
    // m_bStarted is set only when there is a shell, so none has to be checked for here.
    if (m_bStarted) calls.Run([&] { m_Module.shell->OnServerTerm(); });
    objects.Clear();
    SetEngineBehindServer(nullptr);
}

void HeadlessEngine::SetLevel(std::string_view name, Level level) { m_Levels[PlainName(name)] = std::move(level); }
void HeadlessEngine::SetModel(std::string_view name, ModelData model) { m_Models[PlainName(name)] = std::move(model); }

void HeadlessEngine::Report(PrintLevel level, std::string_view text) const {
    if (onPrint) onPrint(level, text);
}

void HeadlessEngine::FinishCalls() {
    objects.CompleteAll();
    while (!m_Dropped.empty()) {
        // The list is taken out before the loop, because removing a client runs the module, which
        // may cause more to be dropped. Those land in the emptied list and get the next round.
        for (const HCLIENT client : std::exchange(m_Dropped, {})) RemoveClient(client);
        objects.CompleteAll();
    }
}

// Answers nothing both for a file that isn't there and for one that can't be parsed; only the
// second is reported.
std::optional<ModelData> HeadlessEngine::ReadModel(const std::string& file) const {
    try {
        if (const auto found = m_Files.ReadDescription(file)) return ParseModel(found->text, found->file);
    } catch (const TextFileError& error) {
        Report(PrintLevel::Error, error.what());
    }
    return {};
}

// The first child model goes before the model file. A failed read is kept as an empty entry, so
// the file is tried and its error reported just once. Entries of a std::map don't move, so the
// pointer stays good while other models are added.
const ModelData* HeadlessEngine::ModelFor(const ObjectCreateInfo& info) {
    const std::string& file = info.childModels.empty() ? info.modelFile : info.childModels.front();
    if (file.empty()) return nullptr;
    const auto [model, isNew] = m_Models.try_emplace(PlainName(file));
    if (isNew) calls.RunOutside([&] { model->second = ReadModel(file); });
    return model->second ? &*model->second : nullptr;
}

void HeadlessEngine::CreateWorldObject(const Level& level) {
    bodies.SetLevel(level, objects.CreateWithoutClass(ObjectType::WorldModel, kLevelGeometryFlags).handle);
}

bool HeadlessEngine::LoadTables() {
    if (m_TableFolder.empty()) return true;
    try {
        // merge keeps what is already there, so a table given with SetTable wins over a file with
        // the same number. When reading throws, m_Tables is still unchanged.
        m_Tables.merge(ReadHostTables(m_TableFolder));
        return true;
    } catch (const std::exception& error) {
        Report(PrintLevel::Error, error.what());
        return false;
    }
}

StartResult HeadlessEngine::Start(std::uint8_t gameType, bool isServer, bool loadTables, bool keepGameType) {
    StartResult result = StartResult::InterfaceMissing;
    if (!m_Module.shell) return result;
    // Set before the call, so that the destructor calls OnServerTerm even if the module answers
    // with a failure.
    m_bStarted = true;
    calls.Run([&] { result = m_Module.shell->OnServerInitialized(gameType, isServer, loadTables, keepGameType); });
    return result;
}

bool HeadlessEngine::LoadWorld(std::string_view file) {
    // The old world ends before the new file is looked at. After a failed load there is an empty
    // world, and StartWorld answers false.
    EndWorld();
    try {
        if (const auto known = m_Levels.find(PlainName(file)); known != m_Levels.end()) {
            // A copy, so that the same level can be loaded again.
            m_NextLevel = known->second;
        } else if (const auto found = m_Files.ReadDescription(file)) {
            m_NextLevel = ParseLevel(found->text, found->file, m_Module.classes);
        } else {
            Report(PrintLevel::Error, "There is no level " + std::string(file));
            return false;
        }
    } catch (const TextFileError& error) {
        Report(PrintLevel::Error, error.what());
        return false;
    }
    for (const std::string& warning : m_NextLevel->warnings) Report(PrintLevel::Debug, warning);
    // EndWorld has left an empty world object, which must go before the level's own is made.
    objects.Clear();
    CreateWorldObject(*m_NextLevel);
    return true;
}

bool HeadlessEngine::StartWorld() {
    if (!m_NextLevel) return false;
    // Takes the level out, so a second StartWorld needs another LoadWorld, and nothing the module
    // does meanwhile can change the list being walked.
    const Level level = *std::exchange(m_NextLevel, {});
    calls.Run([&] {
        if (m_Module.shell) m_Module.shell->OnWorldStarting();
        for (const LevelObject& object : level.objects) {
            objects.Create(object.info.objectClass, object.info, kCreatedFromLevel, object.dims);
        }
        if (m_Module.shell) m_Module.shell->OnWorldStarted();
        // Comes after the whole level exists and OnWorldStarted has run, so objects can find each
        // other when they are completed.
        objects.CompleteAll();
    });
    return true;
}

// Clients stay connected and can enter the next world. A level that was loaded but not started is
// forgotten.
void HeadlessEngine::EndWorld() {
    // Collected first, because LeaveWorld runs the module and m_Clients may lose entries during
    // it.
    std::vector<HCLIENT> inWorld;
    for (const auto& [handle, client] : m_Clients) {
        if (client.isInWorld) inWorld.push_back(handle);
    }
    for (const HCLIENT client : inWorld) LeaveWorld(client);
    objects.Clear();
    m_Attachments.clear();
    m_NextLevel.reset();
    CreateWorldObject({});
}

void HeadlessEngine::RunFrame(float seconds) {
    calls.Run([] {});  // what was done from outside is finished first
    // Time moves on before the module's Update, so everything in this frame sees the same new
    // time.
    clock.now += seconds;
    clock.frameSeconds = seconds;
    ++clock.frame;
    if (m_Module.shell) calls.Run([&] { m_Module.shell->Update(seconds); });
    bodies.RunFrame();
    animations.RunFrame();
    objects.RunUpdates();
    sent.EndFrame([this](HOBJECT object) { return objects.Find(object); });
    objects.EndFrame();
}

HCLIENT HeadlessEngine::AddClient(std::string_view name) {
    // Numbers begin at 1 and aren't used again, so an old handle can't mean a newcomer.
    const HCLIENT client{++m_nLastClient};
    m_Clients[client].name = name;
    if (m_Module.shell) calls.Run([&] { m_Module.shell->OnAddClient(client); });
    return client;
}

// Answers null for an unknown client, one already in the world, or a missing shell. It is also
// null when the module makes no object, but then the client still counts as being in the world.
BaseClass* HeadlessEngine::EnterWorld(HCLIENT client) {
    const auto found = m_Clients.find(client);
    if (found == m_Clients.end() || found->second.isInWorld || !m_Module.shell) return nullptr;
    found->second.isInWorld = true;
    calls.Run([&] {
        const BaseClass* const object = m_Module.shell->OnClientEnterWorld(client);
        if (object) SetClientObject(client, object->m_hObject);
    });
    // Looked up anew, since the client may have been removed during the call and the first
    // iterator would dangle.
    const auto entered = m_Clients.find(client);
    const GameObject* const object = entered != m_Clients.end() ? objects.Find(entered->second.object) : nullptr;
    return object ? object->instance : nullptr;
}

void HeadlessEngine::LeaveWorld(HCLIENT client, std::uint8_t reason) {
    const auto found = m_Clients.find(client);
    // The flag is cleared before the module hears of it, so leaving again from within the call
    // does nothing. Only EnterWorld sets it, and that needs a shell.
    if (found == m_Clients.end() || !std::exchange(found->second.isInWorld, false)) return;
    calls.Run([&] { m_Module.shell->OnClientExitWorld(client, reason); });
    SetClientObject(client, {});
}

void HeadlessEngine::RemoveClient(HCLIENT client, std::uint8_t reason) {
    LeaveWorld(client, reason);
    // Covers an unknown client as well as one who was removed while leaving. The entry is erased
    // only after OnRemoveClient, so the module can still ask about him there.
    if (!m_Clients.contains(client)) return;
    if (m_Module.shell) calls.Run([&] { m_Module.shell->OnRemoveClient(client); });
    m_Clients.erase(client);
}

void HeadlessEngine::ReceiveFromClient(HCLIENT client, MessageReader message) {
    message.Rewind();
    if (!m_Clients.contains(client) || !m_Module.shell) return;
    if (onClientMessage) onClientMessage(client, message);
    calls.Run([&] { m_Module.shell->OnClientMessage(client, message); });
}

void HeadlessEngine::SetPing(HCLIENT client, float milliseconds) {
    if (const auto found = m_Clients.find(client); found != m_Clients.end()) found->second.ping = milliseconds;
}

HOBJECT HeadlessEngine::ObjectOf(HCLIENT client) const {
    const auto found = m_Clients.find(client);
    return found == m_Clients.end() ? HOBJECT{} : found->second.object;
}

// Moves the isClient mark along with the player. The old object loses it before the new one gets
// it, so setting the same object twice leaves it marked.
void HeadlessEngine::SetClientObject(HCLIENT client, HOBJECT object) {
    const auto found = m_Clients.find(client);
    if (found == m_Clients.end()) return;
    if (GameObject* const old = objects.Find(found->second.object)) old->isClient = false;
    found->second.object = object;
    if (GameObject* const now = objects.Find(object)) now->isClient = true;
}

std::uint32_t HeadlessEngine::ReceiveFromServerApp(MessageReader message) {
    message.Rewind();
    std::uint32_t answer = 0;
    if (m_Module.shell) calls.Run([&] { answer = m_Module.shell->ServerAppMessageFn(message); });
    return answer;
}

void HeadlessEngine::ReceiveFromSpectators(MessageReader message) {
    message.Rewind();
    if (m_Module.shell) calls.Run([&] { m_Module.shell->SpectatingServerMessageFn(message); });
}

HOBJECT HeadlessEngine::ParentOf(HOBJECT attached) const {
    for (const Attachment& attachment : m_Attachments) {
        // An attachment counts only while both of its ends exist; entries with a missing end are
        // passed over.
        if (attachment.child == attached && objects.Find(attached) && objects.Find(attachment.parent)) {
            return attachment.parent;
        }
    }
    return {};
}
