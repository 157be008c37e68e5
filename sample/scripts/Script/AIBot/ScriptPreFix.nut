// What the names of a map's values for bots begin with. The server asks for it by the map's number.

AIBOT_SCRIPT_PREFIX <- "";

function InitAIBot_Script_PreFix(map) {
    AIBOT_SCRIPT_PREFIX = map == 48 ? "foundry_" : "arena_";
}
