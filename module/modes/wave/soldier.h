// The computer-controlled soldiers of the Wave mode.
#pragma once

#include "ai/path_util.h"
#include "ai/server_object_base.h"
#include "ai/timed_speed.h"
#include "modes/wave/squad_command.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class AIAttackPoint;
class AIObjectController;
class AIServerObjectManager;
class WaveSquadAI;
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

/// Kinds of their states, for AIObjectController::ChangeState.
enum WaveAIStateKind : int {
    kWaveStateDefault = 6,
    kWaveStateSittingFiring = 7,
    kWaveStateFormation = 9,
    kWaveStateMove = 10,
    kWaveStateMoveToward = 11,
    kWaveStateNormalMove = 12,
    kWaveStateStandAttack = 13,
    kWaveStateSittingMove = 14,
    kWaveStateSmartMove = 15,
    kWaveStateCoverMove = 16,
    kWaveStateCoverAttack = 17,
    kWaveStateLastStand = 18,
    kWaveStateStun = 19,
    kWaveStateProneAttack = 20,
};

/// What clients show a soldier do.
enum WaveAIAction : std::uint8_t {
    kWaveActionNormal = 0,
    kWaveActionStand = 1,
    kWaveActionSliding = 2,
    kWaveActionFiring = 3,
    kWaveActionCoverMove = 4,
    kWaveActionCoverLeft = 5,
    kWaveActionCoverRight = 6,
    kWaveActionLastStand = 7,
    kWaveActionProne = 8,
};

/// Its states (ai_states.h) decide, and this object can do what they ask for.
class AIServerObject_Wave : public AIServerObjectBase, public WaveSquadCommand {
public:
    AIServerObject_Wave();
    ~AIServerObject_Wave() override;

    // --- Life: soldier.cpp

    void InitialUpdate(void* data, float value, bool aiObject) override;
    void Update() override;
    bool PlayAnimation(int animation, std::uint8_t tracker, bool looping, float rate) override;
    void ReleaseParts() override;
    void ResetForReuse() override { Reset(); }
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    virtual void Reset();
    virtual void SpawnAt(int spawnNumber);  ///< number of a Wave_AIRespawnPoint

    // The set-up of a new soldier, in this order; then SetOwnerManager and SpawnAt. Bodies: soldier_setup.cpp

    void SetCreateData(const AICreateRecordPtr& row);
    void SetTeamFromRecord(const CWaveAIControlTable::TableData& row);
    void SetGrowthGrade(int grade) { m_nGrowthGrade = grade; }  ///< 2: super soldier
    void ApplyTeamGrowth();

    void SetOwnerManager(AIServerObjectManager* manager) { m_pOwnerManager = manager; }
    virtual bool SetAttackData(int tableIndex);  ///< a row in host table 29; false when there is none
    int ApplyWeaponClassMultiplier(std::uint16_t weaponId, int amount) const;
    void ScaleMaxHealth(int maxHealth);  ///< it keeps the part of its health that it has
    void SetMaxHealth(int maxHealth);

    // --- Squad and target: soldier_squad.cpp

    void OnCommand(int command, MessageReader message) override;
    WaveSquadAI* GetSquad() const;  ///< null for none
    void SetSquad(const WaveSquadAI* squad, int slot);
    void ClearSquad();
    void TellSquad(int notice);                        ///< with the soldier as its field
    virtual void SetTarget(int type, HOBJECT target);  ///< kTargetOther: none
    void ClearTargetIfHandle(HOBJECT target);
    void ClearSubTargetIfHandle(HOBJECT target);
    void ClearTargetIfInvalid();
    void OnTurretDestroyed(HOBJECT tower);
    int GetStateKind() const;                      ///< kAIStateNone without a controller
    AIAttackPoint* GetAttackPoint() const;         ///< the one it holds; null for none
    bool CheckCoverPoint(const LTVector& centre);  ///< takes a free attack point near that place
    void ReleaseAttackPoint();

    // --- What the clients hear: soldier_notices.cpp

    void FillAdd(GAMEPROTO_SC_WAVE_AI_ADD& message) const;
    void SendForcePosition(HCLIENT client);
    void SendStun();
    void SendAttackEnd();
    void SendChangeState(std::uint8_t action);  ///< a WaveAIAction; only when it is a new one
    void SendRotation(const LTVector& direction);
    virtual void SendStoppedPosition();
    virtual void SendMovingPosition();
    virtual void SendPositionVelocity(const LTVector& position, const LTVector& velocity);
    void SendDebugPath(std::uint32_t color);

    // --- Movement: soldier_movement.cpp; paths: soldier_path.cpp

    float GetMoveSpeed();
    void SetTimedSpeedFactor(float seconds, float factor) override { m_TimedSpeed.Start(seconds, factor); }
    virtual void UpdateMovement();
    virtual bool StepPath(bool& reached, LTVector& reachedPoint);  ///< whether it keeps moving
    virtual bool ResumePath();
    void StopMoving();
    void SetVelocityToward(const LTVector& point, float speed);
    LTVector GetNextPosition();
    LTVector PredictPosition(const LTVector& from, const LTVector& velocity) const;
    bool WillReachPoint(const LTVector& point);  ///< with the next step
    LTVector SnapToGround(const LTVector& point) const;
    AIServerObjectBase* FindBlockingAIObject(const LTVector& from, const LTVector& to, LTVector& position) override;

    /// A path from where it stands. Without one it may be dead afterwards: nobody gets out of a closed polygon.
    virtual bool BuildPath(const LTVector& destination);
    void ClearPath();
    const LTVector* GetCurrentPathPoint();  ///< null at the end
    bool IsReachable(const LTVector& from, const LTVector& to, bool check) override;
    struct PathLength {
        float length = 0;
        bool reachesGoal = false;
        bool metBlockedPolygon = false;
    };
    std::optional<PathLength> GetPathLength(const LTVector& destination) const;
    bool IsGoalReached() const;  ///< by the last path that was asked for

