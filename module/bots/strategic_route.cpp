/*
 * Turns a list of strategic areas into a sequence of path points. Take copies the list, Begin or
 * BeginNear chooses the first leg, and Advance uses up m_Points before NextLeg and TakePath fetch
 * the next leg's. Take has to succeed before Begin, since SetLeg indexes m_Areas without a check.
 * Where the end of a leg names a loop, that loop's areas replace m_Areas and the way goes round
 * them. New points pass through GoTo, which refuses the present one.
 */
#include "bots/strategic_route.h"

#include "bots/bot_path_point.h"
#include "bots/bot_path_script.h"
#include "bots/map_info.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

#include <limits>

// ---- Lists

bool StrategicRoute::Take(const BotRoute* areas) {
    if (!areas || areas->size() < 2) return false;
    m_Areas.assign(areas->begin(), areas->end());
    m_bLoopStrategic = false;
    m_nRandomLoop = -1;
    return true;
}

// A plain loop goes before random ones, of which one variant is drawn. When this fails, the
// present list and its flags are untouched.
bool StrategicRoute::TakeLoop(int area) {
    const AIBotPathScript* const script = AIBotPathScriptManager::GetScript();
    if (!script) return false;
    const bool isPlain = script->IsLoop(area);
    const int variants = script->CountRandomLoops(area);
    if (!isPlain && variants < 1) return false;
    if (!Take(isPlain ? script->GetLoop(area) : script->GetRandomLoop(area, GetRandomInt(0, variants - 1))))
        return false;
    // Take has just reset both fields, so they can only be set after it.
    m_bLoopStrategic = true;
    m_nRandomLoop = isPlain ? -1 : area;
    return true;
}

// The modulo closes a loop: with areas 4, 7, 9, leg 2 leads from 9 back to 4. The index must lie
// within m_Areas.
void StrategicRoute::SetLeg(int index) {
    const std::size_t start = static_cast<std::size_t>(index);
    m_nStrategicIndex = index;
    m_enStrategicIndexStart = m_Areas[start];
    m_enStrategicIndexEnd = m_Areas[(start + 1) % m_Areas.size()];
}

/// The last leg of a list leads to the first area of the loop there.
void StrategicRoute::EnterLoopAtEnd() {
    if (m_bLoopStrategic || m_nStrategicIndex + 2 != std::ssize(m_Areas) || !TakeLoop(m_enStrategicIndexEnd)) return;
    // The loop's own legs haven't begun, so NextLeg must find 0 next. With list 4, 7, 30 and 30
    // naming the loop 12, 15, the leg from 7 now ends at 12, and the next one goes from 12 to 15.
    m_nStrategicIndex = -1;
    m_enStrategicIndexEnd = m_Areas[0];
}

bool StrategicRoute::NextLeg() {
    const int next = m_nStrategicIndex + 1, areas = static_cast<int>(m_Areas.size());
    if (!m_bLoopStrategic) {
        if (next + 1 >= areas) return false;
        SetLeg(next);
        EnterLoopAtEnd();
    } else if (next < areas) {
        SetLeg(next);
    } else {
        // Each round may take another variant. If none can be taken, the old areas are still there
        // and go round again.
        if (m_nRandomLoop != -1) TakeLoop(m_nRandomLoop);
        SetLeg(0);
    }
    return true;
}

// ---- Points

void StrategicRoute::TakePath() {
    constexpr int kMostLoops = 8;  // that name each other
    // The end of a leg may itself name a loop, which is then entered at its first leg. The limit
    // ends the search where loops lead into each other.
    for (int loops = 0; loops < kMostLoops && TakeLoop(m_enStrategicIndexEnd); ++loops) SetLeg(0);
    m_Points.clear();
    m_nPathPointIndex = m_nPathPointType = -1;
    const AIBotPathScript* const script = AIBotPathScriptManager::GetScript();
    if (!script) return;
    const int paths = script->CountAreaPaths(m_enStrategicIndexStart, m_enStrategicIndexEnd);
    if (paths > 0) {
        m_nPathPointType = GetRandomInt(0, paths - 1);
        const BotRoute& path = *script->GetAreaPath(m_enStrategicIndexStart, m_enStrategicIndexEnd, m_nPathPointType);
        m_Points.assign(path.begin(), path.end());
        return;
    }
    // Without a path between the areas, their first points serve, and areas without a point are
    // left out.
    for (const int area : {m_enStrategicIndexStart, m_enStrategicIndexEnd}) {
        const int point = ABMapInfo::GetInstance().GetFirstPointOfArea(area);
        if (point != -1) m_Points.push_back(point);
    }
}

