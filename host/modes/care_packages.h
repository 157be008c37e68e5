// Care packages, which players take where they fall. A part of a mode that has them.
#pragma once

#include "host/made_up_player.h"

#include <array>
#include <cstdint>
#include <map>
#include <optional>

namespace host {

class CarePackages {
public:
    explicit CarePackages(Playground& ground) : m_Ground(ground) {}

    void HearEverybody(std::uint32_t number) const;
    void Hear(const MadeUpPlayer& player, std::uint32_t number, MessageReader message);
    void Touch(MadeUpPlayer& player);                                ///< the one that he stands at
    std::optional<LTVector> Find(const MadeUpPlayer& player) const;  ///< one that he can take

private:
    struct Taker {
        std::map<int, LTVector> boxes;  ///< that he knows of
        double next = 0;                ///< when he touches one again
    };

    Playground& m_Ground;
    std::array<Taker, kMaxPlayers> m_Takers;
};

}  // namespace host
