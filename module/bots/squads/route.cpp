#include "bots/squads/route.h"

void SquadPathList::Build(const LTVector& from, int order, int site, int freshRoute) { Clear(); }

bool SquadPathList::BuildBetween(const LTVector& from, const LTVector& to) {
    Clear();
    return false;
}

void SquadPathList::AppendUnique(const LTVector& position) { m_Points.push_back(position); }

void SquadPathList::Clear() {
    m_Points.clear();
    m_nCurrent = 0;
}

void SquadPathList::DropLast() {
    if (m_Points.size() >= 2) m_Points.pop_back();
}

LTVector SquadPathList::LastPoint() const { return m_Points.empty() ? LTVector{} : m_Points.back(); }
LTVector SquadPathList::SecondLastPoint() const { return m_Points.size() < 2 ? LTVector{} : m_Points.end()[-2]; }
LTVector SquadPathList::CurrentPoint() const { return LastPoint(); }
int SquadPathList::NearestIndex(const LTVector& position) const { return 0; }
void SquadPathList::AdvanceFrom(const LTVector& position) {}
int SquadPathList::CurrentPointId() const { return -1; }
int SquadPathList::PointIdAt(const LTVector& position) const { return -1; }
AIBotPointCover* SquadPathList::StandBySpotOf(int pointId, int index) const { return nullptr; }
