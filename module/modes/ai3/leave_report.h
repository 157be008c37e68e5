// What a player has gathered in a tower or canyon match that he leaves.
#pragma once

struct GAMEPROTO_SC_HOST_USER_STAT;

void FillAI3LeaveReport(int slot, GAMEPROTO_SC_HOST_USER_STAT& report);  ///< once; nothing under any other rule