// Paths may share a point where they meet; refusing it here lets Advance skip to the next one, and
// keeps m_OldPathIndex different from m_CurPathIndex.
bool StrategicRoute::GoTo(int point) {
    if (point == m_CurPathIndex) return false;
    m_OldPathIndex = m_CurPathIndex;
    m_CurPathIndex = point;
    return true;
}

bool StrategicRoute::Begin() {
    SetLeg(0);
    EnterLoopAtEnd();
    TakePath();
    const int start = ABMapInfo::GetInstance().GetFirstPointOfArea(m_enStrategicIndexStart);
    return (m_CurPathIndex == -1 && GoTo(start)) || Advance();
}

bool StrategicRoute::Advance() {
    // A loop never runs out of legs, so the count stops the search when each leg offers only the
    // present point.
    for (int legs = 0; legs <= std::ssize(m_Areas); ++legs) {
        while (m_nPathPointIndex + 1 < std::ssize(m_Points))
            if (GoTo(m_Points[static_cast<std::size_t>(++m_nPathPointIndex)])) return true;
        if (!NextLeg()) return false;
        TakePath();
    }
    m_Areas.clear();  // nowhere on it is another point
    return false;
}

bool StrategicRoute::BeginNear(const LTVector& place, const LTVector& direction, bool complains) {
    const AIBotPathScript* const script = AIBotPathScriptManager::GetScript();
    if (!script) return false;
    int nearest = -1, nearestPoint = -1;
    const auto search = [&](bool onlyAhead) {
        float best = std::numeric_limits<float>::infinity();
        for (int i = 0; i < std::ssize(m_Areas); ++i) {
            const int area = m_Areas[static_cast<std::size_t>(i)];
            if (script->IsLoop(area) || script->HasRandomLoop(area)) continue;
            const int index = ABMapInfo::GetInstance().GetFirstPointOfArea(area);
            const AIBotPathPointData* const point = AIBotPathScriptManager::FindPathPoint(index);
            if (!point) {
                if (onlyAhead && complains)
                    g_pServer->Print(PrintLevel::Information,
                                     "[Bot] AIBotState_DefaultMove::NextPath() - FindStrategicAreaToPathPointIndex -> "
                                     "tpStrategicAreaIndex == def_ABPathPointLinkNone");
                continue;
            }
            const LTVector way = point->position - place;
            if ((onlyAhead && !(DotProduct3(way, direction) > 0)) || !(VectorLengthSqr(way) < best)) continue;
            best = VectorLengthSqr(way);
            nearest = i;
            nearestPoint = index;
        }
        return nearest != -1;
    };
    // A point ahead wins even over a nearer one behind: with points 100 behind and 300 ahead, the
    // one ahead is taken.
    if (!search(true) && !search(false)) return false;
    m_CurPathIndex = m_OldPathIndex = -1;
    if (m_bLoopStrategic || nearest + 1 < std::ssize(m_Areas)) {
        SetLeg(nearest);
        TakePath();
        return Advance();
    }
    // The last area of a plain list starts no leg. Its point becomes the whole path, and the next
    // Advance finds no further leg and answers false.
    m_nStrategicIndex = nearest;
    m_Points = {nearestPoint};
    m_nPathPointIndex = 0;
    return GoTo(nearestPoint);
}

bool StrategicRoute::IsNextLinkJump() const {
    const AIBotPathScript* const script = AIBotPathScriptManager::GetScript();
    const auto next = static_cast<std::size_t>(m_nPathPointIndex + 1);
    return script && m_CurPathIndex != -1 && next < m_Points.size() &&
           script->IsJumpLink({m_CurPathIndex, m_Points[next]});
}
