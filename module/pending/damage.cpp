#include "character/damage.h"

[[gnu::weak]] bool CheckTeamMatchDamageGuard(HOBJECT sender, const DamageStruct& hit) { return true; }
