// The base of all states of bots, and those that stand and walk.
#pragma once

#include "bots/controller.h"
#include "engine/types.h"
#include "shell/timers.h"

#include <memory>

class AIServerObject_Bot;
struct BotTuning;

class AIBotState : public AIState {
public:
    AIBotState(bool moves, int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller);

    void Start() override {}
    void Update() override {}

protected:
    const BotTuning& GetTuning() const;
    HOBJECT FindEnemy() const;  ///< as far as it sees; null for none
    bool TakeEnemyInSight();    ///< as its target, and decides what to do with him; false when there is none
    bool SeesTarget() const;
    int DrawReadyDelay() const;  ///< ms
    int DrawBurstLength() const;

    AIServerObject_Bot& m_Bot;
    AIObjectController_Bot& m_Controller;
};

/// Both limits are included; the minimum where they are the wrong way round.
int DrawBotValue(int minimum, int maximum);

/// Null for a kind that bots don't have.
std::unique_ptr<AIState> CreateAIBotState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller);

/// Walks the routes of the map's script.
class AIBotState_DefaultMove : public AIBotState {
public:
    AIBotState_DefaultMove(AIServerObject_Bot& bot, AIObjectController_Bot& controller);

    void Reset();  ///< with each life
    void NextPath();
    void NoMoveDie();
    bool DoingPointJump() const;
    bool IsNextLinkJump() const;
    bool IsUsingOwnStrategicLists(int team) const;
    int GetStrategicListIndex() const;
};
