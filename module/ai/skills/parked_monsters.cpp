/*
 * Makes monsters ahead of time, keeps them far away with their timers stopped, and brings them
 * into play by a jump, a flight or a plain wake. `m_bCubePoisonActive` is the mark of a parked
 * one: `Park` sets it, `Wake` clears it and `IsParked` reads it. The lists hold index and handle
 * instead of pointers and look each monster up anew, so that dead ones drop out. `ParkedMonsters`
 * parks nothing until `Open` has allowed it.
 */
#include "ai/skills/parked_monsters.h"

#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "data/ai_tables.h"
#include "engine/host_table.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/object_list.h"
#include "shell/room_info.h"

#include <algorithm>
#include <utility>

namespace {

constexpr LTVector kParkingPlace{-20000, -20000, -20000};
constexpr float kFirstUpdate = 0.1f;  // seconds

// True while `ParkMonster` creates one. Skills set up during that time find parking closed, so
// monsters that park others cannot go on without end.
bool g_bParking = false;

/// Its timer stands still. With none, whoever finds it outside the level would start one.
void StopAging(AIServerObject& monster) {
    if (!monster.m_pLifeTimer) monster.m_pLifeTimer = monster.m_pTimeControllerMgr->CreateController();
    if (monster.m_pLifeTimer) *monster.m_pLifeTimer = {};
}

void StartAging(AIServerObject& monster) {
    constexpr int kLongest = 1'000'000;  // seconds
    if (!monster.m_pLifeTimer) return;
    const float lifeTime = FindAIObjectTypeColumns(monster.m_AIData.nTypeId).Real("life_time");
    // Whole seconds count: 2.5 gives 2000 ms. The upper limit gives 1,000,000,000 ms, which still
    // fits an int. Without a positive life time the monster loses its timer and does not age.
    if (lifeTime > 0)
        RestartOwnTimer(monster.m_pLifeTimer, std::clamp(TruncateToInt32(lifeTime), 0, kLongest) * 1000);
    else
        monster.m_pTimeControllerMgr->Remove(std::exchange(monster.m_pLifeTimer, nullptr));
}

}  // namespace

void Park(AIServerObject& monster) {
    monster.ClearPath();
    monster.m_vVelocity = {};
    monster.m_eSpecialMove = kSpecialMoveNone;  // its row may have one
    monster.m_pLandingRecord = nullptr;
    monster.m_bSpawnFalling = monster.m_bMoving = false;
    monster.m_bCubePoisonActive = true;
    g_pServer->SetPosition(monster.m_hObject, kParkingPlace);
    g_pServer->SetNextUpdate(monster.m_hObject, kFirstUpdate);
    *monster.m_pTimer[kThinkTimer] = {};
    StopAging(monster);
}

void Wake(AIServerObject& monster) {
    RestartOwnTimer(monster.m_pTimer[kThinkTimer], monster.m_nThinkInterval);
    StartAging(monster);
    monster.m_bCubePoisonActive = false;
}

AIServerObject* ParkMonster(const AICreateRecordPtr& row) {
    if (!row || !g_pAIServerObjectManager || g_bParking) return nullptr;
    g_bParking = true;
    AIServerObject* const monster = g_pAIServerObjectManager->CreateAIObject(row);
    g_bParking = false;
    if (!monster) return nullptr;
    // `g_bParking` is false again by now; this keeps later calls of `Open` for the monster's
    // skills closed too.
    monster->m_bParksNobody = true;
    Park(*monster);
    return monster;
}

bool IsParked(const AIServerObject& monster) { return monster.m_bCubePoisonActive; }

bool ThrowParkedMonster(AIServerObject& monster, const LTVector& from, const LTVector& to, const LTRotation& rotation,
                        float timeRate, float degrees) {
    monster.WallNaviJump(from, to, rotation, timeRate, degrees);
    // `Park` cleared the special move, so a jump found here comes from the call above. Without one
    // the monster stays parked and asleep.
    if (!IsStillFlying(monster)) return false;
    Wake(monster);
    return true;
}

