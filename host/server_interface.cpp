/*
 * Passes the module's calls on to whichever engine is current. One permanent ServerInterface hands
 * out its parts for common, physics, model and sound calls, and all of them reach the match
 * through Engine(), which looks at s_pEngine anew on each call. Object handles are resolved per
 * call as well, mostly through Of and Get, so a handle whose object is gone gives an empty answer
 * or no effect instead of a failure. Messages to objects are delivered at once, while those to
 * clients, spectators and the server application are collected in the engine's sent list.
 */
#include "host/server_interface.h"

#include "engine/rotation.h"
#include "host/headless_engine.h"

using namespace host;
using vectors::Box;

namespace {

// Not owned here: SetEngineBehindServer puts an engine in or takes it out, and nothing in this
// code deletes it. Null means that no match runs.
HeadlessEngine* s_pEngine = nullptr;

/// Answers the module's globals when no match runs.
HeadlessEngine& EngineWithoutMatch() {
    // Made once, when a global is first asked for without a match, and kept until the process
    // ends. Since it is never deleted, even calls made while the process shuts down still find it.
    static HeadlessEngine* const engine = [] {
        HeadlessEngine* const current = s_pEngine;
        auto* const made = new HeadlessEngine({});
        s_pEngine = current;
        return made;
    }();
    return *engine;
}

HeadlessEngine& Engine() { return s_pEngine ? *s_pEngine : EngineWithoutMatch(); }
GameObject* Find(HOBJECT object) { return Engine().objects.Find(object); }

/// What `read` answers for the object, or a value of nothing when it is gone.
template <class Read>
auto Of(HOBJECT handle, Read read) -> decltype(read(*Find(handle))) {
    // The value of nothing is the result type's default: 0, false, a null pointer, an empty string
    // or list. For a `read` that returns nothing it is void, so the setters use the same helper
    // and simply do nothing for a missing object. `read` has to return by value, as a reference
    // has no such default.
    GameObject* const object = Find(handle);
    return object ? read(*object) : decltype(read(*object))();
}

/// Copies a member of the object; false when it is gone.
template <class Value>
bool Get(HOBJECT handle, Value GameObject::*member, Value& out) {
    // When the object is gone, `out` keeps what the caller had in it.
    const GameObject* const object = Find(handle);
    if (object) out = object->*member;
    return object != nullptr;
}

class Common final : public ILTCommon {
    std::optional<ObjectType> TypeOf(HOBJECT object) override {
        // The optional tells a missing object apart from every real type.
        return Of(object, [](const GameObject& o) { return std::optional(o.type); });
    }
    std::uint32_t Flags(HOBJECT object, FlagWord word) override {
        return Of(object, [=](const GameObject& o) { return o.flags[static_cast<std::size_t>(word)]; });
    }
    void SetFlags(HOBJECT object, FlagWord word, std::uint32_t value, std::uint32_t mask) override {
        Of(object, [=](GameObject& o) {
            std::uint32_t& flags = o.flags[static_cast<std::size_t>(word)];
            // Only the bits in `mask` change. With flags 1100, value 0011 and mask 0110 the result
            // is 1010: the outer bits stay, the inner ones come from the value.
            flags = (flags & ~mask) | (value & mask);
            // Only the main word concerns the bodies. They are told after the new value is stored,
            // so that they find it in the object.
            if (word == FlagWord::Main) Engine().bodies.FlagsChanged(o);
        });
    }
    LTRotation EulerToRotation(float pitch, float yaw, float roll) override {
        return RotationFromAngles(pitch, yaw, roll);
    }
};

class Physics final : public ILTPhysics {
    // Without the first test, a null handle would count as the world whenever World() is null
    // itself.
    bool IsWorldObject(HOBJECT object) override { return object && object == Engine().bodies.World(); }
    bool GetDims(HOBJECT object, LTVector& out) override { return Get(object, &GameObject::dims, out); }
    void SetDims(HOBJECT object, const LTVector& halfExtents) override {
        // Dimensions and velocity are read straight from the object but changed through the
        // bodies, so that these take part in each change. Mass below is merely stored.
        Of(object, [&](GameObject& o) { Engine().bodies.SetDims(o, halfExtents); });
    }
    bool GetVelocity(HOBJECT object, LTVector& out) override { return Get(object, &GameObject::velocity, out); }
    void SetVelocity(HOBJECT object, const LTVector& velocity) override {
        Of(object, [&](GameObject& o) { Engine().bodies.SetVelocity(o, velocity); });
    }
    float Mass(HOBJECT object) override {
        return Of(object, [](const GameObject& o) { return o.mass; });
    }
    void SetMass(HOBJECT object, float mass) override {
        Of(object, [=](GameObject& o) { o.mass = mass; });
    }
    bool IsOnGround(HOBJECT object) override {
        // The world counts as ground too. StandsOn answers null for it, so true here together with
        // null there means that the object stands on the world itself.
        return Of(object, [](const GameObject& o) { return static_cast<bool>(Engine().bodies.GroundOf(o)); });
    }
    HOBJECT StandsOn(HOBJECT object) override {
        const HOBJECT ground = Of(object, [](const GameObject& o) { return Engine().bodies.GroundOf(o); });
        return IsWorldObject(ground) ? HOBJECT{} : ground;
    }
    bool IsPathBlocked(HOBJECT object, const LTVector& from, const LTVector& to) override {
        // For an object that is gone the answer is false, the same as for a free path.
        return Of(object, [&](const GameObject& o) { return Engine().bodies.IsPathBlocked(o, from, to); });
    }
    void SetStepHeight(float /*height*/) override {}  // bodies that climb are placed by the module
    // Belongs to the current engine's bodies, so a new engine doesn't take the force over.
    void SetGlobalForce(const LTVector& force) override { Engine().bodies.globalForce = force; }
};

class Model final : public ILTModel {
    static const ModelAnimation* Animation(HOBJECT object, int animation) {
        // The `host::` is needed: inside this class a plain FindAnimation means the method below,
        // which searches by name.
        return Of(object, [=](const GameObject& o) { return host::FindAnimation(o, animation); });
    }

