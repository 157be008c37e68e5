// The way that a squad's order leads it.
#pragma once

#include "engine/types.h"

#include <vector>

class AIBotPointCover;
class AIBotPointFlag;

enum SquadOrder : int {
    kOrderCarryC4 = 1,
    kOrderNextStep = 2,  ///< plants, where it has the C4
    kOrderDefuse = 3,
    kOrderFallback = 4,
    kOrderHuntInDistrict = 5,
    kOrderFetchC4 = 6,
    kOrderSupport = 7,
    kOrderSniper = 8,
    kOrderSniper1 = 9,  ///< of team 1, like all that end in 1
    kOrderFirstSite = 10,
    kOrderLastSite = 11,
    kOrderNearestSite = 12,  ///< nobody knows yet where the C4 is planted
    kOrderHunt = 13,
    // Each team roams anywhere, or keeps to one of three routes.
    kOrderRoam = 14,
    kOrderFirstRoute = 15,
    kOrderLastRoute = 17,
    kOrderRoam1 = 18,
    kOrderFirstRoute1 = 19,
    kOrderLastRoute1 = 21,
    kOrderTour = 22,  ///< through one certain map, with a jump in the middle
};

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
