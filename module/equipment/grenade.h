// A grenade that the server itself moves: it flies, bounces, and explodes or smokes.
#pragma once

#include "engine/object.h"
#include "shell/numbers.h"

#include <cstdint>

class CGrenade : public BaseClass {
public:
    CGrenade();
    ~CGrenade() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    void Update();
    void OnTouch(const Contact& contact);
    void Explode();

    enum class Phase { Inactive, Flying, Smoking };
    enum Kind { kPlain = 0, kFlame = 1, kSmoke = 2, kPlainToo = 4 };

    bool m_bAlive = false;
    Phase m_nPhase = Phase::Inactive;
    float m_fElapsed = 0;  ///< seconds of the phase
    HOBJECT m_hThrower;
    int m_nKind = kPlain;
    std::uint16_t m_nWeaponId = kNoWeapon;
    int m_nUpdates = 0;
    int m_nLastBounce = 0;  ///< the update of the last one: at most one for each
    bool m_bGrounded = false;

private:
    void BurnDown();
    void Smoke();
    void Hide();
};

/// What a velocity has along a normal, turned round.
LTVector ProjectOntoNormal(const LTVector& v, const LTVector& normal);
