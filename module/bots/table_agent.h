// What the host tables say about bots: who plays in the room, and how a bot plays.
#pragma once

namespace TableAgent {

class BotRoomDataAgent {
public:
    static void DeleteInstance();  ///< harmless when there is none
};

class BotTableHostAgent {
public:
    static void DeleteInstance();  ///< the same
};

}  // namespace TableAgent
