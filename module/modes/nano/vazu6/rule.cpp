/*
 * Runs the match as a chain of states. StartMatch and StartNextRound go through BeginRound, which
 * registers the players and resets the counts, and from there Update moves on: it waits, has
 * DecideNano infect the first players, watches the clock, ends the round and starts another or
 * closes the game. UpdateRespawn can end a round early when one side is empty. The waits run on
 * m_fTimer, which is set on entering them, while the round itself runs on the clock of the round
 * manager.
 */
#include "modes/nano/vazu6/rule.h"

#include "ai/level/camera_events.h"
#include "character/character_mgr.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "equipment/distribution_box.h"
#include "modes/nano/vazu6/steps.h"
#include "protocol/round.h"
#include "protocol/sender_notices.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_object.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <ctime>
#include <fstream>

namespace {

constexpr float kRoundTime = 150;  // seconds
constexpr int kFewestPlayers = 2;

}  // namespace

GameRule_Vazu6& GameRule_Vazu6::GetInstance() {
    // Built at the first call and kept until the process ends, so its fields outlive a match and
    // have to be reset by the steps below.
    static GameRule_Vazu6 rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_Vazu6>() {
    return GameRule_Vazu6::GetInstance();
}

// ---- Small steps

void SendVazu6Help(HelpKind kind, float value, HCLIENT client) {
    SendToClient(Pack(MSG_SC_HELPMSG, GAMEPROTO_SC_HELPMSG{.m_nKind = kind, .m_fValue = value}), client);
}

// Without the table the row is empty, so callers have to test it before they read from it.
HostRow GetPlayerCountRow(int players) {
    const HostTable* const table = g_pServer->GetHostTable(kVazu6PlayerCountTable);
    return table ? table->FindRowById(players) : HostRow{};
}

void WriteMatchLog(std::string_view text) {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    // The month counts from 0.
    std::ofstream(FormatString("RURud/vazu6 log - %02d_%02d.txt", local.tm_mon, local.tm_mday), std::ios::app)
        << text << '\n';
}

// ---- Worlds and rooms

GameStartPoint* GameRule_Vazu6::GetGameStartPoint(GameStartPoint* usual) {
    // The match has start points of its own only from OnPostStartWorld until the next world
    // starts.
    return m_pStartPoints ? m_pStartPoints.get() : usual;
}

void GameRule_Vazu6::OnWorldStarting() {
    m_pStartPoints.reset();
    m_JumpStands.clear();
    // OnCharacterKilled and OnPlayerDie test this pointer, so deaths before OnPostStartWorld do no
    // harm.
    m_pMutator = nullptr;
}

void GameRule_Vazu6::OnPostStartWorld() {
    // The mutator is static and m_pMutator only points to it, so nobody may delete it. The same
    // object serves every world.
    static Nano::GameRuleMutator_Vazu6 mutator;
    m_pMutator = &mutator;
    m_pStartPoints = std::make_unique<GameStartPoint_Vazu6>();
}

void GameRule_Vazu6::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo>) {
    if (IsHostOptionOn("USE_VAZU6_MODE")) roundMgr.SetupNanoRoomDefaults();
    CDistributionBoxMgr::Instance().InitVazu6();
    ReportMissingTables({kVazu6PlayerCountTable, kVazu6LevelTable, kVazu6HealthTable, kVazu6Table});
    ReportMissingPlayerCounts(kVazu6PlayerCountTable,
                              [](const HostTable* table, int players) { return table->FindRowById(players); });
    Nano::ReportMissingLevels();
}

// ---- The rounds

void GameRule_Vazu6::StartMatch() {
    StartCameraEvents();
    m_nRound = 1;
    m_nSoldierWins = m_nNanoWins = 0;
    // Only the first round asks the controllers to keep the spawn. StartNextRound passes false.
    BeginRound(true);
}

void GameRule_Vazu6::StartNextRound() {
    ++m_nRound;
    // The rule's own start is handed over as a step for BeginRoundInPlace to run within its
    // sequence.
    BeginRoundInPlace(*g_pRoundMgr, [this] { BeginRound(false); });
    CDistributionBoxMgr::Instance().InitVazu6();
    SendToClient(Pack(MSG_SC_ROUNDSTART,
                      GAMEPROTO_SC_ROUNDSTART{.m_bStarts = true,
                                              .m_bTeamChangeRoundStarted = g_pRoundMgr->m_bTeamChangeRoundStarted,
                                              .m_bTeamChange = g_pRoundMgr->m_bTeamChange,
                                              .m_fRoundTime = kRoundTime,
                                              .m_nRoomValues = {m_nNanoWins, m_nSoldierWins}}),
                 {});
}

/// With all players who are in the world. Who still loads it takes part from LogInClient on.
void GameRule_Vazu6::BeginRound(bool keepsSpawn) {
    for (const RespawnInfo& record : g_pRoundMgr->m_RespawnInfo)
        if (record.m_bReady) RegisterPlayer(record);
    m_nState = Vazu6State::BeforeNanos;
    m_fTimer = kDecisionWait;
    g_pRoundMgr->StartRoundTimer(kRoundTime);
    SendVazu6Help(kHelpRoundStarts, kDecisionWait, {});
    ForEachController([=](auto& controller) { controller.OnRoundStart(keepsSpawn); });
    // Everybody registered starts as a soldier, including those whose controller is left from an
    // earlier round.
    m_nSoldiers = GetRegisteredCount();
    m_nNanos = 0;
    m_bFirstEvent = false;
}

