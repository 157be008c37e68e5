// One client drives all computer players. It is chosen anew whenever players come or go, and at each round start.
#include "character/ai_controller.h"

#include "character/ai_obj.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "protocol/match_course.h"
#include "protocol/notices.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

namespace {

/// Another one than now, if there is one. Null when nobody can do it. `question` says who can.
const CCharacter* ChooseController(bool (*question)(int slot), std::uint8_t leaver) {
    // The current controller is only a fallback. With 3 in charge and 3 and 5 able, 3 is noted
    // first, then 5 replaces it and ends the loop; with 3 alone, 3 stays.
    const CCharacter* chosen = nullptr;
    for (const CCharacter* character : g_pCharacterMgr->GetSlots()) {
        if (!character || !character->IsPlayingPerson() || character->IsComputerPlayer()) continue;
        if (character->tCharacterIndex == leaver || !question(character->tCharacterIndex)) continue;
        chosen = character;
        if (character->tCharacterIndex != g_pSShell->m_nAIController) break;
    }
    return chosen;
}

void LogController(const CCharacter* controller) {
    if (!controller) return PrintLogMsg(kLogNoAIController, g_pCharacterMgr->GetCharacterCount());
    const std::uint8_t slot = controller->tCharacterIndex;
    if (const UserInfo* const user = GetUserInfoSlot(slot))
        PrintLogMsg(kLogAIControllerUser, slot, user->szUserID, user->szUserCharname);
    else
        PrintLogMsg(kLogAIControllerSlot, slot);
}

}  // namespace

void FindAndSetAIControllerIndex(std::uint8_t leaver) {
    PrintLogMsg(kLogSeeksAIController);
    // Leaves here with the stored index unchanged and nothing sent to anybody.
    if (g_pCharacterMgr->GetCharacterCount() == 0) return PrintLogMsg(kLogNoCharacters);

    const CCharacter* controller = ChooseController(IsInWorld, leaver);
    if (!controller) controller = ChooseController(PlaysInMatch, leaver);  // until somebody has loaded
    // Stored only after both searches, because ChooseController compares the candidates with the
    // old index.
    g_pSShell->m_nAIController = controller ? controller->tCharacterIndex : kNoPlayer;
    LogController(controller);
    SendAliveStates();

    const HCLIENT client = GetClientOf(controller);
    for (CCharacter* character : g_pCharacterMgr->GetSlots()) {
        // The cast also gives null for an empty slot, so this one test skips empty slots and
        // people alike.
        auto* const computerPlayer = dynamic_cast<CAIObj*>(character);
        if (!computerPlayer || !computerPlayer->IsComputerPlayer()) continue;
        // Must come before the weapon notice, which goes to this handle; otherwise the former
        // controller would get it. Dead bots are left out here, as their slots are sent when they
        // respawn.
        computerPlayer->m_hControllerClient = client;
        if (computerPlayer->IsAlive()) computerPlayer->SendWeaponSlotInfoToClient(0);
    }
    // Also sent when nobody was found, then with kNoPlayer.
    SendToClient(Pack(MSG_SC_AICONTROLLER, GAMEPROTO_SC_AICONTROLLER{.m_nPlayer = g_pSShell->m_nAIController}), {});
}
