/*
 * Controls the step from the launcher's shooting animation to its idle one. MayAnimateLauncher
 * lets all other animations through, refuses this one while the magazine has a shot left, and
 * otherwise has a player swap the launcher for his melee weapon through ThrowLauncherAway.
 */
#include "rules/rocket_launcher.h"

#include "equipment/weapon.h"
#include "modes/aimode/ai_mode.h"
#include "player/player_obj.h"
#include "shell/globals.h"

#include <string_view>

namespace {

bool IsPlaying(const CCharacter& character, std::uint8_t tracker, std::string_view animation) {
    const int playing = g_pModel->NowPlaying(character.m_hObject, tracker).animation;
    return g_pModel->AnimationName(character.m_hObject, playing) == animation;
}

}  // namespace

bool IsRocketLauncher(const CWeapon* weapon) { return weapon && weapon->m_nWeaponId == g_nSpecialRpgKnifeWeapon; }

void ThrowLauncherAway(CPlayerObj& player) {
    // The launcher is released before the change of weapon, so the slot information sent
    // afterwards already shows him without it.
    ReleaseWeaponWithLinked(player.GetWeaponSlotItem(kTargetSlotPrimary));
    player.ChangeWeapon(kTargetSlotMelee);
    player.SendWeaponSlotInfoToClient(0);
    player.SendGetMyWeapon();
    player.SendAIShotInfo();
}

bool MayAnimateLauncher(CCharacter* character, int animation, std::uint8_t tracker) {
    if (!character || !character->IsAlive()) return true;
    const CWeapon* const weapon = character->m_pWeapon;
    if (!IsRocketLauncher(weapon)) return true;
    if (!IsPlaying(*character, tracker, "M-shoot-Bazooka-upper") ||
        g_pModel->AnimationName(character->m_hObject, animation) != "M-idle-RPG")
        return true;
    if (weapon->HasClipAmmoForShot()) return false;
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    if (player) ThrowLauncherAway(*player);
    // A player gets false, since the launcher that the animation belongs to is gone. Other
    // characters keep it and may go idle.
    return !player;
}
