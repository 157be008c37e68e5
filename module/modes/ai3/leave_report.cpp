#include "modes/ai3/leave_report.h"

#include "modes/ai3/player.h"
#include "protocol/server_app.h"

void FillAI3LeaveReport(CCharacter* character, GAMEPROTO_SC_HOST_USER_STAT& report) {}
