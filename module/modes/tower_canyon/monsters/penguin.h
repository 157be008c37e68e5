// The penguin that players protect in the tower's bonus stage. It runs along ways that the scripts name.
#pragma once

#include "modes/tower_canyon/server_object.h"

struct PenguinLife {
    bool m_bKillable = false;  ///< by anybody: the bonus stage ends it
};

class Penguin : public WithLife<AI3ServerObject, PenguinLife> {
public:
    Penguin();
    std::unique_ptr<AIObjectController> CreateController() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;

    void StopRunning();  ///< for good
};
