// The structures and squads of a Wave match, by their handles.
#pragma once

#include "engine/types.h"

#include <set>

class WaveObjectSets {
public:
    static WaveObjectSets& GetInstance();

    void ClearAll();   ///< the objects stay in the world
    void RemoveAll();  ///< takes them out of it

    /// While the world is made, whichever rule is active then.
    void AddStructure(HOBJECT structure) { m_Structures.insert(structure); }
    void RemoveStructure(HOBJECT structure) { Remove(m_Structures, structure); }  ///< also out of the world
    void AddSquadObject(HOBJECT squad) { m_Squads.insert(squad); }
    void RemoveSquadObject(HOBJECT squad) { Remove(m_Squads, squad); }  ///< also out of the world
    void RemoveSquads() {
        while (!m_Squads.empty()) RemoveSquadObject(*m_Squads.begin());
    }

    const std::set<HOBJECT>& GetStructures() const { return m_Structures; }
    bool HasStructure(HOBJECT object) const { return m_Structures.contains(object); }
    bool HasSquadObject(HOBJECT object) const { return m_Squads.contains(object); }
    bool IsValidTarget(HOBJECT object) const;  ///< a soldier, a character or a structure that is still there

private:
    static void Remove(std::set<HOBJECT>& set, HOBJECT object);

    std::set<HOBJECT> m_Structures;
    std::set<HOBJECT> m_Squads;
};