void FlyParkedMonster(AIServerObject& monster, const LTVector& from, const LTVector& to, float speed) {
    g_pServer->SetPosition(monster.m_hObject, from);  // a short flight may be over with its first step
    monster.StartStraightFly(from, to, speed);
    Wake(monster);
    // `Park` took this away, and `Wake` does not give it back.
    monster.m_bMoving = true;
}

bool IsStillFlying(const AIServerObject& monster) { return monster.m_eSpecialMove == kSpecialMoveJump; }

void KillForSkill(AIServerObject& monster) {
    const SameLife sameLife(monster);
    monster.Kill(kKilledByLevel, nullptr, kDamageUnscaled, kScriptedHit);
    // `sameLife` is asked first because the monster may be gone after `Kill` and must not be read
    // then. One that survived is deleted, so it goes either way.
    if (sameLife && monster.m_bAlive && g_pAIServerObjectManager) g_pAIServerObjectManager->DeleteAIObject(monster);
}

// ---- Lists

AIServerObject* SkillMonsters::Entry::Find() const {
    auto* const monster = FindObject<AIServerObject>(object);
    // The handle alone is not enough: the index shows whether it is still the monster that was
    // added.
    return monster && monster->GetAIIndex() == index && monster->m_bAlive ? monster : nullptr;
}

void SkillMonsters::DropDead() {
    std::erase_if(m_Entries, [](const Entry& entry) { return !entry.Find(); });
}

void SkillMonsters::Add(const AIServerObject& monster) {
    m_Entries.push_back({monster.GetAIIndex(), monster.m_hObject});
}

AIServerObject* SkillMonsters::TakeFirst(bool (*fits)(const AIServerObject&)) {
    // Must come before the search, which dereferences what `Find` returns. With no test given, the
    // one added first is taken.
    DropDead();
    const auto first =
        std::ranges::find_if(m_Entries, [fits](const Entry& entry) { return !fits || fits(*entry.Find()); });
    return first != m_Entries.end() ? Take(first->index) : nullptr;
}

AIServerObject* SkillMonsters::Take(int aiIndex) {
    const auto entry = std::ranges::find(m_Entries, aiIndex, &Entry::index);
    if (entry == m_Entries.end()) return nullptr;
    AIServerObject* const monster = entry->Find();
    // The monster is looked up before this, as erasing invalidates `entry`. A dead one loses its
    // place too, and the answer is null.
    m_Entries.erase(entry);
    return monster;
}

int SkillMonsters::GetCount() {
    DropDead();
    return static_cast<int>(m_Entries.size());
}

int SkillMonsters::CopyIndices(std::span<int> indices) {
    // `GetCount` drops the dead first, so only living ones are copied. Five of them and room for
    // three give three.
    const std::size_t count = std::min(static_cast<std::size_t>(GetCount()), indices.size());
    std::ranges::transform(m_Entries.begin(), m_Entries.begin() + static_cast<std::ptrdiff_t>(count), indices.begin(),
                           &Entry::index);
    return static_cast<int>(count);
}

void ParkedMonsters::Open(const AIServerObject* owner) {
    Clear();
    m_bOpen = !g_bParking && !(owner && owner->m_bParksNobody);
}

bool ParkedMonsters::Park(int objectTypeId) {
    return g_pAIServerObjectManager &&
           Park(g_pAIServerObjectManager->FindRoundRow(GetRoomInfo()->nAILevel, objectTypeId));
}

bool ParkedMonsters::Park(const AICreateRecordPtr& row) {
    const AIServerObject* const monster = m_bOpen ? ParkMonster(row) : nullptr;
    if (monster) Add(*monster);
    return monster != nullptr;
}

void ParkedMonsters::TakeBack() {
    // `TakeFirst` removes the entry before the monster is deleted, so the loop ends in any case.
    while (AIServerObject* const monster = TakeFirst())
        if (g_pAIServerObjectManager) g_pAIServerObjectManager->DeleteAIObject(*monster);
}

int LimitParkedCount(int count) {
    constexpr int kMost = 64;
    // -3 becomes 0 and 500 becomes 64.
    return std::clamp(count, 0, kMost);
}
