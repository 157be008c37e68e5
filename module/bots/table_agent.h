// What the host tables say about bots: who plays in the room, and how a bot plays.
#pragma once

#include <string>

namespace TableAgent {

/// The bots of a room. A slot is the user slot; in game type 28 it is 4 less, but not below 0.
class BotRoomDataAgent {
public:
    static BotRoomDataAgent& GetInstance();
    static void DeleteInstance();  ///< harmless when there is none

    void FillRoomBotInfo(int level, int weaponMode);  ///< for the room's game type
    int GetSlotBotLevel(int slot) const;
    int GetSlotBotWeapon(int slot) const;                    ///< a weapon key, no weapon id
    int PickSlotCharacter(int slot) const;                   ///< a character type, drawn anew at each call
    const std::string& GetRoomBotName() const;               ///< the same for all bots, like the next one
    int GetRoomBotNameValue() const;                         ///< becomes the user's rank
    int PickTableVariant(int level, int weaponClass) const;  ///< -1 for none
};

class BotTableHostAgent {
public:
    static void DeleteInstance();  ///< the same
};

}  // namespace TableAgent
