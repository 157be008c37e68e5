/*
 * Runs the course of a sheep match. ReadRoom turns the room's choice of time or score into
 * thresholds for gold sheep and curses, and StartMatch resets the players and lays the first
 * sheep. During the match Update drives the players' states, UpdateSecond their points, and
 * UpdatePlay either ends the match or compares the time left and the leader's score with the
 * thresholds. These live in the SheepMatch part of the rule, where curses use theirs up from the
 * front.
 */
#include "modes/arcade/sheep/rule.h"

#include "modes/arcade/sheep/kinds.h"
#include "modes/arcade/sheep/notices.h"
#include "modes/arcade/sheep/player.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// From the announcement to the gold sheep, in ms. The last kGoldSoonWait of it is the phase
// kGoldSoon.
constexpr std::uint32_t kGoldWait = 30'000;
constexpr std::uint32_t kGoldSoonWait = 10'000;
constexpr int kUsualRoundTime = 300;  // seconds, if the scripts have none

struct TimeMatch {
    int minutes;
    // Seconds that are left, in falling order, because UpdateCurses looks at the first one alone.
    std::vector<int> curseTimes;
};
const std::vector<TimeMatch>& GetTimeMatches() {
    static const std::vector<TimeMatch> matches{
        {5, {180}}, {8, {360, 240}}, {10, {480, 360, 240}}, {12, {600, 480, 360, 240}}};
    return matches;
}

struct ScoreMatch {
    int goal;  ///< rooms say it, or its place in the list
    int goldScore;
};
constexpr std::array<ScoreMatch, 4> kScoreMatches{
    {{50'000, 35'000}, {80'000, 55'000}, {100'000, 75'000}, {120'000, 95'000}}};
constexpr int kCurseStep = 20'000;

}  // namespace