    // --- Line of fire and shots: soldier_attack.cpp

    /// What a shot meets first.
    struct AttackHit {
        enum Kind : int { kNothing = 0, kPlayer = 1, kStructure = 2, kSoldier = 3 };
        HOBJECT object;
        LTVector point;
        Kind kind = kNothing;
    };
    struct AttackLine {
        LTVector from, to;
        float distance = 0;  ///< to the target
    };
    virtual void StandAttack(HOBJECT target);
    virtual bool GetAttackRangePos(HOBJECT target, const float* range, const float* maximumAngle, AttackHit& hit);
    virtual std::optional<AttackLine> GetAttackLine(HOBJECT target, const float* range) const;
    virtual bool IsInAttackRange() const;
    bool CheckAttackWallShot(HOBJECT target) const;  ///< something stands before it
    LTVector GetAimPoint();                          ///< where others aim

    // --- Damage and death: soldier_damage.cpp

    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void ApplyHitSlow(const DamageStruct& hit) override;
    virtual void OnKilled(CCharacter* killer, const DeathBlow& blow);  ///< the killer may be null
    void SelfKill();
    void UpdateSelfKillCheck();

    // ======== Members ========

    int m_nTeam = 0;
    int m_nGrowthGrade = 0;
    bool m_bCountPlayerKills = false;
    AIServerObjectManager* m_pOwnerManager = nullptr;
    std::unique_ptr<AIObjectController> m_pController;  ///< null before InitialUpdate and after ReleaseParts
    AIObjectPathUtil m_PathUtil;
    int m_nCreateValue = 0;                    ///< number of its respawn point
    std::array<float, 6> m_afDamageByClass{};  ///< by class of the weapon that hits it
    std::uint32_t m_nSpawnTime = 0;            ///< clock, ms
    std::string m_strExceptVolume;             ///< whose enemies it leaves alone; set with m_strMidAttackVolume

    enum Timer : std::size_t {
        kPathTimer,   ///< until it may look for a new path
        kFireTimer,   ///< until the next shot
        kThinkTimer,  ///< until the next step of its state
        kSlowTimer,
        kStuckTimer,
        kRampTimer,
        kSelfKillTimer,
        kTimers
    };
    std::array<TimeController, kTimers> m_aTimers;
    int m_nThinkInterval = 1000;  ///< ms

    // Squad and targets.
    HOBJECT m_hSquad;
    int m_nSquadSlot = 0;
    HOBJECT m_hAttackPoint;
    AITargetRecord m_SubTarget;

    // Movement. Its speed is CCharacter::m_fMoveSpeed times a rate that the states choose.
    float m_fMoveSpeedRate = 1;
    float m_fBaseMoveSpeedRate = 1;  ///< script value "MoveSpeed"
    bool m_bMoving = false;          ///< follows a path to the place where its state wants it
    bool m_bPathRequested = false;   ///< the last path to its target was found
    bool m_bMoveLocked = false;
    std::vector<LTVector> m_vecPath;  ///< from its start on
    int m_nPathIndex = 0;             ///< the point that it walks to
    LTVector m_vPathEnd;
    unsigned m_nNavSlot = 0;
    LTVector m_vVelocity;
    LTVector m_vMoveDir;
    bool m_bOnLink = false;         ///< the last point of its path lies off the mesh
    bool m_bDetourPending = false;  ///< something stands in its way; goes past it with the next step
    LTVector m_vDetourPoint;
    bool m_bStuckCheck = false;
    LTVector m_vStuckCheckPos;

    // Speed: it starts slowly, and hits slow it down.
    bool m_bStartRamp = true;
    bool m_bRampActive = false;
    float m_fRampFactor = 0.5f;
    bool m_bSlowed = false;
    float m_fSlowFactor = 1;
    int m_nSlowAccum = 0;  ///< 0 to 100
    TimedSpeed m_TimedSpeed;

    // Attack. Ranges in cm.
    bool m_bCanAttack = false;
    bool m_bMoveAndFire = false;
    int m_nRangeMode = 0;  ///< 1: m_nRangeValue counts in place of m_fStateRange
    int m_nRangeValue = 0;
    float m_fChaseRange = 300;
    float m_fStateRange = 1000;
    float m_fAttackRange = 300;    ///< nearer it needn't go
    bool m_bInChaseRange = false;  ///< it may attack
    bool m_bInAttackRange = false;
    bool m_bUseFarRange = false;    ///< it may shoot on its way
    bool m_bLineClear = false;      ///< at its last shot
    bool m_bCloseToTarget = false;  ///< the same
    int m_nShots = 0;               ///< since the last reload
    int m_nFireIntervalMin = 2000;  ///< ms, like the next one
    int m_nFireIntervalMax = 3000;
    LTVector m_vAimDirection;

    // What the clients know.
    LTVector m_vSentPosition;
    LTVector m_vSentVelocity;
    std::uint8_t m_nSentAction = kWaveActionNormal;
    bool m_bSkipPosition = false;  ///< every second one is enough
    bool m_bStopSent = false;
};

/// In ai/: one soldier from the pool, waiting for its announcement. Null when there is none to have.
AIServerObject_Wave* WaveCreateAIObject(const CWaveAIControlTable::TableData& row, int pattern, int member,
                                        bool countPlayerKills);

bool IsWaveTeamSuper(int team);  ///< super soldiers come in its squads

/// Whether it is one that fights on that team's side. False for all other objects.
bool IsWaveSoldierOfTeam(const AIServerObjectBase& object, std::uint8_t team);
