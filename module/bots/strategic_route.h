// The way of a bot through a list of strategic areas: from one to the next, path point by path point. A list may end
// in a loop of areas, which goes on for ever.
#pragma once

#include "bots/bot_path_script.h"
#include "engine/types.h"

#include <boost/container/small_vector.hpp>

class StrategicRoute {
public:
    bool IsEmpty() const { return m_Areas.empty(); }
    /// Other areas, for one of the next two. False for a list that leads nowhere: the present one stays.
    bool Take(const BotRoute* areas);

    // These lead to a new point, and answer false when there is none.

    bool Begin();
    /// With the area that is nearest to the place, if possible in that direction. Complains of areas without a point.
    bool BeginNear(const LTVector& place, const LTVector& direction, bool complains);
    bool Advance();

    bool IsNextLinkJump() const;

    int m_CurPathIndex = -1;  ///< the path point that it leads to; -1 for none yet
    int m_OldPathIndex = -1;  ///< the one before

    // Where that lies. All are places in lists but the two areas.

    int m_nStrategicIndex = -1;
    int m_enStrategicIndexStart = -1;
    int m_enStrategicIndexEnd = -1;
    bool m_bLoopStrategic = false;
    int m_nPathPointType = -1;  ///< which of the paths between the two areas; -1: straight on
    int m_nPathPointIndex = -1;

private:
    bool TakeLoop(int area);
    void SetLeg(int index);
    void EnterLoopAtEnd();
    bool NextLeg();
    void TakePath();
    bool GoTo(int point);

    using Numbers = boost::container::small_vector<int, 16>;

    Numbers m_Areas;
    Numbers m_Points;        ///< of the path between the two areas
    int m_nRandomLoop = -1;  ///< the area that names the loop; -1 when there is nothing to draw
};
