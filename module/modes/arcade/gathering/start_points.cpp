/*
 * Hands out the map's numbered start places in turn, regardless of slot or query.
 * LoadMapStartPoints reads how many the current map has, and GetStartPoint builds a name from the
 * prefix and the next number.
 */
#include "modes/arcade/gathering/start_points.h"

#include "data/map_bute.h"
#include "data/start_points.h"
#include "shell/globals.h"
#include "shell/utils.h"

#include <algorithm>
#include <string>

namespace {

constexpr std::string_view kPrefix = "SheepGameStartPoint";
constexpr int kMostStarts = 16;

}  // namespace

/// One after the other, whoever comes.
std::optional<StartPlace> GameStartPoint_Sheep::GetStartPoint(std::uint8_t /*slot*/, const StartPointQuery& /*query*/) {
    const int count = std::min(m_nPlaceCount, kMostStarts);
    // A name without a start point is skipped, and after count tries the answer is empty. With a
    // count of 0 the turn isn't advanced.
    for (int tries = 0; tries < count; ++tries)
        if (const StartPointInfo* const info =
                FindStartPointInfo(std::string(kPrefix) + std::to_string(g_pGameStartPoint->m_PlaceTurn.Next(count))))
            return StartPlace{info->m_vPosition, info->m_rRotation};
    return {};
}

bool GameStartPoint_Sheep::LoadMapStartPoints() {
    const int index = GetCurrentMapIndex();
    const MapBute* const map = index > 0 ? GetMapBute(index) : nullptr;
    if (map) m_nPlaceCount = LoadPlaceTable("Sheep_StartPoint_" + std::string(map->MapFileName.View()), kPrefix);
    return false;
}
