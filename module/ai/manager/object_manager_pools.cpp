// Where monsters come from and go to: pools of engine objects, one for each AI kind.

#include "ai/animation_names.h"
#include "ai/chains/chains.h"
#include "ai/manager/body_grid.h"
#include "ai/manager/object_manager.h"
#include "ai/manager/spawn_work.h"
#include "ai/server_object.h"
#include "data/ai_tables.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/object_list.h"

#include <algorithm>

namespace {

constexpr std::string_view kWaveClass = "AIServerObject_Wave";

/// What a monster takes from its AI kind.
void ApplyModelRow(AIServerObject& monster, const AIModelRow& model) {
    // This runs on each take from the pool, reused objects included, so values left from an
    // earlier life are overwritten here.
    monster.m_bBossHP = model.bBossHP;
    // Parts go on from last to first: a row that lists A, B, C attaches C, then B, then A.
    for (auto part = model.vecParts.rbegin(); part != model.vecParts.rend(); ++part) monster.AttachPart(*part);
    monster.m_nStartMoveType = model.nStartMove;
    // An answer of -1 means no start animation for this move, and m_eMoveAnim then stays as it
    // was.
    if (const int animation = GetStartAnimation(model.nStartMove); animation != -1) monster.m_eMoveAnim = animation;
}

template <class Call>
void ForEachMonster(const AIServerObjectManager& manager, const Call& call) {
    // Both containers also hold objects that AsMonster turns down; those are passed over, so the
    // callback gets a valid monster.
    const auto tryCall = [&](AIServerObjectBase* object) {
        if (auto* const monster = AsMonster(object)) call(*monster);
    };
    // Live and deferred objects are both visited. The callback must not remove entries from either
    // container, because these loops are still walking them.
    for (const auto& [index, object] : manager.m_mapAIObjects) tryCall(object);
    std::ranges::for_each(manager.m_listDeferredAdd, tryCall);
}

void LetGo(AIServerObject& monster, HOBJECT object) {
    // Links are compared by handle, and only those that name this object are cleared; a monster
    // that aims at somebody else keeps its target.
    for (AITargetRecord* const target : {&monster.m_Target, &monster.m_SecondTarget, &monster.m_ThirdTarget})
        if (target->m_hObject == object) target->Clear();
    for (HOBJECT* const link :
         {&monster.m_hFirstAttacker, &monster.m_hTargetRecord, &monster.m_hDamageLink, &monster.m_hCombinePartner})
        if (*link == object) *link = {};
}

/// The mission counts those that its level calls by itself, not who is left of the last one or comes by an event.
bool IsTargetOf(const BonusLevel& mission, AIServerObjectBase& object, const AIControlRows& rows) {
    if (!mission.m_bActive || mission.m_nTargetId != object.GetAIData().nTypeId) return false;
    const auto* const monster = AsMonster(&object);
    // An object that is no monster, or a monster without a control row, counts by type alone.
    // Otherwise its row must be one of the given rows, compared by pointer, so an equal row from
    // another list does not count.
    return !monster || !monster->m_pCreateInfo || std::ranges::count(rows, monster->m_pCreateInfo) > 0;
}

}  // namespace

// --- One pool

AIServerObjectBase* AIObjectBasePool::Take(std::string_view className) {
    const ClassDef* const objectClass = g_pServer->FindClass(className);
    if (!objectClass) return nullptr;
    // Entries whose object the engine no longer knows go first, or the search below could hand out
    // a dead handle.
    std::erase_if(m_Entries, [](const Entry& entry) { return !g_pServer->ObjectOf(entry.object); });
    for (Entry& entry : m_Entries) {
        // One kind can be asked for under different class names, so a pool may hold a mix. The
        // class must match exactly; a free object of another class stays free.
        if (entry.inUse || g_pServer->ClassOf(entry.object) != objectClass) continue;
        entry.inUse = true;
        return FindObject<AIServerObjectBase>(entry.object);
    }
    // With nothing free the pool grows by one; no upper limit is kept here.
    return Make(*objectClass);
}

