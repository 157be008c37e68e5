#include "modes/arcade/big_head.h"
#include "modes/arcade/weapon_master.h"
#include "modes/arcade/weapon_master_event.h"
#include "pending/empty_rule.h"

EMPTY_RULE(GameRule_BigHead, GameRule)
EMPTY_RULE(GameRule_WeaponMaster, GameRule)

[[gnu::weak]] bool IsTeamInShowTime(const CPlayerObj* player) { return false; }
[[gnu::weak]] float GetShowTimeSpeedFactor() { return 1; }
[[gnu::weak]] bool IsBigHead(const CCharacter* character) { return false; }
[[gnu::weak]] bool HasBigHeadMark(const CCharacter* character) { return false; }
[[gnu::weak]] bool CRoundEndEventWeaponMaster::CheckRoundEnd() { return false; }
[[gnu::weak]] void CRoundEndEventWeaponMaster::OnLastTeamStanding(std::uint8_t team) {}
