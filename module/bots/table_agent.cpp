#include "bots/table_agent.h"

namespace TableAgent {

void BotRoomDataAgent::FillRoomBotInfo(int level, int weaponMode) {
    m_nLevel = level;
    m_nWeaponMode = weaponMode;
}

int BotRoomDataAgent::GetSlotBotLevel(int slot) const { return m_nLevel; }
int BotRoomDataAgent::GetSlotBotWeapon(int slot) const { return m_nWeaponMode; }
int BotRoomDataAgent::PickSlotCharacter(int slot) const { return 0; }

const std::string& BotRoomDataAgent::GetRoomBotName() const {
    static const std::string name;
    return name;
}

int BotRoomDataAgent::GetRoomBotNameValue() const { return 0; }
int BotRoomDataAgent::PickTableVariant(int level, int weaponClass) const { return -1; }

void BotTableHostAgent::LoadHostTables() {}
void BotTableHostAgent::LoadSquadHostTables() {}

const BotTuning& BotTableHostAgent::GetTuning(const BotDataContainer& bot) {
    static const BotTuning none;
    return none;
}

int BotTableHostAgent::PickHitPart(const BotDataContainer& bot) { return 0; }
int BotTableHostAgent::PickAttackKind(const BotDataContainer& bot) { return 0; }
int BotTableHostAgent::PickWeaponItem(int slot, int level, int weaponKey) const { return slot == 2 ? 5 : -1; }
int BotTableHostAgent::GetArmourKey(int level, int weaponKey, int index) const { return -1; }

}  // namespace TableAgent
