// The ways that the penguin of the bonus stage may take.
#pragma once

void LoadBonusRoundPatterns();  ///< from the scripts, before each match
