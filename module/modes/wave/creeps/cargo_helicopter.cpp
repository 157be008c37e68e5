/*
 * Plans a flight through named points of the level, times it, and opens the creep's volume when
 * the time is up. PlanRoute has to come before Launch, because the length of the route sets both
 * the flight time and what the clients are told. Launch starts the timer and sends the route;
 * Update waits for its end and then lands, which kills players at that place. On one-way maps the
 * route has its own start points and its own pool of points.
 */
#include "modes/wave/creeps/cargo_helicopter.h"

#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/wave/creeps/creep.h"
#include "modes/wave/creeps/creep_volume.h"
#include "modes/wave/creeps/way_points.h"
#include "protocol/wave.h"
#include "protocol/way_points.h"
#include "rules/participants.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

/// As the clients number them.
constexpr const char* kPointNames[] = {
    "HelicopterStart",      "HelicopterMid",      "HelicopterRight_Top", "HelicopterRight_Under", "HelicopterLeft_Top",
    "HelicopterLeft_Under", "Helicopter_Rand1",   "Helicopter_Rand2",    "Helicopter_Rand3",      "Helicopter_Rand4",
    "Helicopter_Rand5",     "Helicopter_StartBL", "Helicopter_StartGR",  "Helicopter_Creep1",     "Helicopter_Creep2",
    "Helicopter_Creep3",    "Helicopter_Creep4",  "Helicopter_Creep5",   "Helicopter_Creep6",     "Helicopter_Creep7"};

// Indices into kPointNames and m_Points, for the points that the code picks by name. The others
// are reached through the pool or by counting on from kStartOfTeam1.
enum Point : std::uint8_t {
    kStart = 0,
    kMiddle = 1,
    kRightTop = 2,
    kLeftTop = 4,
    kFirstRandom = 6,
    kStartOfTeam0 = 11,
    kStartOfTeam1 = 12,
};

// The ordinary route compares its length in cm with this, the one-way route its flight time in
// milliseconds, which includes the landing.
constexpr float kShortRoute = 15000;
constexpr std::uint8_t kNoLanding = 0xFF;

bool IsOneWayMap() { return GetCurrentMapKind() == kMapKindOneWay; }

/// On which side it lands.
std::uint8_t GetLanding(int volumeIndex) { return volumeIndex == 1 ? 3 : volumeIndex == 2 ? 5 : 0; }

}  // namespace

CargoHelicopter::CargoHelicopter(WaveCreep& creep) : m_Creep(creep) {
    static_assert(std::size(kPointNames) == kPointCount);
    for (std::size_t i = 0; i < kPointCount; ++i)
        if (const WayPoint* const point =
                WayPointList::GetInstance().FindByTypeAndName(kWayPointHelicopter, kPointNames[i]))
            m_Points[i] = point->m_vPosition;
    // The one-way pool holds the seven creep points. The other one leaves out the start (0), the
    // team starts (11, 12) and the lower points 3 and 5, which GetLanding gives out instead.
    m_Pool = IsOneWayMap() ? std::vector<std::uint8_t>{13, 14, 15, 16, 17, 18, 19}
                           : std::vector<std::uint8_t>{1, 2, 4, 6, 7, 8, 9, 10};
    Shuffle(m_Pool);
}

// --- The route

void CargoHelicopter::PlanRoute() {
    // Without its volume the old route stays as it was.
    const CCReepVolume* const volume = m_Creep.GetVolume();
    if (!volume) return;
    m_Route.clear();
    m_fRouteLength = 0;
    // Allows the next Launch, which does nothing while this is set.
    m_bLaunched = false;
    if (IsOneWayMap())
        PlanOneWayRoute(volume->GetVolumeIndex());
    else
        PlanOrdinaryRoute(volume->GetVolumeIndex());
}

void CargoHelicopter::AddPoint(std::uint8_t point) {
    // The first point adds no length, each later one its distance from the point before. Legs of
    // 4000 and 3000 cm make 7000, and so a flight of 12000 ms with the landing.
    if (!m_Route.empty()) m_fRouteLength += VectorDistance(m_Points[m_Route.back()], m_Points[point]);
    m_Route.push_back(point);
}

/// Each one of the match begins its choice elsewhere.
void CargoHelicopter::PlanOrdinaryRoute(int volumeIndex) {
    static std::uint32_t s_nRoutes = 0;
    AddPoint(kStart);
    AddPoint(kMiddle);
    // Two to five points, so the index stays within the pool of eight.
    const int count = Rand() % 4 + 2;
    const std::size_t offset = ++s_nRoutes % m_Pool.size();
    // The pool stays turned, so the offsets add up: if one helicopter makes the first two routes,
    // with offsets 1 and 2, its second begins three places further than the shuffled order. The
    // counter is shared by all helicopters.
    std::ranges::rotate(m_Pool, m_Pool.begin() + static_cast<std::ptrdiff_t>(offset));
    for (int i = 0; i < count; ++i) AddPoint(m_Pool[i]);
    // A route of 14000 cm goes back to the start and on to the first random point, which makes the
    // flight longer. With the most choices a route has 2 + 5 + 2 + 1 = 10 points.
    if (m_fRouteLength < kShortRoute) {
        AddPoint(kStart);
        AddPoint(kFirstRandom);
    }
    if (volumeIndex == 1) AddPoint(kRightTop);
    if (volumeIndex == 2) AddPoint(kLeftTop);
}

