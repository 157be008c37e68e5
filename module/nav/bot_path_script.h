// Which ways the bots of a map take, from its script.
#pragma once

class AIBotPathScriptManager {
public:
    static void DeleteInstance();  ///< harmless when there is none
};
