/*
 * Applies damage and ends a monster's life, while target choice, skills and phases are left alone.
 * ApplyDamage lowers health and calls OnDeath at zero or below; Kill goes there directly. OnDeath
 * clears the alive flag, so later calls to ApplyDamage are turned away. The other methods pass to
 * CCharacter or AIServerObjectBase, or return a neutral result.
 */
#include "ai/controller.h"
#include "ai/server_object.h"

// With 100 health, a hit of 30 leaves 70, and a further hit of 90 gives -20, which triggers
// OnDeath and is reset to 0 there. A third hit returns false because the alive check comes first;
// without it, OnDeath would run again and overwrite the death time.
[[gnu::weak]] bool AIServerObject::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    if (!m_bAlive) return false;
    m_nHealth -= TruncateToInt32(hit.m_fDamageAmount);
    // A null killer and a default blow are passed, so a replacement of OnDeath must accept both.
    if (m_nHealth <= 0) OnDeath(nullptr, {});
    return true;
}
// Takes CCharacter's path and does not call ApplyDamage itself, so a rule added to ApplyDamage is
// not automatically in force for damage from monsters.
[[gnu::weak]] bool AIServerObject::ApplyDamageFromAI(HOBJECT attacker, DamageStruct& hit, StrikeKills* kills) {
    return CCharacter::ApplyDamageFromAI(attacker, hit, kills);
}
[[gnu::weak]] void AIServerObject::ResetForRound() { CCharacter::ResetForRound(); }
[[gnu::weak]] bool AIServerObject::ChangeWeapon(int slot) { return CCharacter::ChangeWeapon(slot); }
[[gnu::weak]] bool AIServerObject::AddPlayerInfo(CCharacter* character) {
    return AIServerObjectBase::AddPlayerInfo(character);
}
[[gnu::weak]] bool AIServerObject::IsReachable(const LTVector& from, const LTVector& to, bool check) {
    return AIServerObjectBase::IsReachable(from, to, check);
}
[[gnu::weak]] void AIServerObject::SyncToClient(HCLIENT client) { AIServerObjectBase::SyncToClient(client); }
[[gnu::weak]] void AIServerObject::ApplySlowEffect(CCharacter* attacker, const WeaponBute* weapon) {
    AIServerObjectBase::ApplySlowEffect(attacker, weapon);
}
// Skips the health subtraction and relies on OnDeath to set health to zero. The cause, attacker,
// damage type and weapon don't reach OnDeath and don't affect the result.
[[gnu::weak]] bool AIServerObject::Kill(int cause, BaseClass* attacker, int damageType, int weaponId) {
    OnDeath(nullptr, {});
    return true;
}
[[gnu::weak]] void AIServerObject::ApplyHitSlow(const DamageStruct& hit) { AIServerObjectBase::ApplyHitSlow(hit); }
[[gnu::weak]] void AIServerObject::SelfDestruct(BaseClass* attacker) {}
[[gnu::weak]] void AIServerObject::AddDamageToPlayerInfo(CCharacter* character, int amount) {}
[[gnu::weak]] void AIServerObject::UpdateSlowEffects() {}
[[gnu::weak]] void AIServerObject::AddSlowEffect(const DamageStruct& hit, const WeaponBute& weapon) {}
[[gnu::weak]] void AIServerObject::SetTarget(int type, HOBJECT target) {}
// Null means no candidate, which fits ResetPlayerInfo and RemovePlayerInfo having no entries to
// change here.
[[gnu::weak]] CCharacter* AIServerObject::PickPlayerInfo(int mode) { return nullptr; }
[[gnu::weak]] void AIServerObject::ResetPlayerInfo(CCharacter* character) {}
[[gnu::weak]] void AIServerObject::RemovePlayerInfo(CCharacter* character) {}
[[gnu::weak]] void AIServerObject::ClearSlowEffects() {}
[[gnu::weak]] void AIServerObject::ClearDeathList() {}
[[gnu::weak]] bool AIServerObject::IsInBlastRange(const LTVector& point, float range) { return false; }
[[gnu::weak]] void AIServerObject::DamageTargetNear(const LTVector* position) {}
[[gnu::weak]] void AIServerObject::OnZumaDiveRequest(int kind) {}
[[gnu::weak]] bool AIServerObject::IsWallNavi(bool force) { return false; }
[[gnu::weak]] bool AIServerObject::PickStrikeTarget() { return false; }
[[gnu::weak]] void AIServerObject::ApplyStartMove(const AIDataRow& row) {}
[[gnu::weak]] void AIServerObject::ApplyTargetingSettings(const AIDataRow& row) {}
// The skill pointer is not dereferenced, so null is accepted here and gives false like a real
// skill.
[[gnu::weak]] bool AIServerObject::UseSkill(Skill* skill) { return false; }
[[gnu::weak]] bool AIServerObject::UseSkillById(int skillType) { return false; }
[[gnu::weak]] void AIServerObject::SetSkillSet(int skillSet) {}
[[gnu::weak]] void AIServerObject::SetSkillPhase(int phase, bool force) {}
[[gnu::weak]] void AIServerObject::PlayEventAnimation(std::string_view animation) {}
[[gnu::weak]] void AIServerObject::ResetAnimRate() {}
[[gnu::weak]] void AIServerObject::RestoreAnimRate() {}
[[gnu::weak]] void AIServerObject::StartReturnHome(const LTVector& home) {}
[[gnu::weak]] void AIServerObject::UpdateWeaknessSkill() {}
[[gnu::weak]] void AIServerObject::UpdateDeathDestruct() {}
[[gnu::weak]] void AIServerObject::FlushDamagePerSecond() {}
[[gnu::weak]] void AIServerObject::UpdatePhases() {}
[[gnu::weak]] void AIServerObject::UpdateKnockRecovery() {}
[[gnu::weak]] void AIServerObject::UpdateDamageOverTime() {}
[[gnu::weak]] void AIServerObject::DischargePlasmaKnifeGauge(HOBJECT attacker, const DamageStruct& hit) {}
// The amount is passed by reference but left alone: 40 in, 40 out.
[[gnu::weak]] void AIServerObject::ApplyVVIPDamageBonus(const DamageStruct& hit, CCharacter* attacker, int& amount) {}
[[gnu::weak]] void AIServerObject::SendChangeAIHP(int health, int maxHealth) {}
