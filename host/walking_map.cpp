/*
 * Lays a grid over the level, finds by casts between which squares one can walk, and answers
 * routes on it. The constructor sizes the grid and calls Explore, which floods outward from the
 * start and notes for each square the neighbours it leads to; Enter floods again from a place not
 * yet reached. NextStep turns points into squares with At and asks FindStep, which searches
 * backwards from the goal and keeps its state between calls. Explore clears that state, because
 * new ways make it stale.
 */
#include "host/walking_map.h"

#include "host/headless_engine.h"

#include <algorithm>
#include <cmath>
#include <string_view>

namespace host {

namespace {

constexpr float kSquare = 100;
constexpr float kStep = 35;  // that one can climb
constexpr float kSteepest = 0.7f;
constexpr float kHalfWidth = 35, kHeight = 170;  // of somebody who walks
constexpr std::array kHeights = {kStep + 5, 150.0f};
constexpr int kMostSquares = 250000;  // of absurdly large levels only this much is looked at

/// People and computer players share start points: whoever comes to one where somebody stands can walk away.
bool IsPlayer(const GameObject& body) {
    // Goes up the parent classes, so classes derived from CAIObj count as well.
    const ClassDef* kind = body.objectClass;
    while (kind && std::string_view(kind->name) != "CAIObj") kind = kind->parent;
    return body.isClient || kind;
}

std::optional<CastHit> Cast(HeadlessEngine& engine, const LTVector& from, const LTVector& way) {
    const auto stops = [&](HOBJECT object) {
        const GameObject* const body = engine.objects.Find(object);
        return !body || !IsPlayer(*body);
    };
    return engine.bodies.Cast(from, way, kCastObjects | kCastIgnoreNonSolid, stops);
}

bool CanWalk(HeadlessEngine& engine, const LTVector& from, const LTVector& to) {
    const LTVector way{to.x - from.x, 0, to.z - from.z};
    // Also keeps the division by the way's length below from meeting 0.
    if (way == LTVector{}) return true;
    const LTVector side = LTVector{way.z, 0, -way.x} * (kHalfWidth / vectors::Length(way));
    const float floor = std::max(from.y, to.y);
    // Leaves out the lowest 35 units, so that a step one can climb doesn't block the body: it
    // spans from 35 to 170 above the higher floor.
    const GameObject body{.dims = {kHalfWidth, (kHeight - kStep) / 2, kHalfWidth}};
    const LTVector middle{from.x, floor + kStep + body.dims.y, from.z};
    if (engine.bodies.IsPathBlocked(body, middle, middle + way)) return false;
    // That looks only at the level, and at no wall that the body touches from the start.
    for (const float height : kHeights) {
        for (const LTVector& start : {from - side, from, from + side})
            if (Cast(engine, {start.x, floor + height, start.z}, way)) return false;
    }
    return true;
}

}  // namespace

WalkingMap::WalkingMap(HeadlessEngine& engine, const LTVector& start) : m_Engine(engine) {
    const vectors::Box& level = engine.bodies.WorldBounds();
    m_vCorner = level.minimum;
    // One side gets 1 to 500 squares: a length of 950 gives 9 + 1 = 10.
    const auto count = [](float length) { return static_cast<int>(std::clamp(length / kSquare, 0.0f, 499.0f)) + 1; };
    m_nWidth = count(level.maximum.x - level.minimum.x);
    m_nDepth = std::min(count(level.maximum.z - level.minimum.z), kMostSquares / m_nWidth);
    m_Squares.resize(static_cast<std::size_t>(m_nWidth) * static_cast<std::size_t>(m_nDepth));
    m_Steps.resize(m_Squares.size());
    Explore(start);
}

bool WalkingMap::Enter(const LTVector& place) {
    if (m_Squares[Containing(place)].isReached || CanWalk(m_Engine, place, Centre(At(place)))) return true;
    // Somebody at a corner may stand in a square whose middle lies in the wall.
    bool hasWay = false;
    for (int direction = 0; direction < static_cast<int>(kNeighbours.size()); ++direction) {
        const int square = Neighbour(Containing(place), direction);
        hasWay |= square >= 0 && m_Squares[square].isReached && CanWalk(m_Engine, place, Centre(square));
    }
    // Only after hasWay is settled, as this marks new squares as reached. It starts half a body
    // above the place to look down for the floor.
    Explore(place + LTVector{0, kHeight / 2, 0});
    return hasWay;
}

void WalkingMap::Explore(const LTVector& start) {
    const auto floorAt = [&](const LTVector& point, float above) -> std::optional<float> {
        // Looks from `above` over the point down to 300 below it.
        const auto floor = Cast(m_Engine, point + LTVector{0, above, 0}, {0, -above - 300, 0});
        if (!floor || floor->normal.y < kSteepest) return {};
        const bool hasRoom = !Cast(m_Engine, floor->point + LTVector{0, 10, 0}, {0, kHeight, 0});
        return hasRoom ? std::optional(floor->point.y) : std::nullopt;
    };
    m_Queue.clear();  // there will be more ways
    const int first = Containing(start);
    m_Squares[first].isReached = true;
    m_Squares[first].floor = floorAt(start, 0).value_or(start.y);
    // m_Reached doubles as the queue of the flood. Starting behind the squares of earlier calls,
    // the loop goes through the new ones alone.
    std::size_t next = m_Reached.size();
    m_Reached.push_back(first);
    for (; next < m_Reached.size(); ++next) {
        const int square = m_Reached[next];
        for (int direction = 0; direction < static_cast<int>(kNeighbours.size()); ++direction) {
            const int other = Neighbour(square, direction);
            if (other < 0) continue;
            LTVector from = Centre(square), to = Centre(other);
            const auto floor = floorAt({to.x, from.y, to.z}, kStep);
            // A drop of more than a step is refused just like a rise, so no way leads over a
            // ledge.
            if (!floor || std::abs(*floor - from.y) > kStep) continue;
            to.y = *floor;
            if (!CanWalk(m_Engine, from, to)) continue;
            if (!m_Squares[other].isReached) {
                m_Squares[other] = {.floor = *floor, .isReached = true};
                m_Reached.push_back(other);
            }
            // The bit stands for this direction only, and is set also when the other square was
            // known already.
            m_Squares[square].ways |= static_cast<std::uint8_t>(1 << direction);
        }
    }
}

int WalkingMap::Neighbour(int square, int direction) const {
    const auto [x, z] = kNeighbours[static_cast<std::size_t>(direction)];
    // In a grid 10 wide, square 23 is column 3, row 2, and direction 4 leads to 34. Columns are
    // checked apart from rows, or a step over the rim would come out in the next row.
    const int column = square % m_nWidth + x, row = square / m_nWidth + z;
    return column >= 0 && column < m_nWidth && row >= 0 && row < m_nDepth ? row * m_nWidth + column : -1;
}

LTVector WalkingMap::Centre(int square) const {
    return {m_vCorner.x + (static_cast<float>(square % m_nWidth) + 0.5f) * kSquare, m_Squares[square].floor,
            m_vCorner.z + (static_cast<float>(square / m_nWidth) + 0.5f) * kSquare};
}

int WalkingMap::Containing(const LTVector& point) const {
    const auto index = [](float distance, int count) {
        // Clamped before the cast, so points outside the level fall into the outermost squares.
        return static_cast<int>(std::clamp(distance / kSquare, 0.0f, static_cast<float>(count - 1)));
    };
    return index(point.z - m_vCorner.z, m_nDepth) * m_nWidth + index(point.x - m_vCorner.x, m_nWidth);
}

int WalkingMap::At(const LTVector& point) const {
    const int square = Containing(point);
    if (m_Reached.empty() || m_Squares[square].isReached) return square;
    return *std::ranges::min_element(m_Reached, {}, [&](int reached) {
        const LTVector way = Centre(reached) - point;
        return way.x * way.x + way.z * way.z;
    });
}

/// Whoever stands beside the middle of his square may have to go there first, to get past a corner.
LTVector WalkingMap::NextStep(const LTVector& from, const LTVector& to) {
    const int start = At(from), goal = At(to);
    const LTVector step = start == goal ? LTVector{to.x, m_Squares[goal].floor, to.z} : Centre(FindStep(start, goal));
    return CanWalk(m_Engine, from, step) ? step : Centre(start);
}

/// The neighbour on the way, or the square itself when there is no way.
int WalkingMap::FindStep(int start, int goal) {
    // The goal stands first in the queue, so it tells whether the last search can go on.
    if (m_Queue.empty() || m_Queue.front() != goal) {
        std::ranges::fill(m_Steps, std::int8_t{-1});
        m_Queue.assign(1, goal);
        // Marks the goal as found; NextStep never asks with start equal to goal, so the direction
        // isn't followed.
        m_Steps[goal] = 0;
        m_nSearched = 0;
    }
    // Stops as soon as the start has a step. m_nSearched then points to the next square to expand,
    // where a later call with another start goes on.
    for (; m_nSearched < m_Queue.size() && m_Steps[start] < 0; ++m_nSearched) {
        const int square = m_Queue[m_nSearched];
        for (int direction = 0; direction < static_cast<int>(kNeighbours.size()); ++direction) {
            const int other = Neighbour(square, direction);
            // The opposite direction: 1 gives 3, 5 gives 7.
            const int back = direction < 4 ? (direction + 2) % 4 : 4 + (direction + 2) % 4;
            // The search runs against the walk, so the way must lead from the other square to this
            // one. Straight and diagonal steps count alike.
            if (other < 0 || m_Steps[other] >= 0 || !(m_Squares[other].ways & 1 << back)) continue;
            m_Steps[other] = static_cast<std::int8_t>(back);
            m_Queue.push_back(other);
        }
    }
    return m_Steps[start] < 0 ? start : Neighbour(start, m_Steps[start]);
}

// Needs at least one reached square, which the constructor's Explore provides.
LTVector WalkingMap::AnyPlace(std::mt19937& random) const { return Centre(m_Reached[random() % m_Reached.size()]); }

}  // namespace host
