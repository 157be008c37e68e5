/*
 * Hands out mission objects from one pool per kind and keeps the clients informed. The host table
 * gives each kind its class and looks. GetCreateKingsObject takes a free object or makes one,
 * gives it a new id and puts it on the pending list; the next Update switches it on and announces
 * it, so the caller can set it up in between. Objects taken back are parked and stay in their pool
 * until Shutdown. Init has to run before anything can be handed out, as it makes the pools.
 */
#include "modes/kings/objects/object_manager.h"

#include "data/host_tables.h"
#include "engine/host_table.h"
#include "protocol/kings.h"
#include "protocol/kings_choice.h"
#include "protocol/read_request.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::uint32_t kRequestDelay = 500;  // ms
constexpr float kFirstUpdate = 0.1f;          // seconds

}  // namespace

// ---- The table

void KingsCreateDataManager::Load() {
    m_Records.clear();
    const HostTable* const table = g_pServer->GetHostTable(kKingsObjectTable);
    if (!table) PrintLog(PrintLevel::Error, "There is no host table %d: missions have no objects", kKingsObjectTable);
    // The row number is the kind. A row with an unknown class is logged but still gets its record,
    // otherwise all later kinds would shift by one. Without a table there are no records, so no
    // pools, and every request for an object gives null.
    for (int kind = 0; table && kind < table->GetRowCount(); ++kind) {
        const HostRow row = table->GetRowAt(kind);
        KingsCreateRecord& record = m_Records.emplace_back();
        record.m_ClassName = row.Text("class_name");
        if (!g_pServer->FindClass(record.m_ClassName))
            PrintLog(PrintLevel::Error, "Host table %d, row %d: there is no class \"%s\"", kKingsObjectTable, kind,
                     record.m_ClassName);
        record.m_nTableValue = row.Int("value");
        ObjectCreateInfo& info = record.m_Info;
        info.objectType = ObjectType::Model;
        info.flags = static_cast<std::uint32_t>(row.Int("flags_1"));
        info.flags2 = static_cast<std::uint32_t>(row.Int("flags_2"));
        info.scale = {row.Real("scale_x"), row.Real("scale_y"), row.Real("scale_z")};
        info.modelFile = row.Text("file_1");
        info.childModels = {row.Text("file_2")};
        info.skins = {row.Text("skin_1"), row.Text("skin_2")};
        info.renderStyles = {row.Text("render_style_1"), row.Text("render_style_2")};
    }
}

const KingsCreateDataManager::KingsCreateRecord* KingsCreateDataManager::GetRecord(int kind) const {
    return kind >= 0 && kind < GetCount() ? &m_Records[static_cast<std::size_t>(kind)] : nullptr;
}

// ---- The course of a match

KingsServerObjectManager::~KingsServerObjectManager() { Shutdown(); }

void KingsServerObjectManager::Init() {
    // The old objects have to go first: their pools are numbered by the rows of the table that
    // Load is about to replace.
    Shutdown();
    m_CreateData.Load();
    m_Pools.resize(static_cast<std::size_t>(m_CreateData.GetCount()));
    m_nNextId = 0;
}

void KingsServerObjectManager::Shutdown() {
    m_Objects.clear();
    m_Pending.clear();
    m_Requests.clear();
    // The exchange empties m_Pools before the first object is shut down, so nothing can be handed
    // out or added to a pool during the loop. Free objects are shut down and removed as well as
    // those in use.
    for (const std::vector<Pooled>& pool : std::exchange(m_Pools, {})) {
        for (const Pooled& entry : pool) {
            if (auto* const object = static_cast<CKingsServerObjectBase*>(g_pServer->ObjectOf(entry.m_hObject)))
                object->Shutdown();
            g_pServer->RemoveObject(entry.m_hObject);
        }
    }
}

// Pending objects come first, so a requested repeat never goes out before the first announcement.
void KingsServerObjectManager::Update() {
    AnnouncePending();
    ServeRequests();
}

// ---- Look-up

CKingsServerObjectBase* KingsServerObjectManager::FindObject(int objectId) const {
    // The map holds handles, not pointers, so an object that the engine no longer has gives null.
    // The cast needs no check, because MakeObject lets only this class into the pools.
    const auto object = m_Objects.find(objectId);
    return object == m_Objects.end() ? nullptr
                                     : static_cast<CKingsServerObjectBase*>(g_pServer->ObjectOf(object->second));
}

CKingsServerObjectBase* KingsServerObjectManager::FindObjectByHandle(HOBJECT object) const {
    const auto found = std::ranges::find(m_Objects, object, &std::pair<const int, HOBJECT>::second);
    return found == m_Objects.end() ? nullptr : FindObject(found->first);
}

