// A demolisher with a jet pack, which can be shot off his back. Until then he strikes in one way only.
#pragma once

#include "modes/defence/monsters/common/ship_jumper.h"
#include "modes/defence/monsters/demolisher.h"
#include "shell/timers.h"

struct JetPackDemolisherLife {
    bool m_bPackOn = true;
    TimeController m_LandingWait;
    TimeController m_PackLost;  ///< for a moment he stands there without it
};

class JetPackDemolisher : public WithLife<AI2ServerObject, JetPackDemolisherLife> {
public:
    JetPackDemolisher();
    const char* GetWeaponClass() const override { return "JetPackDemolisherWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void AfterPostLoadTuning() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnUpdate(float seconds) override;
    void UpdateWallJump() override;
    void OnPartDestroyed(int aiIndex, int part) override;
    HOBJECT ResolveTarget(HOBJECT attacker, const DamageStruct& hit) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;

    bool IsReady() const { return !m_LandingWait.IsRunning() && !m_PackLost.IsRunning(); }
};

class JetPackDemolisherController : public ShipJumper<DemolisherController, ShipArrival::FromAir> {
public:
    using ShipJumper::ShipJumper;
    void BuildBehaviorTree() override;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
    void StartFirstAttack() override;
};
