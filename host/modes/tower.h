// Players fight their way through tower or canyon. Each has brought a defence weapon of his own, which he places
// whenever it is charged.
#pragma once

#include "host/modes/monsters.h"
#include "shell/numbers.h"

#include <array>

namespace host {

class Tower : public Monsters {
public:
    using Monsters::Monsters;

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override;
    bool Act(MadeUpPlayer& player) override;

private:
    struct Fighter {
        bool holds = false;  ///< his defence weapon, to place it
        double next = 0;     ///< when he takes or places it
    };
    std::array<Fighter, kMaxPlayers> m_Fighters;
};

}  // namespace host
