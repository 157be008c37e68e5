// Shots with weapons that are mounted in the level.

#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "world/mounted_object.h"

#include <cmath>

namespace {

/// Between the mount's own direction and that of the shot, over the ground. Radians.
float GetTurn(HOBJECT mount, const LTVector& muzzle, const LTVector& hitPoint) {
    LTRotation rotation;
    g_pServer->GetRotation(mount, rotation);
    LTVector direction = hitPoint - muzzle;
    // Height is dropped from the shot, so aiming up or down at the same bearing leaves its
    // direction unchanged.
    direction.y = 0;
    return AngleBetween(GetRotationForward(rotation), Normalized(direction));
}

}  // namespace

CMountedObject* FindMountOf(const CPlayerObj& player) {
    return CMountedObjectMgr::GetInstance().FindByUser(player.tCharacterIndex);
}

// Any mount in the level counts, used or not; one without a weapon is passed over.
bool IsMountedWeaponIndex(std::uint16_t weaponId) {
    return std::ranges::any_of(CMountedObjectMgr::GetInstance().GetMounts(), [=](const CMountedObject* mount) {
        const CWeapon* const weapon = mount->GetWeapon();
        return weapon && weapon->m_nWeaponId == weaponId;
    });
}

// True means that the shot breaks a rule. Here it is just logged, so the caller has to act on it.
bool CheckMountedWeaponDim(CPlayerObj* player, std::uint16_t weaponId, const LTVector& muzzle,
                           const LTVector& hitPoint) {
    const auto& option = GetCheckOption<CWallHackOption>();
    if (!IsCheckActiveFor(option, player)) return false;
    const CMountedObject* const mount = FindMountOf(*player);
    if (!mount) {
        // Without a mount of his own, a shot counts as wrong only with a weapon that some mount
        // carries.
        if (!IsMountedWeaponIndex(weaponId)) return false;
        PrintLog(PrintLevel::Debug, "NotUsed weaponindex : %d CharacterIndex : %d", weaponId, player->tCharacterIndex);
        return true;
    }
    if (!mount->IsWithinReach(muzzle)) {
        PrintLog(PrintLevel::Debug, "CMountedObject::CheckMountedWeaponDim return false");
        return true;
    }
    const HostTable* const table = g_pServer->GetHostTable(kMountedWeaponTable);
    // A missing table or row leaves this empty, and then the angle isn't judged.
    const HostRow row = table ? table->FindRowById(mount->GetMountedType()) : HostRow{};
    const float turn = GetTurn(mount->m_hObject, muzzle, hitPoint);
    // The angle is compared in radians, as GetTurn answers: 1.0 at a rate of 1.2 lets a turn of
    // 1.1 pass and stops 1.3.
    if (!row || turn <= row.Real("angle_1") * option.m_fMountedWeaponAngleRate) return false;
    PrintLog(PrintLevel::Debug, "MountedWeapon Angle : %f", turn);
    return true;
}
