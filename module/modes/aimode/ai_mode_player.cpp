#include "modes/aimode/ai_mode_player.h"

AIModePlayerController::~AIModePlayerController() = default;
