/*
 * Tells once that a slot has got another user, by remembering the last user number seen there; an
 * empty slot answers false and keeps its number.
 */
#include "modes/arcade/counted_users.h"

#include "shell/room_info.h"

#include <utility>

bool CountedUsers::IsSomebodyElse(std::uint8_t slot) {
    const UserInfo* const user = GetPresentUser(slot);
    return user && std::exchange(m_anUserNumber[slot], user->nUserNumber) != user->nUserNumber;
}
