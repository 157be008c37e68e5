// What ends a monster on request. Each kill is a hit that it deals with like any other.

#include "ai/fight_tools.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "character/senders.h"
#include "equipment/special_weapons.h"
#include "nav/nav_mesh_manager.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/senders.h"

#include <algorithm>
#include <cmath>
#include <limits>

// The fraction is cut off, so 12.9 gives 12, and 3e9 gives the greatest int. Converting NaN or a
// value out of range would be undefined, and clamp doesn't stop NaN, hence the test before it.
int ToWholeDamage(double amount) {
    using Limits = std::numeric_limits<int>;
    if (std::isnan(amount)) return 0;
    return static_cast<int>(std::clamp<double>(amount, Limits::min(), Limits::max()));
}

// 100 gives 101. At 16777216 adding 1 is lost in the rounding, and the next float, 16777218, is
// taken. The comparison is made in double, which holds each int exactly.
float GetFatalDamage(int health) {
    const float amount = static_cast<float>(health) + 1;
    // Where floats are further apart than whole numbers.
    return amount > double{1} * health ? amount : std::nextafter(amount, std::numeric_limits<float>::max());
}

bool SendFatalHit(AIServerObject& monster, HOBJECT attacker, const DamageStruct& hit, int cause) {
    // The hit may end this life and the object may begin another one, whose cause must not be
    // overwritten.
    const SameLife sameLife(monster);
    const int before = std::exchange(monster.m_eKillCause, cause);
    const bool wasSent = hit.Send(attacker, monster.m_hObject, true);
    if (sameLife && monster.m_bAlive) monster.m_eKillCause = before;  // protected: the next hits are like all others
    return wasSent;
}

// Returns whether the hit was sent, not whether the monster died of it.
bool AIServerObject::Kill(int cause, BaseClass* attacker, int damageType, int weaponId) {
    return SendFatalHit(*this, attacker ? attacker->m_hObject : HOBJECT{},
                        {.m_fDamageAmount = GetFatalDamage(m_nHealth),
                         .m_tWeaponType = static_cast<std::uint16_t>(weaponId),
                         .m_eDamageType = damageType},
                        cause);
}

void AIServerObject::SelfDestruct(BaseClass* attacker) {
    constexpr std::uint32_t kPlacedEffect = 16;
    constexpr int kHead = 1;
    if (!m_bAlive) return;
    const LTVector position = GetPosition();
    const LTRotation upright;
    // Sound and effect go out before the hit, while the object still stands for this monster.
    if (!m_strDeathSound.empty()) SendPlaySound(m_strDeathSound, m_hObject);
    if (!m_strDeathEffect.empty()) SendClientFXSimple(m_strDeathEffect, {}, &position, &upright, kPlacedEffect);
    SendFatalHit(*this, attacker ? attacker->m_hObject : HOBJECT{},
                 {.m_fDamageAmount = GetFatalDamage(m_AIData.nMaxHealth),
                  .m_tWeaponType = kScriptedHit,
                  .m_eDamageType = kDamageBody,
                  .m_nHitNode = kHead});
}

void AIServerObject::DamageTargetNear(const LTVector* position) {
    constexpr float kReach = 500;
    NavMeshManager* const navigation = GetNavigationManager();
    const LTVector own = GetPosition();
    // Three conditions: the place is at most 500 away, there is a navigation mesh, and the
    // monster's own position is blocked in it. The hit then goes to the monster itself, which is
    // also its attacker.
    if (!position || !(VectorDistanceSqr(*position, own) <= kReach * kReach) || !navigation ||
        !navigation->IsPointBlocked(own, static_cast<unsigned>(m_nSearchFlag)))
        return;
    Kill(kKilledByLevel, this, kDamageExplosion, GetWeaponIdInHand(*this));
}

bool AIServerObject::IsInBlastRange(const LTVector& point, float range) {
    const LTVector position = GetPosition();
    // Both radii count: 200 of its own and a range of 300 reach up to 500.
    if (!m_bBlastTest || m_fBlastRadius + range < VectorDistance(point, position)) return false;
    return !IsLevelBetween(point, position);
}

void AIServerObject::ClearDeathList() {
    // The list is emptied before the first call, so the loop runs over its own copy.
    for (const SpecialWeapon& weapon : std::exchange(m_listSpecialWeapons, {}))
        g_pSpecialWeaponMgr->OnWeaponObject(static_cast<std::uint8_t>(weapon.kind), m_hObject, weapon.name, true);
}
