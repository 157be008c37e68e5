// Two steps that recur in the position checks. Bodies: position.cpp
#pragma once

class CPlayerObj;

enum class Skip {
    None,     ///< the detection counts
    Dropped,  ///< it is one of those to be ignored
    Ended,    ///< so is this one, and the record starts anew
};
Skip SkipDetection(CPlayerObj& player);

/// Reports the player, or puts him back to a start point, once he has gone through too many walls. False before that.
bool CountWallPass(CPlayerObj& player, int subCode);
