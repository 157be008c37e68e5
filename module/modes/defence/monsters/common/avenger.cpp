/*
 * Offers no new target while an earlier one is still pending.
 */
#include "modes/defence/monsters/common/avenger.h"

HOBJECT Avenger::ResolveTarget(HOBJECT attacker, const DamageStruct& hit) {
    return m_hPendingTarget ? HOBJECT{} : AIServerObjectEx::ResolveTarget(attacker, hit);
}