// The action may remove objects, even the current one, or create new ones, so no iterator is kept
// across the call. With ids 3, 5 and 8, if the action on 5 removes 5 and 8, the search for the
// next id above 5 finds the end. Objects created on the way get ids from the old m_nNextId on and
// are left out, so the loop can't chase its own additions.
template <class Action>
void KingsServerObjectManager::ForEachObject(Action act) const {
    const int end = m_nNextId;
    for (auto next = m_Objects.begin(); next != m_Objects.end() && next->first < end;) {
        const int id = next->first;
        if (CKingsServerObjectBase* const object = FindObject(id)) act(*object);
        next = m_Objects.upper_bound(id);
    }
}

// ---- Handing out

CKingsServerObjectBase* KingsServerObjectManager::GetCreateKingsObject(int kind) {
    // The object may have been used before and keeps the members of its class as they were;
    // whoever asks for it has to set them again.
    CKingsServerObjectBase* const object = Allocate(kind);
    if (!object) return nullptr;
    object->m_nKind = kind;
    // Ids aren't used twice until the next Init, so a late message about a removed object can't
    // hit the one that now uses its place in the pool.
    object->m_nObjectId = m_nNextId++;
    object->m_pManager = this;
    object->SetPosition({});
    m_Objects[object->m_nObjectId] = object->m_hObject;
    m_Pending.push_back(object->m_nObjectId);
    return object;
}

// Takes the first free object that the engine still has, and makes a new one only if there is
// none. Pools therefore grow to the largest number in use at one time.
CKingsServerObjectBase* KingsServerObjectManager::Allocate(int kind) {
    if (kind < 0 || kind >= static_cast<int>(m_Pools.size())) return nullptr;
    std::vector<Pooled>& pool = m_Pools[static_cast<std::size_t>(kind)];
    for (Pooled& entry : pool) {
        if (entry.m_bInUse) continue;
        if (auto* const object = static_cast<CKingsServerObjectBase*>(g_pServer->ObjectOf(entry.m_hObject))) {
            entry.m_bInUse = true;
            return object;
        }
    }
    CKingsServerObjectBase* const object = MakeObject(kind);
    if (object) pool.push_back({.m_hObject = object->m_hObject, .m_bInUse = true});
    return object;
}

// The kind must be valid, as the record is used without a check. Allocate sees to that: there are
// as many pools as records.
CKingsServerObjectBase* KingsServerObjectManager::MakeObject(int kind) {
    const KingsCreateDataManager::KingsCreateRecord& record = *m_CreateData.GetRecord(kind);
    const ClassDef* const objectClass = g_pServer->FindClass(record.m_ClassName);
    BaseClass* const made = objectClass ? g_pServer->CreateObject(objectClass, record.m_Info) : nullptr;
    auto* const object = dynamic_cast<CKingsServerObjectBase*>(made);
    if (object) {
        object->m_vScale = record.m_Info.scale;
        object->m_nTableValue = record.m_nTableValue;
    } else if (made) {
        g_pServer->RemoveObject(made->m_hObject);  // the table names a class of something else
    }
    return object;
}

// ---- Taking back

void KingsServerObjectManager::Park(const CKingsServerObjectBase& object) const {
    // Takes the object out of sight and out of the way at once. The flags come back in
    // AnnouncePending, when it is used again.
    object.SetPosition(kInvalidVector);
    g_pCommon->SetFlags(object.m_hObject, FlagWord::Main, 0, kFlagVisible | kFlagSolid);
}

// Frees the entry in the pool and stops the updates. The pool is found by m_nKind, so that must
// not change while the object is handed out.
void KingsServerObjectManager::Release(const CKingsServerObjectBase& object) {
    for (Pooled& entry : m_Pools[static_cast<std::size_t>(object.m_nKind)])
        if (entry.m_hObject == object.m_hObject) entry.m_bInUse = false;
    g_pServer->SetActive(object.m_hObject, false);
    g_pServer->SetNextUpdate(object.m_hObject, 0);
}

void KingsServerObjectManager::RemoveObject(CKingsServerObjectBase* object) {
    // An object that was taken back already keeps its old id, but the id is no longer in the map,
    // so removing it twice does nothing.
    if (!object || FindObject(object->m_nObjectId) != object) return;
    m_Objects.erase(object->m_nObjectId);
    // An object removed before the next Update is never announced. Clients that know it hear
    // nothing from here; the caller has to tell them.
    std::erase(m_Pending, object->m_nObjectId);
    Park(*object);
    Release(*object);
}

void KingsServerObjectManager::RemoveAllObjects() {
    m_Pending.clear();
    ForEachObject([this](CKingsServerObjectBase& object) {
        Park(object);
        SendToClient(
            Pack(MSG_SC_KINGS_OBJECT_DESTROY,
                 GAMEPROTO_SC_KINGS_OBJECT_REMOVE{
                     .m_hObject = object.m_hObject, .m_nObjectId = object.m_nObjectId, .m_nKind = object.m_nKind}),
            {});
        // Reset runs while the object still counts as in use, so it can't be handed out again
        // before its state is cleared.
        object.Reset();
        Release(object);
    });
    // Only now, because ForEachObject finds its objects through this map.
    m_Objects.clear();
}

