// Hands out the objects of the missions, and tells the clients of them.
#pragma once

#include "engine/object.h"
#include "modes/kings/objects/object_base.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

/// The rows of the table of objects, ready to make objects of them.
class KingsCreateDataManager {
public:
    struct KingsCreateRecord {
        ObjectCreateInfo m_Info;
        std::string m_ClassName;
        int m_nTableValue = 0;
    };

    void Load();
    int GetCount() const { return static_cast<int>(m_Records.size()); }
    const KingsCreateRecord* GetRecord(int kind) const;  ///< null for an unknown kind

private:
    std::vector<KingsCreateRecord> m_Records;
};

class KingsServerObjectManager {
public:
    KingsServerObjectManager() = default;
    KingsServerObjectManager(const KingsServerObjectManager&) = delete;
    KingsServerObjectManager& operator=(const KingsServerObjectManager&) = delete;
    ~KingsServerObjectManager();

    void Init();      ///< reads the table: all kinds without an object, and ids begin at 0
    void Shutdown();  ///< all objects leave the world. Init makes it ready again
    void Update();    ///< tells the clients of new objects

    /// At the origin, to be placed and set up in the same frame. Null for an unknown kind.
    CKingsServerObjectBase* GetCreateKingsObject(int kind);
    /// The same for a kind whose class is known: null also when the table names another class.
    template <class Object>
    Object* Create(int kind) {
        CKingsServerObjectBase* const object = GetCreateKingsObject(kind);
        if (auto* const wanted = dynamic_cast<Object*>(object)) return wanted;
        if (object) RemoveObject(object);
        return nullptr;
    }
    void RemoveObject(CKingsServerObjectBase* object);  ///< tells nobody
    void RemoveAllObjects();
    // Null unless it is handed out.
    CKingsServerObjectBase* FindObject(int objectId) const;
    CKingsServerObjectBase* FindObjectByHandle(HOBJECT object) const;
    const std::map<int, HOBJECT>& GetObjects() const { return m_Objects; }

    void OnClientMessage(HCLIENT client, MessageReader message);  ///< from its number on, and so for the objects
    void OnClientLogIn(HCLIENT client);
    void OnClientLogOut(HCLIENT client, std::uint8_t player);

private:
    struct Pooled {
        HOBJECT m_hObject;
        bool m_bInUse = false;
    };
    struct ReqObjectData {
        std::uint32_t m_nTime = 0;  ///< when it came, ms
        int m_nObjectId = -1;
        HCLIENT m_hClient;
    };

    /// An object may come or go inside the call. New ones aren't visited.
    template <class Action>
    void ForEachObject(Action act) const;

    CKingsServerObjectBase* Allocate(int kind);
    CKingsServerObjectBase* MakeObject(int kind);
    void Park(const CKingsServerObjectBase& object) const;
    void Release(const CKingsServerObjectBase& object);
    void AnnounceObject(CKingsServerObjectBase& object, HCLIENT client) const;  ///< null: to all
    void AnnouncePending();
    void ServeRequests();
    void OnCreateRequest(HCLIENT client, int objectId);

    KingsCreateDataManager m_CreateData;
    std::vector<std::vector<Pooled>> m_Pools;  ///< by kind
    std::map<int, HOBJECT> m_Objects;          ///< handed out, by id
    std::vector<int> m_Pending;                ///< ids of those that no client knows yet
    std::vector<ReqObjectData> m_Requests;
    int m_nNextId = 0;
};

/// Null as well without a manager.
template <class Object>
Object* CreateMissionObject(KingsServerObjectManager* manager, int kind) {
    return manager ? manager->Create<Object>(kind) : nullptr;
}

/// Those handed out of a kind whose class is known. None without a manager.
template <class Object>
std::vector<Object*> GetMissionObjects(const KingsServerObjectManager* manager, int kind) {
    std::vector<Object*> objects;
    if (!manager) return objects;
    for (const auto& [id, handle] : manager->GetObjects()) {
        auto* const object = dynamic_cast<Object*>(manager->FindObject(id));
        if (object && object->m_nKind == kind) objects.push_back(object);
    }
    return objects;
}
