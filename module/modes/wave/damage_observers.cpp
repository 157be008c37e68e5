/*
 * Tells registered observers of a hit on the object they watch, unless victim and attacker are of
 * one team. Observers are held by plain pointer, so the destructor of DamageObserver takes out all
 * entries of its own.
 */
#include "modes/wave/damage_observers.h"

#include "character/find_character.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/structures/tower.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

constexpr int kTeamless = -1;

int GetTeamOfVictim(HOBJECT victim) {
    // Only objects with a replication record have a team here; any other victim is teamless.
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(victim);
    return player ? player->m_TeamIndex : kTeamless;
}

/// Players count as teamless here: what they do reaches the observers of everybody who has a team.
int GetTeamOfAttacker(HOBJECT attacker) {
    BaseClass* const object = g_pServer->ObjectOf(attacker);
    if (const auto* const soldier = dynamic_cast<AIServerObject_Wave*>(object)) return soldier->m_nTeam;
    if (const auto* const tower = dynamic_cast<Wave_Tower*>(object)) return tower->m_nTeam;
    return kTeamless;
}

}  // namespace

DamageObserver::~DamageObserver() { DamageObserverRegistry::GetInstance().UnregisterObserver(*this); }

DamageObserverRegistry& DamageObserverRegistry::GetInstance() {
    static DamageObserverRegistry registry;
    return registry;
}

void DamageObserverRegistry::Register(HOBJECT watched, DamageObserver& observer) {
    m_Entries.push_back({watched, &observer});
}

void DamageObserverRegistry::Unregister(HOBJECT watched, const DamageObserver& observer) {
    // Erases the first match only, so an observer registered twice for one object is still told
    // once per hit.
    const auto entry = std::ranges::find_if(
        m_Entries, [&](const Entry& known) { return known.m_hWatched == watched && known.m_pObserver == &observer; });
    if (entry != m_Entries.end()) m_Entries.erase(entry);
}

// Works through the character in the slot, so it must run while he is still there; with an empty
// slot no entry goes.
void DamageObserverRegistry::UnregisterPlayer(int slot) {
    const CCharacter* const player = GetCharacterInSlot(slot);
    if (player) std::erase_if(m_Entries, [=](const Entry& entry) { return entry.m_hWatched == player->m_hObject; });
}

void DamageObserverRegistry::UnregisterObserver(const DamageObserver& observer) {
    std::erase_if(m_Entries, [&](const Entry& entry) { return entry.m_pObserver == &observer; });
}

void DamageObserverRegistry::NotifyDamage(HOBJECT victim, HOBJECT attacker, DamageStruct& hit) {
    const auto isOfVictim = [=](const Entry& entry) { return entry.m_hWatched == victim; };
    if (std::ranges::none_of(m_Entries, isOfVictim)) return;
    // Without an attacker the hit is reported whatever the victim's team. A player as attacker
    // gives -1, which differs from team 0 or 1, so even a hit by a teammate who is a player gets
    // through; a soldier or tower of the victim's team is stopped.
    if (attacker && GetTeamOfVictim(victim) == GetTeamOfAttacker(attacker)) return;
    BaseClass* const object = g_pServer->ObjectOf(victim);
    // Index and size are read anew at each step, so a Register from within OnDamaged may
    // reallocate the vector without harm to the loop. An entry added that way is reached as well.
    for (std::size_t i = 0; i < m_Entries.size(); ++i)  // an observer may change the list
        if (isOfVictim(m_Entries[i])) m_Entries[i].m_pObserver->OnDamaged(object, attacker, hit);
}
