// The course of a match on Shipyard and BattleShip.
#include "modes/defence/rule_ex.h"

#include "ai/level/event_objects.h"
#include "equipment/special_weapons.h"
#include "modes/aimode/ai_mode.h"
#include "modes/defence/object_manager.h"
#include "modes/defence/rewards.h"
#include "modes/defence/server_object.h"
#include "protocol/ai_rounds.h"
#include "protocol/object_messages.h"
#include "rules/round_decision.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

// Runs a match as a chain of timed waits with fighting between them. Update lets the base class
// work, then either ends the match or hands the frame to UpdateRound. A wait is a game state:
// BeginStep does its work and answers its length, EndStep queues what follows. Deaths only raise
// flags, and UpdateRound acts on them once no wait or bonus round is running. SetMap has to come
// before all this, since it fills the script names, kinds and bonus states that the rest reads.
void CGameRuleAI2ModeEx::SetMap(const std::string& mapName, AI2MapTraits traits) {
    m_strMapName = mapName;
    m_Traits = std::move(traits);
    // The traits have been moved from, so the names are built from m_Traits. A scriptName of
    // "Shipyard" gives AI2Shipyard_MAP_WayData and GetShipyardRoundClearPoint.
    m_Keys.coreLimit = m_Traits.coreLimit;
    m_Keys.wayData = "AI2" + m_Traits.scriptName + "_MAP_WayData";
    m_Keys.clearPointFunction = "Get" + m_Traits.scriptName + "RoundClearPoint";
    m_Keys.gradeMap = m_Traits.gradeName;
    // emplace keeps the first entry, so a kind listed twice has the row of its first mention.
    for (const AI2MapKind& kind : m_Traits.kinds) m_KindRows.emplace(kind.name, kind.row);
}

void CGameRuleAI2ModeEx::LogInClient(HCLIENT client, std::uint8_t player) {
    CGameRuleAI2Mode::LogInClient(client, player);
    // Only the newcomer needs the running timer; the break-into info after it goes to everybody.
    if (IsGameStateTimerRunning()) SendTimerNotice(false, client);
    SendBreakIntoInfo();
}

// --- Each frame

void CGameRuleAI2ModeEx::Update(float seconds) {
    if (m_End.IsOver()) return;
    CGameRule_AIModeEx::Update(seconds);
    if (CheckGameOver()) {
        DecideGame();
        EndGame();
        // Added after EndGame, which therefore sees the time up to the frame before.
        m_fEndTimer += seconds;
    } else if (g_pRoundMgr && g_pRoundMgr->GetRoundInProgressFlag()) {
        UpdateRound(seconds);
    }
}

void CGameRuleAI2ModeEx::UpdateRound(float seconds) {
    CleanUpDroppedWeapons();
    // During a wait only the state moves on: nothing spawns, and the flags for a dead boss or a
    // finished round stay unread.
    if (IsGameStateTimerRunning()) return UpdateGameState();
    if (IsBonusRoundActive()) {
        UpdateBonusRound(seconds);
        if (IsBonusRoundOver()) EndBonusRound();
        return;
    }
    ProcessPartsRequests();
    // exchange reads and clears the flag, so it is acted on once. The boss comes first: if his
    // death also fills the round's goal, the match is won without a round-clear wait.
    if (std::exchange(m_bBossKilled, false)) return OnBossKilled();
    if (std::exchange(m_bRoundOver, false)) {
        if (GetRound() < m_nMaxRound) return QueueGameState(kStateRoundClear);
        // With 10 rounds, round 9 takes the branch above, while round 10 raises the counter to 11.
        // IsCleared needs that, so it must happen before DecideGame.
        ++GetRoomInfo()->nAILevel;  // that was the last one
        return DecideGame();
    }
    UpdateSpawns(seconds);
}

// --- The waits

void CGameRuleAI2ModeEx::BeginStartWait() {
    QueueGameState(kStateGameStart);
    QueueGameState(kStateRoundStart);
}

void CGameRuleAI2ModeEx::OnGameStateBegin(int state) {
    const float seconds = BeginStep(state);
    // A step without a length starts no timer and shows none to the clients.
    if (seconds <= 0) return;
    m_StateTimer.Start(ToMilliseconds(seconds));
    SendTimerNotice(false, {});
}

