#include "modes/aimode/arena_bosses.h"

[[gnu::weak]] const std::vector<HOBJECT>* GetArenaDecoys(const AIServerObjectManager*) { return nullptr; }
[[gnu::weak]] ArenaPartHost GetArenaPartHost(const AIServerObject&) { return {}; }
