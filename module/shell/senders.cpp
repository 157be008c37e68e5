#include "shell/senders.h"

#include "character/character_mgr.h"
#include "player/player_obj.h"
#include "shell/globals.h"

void SendToClient(MessageReader message, HCLIENT client, Delivery delivery) {
    if (client)
        g_pServer->SendToClient(message, client, delivery);
    else
        g_pServer->SendToAllClients(message, delivery);
}

void SendToPlayer(MessageReader message, HOBJECT player, Delivery delivery) {
    const CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(player);
    if (!character) return SendToClient(message, {}, delivery);
    if (character->GetUserSlotFlag()) return;
    const auto* const owner = dynamic_cast<const CPlayerObj*>(character);
    if (owner && owner->m_hClient) SendToClient(message, owner->m_hClient, delivery);
}
