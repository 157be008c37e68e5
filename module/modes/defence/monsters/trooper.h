// The foot soldiers of the BattleShip map. They come down on the deck, chase players and strike at them.
#pragma once

#include "modes/defence/monsters/common/avenger.h"
#include "modes/defence/monsters/common/ship_jumper.h"
#include "modes/defence/monsters/stagger.h"
#include "shell/timers.h"

/// Numbers by which clients know the skills of all troopers.
enum TrooperSkill : int {
    kAllTrooperSkills = -1,  ///< only their end
    kTrooperDash = 0,
    kTrooperForceField = 1,
    kTrooperStorm = 1,
    kTrooperStormTarget = 2,
    kTrooperStormLanding = 3,
};

struct TrooperLife {
    TimeController m_LandingWait;  ///< it stands still after a jump
};

class BattleShipTrooper : public WithLife<Avenger, TrooperLife> {
public:
    BattleShipTrooper() { m_strTypeName = "BattleShipTrooper"; }
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnUpdate(float seconds) override;
    void UpdateWallJump() override;
    void OnHit(const DamageStruct& hit, bool isTaken) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;

    virtual bool CanAct() const { return HasLanded(); }
    virtual void StartLandingWait();
    bool HasLanded() const { return !m_LandingWait.IsRunning(); }
};

class TrooperController : public ShipJumper<StaggerController> {
public:
    TrooperController(BattleShipTrooper* owner, const char* kind) : ShipJumper(owner), m_szKind(kind) {}
    void BuildBehaviorTree() override;
    void OnTreeBuilt() override { CreateSideStep(m_szKind); }

private:
    const char* m_szKind;
};

struct TrooperWeapon : StaggerWeapon {
    explicit TrooperWeapon(const char* kind) : StaggerWeapon(kind, "DamageRange") {}
};
