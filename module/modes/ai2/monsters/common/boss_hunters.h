// Players may have an achievement that makes their hits on bosses stronger.
#pragma once

#include "engine/types.h"

struct DamageStruct;

/// For ApplyDamage, before the base's. Hits of placed weapons stay as they are.
void AddBossHunterBonus(HOBJECT attacker, DamageStruct& hit);
