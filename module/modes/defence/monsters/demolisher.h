// A heavy one. It goes for placed weapons first, and some hits harden it for a while.
#pragma once

#include "ai/life.h"
#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/monsters/common/hunter.h"
#include "modes/defence/server_object.h"

#include <array>

/// It doesn't look far up or down.
class DemolisherController : public HunterController {
public:
    using HunterController::HunterController;
    bool SetTarget(HOBJECT target, int kinds) override;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
};

struct DemolisherLife {
    // From the scripts.

    float m_fSkillActiveRate = 0;  ///< percent of the hits that it survives
    float m_fSkillActiveTime = 0;  ///< seconds
    float m_fSkillDefenseRate = 0;
    float m_fSkillSpeedRate = 0;

    bool m_bSkillActive = false;
    float m_fSkillTimeLeft = 0;
    float m_fUsualSpeed = 0;
    float m_fUsualDamageScale = 1;
};

class Demolisher : public WithLife<AI2ServerObject, DemolisherLife> {
public:
    Demolisher();
    const char* GetWeaponClass() const override { return "DemolisherWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnUpdate(float seconds) override;
    void OnHit(const DamageStruct& hit, bool isTaken) override;
    HOBJECT ResolveTarget(HOBJECT attacker, const DamageStruct& hit) override;

protected:
    /// "Demolisher_SkillActiveRate" and so on. What is missing stays as it is.
    void ReadSkillValues(const std::string& kind);

private:
    void StartSkill();
    void EndSkill();
};

/// Its blows hurt players in another way than placed weapons.
class DemolisherWeapon : public ClawWeapon {
public:
    explicit DemolisherWeapon(const char* kind = "Demolisher");  ///< in front of its script values
    int GetBlowDamage(HOBJECT target) const override;

protected:
    void ReadDamages(const std::string& kind) override;

private:
    std::array<int, 2> m_anPlayerDamage{};  ///< by attack. `m_FireDamageAmount` is for placed weapons
};
