/*
 * Takes every change to the round's team table without keeping it, and answers its queries with
 * zero or false. Assignments are refused, wins, deaths and objectives are not counted, and stage
 * calls neither move nor send a stage. The weak definitions yield to strong ones.
 */
#include "rules/team_table.h"

[[gnu::weak]] void CRoundTeamTable::SetTeamCount(int count) {}
// False means the slot was not assigned; setting force makes no difference.
[[gnu::weak]] bool CRoundTeamTable::AssignTeam(std::uint8_t slot, std::uint8_t team, bool force) { return false; }
[[gnu::weak]] void CRoundTeamTable::RemovePlayerFromTeam(std::uint8_t slot) {}
[[gnu::weak]] void CRoundTeamTable::MarkAlive(std::uint8_t slot) {}
[[gnu::weak]] int CRoundTeamTable::CountTeamsWithPlayers() const { return 0; }
// Agrees with CountTeamsWithPlayers, which reports 0 teams.
[[gnu::weak]] bool CRoundTeamTable::HasEnoughLiveTeams() const { return false; }
[[gnu::weak]] void CRoundTeamTable::ApplyPendingTeams() {}
[[gnu::weak]] void CRoundTeamTable::AddRoundWins(std::uint8_t team, int count) {}
[[gnu::weak]] void CRoundTeamTable::RemoveRoundWin(std::uint8_t team) {}
[[gnu::weak]] void CRoundTeamTable::RoundDraw() {}
[[gnu::weak]] int CRoundTeamTable::GetMaxRoundWins() const { return 0; }
// CPlayerObj::CountKill passes a kill's points here when the kill carries points; they are not
// added up in this body.
[[gnu::weak]] void CRoundTeamTable::AddRoundDeaths(std::uint8_t team, int count) {}
[[gnu::weak]] void CRoundTeamTable::AddDeath(std::uint8_t team) {}
[[gnu::weak]] void CRoundTeamTable::AddExtraCounter(std::uint8_t team) {}
[[gnu::weak]] void CRoundTeamTable::SetTeamRecord(std::uint8_t team, int roundWins, int winStreak, int deaths,
                                                  int roundDeaths) {}
[[gnu::weak]] void CRoundTeamTable::IncTeamCounterByte(std::uint8_t team) {}
[[gnu::weak]] void CRoundTeamTable::AddObjective(std::uint8_t team) {}
[[gnu::weak]] void CRoundTeamTable::AdvanceGauge() {}
[[gnu::weak]] void CRoundTeamTable::InitStage(int charactersInPlay, int transformed) {}
[[gnu::weak]] void CRoundTeamTable::AdvanceStage() {}
[[gnu::weak]] void CRoundTeamTable::StepBackStage() {}
[[gnu::weak]] void CRoundTeamTable::SendStageInfo() {}
[[gnu::weak]] int CRoundTeamTable::GetStageTableValue() const { return 0; }
