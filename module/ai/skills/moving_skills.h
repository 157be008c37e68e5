// Skills that move their monster, as far as its steps depend on how they stand.
#pragma once

#include "ai/skills/skill.h"

/// It flies to a player, carries him off and throws him down.
class ServerGrabSkill : public Skill {
public:
    int GetState() const;       ///< 0 to 8; from 5 on it holds somebody
    int GetCaughtSlot() const;  ///< -1 for none
};

class ServerDashAttackSkill : public Skill {
public:
    static constexpr int kDash = 1, kClosing = 2;

    int GetPhase() const;
    void SetPhase(int phase);  ///< tells the clients, and plays the phase's animation
};
