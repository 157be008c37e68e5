#include "nav/bot_path_script.h"

[[gnu::weak]] void AIBotPathScriptManager::DeleteInstance() {}
