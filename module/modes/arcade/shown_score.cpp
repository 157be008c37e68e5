/*
 * Asks a character for its HasShownScore side, and gives 0 without one.
 */
#include "modes/arcade/shown_score.h"

#include "character/character.h"

int GetShownScore(const CCharacter* character) {
    const auto* const player = dynamic_cast<const HasShownScore*>(character);
    return player ? player->GetShownScore() : 0;
}
