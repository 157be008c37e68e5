/*
 * Hands out the places at which players start, in an order mixed anew on request.
 * ShuffleStartSlots only raises a flag; the next GetStartPoint then fills m_Places through
 * PlaceStarts and draws where to begin. From there each call takes the next used place and wraps
 * around at the end, so places repeat once all have been given out. LoadMapStartPoints has to set
 * the number of places before that.
 */
#include "modes/kings/start_points.h"

#include "ai/level/zones.h"
#include "data/map_bute.h"
#include "data/start_points.h"
#include "rules/player_records.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>
#include <numeric>
#include <string>

bool GameStartPoint_KingsMode::LoadMapStartPoints() {
    const int index = GetCurrentMapIndex();
    const MapBute* const map = index > 0 ? GetMapBute(index) : nullptr;
    if (!map) return false;
    m_bRandomRespawn = map->RandomRespawnTeamDeathMatch;
    // With active respawn zones no table is loaded, and m_nPlaceCount is left as it is.
    if (CActiveRespawnZoneMgr::GetInstance().GetZoneCount() > 0) return true;
    const std::string table = (m_bRandomRespawn ? "R_" : "DStartPoint_") + std::string(map->MapFileName.View());
    m_nPlaceCount = LoadPlaceTable(table, kPlacePrefix);
    return m_nPlaceCount > 0;
}

std::uint8_t GameStartPoint_KingsMode::ClaimStartSlot(std::uint8_t slot, bool) {
    if (slot >= kMaxPlayers || GetTeamOfSlotIndex(slot) == kNoTeam) return kNoPlayer;
    const auto claim = std::ranges::find(m_Claims, kNoPlayer, &Claim::m_nOwner);
    if (claim == m_Claims.end()) return kNoPlayer;
    claim->m_nOwner = slot;
    return static_cast<std::uint8_t>(claim - m_Claims.begin());
}

void GameStartPoint_KingsMode::ShuffleStartSlots() {
    m_nNext = DrawPlace();
    m_bNeedsPlacing = true;
}

std::optional<StartPlace> GameStartPoint_KingsMode::GetStartPoint(std::uint8_t, const StartPointQuery&) {
    if (m_bNeedsPlacing) {
        PlaceStarts();
        m_bNeedsPlacing = false;
        m_nNext = DrawPlace();
    }
    const int count = std::min(m_nPlaceCount, kMaxPlaces);
    // One full round at most, so the search ends even if no place is used. With a count of 0 the
    // loop doesn't run, and so nothing is divided by zero.
    for (int tries = 0; tries < count; ++tries) {
        const Place& place = m_Places[static_cast<std::size_t>(m_nNext % count)];
        m_nNext = (m_nNext + 1) % count;
        if (place.m_bUsed) return place;
    }
    return {};
}

void GameStartPoint_KingsMode::PlaceStarts() {
    m_Places = {};
    std::vector<std::size_t> order(static_cast<std::size_t>(std::clamp(m_nPlaceCount, 0, kMaxPlaces)));
    std::iota(order.begin(), order.end(), std::size_t{0});
    Shuffle(order);
    // Point i goes to place order[i]: with the order 2, 0, 1, point 0 lands in place 2. A point
    // without information leaves its place unused, and GetStartPoint skips it.
    for (std::size_t i = 0; i < order.size(); ++i)
        if (const StartPointInfo* const info = FindStartPointInfo(std::string(kPlacePrefix) + std::to_string(i)))
            m_Places[order[i]] = {{info->m_vPosition, info->m_rRotation}, true};
}

int GameStartPoint_KingsMode::DrawPlace() const {
    const int count = std::min(m_nPlaceCount, kMaxPlaces);
    return count > 0 ? Rand() % count : 0;
}
