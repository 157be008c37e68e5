// What becomes of a dead character's weapons. The first two slots drop by themselves.

#include "character/death_steps.h"
#include "character/weapon_steps.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "shell/level_rays.h"
#include "shell/utils.h"

#include <utility>

namespace {

// About 573 degrees: one full turn and some 213 degrees more.
constexpr float kBombTurn = 10;  // radians

// Gives -1 for no weapon, to tell it from one whose magazine and reserve are both empty, which
// gives 0.
int CountRounds(std::uint16_t handle) {
    const CWeapon* const weapon = GetWeapon(handle);
    return weapon ? weapon->m_nClip + weapon->m_nReserve : -1;
}

void DropBomb(CCharacter& victim, CWeapon& bomb) {
    const WeaponPlace dropped = std::exchange(SlotsInUse(victim)[kTargetSlotBomb], kNoWeapon);
    if (victim.GetCurrentWeaponSlot() == kTargetSlotBomb)
        victim.SetCurrentWeapon(kTargetSlotBomb, {.m_bResetModes = true});
    bomb.m_nDropper = victim.tCharacterIndex;
    // A copy is turned, so the victim keeps his own rotation.
    LTRotation rotation = victim.m_rRotation;
    RotateAroundAxis(rotation, QuaternionUpVector(rotation), kBombTurn);
    bomb.Drop(FindPlaceForBomb(victim, bomb), rotation, true, true);
}

}  // namespace

/// While somebody has it, its drop position is where he last stood.
LTVector FindPlaceForBomb(CCharacter& carrier, const CWeapon& bomb) {
    const LTVector position = carrier.GetPosition();
    // No hit below him means that he falls. The stored position then serves, unless it is the zero
    // vector, which counts as none.
    const bool isFalling = !CastDown(position, 0, kCastObjects | kCastIgnoreNonSolid, RayFilterObjectType2);
    return isFalling && bomb.m_vDropPosition != LTVector{} ? bomb.m_vDropPosition : position;
}

// Has to run before GiveUpWeapons, which clears both handles that are read here. The two item
// kinds use the same two members crosswise: with kCapsuleWeapon the slot's count goes to
// m_nItemAmmo20, with kOtherItemWeapon to m_nItemAmmo60. Another kind leaves both unchanged.
void KeepItemAmmo(CCharacter& victim) {
    const int inSlot = CountRounds(SlotsInUse(victim)[kTargetSlotBomb]);
    const int spare = CountRounds(victim.m_anSpareWeapon[0]);
    if (victim.m_nItemAmmoKind == kCapsuleWeapon) victim.m_nItemAmmo20 = inSlot, victim.m_nItemAmmo60 = spare;
    if (victim.m_nItemAmmoKind == kOtherItemWeapon) victim.m_nItemAmmo60 = inSlot, victim.m_nItemAmmo20 = spare;
}

void GiveUpWeapons(CCharacter& victim) {
    for (const int slot : {kTargetSlotThrowable1, kTargetSlotThrowable2, kTargetSlotThrowable3})
        SlotsInUse(victim)[slot] = kNoWeapon;

    // The bomb's slot can also hold another weapon. Only one whose record has the bomb class is
    // dropped into the level; otherwise the slot is just emptied.
    CWeapon* const weapon = GetWeapon(SlotsInUse(victim)[kTargetSlotBomb]);
    if (weapon && weapon->m_pRecord && weapon->m_pRecord->WeaponClass == kWeaponClassBomb)
        DropBomb(victim, *weapon);
    else
        SlotsInUse(victim)[kTargetSlotBomb] = kNoWeapon;

    victim.m_anSpareWeapon = {};
    victim.m_nStowedWeapon = kNoWeapon;
    victim.m_nBossSkillWeapon = kNoWeapon;
}
