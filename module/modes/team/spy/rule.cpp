/*
 * Runs the match as a state machine. StartMatch sets up a round and puts m_nState to RoundStarts,
 * and Update then takes one state per call: Round, RoundOver, a wait, and either another
 * StartMatch or GameEnds and Idle. Round ends in two places, when the timer runs out in
 * UpdateRound or when a team is out in UpdateRespawn. m_fTimer serves both the round and the wait
 * after it, so its meaning follows m_nState. Who is alive is counted from the m_Users records,
 * which StartMatch renews before it deals names.
 */
#include "modes/team/spy/rule.h"

#include "character/character_mgr.h"
#include "modes/team/spy/replication.h"
#include "modes/team/team_wait.h"
#include "protocol/round.h"
#include "rules/participants.h"
#include "rules/round_end_checker.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/bomb_sites.h"

template <>
GameRule& RuleObject<Spy::GameRule_Spy>() {
    return Spy::GameRule_Spy::GetInstance();
}

namespace Spy {

// The one rule object outlives the worlds it serves, which is why OnWorldStarting has to put the
// settings, names and objectives back to their defaults.
GameRule_Spy& GameRule_Spy::GetInstance() {
    static GameRule_Spy rule;
    return rule;
}

std::unique_ptr<Event::RoundEndBase> GameRule_Spy::GetRoundEndCondition() {
    return std::make_unique<Event::RoundEndBase>();
}

// ---- Worlds and matches

void GameRule_Spy::OnWorldStarting() {
    ReleaseMatchObjects();
    m_Settings = {};
    m_CallNames = {};
    m_Objectives = {};
}

void GameRule_Spy::OnPostStartWorld() {
    SpyReplicationServerAgent::GetInstance().Reset();
    // The script function runs before the values are read, so that whatever it sets for this map
    // is what arrives in m_Settings.
    CallScriptFunction("InitSpyModeRule", GetCurrentMapIndex());
    ReadScriptValues({{"RoundPlayTime", &m_Settings.m_fRoundPlayTime},
                      {"RoundWaitTime", &m_Settings.m_fRoundWaitTime},
                      {"SendStatsWaitTime", &m_Settings.m_fStatisticsWaitTime},
                      {"SpyActivityWaitTime", &m_Settings.m_fActivityWaitTime},
                      {"BombWeaponIndex", &m_Settings.m_nBombWeapon}});
    CreateObjectives();
    m_CallNames = LoadCallNamePatterns();
}

void GameRule_Spy::OnRoomInfoSet(CRoundMgr&, std::span<UserInfo>) {
    if (m_Settings.m_nBombWeapon != kNoWeapon) CBombSites::GetInstance().ReportMissing();
}

void GameRule_Spy::OnServerTerm() { ReleaseMatchObjects(); }

void GameRule_Spy::ReleaseMatchObjects() {
    // In Idle, Update runs no round logic until StartMatch sets RoundStarts again.
    m_nState = RuleState::Idle;
    m_bHasSpies = false;
    SpyReplicationServerAgent::DeleteInstance();
    Quest::InGameQuestManager::GetInstance().Clear();
}

// ---- The rounds

void GameRule_Spy::StartMatch() {
    // Runs once per round, as StartNextRound calls it too, so nothing that has to last for the
    // whole match may be reset here.
    ++m_nRound;
    m_bBombPlanted = m_bActivityBegun = false;
    m_bExploded.reset();
    m_fActivityTime = m_Settings.m_fActivityWaitTime;
    m_nState = RuleState::RoundStarts;
    m_fTimer = m_Settings.m_fRoundPlayTime;
    g_pRoundMgr->StartRoundTimer(m_fTimer);
    // The records have to be new before DealCallNames, which writes the names into them; renewing
    // afterwards would throw the names away.
    RenewUsers();
    SendActivityInfo({});
    DealCallNames();
    ReportSpies();
}

void GameRule_Spy::Update(float seconds) {
    if (!g_pRoundMgr) return;
    switch (m_nState) {
        case RuleState::Idle: break;
        case RuleState::RoundStarts:
            CountLivingPlayers();
            m_Objectives.Start();
            g_pRoundMgr->m_fFreezeTimeLeft = GetRoomInfo()->fBuyTime;
            m_nState = RuleState::Round;
            break;
        case RuleState::Round: UpdateRound(seconds); break;
        case RuleState::RoundOver:
            EndRound();
            // CheckGameOver reads the round wins and the last living count, so it is asked after
            // EndRound.
            m_nState = CheckGameOver() ? RuleState::BeforeGameEnd : RuleState::BetweenRounds;
            m_fTimer = m_Settings.m_fRoundWaitTime;
            m_StatisticsDelay = {};
            // The setting is in seconds and the delay in milliseconds: 2.5 becomes 2500.
            m_StatisticsDelay.Start(
                static_cast<std::uint32_t>(TruncateToInt32(double{m_Settings.m_fStatisticsWaitTime} * 1000)));
            m_bStatisticsShown = false;
            break;
        case RuleState::BetweenRounds:
        case RuleState::BeforeGameEnd: UpdateWait(seconds); break;
        case RuleState::GameEnds:
            EndGame();
            m_nState = RuleState::Idle;
            break;
    }
    SpyReplicationServerAgent::GetInstance().Update();
}

void GameRule_Spy::UpdateRound(float seconds) {
    // While a team is awaited, neither the round timer nor the tasks, objectives or freeze time
    // move on.
    if (IsWaitingForTeam(*g_pRoundMgr)) return;
    Quest::InGameQuestManager::GetInstance().Update(seconds);
    m_Objectives.Update(seconds);
    UpdateActivity(seconds);
    if (CountFreezeTime(*g_pRoundMgr, seconds)) g_pRoundMgr->RunPositionChecks();
    if (IsTimeOver(seconds)) m_nState = RuleState::RoundOver;
}

void GameRule_Spy::UpdateWait(float seconds) {
    m_StatisticsDelay.Update(g_pServer->Milliseconds());
    // The flag keeps the message to one per wait. With a wait of 5 seconds and a delay of 3 it
    // goes out after 3; a delay longer than the wait lapses with it.
    if (m_StatisticsDelay.m_bDone && !m_bStatisticsShown) {
        m_bStatisticsShown = true;
        SendToClient(Pack(MSG_SC_SHOWSTATSUI), {});
        m_StatisticsDelay = {};
    }
    if (!IsTimeOver(seconds)) return;
    if (m_nState == RuleState::BetweenRounds)
        StartNextRound();
    else
        m_nState = RuleState::GameEnds;
}

/// A planted bomb has to decide the round itself.
bool GameRule_Spy::IsTimeOver(float seconds) {
    // Takes time off at each call, so it may be asked just once per tick. With 0.02 left and a
    // tick of 0.05 the timer falls to -0.03 and the time is over, unless a bomb is planted in a
    // running round; then it goes on falling below zero.
    m_fTimer -= seconds;
    return m_fTimer <= 0 && !(m_nState == RuleState::Round && m_bBombPlanted);
}

void GameRule_Spy::StartNextRound() {
    BeginRoundInPlace(*g_pRoundMgr, [this] {
        // Players are brought in before StartMatch, because its RenewUsers copies the spy state
        // from their characters.
        ForEachPlayer(IsInWorld,
                      [](CCharacter& player) { BringIntoRound(*g_pRoundMgr, player.tCharacterIndex, player); });
        StartMatch();
    });
    // The length is taken from m_fTimer, which StartMatch sets to the full play time, so the
    // message has to follow it.
    SendToClient(Pack(MSG_SC_ROUNDSTART, GAMEPROTO_SC_ROUNDSTART{.m_bStarts = true, .m_fRoundTime = m_fTimer}), {});
}

// ---- Who is left

void GameRule_Spy::UpdateRespawn(std::span<RespawnInfo>, CRoundMgr&, float) {
    if (m_nState != RuleState::Round || IsWaitingForTeam(*g_pRoundMgr)) return;
    // IsTeamOut stands first because it also recounts m_Living; that has to happen even when
    // m_bNoForceEnd keeps the round open.
    if (IsTeamOut() && !g_pRoundMgr->m_bNoForceEnd) m_nState = RuleState::RoundOver;
    ExposeLastPlayers();
}

void GameRule_Spy::CountLivingPlayers() {
    m_Living = {};
    for (const auto& user : m_Users)
        if (user && user->m_nTeam < m_Living.size() && user->HasLiveCharacter())
            ++(user->IsSpy() ? m_Living[user->m_nTeam].m_nSpies : m_Living[user->m_nTeam].m_nRegulars);
}

/// A planted bomb goes on fighting for its team.
bool GameRule_Spy::IsTeamOut() {
    // With nBombTeam 0 and the bomb planted, team 0 may be dead without being out, while team 1 is
    // out with its last player. A team without players counts as out as well.
    CountLivingPlayers();
    for (int team = 0; team < 2; ++team)
        if (m_Living[team].GetCount() == 0 && !(m_bBombPlanted && GetRoomInfo()->nBombTeam == team)) return true;
    return false;
}

bool GameRule_Spy::CheckGameOver() {
    const CRoundMgr& rounds = *g_pRoundMgr;
    // As an unsigned number -1 becomes 4294967295, which the wins don't reach, so no separate test
    // for an unlimited match is needed.
    const auto goal = static_cast<std::uint32_t>(GetRoomInfo()->nRoundLimit);  // -1: none
    std::array<int, 2> players{};
    for (std::uint8_t player = 0; player < kMaxPlayers; ++player) {
        const std::uint8_t team = rounds.m_TeamTable.GetTeamOfPlayer(player);
        const RespawnInfo& record = rounds.m_RespawnInfo[player];
        if (team < players.size() && record.GetCharacter() && !record.m_bObserver) ++players[team];
    }
    // Besides the win limit, a team ends the match when it has neither a character that isn't an
    // observer nor anyone in the last living count. Dead players who still have a character keep
    // it going.
    for (std::uint8_t team = 0; team < players.size(); ++team)
        if (static_cast<std::uint32_t>(rounds.m_TeamTable.GetRoundWins(team)) >= goal ||
            (players[team] == 0 && m_Living[team].GetCount() == 0))
            return true;
    return false;
}

}  // namespace Spy
