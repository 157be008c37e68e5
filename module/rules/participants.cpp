/*
 * Answers who takes part from two sources: the room's user entry says who has a place in the
 * match, the respawn record and the character say who has loaded and who lives. All questions but
 * IsLoading include PlaysInMatch.
 */
#include "rules/participants.h"

#include "character/find_character.h"
#include "rules/player_records.h"
#include "rules/respawn_info.h"
#include "shell/room_info.h"

bool PlaysInMatch(int slot) {
    const UserInfo* const user = GetPresentUser(slot);
    return user && (user->bComputer || !user->bObserver || GetGameType() == kGameTypeCaptainMatch);
}

bool IsInWorld(int slot) {
    const RespawnInfo* const record = GetRespawnRecordOfSlot(slot);
    return record && record->m_bInUse && record->m_bReady && PlaysInMatch(slot) && GetCharacterInSlot(slot);
}

bool IsLoading(int slot) {
    const RespawnInfo* const record = GetRespawnRecordOfSlot(slot);
    return record && record->m_bInUse && !record->m_bReady;
}

// A slot without a respawn record doesn't count as loading, so PlaysInMatch alone decides there.
bool CanEarn(int slot) { return PlaysInMatch(slot) && !IsLoading(slot); }

bool IsLiving(int slot) {
    const CCharacter* const character = GetCharacterInSlot(slot);
    return character && character->IsAlive() && PlaysInMatch(slot);  // nobody lives before he has come in
}

int CountPlayers(bool (*question)(int slot)) {
    return CountPlayers(question, [](const CCharacter&) { return true; });
}

int CountPeople(bool (*question)(int slot)) {
    return CountPeople(question, [](const CCharacter&) { return true; });
}
