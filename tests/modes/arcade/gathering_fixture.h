// Matches of people with whatever walks behind them: sheep or coins.
#pragma once

#include "modes/arcade/gathering/sheep_base.h"
#include "tests/support/played_match.h"

#include <vector>

class GatheringFixture : public PlayedMatch {
protected:
    // Goes through the level's list of CSheepBase; a sheep has to be free and of that kind at
    // once.
    static CSheepBase* FindFree(int kind) {
        return LevelList<CSheepBase>::Find(
            [=](const CSheepBase& sheep) { return sheep.IsFree() && sheep.GetKind() == kind; });
    }
    // Keeps the order of GetCarried, so that one comparison checks a whole train.
    static std::vector<int> Kinds(const SheepCarrier& carrier) {
        std::vector<int> kinds;
        for (const CSheepBase* const sheep : carrier.GetCarried()) kinds.push_back(sheep->GetKind());
        return kinds;
    }
};
