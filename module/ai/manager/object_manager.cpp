/*
 * Keeps the monsters of a match in lists of plain pointers and answers who is in play. Init
 * empties the lists for a new world, Clear also resets the monsters and removes their pools, and
 * Release goes on to drop the control rows. Update drives the match through a fixed order of
 * steps, from respawns to announcements and queued kills. Walks on which monsters may die or leave
 * take a copy of the AI indices and look each one up again.
 */
#include "ai/manager/object_manager.h"

#include "ai/animation_names.h"
#include "ai/chains/chains.h"
#include "ai/kinds.h"
#include "ai/manager/body_grid.h"
#include "ai/manager/spawn_work.h"
#include "ai/server_object.h"
#include "modes/wave/soldiers/soldier.h"
#include "protocol/player_health.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

/// The first monster in order of AI indices, null for none.
template <class Test>
AIServerObject* FindMonster(const AIServerObjectManager& manager, Test fits) {
    // Objects that AsMonster turns down are passed over before the test, so the test can take a
    // reference.
    for (const auto& [index, object] : manager.m_mapAIObjects)
        if (auto* const monster = AsMonster(object); monster && fits(*monster)) return monster;
    return nullptr;
}

template <class Test>
AIServerObjectBase* FindDeferred(const AIServerObjectManager& manager, Test fits) {
    // Works on base pointers, so a waiting object of another class can match too; the one nearest
    // the front wins.
    const auto place = std::ranges::find_if(manager.m_listDeferredAdd, fits);
    return place != manager.m_listDeferredAdd.end() ? *place : nullptr;
}

/// Everything but what the level has entered.
void ForgetMonsters(AIServerObjectManager& manager) {
    // This drops pointers and resets no monster, so Clear has to reset them before it calls here.
    manager.m_pChains->ClearGroups();
    manager.m_mapAIObjects.clear();
    manager.m_listPendingAdd.clear();
    manager.m_listDeferredAdd.clear();
    manager.m_listDeadAI.clear();
    manager.m_listRespawnDelay.clear();
    manager.m_setHitKinds.clear();
    AISpawnWork& work = *manager.m_pWork;
    work.m_vecBodyKills.clear();
    work.m_vecEventSpawns.clear();
    work.m_KillTimer = {};
    // The zones keep their points, which are set from outside through SetDodgeZonePoint.
    for (AISpawnWork::DodgeZone& zone : work.m_aDodgeZones) zone.weight = 0;
}

}  // namespace

AIServerObjectManager::AIServerObjectManager()
    : m_pWork(std::make_unique<AISpawnWork>()), m_pChains(std::make_unique<AIChainGroups>(*this)) {}

AIServerObjectManager::~AIServerObjectManager() {
    // The pools go while all members still exist. Left to the members' own destruction, they would
    // go after the chains and m_setHitKinds, which are declared behind m_pWork.
    for (AIObjectBasePool& pool : m_pWork->m_vecKindPools) pool.Remove();
}

// --- The course of a match

bool AIServerObjectManager::Init() {
    ForgetMonsters(*this);
    m_pChains->LoadRules();
    m_nOffMeshKillCount = 0;
    m_bClientParamsSet = false;
    return true;
}

/// What monsters have left in the level goes with them: nobody else would take it away.
void AIServerObjectManager::Clear() {
    // A reset may take monsters out of the map, which would break a loop over the map itself.
    for (const int index : GetAIIndices())
        if (AIServerObjectBase* const monster = GetAIObject(index)) monster->ResetForReuse();
    ForgetMonsters(*this);
    // The lists are empty by now, so none of them is left with a pointer into a removed pool.
    for (AIObjectBasePool& pool : m_pWork->m_vecKindPools) pool.Remove();
    m_pWork->m_vecKindPools.clear();
    m_pBodyGrid.reset();
}

void AIServerObjectManager::Release() {
    Clear();
    // Clear leaves the control rows as they are, so they have to be emptied here.
    for (AIControlRows& rows : m_vecRoundControlRows) rows.clear();
    for (AIControlRows* const rows : {&m_vecEventControlRows, &m_vecBurrowControlRows, &m_vecTriggerControlRows,
                                      &m_vecPatternRows, &m_vecControlRowsType8})
        rows->clear();
    SendToClient(Pack(MSG_SC_SCREEN_OVERLAY, GAMEPROTO_SC_SCREEN_OVERLAY{}), {});
    if (g_pRoundMgr) g_pRoundMgr->m_pBonusLevel = nullptr;
    m_bDropEffectSwitch = false;
}

// The steps that bring monsters stand before FlushPendingAIAdds, so one that is ready can be
// announced in the same frame. LaunchEventSpawns runs before that and skips pending monsters, so a
// thrown one flies in the next frame at the earliest. Queued body kills come last.
void AIServerObjectManager::Update(float seconds) {
    m_pChains->UpdateRules(seconds);
    UpdateControlRespawn();
    m_pChains->UpdateWalking(seconds);
    UpdateRespawnDelayTimeList();
    UpdateDeadAIObjects();
    UpdateJoinedPlayers();
    UpdateDodgeZoneWeights(-1);
    UpdateKillTimer();
    LaunchEventSpawns();
    FlushPendingAIAdds();
    FlushQueuedKills();
}