/// They come from both sides in turn.
void CargoHelicopter::PlanOneWayRoute(int volumeIndex) {
    // Shared by all helicopters and switched before use, so the first route starts at
    // kStartOfTeam1.
    static std::uint8_t s_nStart = kStartOfTeam0;
    s_nStart = s_nStart == kStartOfTeam0 ? kStartOfTeam1 : kStartOfTeam0;
    AddPoint(s_nStart);
    const int count = Rand() % 4 + 3;
    // Three to six points at most, but no more once the route is longer than 10000 cm: at 10500
    // the flight time is 15500 and the loop ends.
    for (int i = 0; i < count && GetFlightTime() <= kShortRoute; ++i) AddPoint(m_Pool[i]);
    // Index 7 gives 19, the last point there is. Index 8 would give 20, so such a route ends at
    // its last point from the pool.
    const int last = kStartOfTeam1 + volumeIndex;  // Helicopter_Creep1 for index 1
    if (last >= 0 && last < static_cast<int>(kPointCount)) AddPoint(static_cast<std::uint8_t>(last));
}

// --- The flight

void CargoHelicopter::Launch() {
    const CCReepVolume* const volume = m_Creep.GetVolume();
    if (!volume || m_bLaunched) return;
    // The same two numbers, each cut to whole milliseconds, go to the clients in SendFlight, so
    // both sides count the same flight. A length of 12300.7 gives 12300 + 5000 = 17300.
    m_Flight.Start(static_cast<std::uint32_t>(TruncateToInt32(m_fRouteLength) + TruncateToInt32(kLandingTime)));
    SendFlight({}, 0, IsOneWayMap() ? kNoLanding : GetLanding(volume->GetVolumeIndex()));
    m_bLaunched = true;
    m_nLaunchTime = g_pServer->Milliseconds();
}

// For a client who joins later: the elapsed time lets him begin in the middle of the flight.
void CargoHelicopter::SendStateToClient(HCLIENT client) const {
    const CCReepVolume* const volume = m_Creep.GetVolume();
    if (!volume || !m_bLaunched) return;
    SendFlight(client, g_pServer->Milliseconds() - m_nLaunchTime, GetLanding(volume->GetVolumeIndex()));
}

void CargoHelicopter::SendFlight(HCLIENT client, std::uint32_t elapsed, std::uint8_t landing) const {
    GAMEPROTO_SC_NJ_CARGO_HELICOPTER flight{
        .m_nPointCount = static_cast<std::uint16_t>(m_Route.size()),
        .m_nLanding = landing,
        .m_nElapsed = elapsed,
        .m_nBaseTime = static_cast<std::uint32_t>(kLandingTime),
        .m_nDistance = static_cast<std::uint32_t>(TruncateToInt32(m_fRouteLength)),
        .m_nCreepKind = static_cast<std::uint8_t>(m_Creep.GetKind()),
    };
    std::ranges::copy(m_Route, flight.m_nPoints.begin());  // at most ten
    SendToClient(Pack(MSC_SC_NJ_CARGO_HELICOPTER, flight), client);
}

void CargoHelicopter::Update() {
    m_Flight.Update(g_pServer->Milliseconds());
    if (!m_Flight.m_bDone) return;
    // Clearing the timer makes the landing happen once; without it the next Update would find it
    // done again.
    m_Flight = {};
    m_Route.clear();
    Land();
}

void CargoHelicopter::Land() {
    CCReepVolume* const volume = m_Creep.GetVolume();
    if (!volume) return;
    // WaveCreep::BeginWait had switched the volume off for the time of the wait and the flight.
    volume->SetActive(true);
    const LTVector place = volume->GetPosition();
    SendToClient(Pack(MSG_SC_TANGO_CREATED,
                      GAMEPROTO_SC_CREATE_TANGO{
                          .m_nVolume = volume->m_hObject.id, .m_vPosition = place, .m_nKind = m_Creep.GetKind()}),
                 {});
    PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] CreepCreate Kind : %d", m_Creep.GetKind());
    KillBelow(place);
}

/// Whatever floor they are on.
void CargoHelicopter::KillBelow(const LTVector& place) {
    constexpr float kRadius = 100, kDeadly = 99999;
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        LTVector position = player.GetPosition();
        // With the height set equal, just the horizontal distance counts. A player 30 and 40 cm
        // aside and 500 cm below is 50 cm away and dies.
        position.y = place.y;
        if (VectorDistance(place, position) < kRadius)
            DamageStruct{.m_vSourcePos = position, .m_fDamageAmount = kDeadly, .m_eDamageType = kDamageLanding}.Send(
                {}, player.m_hObject);
    });
}