void GameRule_Vazu6::Update(float seconds) {
    if (!g_pRoundMgr) return;
    if (IsPlaying()) {
        CDistributionBoxMgr::Instance().UpdateVazu6();
        ForEachController([=](auto& controller) { controller.Update(seconds); });
    }
    // Stands still during the round, which has its own clock.
    if (m_nState != Vazu6State::Round) m_fTimer -= seconds;
    // Worked out before the switch. A timer that is set in one of the cases is therefore first
    // judged at the next update.
    const bool isTimeOver = m_fTimer <= 0;
    switch (m_nState) {
        case Vazu6State::Idle: break;
        case Vazu6State::BeforeNanos:
            if (!isTimeOver) break;
            DecideNano();
            // DecideNano may have chosen to wait for the end of the game. Without this test that
            // state would be overwritten.
            if (m_nState == Vazu6State::BeforeNanos) m_nState = Vazu6State::Round;
            break;
        case Vazu6State::Round:
            if (g_pRoundMgr->m_fRoundTimeLeft <= 0) m_nState = Vazu6State::RoundOver;
            break;
        case Vazu6State::RoundOver:
            EndRound();
            m_nState = Vazu6State::BetweenRounds;
            // Comes after the state is set, because WaitForGameEnd replaces it and restarts the
            // timer.
            if (CheckGameOver()) WaitForGameEnd();
            break;
        case Vazu6State::BetweenRounds:
            if (isTimeOver) StartNextRound();
            break;
        case Vazu6State::BeforeGameEnd:
            if (isTimeOver) m_nState = Vazu6State::GameEnds;
            break;
        case Vazu6State::GameEnds: EndGame(); break;
    }
}

// m_nRound counts from 1, so with a limit of 5 the game is over after the fifth round.
bool GameRule_Vazu6::CheckGameOver() { return GetRoomInfo()->nRoundLimit <= m_nRound; }

void GameRule_Vazu6::WaitForGameEnd() {
    m_nState = Vazu6State::BeforeGameEnd;
    m_fTimer = kEndWait;
    g_pRoundMgr->m_bRoundClockStopped = true;  // nobody earns anything for this wait
}

void GameRule_Vazu6::DecideNano() {
    if (!g_pServer->GetHostTable(kVazu6PlayerCountTable)) return;
    const int present = g_pCharacterMgr->GetCharacterCount();
    // A difference is only logged. The choice below goes by m_nSoldiers.
    if (m_nSoldiers != present)
        WriteMatchLog(FormatString("[LOG] Decide Nano :: Alive Solider Count : %d, Character Manager Count : %d",
                                   m_nSoldiers, present));
    if (m_nSoldiers < kFewestPlayers) {
        WriteMatchLog(FormatString("[LOG] Decide Nano :: alive user count out of range : %d", m_nSoldiers));
        // Without any mutant there is no match to play. Otherwise the round goes on with the one
        // who is there.
        if (m_nNanos == 0) return WaitForGameEnd();
        return SendVazu6Help(kHelpNanosAreHere, 0, {});  // somebody has died before, and is one already
    }

    HostRow row = GetPlayerCountRow(m_nSoldiers);
    if (!row) {
        WriteMatchLog("[LOG] Decide Nano :: can not find respawn date");
        // A missing row is replaced by the one for two players, the smallest number that can play.
        row = GetPlayerCountRow(kFewestPlayers);
        if (!row) return;
    }
    // The number is read once, before Infect begins to lower m_nSoldiers. The loop stops early if
    // nobody is left to choose.
    for (int left = row.Int("first_nanos"); left > 0; --left) {
        CCharacter* const chosen = PickPlayer();
        if (!chosen) break;
        Infect(chosen, nullptr);
    }
    SendVazu6Help(kHelpNanosAreHere, 0, {});
}

// ---- Who is left

void GameRule_Vazu6::UpdateRespawn(std::span<RespawnInfo>, CRoundMgr&, float) {
    RemoveOldWeapons();
    // Asked only during the round itself. Before the first mutants are chosen that side is empty,
    // and the round would end at once.
    if (m_nState == Vazu6State::Round && CheckRoundDecided()) m_nState = Vazu6State::RoundOver;
}

/// Corrects the counts when one side is out.
bool GameRule_Vazu6::CheckRoundDecided() {
    int soldiers = 0, nanos = 0;
    ForEachController([&](const auto& controller) {
        // Counts afresh from the controllers instead of trusting the running numbers, which can
        // still include a dead soldier.
        if (controller.IsInRound() && controller.IsSurviving()) ++(controller.IsNano() ? nanos : soldiers);
    });
    // While both sides have somebody left, the running counts stay untouched even if they differ.
    if (soldiers > 0 && nanos > 0) return false;
    if (soldiers == 0 && m_nSoldiers != 0)
        WriteMatchLog(FormatString("[LOG] Alive Soldier Invalid Count : %d / %d", 0, m_nSoldiers));
    else if (soldiers > 0 && m_nNanos != 0)
        WriteMatchLog(FormatString("[LOG] Alive Nano Invalid Count : %d / %d", 0, m_nNanos));
    // EndRound derives the winner from this number. If it were left at 1 for a soldier who is
    // dead, the round would go to the wrong side.
    m_nSoldiers = soldiers;
    m_nNanos = nanos;
    return true;
}
