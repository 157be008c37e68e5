// The path points of the loaded level by their numbers. They belong to their level objects, which enter them here and
// take them out again.
#pragma once

#include <map>

struct AIBotPathPointData;

class AIBotPathPointMgr {
public:
    static AIBotPathPointMgr& GetInstance();

    void AddPoint(AIBotPathPointData* point);  ///< a number keeps its first point
    void RemovePoint(const AIBotPathPointData* point);
    void Clear() { m_Points.clear(); }

    AIBotPathPointData* FindPoint(int index) const;  ///< null for an unknown one
    const std::map<int, AIBotPathPointData*>& GetPoints() const { return m_Points; }

private:
    std::map<int, AIBotPathPointData*> m_Points;
};
