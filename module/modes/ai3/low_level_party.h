// A party of beginners and veterans gets help: each beginner has one more life.
#pragma once

class CAI3LowLevelPartySystem {
public:
    enum Role : int { kNone = 0, kBeginner = 1, kVeteran = 2 };

    void Evaluate(int leaver);  ///< the slot of a player who doesn't count any more, -1 for none

private:
    bool IsLowLevelParty(int leaver) const;
    void Apply() const;

    bool m_bActive = false;
};
