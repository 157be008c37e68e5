/*
 * Launches projectiles from a monster's raised hand and passes on the damage when they hit.
 * GetThrow fills a launch from the weapon, Throw adds the target's position, and ThrowFrom adds
 * the owner and creates the object.
 */
#include "modes/tower_canyon/monsters/common/throws.h"

#include "ai/scripted/server_object_ex.h"
#include "ai/scripted/weapon.h"
#include "character/damage.h"
#include "script/script_host.h"
#include "shell/globals.h"

LTVector GetThrowingHand(AIServerObjectEx& monster) {
    constexpr LTVector kRaisedArm{0, 100, 0};
    return monster.GetFirePosition() + kRaisedArm;
}

ProjectileLaunch GetThrow(const AIWeaponEx& weapon, int attack) {
    ProjectileLaunch launch{.damage = static_cast<float>(weapon.GetAttackDamage(attack)),
                            .radius = weapon.GetDamageRange(attack)};
    ReadScriptClassValues(weapon.m_strScriptClass,
                          {{"Proj_Angle", &launch.angle, 0}, {"Proj_Speed", &launch.speed, 0, kCentimetres}});
    return launch;
}

BaseClass* Throw(AIServerObjectEx& monster, const char* className, ProjectileLaunch launch) {
    // Replaces whatever target the caller has set; to aim elsewhere, call ThrowFrom.
    launch.target = monster.GetTargetPosition();
    return ThrowFrom(monster, className, GetThrowingHand(monster), launch);
}

BaseClass* ThrowFrom(const AIServerObjectEx& monster, const char* className, const LTVector& from,
                     const ProjectileLaunch& launch) {
    // A copy, since the caller's launch is const. The new object gets a pointer to this local,
    // which is valid only until the function returns.
    ProjectileLaunch own = launch;
    own.owner = monster.m_hObject;
    return g_pServer->CreateObject(g_pServer->FindClass(className),
                                   {.position = from, .rotation = monster.GetRotation(), .userData = &own});
}

void ThrownProjectile::DamageTarget(HOBJECT object) {
    // What was hit may be gone or inactive by now, and then gets no damage.
    if (!g_pServer->ObjectOf(object) || !g_pServer->IsActive(object)) return;
    DamageStruct{.m_fDamageAmount = m_Launch.damage, .m_eDamageType = m_eDamageType}.Send(m_hObject, object);
}
