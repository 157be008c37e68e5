// The tower. It loads the scripts of its monsters itself, when the server starts.

// The last level at each difficulty.
AI3_RIVERARIV_MAX_ROUND_EASY <- 3;
AI3_RIVERARIV_MAX_ROUND_NORMAL <- 4;
AI3_RIVERARIV_MAX_ROUND_HARD <- 5;
AI3_RIVERARIV_MAX_ROUND_ASCETICISM <- 6;
AI3_RIVERARIV_MAX_ROUND_NIGHTMARE <- 7;

// What each player gets for a cleared level.
AI3_RoundClearPoint <- 0;
function GetRiveRarivRoundClearPoint(level) { ::AI3_RoundClearPoint = 10 * level; }

function RiveRariv_LoadAllScripts() {
    local loader = ScriptLoader();
    foreach (monster in ["Blaster", "FireSpeedilo", "MagmaDemolisher", "ExploBot",
                         "Frostbite", "FrostSubject", "Penguin",
                         "BabyBeast", "GlacialBeast",
                         "MachineGargoyle", "MachineGecko", "BatteryBot", "Persona", "WingedTearer"])
        loader.LoadScript("Script_Host/AI3_RiveRariv/" + monster + ".nut");
}