// ---- What the clients know

void KingsServerObjectManager::AnnounceObject(CKingsServerObjectBase& object, HCLIENT client) const {
    GAMEPROTO_SC_KINGS_OBJECT_ADD notice{
        .m_hObject = object.m_hObject, .m_nObjectId = object.m_nObjectId, .m_nKind = object.m_nKind};
    LTRotation rotation;
    // Place and direction are read when the notice is sent, so a client who logs in late gets the
    // present ones.
    g_pServer->GetPosition(object.m_hObject, notice.m_vPosition);
    g_pServer->GetRotation(object.m_hObject, rotation);
    notice.m_vDirection = GetRotationForward(rotation);
    SendToClient(Pack(MSG_SC_KINGS_OBJECT_CREATE, notice), client);
    // Comes after the general notice, so that the object's own message is about something the
    // client has been told of.
    object.OnAnnounced(client);
}

void KingsServerObjectManager::AnnouncePending() {
    // Announcing may create further objects. They go into the emptied list and wait for the next
    // Update, and this loop isn't disturbed.
    for (const int id : std::exchange(m_Pending, {})) {
        CKingsServerObjectBase* const object = FindObject(id);
        if (!object) continue;
        const ObjectCreateInfo& info = m_CreateData.GetRecord(object->m_nKind)->m_Info;
        // Puts back what Park has taken away. The flags serve as their own mask, so bits that the
        // table doesn't name stay as they are.
        g_pCommon->SetFlags(object->m_hObject, FlagWord::Main, info.flags, info.flags);
        g_pCommon->SetFlags(object->m_hObject, FlagWord::Second, info.flags2, info.flags2);
        g_pServer->SetActive(object->m_hObject, true);
        g_pServer->SetNextUpdate(object->m_hObject, kFirstUpdate);
        AnnounceObject(*object, {});
    }
}

void KingsServerObjectManager::ServeRequests() {
    const std::uint32_t now = g_pServer->Milliseconds();
    // Requests are added in order of time, so the first one younger than 500 ms ends those that
    // are due. The unsigned difference survives a wrap of the clock: asked at 4294967196 and
    // looked at when the clock shows 400, a request is 500 ms old and due.
    const auto waiting = std::ranges::find_if(
        m_Requests, [=](const ReqObjectData& request) { return now - request.m_nTime < kRequestDelay; });
    // Copied and erased before anything is sent, so that the list can change while objects are
    // announced.
    const std::vector<ReqObjectData> due(m_Requests.begin(), waiting);
    m_Requests.erase(m_Requests.begin(), waiting);
    for (const ReqObjectData& request : due) {
        if (CKingsServerObjectBase* const object = FindObject(request.m_nObjectId))
            AnnounceObject(*object, request.m_hClient);
    }
}

/// One that waits already is enough, however often the client asks.
void KingsServerObjectManager::OnCreateRequest(HCLIENT client, int objectId) {
    const bool isWaiting = std::ranges::any_of(m_Requests, [=](const ReqObjectData& request) {
        return request.m_hClient == client && request.m_nObjectId == objectId;
    });
    // Requests for unknown ids are dropped at once. An object that goes during the delay is left
    // out later, in ServeRequests.
    if (!isWaiting && FindObject(objectId))
        m_Requests.push_back({.m_nTime = g_pServer->Milliseconds(), .m_nObjectId = objectId, .m_hClient = client});
}

// ---- Clients

void KingsServerObjectManager::OnClientMessage(HCLIENT client, MessageReader message) {
    // A copy reads the number, so the original still starts at it when it goes to the objects,
    // each of which reads it for itself.
    MessageReader body = message;
    if (body.ReadBits(16) == MSG_CS_KINGS_OBJECT_CREATE_REQ)
        if (const auto request = ReadRequest<GAMEPROTO_CS_KINGS_OBJECT_ADD_REQ>(body))
            OnCreateRequest(client, request->m_nObject);
    ForEachObject([&](CKingsServerObjectBase& object) { object.OnClientMessage(client, message); });
}

/// He is told what stands; of new objects he hears with all others.
void KingsServerObjectManager::OnClientLogIn(HCLIENT client) {
    ForEachObject([&](CKingsServerObjectBase& object) {
        // AnnouncePending will tell all clients of the pending ones; without this test the new
        // client would hear of them twice.
        if (std::ranges::count(m_Pending, object.m_nObjectId) == 0) AnnounceObject(object, client);
    });
}

void KingsServerObjectManager::OnClientLogOut(HCLIENT client, std::uint8_t player) {
    // Otherwise the answers would still be sent to a client who has gone.
    std::erase_if(m_Requests, [=](const ReqObjectData& request) { return request.m_hClient == client; });
    ForEachObject([&](CKingsServerObjectBase& object) { object.OnClientLogOut(client, player); });
}
