/*
 * Hands both questions about starts to GameStartPoint unchanged, so sheep matches start as it
 * says.
 */
#include "modes/arcade/sheep/start_points.h"

std::optional<StartPlace> GameStartPoint_Sheep::GetStartPoint(std::uint8_t slot, const StartPointQuery& query) {
    return GameStartPoint::GetStartPoint(slot, query);
}

bool GameStartPoint_Sheep::LoadMapStartPoints() { return GameStartPoint::LoadMapStartPoints(); }
