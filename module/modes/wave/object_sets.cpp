/*
 * Keeps the handles of structures and squads, takes them out of the world on demand, and tells
 * whether an object can still be a target.
 */
#include "modes/wave/object_sets.h"

#include "ai/manager/object_manager.h"
#include "character/find_character.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/utils.h"

#include <utility>

WaveObjectSets& WaveObjectSets::GetInstance() {
    static WaveObjectSets sets;
    return sets;
}

void WaveObjectSets::ClearAll() {
    m_Structures.clear();
    m_Squads.clear();
}

void WaveObjectSets::RemoveAll() {
    // Both members are emptied before the first object goes. If removing one leads back to
    // RemoveStructure or RemoveSquadObject, nothing is found and no object is removed twice.
    for (const std::set<HOBJECT>& set : {std::exchange(m_Structures, {}), std::exchange(m_Squads, {})})
        for (const HOBJECT object : set) g_pServer->RemoveObject(object);
}

void WaveObjectSets::Remove(std::set<HOBJECT>& set, HOBJECT object) {
    // Only a member of the set is removed from the world. The handle comes by value because
    // RemoveSquads passes the set's first element, which the erase destroys.
    if (set.erase(object) > 0) g_pServer->RemoveObject(object);
}

bool WaveObjectSets::IsValidTarget(HOBJECT object) const {
    if (!g_pServer->IsActive(object)) return false;
    // The manager may be null; then no monster passes this test.
    if (HasObjectKindFlags(kKindMonster, object) && g_pAIServerObjectManager &&
        g_pAIServerObjectManager->GetAIObjectByHandle(object))
        return true;
    if (HasObjectKindFlags(kKindPlayer, object) && FindCharacterById(object)) return true;
    const bool isStructure = IsOneOf(GetObjectKind(object), kTargetTower, kTargetCore);
    // A tower or core counts only while it is in the set, even if it is still active.
    return isStructure && HasStructure(object);
}
