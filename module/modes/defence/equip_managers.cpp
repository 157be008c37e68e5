/*
 * Creates the managers that a map needs, hands them what clients send, and removes them again.
 * Only handles are kept; each message looks its managers up anew, so one that is gone is passed
 * over.
 */
#include "modes/defence/equip_managers.h"

#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/object_list.h"
#include "shell/room_info.h"

#include <utility>

void CAI2DefenceWeapon_EquipTypeManagerInterface::OnPrecreate(ObjectCreateInfo& info, bool) {
    info.objectType = ObjectType::Plain;
    info.nextUpdate = kUpdateInterval;
}

void EquipManagerList::CreateForMap(int mapKind) {
    RemoveAll();
    Create("CAI2DefenceWeapon_AirStrikeManager");
    if (mapKind == kMapKindShipyard) Create("CAI2DefenceWeapon_MultipleAirStrikeManager");
    if (mapKind == kMapKindBattleShip) Create("CAI2DefenceWeapon_LightningRodManager");
}

void EquipManagerList::Create(const char* className) {
    // A class that can't be created leaves no entry, and the others work without it.
    if (const BaseClass* const manager = g_pServer->CreateObject(g_pServer->FindClass(className), {}))
        m_Managers.push_back(manager->m_hObject);
}

/// A strike can end the match, which empties the list.
void EquipManagerList::DispatchClientMessage(HCLIENT client, MessageReader message) const {
    const std::uint32_t number = message.ReadBits(16);
    // Size and entry are read anew in each turn, so the loop just ends when a manager empties the
    // list; iterators would be left dangling.
    for (std::size_t i = 0; i < m_Managers.size(); ++i)
        if (auto* const manager = FindObject<CAI2DefenceWeapon_EquipTypeManagerInterface>(m_Managers[i]))
            manager->OnClientMessage(number, client, message);
}

void EquipManagerList::RemoveAll() {
    // The list is emptied before the first object goes, so whatever a removal sets off finds no
    // old handles.
    for (const HOBJECT manager : std::exchange(m_Managers, {})) g_pServer->RemoveObject(manager);
}
