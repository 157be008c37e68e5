// What the states of soldiers stand on. Those that attack are in attack_states.cpp, those that walk in walk_states.cpp.
#pragma once

#include "ai/states/controller.h"
#include "modes/wave/soldiers/soldier.h"
#include "shell/timers.h"

#include <memory>
#include <string_view>

class WaveAIState : public AIState {
public:
    WaveAIState(int kind, AIServerObject_Wave& soldier, AIObjectController* controller, bool moves = true)
        : AIState(moves, kind, &soldier, controller), m_Soldier(soldier) {}

    void Start() override {}
    void Exit() override { m_Soldier.m_fMoveSpeedRate = m_Soldier.m_fBaseMoveSpeedRate; }

protected:
    void ChangeTo(int kind) const {
        if (m_Soldier.m_bAlive) m_pController->ChangeState(kind);  // his own step may have killed him
    }
    bool CheckRangeInTarget() const;
    void FireAt(HOBJECT target);
    void RestartThinking() const;
    /// A rate that the scripts name; without it the usual one, or `otherwise`.
    void SetSpeed(std::string_view name) const { SetSpeed(name, m_Soldier.m_fBaseMoveSpeedRate); }
    void SetSpeed(std::string_view name, float otherwise) const;

    AIServerObject_Wave& m_Soldier;
};

/// Fights, and goes where it can do so.
class WaveDefaultMove : public WaveAIState {
public:
    using WaveAIState::WaveAIState;

    void Enter() override;
    void Update() override;
    void Exit() override {}
    void SetAnimationTimer(std::uint32_t length) { m_Animation.Start(length); }  ///< ms; one has begun

protected:
    virtual void UpdateAttackTarget();
    bool RequestTargetPath() const;

private:
    TimeController m_Animation;
    bool m_bReloading = false;
    int m_nReloadThreshold = 4;    ///< shots
    std::uint32_t m_nEntered = 0;  ///< clock, ms
};

// Null for a kind that isn't theirs. The kinds stand in soldier.h (WaveAIStateKind).

std::unique_ptr<AIState> CreateWaveAttackState(int kind, AIServerObject_Wave& soldier, AIObjectController* controller);
std::unique_ptr<AIState> CreateWaveWalkState(int kind, AIServerObject_Wave& soldier, AIObjectController* controller);
