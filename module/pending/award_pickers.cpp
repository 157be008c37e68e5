/*
 * Weak defaults under which no award is won: the Award pickers return false and leave the
 * RoundAward untouched, and the counters record nothing. A strong definition of a member replaces
 * its default at link time.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] bool CRoundMgr::IsOnWinningTeam(const CCharacter* character) const { return false; }
[[gnu::weak]] bool CRoundMgr::IsFlaggedUser(const CCharacter* character) const { return false; }
[[gnu::weak]] bool CRoundMgr::AwardBombPlanter(RoundAward& award) { return false; }
[[gnu::weak]] bool CRoundMgr::AwardBombDefuser(RoundAward& award) { return false; }
[[gnu::weak]] bool CRoundMgr::AwardLowHealthSurvivor(RoundAward& award) { return false; }
[[gnu::weak]] bool CRoundMgr::AwardSoleHolder(RoundAward& award, std::span<CCharacter* const> characters, int best,
                                              AwardKind kind) {
    return false;
}
// On false, userNumber keeps the value that the caller gave it, so it must not be read as a pick.
[[gnu::weak]] bool CRoundMgr::PickTieBreakByCounterD(std::span<CCharacter* const> characters, int& userNumber) {
    return false;
}
[[gnu::weak]] void CRoundMgr::CountAwardWon(const RoundAward& award) {}
[[gnu::weak]] void CRoundMgr::CountAwardKind(CCharacter* character, AwardKind kind) {}
[[gnu::weak]] int CRoundMgr::CountTeamMembers(std::uint8_t team) const { return 0; }
// The question is a negative one: false says that the slot is listed.
[[gnu::weak]] bool CRoundMgr::IsUserNotListed(std::uint8_t slot) const { return false; }
[[gnu::weak]] void CRoundMgr::SendReviveCountdowns(HCLIENT client) {}
