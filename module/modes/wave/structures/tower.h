// The towers and armoured cars that defend the two teams of a Wave match. Each is made by its factory in the level.
#pragma once

#include "modes/wave/damage_observers.h"
#include "modes/wave/structures/wave_object.h"
#include "shell/timers.h"

#include <memory>

class CCReepVolume;
class CTurretVolume;
class TowerContoller;
class WaveTowerFactory;
enum class TowerPhase : std::uint8_t;
struct TowerTraits;

class WaveTurret : public WaveObject, public DamageObserver {
public:
    LTVector GetFirePosition() const override { return GetPosition(); }
    const LTRotation& GetInitialRotation() const { return m_rInitial; }

    void SetTurretVolume(CTurretVolume& volume);
    void SetCreepVolume(CCReepVolume& volume);
    CCReepVolume* GetCreepVolume() const;  ///< null for none

    int m_nTier = -1;         ///< 1 and 2 towers, 3 armoured car
    bool m_bInSmoke = false;  ///< set and cleared by smoke volumes

protected:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnDestroyed(HOBJECT attacker, const DamageStruct& hit) override;
    WaveTowerFactory* GetFactory() const;  ///< null once it is gone
    virtual void SpawnWreck() {}

    LTRotation m_rInitial;  ///< it turns back to it when it has no target

private:
    HOBJECT m_hFactory;
    HOBJECT m_hTurretVolume;
    HOBJECT m_hCreepVolume;
};

class Wave_Tower : public WaveTurret {
public:
    Wave_Tower();
    ~Wave_Tower() override;

    LTVector GetFirePosition() const override;
    void TakeDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnDamaged(::BaseClass* victim, HOBJECT attacker, DamageStruct& hit) override;  ///< a player whom it watches
    bool IsCoolingDown() const { return !m_CoolDown.m_bDone; }
    void Fire(HOBJECT target);
    void SetTowerState(TowerPhase phase) const;  ///< tells the clients
    bool IsDestroyed() const { return m_bDestroyed; }

protected:
    virtual const TowerTraits& GetTraits() const;
    virtual std::unique_ptr<TowerContoller> CreateController();

    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnUpdate() override;
    void OnAllObjectsCreated() override;
    void OnDestroyed(HOBJECT attacker, const DamageStruct& hit) override;
    void SpawnWreck() override;

private:
    std::unique_ptr<TowerContoller> m_Controller;
    TimeController m_CoolDown;
    bool m_bDestroyed = false;
};

class Wave_OneWayTower : public Wave_Tower {
protected:
    const TowerTraits& GetTraits() const override;
};

class Wave_HummerTower : public Wave_Tower {
protected:
    const TowerTraits& GetTraits() const override;
    std::unique_ptr<TowerContoller> CreateController() override;
};

class Wave_OneWayHummerTower : public Wave_Tower {
public:
    void TakeDamage(HOBJECT attacker, DamageStruct& hit) override;

protected:
    const TowerTraits& GetTraits() const override;
    std::unique_ptr<TowerContoller> CreateController() override;
};
