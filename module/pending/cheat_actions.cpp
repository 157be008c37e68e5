/*
 * Weak defaults for the checks that watch a player for cheating. With them no check reports a
 * finding: the bool members return false, and the void members that reset, record or update leave
 * the player untouched. The CPlayerObj pointer is not read here, so no answer depends on the
 * player's state. A strong definition of one member replaces it at link time and leaves the others
 * in place.
 */
#include "cheat/checks.h"

[[gnu::weak]] void HackAnim::Init(CPlayerObj*) {}
[[gnu::weak]] void HackAnim::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackAnim::ClearBans(CPlayerObj*) {}
[[gnu::weak]] void HackAnim::SetReloadBanTime(CPlayerObj*, std::uint32_t) {}
[[gnu::weak]] void HackAnim::SetFireBanTime(CPlayerObj*, std::uint32_t, float) {}
[[gnu::weak]] void HackAnim::CheckValidTime(CPlayerObj*, std::uint16_t) {}
// False for each shot, whatever SetFireBanTime was given, because no ban time is stored.
[[gnu::weak]] bool HackAnim::CheckFireTime(CPlayerObj*, std::uint16_t, bool) { return false; }
[[gnu::weak]] bool HackAnim::CheckAnim(CPlayerObj*, std::uint16_t, std::uint8_t, std::string_view) { return false; }
[[gnu::weak]] void HackAnim::Update(CPlayerObj*) {}
[[gnu::weak]] void HackAttackSpeed::Reset(CPlayerObj*) {}
// The fire message is not read, so neither its content nor the rate of calls affects the answer.
[[gnu::weak]] bool HackAttackSpeed::Check(CPlayerObj*, const GAMEPROTO_CS_CLIENTFIRE&) { return false; }
[[gnu::weak]] bool HackAttackSpeed::CheckThrowAxe(CPlayerObj*, std::uint32_t) { return false; }
[[gnu::weak]] void HackAutoAim::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackAutoAim::SetBaseFromRotation(CPlayerObj*, const LTRotation&) {}
[[gnu::weak]] void HackAutoAim::AddBase(CPlayerObj*, float, float) {}
[[gnu::weak]] void HackAutoAim::SetBase(CPlayerObj*, float, float) {}
// Answers the same before and after SetBase or AddBase, as neither keeps the values it gets.
[[gnu::weak]] bool HackAutoAim::Check(CPlayerObj*, float, float, float, float) { return false; }
[[gnu::weak]] void HackKnockBack::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackKnockBack::OnHit(CPlayerObj*) {}
[[gnu::weak]] void HackKnockBack::OnAck(CPlayerObj*) {}
// OnHit and OnAck record nothing, so the answer is false whether or not a hit was acknowledged.
[[gnu::weak]] bool HackKnockBack::Detect(CPlayerObj*, float) { return false; }
[[gnu::weak]] void HackC4Kit::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackC4Kit::InitAnims(CPlayerObj*, int) {}
[[gnu::weak]] void HackC4Kit::OnStart(CPlayerObj*, int, std::uint16_t) {}
// False whether or not OnStart came first, since OnStart keeps none of its arguments.
[[gnu::weak]] bool HackC4Kit::Check(CPlayerObj*) { return false; }
[[gnu::weak]] void HackGacha::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackGacha::Check(CPlayerObj*, const GAMEPROTO_CS_PARA_CHECK&) {}
[[gnu::weak]] void HackFlashBang::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackFlashBang::OnFlashBangCheck(CPlayerObj*, const GAMEPROTO_CS_FLASHBANG_CHECK&) {}
[[gnu::weak]] void HackFlashBang::Update(CPlayerObj*, float) {}
[[gnu::weak]] void HackFullbag::Reset(CPlayerObj*) {}
[[gnu::weak]] void HackFullbag::SetFireSkip(CPlayerObj*, bool) {}
[[gnu::weak]] void HackFullbag::CountFire(CPlayerObj*, bool, bool) {}
[[gnu::weak]] void HackFullbag::MarkDropped(CPlayerObj*) {}
// CountFire, SetFireSkip and MarkDropped leave no trace, so their calls cannot change this answer.
[[gnu::weak]] bool HackFullbag::CheckBag(CPlayerObj*) { return false; }
[[gnu::weak]] void HackFullbag::CheckPickUp(CPlayerObj*, std::uint16_t) {}
[[gnu::weak]] bool HackGrenadeType::OnVerificationAck(CPlayerObj*, int, int) { return false; }
[[gnu::weak]] bool HackItemAbuse::Check(CPlayerObj*, int, int) { return false; }
[[gnu::weak]] bool HackItemAbuse::DetectHeroWeapon(CPlayerObj*, std::uint16_t) { return false; }
[[gnu::weak]] bool HackItemAbuse::CheckSpray(CPlayerObj*, std::uint8_t, std::uint16_t) { return false; }
// A caller that compares a positive time with this maximum of 0 finds it exceeded.
[[gnu::weak]] int HackItemAbuse::GetMaxNanoSkillTime() { return 0; }
[[gnu::weak]] void HackKnife::InitPlayer(CPlayerObj*) {}
// Here false reads as outside the gap, not as nothing found. Check does not call this function, so
// its own answer is unaffected.
[[gnu::weak]] bool HackKnife::IsWithinPositionGap(float) { return false; }
[[gnu::weak]] bool HackKnife::Check(CPlayerObj*, const LTVector&, std::uint16_t, const LTVector&, bool) {
    return false;
}
[[gnu::weak]] void HackKnife::CountTwistNeck(CPlayerObj*) {}
[[gnu::weak]] void HackHidden::Reset(CPlayerObj*) {}
[[gnu::weak]] bool HackHidden::CountPacket(CPlayerObj*) { return false; }
[[gnu::weak]] bool HackHidden::CheckOnFire(CPlayerObj*, bool) { return false; }
// CountPacket and OnHeartBeatAck keep no tally, so the result does not depend on packets received
// or on the elapsed time.
[[gnu::weak]] bool HackHidden::Update(CPlayerObj*, float) { return false; }
[[gnu::weak]] void HackHidden::OnHeartBeatAck(CPlayerObj*, int) {}
[[gnu::weak]] void HackHidden::CheckBute(CPlayerObj*, const GAMEPROTO_CS_HEARTBEAT_ACK&) {}