    /// The place of a name in one of the model's lists. Letter case doesn't matter.
    template <class List, class NameOf>
    static int FindIn(HOBJECT object, List ModelData::*list, std::string_view name, NameOf nameOf) {
        const GameObject* const found = Find(object);
        // An object without a model gets the same answer as a name that isn't in the list.
        if (!found || !found->model) return -1;
        const auto same = [](char a, char b) {
            // std::tolower is defined only for EOF and the values of unsigned char, so a negative
            // char has to be converted first.
            return std::tolower(static_cast<unsigned char>(a)) == std::tolower(static_cast<unsigned char>(b));
        };
        const List& all = found->model->*list;
        for (std::size_t i = 0; i < all.size(); ++i) {
            // `nameOf` must return a view of the name inside the list; a view of a temporary
            // string would be dead by the next line.
            const std::string_view other = nameOf(all[i]);
            // Both ends are given, so the lengths have to agree as well: "run" finds "Run" but not
            // "Run2". Of several equal names the first one wins.
            if (std::equal(other.begin(), other.end(), name.begin(), name.end(), same)) return static_cast<int>(i);
        }
        return -1;
    }

    int FindAnimation(HOBJECT object, std::string_view name) override {
        return FindIn(object, &ModelData::animations, name,
                      [](const ModelAnimation& a) -> std::string_view { return a.name; });
    }
    std::optional<std::string> AnimationName(HOBJECT object, int animation) override {
        const ModelAnimation* const found = Animation(object, animation);
        return found ? std::optional(found->name) : std::nullopt;
    }
    std::uint32_t AnimationLength(HOBJECT object, int animation) override {
        const ModelAnimation* const found = Animation(object, animation);
        // Unlike AnimationName, this can't tell a missing animation from one of length 0.
        return found ? found->length : 0;
    }
    bool GetAnimationDims(HOBJECT object, int animation, LTVector& halfExtents) override {
        const ModelAnimation* const found = Animation(object, animation);
        // `halfExtents` is left as it was when there is no such animation.
        if (found) halfExtents = found->dims;
        return found != nullptr;
    }
    std::vector<std::uint32_t> KeyTimes(HOBJECT object, int animation, std::string_view key) override {
        std::vector<std::uint32_t> times;
        if (const ModelAnimation* const found = Animation(object, animation)) {
            for (const ModelKey& one : found->keys) {
                // Here letter case does matter, unlike in FindIn. A key that occurs several times
                // gives one time for each, in the order in which the model lists them.
                if (one.name == key) times.push_back(one.time);
            }
        }
        return times;
    }

