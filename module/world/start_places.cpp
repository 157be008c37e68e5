// The places where players start: those of the map's tables, and those that the level marks as active.
#include "ai/level/zones.h"
#include "character/character.h"
#include "character/find_character.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "data/start_points.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/utils.h"
#include "world/start_point.h"

#include <algorithm>
#include <numeric>
#include <span>
#include <utility>

// A failed GetPosition is the test for a missing object. The rotation is read only after it has
// succeeded.
std::optional<StartPlace> FindObjectPlace(std::string_view name) {
    StartPlace place;
    const HOBJECT object = FindFirstObject(name);
    if (!g_pServer->GetPosition(object, place.m_vPosition)) return {};
    g_pServer->GetRotation(object, place.m_rRotation);
    return place;
}

namespace {

constexpr std::size_t kRememberedDraws = 16;  // so many other places come before one comes again

// The name is the prefix with the number behind it, as in "GameStartPoint3". The prefix also
// decides which table is searched. A number without an entry gives no place, so callers must cope
// with gaps.
std::optional<StartPlace> FindTablePlace(std::string_view prefix, int number) {
    const std::string name = std::string(prefix) + std::to_string(number);
    const StartPointInfo* const info =
        prefix == GameStartPoint::kNanoPrefix ? GetNanoStartPointInfo(name) : FindStartPointInfo(name);
    return info ? std::optional(StartPlace{info->m_vPosition, info->m_rRotation}) : std::nullopt;
}

// An index of 0 or less counts as no map, and callers have to test for null.
const MapBute* GetCurrentMap() {
    const int index = GetCurrentMapIndex();
    return index > 0 ? GetMapBute(index) : nullptr;
}

struct TableName {
    int ruleType;  // the map's
    std::string_view prefix;
};
constexpr TableName kPlaceTables[] = {
    {kMapRuleDeathMatch, "DStartPoint_"},  {kMapRuleNano, "DStartPoint_"},
    {kMapRuleNano3, "NANO3_DSTARTPOINT_"}, {kMapRuleZeda4Expansion, "ZEDA4_DSTARTPOINT_"},
    {kMapRuleZeda4, "NANO5_DSTARTPOINT_"}, {kMapRuleVazu6, "VAZU6_DSTARTPOINT_"},
};
constexpr TableName kNanoTables[] = {
    {kMapRuleZeda4Expansion, "ZEDA4_NanoStartPoint_"},
    {kMapRuleZeda4, "NANO5_NanoStartPoint_"},
    {kMapRuleVazu6, "VAZU6_NanoStartPoint_"},
};

/// Empty when such maps have no table.
std::string GetTableName(std::span<const TableName> tables, const MapBute& map) {
    // The rule's prefix and the map's file name make the table's name: a death match map with the
    // file name Harbor gives "DStartPoint_Harbor".
    const auto table = std::ranges::find(tables, map.MapRuleType, &TableName::ruleType);
    if (table == tables.end()) return {};
    return std::string(table->prefix) + std::string(map.MapFileName.View());
}

// The list must not be empty, or the remainder would divide by zero.
template <class T>
T PickAny(const std::vector<T>& items) {
    return items[static_cast<std::size_t>(Rand()) % items.size()];
}

}  // namespace

bool GameStartPoint::LoadMapStartPoints() {
    const MapBute* const map = GetCurrentMap();
    if (!map) return false;
    m_bRandomRespawn = map->RandomRespawnTeamDeathMatch;
    // With respawn zones no table is needed, so this succeeds without loading one.
    // m_bRandomRespawn has been set by then.
    if (CActiveRespawnZoneMgr::GetInstance().GetZoneCount() > 0) return true;

    const std::string table =
        m_bRandomRespawn ? "R_" + std::string(map->MapFileName.View()) : GetTableName(kPlaceTables, *map);
    if (table.empty()) return false;
    const int count = LoadPlaceTable(table, kPlacePrefix);
    // Places that the level marks as active keep their own count.
    if (!m_bActivePlaces) m_nPlaceCount = count;
    return count > 0;
}

int GameStartPoint::LoadPlaceTable(const std::string& table, std::string_view prefix) {
    // The exchange stores the new name and returns the old one, so a table is loaded only when the
    // name changes. Otherwise the count of the last loading is returned, even if it is 0.
    if (std::exchange(m_PlaceTable, table) != table)
        m_nTablePlaces = LoadStartPointTable(table, prefix, GetShellMapOffset());
    return m_nTablePlaces;
}

bool GameStartPoint::LoadNanoStartPoints() {
    const MapBute* const map = GetCurrentMap();
    const std::string table = map ? GetTableName(kNanoTables, *map) : "";
    if (table.empty()) return false;
    if (std::exchange(m_NanoTable, table) != table)
        m_nNanoCount = LoadNanoStartPointTable(table, kNanoPrefix, GetShellMapOffset());
    return m_nNanoCount > 0;
}

