// It hunts whoever has hurt it most, roars to call cocoons, dashes, and lets small ones out when a lightning rod hits
// it. Who has fled upstairs gets crawlers thrown after him. Its second phase begins at half its health, with a roar.
#pragma once

#include "ai/scripted/projectile.h"
#include "modes/defence/controller.h"
#include "modes/defence/monsters/common/avenger.h"
#include "modes/defence/monsters/common/claw_weapon.h"
#include "modes/defence/monsters/energy_speater.h"
#include "shell/timers.h"

struct MotherCrawlerLife {
    enum Pursuit { kOnHisFloor, kGoesBelow, kWaitsBelow };  ///< below: to the stairs of who is above

    bool m_bWarned = false;
    bool m_bAggroClockRuns = true;
    Pursuit m_ePursuit = kOnHisFloor;
    int m_nChildDamage = 0;  ///< since the last small ones
    float m_fAggroTime = 0;  ///< seconds, like the next one
    float m_fBombardmentTime = 0;
    TimeController m_RoarTimer;
    TimeController m_DashTimer;
    TimeController m_FirstBombardment;
};

class MotherCrawler : public WithLife<Avenger, MotherCrawlerLife> {
public:
    MotherCrawler();
    const char* GetWeaponClass() const override { return "MotherCrawlerWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnUpdate(float seconds) override;
    float GetMoveSpeed() override;
    bool FollowPath(const LTVector& target, bool* reachesTarget = nullptr) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnHit(const DamageStruct& hit, bool isTaken) override;
    void OnPhaseReset() override;
    void OnPhaseChanged(int previous, int current) override;
    void DieAtFinish() override {}  ///< the core isn't what it wants

    bool IsInSecondPhase() const { return m_nPhase >= 2; }
    bool IsRoaring() const { return m_RoarTimer.IsRunning(); }
    bool IsDashing() const { return m_DashTimer.IsRunning(); }
    void Roar();
    void StartDash();

private:
    void SendWarning(int skill) const;
    void UpdateSkills();
    void UpdateAggro(float seconds);
    void UpdatePursuit(float seconds);
    void OnChildDamage(int amount);
    void Throw(const char* projectileClass, const LTVector& from, const LTVector& aside, float angle, float speed,
               float damage, float radius);

    // Of the scripts. Times in seconds, speeds in cm a second.

    int m_nChildDamageLimit = 0, m_nCocoons = 0;
    float m_fDashTime = 0, m_fDashRate = 1;
    float m_fAggroCheckTime = 0;
    float m_fChildSpeed[2] = {};
    float m_fBombardmentInterval = 0, m_fBombSpeed = 0, m_fBombDamage = 0, m_fBombRadius = 0;
};

class MotherCrawlerController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
    bool HasAttackTarget() override { return !IsBusy() && IsTargetPlayerOrWeapon(); }
    void SetTargetCharacter(CCharacter* character) override;  ///< null: the nearest player

private:
    bool HasLiveTarget();
};

class MotherCrawlerWeapon : public ClawWeapon {
public:
    MotherCrawlerWeapon();
};

/// A small one hatches where it lands.
class MotherCrawlerChildProjectile : public Wind_Projectile {
public:
    MotherCrawlerChildProjectile();
    void Arrive() override;
    void DamageTarget(HOBJECT object) override {}
};

/// It bursts, and three crawlers go for the player upstairs.
class MotherCrawlerUpFloorProjectile : public EnergySpeaterProjectile {
public:
    MotherCrawlerUpFloorProjectile();
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void Arrive() override;

private:
    HOBJECT m_hPrey;
};
