#include "shell/senders.h"

#include "character/character_mgr.h"
#include "player/player_obj.h"
#include "shell/globals.h"

void SendToClient(MessageReader message, HCLIENT client, Delivery delivery) {
    if (client) g_pServer->SendToClient(message, client, delivery);
    else g_pServer->SendToAllClients(message, delivery);
}
