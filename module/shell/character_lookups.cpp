// Characters and teams, for those who know a handle or a slot.

#include "character/character_mgr.h"
#include "modes/wave/replication.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/server_shell.h"
#include "shell/utils.h"

// Null without a character manager, so callers need only one test.
CCharacter* FindCharacterById(HOBJECT object) {
    return g_pCharacterMgr ? g_pCharacterMgr->GetCharacterByHandle(object) : nullptr;
}

CCharacter* GetCharacterInSlot(int slot) { return g_pCharacterMgr ? g_pCharacterMgr->GetCharacter(slot) : nullptr; }

// A handle without a character counts as no computer player.
bool IsCharacterComputerSlot(HOBJECT object) {
    const CCharacter* const character = FindCharacterById(object);
    return character && character->IsComputerPlayer();
}

// Goes by way of the character's slot, so it gives the number of whoever is entered there now; -1
// without a character or a user.
int GetUserNumberOfCharacter(const CCharacter* character) {
    const UserInfo* const user = character ? GetUserInfoSlot(character->tCharacterIndex) : nullptr;
    return user ? user->nUserNumber : -1;
}

// The slot is checked first, so numbers out of range give null.
RespawnInfo* GetRespawnRecordOfSlot(int slot) {
    return g_pRoundMgr && IsSlot(slot) ? g_pRoundMgr->GetRespawnInfo(slot) : nullptr;
}

// Points into the round manager and is valid only as long as that exists; don't keep it from one
// world to the next.
CRoundTeamTable* GetTeamTable() { return g_pRoundMgr ? &g_pRoundMgr->m_TeamTable : nullptr; }
CEPMgr* GetRoundRecordBlock() { return g_pRoundMgr ? &g_pRoundMgr->m_EPMgr : nullptr; }

std::uint8_t GetTeamOfSlotIndex(int slot) {
    return g_pRoundMgr && IsSlot(slot) ? g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(slot) : kNoTeam;
}

// No character, a bad slot and a missing round manager all end in kNoTeam.
std::uint8_t GetTeamRecordOfCharacter(const CCharacter* character) {
    return character ? GetTeamOfSlotIndex(character->tCharacterIndex) : kNoTeam;
}

std::uint8_t GetTeamOfCharacterHandle(HOBJECT object) { return GetTeamRecordOfCharacter(FindCharacterById(object)); }

// An unknown player gives 0xFFFFFF here, not kNoTeam, so the result can't be compared with that of
// the other team lookups.
int GetReplicatedTeamIndex(HOBJECT object) {
    constexpr int kUnknownTeam = 0xFFFFFF;
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(object);
    return player ? player->m_TeamIndex : kUnknownTeam;
}

int GetCurrentMapIndex() { return g_pSShell ? g_pSShell->m_nMapIndex : -1; }
LTVector GetShellMapOffset() { return g_pSShell ? g_pSShell->GetMapOffset() : LTVector{}; }
NavMeshManager* GetNavigationManager() { return g_pNavMeshManager; }
