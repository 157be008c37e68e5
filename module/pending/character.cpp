/*
 * Weak defaults for the parts of CCharacter that deal with kills, score, nano forms, timed effects
 * and mode extras. A strong definition of a member replaces its default at link time, one by one,
 * without a change to callers. The void members leave the character as it was, and the queries
 * answer false, 0 or null. None of them calls another, so they need no order among themselves.
 */
#include "character/character.h"

// Each block goes when the file that it names is built.

// kill_statistics.cpp
[[gnu::weak]] void CCharacter::CountKill(const KillRecord& kill) {}
[[gnu::weak]] void CCharacter::UpdateKillStreak(std::uint32_t window) {}
[[gnu::weak]] void CCharacter::CountWeaponHit(CCharacter* attacker) {}
[[gnu::weak]] void CCharacter::CountWeaponDamageToAI(HOBJECT attacker, const DamageStruct& hit) {}
[[gnu::weak]] void CCharacter::ResetMatchRecord() {}
[[gnu::weak]] void CCharacter::ResetMatchRecordForLife() {}
[[gnu::weak]] void CCharacter::UpdateThrowAxeRage(std::uint8_t slot) {}
[[gnu::weak]] void CCharacter::CountThrowAxeRage() {}

// kill_booking.cpp
[[gnu::weak]] void CCharacter::OnKillCredit(const KillRecord& kill) {}
[[gnu::weak]] void CCharacter::OnPlayerNoDie(CCharacter* killer, const DeathBlow& blow) {}
[[gnu::weak]] void CCharacter::AddDropCandidate(std::int32_t key, std::int32_t itemId, std::int32_t tries,
                                                float chance) {}
// False even after AddDropCandidate, which keeps no candidate to roll for; ConsumeDropCandidate
// likewise has nothing to use up.
[[gnu::weak]] bool CCharacter::RollKillDrops() { return false; }
[[gnu::weak]] void CCharacter::ConsumeDropCandidate(std::int32_t key, std::int32_t itemId, std::int32_t count) {}

// score.cpp
[[gnu::weak]] void CCharacter::AddTotalKillScoreFromGivenDamage(int damage, bool toMonster, bool earnsPoints) {}
// The score members drop the points they are given, so totals stay put however often they are
// called.
[[gnu::weak]] void CCharacter::AddNanoModeScore(int event, int userNumber) {}
[[gnu::weak]] void CCharacter::ADDAIKillScorePoint(int points) {}
[[gnu::weak]] void CCharacter::ADDAIStrikeBombScorePoint(int points) {}
[[gnu::weak]] void CCharacter::AddAIRoundEndPoint(int points) {}
[[gnu::weak]] void CCharacter::AddAIStageDamage(int damage) {}
[[gnu::weak]] void CCharacter::CountAIStageEvent(int flag) {}

// nano_growth.cpp
[[gnu::weak]] void CCharacter::BecomeNano(int health, int nanoId, std::uint8_t infector, bool notify, int gameType) {}
[[gnu::weak]] void CCharacter::OnAbsorbDeadNano(bool absorbed, bool byDamage) {}
[[gnu::weak]] void CCharacter::DrainNanoHealth(int skill) {}
[[gnu::weak]] void CCharacter::BecomeHumanBoss(int health) {}
// As in BecomeHumanBoss, the health passed in is dropped, so the character keeps the health and
// form it had.
[[gnu::weak]] void CCharacter::BecomeHero(int health, std::uint8_t hero, std::uint16_t weaponId) {}
[[gnu::weak]] void CCharacter::UpdateNanoRegain() {}
[[gnu::weak]] void CCharacter::AddDamageToNano(int damage) {}

