// The scripts with further points for bots: places to hide, to watch and to attack. The server asks for them by number.

local files = [];

AIBOT_POINTEX_SCRIPTS_COUNT <- files.len();
AIBOT_POINTEX_SCRIPTS_FILENAME <- "";

function SetAIBot_PointEx_ScriptFileName(index) {
    AIBOT_POINTEX_SCRIPTS_FILENAME = files[index];
}
