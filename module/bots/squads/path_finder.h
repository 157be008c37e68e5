// The corners of a squad bot's way over the navigation mesh.
#pragma once

#include "engine/types.h"

#include <cstddef>
#include <vector>

namespace BotMode {

class PathFinder_Navi {
public:
    /// Where there is no way, what is left of the old one counts.
    void FindPath(const LTVector& from, const LTVector& to);
    void Clear() { m_Corners.clear(); }
    /// Behind the corner that it has reached. Its own place at the end of the way, or without one.
    LTVector NextWaypoint(const LTVector& place);

private:
    std::vector<LTVector> m_Corners;  ///< at the height at which a bot stands there
    std::size_t m_nNext = 0;
};

}  // namespace BotMode
