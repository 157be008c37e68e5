// Players may have achievements that make their hits on bosses stronger.
#pragma once

#include "character/achievements.h"
#include "engine/types.h"

struct DamageStruct;

/// For ApplyDamage, before the base's. Hits of placed weapons stay as they are.
void AddBossHunterBonus(HOBJECT attacker, DamageStruct& hit, AchievementKey achievement = kAchieveBattleShipBoss);
