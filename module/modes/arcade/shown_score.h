// What players gather in some modes, for the score board: sheep, coins, big heads.
#pragma once

class CCharacter;

/// Players of such a mode have this as a base.
class HasShownScore {
public:
    virtual ~HasShownScore() = default;

    virtual int GetShownScore() const = 0;
};

int GetShownScore(const CCharacter* character);  ///< 0 for a character of another mode
