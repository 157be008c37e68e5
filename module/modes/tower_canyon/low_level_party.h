// A party of beginners and veterans gets help: each beginner has one more life.
#pragma once

#include <set>

class CAI3LowLevelPartySystem {
public:
    enum Role : int { kNone = 0, kBeginner = 1, kVeteran = 2 };

    /// Tells every player his role. The leaver is the slot of one who doesn't count any more, -1 for none.
    void Evaluate(int leaver);

private:
    std::set<int> m_Helped;  ///< user numbers of the beginners who have had it
};
