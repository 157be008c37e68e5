// What the skills of monsters ask of the boss arena.
#pragma once

#include "engine/types.h"

#include <vector>

class AIServerObject;
class AIServerObjectManager;

/// The live decoys in the order in which they came; null where there is no arena.
const std::vector<HOBJECT>* GetArenaDecoys(const AIServerObjectManager* manager);

/// The boss that a weapon of the arena belongs to.
struct ArenaPartHost {
    bool m_bIsPart = false;  ///< all else is for these only
    AIServerObject* m_pHost = nullptr;
    bool m_bSettled = false;  ///< two and a half seconds after he came
};
ArenaPartHost GetArenaPartHost(const AIServerObject& part);

bool IsAssassin(const AIServerObject& monster);
void ClearSpinHit(AIServerObject& monster);  ///< an assassin begins to spin; nothing for all others

/// What the bear shows to its skills: it inherits this.
struct ArenaBear {
    virtual ~ArenaBear() = default;

    bool m_bPartsIdle = true;  ///< none of its weapons uses a skill
};
