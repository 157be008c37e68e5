#include "modes/aimode/ai_mode.h"

#include "character/find_character.h"
#include "protocol/message_class.h"
#include "shell/room_info.h"
#include "shell/senders.h"

std::uint16_t g_nSpecialRpgKnifeWeapon = kNoWeapon;

void SendAIModeNotice(int slot) {
    if (!IsAIGameType(GetGameType())) return;
    const HCLIENT client = GetClientOf(GetCharacterInSlot(slot));
    if (slot == -1 || client) SendToClient(Pack(MSG_SC_AIMODE_INFINITE_AMMO), client);
}
