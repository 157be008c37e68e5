/*
 * Weak, inert bodies for the manager of AI objects, its grid, and the states and controllers of
 * the objects. Commands return without effect, and searches answer null, -1, 0 or false, which
 * callers also have to handle as "nothing there". Each symbol is replaced on its own: an ordinary
 * definition of one method takes over at link time while its neighbours stay inert, so methods
 * that depend on each other should be replaced together.
 */
#include "ai/object_manager.h"

#include "ai/body_grid.h"
#include "ai/controller.h"
#include "ai/records.h"

// False tells the caller that the manager isn't ready; the other methods can be called all the
// same.
[[gnu::weak]] bool AIServerObjectManager::Init() { return false; }
[[gnu::weak]] void AIServerObjectManager::Clear() {}
[[gnu::weak]] void AIServerObjectManager::PrepareMatch() {}
[[gnu::weak]] void AIServerObjectManager::Release() {}
[[gnu::weak]] void AIServerObjectManager::Update(float seconds) {}
// Takes no hold of the object and doesn't free it, so ownership stays as it was before the call.
[[gnu::weak]] void AIServerObjectManager::ReturnAIObject(AIServerObjectBase* object) {}
[[gnu::weak]] void AIServerObjectManager::OnAIObjectDied(AIServerObjectBase* object) {}
[[gnu::weak]] void AIServerObjectManager::KillAllAIObjects(BaseClass* attacker, bool includeBoss) {}
[[gnu::weak]] void AIServerObjectManager::QueuePendingAdd(AIServerObjectBase* object) {}
// Nothing is sent, for a new object as well as for a client that has to catch up.
[[gnu::weak]] bool AIServerObjectManager::SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) {
    return false;
}
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::FindAIObjectByControlKey(int key) { return nullptr; }
[[gnu::weak]] void AIServerObjectManager::InsertIntoGrid(AIServerObjectBase* object) {}
[[gnu::weak]] void AIServerObjectManager::UpdateGridCell(AIServerObjectBase* object) {}
[[gnu::weak]] void AIServerObjectManager::RemoveFromGrid(AIServerObjectBase* object) {}
// The nine cells aren't written, not even with null, so the caller may look at them only after
// true.
[[gnu::weak]] bool AIServerObjectManager::GetGridNeighbours(std::array<AIGridCell*, 9>& out, const LTVector& position) {
    return false;
}
[[gnu::weak]] void AIServerObjectManager::UpdateDeadAIObjects() {}
[[gnu::weak]] void AIServerObjectManager::LoadControlSet(int stageKey) {}
[[gnu::weak]] void AIServerObjectManager::UpdateJoinedPlayers() {}
// Both overloads need a weak body of their own, as they are separate symbols. A replacement must
// match the parameters and const exactly; otherwise it is another function, and this one stays in
// use.
[[gnu::weak]] AIServerObject* AIServerObjectManager::CreateAIObject(AICreateRecord& row) { return nullptr; }
// The row isn't changed, so a caller that counts created objects by it sees none.
[[gnu::weak]] AIServerObject* AIServerObjectManager::CreateAIObject(AICreateRecord& row, int respawnMode,
                                                                    HOBJECT target, bool defer) {
    return nullptr;
}
// Null for every index, 0 included, so the result must be tested before use.
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::GetAIObject(int aiIndex) { return nullptr; }
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::GetAIObjectByHandle(HOBJECT object) { return nullptr; }
// Finds nothing even after ToggleDeferredAIObject was called for the same object.
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::FindDeferredAIObjectByHandle(HOBJECT object) {
    return nullptr;
}
[[gnu::weak]] AIServerObjectBase* AIServerObjectManager::FindDeferredAIObjectByControlKey(int key) { return nullptr; }
[[gnu::weak]] AIServerObject* AIServerObjectManager::FindBossAIObject() { return nullptr; }
[[gnu::weak]] AIServerObject* AIServerObjectManager::FindSpecialAIObject() { return nullptr; }
[[gnu::weak]] AIServerObject* AIServerObjectManager::FindPatrolAIObject() { return nullptr; }
// The list isn't emptied: what the caller had in it is still there after false.
[[gnu::weak]] bool AIServerObjectManager::FindAIObjectsInSphere(std::vector<AIServerObjectBase*>& out,
                                                                const LTVector& centre, float radius,
                                                                std::uint32_t mask) {
    return false;
}
// False even right after QueuePendingAdd, so this can't be used to wait for an object.
[[gnu::weak]] bool AIServerObjectManager::IsPendingAdd(const AIServerObjectBase* object) const { return false; }
[[gnu::weak]] void AIServerObjectManager::StartRound(int stage) {}
[[gnu::weak]] void AIServerObjectManager::SetRound(int round) {}
[[gnu::weak]] void AIServerObjectManager::ResetSpawnCounters() {}
// Agrees with SumRoundRowCounts, which answers 0: a round without rows has nothing to create.
[[gnu::weak]] AICreateRecord* AIServerObjectManager::FindRoundRow(int round, int objectTypeId) { return nullptr; }
[[gnu::weak]] AICreateRecord* AIServerObjectManager::FindEventRow(int objectTypeId) { return nullptr; }
[[gnu::weak]] int AIServerObjectManager::SumRoundRowCounts(int round, int objectTypeId) { return 0; }
[[gnu::weak]] void AIServerObjectManager::OnEventStartAIControl(int eventKey, bool defer) {}
[[gnu::weak]] void AIServerObjectManager::OnBurrowStartAIControl(int burrowKey, const AIBurrowSite& site,
                                                                 CPlayerObj* player) {}
