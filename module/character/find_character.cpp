/*
 * Turns object handles and slots into characters, and characters into user numbers and clients.
 * The two basic lookups go through the character manager and yield null while there is none. The
 * functions that take a character pointer accept that null, so calls can be chained, as when the
 * host's slot becomes a character and then a client.
 */
#include "character/find_character.h"

#include "character/character_mgr.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/shell_state.h"

CCharacter* FindCharacterById(HOBJECT object) {
    return g_pCharacterMgr ? g_pCharacterMgr->GetCharacterByHandle(object) : nullptr;
}

CCharacter* GetCharacterInSlot(int slot) { return g_pCharacterMgr ? g_pCharacterMgr->GetCharacter(slot) : nullptr; }

bool IsCharacterComputerSlot(HOBJECT object) {
    const CCharacter* const character = FindCharacterById(object);
    return character && character->IsComputerPlayer();
}

int GetUserNumberOfCharacter(const CCharacter* character) {
    const UserInfo* const user = character ? GetUserInfoSlot(character->tCharacterIndex) : nullptr;
    return user ? user->nUserNumber : -1;
}

int GetUserKey(const CCharacter& player) {
    const int user = GetUserNumberOfCharacter(&player);
    // Slot 0 gives -2 and slot 5 gives -7, so a key made from a slot is never -1, which stands for
    // no user.
    return user != -1 ? user : -2 - player.tCharacterIndex;
}

HCLIENT GetClientOf(const CCharacter* character) {
    const auto* const player = dynamic_cast<const CPlayerObj*>(character);
    return player && !player->IsComputerPlayer() ? player->m_hClient : HCLIENT{};
}

HCLIENT GetHostClient() { return GetClientOf(GetCharacterInSlot(g_pSShell->m_nHostSlot)); }
