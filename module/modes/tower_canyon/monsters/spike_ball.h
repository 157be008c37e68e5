// Rolls over the floor until it meets somebody, is shot to pieces or gets too far away. Then it bursts, and its spikes
// hurt whoever stands there.
#pragma once

#include "ai/scripted/projectile.h"
#include "rules/participants.h"

#include <array>
#include <string>

/// `ObjectCreateInfo::userData` of a ball.
struct SpikeBallThrow {
    HOBJECT owner;
    LTVector direction;  ///< of length 1, level
    int bonus = 0;       ///< on all its damage
    std::string scriptClass;
};

class SpikeBall_Projectile : public ThrownThing {
public:
    void Burst();
    void Remove() override;
    bool IsHurtBy(HOBJECT attacker) const override { return true; }

protected:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;
    void OnUpdate() override;
    void OnHit(HOBJECT attacker, const DamageStruct& hit) override;

private:
    void LoadValues();
    bool IsOutsideArena() const;
    bool HasMetPlayer() const;
    void SendCreateMessage() const;
    void UpdateSpikes();
    template <class Fits>
    void Hurt(float damage, Fits fits) const;

    SpikeBallThrow m_Throw;
    LTVector m_vStart;
    LTVector m_vPosition;
    float m_fClock = 0;  ///< seconds since it was thrown, then since it has burst
    bool m_bBurst = false;
    std::array<float, kMaxPlayers> m_SpikeHits{};  ///< by slot, on that clock

    float m_fSpeed = 0;
    int m_nHealth = 0;
    float m_fHitRange = 0;
    float m_fBurstRange = 0;
    float m_fBurstDamage = 0;
    int m_nSpikeCount = 0;
    float m_fSpikeTime = 0;
    float m_fSpikeRange = 0;
    int m_nSpikeDamage = 0;
};
