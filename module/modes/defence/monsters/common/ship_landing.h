// How the troops of the BattleShip come down after a jump, and the short times in which they stand still.
#pragma once

#include <string_view>

class AIServerObject;
class AI2ServerObject;
struct TimeController;

/// In place of `UpdateWallJump`, with animations of the kind's own; an empty name is none. True when it has just
/// landed, alive.
bool UpdateShipJump(AI2ServerObject& monster, std::string_view falling, std::string_view landing);

void PlayMoveAnimation(AIServerObject& monster);  ///< as it walks or stands

void Halt(AI2ServerObject& monster);  ///< it neither walks nor attacks
void StartSeconds(TimeController& timer, float seconds);
