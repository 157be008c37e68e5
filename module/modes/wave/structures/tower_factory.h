// What a level designer places for a tower: it builds the tower on the ground below itself, once.
#pragma once

#include "modes/wave/structures/wave_object.h"

#include <string>

/// How strong a tower is.
struct TowerTuning {
    float m_fAttackRange = 3300.0f;     ///< cm
    float m_fDamage = 320.0f;           ///< of a shot at a player
    float m_fAIDamage = 130.0f;         ///< at a soldier
    float m_fAttackInterval = 1500.0f;  ///< ms
    float m_fHealth = 275000.0f;
    float m_fRecovery = 15.0f;  ///< health a second, for the players of its team near it
};

/// Rows of the host's table of towers.
enum class TowerGroup { Tower, ArmouredCar, BaseCamp };

/// What the table says about the current map; false when it says nothing.
bool ReadTowerTuning(TowerGroup group, TowerTuning& tuning);

class WaveTowerFactory : public WaveObject {
public:
    void OnTowerDestroyed() { m_hTower = {}; }

    TowerTuning m_Tuning;
    std::int32_t m_nTowerTeam = 0;  ///< its own is none
    HOBJECT m_hTower;               ///< null once it is destroyed

protected:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

private:
    void SpawnTower();

    int m_nTowerGroup = -1;  ///< in kTowerGroups
    std::string m_MapKind;
    std::string m_TurretVolume;
    std::string m_CreepVolume;
};
