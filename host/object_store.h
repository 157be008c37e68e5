// The life of objects: creation, names, updates when they are due, and the end.
#pragma once

#include "host/game_object.h"
#include "host/module_calls.h"

#include <functional>
#include <map>
#include <memory>
#include <span>

namespace host {

class Bodies;

class ObjectStore {
public:
    ObjectStore(const MatchClock& clock, ModuleCalls& calls, Bodies& bodies)
        : m_Clock(clock), m_Calls(calls), m_Bodies(bodies) {}

    std::function<const ModelData*(const ObjectCreateInfo&)> findModel;

    GameObject* Find(HOBJECT handle) const;  ///< null when it is gone
    HOBJECT NewHandle();                     ///< a number that names no object

    BaseClass* Create(const ClassDef* objectClass, ObjectCreateInfo info, float origin, const LTVector& dims = {});
    /// An object of the engine's own: the level's fixed geometry.
    GameObject& CreateWithoutClass(ObjectType type, std::uint32_t flags);
    void Complete(GameObject& object);  ///< AllObjectsCreated, unless it had it
    void CompleteAll();
    void Remove(GameObject& object);

    std::vector<HOBJECT> Named(std::string_view name) const;
    std::vector<HOBJECT> All() const;

    void SetNextUpdate(GameObject& object, float seconds);
    void SetActive(GameObject& object, bool active);
    float OwnFrameTime(const GameObject& object) const;
    void RunUpdates();

    /// The objects that were removed are destroyed, and the clients know all others.
    void EndFrame();
    bool IsReadyOnClients(const GameObject& object) const { return object.handle.id < m_nKnownBelow; }
    void Clear();  ///< the end of the world

private:
    struct Living {
        double due;
        GameObject* object;
    };

    GameObject& Add();
    void CountTime(GameObject& object);
    void DestroyRemoved();

    const MatchClock& m_Clock;
    ModuleCalls& m_Calls;
    Bodies& m_Bodies;
    std::vector<std::unique_ptr<GameObject>> m_ByNumber;
    std::vector<Living> m_Living;  ///< in order of creation; removed ones until the end of the frame
    std::map<std::string, std::vector<HOBJECT>, std::less<>> m_ByName;
    std::vector<HOBJECT> m_New, m_Due;
    std::vector<HOBJECT> m_Removed;
    std::uint32_t m_nKnownBelow = 0;
    HOBJECT m_hUpdating;
    float m_fUpdateSeconds = 0;
};

}  // namespace host
