// Defence weapons that wait to be placed, for the code below the AI modes.
#pragma once

class CPlayerObj;

void PutDefenceItemAway(CPlayerObj& player);  ///< what he had in hand before comes back; nothing for others
