// It claws players and placed weapons. Hit, it may leap and strike down beside somebody; so it does once when it lands
// from its first jump.
#pragma once

#include "modes/defence/monsters/big_crawler.h"
#include "modes/defence/monsters/common/avenger.h"

class SharkMerMan;

class SharkMerManController : public BigCrawlerController {
public:
    using BigCrawlerController::BigCrawlerController;
    void BuildBehaviorTree() override;
    void UpdateJump() override;
    void StartAttack(int attack) override;  ///< not during its leap

private:
    SharkMerMan& GetShark() const;
};

struct SharkMerManLife {
    // From the scripts.

    float m_fSkillStartDistance = 1000;  ///< to its target, at most
    float m_fSkillStartChance = 10;      ///< percent
    float m_fStrikeRadius = 300;
    int m_nStrikeDamage = 0;
    float m_fReadyRate = 1;  ///< of the animations
    float m_fJumpRate = 1;
    float m_fAttackRate = 1;
    float m_fStandRate = 1;

    int m_nSkillStep = 0;  ///< 0: none
    bool m_bHasLanded = false;
};

class SharkMerMan : public WithLife<Avenger, SharkMerManLife> {
public:
    SharkMerMan() { m_strTypeName = "SharkMerMan"; }
    const char* GetWeaponClass() const override { return "SharkMerManWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnUpdate(float seconds) override;
    void UpdateWallJump() override;
    void OnHit(const DamageStruct& hit, bool isTaken) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;

    bool IsInSkill() const { return m_nSkillStep != 0; }
    void OnLanded();

private:
    bool CanStartSkill();
    void StartSkill(int firstStep);
    void EnterStep(int step);
    void EndSkill();
    void Strike();
};

class SharkMerManWeapon : public ClawWeapon {
public:
    SharkMerManWeapon();
};
