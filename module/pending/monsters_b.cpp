/*
 * Gives weak, effect-free answers for chained monster groups, their walking rules and area damage
 * attributes. Group lookups return null, zero or false, which together describe a world without
 * chains: no head, phase 0 and no tail. The manager's group commands don't call AIChainGroups
 * here, so replacing one side does not bring the other to life.
 */
#include "ai/attributes.h"
#include "ai/chains.h"
#include "ai/object_manager.h"
#include "ai/server_object.h"

[[gnu::weak]] AIServerObject* AIServerObjectManager::GetGroupHead() { return nullptr; }
[[gnu::weak]] int AIServerObjectManager::GetGroupHeadPhase() { return 0; }
[[gnu::weak]] void AIServerObjectManager::SplitChain(AIServerObject* object) {}
[[gnu::weak]] void AIServerObjectManager::CheckGroupGaps(int groupKey, int chain) {}
[[gnu::weak]] void AIServerObjectManager::ForwardDamageToHead(HOBJECT attacker, int weaponId, int amount,
                                                              int groupKey) {}
[[gnu::weak]] void AIServerObjectManager::KillBarrierStage(int stage) {}
[[gnu::weak]] void AIServerObjectManager::RecordPatternPoint(const LTVector& position, AIServerObject* object,
                                                             bool force) {}
[[gnu::weak]] void AIServerObjectManager::OnHeadPhaseChange() {}
// False means no group was stopped, so the matching ResumeFirstGroupIfFree has nothing to undo.
[[gnu::weak]] bool AIServerObjectManager::StopFirstGroup() { return false; }
[[gnu::weak]] void AIServerObjectManager::ResumeFirstGroupIfFree() {}
[[gnu::weak]] void AIServerObjectManager::CommandGroupSkill(int skillType) {}
[[gnu::weak]] void AIServerObjectManager::WalkForward(AIServerObject* object) {}
[[gnu::weak]] void AIServerObjectManager::WalkBack(AIServerObject* object) {}
[[gnu::weak]] void AIServerObjectManager::SendBossToMakeRot(AIServerObject* object) {}

[[gnu::weak]] void AIChainGroups::LoadRules() {}
[[gnu::weak]] void AIChainGroups::ResetRules() {}
[[gnu::weak]] void AIChainGroups::ClearGroups() {}
[[gnu::weak]] void AIChainGroups::UpdateRules(float seconds) {}
[[gnu::weak]] void AIChainGroups::UpdateWalking(float seconds) {}
// Neither the object nor the row is kept, which is why HasChains is still false after an insert
// and Remove has nothing to take out.
[[gnu::weak]] void AIChainGroups::Insert(AIServerObject& object, const AICreateRecord& row) {}
[[gnu::weak]] void AIChainGroups::Remove(AIServerObject& object) {}
[[gnu::weak]] bool AIChainGroups::HasChains(int groupKey) const { return false; }
[[gnu::weak]] AIServerObject* AIChainGroups::GetTail() const { return nullptr; }

[[gnu::weak]] bool AIServerObject::CheckZumaFinish() { return false; }
[[gnu::weak]] bool AIServerObject::CheckZumaElectrocution(bool force) { return false; }
[[gnu::weak]] void AIServerObject::UpdateGrinderDescent() {}
[[gnu::weak]] void AIServerObject::UpdateZumaBossDive() {}

// The damage output is left as the caller set it: 25 before the call is still 25 after it. Only
// the false result tells the caller that no amount was computed.
[[gnu::weak]] bool AIAttribute::ComputeFalloffDamage(HOBJECT target, const LTVector& origin, float range, float maximum,
                                                     int& damage) {
    return false;
}
[[gnu::weak]] void AIAttribute::ReleaseGroup(int groupKey, int group) {}
[[gnu::weak]] void AIAttribute::ReleaseGroupOf(int groupKey, AIServerObject& monster) {}

// Yields null for each kind, so the result must be tested before a method is called on it.
[[gnu::weak]] AIAttribute* FindAIAttribute(int kind) { return nullptr; }
