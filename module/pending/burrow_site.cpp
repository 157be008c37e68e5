/*
 * Weak defaults: engine messages go on to BaseClass, and no object counts as inside.
 */
#include "ai/level/burrow_site.h"

[[gnu::weak]] std::uint32_t AIBurrowSite::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] bool AIBurrowSite::IsObjectInside(HOBJECT object) const { return false; }
