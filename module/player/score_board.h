// The score board for many at once.
#pragma once

/// While one lives, the score board is only built for the first player who gets it, and all others get the same one:
/// for when a round ends and everybody is shown it. Whoever changes meanwhile what it says must call Renew.
class SharedScoreBoard {
public:
    SharedScoreBoard();
    ~SharedScoreBoard();
    SharedScoreBoard(const SharedScoreBoard&) = delete;
    SharedScoreBoard& operator=(const SharedScoreBoard&) = delete;

    void Renew();
};
