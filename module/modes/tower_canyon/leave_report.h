// What a player has gathered in a tower or canyon match that he leaves.
#pragma once

class CCharacter;
struct GAMEPROTO_SC_HOST_USER_STAT;

void FillAI3LeaveReport(const CCharacter& character, GAMEPROTO_SC_HOST_USER_STAT& report);  ///< nothing for others