[[gnu::weak]] void AIServerObjectManager::OnTriggerStartAIControl(int triggerKey) {}
// The name is only a view and isn't kept here, so the caller's text need not outlive the call.
[[gnu::weak]] void AIServerObjectManager::QueueEventSpawn(int kind, AIServerObjectBase* source, AIServerObject* object,
                                                          float degrees, float rate, std::string_view name) {}
[[gnu::weak]] void AIServerObjectManager::ToggleDeferredAIObject(HOBJECT object) {}
[[gnu::weak]] void AIServerObjectManager::SetAnnouncedByValue(int group) {}
[[gnu::weak]] void AIServerObjectManager::StartGroupEvent(int dropIndex) {}
[[gnu::weak]] void AIServerObjectManager::StartKillTimer() {}
// False means that no object had this target, so there is nothing to choose anew.
[[gnu::weak]] bool AIServerObjectManager::ForgetTarget(BaseClass* object) { return false; }
[[gnu::weak]] bool AIServerObjectManager::RepositionAIObjects() { return false; }
[[gnu::weak]] void AIServerObjectManager::SetClientParams(const GAMEPROTO_CS_GET_EVENT_SOCKET& message) {}
[[gnu::weak]] void AIServerObjectManager::MoveFirstAIObjectTo(const LTVector& position) {}
[[gnu::weak]] void AIServerObjectManager::ApplyWeaponBlastToAIObjects(const LTVector& position) {}
[[gnu::weak]] void AIServerObjectManager::SetDodgeZonePoint(int zone, const LTVector& position, bool flag) {}
// Null even for a zone that SetDodgeZonePoint was given, as no point is stored.
[[gnu::weak]] const LTVector* AIServerObjectManager::GetDodgeZonePoint(int zone) const { return nullptr; }
[[gnu::weak]] void AIServerObjectManager::UpdateDodgeZoneWeights(int zone) {}
// Moves no body; AIBody::Advance below is just as inert, so positions stay as they are.
[[gnu::weak]] void AIServerObjectManager::StepBodies(float seconds) {}
[[gnu::weak]] void AIServerObjectManager::QueryBodyGrid(const LTVector& position, const LTVector& direction,
                                                        float speed, float seconds, CPlayerObj* player) {}
[[gnu::weak]] void AIServerObjectManager::ApplyRoundKick(CPlayerObj* player) {}
[[gnu::weak]] void AIServerObjectManager::QueueBodyKill(AIServerObject* object, CPlayerObj* player) {}
[[gnu::weak]] void AIServerObjectManager::ForEachWaveAIObject() {}
[[gnu::weak]] void AIServerObjectManager::NotifyTowerDestroyed(int team, HOBJECT tower) {}
[[gnu::weak]] AIServerObject* AIServerObjectManager::GetGroupHead() { return nullptr; }
// 0 here goes with a null head, so the phase alone doesn't tell whether there is a group.
[[gnu::weak]] int AIServerObjectManager::GetGroupHeadPhase() { return 0; }
[[gnu::weak]] void AIServerObjectManager::SplitChain(AIServerObject* object) {}
[[gnu::weak]] void AIServerObjectManager::CheckGroupGaps(int groupKey, int chain) {}
[[gnu::weak]] void AIServerObjectManager::ForwardDamageToHead(HOBJECT attacker, int weaponId, int amount,
                                                              int groupKey) {}
