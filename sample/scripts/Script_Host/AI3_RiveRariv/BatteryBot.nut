// It looks for a trigger ("Trigger0", "Trigger1" and so on) along the way points of the type None, and powers what that
// is linked with. The gargoyle calls it.

class BatteryBot {
    TriggerTime = 5.0;

    function Respawn(monster) { AI3_SetUpMonster(monster, 100, 350.0); }
}
