/*
 * Turns zone objects of the level into containers and records their numbers and neighbours in two
 * managers, one for respawn zones and one for dodge zones. Each object reads its properties at
 * PreCreate and registers at AllObjectsCreated. Later the managers translate the containers around
 * an object into a zone number, and that number into neighbours. Both are static and outlive the
 * objects, so entries stay until Clear is called.
 */
#include "ai/level/zones.h"

#include "ai/manager/object_manager.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/container.h"

#include <string>

namespace {

constexpr PropertyDef kRespawnProperties[] = {
    LongInt("Index"),          LongInt("NearIndex1", -1), LongInt("NearIndex2", -1),
    LongInt("NearIndex3", -1), LongInt("NearIndex4", -1),
};

constexpr PropertyDef kDodgeProperties[] = {
    LongInt("ZoneIndex", -1),  // 0 to 18
    LongInt("NearZoneIndex0", -1), LongInt("NearZoneIndex1", -1), LongInt("NearZoneIndex2", -1),
    LongInt("NearZoneIndex3", -1), LongInt("NearZoneIndex4", -1), LongInt("NearZoneIndex5", -1),
    LongInt("NearZoneIndex6", -1), LongInt("NearZoneIndex7", -1), LongInt("NearZoneIndex8", -1),
    LongInt("NearZoneIndex9", -1), Bool("IsHaveDodgePoint"),
};

// Appends a rising number to the property name, one for each place in the array. "NearIndex" from
// 1 with four places reads NearIndex1 to NearIndex4, so the array size must fit the property
// table.
template <std::size_t kCount>
void ReadNumbered(const ObjectCreateInfo& info, const std::string& property, int first, std::array<int, kCount>& out) {
    for (int& value : out) info.Read(property + std::to_string(first++), value);
}

}  // namespace

class ActiveRespawnPoint : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            MakeContainer(info, kContainerRespawnZone);
            info.Read("Index", m_nIndex);
            ReadNumbered(info, "NearIndex", 1, m_NearZones);
        } else if (message == EngineMessage::AllObjectsCreated) {
            // There is no check of the number here: a negative one is registered like any other.
            CActiveRespawnZoneMgr::GetInstance().Register(m_hObject, m_nIndex, m_NearZones);
        }
        return answer;
    }

private:
    int m_nIndex = 0;
    std::array<int, 4> m_NearZones{};
};
REGISTER_CLASS(ActiveRespawnPoint, kRespawnProperties);

class AIDodgeZone : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            MakeContainer(info, kContainerDodgeZone);
            info.Read("ZoneIndex", m_nIndex);
            ReadNumbered(info, "NearZoneIndex", 0, m_NearZones);
            info.Read("IsHaveDodgePoint", m_bHasDodgePoint);
        } else if (message == EngineMessage::AllObjectsCreated && m_nIndex >= 0) {
            // A zone that is left at the default of -1 stays out of both managers.
            Register();
        }
        return answer;
    }

private:
    void Register() const {
        CSubAIDodgeZoneMgr::GetInstance().Register(m_hObject, m_nIndex, m_NearZones);
        // The zone itself is already registered at this point. Without the object manager just its
        // dodge point is left out.
        if (!g_pAIServerObjectManager) return;
        LTVector position;
        g_pServer->GetPosition(m_hObject, position);
        g_pAIServerObjectManager->SetDodgeZonePoint(m_nIndex, position, m_bHasDodgePoint);
    }

    int m_nIndex = -1;
    std::array<int, 10> m_NearZones{};
    bool m_bHasDodgePoint = false;
};
REGISTER_CLASS(AIDodgeZone, kDodgeProperties);

CActiveRespawnZoneMgr& CActiveRespawnZoneMgr::GetInstance() {
    static CActiveRespawnZoneMgr manager;
    return manager;
}

void CActiveRespawnZoneMgr::Clear() { *this = {}; }

// Several objects may form one zone. If two of them carry the number 3, both handles lead to 3,
// but there is one list of neighbours, that of the later object, and GetZoneCount counts them
// once.
void CActiveRespawnZoneMgr::Register(HOBJECT object, int zone, const std::array<int, 4>& nearZones) {
    m_Zones[object] = zone;
    m_NearZones[zone] = nearZones;
}

void CActiveRespawnZoneMgr::GetNearIndices(int zone, std::array<int, 4>& out) const {
    if (const auto found = m_NearZones.find(zone); found != m_NearZones.end()) out = found->second;
}

// The order of the containers decides, not that of the zones.
int CActiveRespawnZoneMgr::FindZoneIndex(const std::array<HOBJECT, 5>& containers) const {
    for (const HOBJECT container : containers)
        if (const auto zone = m_Zones.find(container); zone != m_Zones.end()) return zone->second;
    return -1;
}

CSubAIDodgeZoneMgr& CSubAIDodgeZoneMgr::GetInstance() {
    static CSubAIDodgeZoneMgr manager;
    return manager;
}

void CSubAIDodgeZoneMgr::Clear() { m_Zones.clear(); }

// Here the number is the key, so a later object with the same number replaces the earlier one,
// whose handle is then no longer found.
void CSubAIDodgeZoneMgr::Register(HOBJECT object, int zone, const std::array<int, 10>& nearZones) {
    m_Zones[zone] = {object, nearZones};
}

// The map is ordered by number, so a handle has to be searched for among all zones. The containers
// form the outer loop, so that the first known one wins even if a later one has a lower zone
// number.
int CSubAIDodgeZoneMgr::FindZoneIndex(const std::array<HOBJECT, 5>& containers) const {
    for (const HOBJECT container : containers)
        for (const auto& [index, zone] : m_Zones)
            if (zone.m_hObject == container) return index;
    return -1;
}

// Only sets marks and clears none, so calls for several zones add up. The zone itself is marked
// only if it is listed as its own neighbour.
void CSubAIDodgeZoneMgr::MarkNearZones(int zone, std::span<int> marks) const {
    const auto found = m_Zones.find(zone);
    if (found == m_Zones.end()) return;
    // Skips -1 and numbers beyond the marks: with 19 marks, 0 to 18 count.
    for (const int near : found->second.m_NearZones)
        if (near >= 0 && near < std::ssize(marks)) marks[static_cast<std::size_t>(near)] = 1;
}
