// The sheep of a match, and the places at which they are laid.
#pragma once

#include "modes/arcade/gathering/flock.h"

#include <span>
#include <vector>

class GamePlayer_SheepMode;

inline constexpr int kMostSheep = 7;  ///< that a player can take

class CSheepManager : public Flock {
public:
    void Lay(int kind);                     ///< at all free points of that kind
    void LayAtPoint(int number, int kind);  ///< if it is free, and of that kind
    static CSheepBase* FindByPoint(int number);

    void LayCurse();  ///< in place of a normal one
    /// They have just been let go. Normal ones come back where they stood.
    void RestoreCursePoints(std::span<const HOBJECT> curses);

    CSheepBase* OnFollowRequest(GamePlayer_SheepMode& player, MessageReader message);  ///< what he has got; or null
};
