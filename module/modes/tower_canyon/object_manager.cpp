/*
 * Brings monsters into the match, tells clients about them, and keeps the places that hurt
 * players. A monster is placed by its OnSpawn and then queued; when it is sent to a client, its
 * own state follows, and the penguin's index is remembered for GetBonusObject. Damage areas are
 * counted down in Update and share one tick, so their hits fall together. PrepareMatch resets the
 * tick, the bonus index and the log flag, while Clear drops the areas.
 */
#include "modes/tower_canyon/object_manager.h"

#include "ai/fight_tools.h"
#include "ai/kinds.h"
#include "ai/level/map_tables.h"
#include "ai/unarmed_hits.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/tower_canyon/server_object.h"
#include "modes/tower_canyon/tower/bonus_patterns.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kDamageInterval = 0.5f;  // seconds

}  // namespace

AI3ServerObjectManager* GetAI3Manager() { return dynamic_cast<AI3ServerObjectManager*>(g_pAIServerObjectManager); }

void AI3ServerObjectManager::Clear() {
    m_DamageAreas.clear();
    AIServerObjectManagerEx::Clear();
}

void AI3ServerObjectManager::PrepareMatch() {
    LoadBonusRoundPatterns();
    m_fDamageTick = 0;
    m_nBonusObject = -1;
    m_bToldOfPoints = false;
    AIServerObjectManagerEx::PrepareMatch();
}

void AI3ServerObjectManager::Update(float seconds) {
    // The base goes first, so an area that is added during its update loses this frame's seconds
    // at once.
    AIServerObjectManagerEx::Update(seconds);
    UpdateDamageAreas(seconds);
}

// --- From the first moment to the last

void AI3ServerObjectManager::PlaceAt(AIServerObjectEx& monster, const LTVector& position, const LTRotation& rotation) {
    monster.OnSpawn(position, rotation, -1);
    QueuePendingAdd(&monster);
}

void AI3ServerObjectManager::PlaceAtRespawnPoint(AIServerObjectEx& monster, int point) {
    const AIRespawnPointData* place = nullptr;
    // Tries the wanted point and then 0; once a place is found, the second round does nothing.
    for (const int number : {point, 0})
        if (!place && g_pAIRespawnPointManager) place = g_pAIRespawnPointManager->FindRespawnPoint(number);
    // The flag is exchanged only when no place was found, so the log gets one line a match however
    // many monsters come.
    if (!place && !std::exchange(m_bToldOfPoints, true))
        PrintLog(PrintLevel::Error, "The level has neither AIRespawnPoint %d nor 0: monsters come in the middle",
                 point);
    // The monster is told the number that was asked for, even if it stands at point 0 or in the
    // middle: with 7 missing it still gets 7. WingedTearer looks for its fly node by this number.
    monster.OnSpawn(place ? place->m_vPosition : LTVector{}, {}, point);
    QueuePendingAdd(&monster);
}

void AI3ServerObjectManager::QueuePendingAdd(AIServerObjectBase* object) {
    if (!IsPendingAdd(object)) AIServerObjectManagerEx::QueuePendingAdd(object);
}

/// Clients hear of a monster's own state right after it.
bool AI3ServerObjectManager::SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) {
    if (!AIServerObjectManagerEx::SendAIAdd(object, client, catchUp)) return false;
    object->SendRespawnData();
    if (object->GetAIKind() == kPenguinKind) m_nBonusObject = object->GetAIIndex();
    return true;
}

AI3ServerObject* AI3ServerObjectManager::GetBonusObject() {
    auto* const penguin = dynamic_cast<AI3ServerObject*>(GetAIObject(m_nBonusObject));
    // The index may have outlived its penguin, so life and kind are checked again with each call.
    return penguin && penguin->m_bAlive && penguin->GetAIKind() == kPenguinKind ? penguin : nullptr;
}

void AI3ServerObjectManager::KillAllAIObjects(BaseClass* attacker, bool includeBoss) {
    for (const int index : GetAIIndices()) {
        auto* const monster = AsMonster(GetAIObject(index));
        if (!monster || !monster->m_bAlive || monster->m_bNoKillAll || (monster->m_bBoss && !includeBoss)) continue;
        if (monster->m_pSpawnGuardTimer) monster->m_pSpawnGuardTimer->m_bDone = true;
        monster->Kill(kKilledWithAll, attacker, kDamageUnscaled, kScriptedHit);
    }
}

// --- Places that hurt

void AI3ServerObjectManager::AddDamageArea(const AIServerObjectBase& monster, float seconds, float damage) {
    LTVector position;
    g_pServer->GetPosition(monster.m_hObject, position);
    // The first area starts a full interval, so its first hit comes half a second later. An area
    // added while others exist joins the running tick and may hurt sooner.
    if (m_DamageAreas.empty()) m_fDamageTick = kDamageInterval;
    m_DamageAreas.push_back({seconds, damage, position});
}

void AI3ServerObjectManager::UpdateDamageAreas(float seconds) {
    constexpr float kReach = 400;
    if (m_DamageAreas.empty()) return;
    // An area with exactly 0 left still counts. One of 1 second, added before frames of 0.25, hits
    // after the second frame with 0.5 left and after the fourth with 0 left.
    std::erase_if(m_DamageAreas, [=](DamageArea& area) { return (area.m_fTimeLeft -= seconds) < 0; });
    m_fDamageTick -= seconds;
    if (m_fDamageTick > 0) return;
    // Set anew rather than added to, so a long frame brings one round of hits and what it overshot
    // is dropped.
    m_fDamageTick = kDamageInterval;
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        // A hit may end the match, and with it all of them.
        const LTVector position = player.GetPosition();
        // The first match in the order of adding decides, so overlapping areas don't add up. The
        // search is made anew for each player because the list may have changed since the last
        // hit.
        const auto area = std::ranges::find_if(m_DamageAreas, [&](const DamageArea& candidate) {
            return VectorDistanceSqr(position, candidate.m_vPosition) < kReach * kReach;
        });
        if (area == m_DamageAreas.end()) return;
        DamageStruct{
            .m_fDamageAmount = area->m_fDamage, .m_tWeaponType = kFollowUpWeapon, .m_eDamageType = kDamageMonsterSkill}
            .Send({}, player.m_hObject, true);
    });
}
