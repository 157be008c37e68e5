// Where the players of a spy match start. At each round start it also appoints the spies: they start at each other's
// places.
#pragma once

#include "world/start_point.h"

#include <array>
#include <cstdint>
#include <map>
#include <optional>

namespace Spy {

class GameStartPoint_Spy : public GameStartPoint {
public:
    std::optional<StartPlace> GetStartPoint(std::uint8_t slot, const StartPointQuery& query = {}) override;
    void ShuffleStartSlots() override;
    bool LoadMapStartPoints() override;

private:
    int PickSpy(std::uint8_t team);  ///< index of his claim, -1 for none
    void MoveClaim(int from, int to);
    bool HasEnoughPlayers() const;
    int CountPlayers(bool firstTeam) const;

    std::map<std::uint8_t, StartPlace> m_Positions;            ///< by start number
    std::array<std::map<std::uint8_t, bool>, 2> m_HasBeenSpy;  ///< players who were considered, by team
};

}  // namespace Spy