    void AddTracker(HOBJECT object, std::uint8_t tracker, std::string_view /*weightSet*/) override {
        // The weight set is ignored; a tracker is known by its number alone.
        Of(object, [=](GameObject& o) { Engine().animations.AddTracker(o, tracker); });
    }
    void Play(HOBJECT object, std::uint8_t tracker, int animation, bool looping, float rate) override {
        Of(object, [=](GameObject& o) { Engine().animations.Play(o, tracker, animation, looping, rate); });
    }
    void SetRate(HOBJECT object, std::uint8_t tracker, float rate) override {
        Of(object, [=](GameObject& o) { Engine().animations.SetRate(o, tracker, rate); });
    }
    Playing NowPlaying(HOBJECT object, std::uint8_t tracker) override {
        return Of(object, [=](const GameObject& o) { return Engine().animations.NowPlaying(o, tracker); });
    }
    int FindSocket(HOBJECT object, std::string_view name) override {
        return FindIn(object, &ModelData::sockets, name,
                      [](const std::string& socket) -> std::string_view { return socket; });
    }
    int FindNode(HOBJECT object, std::string_view name) override {
        return FindIn(object, &ModelData::nodes, name,
                      [](const ModelNode& node) -> std::string_view { return node.name; });
    }
};

// Adds nothing to the interface's own behaviour, but gives SoundMgr() an object to point to.
class SoundMgr final : public ILTSoundMgr {};

}  // namespace

// Its overrides are private, so callers reach them through ILTServer. It owns the four parts,
// whose addresses therefore stay valid as long as it does. The state of a match is kept in the
// engine and not here.
class ServerInterface final : public ILTServer {
    // In this class the names Common, Physics, Model and SoundMgr mean these methods, which is why
    // the members at the end spell their types with a leading `::`.
    ILTCommon* Common() override { return &m_Common; }
    ILTPhysics* Physics() override { return &m_Physics; }
    ILTModel* Model() override { return &m_Model; }
    ILTSoundMgr* SoundMgr() override { return &m_SoundMgr; }

    // Objects.

    const ClassDef* FindClass(std::string_view name) override {
        const auto found = Engine().m_ClassesByName.find(name);
        return found != Engine().m_ClassesByName.end() ? found->second : nullptr;
    }
    const ClassDef* ClassOf(HOBJECT object) override {
        return Of(object, [](const GameObject& o) { return o.objectClass; });
    }
    bool IsKindOf(HOBJECT object, const ClassDef* objectClass) override {
        // Climbs from the object's own class through its parents, so the class itself counts as
        // its own kind. A missing object, or a null `objectClass`, ends the walk at null and gives
        // false.
        const ClassDef* own = ClassOf(object);
        while (own && own != objectClass) own = own->parent;
        return own != nullptr;
    }
    BaseClass* CreateObject(const ClassDef* objectClass, const ObjectCreateInfo& info) override {
        // Creation takes two calls: this one makes the object, and CompleteCreation finishes it by
        // its handle.
        return Engine().objects.Create(objectClass, info, kCreatedAtRunTime);
    }
    void CompleteCreation(HOBJECT object) override {
        Of(object, [](GameObject& o) { Engine().objects.Complete(o); });
    }
    void RemoveObject(HOBJECT object) override {
        Of(object, [](GameObject& o) {
            // An entry that has no instance is not removed through this call. SetPosition makes
            // the same test before it moves anything.
            if (o.instance) Engine().objects.Remove(o);
        });
    }
    BaseClass* ObjectOf(HOBJECT object) override {
        return Of(object, [](const GameObject& o) { return o.instance; });
    }
    std::string ObjectName(HOBJECT object) override {
        return Of(object, [](const GameObject& o) { return o.name; });
    }
    std::vector<HOBJECT> FindObjects(std::string_view name) override { return Engine().objects.Named(name); }
    bool IsReadyOnClients(HOBJECT object) override {
        return Of(object, [](const GameObject& o) { return Engine().objects.IsReadyOnClients(o); });
    }

