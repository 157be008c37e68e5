// The computer-controlled soldiers of the Wave mode.
#pragma once

#include "ai/server_object_base.h"
#include "ai/timed_speed.h"
#include "modes/wave/squads/squad_command.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class AIAttackPoint;
class AIObjectController;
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

inline constexpr int kSuperSoldierGrade = 2;
inline constexpr std::uint32_t kSelfKillInterval = 1000;  ///< ms between two looks whether he has to go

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

/// Its states (soldier_states.h) decide, and this object can do what they ask for.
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
    bool Kill(int cause, BaseClass* attacker, int damageType, int weaponId) override;
    void Reset();
    void SpawnAt(int spawnNumber);  ///< number of a Wave_AIRespawnPoint

    // The set-up of a new soldier, in this order; then SpawnAt. Bodies: soldier_setup.cpp

    void SetCreateData(const AICreateRecordPtr& row);
    void SetTeamFromRecord(const CWaveAIControlTable::TableData& row);
    void SetGrowthGrade(int grade) { m_nGrowthGrade = grade; }  ///< kSuperSoldierGrade, or 0
    void ApplyTeamGrowth();
    bool IsSuper() const { return m_nGrowthGrade == kSuperSoldierGrade; }
    void RefreshAttackPower();  ///< his team's, before each shot

    bool SetAttackData(int tableIndex);  ///< a row in host table 29; false when there is none
    int ApplyWeaponClassMultiplier(std::uint16_t weaponId, int amount) const;
    void ScaleMaxHealth(int maxHealth);  ///< it keeps the part of its health that it has
    void SetMaxHealth(int maxHealth);

    // --- Squad, target and cover: soldier_squad.cpp

    void OnCommand(int command, MessageReader message) override;
    WaveSquadAI* GetSquad() const;  ///< null for none
    void SetSquad(const WaveSquadAI* squad, int slot);
    void ClearSquad();
    void TellSquad(int notice) const;          ///< with the soldier as its field
    void SetTarget(int type, HOBJECT target);  ///< kTargetOther: none
    void TakeSquadTarget();                    ///< none when it is gone
    void ClearTargetIfHandle(HOBJECT target);  ///< the same for the second one:
    void ClearSubTargetIfHandle(HOBJECT target);
    void ClearTargetIfInvalid();
    void OnTurretDestroyed(HOBJECT tower);
    int GetStateKind() const;                      ///< kAIStateNone without a controller
    AIAttackPoint* GetAttackPoint() const;         ///< the one it holds; null for none
    bool CheckCoverPoint(const LTVector& centre);  ///< takes a free attack point near that place
    void ReleaseAttackPoint();

    // --- What the clients hear: soldier_notices.cpp

    void FillAdd(GAMEPROTO_SC_WAVE_AI_ADD& message) const;
    void SendForcePosition(HCLIENT client) const;
    void SendStun() const;
    void SendAttackEnd() const;
    void SendChangeState(WaveAIAction action);  ///< only when it is a new one
    void SendRotation(const LTVector& direction) const;
    void SendStoppedPosition() { SendPositionVelocity(GetPosition(), {}); }
    void SendMovingPosition() { SendPositionVelocity(GetPosition(), m_vVelocity); }
    void SendPositionVelocity(const LTVector& position, const LTVector& velocity);

    // --- Movement: soldier_movement.cpp

    float GetMoveSpeed();
    void SetTimedSpeedFactor(float seconds, float factor) override { m_TimedSpeed.Start(seconds, factor); }
    void UpdateMovement();
    void StopMoving();
    void SetVelocityToward(const LTVector& point, float speed);
    bool WillReachPoint(const LTVector& point);  ///< with the next step

    /// A path from where it stands. Without one it may be dead afterwards: nobody gets out of a closed polygon.
    bool BuildPath(const LTVector& destination);
    void ClearPath();
    const LTVector* GetCurrentPathPoint() const;  ///< null at the end
    struct PathLength {
        float length = 0;
        bool reachesGoal = false;
        bool metBlockedPolygon = false;
    };
    std::optional<PathLength> GetPathLength(const LTVector& destination);
    bool IsReachable(const LTVector& from, const LTVector& to, bool check) override;
    AIServerObjectBase* FindBlockingAIObject(const LTVector& from, const LTVector& to, LTVector& position) override;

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
    void StandAttack(HOBJECT target);  ///< one shot
    /// Whether it may shoot. Without a range it reaches 3000; an angle, in radians, is the most that it turns.
    bool GetAttackRangePos(HOBJECT target, AttackHit& hit, const float* range = nullptr, const float* angle = nullptr);
    std::optional<AttackLine> GetAttackLine(HOBJECT target, const float* range);
    bool CheckAttackWallShot(HOBJECT target);  ///< something stands before it
    bool IsInAttackRange();
    LTVector GetAimPoint();  ///< where others aim

    // --- Damage and death: soldier_damage.cpp

    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void ApplyHitSlow(const DamageStruct& hit) override;
    void OnKilled(CCharacter* killer, const DeathBlow& blow);  ///< the killer may be null
    void SelfKill();
    void UpdateSelfKillCheck();

    // ======== Members ========

    int m_nTeam = 0;
    int m_nGrowthGrade = 0;
    bool m_bCountPlayerKills = false;
    std::unique_ptr<AIObjectController> m_pController;         ///< null before InitialUpdate and after ReleaseParts
    int m_nCreateValue = 0;                                    ///< number of its respawn point
    std::array<float, 6> m_afDamageByClass{1, 1, 1, 1, 1, 1};  ///< by class of the weapon that hits it
    std::uint32_t m_nSpawnTime = 0;                            ///< clock, ms
    std::string m_strExceptVolume;  ///< whose enemies it leaves alone; comes with m_strMidAttackVolume

    struct Timers {
        TimeController path;   ///< until it may look for a new one
        TimeController fire;   ///< until the next shot
        TimeController think;  ///< until the next step of its state
        TimeController stuck, slow, ramp, selfKill;

        void Update(std::uint32_t now);
    } m_Timers;
    int m_nThinkInterval = 1000;  ///< ms

    // Squad and targets.
    HOBJECT m_hSquad;
    int m_nSquadSlot = 0;
    HOBJECT m_hAttackPoint;
    AITargetRecord m_SubTarget;

    // Movement. Its speed is CCharacter::m_fMoveSpeed times a rate that the states choose.
    float m_fMoveSpeedRate = 1;
    float m_fBaseMoveSpeedRate = 1;   ///< script value "MoveSpeed"
    bool m_bMoving = false;           ///< follows a path to the place where its state wants it
    bool m_bPathRequested = false;    ///< its last request for a path was successful
    bool m_bMoveLocked = false;       ///< by the bind debuff
    std::vector<LTVector> m_vecPath;  ///< from its start on
    int m_nPathIndex = 0;             ///< the point that it walks to
    LTVector m_vPathEnd;
    unsigned m_nNavSlot = 0;
    LTVector m_vVelocity;
    LTVector m_vMoveDir;
    bool m_bStuckCheck = false;
    LTVector m_vStuckCheckPos;

    // It gets going slowly, and hits slow it down.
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
    bool m_bUseFarRange = false;  ///< it also shoots on its way
    bool m_bLineClear = false;    ///< at its last shot, like the next one
    bool m_bCloseToTarget = false;
    int m_nShots = 0;               ///< since the last reload
    int m_nFireIntervalMin = 2000;  ///< ms, like the next one
    int m_nFireIntervalMax = 3000;

