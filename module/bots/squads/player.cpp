/*
 * Reports a person's death to his mediator, with his slot, if he holds a bomb, and then lets the
 * base class deal with the death.
 */
#include "bots/squads/player.h"

#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "shell/class_registration.h"

REGISTER_CLASS(GamePlayer_BotMode_TeamMatch);

void GamePlayer_BotMode_TeamMatch::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    const CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(GetCurrentWeaponSlot()));
    if (weapon && weapon->m_pRecord && weapon->m_pRecord->WeaponClass == kWeaponClassBomb)
        SendToMediator(tCharacterIndex, kC4CarrierDied);
    FindablePlayer::OnDeath(killer, blow);
}
