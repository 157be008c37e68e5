// Skills that tell their monster where to go, or wait until it has got there.
#pragma once

#include "ai/skills/skill.h"

class AIServerObject;

class ServerGrabSkill : public Skill {
public:
    int GetCaughtSlot() const;  ///< of the player it holds; -1 for none
    int GetState() const;       ///< 0 to 8
    LTVector NextPoint();       ///< where the boss flies next
    void BeginThrow();          ///< the boss has reached the place
};

class CServerSpinAttackTwohandSkill : public Skill {
public:
    void OnArrive();                         ///< the monster has reached its node
    const LTVector* GetTargetPoint() const;  ///< the node; null once it has arrived
    void Finish();                           ///< its last phase begins
};

class CServerSpinAttackOnehandSkill : public Skill {
public:
    void OnArrive();
    const LTVector* GetTargetPoint() const;
    void Finish();
};

class ServerDashAttackSkill : public Skill {
public:
    static constexpr int kDash = 1, kClosing = 2;

    int GetPhase() const;
    void SetPhase(int phase);  ///< tells the clients, and plays the phase's animation
};

class ServerAIDestructSkill : public Skill {
public:
    bool DeathBlast(AIServerObject* monster);  ///< when the dead monster's last animation is over
};
