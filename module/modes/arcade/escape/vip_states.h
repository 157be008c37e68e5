// What the VIP does: he gets ready, and then walks to where he can escape.
#pragma once

#include "ai/states/controller.h"
#include "shell/timers.h"

#include <cstddef>
#include <map>
#include <vector>

class AIVipServerObject;
struct AIMapPointInfo;

enum VipStateKind : int { kVipStateReady = 49, kVipStateEscape = 50 };

class AIVipStateController : public AIObjectController {
public:
    explicit AIVipStateController(AIVipServerObject& vip);
    bool Init() override;

private:
    AIVipServerObject& m_Vip;
};

class AIVipState_Ready : public AIState {
public:
    AIVipState_Ready(AIVipServerObject& vip, AIObjectController& controller);
    void Start() override {}
    void Update() override;
    void Enter() override;

private:
    TimeController m_Timer;
};

/// The level's map points 0 to 99 are route 0, 100 to 199 route 1 and so on. He draws one, and walks it to its end.
class AIVipState_Escape : public AIState {
public:
    AIVipState_Escape(AIVipServerObject& vip, AIObjectController& controller);
    void Start() override {}
    void Update() override;
    void Enter() override;
    void Exit() override;

private:
    void BuildRoutes();
    void WalkOn();

    AIVipServerObject& m_Vip;
    std::map<int, std::vector<int>> m_Routes;  ///< indices of map points, ascending
    int m_nRoute = 0;
    std::size_t m_nStep = 0;
};
