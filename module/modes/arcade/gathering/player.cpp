/*
 * Leaves a player's weapon slots untouched in rooms without guns.
 */
#include "modes/arcade/gathering/player.h"

#include "shell/room_info.h"

void GatheringPlayer::SetupWeaponSlots(bool refill) {
    if (GetRoomInfo()->nWeaponMode != kRoomNoGuns) CPlayerObj::SetupWeaponSlots(refill);
}
