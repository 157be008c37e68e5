/*
 * Passes a bike player's rotation on to all clients with guaranteed delivery, but only if the
 * report carries his own index.
 */
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "shell/globals.h"

void RelayBikePlayerRotation(CPlayerObj& player, const GAMEPROTO_CS_BIKEPLAYER_ROTATION& report) {
    if (report.m_nPlayer != player.tCharacterIndex) return;
    GAMEPROTO_SC_BIKEPLAYER_ROTATION notice{.m_nPlayer = report.m_nPlayer, .m_vRotation = report.m_vRotation};
    g_pServer->SendToAllClients(Pack(MSG_SC_BIKEPLAYER_ROTATION, notice), Delivery::Guaranteed);
}
