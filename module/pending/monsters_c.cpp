/*
 * Keeps a monster's basic life: it is prepared from a creation record, spawned, and marked dead.
 * ApplyCreationRecord comes before SpawnAt, which takes its health from the type data stored
 * there. SetOwnerManager must also precede SpawnAt if the monster is to be offered to the grid. On
 * death, the creation record and the owner manager learn of it. The remaining methods hand over to
 * a base class or leave the object unchanged.
 */
#include "ai/controller.h"
#include "ai/object_manager.h"
#include "ai/server_object.h"
#include "data/ai_tables.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

// The simplest life: a monster stands where it appeared until it dies.

[[gnu::weak]] void AIServerObject::InitialUpdate(void* data, float value, bool aiObject) {
    CCharacter::InitialUpdate(data, value, aiObject);
    m_pController = CreateController();
}
[[gnu::weak]] void AIServerObject::Update() { CCharacter::Update(); }
// Marks the monster dead before telling the manager, so the callback sees the final state. Health
// is forced to zero: a hit that left -20 ends as 0. Writing the death time needs both a creation
// record and a round manager; if one is null, only that step is skipped.
[[gnu::weak]] void AIServerObject::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    m_bAlive = false;
    m_nHealth = 0;
    if (m_pCreateInfo && g_pRoundMgr) m_pCreateInfo->fDeathTime = g_pRoundMgr->m_fRoundPlayTime;
    if (m_pOwnerManager) m_pOwnerManager->OnAIObjectDied(this);
}
[[gnu::weak]] void AIServerObject::CountKill(const KillRecord& kill) { CCharacter::CountKill(kill); }
[[gnu::weak]] void AIServerObject::ReleaseParts() { AIServerObjectBase::ReleaseParts(); }
[[gnu::weak]] void AIServerObject::ResetForReuse() { AIServerObjectBase::ResetForReuse(); }
[[gnu::weak]] void AIServerObject::StartDespawnTimer(std::uint32_t milliseconds) {
    AIServerObjectBase::StartDespawnTimer(milliseconds);
}
[[gnu::weak]] std::unique_ptr<AIObjectController> AIServerObject::CreateController() {
    return std::make_unique<AIObjectController>(this);
}
// Starts at full health: with a stored type maximum of 500, both m_nMaxHealth and m_nHealth become
// 500. Without an owner manager the grid step is skipped, yet the monster still counts as spawned.
[[gnu::weak]] void AIServerObject::SpawnAt(std::uint16_t weaponId, int spawnNode) {
    m_bAlive = true;
    m_nHealth = m_nMaxHealth = m_AIData.nMaxHealth;
    m_nSpawnNodeId = spawnNode;
    if (m_pOwnerManager) m_pOwnerManager->InsertIntoGrid(this);
    SetSpawned(true);
}
[[gnu::weak]] void AIServerObject::AttachPart(int partId) {}
[[gnu::weak]] void AIServerObject::Spawn(std::uint16_t weaponId, int spawnNode, const LTVector* position,
                                         const LTRotation* rotation) {}
[[gnu::weak]] void AIServerObject::UpdateMovement() {}
[[gnu::weak]] void AIServerObject::Reset() {}
[[gnu::weak]] void AIServerObject::SetAttackStance(bool on, float interval, float range, int damage) {}
[[gnu::weak]] void AIServerObject::ScaleDamage(int& damage) {}
[[gnu::weak]] void AIServerObject::SetOwnerManager(AIServerObjectManager* manager) { m_pOwnerManager = manager; }
// Both lookups happen before the first write, so a false result leaves the monster as it was. The
// row must not be null. Values come from the row and the type; the strength row merely has to
// exist.
[[gnu::weak]] bool AIServerObject::ApplyCreationRecord(const AICreateRecordPtr& row, int level) {
    const auto type = FindAIObjectTypeRow(row->nObjectTypeId);
    if (!type || !FindAIStrengthRow(row->nStatId)) return false;
    m_pCreateInfo = row;
    m_nOwnerIndex = row->nControlKey;
    m_nAITableIndex = row->nAITableIndex;
    m_eBehaviorState = row->eStartState;
    m_AIData.nTypeId = type->nId;
    m_AIData.nMaxHealth = type->nHealth;
    return true;
}
[[gnu::weak]] bool AIServerObject::LoadAIControlRow(int tableIndex) { return false; }
[[gnu::weak]] void AIServerObject::ApplyTypeRow(const AIObjectTypeRow& type, const AIStrengthRow& strength) {}
[[gnu::weak]] void AIServerObject::ApplySpawnRows(const AIModelRow& model, const AIObjectTypeRow& type) {}
[[gnu::weak]] void AIServerObject::SetSpawnAnimation(std::string_view animation) {}
[[gnu::weak]] void AIServerObject::StartLifeTimer() {}
[[gnu::weak]] void AIServerObject::LoadDropFlag() {}
[[gnu::weak]] bool AIServerObject::StopSpinSkill() { return false; }
[[gnu::weak]] void AIServerObject::SendDamageMessageId() {}
[[gnu::weak]] void AIServerObject::StartGrabTimer() {}
[[gnu::weak]] AIServerObject* AIServerObject::GetLinkedAIObject() const { return nullptr; }
[[gnu::weak]] bool AIServerObject::PickPatrolRoute(LTVector* start) { return false; }
