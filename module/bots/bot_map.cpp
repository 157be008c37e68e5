#include "bots/bot_map.h"

#include "nav/bot_path_script.h"
#include "nav/bot_points.h"
#include "nav/map_info.h"
#include "nav/nav_mesh_manager.h"

void LoadBotMap() {
    LoadMapNavigation();
    ABMapInfo::GetInstance().Init();
    AIBotPathScriptManager::GetInstance().ReloadScript();
    AIBotPointManagerEx::GetInstance().Load();
}

void ReleaseBotMap() {
    AIBotPathScriptManager::DeleteInstance();
    ABMapInfo::DeleteInstance();
    AIBotPointManagerEx::GetInstance().Clear();
}