void CGameRuleAI2ModeEx::OnGameStateEnd(int state) {
    EndStep(state);
    SendTimerNotice(true, {});
}

float CGameRuleAI2ModeEx::GetOpeningWait() {
    float seconds = 0;
    ReadScriptValues({{"AI2_WaitGameStartTime", &seconds}});
    return seconds;
}

float CGameRuleAI2ModeEx::BeginStep(int state) {
    constexpr float kRoundWait = 5, kBonusWait = 3, kBonusEndWait = 4;
    // The bonus states come from the map's traits and aren't constants, so they can't be cases of
    // the switch below.
    if (state == m_Traits.bonusStart) {
        BeginBonusRound();
        return kBonusWait;
    }
    if (state == m_Traits.bonusCountdown) {
        SendBonusCountdown(kBonusWait, {});
        return kBonusWait;
    }
    switch (state) {
        case kStateGameStart: {
            const float seconds = GetOpeningWait();
            // Without an opening wait, the objects aren't held and clients get no opening notice.
            if (seconds <= 0) return 0;
            HoldRegisteredObjects();
            MessageWriter notice = Pack(MSG_SC_AI2MODE_MODEOPENING_INFO);
            notice.WriteBits(1, 1);
            notice.WriteFloat(seconds);
            SendToClient(notice, {});
            return seconds;
        }
        case kStateRoundClear: ClearRound(); return kRoundWait;
        case kStateRoundStart: StartRound(); return kRoundWait;
        case kStateBonusEnd: FinishBonusRound(); return kBonusEndWait;
        default: return 0;
    }
}

void CGameRuleAI2ModeEx::EndStep(int state) {
    if (state == m_Traits.bonusStart) return QueueGameState(m_Traits.bonusCountdown);
    if (state == m_Traits.bonusCountdown) {
        SendBonusTimer({});
        return SendBonusThresholds({});
    }
    switch (state) {
        case kStateGameStart: SendAIModeNotice(-1); break;
        case kStateRoundClear:
            // The order matters: the goal is looked up for the new round, and a state queued in
            // OnNextRound has to stand before the round's start.
            ++GetRoomInfo()->nAILevel;
            m_nProgress = 0;
            m_nGoal = GetRoundGoal(GetRound());
            OnNextRound();
            QueueRoundStart();
            break;
        case kStateRoundStart:
            // On difficulty 0, an attack bonus earned earlier begins here, when the wait before
            // the last round is over, so that none of its time is lost to waiting.
            if (GetRoomInfo()->nDifficulty == 0 && GetRound() == m_nMaxRound) StartAttackBonus();
            break;
        case kStateBonusEnd: PayBonusRewards(); break;
        default: break;
    }
}

void CGameRuleAI2ModeEx::QueueRoundStart() {
    QueueGameState(IsBonusRoundActive() ? m_Traits.bonusStart : kStateRoundStart);
}

// --- Rounds

void CGameRuleAI2ModeEx::ClearRound() {
    RemoveAllMonsters();
    RoundClearPoint();
    // Sends m_nRoundClearPoints, so it follows RoundClearPoint.
    SendRoundEnd();
    if (g_pSpecialWeaponMgr) g_pSpecialWeaponMgr->EraseReleased();
    RemoveSpecialBoxes();
    // The counter still shows the round just played and rises only when this wait ends, hence the
    // + 1.
    if (m_pFarming) m_pFarming->StartLevel(GetRound() + 1);
}

void CGameRuleAI2ModeEx::StartRound() {
    m_nProgress = 0;
    // Drops what deaths during the waits have left behind; otherwise an old flag would end the new
    // round at once.
    m_bRoundOver = m_bBossKilled = false;
    // Keeps the counter within the match: 11 of 10 becomes 10, and with a maximum of 0 it is at
    // most 1. The goal below is taken for the corrected round.
    const int round = GetRoomInfo()->nAILevel =
        static_cast<decltype(RoomInfo::nAILevel)>(std::min<int>(GetRoomInfo()->nAILevel, std::max(m_nMaxRound, 1)));
    m_nGoal = GetRoundGoal(round);
    if (g_pRoundMgr) g_pRoundMgr->m_fRoundPlayTime2 = 0;
    TellRoundReached(round);
    RoundEvent();
    SendRoundStart();
}

