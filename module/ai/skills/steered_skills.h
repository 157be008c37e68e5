// Skills that tell their monster where to go, or wait until it has got there.
#pragma once

#include "ai/skills/server_skill.h"

class ServerGrabSkill : public TunedSkill<GrabSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    int GetCaughtSlot() const;  ///< of the player it holds; -1 for none
    int GetState() const;       ///< 0 to 8
    LTVector NextPoint();       ///< where the boss flies next
    void BeginThrow();          ///< the boss has reached the place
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
