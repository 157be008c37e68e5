/*
 * Makes removing special boxes a weak no-op that any strong definition overrides.
 */
#include "ai/level/event_objects.h"

[[gnu::weak]] void RemoveSpecialBoxes() {}
