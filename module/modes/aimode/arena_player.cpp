/*
 * Reads the decoy message for its sequence number and frees a player from the tornadoes when he
 * dies.
 */
#include "modes/aimode/arena_player.h"

#include "modes/aimode/boss_object.h"
#include "protocol/boss.h"
#include "shell/class_registration.h"

REGISTER_CLASS(BossarenaPlayerController);

/// He throws a decoy, of which nothing comes.
bool BossarenaPlayerController::Slot162(MessageReader message) {
    GAMEPROTO_CS_SPECIALWEAPON_DECOY decoy;
    // An unreadable message is refused before its sequence number can count.
    if (!decoy.Read(message)) return false;
    CheckMessageSequence(decoy.m_nSequence);
    return true;
}

void BossarenaPlayerController::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Done before the base handles the death.
    if (m_bHeldByTornado) ReleaseFromTornadoes(tCharacterIndex);
    AIModePlayerController::OnDeath(killer, blow);
}
