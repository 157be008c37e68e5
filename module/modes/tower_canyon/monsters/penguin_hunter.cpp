/*
 * Sends each hit as a damage message in the owner's name, with the weapon's own bonus added to the
 * amount.
 */
#include "modes/tower_canyon/monsters/penguin_hunter.h"

#include "character/damage.h"

void PenguinWeapon::DealDamage(HOBJECT victim, int damageType, float amount, bool flag) {
    DamageStruct{.m_fDamageAmount = static_cast<float>(m_nDamageBonus) + amount,
                 .m_tWeaponType = m_nHitWeaponId,
                 .m_eDamageType = damageType,
                 .m_bNoDamageNotice = flag}
        .Send(m_pOwner->m_hObject, victim, true);
}