    bool GetPosition(HOBJECT object, LTVector& out) override { return Get(object, &GameObject::position, out); }
    void SetPosition(HOBJECT object, const LTVector& position) override {
        Of(object, [&](GameObject& o) {
            if (o.instance) Engine().bodies.Place(o, position);
        });
    }
    bool GetRotation(HOBJECT object, LTRotation& out) override { return Get(object, &GameObject::rotation, out); }
    void SetRotation(HOBJECT object, const LTRotation& rotation) override {
        // Rotation and scale are only stored in the object, whereas a new position goes through
        // the bodies.
        Of(object, [&](GameObject& o) { o.rotation = rotation; });
    }
    bool GetScale(HOBJECT object, LTVector& out) override { return Get(object, &GameObject::scale, out); }
    void SetScale(HOBJECT object, const LTVector& scale) override {
        Of(object, [&](GameObject& o) { o.scale = scale; });
    }
    void SetColor(HOBJECT, float, float, float, float) override {}  // only the clients see it
    void SetActive(HOBJECT object, bool active) override {
        Of(object, [=](GameObject& o) { Engine().objects.SetActive(o, active); });
    }
    bool IsActive(HOBJECT object) override {
        return Of(object, [](const GameObject& o) { return o.active; });
    }

    HOBJECT Attach(HOBJECT parent, HOBJECT child, std::string_view /*socket*/, const LTVector& /*offset*/,
                   const LTRotation& /*rotation*/, bool /*customColors*/) override {
        // Both ends must exist and differ, otherwise the caller gets a null handle. Socket, offset
        // and rotation aren't kept, so an attachment is merely the record of a pair.
        if (parent == child || !Find(parent) || !Find(child)) return {};
        // The attachment has a handle of its own, and that is what Detach wants. Attaching the
        // same pair twice makes two records, and each is detached separately.
        Engine().m_Attachments.push_back({Engine().objects.NewHandle(), parent, child});
        return Engine().m_Attachments.back().handle;
    }
    void Detach(HOBJECT attachment) override {
        // An unknown handle matches no record and changes nothing.
        std::erase_if(Engine().m_Attachments, [=](const auto& one) { return one.handle == attachment; });
    }

    // Time.

    void SetNextUpdate(HOBJECT object, float seconds) override {
        Of(object, [=](GameObject& o) { Engine().objects.SetNextUpdate(o, seconds); });
    }
    float FrameTime() override { return Engine().clock.frameSeconds; }
    float FrameTime(HOBJECT object) override {
        return Of(object, [](const GameObject& o) { return Engine().objects.OwnFrameTime(o); });
    }
    // The factor is the same for every object, and 1 while none is set.
    float TimeFactor(HOBJECT /*object*/) override { return Engine().m_TimeScale.value_or(1.0f); }
    void SetTimeScale(std::optional<float> factor) override { Engine().m_TimeScale = factor; }
    // Empty when no factor is set, which TimeFactor doesn't tell apart from a factor of 1.
    std::optional<float> TimeScale() override { return Engine().m_TimeScale; }
    float GameTime() override { return static_cast<float>(Engine().clock.now); }
    std::uint32_t Milliseconds() override { return Engine().clock.Milliseconds(); }

    // Searches.