/// It runs inside a hit, often inside another monster's blast: what follows from it waits for the next update.
void CGameRuleAI2ModeEx::OnAIDeathMessage(HOBJECT sender, MessageReader message) {
    auto* const monster = FindObject<AI2ServerObject>(sender);
    if (!monster) return;
    const auto death = Unpack<MonsterDiedMessage>(message);
    if (IsBonusRoundActive()) {
        if (!m_bRemovingAll) OnBonusDeath(*monster, death);
        return;
    }
    // A boss that is merely cleared away with the others doesn't win the match.
    if (monster->m_bBoss && !m_bRemovingAll) {
        m_bBossKilled = true;
        // Whole seconds: spawned at 10000 ms and dead at 72900 ms gives 62.
        m_nBossTime = (g_pServer->Milliseconds() - m_nBossSpawn) / 1000;
    }
    // Only the kill that reaches the goal raises the flag: with a goal of 20 it is the 20th, while
    // a 21st in the same blast changes nothing. Monsters that don't count leave m_nProgress alone.
    if (CountsAsKill(*monster) && ++m_nProgress == m_nGoal) m_bRoundOver = true;
    // No item is drawn for a monster that died at the finish, nor for deaths during a wait.
    if (!death.m_bAtFinish && !IsGameStateTimerRunning() && PaysFarming(*monster)) OfferFarmingKill(death.m_hKiller);
    OnRespawnedMonsterGone(*monster);
}

bool CGameRuleAI2ModeEx::PaysFarming(AI2ServerObject& monster) { return CountsAsKill(monster); }

void CGameRuleAI2ModeEx::OnBossKilled() {
    RemoveAllMonsters();
    // Decides the match directly, with the counter still inside the rounds. CheckGameOver answers
    // true from the next update on, because the match is no longer being played.
    m_End.Decide(kPlayerTeam);
}

void CGameRuleAI2ModeEx::SendRoundStart() {
    GAMEPROTO_SC_AI2SHIPYARDROUNDSTART start;
    start.m_nGrade = GetFarmingGrade();
    start.m_nRound = static_cast<std::uint8_t>(GetRound());
    // Difficulty 0 never announces a final round, not even in its last one.
    start.m_bFinalRound = GetRoomInfo()->nDifficulty != 0 && GetRound() == m_nMaxRound;
    start.m_nGoal = m_nGoal;
    ForEachMonsterOf(GetRound(), [&](const std::string& kind, int count) {
        const int index = GetRoundStartKindIndex(kind);
        if (index < 0) return;
        std::uint8_t& shown = start.m_nMonsters[static_cast<std::size_t>(index)];
        // Kinds may share a counter, so counts add up. 200 and 100 stop at 255; a bare cast to
        // eight bits would show 44.
        shown = static_cast<std::uint8_t>(std::clamp(shown + count, 0, 255));
    });
    SendToClient(Pack(MSG_SC_AI2MODESHIPYARD_ROUNDSTART, start), {});
}

void CGameRuleAI2ModeEx::SendRoundEnd() {
    // The kills come from the team table, not from m_nProgress, and are 0 without a round manager.
    const int kills = g_pRoundMgr ? g_pRoundMgr->m_TeamTable.GetRoundDeaths(kPlayerTeam) : 0;
    SendToClient(Pack(MSG_SC_AI2MODESHIPYARD_ROUNDEND,
                      GAMEPROTO_SC_AI2SHIPYARDROUNDEND{.m_nLevel = static_cast<std::uint8_t>(GetRound()),
                                                       .m_nKills = static_cast<std::uint16_t>(kills),
                                                       .m_nPoints = m_nRoundClearPoints}),
                 {});
}

void CGameRuleAI2ModeEx::SendBreakIntoInfo() {
    MessageWriter info = Pack(MSG_SC_AI2MODESHIPYARD_BREAKINTOINFO);
    // With a goal of 20 and 23 kills this is 0; a negative number would arrive as a huge unsigned
    // one.
    info.WriteBits(static_cast<std::uint32_t>(std::max(m_nGoal - m_nProgress, 0)), 32);
    // After the last round the counter stands one too high, so 11 of 10 is sent as 10.
    info.WriteBits(static_cast<std::uint32_t>(std::min(GetRound(), std::max(m_nMaxRound, 1))), 32);
    info.WriteBits(IsBonusRoundActive(), 1);
    SendToClient(info, {});
}
