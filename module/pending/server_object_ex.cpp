/*
 * Adds weak targeting, weapon, attack and setup methods to AIServerObjectEx. Queries answer with
 * false, 0, a null pointer or a value-initialised object, and no weapon, aggro candidate or attack
 * index is remembered. Setters therefore do not affect later getters.
 */
#include "ai/server_object_ex.h"

#include "ai/controller.h"

[[gnu::weak]] void AIServerObjectEx::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {}
// Returns an empty unique_ptr, so the caller receives no controller and must test the pointer
// before using it.
[[gnu::weak]] std::unique_ptr<AIObjectController> AIServerObjectEx::CreateController() { return nullptr; }
[[gnu::weak]] void AIServerObjectEx::SetFacing(const LTVector& direction) {}
// A value-initialised vector, not one derived from the object's position or facing.
[[gnu::weak]] LTVector AIServerObjectEx::GetFirePosition() { return {}; }
[[gnu::weak]] bool AIServerObjectEx::IsTargetAlive() { return false; }
[[gnu::weak]] void AIServerObjectEx::OnTargetLost(HOBJECT target, int reason) {}
// Ignores the attacker and returns a value-initialised handle, so the result need not equal the
// attacker passed in.
[[gnu::weak]] HOBJECT AIServerObjectEx::ResolveTarget(HOBJECT attacker, const DamageStruct& hit) { return {}; }
[[gnu::weak]] bool AIServerObjectEx::CompareAggro(HOBJECT present, HOBJECT other) { return false; }
[[gnu::weak]] bool AIServerObjectEx::IsInSearchArea(const LTVector& point) { return false; }
[[gnu::weak]] void AIServerObjectEx::AddAllPlayersAsAggroCandidates() {}
// Neither string is stored, so GetWeaponItemId still returns 0 after a weapon is added.
[[gnu::weak]] void AIServerObjectEx::AddWeapon(const std::string& weaponClass, const std::string& scriptClass) {}
[[gnu::weak]] void AIServerObjectEx::ChangeWeaponByIndex(int index) {}
[[gnu::weak]] std::uint16_t AIServerObjectEx::GetWeaponItemId() { return 0; }
[[gnu::weak]] void AIServerObjectEx::StartAttack(int attack) {}
[[gnu::weak]] void AIServerObjectEx::StopAttack(int attack) {}
[[gnu::weak]] void AIServerObjectEx::RequestStopAttack() {}
// Stays false after StartAttack, which records nothing.
[[gnu::weak]] bool AIServerObjectEx::IsAttacking() { return false; }
[[gnu::weak]] void AIServerObjectEx::SetAttackIndex(int attack) {}
// Zero for any attack index, negative ones included, because the index is not used for a lookup.
[[gnu::weak]] float AIServerObjectEx::GetFireRange(int attack) { return 0; }
[[gnu::weak]] float AIServerObjectEx::GetCurrentFireRange() { return 0; }
[[gnu::weak]] void AIServerObjectEx::DelayedAttack(AIWeapon* weapon) {}
[[gnu::weak]] void AIServerObjectEx::LoadKindRecord() {}
[[gnu::weak]] void AIServerObjectEx::ApplyTuning() {}
[[gnu::weak]] void AIServerObjectEx::InitSkill(int skillSet, float seconds) {}
[[gnu::weak]] float AIServerObjectEx::GetDownAnimLength() { return 0; }
[[gnu::weak]] void AIServerObjectEx::InitPatternState(int tableIndex) {}
