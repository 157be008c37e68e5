// Targets to shoot at. The current mission counts the hits.
#pragma once

#include "modes/kings/objects/object_base.h"
#include "shell/timers.h"

#include <cstdint>

class KingsTarget : public CKingsServerObjectBase {
public:
    bool IsHurtBy(HOBJECT attacker) const override { return CanBeHit(); }
    void Reset() override { m_bActive = false; }

protected:
    virtual bool CanBeHit() const { return m_bActive; }
    virtual void FallDown(HOBJECT shooter) = 0;
    void OnHit(HOBJECT attacker, const DamageStruct& hit) override;
    void Appear(const LTVector& position);  ///< from now on it is active, and as large as its kind
    void SendState(MessageNumber number, bool isUp, HOBJECT shooter) const;  ///< null: it stands up by itself

    bool m_bActive = false;
};

/// Stands up again some time after a hit, or moves straight on until its time is over.
class CKingsServerObjectFixedTarget : public KingsTarget {
public:
    void InitTarget(const LTVector& position, const LTRotation& rotation, int respawnMin, int respawnMax);  ///< s
    /// `direction` has unit length.
    void StartMove(const LTVector& direction, float distance, float seconds);
    void SetIgnoreHits(bool ignore) { m_bIgnoresHits = ignore; }
    void OnAnnounced(HCLIENT client) override;

private:
    void OnUpdate() override;
    bool CanBeHit() const override { return m_bActive && m_bUp && !m_bIgnoresHits; }
    void FallDown(HOBJECT shooter) override;
    void Move();
    void PlayTargetAnimation() const;

    int m_nRespawnMin = 0;  // seconds
    int m_nRespawnMax = 0;
    bool m_bUp = false;
    bool m_bIgnoresHits = false;
    TimeController m_RespawnTimer;

    bool m_bMoving = false;
    LTVector m_vVelocity;
    float m_fMoveTime = 0;           // seconds
    std::uint32_t m_nMoveStart = 0;  // clock, ms
};

/// Flies for five seconds: up, and down again.
class CKingsServerObjectFloatTarget : public KingsTarget {
public:
    struct Flight {
        LTVector m_vStart;
        LTVector m_vAim;
        int m_nPower = 0;   ///< speed upwards
        int m_nSpread = 0;  ///< degrees off the way to the aim
        float m_fVelocityRatio = 1;
    };

    void InitFloatTarget(const Flight& flight);
    void OnAnnounced(HCLIENT client) override;

private:
    void OnUpdate() override;
    void FallDown(HOBJECT shooter) override;
    void Hide();

    Flight m_Flight;
    TimeController m_Life;
};
