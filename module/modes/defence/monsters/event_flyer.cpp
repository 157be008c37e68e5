/*
 * Moves a flyer towards the next point of its path, one step per call, and kills it when no point
 * is left. SetPath has to come first, and an empty path ends the flyer on its next step.
 */
#include "modes/defence/monsters/event_flyer.h"

#include "ai/path_tools.h"
#include "shell/globals.h"
#include "shell/math.h"

void AI2EventServerObject::SetPath(const std::vector<HOBJECT>& points) {
    m_bHasPath = true;
    m_Path = points;
    m_nNextPoint = 0;
    m_bCanMove = true;  // it gets going slowly
    StartWalkRamp(*this);
}

void AI2EventServerObject::MoveStep() {
    if (!m_bHasPath) return;
    if (m_nNextPoint >= m_Path.size()) {
        m_vVelocity = {};
        KillSelf();
        return;
    }
    LTVector goal;  // a point that is gone stands in the middle of the level
    g_pServer->GetPosition(m_Path[m_nNextPoint], goal);
    const LTVector from = GetEnginePosition(*this);
    if (goal == from) {
        ++m_nNextPoint;
        return;
    }
    SetVelocityToward(goal, GetMoveSpeed());
    const LTVector place = GetNextStepPosition();
    g_pServer->SetPosition(m_hObject, place);
    // A point counts as reached when the step was at least as long as the rest of the way: after a
    // step of 10 with 8 left, the next one is due.
    if (VectorDistanceSqr(from, place) >= VectorDistanceSqr(place, goal)) ++m_nNextPoint;
    OnPathStep();
}