// --- Who is there

std::vector<int> AIServerObjectManager::GetAIIndices() const {
    std::vector<int> indices;
    indices.reserve(m_mapAIObjects.size());
    for (const auto& [index, object] : m_mapAIObjects) indices.push_back(index);
    return indices;
}

AIServerObjectBase* AIServerObjectManager::GetAIObject(int aiIndex) {
    const auto place = m_mapAIObjects.find(aiIndex);
    return place != m_mapAIObjects.end() ? place->second : nullptr;
}

AIServerObjectBase* AIServerObjectManager::GetAIObjectByHandle(HOBJECT object) {
    const auto* const monster = FindObject<AIServerObjectBase>(object);
    // An index of -1 means it has none. The second look-up keeps out objects that exist in the
    // world but aren't in play, such as deferred ones.
    return monster && monster->GetAIIndex() != -1 ? GetAIObject(monster->GetAIIndex()) : nullptr;
}

AIServerObjectBase* AIServerObjectManager::FindAIObjectByControlKey(int key) {
    // If several monsters share a control key, the one with the lowest AI index is found.
    const auto place =
        std::ranges::find_if(m_mapAIObjects, [key](const auto& entry) { return entry.second->m_nOwnerIndex == key; });
    return place != m_mapAIObjects.end() ? place->second : nullptr;
}

AIServerObjectBase* AIServerObjectManager::FindDeferredAIObjectByHandle(HOBJECT object) {
    return FindDeferred(*this, [object](const AIServerObjectBase* other) { return other->m_hObject == object; });
}

AIServerObjectBase* AIServerObjectManager::FindDeferredAIObjectByControlKey(int key) {
    return FindDeferred(*this, [key](const AIServerObjectBase* other) { return other->m_nOwnerIndex == key; });
}

AIServerObject* AIServerObjectManager::FindBossAIObject() {
    return FindMonster(*this, [](const AIServerObject& monster) { return monster.m_bBossHP; });
}

AIServerObject* AIServerObjectManager::FindSpecialAIObject() {
    return FindMonster(*this, [](const AIServerObject& monster) { return monster.GetAIKind() == kSpecialKind; });
}

AIServerObject* AIServerObjectManager::FindPatrolAIObject() {
    // Unlike the searches for the boss and the special monster, this one asks for a living
    // monster; those two can return a dead one that is still in the map.
    return FindMonster(
        *this, [](const AIServerObject& monster) { return monster.m_eMoveAnim == kAnimPatrol && monster.m_bAlive; });
}

bool AIServerObjectManager::IsPendingAdd(const AIServerObjectBase* object) const {
    return std::ranges::find(m_listPendingAdd, object) != m_listPendingAdd.end();
}

void AIServerObjectManager::SetAnnouncedByValue(int group) {
    // Deferred monsters aren't in this map, so the mark doesn't reach them.
    for (const auto& [index, object] : m_mapAIObjects)
        if (auto* const monster = AsMonster(object); monster && monster->m_nAnnounceGroup == group)
            monster->m_bAnnounced = true;
}

// --- The grid

void AIServerObjectManager::InsertIntoGrid(AIServerObjectBase* object) {
    if (m_pBodyGrid) m_pBodyGrid->Insert(object);
}

void AIServerObjectManager::UpdateGridCell(AIServerObjectBase* object) {
    if (m_pBodyGrid) m_pBodyGrid->UpdateCell(object);
}

void AIServerObjectManager::RemoveFromGrid(AIServerObjectBase* object) {
    if (m_pBodyGrid) m_pBodyGrid->Remove(object);
}

bool AIServerObjectManager::GetGridNeighbours(std::array<AIGridCell*, 9>& out, const LTVector& position) {
    // Without a grid the result is false and the array stays untouched.
    return m_pBodyGrid && m_pBodyGrid->GetNeighbours(out, position);
}

// --- The Wave mode

void AIServerObjectManager::ForEachWaveAIObject() {
    // The check may end a soldier, so the walk goes over copied indices.
    for (const int index : GetAIIndices())
        if (auto* const soldier = dynamic_cast<AIServerObject_Wave*>(GetAIObject(index)))
            soldier->UpdateSelfKillCheck();
}

void AIServerObjectManager::NotifyTowerDestroyed(int team, HOBJECT tower) {
    for (const int index : GetAIIndices()) {
        auto* const soldier = dynamic_cast<AIServerObject_Wave*>(GetAIObject(index));
        // Soldiers of the given team aren't told, nor are dead ones.
        if (soldier && soldier->m_bAlive && soldier->m_nTeam != team) soldier->OnTurretDestroyed(tower);
    }
}

AIServerObjectBase* FindAIObject(int aiIndex) {
    return g_pAIServerObjectManager ? g_pAIServerObjectManager->GetAIObject(aiIndex) : nullptr;
}

void ForEachMonster(const std::function<void(AIServerObject&)>& call) {
    if (!g_pAIServerObjectManager) return;
    // Monsters that the call adds aren't visited in this walk, and those it removes are skipped.
    for (const int index : g_pAIServerObjectManager->GetAIIndices())
        if (auto* const monster = AsMonster(g_pAIServerObjectManager->GetAIObject(index)))
            call(*monster);
}