/// Mixes the places of the table, so that they are handed out in another order in each match.
void GameStartPoint::PlaceStartPoints() {
    m_Places = {};
    const int count = std::min(m_nPlaceCount, kMaxPlaces);
    for (int i = 0; i < count; ++i) {
        const auto place = FindTablePlace(kPlacePrefix, i);
        if (!place) continue;
        // Starts at a random slot and walks on to a free one, wrapping at count: with 4 places and
        // slot 3 taken, slot 0 is next. The walk ends because each number fills at most one of
        // count slots. Numbers without a place leave slots unused, which GetPlaceFrom skips.
        int index = Rand() % count;
        while (m_Places[index].m_bUsed) index = (index + 1) % count;
        m_Places[index] = {*place, true};
    }
}

void GameStartPoint::LoadActiveStartPoints() {
    m_Places = {};
    int count = 0;
    for (; count < kMaxPlaces; ++count) {
        const auto place = FindObjectPlace("ActiveStartPoint" + std::to_string(count));
        // Counting stops at the first gap: with objects 0, 1 and 3 only two places are found.
        if (!place) break;
        m_Places[count] = {*place, true};
    }
    m_bActivePlaces = count > 0;
    if (m_bActivePlaces)
        m_nPlaceCount = count;
    else
        PlaceStartPoints();
    // Zones replace either count, so that PickActiveStartPoint chooses among their indices. This
    // comes last because PlaceStartPoints works with the earlier count.
    if (const int zones = CActiveRespawnZoneMgr::GetInstance().GetZoneCount(); zones > 0) m_nPlaceCount = zones;
}

/// The place of a zone that nobody is in, best of one beside a zone with somebody in it.
int GameStartPoint::PickActiveStartPoint(std::uint8_t slot) {
    // At least 1, so that the remainder at the end is defined, and at most the size of the two
    // arrays.
    const int count = std::clamp(m_nPlaceCount, 1, kMaxPlaces);
    std::array<bool, kMaxPlaces> isOccupied{}, isNear{};
    for (int other = 0; other < kMaxPlayers; ++other) {
        // The player's own slot is left out, so the zone that he is in himself doesn't count as
        // occupied for him.
        CCharacter* const character = other == slot ? nullptr : GetCharacterInSlot(other);
        const int zone = character ? character->GetActiveRespawnZone() : -1;
        if (zone < 0 || zone >= count) continue;
        isOccupied[zone] = true;
        // Entries that aren't filled in stay -1 and are skipped below.
        std::array<int, 4> neighbours{-1, -1, -1, -1};
        CActiveRespawnZoneMgr::GetInstance().GetNearIndices(zone, neighbours);
        for (const int neighbour : neighbours)
            if (neighbour >= 0 && neighbour < count) isNear[neighbour] = true;
    }

    std::vector<int> near, free;
    for (int zone = 0; zone < count; ++zone) {
        if (isOccupied[zone]) continue;
        free.push_back(zone);
        if (isNear[zone]) near.push_back(zone);
    }
    // With 4 zones, somebody in zone 1 and neighbours 0 and 2, free holds 0, 2 and 3 but near only
    // 0 and 2, so one of those is drawn. If all zones are occupied, any may come.
    if (!near.empty()) return PickAny(near);
    return free.empty() ? Rand() % count : PickAny(free);
}

/// At random, but a place comes again only after many others, or all others of a small map.
std::optional<StartPlace> GameStartPoint::DrawStartPoint() {
    if (m_bNeedsPlacing && m_nPlaceCount > 0) {
        m_bNeedsPlacing = false;
        m_Recent.clear();
        m_Bag.resize(static_cast<std::size_t>(m_nPlaceCount));
        std::iota(m_Bag.begin(), m_Bag.end(), std::uint16_t{0});
    }
    // Each number is either in the bag or among the recent ones, so this sum stays the same
    // through all draws.
    const std::size_t numbers = m_Bag.size() + m_Recent.size();
    for (std::size_t tries = 0; tries < numbers; ++tries) {
        const auto drawn = m_Bag.begin() + static_cast<std::ptrdiff_t>(static_cast<std::size_t>(Rand()) % m_Bag.size());
        // Copied now, because the element is erased or overwritten before the number is used.
        const int number = *drawn;
        m_Recent.push_back(*drawn);
        // With 30 places 16 are held back, with 5 only 4. The limit of numbers - 1 keeps at least
        // one number in the bag, so the remainder above never divides by zero. Once the limit is
        // passed, the oldest recent number takes the drawn one's position in the bag. With a
        // single place it goes straight back.
        if (m_Recent.size() <= std::min(kRememberedDraws, numbers - 1)) {
            m_Bag.erase(drawn);
        } else {
            *drawn = m_Recent.front();
            m_Recent.erase(m_Recent.begin());
        }
        // A number without a place costs one try, and the limit on tries ends the loop even if
        // none has a place.
        if (const auto place = FindTablePlace(kPlacePrefix, number)) return place;
    }
    return {};
}

