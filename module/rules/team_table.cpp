/*
 * Keeps the teams of a match: who belongs where, how many players each team has, its wins and
 * deaths, and the gauge and stage of a few modes. Each slot remembers with two flags whether it is
 * contained in its team's counts, so flag and count must change together. Changes of team that
 * wait in m_nPendingTeam are carried out by ApplyPendingTeams, which also clears the counters of
 * the round. The stage has to be set up by InitStage before its steps can complete it.
 */
#include "rules/team_table.h"

#include "character/character_mgr.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "protocol/roles.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/start_point.h"

#include <algorithm>
#include <utility>

namespace {

/// Observers hold a place in a team, but are none of its players. Nor are the reserves of a captain match.
bool IsObserver(std::uint8_t slot) {
    const UserInfo* const user = GetUserInfoSlot(slot);
    return user && user->bObserver && !user->bComputer;
}

}  // namespace

// Players.

void CRoundTeamTable::SetTeamCount(int count) {
    if (count >= 2 && count <= kMaxPlayers) m_nTeamCount = count;
}

bool CRoundTeamTable::AssignTeam(std::uint8_t slot, std::uint8_t team, bool force) {
    if (slot >= m_Slots.size()) return true;
    if (team != kNoTeam && team >= m_Teams.size()) return false;

    // Counts a team without the player who asks, so that his own place doesn't weigh against him.
    // With 3 players in each of two teams, a member of team 0 sees 2 there and 3 in team 1; in a
    // balancing mode his change to team 1 is refused unless forced.
    const auto countOthers = [&](std::uint8_t of) {
        return m_Teams[of].m_nPlayers - (GetTeamOfPlayer(slot) == of && m_Slots[slot].m_bCountedPlayer);
    };
    std::uint8_t smallest = 0;
    for (std::uint8_t other = 1; other < m_nTeamCount; ++other)
        if (countOthers(other) < countOthers(smallest)) smallest = other;
    if (team == kNoTeam)
        team = smallest;
    else if (m_nAssignmentMode != 0 && !force && countOthers(team) > countOthers(smallest))
        return false;

    RemovePlayerFromTeam(slot);
    const bool isCounted = !IsObserver(slot);
    // Replaces the whole record, so a pending team is dropped and the living flag is cleared.
    // Whoever is in the world must be counted by MarkAlive again.
    m_Slots[slot] = {.m_nTeam = team, .m_bCountedPlayer = isCounted, .m_fJoinTime = g_pServer->GameTime()};
    if (isCounted) ++m_Teams[team].m_nPlayers;
    return true;
}

void CRoundTeamTable::RemovePlayerFromTeam(std::uint8_t slot) {
    const std::uint8_t team = GetTeamOfPlayer(slot);
    if (!IsValidTeam(team)) return;
    // The old flag decides whether the count falls. Observers, who were not counted, and repeated
    // calls therefore take nothing away.
    if (std::exchange(m_Slots[slot].m_bCountedPlayer, false)) --m_Teams[team].m_nPlayers;
    if (std::exchange(m_Slots[slot].m_bCountedLiving, false)) --m_Teams[team].m_nLivingPlayers;
    m_Slots[slot].m_nTeam = kNoTeam;
}

void CRoundTeamTable::MarkAlive(std::uint8_t slot) {
    const std::uint8_t team = GetTeamOfPlayer(slot);
    if (!IsValidTeam(team) || IsObserver(slot)) return;
    if (!std::exchange(m_Slots[slot].m_bCountedLiving, true)) ++m_Teams[team].m_nLivingPlayers;
}

int CRoundTeamTable::CountTeamsWithPlayers() const {
    return static_cast<int>(std::count_if(m_Teams.begin(), m_Teams.begin() + m_nTeamCount,
                                          [](const Team& team) { return team.m_nPlayers > 0; }));
}

