#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnNanoRegainHpStart(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnNanoTransformReq(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnNanoReportActiveSkill(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnNanoReportEndSkill(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::HandleNanoReportEndSkill(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnNanoSpecialWeaponReq(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnTouchDistributionBox(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::OnNanoRegainHpCancel(const GAMEPROTO_CS_NANO_REGAIN_HP_CANCEL&) {}
[[gnu::weak]] void CPlayerObj::OnAbsorbDeadNanoReq(const GAMEPROTO_CS_ABSORB_DEAD_NANO&) {}
[[gnu::weak]] void CPlayerObj::OnGameRuleCheck(const GAMEPROTO_CS_GAMERULE_CHECK&) {}
[[gnu::weak]] bool CPlayerObj::OnTransformHumanBoss(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnIncreaseDecideNano(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnNanoTransformVvipSkill(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::StartTimedNanoSkill(int) {}
[[gnu::weak]] void CPlayerObj::SetBoostingDamageAI(int) {}
[[gnu::weak]] bool CPlayerObj::SendUsedSkill(int, bool) { return false; }
[[gnu::weak]] void CPlayerObj::SendNanoTransformVvipSkillActive(bool) {}
