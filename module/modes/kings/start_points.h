// Where the players of a Kings match start: each stage that brings them back to life mixes the places anew, and then
// hands them out in turn.
#pragma once

#include "world/start_point.h"

#include <cstdint>
#include <optional>

class GameStartPoint_KingsMode : public GameStartPoint {
public:
    std::optional<StartPlace> GetStartPoint(std::uint8_t slot, const StartPointQuery& query = {}) override;
    std::uint8_t ClaimStartSlot(std::uint8_t slot, bool perPlayer) override;
    void ShuffleStartSlots() override;
    bool LoadMapStartPoints() override;

private:
    void PlaceStarts();
    int DrawPlace() const;

    int m_nNext = 0;  ///< place
};
