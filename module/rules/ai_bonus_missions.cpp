// Bonus missions: what some levels of a match against monsters ask for within a time.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "protocol/match_course.h"
#include "protocol/match_notices.h"
#include "protocol/round.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kNoticeInterval = 15;  // seconds

/// Seconds that a player has earned become points, once.
void PayStopPoints(BonusLevel& bonus) {
    // Set before anything is paid. DecideBonusMission() tests it, so the seconds are not paid a
    // second time.
    bonus.m_bPaidOut = true;
    for (std::size_t i = 0; i < bonus.m_afStopSeconds.size(); ++i) {
        CCharacter* const character = g_pCharacterMgr->GetCharacter(kFirstAIModeSlot + static_cast<int>(i));
        const HCLIENT client = GetClientOf(character);
        // Whoever is dead or has no client at this moment gets nothing, and there is no later
        // payment for him.
        if (!client || !character->IsAlive()) continue;
        bonus.m_afStopClock[i] = 0;
        // The same whole number goes to the client and into the score, so both agree: 37.8 seconds
        // count as 37.
        const int seconds = TruncateToInt32(bonus.m_afStopSeconds[i]);
        GAMEPROTO_SC_AI_BONUSLEVEL_STOPPOINT notice{.m_nPoints = seconds, .m_bEnd = true};
        SendToClient(Pack(MSG_SC_BONUSMISSION_ADDTIMEPOINT, notice), client);
        character->ADDAIKillScorePoint(ToAIPoints(seconds));
    }
    SendScoreBoardToAll();
}

}  // namespace

// Null without an owner too. A record from here therefore also proves that m_pOwner is set, and
// SendBonusTimeNotice() relies on that.
BonusLevel* RoundEndEventAI::GetBonusLevel() const { return m_pOwner ? m_pOwner->m_pBonusLevel : nullptr; }

// Both countdowns start above the base time by the wait that the table asks for. With a base of
// 60, an announcement extension of 3 and a mission extension of 5, the notice starts at 63 and the
// countdown at 65. In timer modes other than 0 the countdown starts at 60, since something else
// starts the mission.
void RoundEndEventAI::PrepareBonusRecord(BonusLevel& bonus, int level) {
    bonus.m_bActive = true;
    bonus.m_bStarted = bonus.m_bNoticeDone = false;
    m_fBonusClock = 0;
    const HostRow row = FindAIBonusMission(level);
    bonus.m_fNoticeCountdown = bonus.m_fBaseTime + row.Real("announce_extension");
    bonus.m_fCountdown = bonus.m_fBaseTime + (bonus.m_nTimerMode == 0 ? row.Real("mission_extension") : 0);
}

void RoundEndEventAI::SendBonusStageStart(const BonusLevel& bonus) {
    if (!m_pOwner) return;
    GAMEPROTO_SC_AI_BONUS_LEVEL_START notice{.m_nTime = TruncateToInt32(bonus.m_fBaseTime),
                                             .m_nValue = bonus.m_nValue,
                                             .m_nNumber = static_cast<std::uint8_t>(bonus.m_nSequence)};
    SendToClient(Pack(MSG_SC_AI_BONUS_STAGE_START, notice), {});
}

void RoundEndEventAI::EndBonusMission(int result, int level, bool flag) {
    // The result is sent below in any case. Points need both a win and a row in the table.
    if (const HostRow row = FindAIBonusMission(level); row && result == kMissionWon) {
        const int points = ToAIPoints(row.Int("reward"));
        ForEachPerson(CanEarn, [=](CCharacter& player) { player.AddAIRoundEndPoint(points); });
        SendScoreBoardToAll();
    }
    GAMEPROTO_SC_AI_BONUSLEVELMISSION notice{.m_nResult = static_cast<std::int8_t>(result), .m_bFlag = flag};
    SendToClient(Pack(MSG_SC_BONUSMISSION, notice), {});
}

bool RoundEndEventAI::IsBonusTimeLeft() const {
    const BonusLevel* const bonus = GetBonusLevel();
    // Exactly 0 still counts as time left; the time is up when the countdown is negative.
    return bonus && bonus->m_fCountdown >= 0;
}

bool RoundEndEventAI::CheckBonusTargetCleared() {
    BonusLevel* const bonus = GetBonusLevel();
    // IsBonusTimeLeft() has to come first: it is false without a record, which protects the uses
    // of `bonus` behind it.
    if (!IsBonusTimeLeft() || bonus->m_nKind != BonusLevel::ClearTargets || bonus->m_nTargetsLeft != 0) return false;
    // Gives back the old flag while clearing it, so the same success is reported once.
    return std::exchange(bonus->m_bActive, false);
}

