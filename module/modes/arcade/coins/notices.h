// What the clients of a coin match are told beside the messages that it shares with the sheep mode.
#pragma once

#include "modes/arcade/gathering/notice.h"

enum CoinNoticeKind : int {
    kCoinNoticeGold = 0,
    kCoinNoticeHeadStart = 1,
    kCoinNoticeGoal = 2,
    kCoinNoticeChain = 3,  ///< by gathering; the next one in each case: with a gold coin
    kCoinNoticeGoldChain = 4,
    kCoinNoticeStolenChain = 5,
    kCoinNoticeStolenGoldChain = 6,
    kCoinNoticeView = 100,
};

enum GoldCoinCode : int {
    kGoldCoinAnnounced = 1,
    kGoldCoinLaid = 2,
    kGoldCoinSoon = 3,
    kGoldCoinBack = 4,  ///< with its point
};