private:
    bool StepPath(bool& reached, LTVector& reachedPoint);  ///< whether it keeps moving
    bool ResumePath();
    LTVector PredictPosition(const LTVector& from, const LTVector& velocity) const;
    LTVector SnapToGround(const LTVector& point) const;
    bool IsWithinRange(HOBJECT target, float range);  ///< from his feet
    bool ApplyWaveDamage(HOBJECT attacker, const DamageStruct& hit);
    bool MakesLastStand(const DamageStruct& hit) const;

    // What the clients know.
    LTVector m_vSentPosition;
    LTVector m_vSentVelocity;
    WaveAIAction m_nSentAction = kWaveActionNormal;
    bool m_bPositionDue = false;  ///< every second one is enough
    bool m_bStopSent = false;
};

/// In ai/: one soldier from the pool, waiting for its announcement. Null when there is none to have.
AIServerObject_Wave* WaveCreateAIObject(const CWaveAIControlTable::TableData& row, int pattern, int member,
                                        bool countPlayerKills);

bool IsWaveTeamSuper(int team);  ///< super soldiers come in its squads

/// In play, also those that are dead. The call may remove them.
void ForEachWaveSoldier(const std::function<void(AIServerObject_Wave&)>& call);

/// Whether it is one that fights on that team's side. False for all other objects.
bool IsWaveSoldierOfTeam(const AIServerObjectBase& object, std::uint8_t team);
