/*
 * Finds round records by slot, character or handle. A handle is resolved to a character and then
 * to its slot before the team table is asked.
 */
#include "rules/player_records.h"

#include "character/character.h"
#include "character/find_character.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

RespawnInfo* GetRespawnRecordOfSlot(int slot) {
    return g_pRoundMgr && IsSlot(slot) ? g_pRoundMgr->GetRespawnInfo(slot) : nullptr;
}

CRoundTeamTable* GetTeamTable() { return g_pRoundMgr ? &g_pRoundMgr->m_TeamTable : nullptr; }
CEPMgr* GetRoundRecordBlock() { return g_pRoundMgr ? &g_pRoundMgr->m_EPMgr : nullptr; }

// The range check comes before the table is read, so a bad slot gives kNoTeam like a missing
// manager does.
std::uint8_t GetTeamOfSlotIndex(int slot) {
    return g_pRoundMgr && IsSlot(slot) ? g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(slot) : kNoTeam;
}

std::uint8_t GetTeamRecordOfCharacter(const CCharacter* character) {
    return character ? GetTeamOfSlotIndex(character->tCharacterIndex) : kNoTeam;
}

std::uint8_t GetTeamOfCharacterHandle(HOBJECT object) { return GetTeamRecordOfCharacter(FindCharacterById(object)); }