AIServerObjectBase* AIObjectBasePool::Make(const ClassDef& objectClass) {
    BaseClass* const object = g_pServer->CreateObject(&objectClass, m_Data.m_CreateInfo);
    auto* const monster = dynamic_cast<AIServerObjectBase*>(object);
    if (!monster) {
        // An object of a class that is no AIServerObjectBase would be in no pool and so never be
        // given back, hence it is removed at once.
        if (object) g_pServer->RemoveObject(object->m_hObject);
        return nullptr;
    }
    // These values are set once, at making, and a reused object is not given them again. What
    // changes from life to life is set in CreateFromPool.
    monster->m_nAnimSet = m_Data.m_nValue1 != 0;
    monster->m_fScale = m_Data.m_fValue2;
    monster->m_bWeaponObject = m_Data.m_nValue3 != 0;
    monster->m_nModelType = static_cast<int>(m_Data.m_nValue4);
    // Clearing the visible flag hides the newcomer until ShowAIObject shows it, when its arrival
    // is announced.
    g_pCommon->SetFlags(monster->m_hObject, FlagWord::Main, 0, kFlagVisible);
    m_Entries.push_back({monster->m_hObject, true});
    return monster;
}

void AIObjectBasePool::Return(HOBJECT object) {
    // A handle that is not in this pool is ignored, which lets ReturnAIObject ask every pool
    // without knowing the right one.
    const auto entry = std::ranges::find(m_Entries, object, &Entry::object);
    if (entry != m_Entries.end()) entry->inUse = false;
}

void AIObjectBasePool::Remove() {
    for (const Entry& entry : m_Entries) {
        // The object lives on to the end of the frame, its manager may not.
        if (auto* const monster = FindObject<AIServerObject>(entry.object)) monster->SetOwnerManager(nullptr);
        g_pServer->RemoveObject(entry.object);
    }
    m_Entries.clear();
}

// --- All of them

void AIServerObjectManager::PrepareMatch() {
    Clear();
    AICreateDataManager models;
    models.Load();
    // The order of the models fixes the place of each pool: model 0 serves AI kind 1, model 1 kind
    // 2. CreateFromPool counts on this, so no model may be skipped here.
    for (int i = 0; const AICreateData* const model = models.Get(i); ++i) m_pWork->m_vecKindPools.emplace_back(*model);
    m_nNextAIIndex = 0;
    StartAICombo();
    LTVector minimum, maximum;
    g_pServer->WorldBounds(minimum, maximum);
    m_pBodyGrid = std::make_unique<AIObjectGrid>(minimum, maximum);
    m_nOffMeshKillCount = 0;
    m_bDropEffectSwitch = false;
}

AIServerObjectBase* AIServerObjectManager::CreateFromPool(int aiKind, std::string_view className, bool defer) {
    std::vector<AIObjectBasePool>& pools = m_pWork->m_vecKindPools;
    // Kinds count from 1. With five pools, 1 to 5 are accepted, and 0 and 6 give null.
    if (aiKind < 1 || aiKind > static_cast<int>(pools.size())) return nullptr;
    const std::optional<AIModelRow> model = FindAIModelRow(aiKind);
    // The model row is looked up before the pool is touched, so a missing row doesn't leave an
    // object marked as in use.
    AIServerObjectBase* const object = model ? pools[static_cast<std::size_t>(aiKind - 1)].Take(className) : nullptr;
    if (!object) return nullptr;

    object->SetAIKind(aiKind);
    if (auto* const monster = AsMonster(object)) ApplyModelRow(*monster, *model);
    // A reused object gets a new index too, so an old index doesn't lead to its next life.
    object->SetAIIndex(m_nNextAIIndex++);
    g_pServer->SetPosition(object->m_hObject, {});
    if (defer) {
        m_listDeferredAdd.push_back(object);
    } else {
        // Wave soldiers are left out because WaveCreateAIObject reports them itself, with their
        // team. A deferred object is reported when ToggleDeferredAIObject brings it in.
        if (className != kWaveClass) RuleHook_WaveHook57(object->m_hObject, -1);  // it joins a squad
        m_mapAIObjects[object->GetAIIndex()] = object;
    }
    return object;
}

