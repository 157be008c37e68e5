// Where the players of the sheep and of the coin mode start.
#pragma once

#include "world/start_point.h"

class GameStartPoint_Sheep : public GameStartPoint {
public:
    std::optional<StartPlace> GetStartPoint(std::uint8_t slot, const StartPointQuery& query = {}) override;
    bool LoadMapStartPoints() override;
};
