// The dodge zones of a level, between which monsters on walls wander.

#include "ai/kinds.h"
#include "ai/manager/object_manager.h"
#include "ai/manager/spawn_work.h"
#include "ai/server_object.h"
#include "character/character_mgr.h"
#include "nav/nav_mesh_manager.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/random.h"

namespace {

constexpr int kHuntChance = 30;  // of 101

/// The other registered zones; -1 when there is none.
int DrawZone(AIServerObject& monster) {
    // Callers must have checked m_pOwnerManager. The list is the same one CollectSafestZones
    // fills, so ChooseZone calls this only once it has finished with that list.
    const int own = monster.FindDodgeZone();
    std::vector<int>& zones = monster.m_vecRegionCandidates;
    zones.clear();
    for (int zone = 0; zone < std::ssize(monster.m_pOwnerManager->m_pWork->m_aDodgeZones); ++zone)
        if (zone != own && monster.m_pOwnerManager->GetDodgeZonePoint(zone)) zones.push_back(zone);
    return zones.empty() ? -1 : zones[static_cast<std::size_t>(GetRandomInt(0, static_cast<int>(zones.size()) - 1))];
}

/// Those in which it is least dangerous.
void CollectSafestZones(AIServerObject& monster) {
    std::vector<int>& safest = monster.m_vecRegionCandidates;
    safest.clear();
    const auto& zones = monster.m_pOwnerManager->m_pWork->m_aDodgeZones;
    // The starting 0 is never compared, since an empty list accepts the first registered zone.
    // Weights 5, 3, 3, 7 give zone 0, then zone 1 alone, then 1 and 2; the last is passed over.
    for (int lowest = 0, zone = 0; zone < std::ssize(zones); ++zone) {
        const AISpawnWork::DodgeZone& entry = zones[static_cast<std::size_t>(zone)];
        if (!entry.registered || (!safest.empty() && entry.weight > lowest)) continue;
        if (entry.weight < lowest) safest.clear();
        lowest = entry.weight;
        safest.push_back(zone);
    }
}

}  // namespace

int AIServerObject::ChooseZone() {
    if (m_nSearchFlag != NavMeshManager::kWallMesh || !m_bWallNavi || !m_pOwnerManager) return -1;
    CollectSafestZones(*this);
    const int own = FindDodgeZone();
    int chosen = -1;
    float farthest = -1;
    // Among the safest zones, the one with the largest distance to any single player wins:
    // distances of 10 and 90 beat 60 and 70.
    for (const int zone : m_vecRegionCandidates) {
        if (zone == own) continue;
        const LTVector& place = *m_pOwnerManager->GetDodgeZonePoint(zone);
        for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
            CCharacter* const player = g_pCharacterMgr->GetCharacter(slot);
            // An empty slot gives -1, which can't beat the starting -1. With no players, or only
            // its own zone on the list, the choice falls to DrawZone.
            const float distance = player ? VectorDistance(player->GetPosition(), place) : -1;
            if (distance <= farthest) continue;
            farthest = distance;
            chosen = zone;
        }
    }
    return chosen != -1 ? chosen : DrawZone(*this);
}

bool AIServerObject::WallNaviReposition() {
    if (!m_pOwnerManager) return false;
    int zone = -1;
    if (ChangesZoneAtRandom(m_nAIKind)) {
        zone = DrawZone(*this);
    } else {
        if (m_bWallNavi && GetRandomInt(0, 100) < kHuntChance) {
            // The monster leaves the walls to hunt an isolated player. If there is none, the flag
            // is set again below, because ChooseZone returns -1 without it.
            m_bWallNavi = false;
            const int slot = GetIsolatedTargetSlot();
            if (const CCharacter* const player = slot != -1 ? g_pCharacterMgr->GetCharacter(slot) : nullptr) {
                SetTarget(kAITargetCharacter, player->m_hObject);
                return true;
            }
        }
        m_bWallNavi = true;
        zone = ChooseZone();
    }
    const LTVector* const point = m_pOwnerManager->GetDodgeZonePoint(zone);
    // False tells the caller that no path was started.
    if (!point) return false;
    FollowPath(*point);
    return true;
}
