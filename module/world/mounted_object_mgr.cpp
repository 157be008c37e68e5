/*
 * Keeps the plain pointers through which mounts are found by index or user and through which a
 * client is told about them.
 */
#include "world/mounted_object.h"

#include <algorithm>

CMountedObjectMgr& CMountedObjectMgr::GetInstance() {
    static CMountedObjectMgr manager;
    return manager;
}

// Also starts the indices at 0 again, so it has to come before the first Register of a world.
void CMountedObjectMgr::Clear() { *this = {}; }

int CMountedObjectMgr::Register(CMountedObject* mount) {
    m_Mounts.push_back(mount);
    return m_nNextIndex++;
}

/// The others keep their indices.
void CMountedObjectMgr::Remove(const CMountedObject* mount) { std::erase(m_Mounts, mount); }

CMountedObject* CMountedObjectMgr::GetMount(int index) const {
    // Searched, because place and index differ after a removal: with 0, 1 and 2 registered and 1
    // removed, index 2 is at place 1 and the next mount gets 3.
    const auto mount = std::ranges::find(m_Mounts, index, &CMountedObject::GetIndex);
    return mount != m_Mounts.end() ? *mount : nullptr;
}

CMountedObject* CMountedObjectMgr::FindByUser(std::uint8_t player) const {
    const auto mount = std::ranges::find(m_Mounts, player, &CMountedObject::GetUser);
    return mount != m_Mounts.end() ? *mount : nullptr;
}

CMountedMortar* CMountedObjectMgr::FindMortarByUser(std::uint8_t player) const {
    for (CMountedObject* const mount : m_Mounts)
        if (auto* const mortar = dynamic_cast<CMountedMortar*>(mount); mortar && mortar->GetUser() == player)
            return mortar;
    return nullptr;
}

void CMountedObjectMgr::SendInitTo(HCLIENT client) const {
    for (const CMountedObject* const mount : m_Mounts)
        if (!mount->IsEnabled()) mount->SendInit(client);
}

void CMountedObjectMgr::SendAllTo(HCLIENT client) const {
    for (const CMountedObject* const mount : m_Mounts) {
        mount->SendInit(client);
        if (mount->GetUser() != kNoPlayer) mount->AnnounceUser();
    }
}

void CMountedObjectMgr::SendEnableStateTo(HCLIENT client) const {
    // A null client would mean everybody to SendToClient.
    if (!client) return;
    for (const CMountedObject* const mount : m_Mounts)
        if (mount->GetWeapon()) mount->SendEnableState(client, mount->GetUser());
}
