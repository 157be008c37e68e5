/*
 * Weakly ignores client messages sent to the Wave game info.
 */
#include "modes/wave/wave_rule.h"

[[gnu::weak]] void WaveGameInfo::OnClientMessage(HCLIENT, MessageReader) {}
[[gnu::weak]] void WaveGameInfo::WaveHook33(HCLIENT, MessageReader) {}
