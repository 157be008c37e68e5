// What a squad does, state by state. They are known by their names.
#pragma once

#include "engine/message.h"

#include <memory>

class WaveSquadAI;

class SquadState {
public:
    explicit SquadState(WaveSquadAI& squad) : m_Squad(squad) {}
    virtual ~SquadState() = default;

    virtual void Enter() {}
    virtual void Update() {}
    virtual void Exit() {}
    virtual void OnCommand(int command, MessageReader message) {}

protected:
    WaveSquadAI& m_Squad;
};

inline constexpr const char* kSquadIdle = "Idle";
inline constexpr const char* kSquadMakeFormation = "MakeFormation";
inline constexpr const char* kSquadMove = "SquadMove";
inline constexpr const char* kSquadDebugMove = "DebugMove";
inline constexpr const char* kSquadMoveWait = "MoveWait";
inline constexpr const char* kSquadAttack = "Attack";
inline constexpr const char* kSquadAttackPosition = "AttackPostion";

/// Steps by which the places of a formation are counted: before the squad walks, and at each point of its path.
inline constexpr int kFirstFormation = 2, kWalkingFormation = 3;

/// For what is due at each third call.
class EveryThird {
public:
    explicit EveryThird(int wait = 2) : m_nWait(wait) {}
    bool IsDue() {
        const bool isDue = m_nWait == 0;
        m_nWait = isDue ? 2 : m_nWait - 1;
        return isDue;
    }

private:
    int m_nWait;
};

std::unique_ptr<SquadState> MakeSquadIdle(WaveSquadAI& squad);
std::unique_ptr<SquadState> MakeSquadFormationMaker(WaveSquadAI& squad);
std::unique_ptr<SquadState> MakeSquadMove(WaveSquadAI& squad);
std::unique_ptr<SquadState> MakeSquadDebugMove(WaveSquadAI& squad);
std::unique_ptr<SquadState> MakeSquadMoveWait(WaveSquadAI& squad);
std::unique_ptr<SquadState> MakeSquadAttack(WaveSquadAI& squad);
std::unique_ptr<SquadState> MakeSquadAttackPosition(WaveSquadAI& squad);