bool CRoundTeamTable::HasEnoughLiveTeams() const {
    const auto living = std::count_if(m_Teams.begin(), m_Teams.begin() + m_nTeamCount,
                                      [](const Team& team) { return team.m_nLivingPlayers > 0; });
    return living >= (IsAIGameType(GetGameType()) ? 1 : 2);
}

void CRoundTeamTable::ApplyPendingTeams() {
    m_fGauge = 0;
    m_nGaugeStep = m_nStageCounter = 0;
    m_bStageActive = false;
    m_nStage = m_nClampedStage = m_nStageSteps = 0;

    GameStartPoint* const startPoint = GetGameStartPoint();
    for (std::uint8_t slot = 0; slot < m_Slots.size(); ++slot) {
        const std::uint8_t team = std::exchange(m_Slots[slot].m_nPendingTeam, kNoTeam);
        if (!IsValidTeam(team)) continue;
        // Must be read before AssignTeam, which clears the flag. The start place is likewise given
        // back before the change and claimed after it, when the slot already shows the new team.
        const bool wasLiving = m_Slots[slot].m_bCountedLiving;
        if (startPoint) startPoint->ReleaseSlot(slot);
        AssignTeam(slot, team, true);
        if (wasLiving) MarkAlive(slot);
        if (startPoint) startPoint->ClaimStartSlot(slot, false);
    }
    for (Team& team : m_Teams) team.m_nDeaths = team.m_nRoundDeaths = 0;
}

// What teams reach.

void CRoundTeamTable::AddRoundWins(std::uint8_t team, int count) {
    // Runs ahead of the check on purpose of the streaks: a win for kNoTeam adds nothing, but still
    // ends the streak of every team.
    for (std::uint8_t other = 0; other < m_Teams.size(); ++other)
        if (other != team) m_Teams[other].m_nWinStreak = 0;
    if (!IsValidTeam(team)) return;
    m_Teams[team].m_nRoundWins += count;
    m_Teams[team].m_nWinStreak += count;
}

void CRoundTeamTable::RemoveRoundWin(std::uint8_t team) {
    if (IsValidTeam(team)) --m_Teams[team].m_nRoundWins;
}

void CRoundTeamTable::RoundDraw() {
    for (Team& team : m_Teams) team.m_nWinStreak = 0;
    for (int team = 0; team < m_nTeamCount; ++team) ++m_Teams[team].m_nRoundWins;
}

int CRoundTeamTable::GetMaxRoundWins() const {
    // RemoveRoundWin has no lower limit, so a team's wins may be negative; the answer never is.
    return std::max(0, std::ranges::max_element(m_Teams, {}, &Team::m_nRoundWins)->m_nRoundWins);
}

void CRoundTeamTable::AddRoundDeaths(std::uint8_t team, int count) {
    if (!IsValidTeam(team)) return;
    if (IsAIGameType(GetGameType()) && GetRoomInfo()->nAILevel == kBossLevel) return;
    m_Teams[team].m_nRoundDeaths += count;
}

void CRoundTeamTable::AddDeath(std::uint8_t team) {
    if (IsValidTeam(team)) ++m_Teams[team].m_nDeaths;
}

void CRoundTeamTable::AddExtraCounter(std::uint8_t team) {
    if (IsValidTeam(team)) ++m_Teams[team].m_nExtraCounter;
}

void CRoundTeamTable::SetTeamRecord(std::uint8_t team, int roundWins, int winStreak, int deaths, int roundDeaths) {
    if (!IsValidTeam(team)) return;
    m_Teams[team].m_nRoundWins = roundWins;
    m_Teams[team].m_nWinStreak = winStreak;
    m_Teams[team].m_nDeaths = deaths;
    m_Teams[team].m_nRoundDeaths = roundDeaths;
}

void CRoundTeamTable::IncTeamCounterByte(std::uint8_t team) {
    if (team < m_anTeamCounter.size()) ++m_anTeamCounter[team];
}

