// What a tower does by itself: it looks for enemies, turns towards one and shoots. What it does when: tower_states.h
#pragma once

#include "engine/types.h"

#include <array>
#include <cstdint>
#include <memory>

class CCharacter;
class TowerState;
class Wave_Tower;
struct DamageStruct;

/// As clients know them.
enum class TowerPhase : std::uint8_t { Idle = 1, Ready, Attack, Down };

class TowerContoller {
public:
    enum TargetReason { kNoReason, kInRange, kMostDamage, kAttacksAlly };

    explicit TowerContoller(Wave_Tower& owner);
    virtual ~TowerContoller();

    void Update();                               ///< five times a second
    void FilterDamage(DamageStruct& hit) const;  ///< what doesn't hurt now becomes 0
    void OnAllyDamaged(HOBJECT ally, HOBJECT attacker, const DamageStruct& hit);

    // For the states.

    void ChangeState(TowerPhase phase);
    void FireAtTarget();                             ///< or at what stands in the way
    bool IsAttackable(CCharacter& character) const;  ///< in range and in sight
    CCharacter* GetTarget() const;                   ///< null for none
    void SetTarget(HOBJECT target, TargetReason reason) { m_hTarget = target, m_nTargetReason = reason; }
    TargetReason GetTargetReason() const { return m_nTargetReason; }

    Wave_Tower& m_Owner;
    float m_fRange = 3300.0f;  ///< cm
    HOBJECT m_hCandidate;      ///< seen while idle: the first target of the attack

protected:
    virtual LTRotation AimRotation(const LTVector& target) const;

private:
    bool CanAttack(CCharacter& target) const;
    void CheckTarget();
    void Turn();

    std::array<std::unique_ptr<TowerState>, 4> m_States;  ///< by phase
    TowerState* m_pState = nullptr;
    HOBJECT m_hTarget;
    TargetReason m_nTargetReason = kNoReason;
};

/// For the cars, some of whose models look sideways.
class HummerTowerController : public TowerContoller {
public:
    HummerTowerController(Wave_Tower& owner, bool quarterTurn) : TowerContoller(owner), m_bQuarterTurn(quarterTurn) {}

protected:
    LTRotation AimRotation(const LTVector& target) const override;

private:
    bool m_bQuarterTurn;
};
