#include "modes/arcade/racing.h"

[[gnu::weak]] bool IsFirstCheckPointPass(HOBJECT volume) { return false; }
[[gnu::weak]] void RegisterTwister(HOBJECT twister) {}
