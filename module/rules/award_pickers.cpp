// Who gets the awards of a round, and the counts of awards that players keep.
#include "character/character.h"
#include "character/find_character.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

RoundAward Give(AwardKind kind, const CCharacter& winner) { return {true, kind, winner.GetScoreUserNumber()}; }

/// The first one of the winning team for whom the mark is set.
bool AwardMarked(const CRoundMgr& roundMgr, RoundAward& award, AwardKind kind, bool MatchRecord::*mark) {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = GetCharacterInSlot(slot);
        // IsOnWinningTeam has to come first: it is false for an empty slot, which keeps the mark
        // from being read through a null pointer.
        if (!roundMgr.IsOnWinningTeam(character) || !(character->m_tMatchRecord.*mark)) continue;
        award = Give(kind, *character);
        return true;
    }
    return false;
}

// Low means 1 to 49 health; somebody with 0 or with 50 doesn't qualify.
bool IsLowHealthSurvivor(const CRoundMgr& roundMgr, const CCharacter* character) {
    return character && PlaysInMatch(*character) && roundMgr.IsOnWinningTeam(character) && character->m_nHealth >= 1 &&
           character->m_nHealth < 50;
}

}  // namespace

// Null belongs to no team, so callers may pass the content of an empty slot.
bool CRoundMgr::IsOnWinningTeam(const CCharacter* character) const {
    return character && m_TeamTable.GetTeamOfPlayer(character->tCharacterIndex) == m_nRoundWinner;
}

bool CRoundMgr::AwardBombPlanter(RoundAward& award) {
    return AwardMarked(*this, award, AwardKind::BombPlanter, &MatchRecord::m_bPlantedBomb);
}

bool CRoundMgr::AwardBombDefuser(RoundAward& award) {
    return AwardMarked(*this, award, AwardKind::BombDefuser, &MatchRecord::m_bDefusedBomb);
}

/// A tie stays one, even if somebody with less health follows.
bool CRoundMgr::AwardLowHealthSurvivor(RoundAward& award) {
    const CCharacter* weakest = nullptr;
    bool isTied = false;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = GetCharacterInSlot(slot);
        if (!IsLowHealthSurvivor(*this, character)) continue;
        // Compared with the weakest so far, before he is replaced. Health of 30, 30, 20 is
        // therefore a tie, but 20, 30, 30 isn't, because the two never meet the weakest.
        if (weakest && character->m_nHealth == weakest->m_nHealth) isTied = true;
        if (!weakest || character->m_nHealth < weakest->m_nHealth) weakest = character;
    }
    if (!weakest) return false;
    if (isTied) {
        // A tie also withdraws an award that was already in the variable; when nobody qualifies,
        // it is left untouched.
        award.m_bAwarded = false;
        return false;
    }
    award = Give(AwardKind::LowHealthSurvivor, *weakest);
    return true;
}

bool CRoundMgr::AwardSoleHolder(RoundAward& award, std::span<CCharacter* const> characters, int best, AwardKind kind) {
    // A best value of 0 means that nobody achieved anything, and several holders of the best value
    // get no award.
    if (best == 0 || characters.size() != 1) return false;
    award = Give(kind, *characters.front());
    return true;
}

/// Somebody outside the list who has done more damage than all in it, unless another one has done as much. Of several
/// the last one.
bool CRoundMgr::PickTieBreakByCounterD(std::span<CCharacter* const> characters, int& userNumber) {
    userNumber = -1;
    int most = 0;
    // Starts from 0, so with an empty list the candidate still needs a counter of at least 1.
    for (const CCharacter* const character : characters) most = std::max(most, character->GetMatchCounterD());
    const CCharacter* picked = nullptr;
    // The limit isn't raised when somebody is found: with 100 as the list's best, 150 in an early
    // slot and 120 in a later one, the one with 120 is picked.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (const CCharacter* const character = GetCharacterInSlot(slot);
            character && character->GetMatchCounterD() > most &&
            !std::ranges::count(characters, character->m_nUsn, &CCharacter::m_nUsn))
            picked = character;
    if (!picked) return false;
    // Looks for another user with the same counter as the picked one. Nobody from the list can
    // match, since the picked counter is above all of theirs. On a match the user number stays -1.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (const CCharacter* const character = GetCharacterInSlot(slot);
            character && character->m_nUsn != picked->m_nUsn &&
            character->GetMatchCounterD() == picked->GetMatchCounterD())
            return false;
    userNumber = picked->m_nUsn;
    return true;
}

// Gives the user number of the one with the most kills, or false and -1 if the list is empty or
// shows no difference.
bool CRoundMgr::FindTopKiller(std::span<CCharacter* const> characters, int& userNumber) const {
    const auto kills = [](const CCharacter* character) { return character->m_tScore[kScoreKills]; };
    userNumber = -1;
    if (characters.empty()) return false;
    const CCharacter* const best = *std::ranges::max_element(characters, {}, kills);  // the first of equals
    // Only a tie of the whole list counts: kills of 5, 5, 3 give the first with 5, while 5, 5 give
    // nobody. A list of one is equal to itself and gives nobody, too.
    if (std::ranges::all_of(characters, [&](const CCharacter* other) { return kills(other) == kills(best); }))
        return false;
    userNumber = best->GetScoreUserNumber();
    return true;
}

// Finds the winner by user number, since the award holds no slot. Whether the award was really
// given isn't tested here, so that is up to the caller.
void CRoundMgr::CountAwardWon(const RoundAward& award) {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (CCharacter* const character = GetCharacterInSlot(slot);
            character && character->m_nUsn == award.m_nUserNumber)
            ++character->m_nAwardCount;
}

void CRoundMgr::CountAwardKind(CCharacter* character, AwardKind kind) {
    const auto index = static_cast<std::size_t>(kind);
    // Index 0 isn't counted, and an index past the array is ignored instead of writing outside it.
    if (character && index >= 1 && index < character->m_anAwardKind.size()) ++character->m_anAwardKind[index];
}
