/*
 * Weakly ignores registration of Wave objects and reports that no buff is active.
 */
#include "modes/wave/buff_manager.h"
#include "modes/wave/wave_rule.h"

[[gnu::weak]] void WaveGameInfo::RegisterObject(HOBJECT) {}
[[gnu::weak]] void WaveGameInfo::UnregisterObject(HOBJECT) {}
[[gnu::weak]] bool CBuffManager::HasBuff(HOBJECT, int) const { return false; }
