// What a squad does at the points of its way.
#pragma once

class CSquadAIServerObject;

class CAction_SquadEvaluator {
public:
    virtual ~CAction_SquadEvaluator() = default;

    virtual void Reset() = 0;
    virtual double CalculateDesirability(CSquadAIServerObject& squad) = 0;
    virtual void SetAction(CSquadAIServerObject& squad) = 0;
};
