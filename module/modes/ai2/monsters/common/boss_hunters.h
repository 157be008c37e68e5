// Players may have achievements that make their hits on bosses stronger.
#pragma once

#include "engine/types.h"

struct DamageStruct;

enum BossHunterAchievement : int { kShipyardBossHunter = 18, kBattleShipBossHunter = 20 };

/// For ApplyDamage, before the base's. Hits of placed weapons stay as they are.
void AddBossHunterBonus(HOBJECT attacker, DamageStruct& hit, BossHunterAchievement achievement = kBattleShipBossHunter);
