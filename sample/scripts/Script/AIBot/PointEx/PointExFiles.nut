// The scripts with further points for bots: places to hide, to watch and to attack. The server asks for them by number.

local files = ["Script/AIBot/PointEx/Arena.nut", "Script/AIBot/PointEx/Foundry.nut"];

AIBOT_POINTEX_SCRIPTS_COUNT <- files.len();
AIBOT_POINTEX_SCRIPTS_FILENAME <- "";
AIBOT_POINTEX_MAPNAME <- "";  // what the names of a map's values begin with

function SetAIBot_PointEx_ScriptFileName(index) {
    AIBOT_POINTEX_SCRIPTS_FILENAME = files[index];
}

function SetAIBot_PointEx_MapName(map) {
    AIBOT_POINTEX_MAPNAME = map == 48 ? "Foundry" : "Arena";
}
