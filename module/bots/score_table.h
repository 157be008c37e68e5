// The score board in modes whose rule sends it.
#pragma once

class CPlayerObj;

/// Asks the rule for it at every fifth call, while the player's client has it open.
void RequestScoreTable(CPlayerObj* player);
