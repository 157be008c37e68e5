// Where bots look straight on while they walk. The server asks by the map's number, then calls the function that is
// named here.

BotRotationInitFunction <- "";
BotRotation_Ignore_PathNodes <- "";

function InitBotRotationController(map) {
    BotRotationInitFunction = "InitArenaRotation";
}

function InitArenaRotation() {
    BotRotation_Ignore_PathNodes = "7";
}
