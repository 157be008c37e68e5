/*
 * Supplies weak defaults for the monster manager and for two free functions that read control rows
 * and create wave monsters. Lookups and creators give null or empty results, queries give false or
 * zero, and commands return at once, so no monster is stored, queued or sent from here. Calls
 * still arrive: AIServerObject inserts itself into the grid on spawning and reports its own death.
 * An ordinary definition replaces one function at a time, so a mix of replaced and default methods
 * must agree on the state they share.
 */
#include "ai/body_grid.h"
#include "ai/control_rows.h"
#include "ai/object_manager.h"
#include "modes/wave/soldier.h"

// When a replacement sits in a static library, the linker may not fetch it, because an archive
// member is not pulled in for a name that already has a weak definition. Linking its object file
// directly avoids this.
[[gnu::weak]] bool AIServerObjectManager::Init() { return false; }
[[gnu::weak]] void AIServerObjectManager::Clear() {}
[[gnu::weak]] void AIServerObjectManager::PrepareMatch() {}
[[gnu::weak]] void AIServerObjectManager::Release() {}
[[gnu::weak]] void AIServerObjectManager::Update(float seconds) {}
// AIServerObjectManagerEx forwards here, so the extended manager shares this behaviour. The object
// is neither freed nor pooled.
[[gnu::weak]] void AIServerObjectManager::ReturnAIObject(AIServerObjectBase* object) {}
// Called last by AIServerObject::OnDeath, when the alive flag is already cleared and health is
// zero, so a replacement can't read the health value that the fatal hit produced.
[[gnu::weak]] void AIServerObjectManager::OnAIObjectDied(AIServerObjectBase* object) {}
[[gnu::weak]] void AIServerObjectManager::KillAllAIObjects(BaseClass* attacker, bool includeBoss) {}
// Keeps no reference to the object, which is why IsPendingAdd can answer false for it and
// FlushPendingAIAdds has nothing to send.
[[gnu::weak]] void AIServerObjectManager::QueuePendingAdd(AIServerObjectBase* object) {}
[[gnu::weak]] bool AIServerObjectManager::SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) {
    return false;
}
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::FindAIObjectByControlKey(int key) { return nullptr; }
// AIServerObject::SpawnAt calls this after setting health and node but before SetSpawned(true), so
// a replacement must not rely on that last call having happened.
[[gnu::weak]] void AIServerObjectManager::InsertIntoGrid(AIServerObjectBase* object) {}
[[gnu::weak]] void AIServerObjectManager::UpdateGridCell(AIServerObjectBase* object) {}
[[gnu::weak]] void AIServerObjectManager::RemoveFromGrid(AIServerObjectBase* object) {}
// All nine entries of out keep what the caller put there, so they may be read only after a true
// result.
[[gnu::weak]] bool AIServerObjectManager::GetGridNeighbours(std::array<AIGridCell*, 9>& out, const LTVector& position) {
    return false;
}
[[gnu::weak]] void AIServerObjectManager::UpdateDeadAIObjects() {}
[[gnu::weak]] void AIServerObjectManager::LoadControlSet(int stageKey) {}
[[gnu::weak]] void AIServerObjectManager::UpdateJoinedPlayers() {}
[[gnu::weak]] AIServerObject* AIServerObjectManager::CreateAIObject(const AICreateRecordPtr& row) { return nullptr; }
// The two overloads are separate functions and neither calls the other, so replacing one leaves
// the other returning null.
[[gnu::weak]] AIServerObject* AIServerObjectManager::CreateAIObject(const AICreateRecordPtr& row, int respawnMode,
                                                                    HOBJECT target, bool defer) {
    return nullptr;
}
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::CreateFromPool(int aiKind, std::string_view className,
                                                                        bool defer) {
    return nullptr;
}
[[gnu::weak]] void AIServerObjectManager::FlushPendingAIAdds() {}
[[gnu::weak]] void AIServerObjectManager::SendAIRemove(const AIServerObjectBase* object) {}
[[gnu::weak]] void AIServerObjectManager::ForgetAIObject(AIServerObjectBase& object) {}
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::GetAIObject(int aiIndex) { return nullptr; }
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::GetAIObjectByHandle(HOBJECT object) { return nullptr; }
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::FindDeferredAIObjectByHandle(HOBJECT object) {
    return nullptr;
}
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::FindDeferredAIObjectByControlKey(int key) { return nullptr; }
[[gnu::weak]] AIServerObject* AIServerObjectManager::FindBossAIObject() { return nullptr; }
[[gnu::weak]] AIServerObject* AIServerObjectManager::FindSpecialAIObject() { return nullptr; }
[[gnu::weak]] AIServerObject* AIServerObjectManager::FindPatrolAIObject() { return nullptr; }
// The vector is neither filled nor cleared: if it held 2 objects before the call, it still holds 2
// afterwards. The return value must decide, not the vector's size.
[[gnu::weak]] bool AIServerObjectManager::FindAIObjectsInSphere(std::vector<AIServerObjectBase*>& out,
                                                                const LTVector& centre, float radius,
                                                                std::uint32_t mask) {
    return false;
}
[[gnu::weak]] bool AIServerObjectManager::IsPendingAdd(const AIServerObjectBase* object) const { return false; }
[[gnu::weak]] void AIServerObjectManager::StartRound(int stage) {}
[[gnu::weak]] void AIServerObjectManager::SetRound(int round) {}
[[gnu::weak]] void AIServerObjectManager::ResetSpawnCounters() {}
// An empty record has to be tested before use, since AIServerObject::ApplyCreationRecord reads
// through its row at once.
[[gnu::weak]] AICreateRecordPtr AIServerObjectManager::FindRoundRow(int round, int objectTypeId) { return {}; }
[[gnu::weak]] AICreateRecordPtr AIServerObjectManager::FindEventRow(int objectTypeId) { return {}; }
// Zero agrees with FindRoundRow, which finds no row to count.
[[gnu::weak]] int AIServerObjectManager::SumRoundRowCounts(int round, int objectTypeId) { return 0; }
[[gnu::weak]] void AIServerObjectManager::OnEventStartAIControl(int eventKey, bool defer) {}
[[gnu::weak]] void AIServerObjectManager::OnBurrowStartAIControl(int burrowKey, const AIBurrowSite& site,
                                                                 CPlayerObj* player) {}
