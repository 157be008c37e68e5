// What the clients of a sheep match are told beside the messages that it shares with the coin mode.
#pragma once

#include "modes/arcade/gathering/notice.h"

enum SheepNoticeKind : int {
    kNoticeGoldPhase = 0,
    kNoticeHealed = 1,
    kNoticeFull = 2,  ///< he can't have more sheep
    kNoticeGoal = 3,
    kNoticeShieldGone = 4,
    kNoticeWanted = 9,
    kNoticeMinigame = 10,
    kNoticeCursePoint = 12,
    kNoticeCurseTaken = 13,
    kNoticeReward = 14,
    kNoticeShieldHit = 99,
    kNoticeView = 100,
};
