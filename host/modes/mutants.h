// Some people become mutants, who infect the others with their claws.
#pragma once

#include "host/mode_play.h"

#include <array>

namespace host {

class Mutants : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override;
    bool OnlyStrikes(const MadeUpPlayer& player) override { return IsMutant(player); }
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        return IsMutant(player) != IsMutant(other);
    }

protected:
    bool IsMutant(const MadeUpPlayer& player) const { return m_Kind[player.Slot()] != 0; }
    void Transform(std::uint8_t slot, int kind);

    std::array<int, kMaxPlayers> m_Kind{};  ///< 0: human
};

}  // namespace host
