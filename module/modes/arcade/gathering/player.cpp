#include "modes/arcade/gathering/player.h"

#include "shell/room_info.h"

void GatheringPlayer::SetupWeaponSlots(bool refill) {
    constexpr int kWithoutCharacterWeapon = 1;  // weapon mode of the room
    if (GetRoomInfo()->nWeaponMode != kWithoutCharacterWeapon) CPlayerObj::SetupWeaponSlots(refill);
}