    std::vector<HOBJECT> ObjectsInSphere(const LTVector& centre, float radius, std::uint32_t mask) override {
        return Engine().bodies.InSphere(centre, radius, mask);
    }
    std::vector<HOBJECT> ObjectsInBox(const LTVector& corner, const LTVector& oppositeCorner) override {
        // The corners may come in either order, but a box needs its lowest corner first: (5, 0, 1)
        // and (2, 3, 4) become (2, 0, 1) and (5, 3, 4).
        return Engine().bodies.InBox(
            {vectors::Lowest(corner, oppositeCorner), vectors::Highest(corner, oppositeCorner)});
    }
    std::array<HOBJECT, 5> ContainersOf(HOBJECT object) override {
        return Of(object, [](const GameObject& o) { return Engine().bodies.ContainersOf(o); });
    }
    std::optional<CastHit> CastSegment(const LTVector& from, const LTVector& to, std::uint32_t flags,
                                       const ObjectFilter& stops) override {
        // The bodies want a start and a way to go, not two points.
        return Engine().bodies.Cast(from, to - from, flags, stops);
    }
    std::optional<CastHit> CastRay(const LTVector& from, const LTVector& direction, std::uint32_t flags,
                                   const ObjectFilter& stops) override {
        const float length = vectors::Length(direction);
        // Written this way round, the test also turns away a length that is NaN. Without it the
        // division below could be by 0.
        if (!(length > 0)) return {};
        const Box& world = Engine().bodies.WorldBounds();
        const LTVector middle = (world.minimum + world.maximum) * 0.5f;
        // Long enough to leave the world from anywhere: no point of the box is farther from the
        // start than the way to the middle plus half the diagonal, and here the whole diagonal is
        // added. In a world from -100 to 100 on each axis, a start in the middle gives about 346,
        // while the corners are about 173 away.
        const float reach = vectors::Length(from - middle) + vectors::Length(world.maximum - world.minimum);
        // Brings the direction to the length `reach`, whatever its own length: (0, 0, 2) with a
        // reach of 346 becomes (0, 0, 346).
        return Engine().bodies.Cast(from, direction * (reach / length), flags, stops);
    }
    void WorldBounds(LTVector& minimum, LTVector& maximum) override {
        minimum = Engine().bodies.WorldBounds().minimum;
        maximum = Engine().bodies.WorldBounds().maximum;
    }
    std::optional<std::uint32_t> OccluderNumber(std::string_view /*name*/) override { return {}; }
    std::uint32_t LightGroupId(std::string_view name) override {
        // This is the 32-bit FNV-1a hash, so a name has the same id in every run without a table
        // of names. Letter case counts. The product is meant to wrap around, which unsigned
        // numbers do.
        std::uint32_t id = 2166136261u;
        // Without the cast, a char that is negative would be widened with its sign and change the
        // upper 24 bits too.
        for (const char letter : name) id = (id ^ static_cast<unsigned char>(letter)) * 16777619u;
        return id;
    }

    // Messages.

    void SendToObject(MessageReader message, HOBJECT sender, HOBJECT receiver) override {
        // The reader is a copy, so the receiver starts at the beginning wherever the sender's own
        // reader stands.
        message.Rewind();
        // The receiver handles the message before this call returns, and may send others from
        // within it. Without a receiver the message is dropped.
        if (BaseClass* const object = ObjectOf(receiver)) object->ObjectMessageFn(sender, message);
    }
    void SendToClient(MessageReader message, HCLIENT client, Delivery delivery) override {
        // A message for a client that isn't connected is dropped without notice.
        if (Engine().IsConnected(client)) Engine().sent.Add(SentMessage::To::Client, message, client, delivery);
    }
    void SendToAllClients(MessageReader message, Delivery delivery) override {
        Engine().sent.Add(SentMessage::To::AllClients, message, {}, delivery);
    }
    void SendEffect(MessageReader message, const LTVector& position) override {
        // Effects are always sent unreliably; the position goes along because the receivers are
        // the clients near it.
        Engine().sent.Add(SentMessage::To::NearbyClients, message, {}, Delivery::Unreliable, position);
    }
    void SendToServerApp(MessageReader message) override { Engine().sent.Add(SentMessage::To::ServerApp, message); }
    void SetCreationMessage(HOBJECT object, MessageReader message) override {
        if (Find(object)) Engine().sent.AddCreation(object, message);
    }
    bool IsConnectedSpectatingServer() override { return Engine().m_bSpectators; }
    void SendToSpectatingServer(MessageReader message) override {
        if (Engine().m_bSpectators) Engine().sent.Add(SentMessage::To::Spectators, message);
    }
    void PublishObjectsToSpectators() override {
        for (const HOBJECT object : Engine().objects.All()) {
            // Each handle is looked up just before its call, so an object that has no instance by
            // then is passed over.
            if (BaseClass* const one = ObjectOf(object)) {
                one->EngineMessageFn(EngineMessage::PublishToSpectators, nullptr, 0);
            }
        }
    }

    // Clients.

