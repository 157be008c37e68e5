// The scripts with the path points of bots, one for each map. The server asks for them by number, and loads each as if
// it were written in small letters.

local files = ["Script/AIBot/PathPoints/Arena.nut"];

AIBOT_PATHPOINTS_SCRIPTS_COUNT <- files.len();
AIBOT_PATHPOINTS_SCRIPTS_FILENAME <- "";

function SetAIBot_PathPoints_ScriptFileName(index) {
    AIBOT_PATHPOINTS_SCRIPTS_FILENAME = files[index];
}
