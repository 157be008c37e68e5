// From a handle to its object, and lists of a level's objects. New lists are a LevelList.
#pragma once

#include "shell/globals.h"

#include <vector>

/// The object behind a handle, if it still exists and is of that class; else null.
template <class Object>
Object* FindObject(HOBJECT handle) {
    return dynamic_cast<Object*>(g_pServer->ObjectOf(handle));
}

/// Those that are gone leave the list.
inline void Enter(std::vector<HOBJECT>& list, HOBJECT object) {
    std::erase_if(list, [=](HOBJECT known) { return known == object || !g_pServer->ObjectOf(known); });
    if (object) list.push_back(object);
}

/// Calls `act` for each that still exists and is of that class. It may change the list and remove objects.
template <class Object, class Act>
void ForEachOf(const std::vector<HOBJECT>& list, Act act) {
    for (const HOBJECT handle : std::vector(list))
        if (auto* const object = FindObject<Object>(handle)) act(*object);
}

/// All objects of a class that the level has, in the order in which they came. They enter when they are made and leave
/// in their destructor, by a member:
///
///     class AIMapSpot : public LevelObject {
///         LevelList<AIMapSpot>::Entry m_Entry{*this};
///     };
///
///     for (AIMapSpot* const spot : LevelList<AIMapSpot>::All()) …
///
/// Like every pointer to an object, those of `All` hold until the end of the call. Where a step may remove others, use
/// `ForEach`, which passes over them.
template <class Object>
class LevelList {
public:
    class Entry {
    public:
        explicit Entry(Object& object) : m_Object(object) { s_Objects.push_back(&object); }
        ~Entry() { std::erase(s_Objects, &m_Object); }
        Entry(const Entry&) = delete;
        Entry& operator=(const Entry&) = delete;

    private:
        Object& m_Object;
    };

    static std::vector<Object*> All() {
        std::vector<Object*> present = s_Objects;
        std::erase_if(present, [](const Object* object) { return !IsInLevel(*object); });
        return present;
    }

    template <class Act>
    static void ForEach(Act act) {
        for (Object* const object : All())
            if (IsInLevel(*object)) act(*object);
    }

    /// The first one that fits, or null.
    template <class Question>
    static Object* Find(Question fits) {
        for (Object* const object : All())
            if (fits(*object)) return object;
        return nullptr;
    }

private:
    /// What was removed stays in memory until the end of the frame.
    static bool IsInLevel(const Object& object) { return g_pServer->ObjectOf(object.m_hObject) == &object; }

    inline static std::vector<Object*> s_Objects;
};
