/*
 * Supplies weak CPlayerObj methods around respawn and death, which the linker drops in favour of a
 * non-weak definition of the same method. Respawn, ResumedRespawn, OnDeath and OnPlayerNoDie pass
 * their arguments on to CCharacter, while the others do nothing or return a fixed value.
 */
#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    // The CCharacter:: qualifier is needed: an unqualified call would find this same method again
    // and recurse without end.
    CCharacter::Respawn(nano, option, respawnCode);
}
[[gnu::weak]] bool CPlayerObj::ResumedRespawn(bool nano) { return CCharacter::ResumedRespawn(nano); }
[[gnu::weak]] void CPlayerObj::SendWaveRespawn() {}
[[gnu::weak]] int CPlayerObj::CountBagWeaponsWithFlags(std::uint32_t) const { return 0; }
[[gnu::weak]] void CPlayerObj::RefillChargeRecords() {}
[[gnu::weak]] void CPlayerObj::ResetItemGridState() {}
[[gnu::weak]] void CPlayerObj::ReleaseItemGridWeapons() {}
[[gnu::weak]] void CPlayerObj::ResetGhostGauge() {}
[[gnu::weak]] void CPlayerObj::StartGhostGauge() {}
[[gnu::weak]] void CPlayerObj::InitSlidingAndRoundKick() {}
[[gnu::weak]] void CPlayerObj::SendInitTackle(std::uint8_t) {}
[[gnu::weak]] void CPlayerObj::SendRoundKickResult(int, bool) {}
[[gnu::weak]] void CPlayerObj::OnDeath(CCharacter* killer, const DeathBlow& blow) { CCharacter::OnDeath(killer, blow); }
[[gnu::weak]] void CPlayerObj::OnPlayerNoDie(CCharacter* killer, const DeathBlow& blow) {
    CCharacter::OnPlayerNoDie(killer, blow);
}
[[gnu::weak]] void CPlayerObj::RecordHit(const HitReport&) {}
[[gnu::weak]] void CPlayerObj::ClearHitRecords() {}
// Leaves the span and the three reference outputs untouched, so a caller must initialise them
// before reading them.
[[gnu::weak]] void CPlayerObj::GetResultStats(std::span<HitStatistics>, float&, float&, int&) const {}
[[gnu::weak]] bool CPlayerObj::OfferKillerWeaponForScan(CCharacter*, const WeaponBute*) { return false; }
[[gnu::weak]] void CPlayerObj::RestoreFullHealth() {}
[[gnu::weak]] bool CPlayerObj::SendPlayerWarp(const LTVector&) { return false; }