GameRule_SheepMode& GameRule_SheepMode::GetInstance() {
    static GameRule_SheepMode rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_SheepMode>() {
    return GameRule_SheepMode::GetInstance();
}

// ---- Matches

void GameRule_SheepMode::ReadRoom() {
    ReadScriptValues({{"SheepMode_RoundTime", &m_nRoundTime, kUsualRoundTime},
                      {"SheepMode_Active_WolfMode_DeathCount", &m_nWolfDeaths}});
    const RoomInfo& room = *GetRoomInfo();
    if (room.nWinType == kWinByTime) {
        m_nGoal = 0;
        m_nRoundTime = room.nGoal * 60;
        // A length that isn't in the list, such as 7 minutes, still plays its 420 seconds, but
        // gets no gold time, final time or curses from here.
        const auto match = std::ranges::find(GetTimeMatches(), room.nGoal, &TimeMatch::minutes);
        if (match == GetTimeMatches().end()) return;
        m_nGoldTime = 150;
        m_nFinalTime = 60;
        m_CurseTimes = match->curseTimes;
    } else if (room.nWinType == kWinByScore) {
        // Replaces the round time read above with the one for score matches.
        ReadScriptValues({{"SheepMode_RoundTimeScoreMode", &m_nRoundTime, kUsualRoundTime}});
        for (int i = 0; i < static_cast<int>(kScoreMatches.size()); ++i) {
            // Both 2 and 100000 choose the third match.
            if (!IsOneOf(room.nGoal, i, kScoreMatches[i].goal)) continue;
            m_nGoal = kScoreMatches[i].goal;
            m_nGoldScore = kScoreMatches[i].goldScore;
            // The third match gets three curses, at 20000, 40000 and 60000 points, and the first
            // just the one at 20000.
            for (int curse = 1; curse <= i + 1; ++curse) m_CurseScores.push_back(curse * kCurseStep);
        }
        m_nFinalScore = m_nGoal;
    }
}

void GameRule_SheepMode::ReleaseMatchObjects() {
    GatheringRule::ReleaseMatchObjects();
    // ReadRoom appends to m_CurseScores, so thresholds that a match didn't reach mustn't stay for
    // the next.
    m_CurseTimes.clear();
    m_CurseScores.clear();
    m_Wanted.clear();
}

void GameRule_SheepMode::StartMatch() {
    GatheringRule::StartMatch();
    SendGoal({});
    SendRespawnPoints({});
    // Assigns just the SheepPlayerMatch part of each player, so what his other bases hold stays as
    // it is.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (GamePlayer_SheepMode* const player = GetSheepPlayer(slot))
            static_cast<SheepPlayerMatch&>(*player) = SheepPlayerMatch();
    // Scary sheep need a room with all weapons. Gold ones aren't laid here but by SetGoldPhase.
    for (const int kind : {kSheepNormal, kSheepScary, kSheepRecovery, kSheepSafeGuard, kSheepStealth})
        if (kind != kSheepScary || GetRoomInfo()->nWeaponMode == kRoomAllWeapons) m_Sheep.Lay(kind);
}

void GameRule_SheepMode::Update(float seconds) {
    if (m_bStarted && g_pRoundMgr)
        for (int slot = 0; slot < kMaxPlayers; ++slot)
            if (GamePlayer_SheepMode* const player = GetSheepPlayer(slot)) player->UpdateStates();
    GatheringRule::Update(seconds);
}

void GameRule_SheepMode::UpdateSecond() {
    // Points come first, so that the scores sent already have those of this second.
    UpdateScores(false);
    BroadcastScores();
}

void GameRule_SheepMode::UpdatePlay() {
    const bool isWantedGame = m_bFinalPhase && m_nMinigame == kMinigameWanted;
    const bool isTimeUp = g_pRoundMgr->m_fRoundTimeLeft <= 0;
    if (isTimeUp || (isWantedGame && !HasLiveWanted())) {
        if (isWantedGame) RewardWanted();
        SetGameEndState(kGatheringOver);
    }
    // Asked after the block above, which may just have ended the match; then no curse or gold may
    // follow.
    if (m_eState == kGatheringPlay) {
        // Truncated, so a threshold of 150 is met as soon as fewer than 151 seconds are left.
        const int secondsLeft = TruncateToInt32(g_pRoundMgr->m_fRoundTimeLeft);
        if (GetCurrentMapIndex() != kPlainSheepMap) {
            CheckFinalPhase(secondsLeft);
            UpdateCurses(secondsLeft);
        }
        UpdateGoldPhase(secondsLeft);
    }
}

// Lays at most one curse a call and removes its threshold, so that each one works once. Time
// counts when it is reached, a score when it is passed.
void GameRule_SheepMode::UpdateCurses(int secondsLeft) {
    if (!m_CurseTimes.empty() && secondsLeft <= m_CurseTimes.front()) {
        m_CurseTimes.erase(m_CurseTimes.begin());
        m_Sheep.LayCurse();
    } else if (!m_CurseScores.empty() && GetLeaderScore() > m_CurseScores.front()) {
        m_CurseScores.erase(m_CurseScores.begin());
        m_Sheep.LayCurse();
    }
}

void GameRule_SheepMode::UpdateGoldPhase(int secondsLeft) {
    // The signed difference turns negative once the deadline is past, and stays right when the
    // clock wraps. It means nothing before the first phase, where it isn't used.
    const auto left = static_cast<std::int32_t>(m_nGoldDeadline - g_pServer->Milliseconds());
    // A time match takes all the steps: announced at 150 seconds left, soon about 20 seconds
    // later, laid after 10 more. A score match starts at kGoldSoon and so waits just 10 seconds.
    if (m_eGoldPhase == kNoGold) {
        if (GetRoomInfo()->nWinType == kWinByTime && secondsLeft <= m_nGoldTime)
            SetGoldPhase(kGoldAnnounced);
        else if (m_nGoldScore != 0 && GetLeaderScore() > m_nGoldScore)
            SetGoldPhase(kGoldSoon);
    } else if (m_eGoldPhase == kGoldAnnounced && left < static_cast<std::int32_t>(kGoldSoonWait)) {
        // Set directly, because SetGoldPhase would start the deadline anew, and the gold sheep
        // would come later than announced.
        m_eGoldPhase = kGoldSoon;
        SheepNotice(kNoticeGoldPhase).Int(m_eGoldPhase).SendTo({});
    } else if (m_eGoldPhase == kGoldSoon && left <= 0) {
        SetGoldPhase(kGoldLaid);
    }
}

void GameRule_SheepMode::SetGoldPhase(int phase) {
    m_eGoldPhase = phase;
    m_nGoldDeadline = g_pServer->Milliseconds() + (phase == kGoldAnnounced ? kGoldWait : kGoldSoonWait);
    if (phase == kGoldLaid) m_Sheep.Lay(kSheepGold);
    SheepNotice(kNoticeGoldPhase).Int(phase).SendTo({});
}
