// A hit that does nothing.
#pragma once

#include "character/damage.h"

// Source position, attack variant, burst count and the other flags keep their values.
inline void ClearDamage(DamageStruct& hit) {
    hit.m_fDamageAmount = 0;
    hit.m_tWeaponType = kNoWeapon;
    hit.m_eDamageType = 0;
    hit.m_nHitNode = 0;
    hit.m_bKnifeAttack = false;
    hit.m_nAttackKind = -1;
}