    const HeadlessEngine::Client* ClientOf(HCLIENT client) {
        // The pointer leads into the engine's own map, so it is for use within a call and not for
        // keeping.
        const auto found = Engine().m_Clients.find(client);
        return found != Engine().m_Clients.end() ? &found->second : nullptr;
    }
    std::string ClientName(HCLIENT client) override {
        const auto* const found = ClientOf(client);
        return found ? found->name : std::string();
    }
    void SetClientObject(HCLIENT client, BaseClass* object) override {
        // A null object takes the client's present one away.
        Engine().SetClientObject(client, object ? object->m_hObject : HOBJECT{});
    }
    BaseClass* ClientObject(HCLIENT client) override {
        const auto* const found = ClientOf(client);
        return found ? ObjectOf(found->object) : nullptr;
    }
    std::optional<float> ClientPing(HCLIENT client) override {
        const auto* const found = ClientOf(client);
        // Empty for an unknown client, so that it can't be mistaken for a ping of 0.
        return found ? std::optional(found->ping) : std::nullopt;
    }
    void DropClient(HCLIENT client) override {
        std::vector<HCLIENT>& dropped = Engine().m_Dropped;
        // A client is noted once, however often the module asks. This call only adds him to the
        // list and doesn't end the connection itself, so he may still count as connected
        // afterwards.
        const bool isNew = std::find(dropped.begin(), dropped.end(), client) == dropped.end();
        if (isNew && Engine().IsConnected(client)) dropped.push_back(client);
    }

    // World, console, tables and files.

    bool LoadWorld(std::string_view file) override { return Engine().LoadWorld(file); }
    bool StartWorld() override { return Engine().StartWorld(); }
    void SetServerState(ServerState state, int value) override {
        // The callbacks for state and console are optional; without one the call has no effect.
        if (Engine().onServerState) Engine().onServerState(state, value);
    }
    bool IsServerModeFlagSet() override { return false; }
    void RunConsole(std::string_view command) override {
        if (Engine().onConsoleCommand) Engine().onConsoleCommand(command);
    }
    void Print(PrintLevel level, std::string_view text) override { Engine().Report(level, text); }

    bool LoadTables() override { return Engine().LoadTables(); }
    void ReleaseTables() override { Engine().m_Tables.clear(); }
    const HostTable* GetHostTable(int id) override {
        const auto found = Engine().m_Tables.find(id);
        // A table without rows is answered like a missing one, so callers who get a pointer can
        // rely on at least one row. The pointer is good until that table or all tables are
        // released.
        return found != Engine().m_Tables.end() && found->second.GetRowCount() > 0 ? &found->second : nullptr;
    }
    void ReleaseHostTable(int id) override { Engine().m_Tables.erase(id); }
    std::unique_ptr<DataStream> OpenDataFile(std::string_view path) override { return Engine().m_Files.Open(path); }
    std::optional<std::string> FileChecksum(std::string_view path) override { return Engine().m_Files.Checksum(path); }

    // Shared memory.

    std::span<std::byte> CreateSharedBlock(std::string_view name, std::size_t bytes) override {
        // Empty on failure or for 0 bytes. A block that exists already, here or in another
        // process, is taken as it is if it is large enough, so the span may be longer than asked
        // for and may hold data.
        return Engine().m_SharedBlocks.Create(name, bytes);
    }
    // Never makes a block, but one that is found is mapped and held from then on, just as after
    // CreateSharedBlock, until it is released.
    std::span<std::byte> FindSharedBlock(std::string_view name) override { return Engine().m_SharedBlocks.Find(name); }
    // Unmaps the memory, so spans handed out for this name must not be used afterwards. The block
    // itself goes away once nobody else holds it.
    void ReleaseSharedBlock(std::string_view name) override { Engine().m_SharedBlocks.Release(name); }
    // Can only be switched on; no call here switches it off again. The publisher makes no
    // difference.
    void SetSharedBlockOn(bool /*publisher*/) override { Engine().m_bSharedBlockOn = true; }
    bool IsSharedBlockOn() override { return Engine().m_bSharedBlockOn; }
    void SetTableMappingOn() override { Engine().m_bTableMappingOn = true; }
    bool IsTableMappingOn() override { return Engine().m_bTableMappingOn; }

    ::Common m_Common;
    ::Physics m_Physics;
    ::Model m_Model;
    ::SoundMgr m_SoundMgr;
};

ILTServer& TheServer() {
    // Made on the first call and never deleted, so the reference may be kept for as long as the
    // process runs.
    static ILTServer& server = *new ServerInterface;
    return server;
}

// Takes effect with the next call of Engine(). The engine isn't taken over, so its owner has to
// pass null or another engine before destroying it.
void SetEngineBehindServer(HeadlessEngine* engine) { s_pEngine = engine; }
