// What the host tables say about bots: who plays in the room, and how a bot plays.
#pragma once

#include "bots/tuning.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "shell/random.h"
#include "shell/singleton.h"

#include <compare>
#include <map>
#include <string>

class BotDataContainer;

/// Weapon modes of a room that also bind its people.
enum BotWeaponMode : int {
    kBotWeaponsPistols = 5,
    kBotWeaponsKnives = 6,
};

namespace TableAgent {

/// The bots of a room. A slot is the user slot; in kGameTypeBotMixedMatch it is 4 less, but not below 0.
class BotRoomDataAgent : public CSingleton<BotRoomDataAgent> {
public:
    void FillRoomBotInfo(int level, int weaponMode);  ///< for the room's game type
    int GetRoomBotLevel() const { return m_nLevel; }  ///< 1 to 5, as the room has it
    int GetRoomWeaponMode() const { return m_nWeaponMode; }
    bool HasSet() const { return static_cast<bool>(FindRoomSet()); }  ///< of bots, for that level and weapon mode
    int GetSlotBotLevel(int slot) const;
    int GetSlotBotWeapon(int slot) const;                    ///< a weapon key, no weapon id
    int PickSlotCharacter(int slot) const;                   ///< a character type, drawn anew at each call
    const std::string& GetRoomBotName() const;               ///< the same for all bots, like the next one
    int GetRoomBotNameValue() const;                         ///< becomes the user's rank
    int PickTableVariant(int level, int weaponClass) const;  ///< -1 for none

private:
    HostRow FindRoomSet() const;
    HostRow FindBotType(int slot) const;
    void ReportUnknownTypes() const;

    int m_nLevel = 0;
    int m_nWeaponMode = 0;
    HostTableNumber m_eSets = kBotSetTable;
    HostTableNumber m_eTuning = kBotTuningTable;
};

/// How a bot plays.
class BotTableHostAgent : public CSingleton<BotTableHostAgent> {
public:
    // At the start of a world, and for each room. Everything that was known goes.

    void LoadHostTables();       ///< of all bots without a squad
    void LoadSquadHostTables();  ///< of those with one

    const BotTuning& GetTuning(const BotDataContainer& bot);  ///< for the weapon in its hand
    int PickHitPart(const BotDataContainer& bot);             ///< 2, 3 or 5, drawn at each call; 0 for none
    int PickAttackKind(const BotDataContainer& bot);          ///< 0 to 4, the same

    int PickWeaponItem(int slot, int level, int weaponKey) const;  ///< slots 0 to 3; -1 for none
    int GetArmourKey(int level, int weaponKey, int index) const;   ///< index 0 or 1; -1 for none

private:
    struct Key {
        int m_nLevel = 0;
        int m_nWeaponClass = 0;
        int m_nVariant = 0;

        auto operator<=>(const Key&) const = default;
    };
    /// As a row of the table says it. The rows are read once: bots ask many times a second.
    struct Style {
        BotTuning m_Tuning;
        WeightedVector<int> m_HitParts, m_AttackKinds;
    };

    void Load(HostTableNumber tuning, HostTableNumber types);
    const Style& GetStyle(const BotDataContainer& bot);
    HostRow FindTuningRow(const Key& key) const;
    HostRow FindLoadout(int level, int weaponKey) const;

    HostTableNumber m_eTuning = kBotTuningTable;
    HostTableNumber m_eTypes = kBotTypeTable;
    std::map<Key, Style> m_Styles;
};

}  // namespace TableAgent
