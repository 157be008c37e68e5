// States that give their monster the next point of its way themselves.
#pragma once

#include "ai/controller.h"
#include "shell/spline.h"

#include <vector>

/// Flies to one point after the other, drawn by chance.
class AIDefaultRandomNode : public AIState {
public:
    AIDefaultRandomNode(AIServerObjectBase* owner, AIObjectController* controller);

    void Start() override;
    void Update() override;
    void Enter() override;
    LTVector GetNextNodePosition();

private:
    int m_nLastPoint = -1;
};

/// Follows a curve through the points of a pattern.
class AIDefaultNodePattern : public AIState {
public:
    AIDefaultNodePattern(AIServerObjectBase* owner, AIObjectController* controller);

    void Start() override;
    void Update() override;
    void Enter() override;
    bool IsPatternFinished() const;
    LTVector GetNextPatternPoint();

private:
    SplinePath m_Path;
    float m_fWarmUp = 0;  ///< seconds
    int m_nNextPoint = 0;
    int m_nPointCount = 0;
    bool m_bBuilt = false;
};

/// The patterns stand in the scripts: lists of respawn points, counted from 1.
void BuildBonusRoundPatterns();
const std::vector<int>* FindBonusRoundPattern(int pattern);  ///< null for none
