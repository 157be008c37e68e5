#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::SendAIScore() { CCharacter::SendAIScore(); }
[[gnu::weak]] void CPlayerObj::OnScoreInfoOnOff() { CCharacter::OnScoreInfoOnOff(); }
[[gnu::weak]] void CPlayerObj::SendMissionState() { CCharacter::SendMissionState(); }
[[gnu::weak]] void CPlayerObj::SendPlayerLevelUp() { CCharacter::SendPlayerLevelUp(); }
[[gnu::weak]] void CPlayerObj::SendAntiNanoShieldCount() { CCharacter::SendAntiNanoShieldCount(); }
[[gnu::weak]] void CPlayerObj::SendNano3NanoStep() { CCharacter::SendNano3NanoStep(); }
[[gnu::weak]] void CPlayerObj::SendNanoMaxHp() { CCharacter::SendNanoMaxHp(); }
[[gnu::weak]] void CPlayerObj::SendBuyTimeEnd() {}
[[gnu::weak]] int CPlayerObj::SelectAceUser() { return -1; }
[[gnu::weak]] int CPlayerObj::GetRoomTimeValue() const { return 0; }
[[gnu::weak]] void BuildScoreTable(GAMEPROTO_SC_ALLSCORES&, CPlayerObj*) {}
