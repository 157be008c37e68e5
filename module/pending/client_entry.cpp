// What the shell asks of level objects and modes when clients come and go.
#include "modes/ai3/leave_report.h"

[[gnu::weak]] void FillAI3LeaveReport(CCharacter*, GAMEPROTO_SC_HOST_USER_STAT&) {}
