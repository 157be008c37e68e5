/*
 * Weak defaults for boss arenas: a null decoy list, a value-initialized part host, and no object
 * counted as an assassin.
 */
#include "modes/aimode/arena_bosses.h"

[[gnu::weak]] const std::vector<HOBJECT>* GetArenaDecoys(const AIServerObjectManager*) { return nullptr; }
[[gnu::weak]] ArenaPartHost GetArenaPartHost(const AIServerObject&) { return {}; }
[[gnu::weak]] bool IsAssassin(const AIServerObject&) { return false; }
[[gnu::weak]] void ClearSpinHit(AIServerObject&) {}
