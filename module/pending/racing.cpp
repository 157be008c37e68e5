#include "modes/arcade/racing.h"

[[gnu::weak]] void RegisterTwister(HOBJECT twister) {}
