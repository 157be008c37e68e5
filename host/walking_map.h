// Where one can go on foot in a level, for made-up players.
#pragma once

#include "engine/types.h"

#include <array>
#include <cstdint>
#include <random>
#include <vector>

class HeadlessEngine;

namespace host {

/// Squares of a metre that can be reached from a place, with the ways between neighbours. Each has one floor.
class WalkingMap {
public:
    WalkingMap(HeadlessEngine& engine, const LTVector& start);

    /// For somebody who stands at `place`: false when a wall has divided it from all that was known. Now it isn't so.
    bool Enter(const LTVector& place);

    /// The next point to walk to from `from` on the shortest way to `to`. Points lie on the floor.
    LTVector NextStep(const LTVector& from, const LTVector& to);
    LTVector AnyPlace(std::mt19937& random) const;

private:
    static constexpr std::array<std::pair<int, int>, 8> kNeighbours = {
        {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}}};

    struct Square {
        float floor = 0;
        bool isReached = false;
        std::uint8_t ways = 0;  ///< a bit for each neighbour to whom one can walk
    };

    void Explore(const LTVector& start);
    int Containing(const LTVector& point) const;
    int At(const LTVector& point) const;  ///< the square, or the nearest that can be reached
    int FindStep(int start, int goal);
    int Neighbour(int square, int direction) const;  ///< -1 beyond the rim
    LTVector Centre(int square) const;

    HeadlessEngine& m_Engine;
    LTVector m_vCorner;
    int m_nWidth = 0, m_nDepth = 0;
    std::vector<Square> m_Squares;
    std::vector<int> m_Reached;
    // The last search, from its goal outward. The next one with the same goal goes on with it.
    std::vector<std::int8_t> m_Steps;  ///< the direction towards the goal, -1 for none yet
    std::vector<int> m_Queue;
    std::size_t m_nSearched = 0;  ///< in the queue
};

}  // namespace host
