// Lists of objects that enter by themselves.
#pragma once

#include "shell/globals.h"

#include <vector>

/// Those that are gone leave the list.
inline void Enter(std::vector<HOBJECT>& list, HOBJECT object) {
    std::erase_if(list, [=](HOBJECT known) { return known == object || !g_pServer->ObjectOf(known); });
    if (object) list.push_back(object);
}

/// Calls `act` for each that still exists and is of that class. It may change the list and remove objects.
template <class Object, class Act>
void ForEachOf(const std::vector<HOBJECT>& list, Act act) {
    for (const HOBJECT handle : std::vector(list))
        if (auto* const object = dynamic_cast<Object*>(g_pServer->ObjectOf(handle))) act(*object);
}
