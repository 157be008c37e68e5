// Skills that tell their monster where to go, or wait until it has got there.
#pragma once

#include "ai/skills/server_skill.h"

#include <array>

class CCharacter;

/// The boss flies along a line, takes the first player with him whom he meets, and lets him go high above the level.
class ServerGrabSkill : public TunedSkill<GrabSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    enum State { kIdle, kWindUp, kLineShown, kSweep, kCarry, kToThrow, kThrow, kLanded, kRelease };

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;
    void GiveBack() override;
    void OnOwnerDeath() override { End(); }

    int GetCaughtSlot() const;  ///< of the player it holds; -1 for none
    State GetState() const { return m_nState; }
    LTVector NextPoint();  ///< where the boss flies next
    void BeginThrow();     ///< the boss has reached the place

private:
    CCharacter* FindCaught() const;  ///< null when he is dead or gone
    void Enter(State state);
    void SendPhase() const;
    bool ChooseLine();
    void FlyTo(const LTVector& point);  ///< without a way there it ends
    void TryToCatch();
    void Catch(CCharacter& character);
    void Carry();
    void TakeAlong() const;  ///< whom it holds
    void FlyToThrow();
    void Throw();
    void LetGo();
    void ReturnWeapons();

    State m_nState = kIdle;
    std::uint32_t m_nStateStart = 0;  ///< clock
    std::array<LTVector, 10> m_vLine;
    std::size_t m_nNextPoint = 0;
    int m_nCaughtSlot = -1;
    HOBJECT m_hCaught;
    float m_fStartHeight = 0;  ///< of the throw
};

/// The monster walks to a node of the level, and spins there. The clients show its phases.
class NodeSpinSkill : public TunedSkill<NodeSpinSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

    void OnArrive();                         ///< the monster has reached its node, and the spin begins
    const LTVector* GetTargetPoint() const;  ///< the node; null once it has arrived

private:
    enum Phase : int { kWalk, kWindUp, kSpin, kRecovery, kFinished };
    void ChangePhase(Phase phase, std::uint32_t milliseconds);

    Phase m_nPhase = kFinished;
    std::uint32_t m_nPhaseStart = 0;
    std::uint32_t m_nPhaseTime = 0;
    LTVector m_vTarget;
};

template <class Info>
class NodeSpinSkillWith : public NodeSpinSkill {
public:
    using NodeSpinSkill::NodeSpinSkill;

    bool SetInfo(const SkillInfo& info) override {
        return dynamic_cast<const Info*>(&info) && NodeSpinSkill::SetInfo(info);
    }
};
using CServerSpinAttackTwohandSkill = NodeSpinSkillWith<SSpinAttackTwohandSkillInfo>;
using CServerSpinAttackOnehandSkill = NodeSpinSkillWith<SSpinAttackOnehandSkillInfo>;

/// The engineer turns to a player, then runs to where he stood. Whom he passes gets hurt once.
class ServerDashAttackSkill : public TunedSkill<DashAttackSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    static constexpr int kWindUp = 0, kDash = 1, kClosing = 2, kFinished = 3;

    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

    int GetPhase() const { return m_nPhase; }
    void SetPhase(int phase);  ///< tells the clients, and plays the phase's animation

private:
    void Aim(int animation);
    void BeginDash();
    void CheckHits();
    void ForgetVictims();

    int m_nPhase = kWindUp;
    HOBJECT m_hVictim;
    LTVector m_vTarget;  ///< where he stands, or stood last
    std::array<bool, 4> m_abHit{};
    TimeController m_DashTimer;
};
