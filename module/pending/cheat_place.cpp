#include "cheat/checks.h"

[[gnu::weak]] bool CheckMountedWeaponDim(CPlayerObj*, std::uint16_t, const LTVector&, const LTVector&) { return false; }
[[gnu::weak]] bool IsMountedWeaponIndex(std::uint16_t) { return false; }
[[gnu::weak]] void KickUserPosition(CPlayerObj*, int, std::uint8_t, std::uint8_t) {}
[[gnu::weak]] float GetWeaponDamageForRoom(const WeaponBute*) { return 0; }
[[gnu::weak]] void HackCheckUserPosition::SendHackParameters(CPlayerObj*) {}
[[gnu::weak]] void HackCheckUserPosition::InitPlayer(CPlayerObj*) {}
[[gnu::weak]] void HackCheckUserPosition::ResetRecord(CPlayerObj*, std::uint8_t) {}
[[gnu::weak]] void HackCheckUserPosition::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackCheckUserPosition::SetRespawnPosition(CPlayerObj*, const LTVector&) {}
[[gnu::weak]] void HackCheckUserPosition::SetSkipCount(CPlayerObj*, std::uint8_t) {}
[[gnu::weak]] void HackCheckUserPosition::SetEventSceneState(CPlayerObj*, std::uint8_t) {}
[[gnu::weak]] void HackCheckUserPosition::PushPosition(CPlayerObj*, const LTVector&) {}
[[gnu::weak]] void HackCheckUserPosition::CheckLevitation(CPlayerObj*, const GAMEPROTO_CS_VELANDROT&) {}
[[gnu::weak]] void HackCheckUserPosition::CheckDamageZoneBox(CPlayerObj*, const GAMEPROTO_CS_VELANDROT&) {}
[[gnu::weak]] void HackCheckUserPosition::OnDamageZoneBox(CPlayerObj*, const GAMEPROTO_CS_DZBOXSIZE&) {}
[[gnu::weak]] void HackCheckUserPosition::OnReceiveWallPassPacket(CPlayerObj*, int, std::uint8_t) {}
[[gnu::weak]] void HackCheckUserPosition::OnHackAck(CPlayerObj*, int, std::uint8_t) {}
[[gnu::weak]] void HackCheckUserPosition::OnSuperJumpCheck(CPlayerObj*, std::uint8_t, bool) {}
[[gnu::weak]] void HackCheckUserPosition::CheckAfterFreezing(CPlayerObj*) {}
[[gnu::weak]] void HackDamageHack::InitPlayer(CPlayerObj*) {}
[[gnu::weak]] void HackDamageHack::AddTime(CPlayerObj*, float) {}
[[gnu::weak]] void HackDamageHack::Reset(CPlayerObj*) {}
[[gnu::weak]] bool HackDamageHack::OnReceiveShotPacket(CPlayerObj*, const ShotClaim&) { return true; }
[[gnu::weak]] bool HackDamageHack::CheckHitBox(CPlayerObj*, std::uint16_t, std::uint16_t, HOBJECT) { return true; }
[[gnu::weak]] bool HackDamageHack::CheckDamageTotals(CPlayerObj*, const GAMEPROTO_CS_CLIENTFIRE&) { return false; }
[[gnu::weak]] bool HackDamageHack::CheckWeaponDamage(CPlayerObj*, std::uint16_t, bool) { return false; }
[[gnu::weak]] bool HackDamageHack::CheckDamagePacket(CPlayerObj*, std::uint16_t, std::uint16_t, int) { return true; }
[[gnu::weak]] bool HackDamageHack::CheckDamageSource(CPlayerObj*, const LTVector&, HOBJECT, std::uint16_t, int) {
    return false;
}
[[gnu::weak]] bool HackDamageHack::CheckThrowGrenadeType(CPlayerObj*, std::uint16_t, std::uint16_t, int) {
    return true;
}
[[gnu::weak]] float HackDamageHack::ClampAIDamage(CCharacter* attacker, std::uint16_t weaponId, float damage,
                                                  bool useVVIPRate) {
    return damage;
}
[[gnu::weak]] float HackDamageHack::ClampBombStrikeDamage(std::uint16_t weaponId, float damage) { return damage; }
[[gnu::weak]] void HackDamageHack::OnVerificationAck(CPlayerObj*, std::uint8_t) {}
[[gnu::weak]] void HackEarth::InitPlayer(CPlayerObj*) {}
[[gnu::weak]] void HackEarth::SetChecker(CPlayerObj*, std::uint8_t) {}
[[gnu::weak]] void HackEarth::SendHackParameters(CPlayerObj*) {}
[[gnu::weak]] void HackEarth::OnVerificationAck(CPlayerObj*, std::uint8_t) {}
[[gnu::weak]] void HackEdit::InitPlayer(CPlayerObj*) {}
[[gnu::weak]] void HackEdit::SendTargets(CPlayerObj*, GAMEPROTO_SC_PLAYERIN&) {}
[[gnu::weak]] bool HackEdit::CheckNaNVector(CPlayerObj*, const LTVector&) { return false; }
[[gnu::weak]] void HackEdit::CheckTargetChecksums(CPlayerObj*, const GAMEPROTO_CS_CHECK_TEX&) {}
[[gnu::weak]] void HackEdit::OnResourceDuplicate(CPlayerObj*, const GAMEPROTO_CS_CHECK_TEX&) {}
[[gnu::weak]] void HackEdit::CheckFuncItems(CPlayerObj*, const GAMEPROTO_CS_CHECK_TEX&) {}
[[gnu::weak]] void HackEdit::CheckDressItems(CPlayerObj*, const GAMEPROTO_CS_CHECK_TEX&) {}
[[gnu::weak]] void HackEdit::CheckRezList(CPlayerObj*, const GAMEPROTO_CS_CHECK_TEX&) {}
[[gnu::weak]] void HackEdit::CheckWearSack(CPlayerObj*, const GAMEPROTO_CS_WEAR_SACK_REQ&) {}
[[gnu::weak]] bool HackEdit::CheckBoostingDamage(CPlayerObj*, int, int) { return false; }
[[gnu::weak]] bool HackEdit::CheckWeaponPickup(CPlayerObj*, const CWeaponItem&) { return false; }
[[gnu::weak]] void HackEdit::OnDroppedWeaponCheck(CPlayerObj*, const GAMEPROTO_CS_DROPPED_WEAPONHACKCHECK&) {}
[[gnu::weak]] void HackMoveSpeed::ResetZoneFactors() {}
[[gnu::weak]] void HackMoveSpeed::MarkSubGravityZone() {}
[[gnu::weak]] void HackMoveSpeed::AddSubGravityZone(float) {}
[[gnu::weak]] void HackMoveSpeed::AddZoneSpeedFactor(float) {}
[[gnu::weak]] void HackMoveSpeed::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackMoveSpeed::ResetIfActive(CPlayerObj*) {}
[[gnu::weak]] void HackMoveSpeed::FlagCompensation(CCharacter*) {}
[[gnu::weak]] void HackMoveSpeed::SetBoostZone(CPlayerObj*, std::uint8_t) {}
[[gnu::weak]] bool HackMoveSpeed::Detect(CPlayerObj*, std::uint16_t, const GAMEPROTO_CS_VELANDROT&) { return false; }
[[gnu::weak]] bool HackMoveSpeed::CheckHoldPosition(CPlayerObj*, const GAMEPROTO_CS_VELANDROT&) { return false; }
[[gnu::weak]] void HackEscapeWarp::ResetZoneFactors() {}
[[gnu::weak]] void HackEscapeWarp::MarkSubGravityZone() {}
[[gnu::weak]] void HackEscapeWarp::AddSubGravityZone(float) {}
[[gnu::weak]] void HackEscapeWarp::InitPlayer(CPlayerObj*) {}
[[gnu::weak]] void HackEscapeWarp::OnRespawn(CPlayerObj*) {}
[[gnu::weak]] void HackEscapeWarp::SetBoostZone(CPlayerObj*, std::uint8_t) {}
[[gnu::weak]] bool HackEscapeWarp::OnPositionPacket(CPlayerObj*, const LTVector&) { return false; }
[[gnu::weak]] void HackEscapeWarp::OnWarpAck(CPlayerObj*) {}
[[gnu::weak]] void HackEscapeWarp::SendHackParameters(CPlayerObj*) {}
[[gnu::weak]] float HackEscapeWarp::GetMaxNanoSkillTime() { return 0; }
[[gnu::weak]] void HackSoccer::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackSoccer::ClearThrowPosition() {}
[[gnu::weak]] void HackSoccer::OnDropBall(CPlayerObj*) {}
[[gnu::weak]] bool HackSoccer::CheckDropDistance(CPlayerObj*, const LTVector&) { return true; }
[[gnu::weak]] bool HackSoccer::CheckCatchDistance(CPlayerObj*, const LTVector&) { return true; }
[[gnu::weak]] void HackSoccer::OnGoalRejected(CPlayerObj*) {}
[[gnu::weak]] void HackWallHack::InitPlayer(CPlayerObj*) {}
[[gnu::weak]] void HackWallHack::AddTime(CPlayerObj*, float) {}
[[gnu::weak]] void HackWallHack::SendHackParameters(CPlayerObj*) {}
[[gnu::weak]] bool HackWallHack::OnReceiveShotPacket(CPlayerObj*, std::uint16_t, const LTVector&, const LTVector&) {
    return true;
}
[[gnu::weak]] void HackWallHack::RecordShotPosition(CPlayerObj*, GAMEPROTO_SC_FIRE&, const LTVector&) {}
[[gnu::weak]] void HackWallHack::OnVerificationAck(CPlayerObj*, std::uint8_t) {}
