#include "bots/grenade_reports.h"

namespace BotMode {

void RuleProcessor_BotMode_Grenade::HandleGrenadeBoom(HCLIENT client, MessageReader message) {}

}  // namespace BotMode
