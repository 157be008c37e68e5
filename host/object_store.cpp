/*
 * Keeps objects under handles that aren't given out twice, since the list by number only grows.
 * Create takes an object through construction, PreCreate and InitialUpdate, and CompleteAll sends
 * AllObjectsCreated later. RunUpdates wakes those that are due. The end has two steps: Remove
 * marks an object and takes it out of names and bodies, while EndFrame destroys the instance and
 * frees the record. Until then references to a removed object stay valid, though Find no longer
 * answers it.
 */
#include "host/object_store.h"

#include "host/bodies.h"

#include <new>
#include <utility>

namespace host {

namespace {

constexpr double kNotDue = std::numeric_limits<double>::infinity();
constexpr double kTolerance = 0.0001;  // seconds: without it rounding would cost a frame

constexpr std::uint32_t kFirstHandle = 1001;  // clients have lower ones, so that a mix-up shows

}  // namespace

GameObject* ObjectStore::Find(HOBJECT handle) const {
    // Unsigned on purpose: handle 1001 gives index 0, while a lower one such as 5 wraps round to a
    // huge number and fails the test of the size.
    const std::uint32_t index = handle.id - kFirstHandle;
    GameObject* const object = index < m_ByNumber.size() ? m_ByNumber[index].get() : nullptr;
    return object && !object->removed ? object : nullptr;
}

HOBJECT ObjectStore::NewHandle() {
    constexpr std::size_t usualHandles = 1 << 16;  // of many matches in turn: the list doesn't grow in the midst of one
    if (m_ByNumber.empty()) m_ByNumber.reserve(usualHandles);
    m_ByNumber.emplace_back();
    return {kFirstHandle + static_cast<std::uint32_t>(m_ByNumber.size() - 1)};
}

GameObject& ObjectStore::Add() {
    const HOBJECT handle = NewHandle();
    GameObject& object = *(m_ByNumber.back() = std::make_unique<GameObject>());
    object.handle = handle;
    // The object's index in m_Living, by which its due time is found. EndFrame must renumber it
    // whenever it closes gaps.
    object.place = m_Living.size();
    m_Living.push_back({kNotDue, &object});
    return object;
}

GameObject& ObjectStore::CreateWithoutClass(ObjectType type, std::uint32_t flags) {
    GameObject& object = Add();
    object.type = type;
    object.flags[0] = flags;
    object.complete = true;
    return object;
}

BaseClass* ObjectStore::Create(const ClassDef* objectClass, ObjectCreateInfo info, float origin, const LTVector& dims) {
    if (!objectClass || !objectClass->construct) return nullptr;
    void* const storage = ::operator new(std::max<std::size_t>(objectClass->objectSize, sizeof(BaseClass)));
    BaseClass* const instance = objectClass->construct(storage);
    if (!instance) {
        ::operator delete(storage);
        return nullptr;
    }
    // The record lies on the heap, so this reference holds even if the module creates more objects
    // in the calls below and the list grows.
    GameObject& object = Add();
    const HOBJECT handle = object.handle;
    object.objectClass = info.objectClass = objectClass;
    object.storage = storage;
    object.instance = instance;
    instance->m_hObject = handle;
    m_New.push_back(handle);

    // The module may change info in this call, which is why its fields are copied only afterwards.
    // An object removed here leaves before it has entered names or bodies.
    instance->EngineMessageFn(EngineMessage::PreCreate, &info, origin);
    if (!Find(handle)) return nullptr;
    object.name = info.name;
    if (!object.name.empty()) m_ByName[object.name].push_back(handle);
    object.type = info.objectType;
    object.flags[0] = info.flags;
    object.flags[1] = info.flags2;
    object.containerCode = info.containerCode;
    object.position = info.position;
    object.rotation = info.rotation;
    object.scale = info.scale;
    object.dims = dims;
    if (findModel) object.model = findModel(info);
    if (object.type == ObjectType::Model) object.trackers.emplace_back();
    m_Bodies.Add(object);
    SetNextUpdate(object, info.nextUpdate);

    instance->EngineMessageFn(EngineMessage::InitialUpdate, nullptr, origin);
    return Find(handle) ? instance : nullptr;
}

void ObjectStore::Complete(GameObject& object) {
    // Marked before the call, so that a nested Complete doesn't send the message a second time.
    if (!std::exchange(object.complete, true)) {
        object.instance->EngineMessageFn(EngineMessage::AllObjectsCreated, nullptr, 0);
    }
}

void ObjectStore::CompleteAll() {
    for (std::size_t i = 0; i < m_New.size(); ++i) {  // more may follow
        if (GameObject* const object = Find(m_New[i])) Complete(*object);
    }
    m_New.clear();
}

void ObjectStore::Remove(GameObject& object) {
    object.removed = true;
    // Keeps RunUpdates from collecting it while its entry stays in m_Living until the end of the
    // frame.
    m_Living[object.place].due = kNotDue;
    if (const auto named = m_ByName.find(object.name); named != m_ByName.end()) {
        std::erase(named->second, object.handle);
        if (named->second.empty()) m_ByName.erase(named);
    }
    m_Bodies.Remove(object);
    m_Removed.push_back(object.handle);
}

std::vector<HOBJECT> ObjectStore::Named(std::string_view name) const {
    const auto found = m_ByName.find(name);
    return found != m_ByName.end() ? found->second : std::vector<HOBJECT>{};
}

std::vector<HOBJECT> ObjectStore::All() const {
    std::vector<HOBJECT> all;
    for (const Living& living : m_Living) {
        if (!living.object->removed && living.object->instance) all.push_back(living.object->handle);
    }
    return all;
}

// Adds up the time in which an object is active and has an update due. Due from 10.0, switched off
// at 10.4, on again at 12.0 and updated at 12.3, it has counted 0.7 seconds. Must be called after
// each change of either condition; a call without a change does nothing.
void ObjectStore::CountTime(GameObject& object) {
    const bool counts = object.active && m_Living[object.place].due != kNotDue;
    if (counts == object.counts) return;
    if (counts) {
        object.countsSince = m_Clock.now;
    } else {
        object.counted += m_Clock.now - object.countsSince;
    }
    object.counts = counts;
}

// Zero or less means no update. The least wait is twice the tolerance, because RunUpdates takes
// whatever is due within one tolerance from now and would otherwise take a very short wait at
// once.
void ObjectStore::SetNextUpdate(GameObject& object, float seconds) {
    // Never in this frame, however short the time is.
    m_Living[object.place].due = seconds > 0 ? m_Clock.now + std::max<double>(seconds, 2 * kTolerance) : kNotDue;
    CountTime(object);
}

void ObjectStore::SetActive(GameObject& object, bool active) {
    object.active = active;
    // Wakes the bodies that rest on this one, as Bodies::IsAtRest compares the number.
    ++object.bodyChanges;
    CountTime(object);
}

float ObjectStore::OwnFrameTime(const GameObject& object) const {
    return object.handle == m_hUpdating ? m_fUpdateSeconds : m_Clock.frameSeconds;
}

// Handles are collected first, since an update may create, remove or postpone others. Each is
// therefore checked again before its turn, and objects created meanwhile wait for a later frame.
void ObjectStore::RunUpdates() {
    const double now = m_Clock.now + kTolerance;
    m_Due.clear();
    for (const Living& living : m_Living) {
        if (living.due <= now && living.object->active) m_Due.push_back(living.object->handle);
    }
    for (std::size_t i = 0; i < m_Due.size(); ++i) {
        GameObject* const object = Find(m_Due[i]);
        if (!object || !object->active || m_Living[object->place].due > now) continue;  // another one has changed it
        // Before the next line, because this closes the count of time that is read there. It also
        // means that an object which doesn't ask for another update while it runs gets none.
        SetNextUpdate(*object, 0);
        m_fUpdateSeconds = static_cast<float>(std::exchange(object->counted, 0));
        m_hUpdating = object->handle;
        m_Calls.Run([&] { object->instance->EngineMessageFn(EngineMessage::Update, nullptr, 0); });
        m_hUpdating = {};
    }
}

void ObjectStore::DestroyRemoved() {
    for (std::size_t i = 0; i < m_Removed.size(); ++i) {  // a destructor may remove others
        GameObject& object = *m_ByNumber[m_Removed[i].id - kFirstHandle];
        // Taken out before the destructor runs, so that an entry met again is skipped. That
        // happens after Clear, which leaves m_Removed for the next EndFrame to walk once more.
        BaseClass* const instance = std::exchange(object.instance, nullptr);
        if (!instance) continue;
        object.objectClass->destruct(instance);
        ::operator delete(object.storage);
    }
}

void ObjectStore::EndFrame() {
    // Objects made up to now count as known to the clients; one created in the next frame gets a
    // higher handle and has to wait for that frame's end.
    m_nKnownBelow = kFirstHandle + static_cast<std::uint32_t>(m_ByNumber.size());
    if (m_Removed.empty()) return;
    DestroyRemoved();
    // The order counts: the test reads the removed mark from the records, which are freed only two
    // steps further down.
    std::erase_if(m_Living, [](const Living& living) { return living.object->removed; });
    for (std::size_t i = 0; i < m_Living.size(); ++i) m_Living[i].object->place = i;
    for (const HOBJECT handle : m_Removed) m_ByNumber[handle.id - kFirstHandle].reset();
    m_Removed.clear();
}

// Destroys the instances at once but keeps the records, so lookups by handle still work on them
// until EndFrame frees them.
void ObjectStore::Clear() {
    for (std::size_t i = 0; i < m_Living.size(); ++i) {
        if (!m_Living[i].object->removed) Remove(*m_Living[i].object);
    }
    m_New.clear();
    DestroyRemoved();
}

}  // namespace host
