// From level to level.
#include "ai/level/event_objects.h"
#include "modes/tower_canyon/rule.h"
#include "protocol/ai_rounds.h"
#include "protocol/player_health.h"
#include "rules/participants.h"
#include "rules/round_decision.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

namespace {

void ShowOverlay(bool on) { SendToClient(Pack(MSG_SC_SCREEN_OVERLAY, GAMEPROTO_SC_SCREEN_OVERLAY{.m_bOn = on}), {}); }

}  // namespace

std::optional<int> CAI3Base_GameRule::BeginLevel() {
    const int level = GetRoomInfo()->nAILevel;
    int monsters = 0;
    // Beyond the last level nothing is prepared. The groups then stay empty, and that is what
    // leads to the win below.
    if (m_nMaxRound >= level) {
        BeginGameState(kStateLevelBreak);
        // The break has to begin first: its timer supplies the wait, 7000 ms unless a mode
        // overrides GetStateDuration(). Monsters thus count their start times from the end of the
        // break.
        monsters = PrepareLevelRespawnGroups(level, GetStateDuration());
    }
    if (m_LevelGroups.empty()) {
        if (!m_bHasPlayed || level <= m_nMaxRound)
            PrintLog(PrintLevel::Error, "%s: no monsters come in level %d", m_strMapName, level);
        // Once a monster has come, a level without groups is a win, even one before the last. If
        // none ever came, the match is lost.
        m_End.Decide(m_bHasPlayed ? kPlayerTeam : kMonsterTeam);
        BeginGameState(kStateGameEnd);
        return {};
    }
    if (g_pRoundMgr) g_pRoundMgr->m_fRoundPlayTime2 = 0;
    // Taken as the break begins, so the reported time of the last level includes the break.
    if (level == m_nMaxRound) m_nLastLevelStart = g_pServer->Milliseconds();
    return monsters;
}

bool CAI3Base_GameRule::IsLastLevelOver() {
    // With ten levels the counter stands at 11 while the tenth is played, so this holds only when
    // the tenth level's monsters are dead too.
    return m_bHasPlayed && GetRoomInfo()->nAILevel > m_nMaxRound && IsSpawnFinished();
}

void CAI3Base_GameRule::SetNextLevel() {
    const std::optional<int> monsters = BeginLevel();
    if (!monsters) return;
    RefreshWeaponsInHand();
    TellRoundReached(GetRoomInfo()->nAILevel);
    SendLevelEnd(*monsters, 0);
    // The new groups still wait for the break to end, so all their monsters get the new health
    // rate when they are placed.
    ApplyAutoBalance();
    NotifyRegisteredObjects();
    // Comes last because the messages above need the number of the level that begins. When the
    // match is decided instead, the counter stays where it is.
    ++GetRoomInfo()->nAILevel;
}

void CAI3Base_GameRule::SendLevelEnd(int monsters, int kind) const {
    // Kills of monsters count for the players' team.
    const int kills = g_pRoundMgr ? g_pRoundMgr->m_TeamTable.GetRoundDeaths(kPlayerTeam) : 0;
    SendToClient(
        Pack(MSG_SC_LEVELEND, GAMEPROTO_SC_LEVELEND{.m_nLevel = static_cast<std::uint8_t>(GetRoomInfo()->nAILevel),
                                                    .m_nGoal = static_cast<std::uint16_t>(monsters),
                                                    .m_nKills = static_cast<std::uint16_t>(kills),
                                                    .m_nKind = static_cast<std::uint8_t>(kind),
                                                    .m_nPoints = m_nRoundClearPoints}),
        {});
}

void CAI3Base_GameRule::SendEventScene(int scene) {
    MessageWriter notice = Pack(MSG_SC_AI3_EVENTSCENE_INFO);
    notice.WriteBits(static_cast<std::uint32_t>(scene), 16);
    SendToClient(notice, {});
}

/// Small parties meet weaker monsters in the two lowest difficulties.
void CAI3Base_GameRule::ApplyAutoBalance() {
    if (!IsOneOf(GetDifficultyInGroupOf5(), 0, 1)) return;
    const int players = CountPeople(PlaysInMatch);
    // The count starts at 5, so a party of five costs no script call until somebody leaves.
    if (players == m_nBalancedPlayers || players < 1 || players > 5) return;
    // The function leaves its result in a script variable, which is read back next.
    CallScriptFunction("Get" + m_strMapName + "AutoBalanceHPRate", players);
    float rate = 0;
    ReadScriptValues({{"Val_AI3_" + m_strMapName + "_AutoBalance_HPRate", &rate}});
    m_nBalancedPlayers = players;
    // The number of players is already noted, so an unchanged rate sends no notice and isn't asked
    // for again until the number changes.
    if (rate == m_fHealthRate) return;
    m_fHealthRate = rate;
    MessageWriter notice = Pack(MSG_SC_AI3_PLAYER_AUTOBALANCE_NOTIFY);
    notice.WriteBits(static_cast<std::uint32_t>(players), 32);
    notice.WriteFloat(rate);
    SendToClient(notice, {});
}

void CAI3Base_GameRule::StartTimeLapse() {
    ShowOverlay(true);
    StartSlowMotion({0.25f, 0.3f, 0.5f});
}

void CAI3Base_GameRule::StopTimeLapse() {
    EndSlowMotion();
    ShowOverlay(false);
}
