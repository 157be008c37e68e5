// Towers in which players ride.
#pragma once

#include "engine/object.h"
#include "world/volume.h"

/// Nobody can enter one.
class AIRideTower : public BaseClass {
public:
    static constexpr int kRidden = 4;
    static constexpr float kFullHealth = 100;

    AIRideTower();
    ~AIRideTower() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    int m_nState = 0;
    float m_fHealth = kFullHealth;
    int m_nPlayer = -1;  ///< slot of who rides it
};

class AIRideTowerArea : public WaveVolume {};

// Of the level's towers. Null for none.
AIRideTower* FindRideTower(HOBJECT object);
AIRideTower* FindRideTowerOf(int slot);

void ChargeIdleRideTowers();           ///< makes those whole that nobody rides
void DamageAllRideTowers(int amount);  ///< without an attacker
