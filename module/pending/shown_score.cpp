/*
 * Returns 0 without reading the character, so null is accepted too.
 */
#include "modes/arcade/shown_score.h"

[[gnu::weak]] int GetShownScore(const CCharacter*) { return 0; }
