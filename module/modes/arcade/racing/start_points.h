// Who has passed a gate of the course starts again behind the last one.
#pragma once

#include "world/start_point.h"

class GameStartPoint_Racing : public GameStartPoint {
public:
    std::optional<StartPlace> GetStartPoint(std::uint8_t slot, const StartPointQuery& query = {}) override;
};
