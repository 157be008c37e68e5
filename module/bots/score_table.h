// The score board in modes whose rule sends it.
#pragma once

#include <cstdint>

class CPlayerObj;

/// Asks the rule for it while the player's client has it open, and then not for so many calls.
void RequestScoreTable(CPlayerObj* player, std::uint8_t pause = 4);