[[gnu::weak]] void AIServerObjectManager::OnTriggerStartAIControl(int triggerKey) {}
[[gnu::weak]] void AIServerObjectManager::QueueEventSpawn(int kind, AIServerObjectBase* source, AIServerObject* object,
                                                          float degrees, float rate, std::string_view name) {}
[[gnu::weak]] void AIServerObjectManager::ToggleDeferredAIObject(HOBJECT object) {}
[[gnu::weak]] void AIServerObjectManager::SetAnnouncedByValue(int group) {}
[[gnu::weak]] void AIServerObjectManager::StartGroupEvent(int dropIndex) {}
[[gnu::weak]] void AIServerObjectManager::StartKillTimer() {}
[[gnu::weak]] bool AIServerObjectManager::ForgetTarget(BaseClass* object) { return false; }
[[gnu::weak]] bool AIServerObjectManager::RepositionAIObjects() { return false; }
[[gnu::weak]] void AIServerObjectManager::SetClientParams(const GAMEPROTO_CS_GET_EVENT_SOCKET& message) {}
[[gnu::weak]] void AIServerObjectManager::MoveFirstAIObjectTo(const LTVector& position) {}
[[gnu::weak]] void AIServerObjectManager::ApplyWeaponBlastToAIObjects(const LTVector& position) {}
[[gnu::weak]] void AIServerObjectManager::SetDodgeZonePoint(int zone, const LTVector& position, bool flag) {}
// Null matches SetDodgeZonePoint, which stores no point; the two must change together.
[[gnu::weak]] const LTVector* AIServerObjectManager::GetDodgeZonePoint(int zone) const { return nullptr; }
[[gnu::weak]] void AIServerObjectManager::UpdateDodgeZoneWeights(int zone) {}
[[gnu::weak]] void AIServerObjectManager::StepBodies(float seconds) {}
[[gnu::weak]] void AIServerObjectManager::QueryBodyGrid(const LTVector& position, const LTVector& direction,
                                                        float speed, float seconds, CPlayerObj* player) {}
[[gnu::weak]] void AIServerObjectManager::ApplyRoundKick(CPlayerObj* player) {}
[[gnu::weak]] void AIServerObjectManager::QueueBodyKill(AIServerObject* object, CPlayerObj* player) {}
[[gnu::weak]] void AIServerObjectManager::ForEachWaveAIObject() {}
[[gnu::weak]] void AIServerObjectManager::NotifyTowerDestroyed(int team, HOBJECT tower) {}

// An empty vector lets a loop over the rows run zero times, with no null case to handle.
[[gnu::weak]] std::vector<AICreateRecordPtr> ReadAIControlRows(int mapIndex, int controlSet) { return {}; }
[[gnu::weak]] AIServerObject_Wave* WaveCreateAIObject(const CWaveAIControlTable::TableData& row, int pattern,
                                                      int member, bool countPlayerKills) {
    return nullptr;
}