void CRoundTeamTable::AddObjective(std::uint8_t team) {
    if (IsValidTeam(team)) ++m_anObjective[team == 0 ? 0 : 1];
}

// The gauge and the stage.

void CRoundTeamTable::AdvanceGauge() {
    if (GetGameType() != kGameTypeNano3) return;
    const NanoSettings& settings = GetRoomInfo()->tNano;
    // With steps of 10, 20 and 30 and a maximum of 50, the gauge goes 10, 30, 50 and stays there.
    // The index stops at the last step, which is then used again.
    m_fGauge = std::min(m_fGauge + static_cast<float>(settings.anGaugeStep[m_nGaugeStep]),
                        static_cast<float>(settings.nGaugeMax));
    m_nGaugeStep = std::min(m_nGaugeStep + 1, static_cast<int>(settings.anGaugeStep.size()) - 1);
}

void CRoundTeamTable::InitStage(int charactersInPlay, int transformed) {
    const HostTable* const table = g_pServer->GetHostTable(kHumanBossTable);
    if (const HostRow row = table ? table->GetRowAt(0) : HostRow{}) {
        m_nStageMinimum = row.Int("stage_min");
        m_nStageMaximum = row.Int("stage_max");
    }
    m_bStageActive = true;
    // With 12 characters in play and 2 transformed, the stage is 9. Without a table row the former
    // limits stay in force.
    m_nStage = charactersInPlay - transformed - 1;
    m_nStageSteps = 0;
    SendStageInfo();
}

void CRoundTeamTable::AdvanceStage() {
    if (!IsZeda4GameType(GetGameType())) return;
    // The two counters differ in their life: InitStage sets the steps back to 0, while this one
    // runs on until ApplyPendingTeams and selects the row in GetStageTableValue.
    ++m_nStageCounter;
    ++m_nStageSteps;
    SendStageInfo();
}

void CRoundTeamTable::StepBackStage() {
    if (!m_bStageActive) return;
    --m_nStage;
    SendStageInfo();
}

void CRoundTeamTable::SendStageInfo() {
    // IsStageComplete compares with this clamped value, which is renewed here, so a change of
    // m_nStage must be followed by this call. With limits of 5 and 10, a stage of 4 counts as 5.
    m_nClampedStage = std::max(std::min(m_nStage, m_nStageMaximum), m_nStageMinimum);
    GAMEPROTO_SC_HUMANBOSS_TRANSFORM_INFO info{.m_nStage = static_cast<std::uint8_t>(m_nClampedStage),
                                               .m_nSteps = static_cast<std::uint8_t>(m_nStageSteps)};
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && !character->IsComputerPlayer()) SendToClient(Pack(MSG_SC_HUMANBOSS_TRANSFORM_INFO, info), {});
}

int CRoundTeamTable::GetStageTableValue() const {
    constexpr int kFullDamage = 100;
    const HostTable* const table = g_pServer->GetHostTable(kHumanBossStageTable);
    const int rows = table ? table->GetRowCount() : 0;
    // Beyond the end the last row holds: with 4 rows, a counter of 6 reads row 3. Without rows the
    // value is 100.
    return rows > 0 ? table->GetRowAt(std::min(m_nStageCounter, rows - 1)).Int("value") : kFullDamage;
}

void SendTeamScoresToSpectatingServer() {
    if (!g_pServer->IsConnectedSpectatingServer() || !g_pRoundMgr) return;
    const CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    MessageWriter message = Pack(MSG_SBC_SPECTATOR_TEAMSCORE_SYNC);
    message.WriteBits(static_cast<std::uint32_t>(teams.CountTeamsWithPlayers()), 32);
    for (int team = 0; team < teams.m_nTeamCount; ++team)
        message.WriteBits(static_cast<std::uint32_t>(teams.GetRoundWins(static_cast<std::uint8_t>(team))), 32);
    g_pServer->SendToSpectatingServer(message);
}
