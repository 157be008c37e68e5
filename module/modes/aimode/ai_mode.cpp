/*
 * Helpers by which code outside the rules can send the ammunition notice, test a monster's kind,
 * log a line about a player and fetch a weapon id from the script.
 */
#include "modes/aimode/ai_mode.h"

#include "ai/kinds.h"
#include "character/find_character.h"
#include "protocol/message_class.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

std::uint16_t g_nSpecialRpgKnifeWeapon = kNoWeapon;

void SendAIModeNotice(int slot) {
    if (!IsAIGameType(GetGameType())) return;
    const HCLIENT client = GetClientOf(GetCharacterInSlot(slot));
    // Slot -1 passes without a client, because the empty handle addresses everybody. For another
    // slot a missing client must stop here, or a notice for one player would go to all.
    if (slot == -1 || client) SendToClient(Pack(MSG_SC_AIMODE_INFINITE_AMMO), client);
}

bool IsAttackableAIKind(int aiKind) { return aiKind != kPenguinKind; }

void AIModePlayerLog(int slot, int tag, std::string_view text) {
    const UserInfo* const user = GetPresentUser(slot);
    if (!user || user->bComputer) return;
    if (tag == kLogTagAI3)
        PrintLog(PrintLevel::Information, "[AI3Mode][Player Index= %d, USN = %d, Name = %s] %s", slot,
                 user->nUserNumber, user->szUserCharname, text);
    else
        PrintLog(PrintLevel::Information, "%s", text);
}

void ReadSpecialRpgKnifeWeaponIndex() { GetScriptInt("SpecialRpgKnife_WeaponIndex", g_nSpecialRpgKnifeWeapon); }
