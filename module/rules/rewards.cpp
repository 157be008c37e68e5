/*
 * Works out what a match pays at its end, from the match clock, the score or the EP that the round
 * manager has booked. The two AI functions that take a user number differ only in which booked EP
 * they hand to CalcAIMatchEP.
 */
#include "rules/rewards.h"

#include "rules/round_mgr.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kMaxAIPoints = 99'999'998;

}  // namespace

std::int16_t CalcPlayTimeReward(float joinTime) {
    constexpr int kPerMinute = 4;
    // The division drops the started minute before it is paid: 119 seconds count as 1 minute and
    // give 4. Negative times give 0.
    return static_cast<std::int16_t>(std::max<int>(g_pRoundMgr->GetRoundTimeLeft(joinTime), 0) / 60 * kPerMinute);
}

std::int16_t CalcPlaySecondsReward(float joinTime) {
    constexpr double kPerSecond = 0.2, kMost = 550;
    // Adding 0.5 before floor rounds to the nearest: 13 seconds give 2.6 and so 3. From 2750
    // seconds on it stays at 550.
    return TruncateToInt16(std::min(std::floor(g_pRoundMgr->GetRoundTimeLeft(joinTime) * kPerSecond + 0.5), kMost));
}

int CalcGameEndPointRewardDelta(int /*killCount*/, int killScore) {
    return std::clamp(killScore / 10, 0, kMaxAIPoints);
}

/// The EP of an AI match: those of the book and a bonus for the kills, at the rate of such matches.
std::int16_t CalcAIMatchEP(int ep, int killCount) {
    constexpr double kRate = 1.75;
    constexpr double kLimit = 5000;
    const int kills = TruncateToInt32(killCount * 0.1);
    const std::int32_t* const block = GetEPModeBlock();
    const int bonus = TruncateToInt32(kills * 0.0002) * (block ? block[2] : 0);
    // A sum of 1000 gives 1750; one of 3000 would give 5250 and is cut to 5000.
    return TruncateToInt16(std::min((ep + bonus) * kRate, kLimit));
}

std::int16_t CalcGameEndEP(int userNumber, int killCount) {
    return CalcAIMatchEP(g_pRoundMgr->m_EPMgr.LogUserEP(userNumber), killCount);
}

std::int16_t CalcGameEndPoints2(int userNumber, int killCount, bool /*adjust*/) {
    return CalcAIMatchEP(g_pRoundMgr->m_EPMgr.GetUserBasicEP(userNumber), killCount);
}