void AIServerObjectManager::ReturnAIObject(AIServerObjectBase* object) {
    if (!object || !object->m_hObject) return;
    const HOBJECT handle = object->m_hObject;
    RuleHook_WaveHook58(handle);  // it leaves its squad
    // All lists let go before the pool marks the object free, since the next Take may hand it out
    // under a new index.
    ForgetAIObject(*object);
    // The engine object is kept for reuse, so it is only moved away, hidden and put to sleep, not
    // removed.
    g_pServer->SetPosition(handle, kInvalidVector);
    ShowAIObject(handle, false);
    for (AIObjectBasePool& pool : m_pWork->m_vecKindPools) pool.Return(handle);
    g_pServer->SetActive(handle, false);
    g_pServer->SetNextUpdate(handle, 0);
}

void AIServerObjectManager::ForgetAIObject(AIServerObjectBase& object) {
    RemoveFromGrid(&object);
    const auto place = m_mapAIObjects.find(object.m_nAIIndex);
    // The pointer is checked as well as the index, so that an entry which belongs to another
    // object is left alone.
    if (place != m_mapAIObjects.end() && place->second == &object) m_mapAIObjects.erase(place);
    std::erase(m_listPendingAdd, &object);
    std::erase(m_listDeferredAdd, &object);
    std::erase(m_listDeadAI, &object);
    std::erase_if(m_listRespawnDelay, [&](const AIServerObjectBase* other) { return other == &object; });
    m_setHitKinds.erase(object.m_nAIIndex);
    std::erase_if(m_pWork->m_vecEventSpawns, [&](const auto& spawn) { return spawn.object == object.m_hObject; });
    if (auto* const monster = AsMonster(&object)) m_pChains->Remove(*monster);
    // It will be somebody else when it comes back.
    ForgetTarget(&object);
    // The object is already out of both containers here, so the loop doesn't visit the object
    // itself.
    ForEachMonster(*this, [&](AIServerObject& monster) { monster.RemovePlayerInfo(&object); });
}

bool AIServerObjectManager::ForgetTarget(BaseClass* object) {
    // False means only that no object was given; it doesn't tell whether anybody had it as a
    // target.
    if (!object) return false;
    ForEachMonster(*this, [object](AIServerObject& monster) { LetGo(monster, object->m_hObject); });
    return true;
}

void AIServerObjectManager::OnAIObjectDied(AIServerObjectBase* object) {
    // A second report of the same death is ignored, or the live count and the mission's count
    // would drop twice.
    if (!object || std::ranges::count(m_listDeadAI, object)) return;
    object->SetDeathTime(GetAIRoundClock());
    --m_nLiveAICount;
    m_listDeadAI.push_back(object);
    BonusLevel* const bonus = g_pRoundMgr ? g_pRoundMgr->m_pBonusLevel : nullptr;
    if (bonus && bonus->m_nTargetsLeft > 0 && IsTargetOf(*bonus, *object, GetRoundRows(bonus->m_nLevel)))
        --bonus->m_nTargetsLeft;
}

void AIServerObjectManager::ToggleDeferredAIObject(HOBJECT object) {
    if (auto* const monster = AsMonster(GetAIObjectByHandle(object))) {
        // The index is kept on the way out and back, so the object returns to the map under the
        // same key. A handle found in neither place changes nothing.
        m_mapAIObjects.erase(monster->GetAIIndex());
        m_listDeferredAdd.push_back(monster);
    } else if (AIServerObjectBase* const deferred = FindDeferredAIObjectByHandle(object)) {
        m_listDeferredAdd.remove(deferred);
        RuleHook_WaveHook57(object, -1);  // it joins a squad
        m_mapAIObjects[deferred->GetAIIndex()] = deferred;
    }
}
