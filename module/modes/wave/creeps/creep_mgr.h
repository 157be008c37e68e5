// Owns the creeps of a Wave match, and sends new ones when all are gone.
#pragma once

#include "engine/types.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class CCharacter;
class CCReepVolume;
class WaveCreep;
class WaveTurret;

/// Parameters of the buff that a creep gives a team's soldiers (kBuffTeamStatusAI).
struct WaveTeamBuffParameters {
    std::int32_t m_nTeam = -1;
    float m_fDamageRate = 0;
    float m_fHPRate = 0;
    LTVector m_vPosition;                 ///< of the creep's volume
    const WaveCreep* m_pCreep = nullptr;  ///< for OnBuffEndScore; it may be gone by then
};

class WaveCreepMgr {
public:
    static WaveCreepMgr& GetInstance();

    WaveCreepMgr();
    ~WaveCreepMgr();

    // The course of a match.

    void Reset();          ///< before a world starts: its volumes enter by themselves
    void ReleaseCreeps();  ///< the volumes stay
    void StartCreeps();
    void Update(float seconds);

    // What happens in the level.

    void RegisterVolume(CCReepVolume* volume);
    void OnVolumeEnter(CCReepVolume* volume, CCharacter* character);  ///< either may be null
    void OnVolumeLeave(CCReepVolume* volume, CCharacter* character);
    void OnTowerDestroyed(const WaveTurret& tower);
    void SetTowerLost(int tier);
    bool IsTierLost(int tier) const;  ///< since the start of the match

    void OnClientLogIn(HCLIENT client);
    void OnClientLogOut(CCharacter* character);

    // Ends of what a creep gives.

    void OnMortarEndScore();                      ///< a mortar has fired all that it had
    void OnBuffEndScore(const WaveCreep* creep);  ///< from the team's buff; only compared
    void ShortenResetWaits();                     ///< the next ones come soon

private:
    /// The place of the highest tower that a team has lost since the last creeps came.
    struct TowerRecord {
        int m_nTeam = 0;
        int m_nTier = 0;
        HOBJECT m_hVolume;
    };

    void MakeCreeps();
    std::vector<HOBJECT> ShuffleCandidates();  ///< volumes, in the order in which creeps come to them
    WaveCreep* FindScoring(int kind) const;    ///< the first one that a team has won; null for none

    bool m_bFirstBatch = true;
    std::vector<HOBJECT> m_Volumes;
    std::vector<std::shared_ptr<WaveCreep>> m_Creeps;
    std::vector<int> m_Kinds;  ///< for volumes that take any
    std::array<bool, 2> m_bTierLost{};
    std::vector<TowerRecord> m_TowerRecords;
};
