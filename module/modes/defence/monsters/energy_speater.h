// It lobs balls of energy from afar, and goes for the first player who hurts it until he is gone.
#pragma once

#include "ai/life.h"
#include "ai/scripted/projectile.h"
#include "modes/defence/controller.h"
#include "modes/defence/server_object.h"
#include "modes/defence/weapon.h"

class MonsterTree;

struct EnergySpeaterMind {
    bool m_bLocked = false;  ///< its target has hurt it: no other one counts
};

class EnergySpeaterController : public WithLife<AI2ObjectController, EnergySpeaterMind> {
public:
    using WithLife::WithLife;
    void BuildBehaviorTree() override;
    void OnTreeBuilt() override { CreateSideStep("Speater"); }
    void ClearTarget() override;
    bool SetTarget(HOBJECT target, int kinds) override;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
    bool HasAttackTarget() override { return !IsBusy() && IsTargetPlayerOrWeapon(); }
    void AddDamage(HOBJECT attacker, int amount) override;

protected:
    void AddBranches(MonsterTree& tree);
};

/// It has no script values of its own: the map's script says how strong it is, and may change its speed.
class EnergySpeater : public AI2ServerObject {
public:
    EnergySpeater() { m_strTypeName = "EnergySpeater"; }
    const char* GetWeaponClass() const override { return "EnergySpeaterGun"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnUpdate(float seconds) override;
    void OnHit(const DamageStruct& hit, bool isTaken) override;
    void StopMoving() override;  ///< not while it attacks
};

class EnergySpeaterGun : public AI2Weapon {
public:
    void LoadTuning() override;
    void RequestStop() override;
    bool IsStriking() const override;
    void HandleFireType2() override;
    virtual const char* GetProjectileClass() const { return "EnergySpeaterProjectile"; }

    float m_fProjectileAngle = 0;  ///< degrees
    float m_fProjectileDamage = 0;
    float m_fProjectileRange = 0;  ///< metres around where it lands
    float m_fProjectileSpeed = 0;  ///< metres a second

protected:
    /// "Speater_Weapon_Range" and so on. What is missing stays as it is, only the range is 0 then.
    void ReadGunValues(const std::string& kind);
    virtual void LaunchProjectile();  ///< some time after the attack has begun
    void Throw(const LTVector& goal);
};

class EnergySpeaterProjectile : public Wind_Projectile {
public:
    EnergySpeaterProjectile();
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void DamageTarget(HOBJECT object) override;

private:
    int m_nShooter = -1;  ///< AI index: the monster may be another one by then
};
