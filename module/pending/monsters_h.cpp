#include "ai/behavior_tree.h"
#include "ai/controller_ex.h"
#include "ai/inventory.h"
#include "ai/weapon.h"

[[gnu::weak]] void FSM::DefineState(int index, FSMState state) {}
[[gnu::weak]] bool FSM::ChangeState(int index) { return false; }
[[gnu::weak]] bool FSM::SetTimedNextState(int index, float seconds) { return false; }
[[gnu::weak]] void FSM::Update(float seconds) {}
[[gnu::weak]] bool FSM::SendEvent(int event, int parameter) { return false; }
[[gnu::weak]] void FSM::Reset(bool clearStates) {}

[[gnu::weak]] bool AIObjectControllerEx::Init() { return AIObjectController::Init(); }
[[gnu::weak]] void AIObjectControllerEx::Update() { AIObjectController::Update(); }
[[gnu::weak]] void AIObjectControllerEx::Reset() { AIObjectController::Reset(); }
[[gnu::weak]] void AIObjectControllerEx::ClearTarget() { AIObjectController::ClearTarget(); }
[[gnu::weak]] void AIObjectControllerEx::OnStateChanged(int index) { FSM::OnStateChanged(index); }
[[gnu::weak]] AI2MapWayPoint* AIObjectControllerEx::GetPathNode() { return nullptr; }
[[gnu::weak]] CCharacter* AIObjectControllerEx::GetTargetCharacter() const { return nullptr; }
[[gnu::weak]] bool AIObjectControllerEx::SetTarget(HOBJECT target, int reason) { return false; }
[[gnu::weak]] bool AIObjectControllerEx::TakeOwnerPendingTarget() { return false; }
[[gnu::weak]] bool AIObjectControllerEx::HasTarget() const { return false; }
[[gnu::weak]] LTVector AIObjectControllerEx::GetOwnerPosition() const { return {}; }
[[gnu::weak]] void AIObjectControllerEx::SetOwnerPosition(const LTVector& position) {}
[[gnu::weak]] void AIObjectControllerEx::MoveToward(const LTVector& point, bool turn) {}
[[gnu::weak]] void AIObjectControllerEx::StartAttack(int attack) {}
[[gnu::weak]] void AIObjectControllerEx::CancelAttack(int attack) {}
[[gnu::weak]] bool AIObjectControllerEx::IsAttacking() const { return false; }
[[gnu::weak]] bool AIObjectControllerEx::CheckSequenceStep(AIWeapon* weapon) { return false; }
[[gnu::weak]] float AIObjectControllerEx::GetAttackRange(int attack) const { return 0; }
[[gnu::weak]] float AIObjectControllerEx::GetCurrentAttackRange() const { return 0; }
[[gnu::weak]] void AIObjectControllerEx::ChangeWeapon(int index) {}
[[gnu::weak]] void AIObjectControllerEx::OnDamaged(HOBJECT attacker, const DamageStruct* hit) {}
[[gnu::weak]] void AIObjectControllerEx::AddDamage(HOBJECT attacker, int amount) {}
[[gnu::weak]] int AIObjectControllerEx::GetDamageBy(HOBJECT attacker) const { return 0; }
[[gnu::weak]] float AIObjectControllerEx::GetSearchRange() const { return 0; }
[[gnu::weak]] void AIObjectControllerEx::SetJump(const LTVector& target, float timeRate, float angle,
                                                 float launchSpeed) {}
[[gnu::weak]] void AIObjectControllerEx::UpdateJump() {}
[[gnu::weak]] bool AIObjectControllerEx::IsBusy() const { return false; }
[[gnu::weak]] void AIObjectControllerEx::UpdateTarget(bool dropInvalid) {}
[[gnu::weak]] void AIObjectControllerEx::BuildBehaviorTree() {}
[[gnu::weak]] std::unique_ptr<AIState> AIObjectControllerEx::CreateState(int kind, AIServerObjectBase* owner,
                                                                         AIObjectController* controller) {
    return {};
}
[[gnu::weak]] bool AIObjectControllerEx::CanChooseSkill() const { return false; }
[[gnu::weak]] void AIObjectControllerEx::ChooseAndStartSkill() {}
[[gnu::weak]] bool AIObjectControllerEx::IsTargetInCurrentAttackRange() const { return false; }
[[gnu::weak]] bool AIObjectControllerEx::IsTargetInAttackRange(int attack) const { return false; }
[[gnu::weak]] bool AIObjectControllerEx::AttackIfInRange(int attack) { return false; }
[[gnu::weak]] void AIObjectControllerEx::StopOwner() {}
[[gnu::weak]] void AIObjectControllerEx::TurnToward(const LTVector& point) {}
[[gnu::weak]] LTVector AIObjectControllerEx::GetTargetPosition() const { return {}; }
[[gnu::weak]] void AIObjectControllerEx::SetOwnerStateFlag(bool on) {}
[[gnu::weak]] bool AIObjectControllerEx::GetOwnerStateFlag() const { return false; }
[[gnu::weak]] bool AIObjectControllerEx::IsInSearchArea(const LTVector& point) const { return false; }
[[gnu::weak]] void AIObjectControllerEx::SetWeaponAttackIndex(int attack) {}
[[gnu::weak]] void AIObjectControllerEx::AdvanceToNextNode() {}
[[gnu::weak]] void AIObjectControllerEx::ReanchorToNode() {}
[[gnu::weak]] bool AIObjectControllerEx::IsNodePathFinished() const { return false; }
[[gnu::weak]] bool AIObjectControllerEx::PrepareJumpToward(HOBJECT object, const LTVector& point,
                                                           const LTVector& extent) {
    return false;
}
[[gnu::weak]] void AIObjectControllerEx::PrepareJump() {}