std::optional<StartPlace> GameStartPoint::FindNearestStartPoint(const LTVector& position, int count,
                                                                std::string_view prefix) const {
    std::optional<StartPlace> nearest;
    float best = 999999.9f;
    for (int number = 0; number < count; ++number) {
        const auto place = FindTablePlace(prefix, number);
        if (!place) continue;
        const float distance = VectorDistance(place->m_vPosition, position);
        // Of two places equally far away the lower number wins. A place at or beyond the starting
        // limit is never chosen.
        if (distance >= best) continue;
        best = distance;
        nearest = place;
    }
    return nearest;
}

// How the procedures of GetStartPoint use the places.

int GameStartPoint::Turn::Next(int count) {
    // -1 means not yet started: the first number is random, and then they follow in order. If Rand
    // gives 17 and count is 5, the numbers are 2, 3, 4, 0. The remainder also keeps the result in
    // range if count has shrunk since the last call. Count must be above 0.
    if (m_nNext == -1) m_nNext = Rand();
    const int number = m_nNext % count;
    m_nNext = (number + 1) % count;
    return number;
}

std::optional<StartPlace> GameStartPoint::GetFreePlace(std::uint8_t slot, const StartPointQuery& query) {
    if (m_bNeedsPlacing) {
        if (GetGameType() == kGameTypeDeathMatch)
            LoadActiveStartPoints();
        else
            PlaceStartPoints();
        m_bNeedsPlacing = m_nPlaceCount == 0;  // the tables may still come
    }
    if (m_nPlaceCount == 0) return {};
    // The order decides: nano places come before active ones, those before the nearest place, and
    // taking turns is last.
    if (GetGameType() == kGameTypeZeda4Expansion && query.m_bNano && m_nNanoCount > 0) return GetNanoPlace(query);
    if (m_bActivePlaces) return GetPlaceFrom(PickActiveStartPoint(slot));
    if (query.m_vNear) return FindNearestStartPoint(*query.m_vNear, m_nPlaceCount, kPlacePrefix);
    // The turn is kept in the global object, and the limit matches the slots that m_Places has.
    return GetPlaceFrom(g_pGameStartPoint->m_PlaceTurn.Next(std::min(m_nPlaceCount, kMaxPlaces)));
}

std::optional<StartPlace> GameStartPoint::GetNanoPlace(const StartPointQuery& query) const {
    if (query.m_vNear)
        if (const auto place = FindNearestStartPoint(*query.m_vNear, m_nNanoCount, kNanoPrefix)) return place;
    // Next counts round, so this many tries reach each number once and gaps are passed over.
    for (int tries = 0; tries < m_nNanoCount; ++tries)
        if (const auto place = FindTablePlace(kNanoPrefix, g_pGameStartPoint->m_NanoTurn.Next(m_nNanoCount)))
            return place;
    return {};
}

std::optional<StartPlace> GameStartPoint::GetPlaceFrom(int index) const {
    // Begins at the wanted slot and wraps round all of them, so an unused slot leads to the next
    // used one. The result is empty only if no slot is used.
    for (int i = 0; i < kMaxPlaces; ++i)
        if (const Place& place = m_Places[(index + i) % kMaxPlaces]; place.m_bUsed) return place;
    return {};
}

std::optional<StartPlace> GameStartPoint::GetOwnStart(std::uint8_t slot) {
    int number = 0;
    if (const auto own = std::ranges::find(m_PlayerStarts, slot, &Claim::m_nOwner); own != m_PlayerStarts.end()) {
        // A player with a claim goes through its starts in turn, and after the last comes the
        // first again.
        number = own->m_anStart[own->m_nNext];
        own->m_nNext = (own->m_nNext + 1) % static_cast<int>(own->m_anStart.size());
    } else {
        int index = GetRandomInt(0, kMaxPlayers - 1);
        if (m_PlayerStarts[index].m_nTeam != GetTeamOfSlotIndex(slot)) index = (index + 1) % kMaxPlayers;
        // Without a claim of his own the player borrows the first start of another, whose m_nNext
        // isn't moved.
        number = m_PlayerStarts[index].m_anStart[0];
    }
    return FindTablePlace("GameStartPoint", number);
}