[[gnu::weak]] void AIServerObjectManager::KillBarrierStage(int stage) {}
[[gnu::weak]] void AIServerObjectManager::RecordPatternPoint(const LTVector& position, AIServerObject* object,
                                                             bool force) {}
[[gnu::weak]] void AIServerObjectManager::OnHeadPhaseChange() {}
// False says that no group was stopped, which fits ResumeFirstGroupIfFree having nothing to
// resume.
[[gnu::weak]] bool AIServerObjectManager::StopFirstGroup() { return false; }
[[gnu::weak]] void AIServerObjectManager::ResumeFirstGroupIfFree() {}
[[gnu::weak]] void AIServerObjectManager::CommandGroupSkill(int skillType) {}
[[gnu::weak]] void AIServerObjectManager::WalkForward(AIServerObject* object) {}
[[gnu::weak]] void AIServerObjectManager::WalkBack(AIServerObject* object) {}
[[gnu::weak]] void AIServerObjectManager::SendBossToMakeRot(AIServerObject* object) {}

// The record stays as it was, so the old target must not be taken for the new one.
[[gnu::weak]] bool AITargetRecord::Set(int type, HOBJECT object) { return false; }
[[gnu::weak]] void AIBody::Advance(float seconds) {}

[[gnu::weak]] void AIObjectGrid::Insert(AIServerObjectBase* object) {}
[[gnu::weak]] void AIObjectGrid::UpdateCell(AIServerObjectBase* object) {}
[[gnu::weak]] void AIObjectGrid::Remove(AIServerObjectBase* object) {}
// The same contract as the manager's GetGridNeighbours: after false the cells are unwritten.
[[gnu::weak]] bool AIObjectGrid::GetNeighbours(std::array<AIGridCell*, 9>& out, const LTVector& position) {
    return false;
}
[[gnu::weak]] void AIObjectGrid::ResolveTackle(const LTVector& position, const LTVector& direction, float speed,
                                               float seconds, CPlayerObj* player) {}
// -1 is no valid index and has to be tested before a cell is looked up with it.
[[gnu::weak]] int AIObjectGrid::GetCellIndex(const LTVector& position) const { return -1; }
[[gnu::weak]] bool AIState::SearchStructureTarget() { return false; }
[[gnu::weak]] void AIState::CheckTargetLoss() {}
// False means "still valid", also without any target, so a caller needs its own test for null.
[[gnu::weak]] bool AIState::IsTargetInvalid() { return false; }
[[gnu::weak]] bool AIState::IsChaseTimedOut() { return false; }
[[gnu::weak]] void AIState::ChooseSkill() {}
// This and the next two answer null together, so a state finds nobody to attack or to walk to.
[[gnu::weak]] CCharacter* AIState::FindTargetInRange(float range) const { return nullptr; }
[[gnu::weak]] CCharacter* AIState::FindTargetInEngageRange() const { return nullptr; }
[[gnu::weak]] CCharacter* AIState::SelectMoveTarget() const { return nullptr; }
[[gnu::weak]] bool AIObjectController::Init() { return false; }
[[gnu::weak]] void AIObjectController::ClearStates() {}
[[gnu::weak]] void AIObjectController::Update() {}
[[gnu::weak]] void AIObjectController::ResetToNone() {}
// The state stays the same after false; code that must run on entering a state should depend on
// true.
[[gnu::weak]] bool AIObjectController::ChangeState(int kind) { return false; }
[[gnu::weak]] bool AIObjectController::ChangeStateNow(int kind) { return false; }
// An empty pointer for every kind. Whoever stores it must test it before the first update.
[[gnu::weak]] std::unique_ptr<AIState> CreateDefaultAIState(int kind, AIServerObjectBase* owner,
                                                            AIObjectController* controller) {
    return nullptr;
}
