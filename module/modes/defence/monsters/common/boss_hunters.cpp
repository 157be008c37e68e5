/*
 * Scales a hit's damage in place by the attacker's own achievement, and only if the attacker's
 * handle is itself a player; otherwise the amount stays untouched.
 */
#include "modes/defence/monsters/common/boss_hunters.h"

#include "character/character.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "shell/utils.h"

void AddBossHunterBonus(HOBJECT attacker, DamageStruct& hit, AchievementKey achievement) {
    const CCharacter* const player = FindCharacterById(attacker);
    if (player && HasObjectKindFlags(kKindPlayer, attacker))
        hit.m_fDamageAmount = ApplyStatBonusByType(*player->m_pAchieve, achievement, hit.m_fDamageAmount);
}
