// Players fight their way through tower or canyon. Each has brought a defence weapon of his own, which he places
// whenever it is charged, and some have coins that bring back who has no life left.
#pragma once

#include "host/modes/monsters.h"
#include "shell/numbers.h"

#include <array>
#include <set>
#include <vector>

namespace host {

class Tower : public Monsters {
public:
    using Monsters::Monsters;

    void HearEverybody(std::uint32_t number, MessageReader message) override;
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override;
    bool Act(MadeUpPlayer& player) override;

private:
    /// On its way to a monster. Its owner's client says where it hits.
    struct Missile {
        HOBJECT object;
        LTVector point;
        double arrival;
    };

    void TellOfLift(std::uint32_t state);
    void ReportMissiles(MadeUpPlayer& player);

    struct Fighter {
        bool holds = false;    ///< his defence weapon, to place it
        double next = 0;       ///< when he takes or places it
        std::set<int> helped;  ///< slots of the fallen whom he has tried to bring back
        HOBJECT missileCase;   ///< that he has placed, until he has said where its missiles start
        std::vector<Missile> missiles;
    };
    std::array<Fighter, kMaxPlayers> m_Fighters;
    std::set<int> m_Fallen;  ///< slots of those without a life
};

}  // namespace host