// nano_state.cpp
[[gnu::weak]] bool CCharacter::NanoTransform(int nanoId, bool addHealth, int tableMode) { return false; }
// The result is 0 whatever the hit carries, so a caller that adds it to a sum sees no change.
[[gnu::weak]] float CCharacter::GetNanoAttackDamage(const DamageStruct& hit, CCharacter* attacker) { return 0; }
// Returns false without writing damage, so a caller that passes 50 still has 50 afterwards and has
// to rely on its own value.
[[gnu::weak]] bool CCharacter::GetHumanBossHitDamage(int& damage, const DamageStruct& hit, CCharacter* attacker) {
    return false;
}
[[gnu::weak]] void CCharacter::SendNanoGhostIndex(HCLIENT client, int gameType) {}
[[gnu::weak]] void CCharacter::SendHeroIndex(HCLIENT client) {}
[[gnu::weak]] void CCharacter::SendHumanBossIndex(HCLIENT client) {}
// False tells the caller that nothing was sent; the void Send members around it give no such sign.
[[gnu::weak]] bool CCharacter::SendNanoAbilityAndSkill(int nanoId) { return false; }
[[gnu::weak]] void CCharacter::SendNanoSpecialWeapon(HCLIENT client) {}
[[gnu::weak]] void CCharacter::SendNanoGhostEveOfDeath() {}
[[gnu::weak]] void CCharacter::SendNanoGhostEndEveOfDeath() {}
[[gnu::weak]] void CCharacter::Send1000DamageToNanoGhost() {}
[[gnu::weak]] void CCharacter::SendDefenseNanoAttack(std::uint8_t infector) {}
[[gnu::weak]] void CCharacter::SendNanoPoint() {}
[[gnu::weak]] void CCharacter::SendFuryGhostIndex(bool furyGhost, bool respawned) {}
[[gnu::weak]] void CCharacter::GiveAntiNanoShield() {}
[[gnu::weak]] void CCharacter::NanoRegainHp() {}
[[gnu::weak]] void CCharacter::EndNanoRegainHp() {}
// The health is not stored, so a caller that reads it back sees the old value and not a clamped
// one.
[[gnu::weak]] void CCharacter::SetHealthClamped(int health) {}

// timed_effects.cpp
[[gnu::weak]] void CCharacter::StartTimedModifier(int kind) {}
[[gnu::weak]] void CCharacter::SendTimeItemsTo(HCLIENT client) {}
[[gnu::weak]] void CCharacter::SendAddTimeItem(int item, float value, std::uint8_t slot) {}
// False on each call, since StartTimedModifier starts nothing that could run or expire.
[[gnu::weak]] bool CCharacter::UpdateTimedModifier() { return false; }
// The target is a non-const reference, so a replacement may change it; this default leaves it
// alone.
[[gnu::weak]] bool CCharacter::RollWeaponAnimBuff(CCharacter& target, const WeaponBute& weapon) { return false; }
[[gnu::weak]] void CCharacter::StartImmortal(float seconds) {}
// StartImmortal sets no state, so there is nothing here to advance and nothing for EndImmortal to
// undo.
[[gnu::weak]] void CCharacter::UpdateImmortal() {}
[[gnu::weak]] void CCharacter::EndImmortal() {}
[[gnu::weak]] void CCharacter::StartCommanderBuff(std::uint32_t duration) {}
[[gnu::weak]] void CCharacter::UpdateCommanderBuff() {}
[[gnu::weak]] void CCharacter::AddHealthAndNotify(int health) {}
// Null stands for no match, here and in FindInventoryEntryByIds2, so the result must be tested
// before it is dereferenced.
[[gnu::weak]] OwnedItem* CCharacter::FindInventoryEntryByIds(int effectCode, int effectValue) { return nullptr; }
[[gnu::weak]] OwnedItem* CCharacter::FindInventoryEntryByIds2(int code3, int code4) { return nullptr; }

// mode_extras.cpp
[[gnu::weak]] void CCharacter::DropSoccerBall(bool lost, HCLIENT client) {}
[[gnu::weak]] void CCharacter::InitRageState() {}
[[gnu::weak]] void CCharacter::RemoveBuffById(std::uint16_t weaponId) {}
// Agrees with FindFlagBuff and TakeFlagBuff, which return null: to all three, no buff is present.
[[gnu::weak]] bool CCharacter::HasBuffId(std::uint16_t weaponId) const { return false; }
[[gnu::weak]] CBuffBase* CCharacter::FindFlagBuff(int kind) { return nullptr; }
[[gnu::weak]] CBuffBase* CCharacter::TakeFlagBuff(std::uint32_t flag, int kind) { return nullptr; }
