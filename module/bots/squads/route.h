// The way that a squad's order leads it.
#pragma once

#include "engine/types.h"

#include <vector>

class AIBotPointCover;
class AIBotPointFlag;

class SquadPathList {
public:
    /// Anew for an order, from where the leader stands. An empty way means that there is none.
    void Build(const LTVector& from, int order, int site, int freshRoute);
    bool BuildBetween(const LTVector& from, const LTVector& to);
    void AppendUnique(const LTVector& position);  ///< unless a point lies nearer than 100 to it
    void Clear();
    void DropLast();  ///< of two or more
    /// Orders that choose among several routes keep to the first choice until then.
    void ForgetChoice() { m_nKeptGroup = m_nKeptRoute = -1; }

    void SetCurrentIndex(int index) { m_nCurrent = index; }
    int GetCurrentIndex() const { return m_nCurrent; }
    int GetPointCount() const { return static_cast<int>(m_Points.size()); }
    bool IsEmpty() const { return m_Points.empty(); }

    // The zero vector where there is no such point.

    LTVector LastPoint() const;
    LTVector SecondLastPoint() const;
    LTVector CurrentPoint() const;

    int NearestIndex(const LTVector& position) const;              ///< 0 without points
    void AdvanceFrom(const LTVector& position);                    ///< to the point behind the nearest one
    int CurrentPointId() const;                                    ///< of the flag or jump point there; -1 for none
    int PointIdAt(const LTVector& position) const;                 ///< of the nearest flag point; -1 for none
    AIBotPointCover* StandBySpotOf(int pointId, int index) const;  ///< null for none

private:
    void AppendWay(const AIBotPointFlag& start, const AIBotPointFlag& end);
    void BuildFromGroup(const AIBotPointFlag& start, int group, bool fresh);
    void BuildAnywhere(const AIBotPointFlag& start);
    void BuildTour();

    std::vector<LTVector> m_Points;
    int m_nCurrent = -1;
    int m_nKeptGroup = -1, m_nKeptRoute = -1;
};
