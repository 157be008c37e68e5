// What a mutant can do from the second level on, if he keeps still: heal, and see warm bodies.
#pragma once

#include "engine/types.h"

class CCharacter;

namespace Nano {

class Ability {
public:
    void Update(CCharacter& owner, float seconds);
    void Reset(CCharacter& owner);

protected:
    ~Ability() = default;
    virtual void OnMoved(CCharacter& owner) = 0;
    virtual void OnStill(CCharacter& owner, float seconds) = 0;
    virtual void Restart() = 0;

    float m_fTimer = 0;

private:
    LTVector m_vLastPosition;
};

class NanoHpRegeneration : public Ability {
public:
    explicit NanoHpRegeneration(CCharacter& owner);
    void Interrupt(CCharacter& owner);  ///< he is hit

private:
    enum class State { Waiting, Regenerating, Full };

    void OnMoved(CCharacter& owner) override;
    void OnStill(CCharacter& owner, float seconds) override;
    void Restart() override;
    void Tick(CCharacter& owner);

    State m_nState = State::Waiting;
    float m_fWaitReduction = 0;  ///< seconds, by the weapon in his hand
};

class NanoThermalVison : public Ability {
public:
    explicit NanoThermalVison(CCharacter& owner);

private:
    void OnMoved(CCharacter& owner) override;
    void OnStill(CCharacter& owner, float seconds) override;
    void Restart() override;
    void Switch(CCharacter& owner, bool on);

    bool m_bOn = false;
};

/// A mutant has both or none.
struct NanoAbilities {
    explicit NanoAbilities(CCharacter& owner) : m_Regeneration(owner), m_ThermalVision(owner) {}

    NanoHpRegeneration m_Regeneration;
    NanoThermalVison m_ThermalVision;
};

}  // namespace Nano
