/*
 * Tracks the living characters within a radius and calls the hooks of derived classes when one
 * comes or goes. Open starts the updates, and each OnUpdate compares a new search with m_Members,
 * newcomers first. The dead are not found, so dying counts as leaving.
 */
#include "modes/kings/objects/zone.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "shell/globals.h"

#include <algorithm>

std::vector<CCharacter*> FindPlayersAround(const LTVector& centre, float radius) {
    std::vector<CCharacter*> players;
    for (const HOBJECT object : g_pServer->ObjectsInSphere(centre, radius, kFindBots | kFindPlayers | kFindMonsters))
        if (CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(object);
            character && character->IsAlive())
            players.push_back(character);
    return players;
}

void KingsZone::Open(float radius) {
    m_Members.clear();
    m_fRadius = radius;
    g_pServer->SetNextUpdate(m_hObject, kMissionObjectInterval);
}

void KingsZone::OnUpdate() {
    // Whoever is found again is struck off, and the rest have left: with A and B inside and B and
    // C found, C enters and A leaves.
    std::vector<HOBJECT> gone = m_Members;
    for (CCharacter* const character : FindPlayersAround(GetPosition(), m_fRadius)) {
        if (std::erase(gone, character->m_hObject) > 0) continue;
        m_Members.push_back(character->m_hObject);
        OnEnterZone(*character);
        OnMembersChanged();
    }
    for (const HOBJECT member : gone) Leave(member);
    g_pServer->SetNextUpdate(m_hObject, kMissionObjectInterval);
}

void KingsZone::Leave(HOBJECT member) {
    std::erase(m_Members, member);
    // A member whose character no longer exists is still dropped, but without OnLeaveZone.
    if (CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(member)) OnLeaveZone(*character);
    OnMembersChanged();
}

void KingsZone::ClearMembers() {
    // Goes through a copy, because Leave erases from m_Members.
    for (const HOBJECT member : std::vector(m_Members)) Leave(member);
}

bool KingsZone::HasMember(const CCharacter& character) const {
    return std::ranges::count(m_Members, character.m_hObject) > 0;
}

void KingsZone::OnClientLogOut(HCLIENT, std::uint8_t player) {
    if (const CCharacter* const character = GetCharacterInSlot(player)) std::erase(m_Members, character->m_hObject);
}
