// Skills that tell their monster where to go, or wait until it has got there.
#pragma once

#include "ai/skills/server_skill.h"

#include <array>

class CCharacter;

/// The boss flies along a line, takes the first player with him whom he meets, and lets him go high above the level.
class ServerGrabSkill : public TunedSkill<GrabSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;
    void GiveBack() override;
    void OnOwnerDeath() override { End(); }

    int GetCaughtSlot() const;  ///< of the player it holds; -1 for none
    int GetState() const { return m_nState; }
    LTVector NextPoint();  ///< where the boss flies next
    void BeginThrow();     ///< the boss has reached the place

private:
    enum State { kIdle, kWindUp, kLineShown, kSweep, kCarry, kToThrow, kThrow, kLanded, kRelease };

    CCharacter* FindCaught() const;  ///< null when he is dead or gone
    void Enter(State state);
    void SendPhase() const;
    bool ChooseLine();
    void FlyTo(const LTVector& point);  ///< without a way there it ends
    void TryToCatch();
    void Catch(CCharacter& character);
    void Carry();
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

class CServerSpinAttackTwohandSkill : public TunedSkill<SSpinAttackTwohandSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    void OnArrive();                         ///< the monster has reached its node
    const LTVector* GetTargetPoint() const;  ///< the node; null once it has arrived
    void Finish();                           ///< its last phase begins
};

class CServerSpinAttackOnehandSkill : public TunedSkill<SSpinAttackOnehandSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    void OnArrive();
    const LTVector* GetTargetPoint() const;
    void Finish();
};

class ServerDashAttackSkill : public TunedSkill<DashAttackSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    static constexpr int kDash = 1, kClosing = 2;

    int GetPhase() const;
    void SetPhase(int phase);  ///< tells the clients, and plays the phase's animation
};
