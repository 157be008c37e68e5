/*
 * Adds to the scripted weapon a script call after each shot and an animation message with a name.
 */
#include "modes/tower_canyon/weapon.h"

#include "ai/scripted/server_object_ex.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/math.h"

REGISTER_CLASS(AI3Weapon);

void AI3Weapon::Fire() {
    AIWeaponEx::Fire();
    if (IsAttacking())
        CallScriptMemberFunction(m_strScriptClass, "OnFired", *this, m_nAttackIndex, GetFireType(m_nAttackIndex));
}

/// The clients also hear which animation that is.
void AI3Weapon::FireFromSocket(int attack) {
    const auto place = static_cast<std::size_t>(attack);
    // A negative attack turns into a huge number in the cast, so this one comparison rejects it
    // too.
    if (place >= m_FireAnimIndex.size() || place >= m_FireModeAnimName.size()) return;
    const LTRotation rotation = GetFireRotation(m_pOwner->GetFirePosition());
    m_pOwner->BroadcastAnimation(m_FireAnimIndex[place], GetRotationForward(rotation), m_FireModeAnimName[place]);
}
