// A giant. Badly hurt, it howls for a while and then rages: fast, hard, and with its heaviest blow only.
#pragma once

#include "modes/defence/monsters/common/avenger.h"
#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/monsters/common/hunter.h"

class Disaster;

class DisasterController : public HunterController {
public:
    using HunterController::HunterController;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
    bool HasAttackTarget() override { return IsTargetPlayerOrWeapon(); }
    void StartDisasterAttack(int attack);

protected:
    void AddFight(MonsterTree& tree) override;

private:
    Disaster& GetDisaster() const;
};

struct DisasterLife {
    enum class Berserk { Normal, Howling, Raging, Spent };

    // From the scripts.

    float m_fActiveBerserkHPRate = 0.5f;  ///< share of its health at which it begins
    float m_fHowlingTime = 1;             ///< seconds
    float m_fBerserkTime = 1;             ///< seconds; 0: until it dies
    float m_fBerserkSpeed = 1000;
    float m_fBerserkDefense = 0.5f;  ///< what it takes of the damage

    Berserk m_eBerserk = Berserk::Normal;
    float m_fBerserkTimeLeft = 0;
    float m_fUsualSpeed = 0;
};

class Disaster : public WithLife<Avenger, DisasterLife> {
public:
    Disaster();
    const char* GetWeaponClass() const override { return "DisasterWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnUpdate(float seconds) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;

    bool IsHowling() const { return m_eBerserk == Berserk::Howling; }
    bool IsBerserk() const { return m_eBerserk == Berserk::Raging; }

protected:
    virtual void EndBerserk();

private:
    void StartBerserk();
    void EnterBerserk();
};

class DisasterWeapon : public ClawWeapon {
public:
    DisasterWeapon();
};
