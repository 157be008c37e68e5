// What drives the monsters of tower and canyon. A kind builds its tree in BuildBehaviorTree, or defines the states of
// its machine in Init.
#pragma once

#include "ai/life.h"
#include "ai/scripted/controller_ex.h"

class AI3ServerObject;

struct AI3MoveOrder {
    LTVector m_vLastMovePoint;
    std::uint32_t m_nLastMoveOrder = 0;  ///< clock, ms
};

class AI3ObjectController : public WithLife<AIObjectControllerEx, AI3MoveOrder> {
public:
    explicit AI3ObjectController(AI3ServerObject* owner);

    bool Init() override;  ///< builds the tree; there are no states
    void BuildBehaviorTree() override;
    bool SetTarget(HOBJECT target, int reason) override;
    bool HasTarget() const override;
    int GetAgroType() const override;  ///< the first one until it has had a target
    void MoveToward(const LTVector& point, bool turn) override;
    void FaceTarget();

    AI3ServerObject& Monster() const;

    float m_fMoveOrderInterval = 0.2f;  ///< seconds between orders to different points
    bool m_bRequireLiveTarget = true;   ///< only living players count as a target
    int m_nFirstAgroType = kAgroRandom;
};
