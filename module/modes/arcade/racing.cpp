/*
 * Keeps one flag, false until SetRacingFlag finds an AI game on a racing map.
 */
#include "modes/arcade/racing.h"

#include "rules/rule_selector.h"
#include "shell/map_kinds.h"
#include "shell/numbers.h"

namespace {

bool g_bRacing = false;

}  // namespace

bool IsRacingMode() { return g_bRacing; }

void SetRacingFlag(int gameType) { g_bRacing = gameType == kGameTypeAI && GetCurrentMapKind() == kMapKindRacing; }
