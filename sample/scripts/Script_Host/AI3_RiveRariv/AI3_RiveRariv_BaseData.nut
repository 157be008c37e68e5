// The tower. It loads the scripts of its monsters itself, when the server starts.

function RiveRariv_LoadAllScripts() {
    local loader = ScriptLoader();
    foreach (monster in ["HollowSkel", "Blaster", "FireSpeedilo", "MagmaDemolisher", "ExploBot", "Frostbite",
                         "FrostSubject"])
        loader.LoadScript("Script_Host/AI3_RiveRariv/" + monster + ".nut");
}
