// The towers of the defence maps. Whoever takes one has it for a cycle: after a second it can shoot, for some time or
// until its shots are spent; then it goes down and is free again. The object that carries it drives it.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <memory>

class CCharacter;

class DefenceTowerCycle {
public:
    explicit DefenceTowerCycle(HOBJECT tower) : m_hTower(tower) {}
    virtual ~DefenceTowerCycle() = default;

    void Init(float operatingTime);  ///< seconds, the whole cycle
    void Update(float seconds);
    void Stop();  ///< at once, without a notice to the rule
    virtual void Equip(HOBJECT rider);
    virtual void Cancel(HOBJECT sender) {}
    virtual void Sync(HCLIENT client) {}  ///< null: all
    virtual void Fire(HOBJECT sender, const LTVector& point) {}

protected:
    enum class State : std::uint8_t { Idle, Ready, Attack, Down };

    virtual void ReadTuning();
    virtual void ChangeState(State state);
    virtual void SendState(HCLIENT client) const = 0;
    virtual bool IsSpent() const { return false; }
    virtual void UpdateAttack(float seconds) {}

    static void Hit(HOBJECT attacker, HOBJECT monster, float damage);

    HOBJECT m_hTower;
    HOBJECT m_hRider;  ///< from his coming until the tower goes down
    State m_State = State::Idle;
    float m_fStateTime = 0;      ///< seconds in the state
    float m_fOperatingTime = 0;  ///< as it was given
    float m_fAttackTime = 1;
    float m_fDamage = 155;
    std::int32_t m_nMaxDamageCount = 1;  ///< monsters that a shot hits
    float m_fAttackInterval = 0.7f;
};

/// Its rider aims and shoots.
class CAI2DefenceTowerContoller : public DefenceTowerCycle {
public:
    using DefenceTowerCycle::DefenceTowerCycle;

    void Equip(HOBJECT rider) override;
    void Cancel(HOBJECT sender) override;
    void Sync(HCLIENT client) override;
    void Fire(HOBJECT sender, const LTVector& point) override;

protected:
    void ReadTuning() override;
    void ChangeState(State state) override;
    void SendState(HCLIENT client) const override;
    bool IsSpent() const override { return m_nShotsLeft <= 0; }

    float m_fBlastRadius = 0;  ///< around the point at which he aims

private:
    float GetFireInterval() const { return m_fAttackInterval - 0.5f; }  ///< his client waits for the whole one
    void SendEquipAck(HCLIENT client) const;
    void HitAround(const LTVector& point) const;

    float m_fLeftRightLimit = 1.5707964f;  ///< radians
    float m_fTopDownLimit = 0.31415927f;
    std::int32_t m_nShotCount = 10;
    std::int32_t m_nShotsLeft = 10;
    float m_fLastShot = 0;  ///< seconds of the attack
};

/// That of the Shipyard map's core, of the kind that the scripts choose, ready for use.
std::unique_ptr<DefenceTowerCycle> MakeCoreTower(HOBJECT core);
