/*
 * Registers path points under their numbers in one shared map, through which they are entered,
 * found and removed.
 */
#include "bots/path_points.h"

#include "bots/bot_path_point.h"

AIBotPathPointMgr& AIBotPathPointMgr::GetInstance() {
    static AIBotPathPointMgr object;
    return object;
}

void AIBotPathPointMgr::AddPoint(AIBotPathPointData* point) {
    if (point) m_Points.emplace(point->pointIndex, point);
}

void AIBotPathPointMgr::RemovePoint(const AIBotPathPointData* point) {
    // A second point with a taken number was not entered, so comparing the pointers keeps its
    // removal from erasing the first one.
    if (point && FindPoint(point->pointIndex) == point) m_Points.erase(point->pointIndex);
}

AIBotPathPointData* AIBotPathPointMgr::FindPoint(int index) const {
    const auto found = m_Points.find(index);
    return found != m_Points.end() ? found->second : nullptr;
}
