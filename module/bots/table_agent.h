// What the host tables say about bots: who plays in the room, and how a bot plays.
#pragma once

#include "bots/tuning.h"
#include "shell/singleton.h"

#include <string>

class BotDataContainer;

namespace TableAgent {

/// The bots of a room. A slot is the user slot; in game type 28 it is 4 less, but not below 0.
class BotRoomDataAgent : public CSingleton<BotRoomDataAgent> {
public:
    void FillRoomBotInfo(int level, int weaponMode);  ///< for the room's game type
    int GetRoomBotLevel() const { return m_nLevel; }  ///< 1 to 5, as the room has it
    int GetRoomWeaponMode() const { return m_nWeaponMode; }
    int GetSlotBotLevel(int slot) const;
    int GetSlotBotWeapon(int slot) const;                    ///< a weapon key, no weapon id
    int PickSlotCharacter(int slot) const;                   ///< a character type, drawn anew at each call
    const std::string& GetRoomBotName() const;               ///< the same for all bots, like the next one
    int GetRoomBotNameValue() const;                         ///< becomes the user's rank
    int PickTableVariant(int level, int weaponClass) const;  ///< -1 for none

private:
    int m_nLevel = 0;
    int m_nWeaponMode = 0;
};

/// How a bot plays.
class BotTableHostAgent : public CSingleton<BotTableHostAgent> {
public:
    // At the start of a world. Everything that was known goes.

    void LoadHostTables();       ///< of game types 26 and 28
    void LoadSquadHostTables();  ///< of game type 32

    const BotTuning& GetTuning(const BotDataContainer& bot);  ///< for the weapon in its hand
    int PickHitPart(const BotDataContainer& bot);             ///< 2, 3 or 5, drawn at each call; 0 for none
    int PickAttackKind(const BotDataContainer& bot);          ///< 0 to 4, the same

    int PickWeaponItem(int slot, int level, int weaponKey) const;  ///< slots 0 to 3; -1 for none
    int GetArmourKey(int level, int weaponKey, int index) const;   ///< index 0 or 1; -1 for none
};

}  // namespace TableAgent
