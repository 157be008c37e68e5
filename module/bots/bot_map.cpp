/*
 * Gets what bots know of a map ready for a match and puts it away afterwards. Loading begins with
 * the navigation data; releasing first takes their ways from the bots, and then drops the data
 * those ways were made from.
 */
#include "bots/bot_map.h"

#include "bots/bot.h"
#include "bots/bot_path_script.h"
#include "bots/bot_points.h"
#include "bots/controller.h"
#include "bots/map_info.h"
#include "character/find_character.h"
#include "data/map_bute.h"
#include "nav/nav_mesh_manager.h"
#include "shell/log.h"
#include "shell/utils.h"

void LoadBotMap() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    // This is just a message: the steps below run all the same.
    if (!map || map->MapNaviFileName.empty())
        PrintLog(PrintLevel::Error, "Map %d has no MapNaviFileName: all bots stand where they start.",
                 GetCurrentMapIndex());
    LoadMapNavigation();
    ABMapInfo::GetInstance().Init();
    AIBotPathScriptManager::GetInstance().ReloadScript();
    AIBotPointManagerEx::GetInstance().Load();
}

void ReleaseBotMap() {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        auto* const bot = dynamic_cast<AIServerObject_Bot*>(GetCharacterInSlot(slot));
        if (!bot) continue;
        bot->m_Walk = {};
        if (AIObjectController_Bot* const controller = bot->GetController()) controller->ResetDefaultMove();
    }
    AIBotPathScriptManager::DeleteInstance();
    ABMapInfo::DeleteInstance();
    AIBotPointManagerEx::GetInstance().Clear();
}