[[gnu::weak]] std::uint32_t InventoryClass::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}

[[gnu::weak]] void AIWeapon::StartAttack(int attack) {}
[[gnu::weak]] void AIWeapon::StopAttack(int attack) {}
[[gnu::weak]] void AIWeapon::RequestStop() {}
[[gnu::weak]] bool AIWeapon::ResetAttackState() { return false; }
[[gnu::weak]] void AIWeapon::Equip() {}
[[gnu::weak]] float AIWeapon::GetFireRange(int attack) const { return 0; }
[[gnu::weak]] void AIWeapon::DealDamage(HOBJECT victim, int damageType, float amount, bool flag) {}
[[gnu::weak]] void AIWeapon::QueueAttack(int attack) {}
[[gnu::weak]] void AIWeapon::Fire() {}
[[gnu::weak]] void AIWeapon::FireFromSocket(int attack) {}
[[gnu::weak]] void AIWeapon::OnRefireCheck() {}
[[gnu::weak]] float AIWeapon::GetFireInterval(int attack) const { return 0; }
[[gnu::weak]] bool AIWeapon::CanContinueAttack() { return false; }
[[gnu::weak]] bool AIWeapon::IsAttackQueued(int attack) const { return false; }
[[gnu::weak]] LTRotation AIWeapon::GetFireRotation(const LTVector& from) { return {}; }
[[gnu::weak]] int AIWeapon::GetAttackDamage(int attack) const { return 0; }

[[gnu::weak]] void AIWeaponEx::OnAddedToInventory() { AIWeapon::OnAddedToInventory(); }
[[gnu::weak]] void AIWeaponEx::InitScript() { AIWeapon::InitScript(); }
[[gnu::weak]] float AIWeaponEx::GetFireInterval(int attack) const { return AIWeapon::GetFireInterval(attack); }
[[gnu::weak]] void AIWeaponEx::HandleFireType0() { AIWeapon::HandleFireType0(); }
[[gnu::weak]] void AIWeaponEx::HandleFireType2() { AIWeapon::HandleFireType2(); }
[[gnu::weak]] bool AIWeaponEx::DealDelayedDamage() { return false; }
[[gnu::weak]] void AIWeaponEx::FaceTarget() {}
[[gnu::weak]] float AIWeaponEx::GetDamageRange(int attack) const { return 0; }
[[gnu::weak]] bool AIWeaponEx::GetScriptFloat(std::string_view name, float& out) const { return false; }

[[gnu::weak]] InventoryClass* AIInventory::CreateWeapon(const std::string& weaponClass) { return nullptr; }
[[gnu::weak]] bool AIInventory::AddItem(InventoryClass* item) { return false; }
[[gnu::weak]] void AIInventory::ChangeWeaponByIndex(int index) {}
[[gnu::weak]] void AIInventory::ChangeWeapon(AIWeapon* weapon) {}
[[gnu::weak]] void AIInventory::FinishWeaponChange() {}
[[gnu::weak]] void AIInventory::InitScripts() {}
[[gnu::weak]] void AIInventory::Clear() {}
[[gnu::weak]] void AIInventory::Update(float seconds) {}
[[gnu::weak]] void AIInventory::StartAttack(int attack) {}
[[gnu::weak]] void AIInventory::StopAttack(int attack) {}
[[gnu::weak]] void AIInventory::SetDamageBonus(int damage) {}
[[gnu::weak]] void AIInventory::SetAttackRequest(int attack) {}
[[gnu::weak]] bool AIInventory::IsAttackRequested(int attack) const { return false; }
[[gnu::weak]] void AIInventory::ClearAttackRequest(int attack) {}
[[gnu::weak]] void AIInventory::SetTimer(float seconds, bool repeat, std::string_view name) {}
[[gnu::weak]] bool AIInventory::IsTimerRunning(std::string_view name) const { return false; }
[[gnu::weak]] void AIInventory::KillTimer(std::string_view name) {}
[[gnu::weak]] void AIInventory::KillAllTimers() {}
[[gnu::weak]] void AIInventory::BindTimerCallback(std::string_view name, std::function<void()> callback) {}
