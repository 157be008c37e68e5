// States that give their monster the next point of its way themselves, and that of a boss.
#pragma once

#include "ai/states/controller.h"

#include <cstddef>
#include <vector>

/// Flies to one point after the other, drawn by chance.
class AIDefaultRandomNode : public AIState {
public:
    AIDefaultRandomNode(AIServerObjectBase* owner, AIObjectController* controller);

    void Start() override {}
    void Update() override;
    void Enter() override;
    LTVector GetNextNodePosition();
};

/// Walks once through the points of a pattern, and is gone.
class AIDefaultNodePattern : public AIState {
public:
    AIDefaultNodePattern(AIServerObjectBase* owner, AIObjectController* controller);

    void Start() override {}
    void Update() override;
    void Enter() override;
    bool IsPatternFinished() const;  ///< true also before it has begun; the monster ends with it
    LTVector GetNextPatternPoint();

private:
    std::vector<LTVector> m_vecPoints;
    std::size_t m_nNextPoint = 0;
    float m_fWarmUp = 0;  ///< seconds
    bool m_bBuilt = false;
};

/// In its last phase this boss follows whoever has hurt it most.
class AIBossMoveMechanicaDeviece : public AIState {
public:
    AIBossMoveMechanicaDeviece(AIServerObjectBase* owner, AIObjectController* controller);

    void Start() override {}
    void Update() override;
    void Enter() override;

private:
    void RepositionToward();
};

/// The patterns stand in the scripts: lists of respawn points, counted from 1.
void BuildBonusRoundPatterns();
const std::vector<int>* FindBonusRoundPattern(int pattern);  ///< null for none
