/*
 * Weakly reports that the weapon master round has not ended.
 */
#include "modes/arcade/weapon_master_event.h"

[[gnu::weak]] bool CRoundEndEventWeaponMaster::CheckRoundEnd() { return false; }
[[gnu::weak]] void CRoundEndEventWeaponMaster::OnLastTeamStanding(std::uint8_t team) {}
