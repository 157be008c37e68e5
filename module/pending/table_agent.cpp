#include "bots/table_agent.h"

[[gnu::weak]] void TableAgent::BotRoomDataAgent::DeleteInstance() {}
[[gnu::weak]] void TableAgent::BotTableHostAgent::DeleteInstance() {}