// Does not look at the time. DecideBonusMission() asks it after the countdown has run out; asked
// earlier, it would report a win too soon.
bool RoundEndEventAI::CheckBonusTargetHeld() {
    BonusLevel* const bonus = GetBonusLevel();
    if (!bonus || bonus->m_nKind != BonusLevel::HoldTarget || bonus->m_nTargetsLeft == 0) return false;
    return std::exchange(bonus->m_bActive, false);
}

/// The level has ended before its mission's time.
void RoundEndEventAI::EndMissionWithLevel() {
    const BonusLevel* const bonus = GetBonusLevel();
    if (!IsBonusTimeLeft() || !bonus->m_bActive) return;
    // A target had to be held for the whole time, so an early end loses that mission. The other
    // kinds count as won.
    EndBonusMission(bonus->m_nKind == BonusLevel::HoldTarget ? kMissionLost : kMissionWon, GetCurrentLevel(), false);
}

void RoundEndEventAI::SendBonusTimeNotice() {
    BonusLevel* const bonus = GetBonusLevel();
    if (!bonus || bonus->m_nTimerMode != 1 || !m_pOwner->m_bDropBroken || bonus->m_bStarted) return;
    // More than a mark that the notice was sent: it also lets the countdown run from the next call
    // of CountBonusTime().
    bonus->m_bStarted = true;
    m_pOwner->SendBonusTimeLeft(false, true, false);
}

void RoundEndEventAI::UpdateBonusMission() {
    BonusLevel* const bonus = GetBonusLevel();
    if (!bonus) return;
    const float now = g_pServer->GameTime(), seconds = now - m_fLastTime;
    m_fLastTime = now;
    CountBonusTime(*bonus, seconds);
    // Counting may change the record, so the flag is tested after it. If no time has passed since
    // the last call, nothing is decided.
    if (bonus->m_bActive && seconds != 0) DecideBonusMission(*bonus);
}

/// Lets the clocks run, and tells the clients when one of them begins or a while has passed.
void RoundEndEventAI::CountBonusTime(BonusLevel& bonus, float seconds) {
    m_fBonusClock += seconds;
    // Timer mode 0 counts from the beginning, so that its extension can run down. Other modes
    // stand still until the mission has started.
    if (bonus.m_bStarted || bonus.m_nTimerMode == 0) bonus.m_fCountdown -= seconds;
    if (!bonus.m_bNoticeDone) {
        bonus.m_fNoticeCountdown -= seconds;
        // The announcement is due when just the extension has passed: from 63 down to 60 in the
        // example above, not down to 0.
        if (bonus.m_fNoticeCountdown <= bonus.m_fBaseTime) {
            bonus.m_bNoticeDone = true;
            m_pOwner->SendBonusTimeLeft(true, false, false);
            // Spares the players the 2 seconds of waiting at the beginning. They still earn
            // nothing until m_bStarted is set.
            if (bonus.m_nKind == BonusLevel::StopPoints) bonus.m_abAtStopPoint.fill(true);
        }
    }
    if (m_fBonusClock > kNoticeInterval && bonus.m_bStarted && bonus.m_bPeriodic && bonus.m_bActive) {
        m_fBonusClock = 0;
        m_pOwner->SendBonusTimeLeft(false, true, false);
    }
    if (bonus.m_nTimerMode != 0) {
        SendBonusTimeNotice();
    } else if (bonus.m_fCountdown <= bonus.m_fBaseTime && !bonus.m_bStarted && bonus.m_bActive) {
        bonus.m_bStarted = true;
        m_pOwner->SendBonusTimeLeft(false, true, true);
    }
}

void RoundEndEventAI::DecideBonusMission(BonusLevel& bonus) {
    const int level = GetCurrentLevel();
    // Decided before the time is looked at, because a lost target ends the mission at once.
    if (bonus.m_nKind == BonusLevel::HoldTarget && bonus.m_nTargetsLeft == 0) {
        bonus.m_bActive = false;
        EndBonusMission(kMissionLost, level, false);
    } else if (IsBonusTimeLeft()) {
        return;
    } else if (CheckBonusTargetHeld()) {
        // The check has already cleared m_bActive; the other branches clear it themselves. Each
        // way to an end must do so, or UpdateBonusMission() would decide again at its next step.
        EndBonusMission(kMissionWon, level, true);
    } else if (bonus.m_nKind != BonusLevel::StopPoints) {
        bonus.m_bActive = false;
        EndBonusMission(kMissionLost, level, false);
    } else if (!bonus.m_bPaidOut) {
        bonus.m_bActive = false;
        // Collecting seconds cannot be lost: when the time is up, the mission counts as won, and
        // each player is paid for what he has earned.
        EndBonusMission(kMissionWon, level, false);
        PayStopPoints(bonus);
    }
}
