#include "bots/path_util.h"

LTVector AIObjectPathUtil_Bot::SteerAroundBlocker(AIServerObjectBase& owner, const LTVector& wanted,
                                                  const LTVector& fallback, Move& move, bool check, bool bypass) {
    return AIObjectPathUtil::SteerAroundBlocker(owner, wanted, fallback, move, check, bypass);
}
