#include "ai/controller.h"
#include "ai/server_object.h"

[[gnu::weak]] void AIServerObject::InitialUpdate(void* data, float value, bool aiObject) {
    CCharacter::InitialUpdate(data, value, aiObject);
}
[[gnu::weak]] void AIServerObject::Update() { CCharacter::Update(); }
[[gnu::weak]] void AIServerObject::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    CCharacter::OnDeath(killer, blow);
}
[[gnu::weak]] void AIServerObject::CountKill(const KillRecord& kill) { CCharacter::CountKill(kill); }
[[gnu::weak]] void AIServerObject::ReleaseParts() { AIServerObjectBase::ReleaseParts(); }
[[gnu::weak]] void AIServerObject::ResetForReuse() { AIServerObjectBase::ResetForReuse(); }
[[gnu::weak]] void AIServerObject::StartDespawnTimer(std::uint32_t milliseconds) {
    AIServerObjectBase::StartDespawnTimer(milliseconds);
}
[[gnu::weak]] std::unique_ptr<AIObjectController> AIServerObject::CreateController() { return nullptr; }
[[gnu::weak]] void AIServerObject::SpawnAt(std::uint16_t weaponId, int spawnNode) {}
[[gnu::weak]] void AIServerObject::AttachPart(int partId) {}
[[gnu::weak]] void AIServerObject::Spawn(std::uint16_t weaponId, int spawnNode, const LTVector* position,
                                         const LTRotation* rotation) {}
[[gnu::weak]] void AIServerObject::UpdateMovement() {}
[[gnu::weak]] void AIServerObject::Reset() {}
[[gnu::weak]] void AIServerObject::SetAttackStance(bool on, float interval, float range, int damage) {}
[[gnu::weak]] void AIServerObject::ScaleDamage(int& damage) {}
[[gnu::weak]] void AIServerObject::SetOwnerManager(AIServerObjectManager* manager) {}
[[gnu::weak]] bool AIServerObject::ApplyCreationRecord(const AICreateRecordPtr& row, int level) { return false; }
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
