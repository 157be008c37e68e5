// Leaves of behaviour trees that choose a target by the monster's agro type, and one that runs after it.
#pragma once

#include "ai/scripted/behavior_tree.h"

#include <cstdint>
#include <vector>

class BaseClass;

class AgroTargetFinder : public BehaviorTreeNode {
public:
    AgroTargetFinder();
    void Initialise(AIObjectControllerEx& controller) override;
    BehaviorStatus Tick(AIObjectControllerEx& controller) override;

    virtual int CollectCandidates(AIObjectControllerEx& controller);  ///< answers how many

    // One of the candidates, null when there is none.

    virtual BaseClass* PickRandom(AIObjectControllerEx& controller);
    virtual BaseClass* PickFarthest(AIObjectControllerEx& controller);
    virtual BaseClass* PickNearest(AIObjectControllerEx& controller);
    virtual BaseClass* PickMostDamage(AIObjectControllerEx& controller);
    virtual BaseClass* PickMostHealth(AIObjectControllerEx& controller);
    virtual BaseClass* PickLeastHealth(AIObjectControllerEx& controller);
    virtual BaseClass* AcceptCandidate(AIObjectControllerEx& controller, HOBJECT object);  ///< null: no candidate

protected:
    int CollectInRange(AIObjectControllerEx& controller);
    template <class Compare>
    BaseClass* PickByDistance(AIObjectControllerEx& controller, float bestDistance, Compare isBetter);

    std::uint32_t m_nKindMask = 16;  ///< of the engine's search in a sphere
    float m_fSearchInterval = 0;     ///< seconds
    std::uint32_t m_nNextSearch = 0;  ///< clock, ms
    std::vector<BaseClass*> m_Candidates;  ///< only during a search
};

class DezivIdovurAgroFinder : public AgroTargetFinder {
public:
    explicit DezivIdovurAgroFinder(std::uint32_t kindMask);
    int CollectCandidates(AIObjectControllerEx& controller) override;
    BaseClass* AcceptCandidate(AIObjectControllerEx& controller, HOBJECT object) override;
};

class DezivIdovurAgroChaser {
public:
    virtual ~DezivIdovurAgroChaser();

    virtual void Start();
    virtual void Update(AIObjectControllerEx& controller, bool checkStop);

    float m_fMoveInterval = 0.3f;  ///< seconds
    std::uint32_t m_nLastMove = 0;  ///< clock, ms
    float m_fStopCheckInterval = 1.2f;
    std::uint32_t m_nLastStopCheck = 0;
    bool m_bMayStop = false;
};
