// The computer-controlled soldiers of the Wave mode.
#pragma once

#include "ai/server_object_base.h"

#include <cstdint>
#include <string>

class AIServerObjectManager;
struct GAMEPROTO_SC_WAVE_AI_ADD;

class CWaveAIControlTable {
public:
    /// Which soldiers come from a respawn point.
    struct TableData {
        int index = 0;
        int prototypeId = 0;  ///< row in host table 22
        int pattern = 0;      ///< row in host table 29
        int weaponId = 0;     ///< row in host table 26
        int startValue = 0;   ///< seconds until the first squad
        float respawnTime = 0;
        int team = 0;
        int groupIndex = 0;
        std::string path;  ///< the first path point
    };
};

class AIServerObject_Wave : public AIServerObjectBase {
public:
    AIServerObject_Wave();
    ~AIServerObject_Wave() override;

    virtual void SpawnAt(int spawnNumber);

    // The set-up of a new soldier, in this order; then SetOwnerManager and SpawnAt.

    void SetCreateData(const AICreateRecordPtr& row);
    void SetTeamFromRecord(const CWaveAIControlTable::TableData& row);
    void SetGrowthGrade(int grade) { m_nGrowthGrade = grade; }  ///< 2: super soldier
    void ApplyTeamGrowth();

    void SetOwnerManager(AIServerObjectManager* manager) { m_pOwnerManager = manager; }
    void FillAdd(GAMEPROTO_SC_WAVE_AI_ADD& message) const;
    void SendForcePosition(HCLIENT client);
    void UpdateSelfKillCheck();
    void OnTurretDestroyed(HOBJECT tower);

    int m_nTeam = 0;
    int m_nGrowthGrade = 0;
    bool m_bCountPlayerKills = false;
    AIServerObjectManager* m_pOwnerManager = nullptr;
};

/// In ai/: one soldier from the pool, waiting for its announcement. Null when there is none to have.
AIServerObject_Wave* WaveCreateAIObject(const CWaveAIControlTable::TableData& row, int pattern, int member,
                                        bool countPlayerKills);

bool IsWaveTeamSuper(int team);  ///< super soldiers come in its squads

/// Whether it is one that fights on that team's side. False for all other objects.
bool IsWaveSoldierOfTeam(const AIServerObjectBase& object, std::uint8_t team);
