// The monster. Its operations stand in groups, and each group names the source files of its bodies, in this folder. All
// members are public: what only one group needs can be a function in its own file.
#pragma once

#include "ai/life.h"
#include "ai/manager/body_grid.h"
#include "ai/monster_life.h"
#include "ai/records.h"
#include "ai/server_object_base.h"
#include "ai/timed_speed.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class AIObjectController;
class AIObjectPathUtil;
class AIServerObjectManager;
class AISkillList;
class Skill;
struct AIDataRow;
struct AIModelRow;
struct AIObjectTypeRow;
struct AIPhaseRow;
struct AIStrengthRow;
struct AeroRespawnInfo;
struct CastHit;
struct DamageStruct;
struct WeaponBute;

inline constexpr float kMonsterHeight = 140;  ///< cm of its place over the ground, before it is scaled

/// Places in AIServerObject::m_pTimer.
enum AITimer : std::size_t {
    kPathTimer,
    kAttackTimer,
    kThinkTimer,
    kRangeTimer,
    kScanTimer,
    kSkillTimer,
    kHitSlowTimer,
    kStuckTimer,
    kWalkRampTimer,
    kAttackIntervalTimer,
    kPathRetryTimer,
    kAITimerCount,
};

/// A member that is called m_p...Timer is one of the object's own timers.
class AIServerObject : public AIServerObjectBase, public MonsterLife {
public:
    AIServerObject();
    ~AIServerObject() override;

    // ---- Life, from the spawn to the reuse: server_object.cpp, _setup.cpp, _spawn.cpp, _life.cpp, _death.cpp,
    // _reset.cpp ----

    AIServerObject* SelfAsMonster() override { return this; }
    void InitialUpdate(void* data, float value, bool aiObject) override;
    void Update() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void CountKill(const KillRecord& kill) override;
    void ReleaseParts() override;
    void ResetForReuse() override;
    void StartDespawnTimer(std::uint32_t milliseconds) override;
    virtual bool IsKind128to130() const { return m_nAIKind >= 128 && m_nAIKind <= 130; }
    virtual std::unique_ptr<AIObjectController> CreateController();  ///< for InitialUpdate
    virtual void SpawnAt(std::uint16_t weaponId, int spawnNode);
    virtual void AttachPart(int partId);
    /// The same at any place, for those that no control row describes. Null: the origin, not turned.
    virtual void Spawn(std::uint16_t weaponId, int spawnNode, const LTVector* position, const LTRotation* rotation);
    virtual void UpdateMovement();
    virtual void Reset();  ///< a new life: start values of all that one changes. Kinds use WithLife
    virtual void SetAttackStance(bool on, float interval, float range, int damage);
    virtual void ScaleDamage(int& damage);

    void SetOwnerManager(AIServerObjectManager* manager);
    /// False, and named in the log, when a row that it needs is missing. Level 0: the record's own.
    bool ApplyCreationRecord(const AICreateRecordPtr& row, int level);
    bool LoadAIControlRow(int tableIndex);
    /// What monsters of control rows and those of scripts take from their type's row: at their set-up, and at each
    /// spawn.
    void ApplyTypeRow(const AIObjectTypeRow& type, const AIStrengthRow& strength);
    void BeginLife();
    void ApplySpawnRows(const AIModelRow& model, const AIObjectTypeRow& type);
    void StartHitCap(int seconds);  ///< so long nothing kills it, and a hit takes its share at most; below 1: no cap
    void SetSpawnAnimation(std::string_view animation);
    void StartLifeTimer();
    void LoadDropFlag();
    bool StopSpinSkill();
    void SendDamageMessageId();
    void StartGrabTimer();
    AIServerObject* GetLinkedAIObject() const;
    bool PickPatrolRoute(LTVector* start);
    void OnCombineAck() {}

    // ---- Paths, steps, jumps, ground: server_object_path.cpp, _movement.cpp, _jumps.cpp, _ground.cpp, _reach.cpp ----

    AIServerObjectBase* FindBlockingAIObject(const LTVector& from, const LTVector& to, LTVector& position) override;
    void SetTimedSpeedFactor(float seconds, float factor) override { m_TimedSpeed.Start(seconds, factor); }
    virtual void SetVelocityToward(const LTVector& point, float speed);
    /// False: no path. `arrived` tells that this step ends at the returned point.
    virtual bool StepAlongPath(bool& arrived, LTVector& arrivedAt);
    virtual bool StepStartMove();
    virtual void ResendVelocity();
    virtual void StopAndAnnounce();
    virtual void AnnounceMovement(const LTVector& position, const LTVector& velocity);
    virtual void StepToward(const LTVector& point);
    virtual bool FollowPath(const LTVector& target, bool* reachesTarget = nullptr);
    virtual void ClearPath();
    virtual void StopMoving();
    virtual LTVector FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found = nullptr);
    virtual void CorrectGroundPoint(const CastHit& ground, const LTVector& point, LTVector& out);
    /// Reach in cm, the angle to each side in radians; 0 for the weapon's own reach, and for all around.
    virtual bool AttackHitTest(AITargetRecord& target, float reach, float angle, float damage, int damageType);
    virtual float GetMoveSpeed();
    virtual bool IsTargetInAttackRange();
    virtual void MoveStep();
    virtual void ScheduleNextUpdate();
    virtual void UpdateProximityAttack();
    virtual void UpdateWallJump();
    virtual bool UpdateSpawnMovement();  ///< true: it may also walk in this frame

    void SetMoveType(int type) { m_eMoveType = type; }
    void SetMoveSpeedRate(float rate) { m_fMoveSpeedRate = rate; }
    void SetFacingVector(const LTVector& direction) { m_vFacing = direction; }
    void StepTowardAvoiding(const LTVector& point);
    LTVector GetNextStepPosition();
    LTVector GetStepFrom(const LTVector& position, const LTVector& velocity);
    int GetPathPointCount() const { return static_cast<int>(m_vecPathPoints.size()); }
    const LTVector* GetCurrentPathPoint() const;  ///< null without a path
    bool IsPathPointUsable(int index) const;      ///< false on a wall link
    bool HasLeftMesh() const;                     ///< the way to the current point is no ground of the mesh
    void WalkFloor();
    int ChooseZone();  ///< dodge zone, -1 for none
    bool WallNaviReposition();
    void UpdateWanderingFlight();
    float GetSlowFactor() const;
    void StartStraightFly(const LTVector& from, const LTVector& to, float speed);
    void WallNaviJump(const LTVector& from, const LTVector& to, const LTRotation& rotation, float timeRate,
                      float degrees);
    void StartJumpFromRecord(const AeroRespawnInfo& jump);
    void ClearJumpStateWhenIdle();
    void BroadcastAnimation(int animation, const LTVector& vector, std::string_view name = {}, bool flag = false);
    void SendDirection(int direction);

    struct PathQuery {
        bool found = false;
        float length = 0;
        bool reachesTarget = false;
        bool metClosedGroup = false;
    };
    PathQuery QueryPathTo(const LTVector& target);

    struct HitTest {
        bool longReach = false;
        bool inFront = false;          ///< only what stands before it
        const float* range = nullptr;  ///< null: its own, like the next one
        const float* angle = nullptr;
        float accuracy = 1;
        bool anyObject = false;
    };
    /// Whether it can hit that object. The hits are added to the list, which may be null.
    bool CanHitTarget(HOBJECT target, const HitTest& test, std::vector<AIHitRecord>* hits = nullptr);
    bool IsInFrontCone(HOBJECT target, const float* angle = nullptr);  ///< null: its weapon's own
    int GetIsolatedTargetSlot();  ///< a player without others near him, -1 for none

    // ---- Damage, targets, phases, skills, knocks: server_object_damage.cpp, _effects.cpp, _targets.cpp, _skills.cpp,
    // _knock.cpp, _kill.cpp ----

    /// The one course of a hit, whoever deals it. Kinds add what they do in OnHurt.
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    bool ApplyDamageFromAI(HOBJECT attacker, DamageStruct& hit, StrikeKills* kills) override;
    void ResetForRound() override;
    bool ChangeWeapon(int slot) override;
    bool AddPlayerInfo(CCharacter* character) override;
    bool IsReachable(const LTVector& from, const LTVector& to, bool check) override;
    void SyncToClient(HCLIENT client) override;
    void ApplySlowEffect(CCharacter* attacker, const WeaponBute* weapon) override;
    bool Kill(int cause, BaseClass* attacker, int damageType, int weaponId) override;
    void ApplyHitSlow(const DamageStruct& hit) override;
    /// Whether a blow of that kind of damage would hurt it now: nothing protects it, nor is it safe in its line.
    virtual bool CanBeHurt(int damageType) const;
    /// Whether a deadly one would kill it, too. Who only ends a monster waits for this, and then calls Kill.
    bool CanBeKilled(int damageType) const;
    bool CanBeKilled() const;  ///< by the match itself
    /// The last step of a hit that has taken `damage` of its health, and only while the same life goes on. The attacker
    /// may be gone; it is null for what the match itself does, and for damage that was collected over a second.
    virtual void OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) {}
    virtual void SelfDestruct(BaseClass* attacker);  ///< with sound and effect
    virtual void AddDamageToPlayerInfo(CCharacter* character, int amount);
    virtual void UpdateSlowEffects();
    virtual void AddSlowEffect(const DamageStruct& hit, const WeaponBute& weapon);  ///< of special ammunition

    void SetTarget(int type, HOBJECT target);      ///< kAITargetNone drops the present one
    CCharacter* PickPlayerInfo(int mode);          ///< 1: who has done most damage
    void ResetPlayerInfo(CCharacter* character);   ///< he has died
    void RemovePlayerInfo(CCharacter* character);  ///< he leaves
    void ClearSlowEffects();
    void ClearDeathList();
    bool IsInBlastRange(const LTVector& point, float range);
    void DamageTargetNear(const LTVector* position);
    void OnZumaDiveRequest(int kind);  ///< from a client: 3 or 4
    bool IsWallNavi(bool force = false);
    bool PickStrikeTarget();
    void ApplyStartMove(const AIDataRow& row);
    void ApplyTargetingSettings(const AIDataRow& row);

    void UseWeaponRange();  ///< from where it fights with what it has in its hand

    bool UseSkill(Skill* skill);
    bool UseSkillById(int skillType);
    void SetSkillSet(int skillSet);
    void SetSkillPhase(int phase, bool force);
    void PlayEventAnimation(std::string_view animation);
    void ResetAnimRate();
    void RestoreAnimRate();
    void StartReturnHome(const LTVector& home);

    // Steps of each frame.
    void UpdateWeaknessSkill();
    void UpdateDeathDestruct();
    void FlushDamagePerSecond();
    void UpdatePhases();
    void UpdateKnockRecovery();
    void UpdateDamageOverTime();

    // What some hits do.
    void DischargePlasmaKnifeGauge(HOBJECT attacker, const DamageStruct& hit);
    void ApplyVVIPDamageBonus(const DamageStruct& hit, CCharacter* attacker, int& amount);
    void SendChangeAIHP(int health, int maxHealth);

    // ---- Walkers in lines and their bosses: line_walkers.cpp ----

    bool CheckZumaFinish();                   ///< it has reached the end and is gone
    bool CheckZumaElectrocution(bool force);  ///< the same; the force skips the test of the distance
    void UpdateGrinderDescent();
    void UpdateZumaBossDive();
    void ReviveHealth(int health, int maxHealth);  ///< a boss comes back

    // ---- For bosses ----

    virtual void OnDamageTaken(int damage) {}
    virtual void RestoreMoveSpeedRate() {}
    virtual void SetCutNeckPhaseFlag(bool on) {}
    virtual void StartSkillDelay(int skillType) {}
    virtual void TargetNearestPlayer() {}
    virtual bool AreWeaponsIdle() const { return true; }   ///< a boss with weapons of their own waits for them
    virtual bool IsReadyToChase() const { return false; }  ///< asked while kAIStateMechanicalDevice drives it
    virtual bool IsWithinReach(HOBJECT from, HOBJECT to, float reach) { return false; }

protected:
    /// After each hit, also a refused or a deadly one, unless it has ended the monster's time in the match.
    virtual void FollowUpHit(HOBJECT attacker, const DamageStruct& hit) {}

public:
    // What it owns.

    std::unique_ptr<AIObjectController> m_pController;
    std::shared_ptr<AIObjectPathUtil> m_pPathUtil;
    std::shared_ptr<AISkillList> m_pSkillList;
    std::unique_ptr<TimeControllerManager> m_pTimeControllerMgr;  ///< all m_p...Timer come from it
    std::array<TimeController*, kAITimerCount> m_pTimer{};        ///< by AITimer
    TimeController* m_pPatrolTimer = nullptr;
    TimeController* m_pLifeTimer = nullptr;
    TimeController* m_pSpawnGuardTimer = nullptr;
    TimeController* m_pSpawnTimer = nullptr;
    TimeController* m_pDwellTimer = nullptr;
    TimeController* m_pAnimRateTimer = nullptr;
    TimeController* m_pGrabTimer = nullptr;
    AIServerObjectManager* m_pOwnerManager = nullptr;
    AICreateRecordPtr m_pCreateInfo;  ///< the control row that it came from

    // What outlives a life: lists that keep their memory, and what belongs to the object. All else is MonsterLife.

    std::vector<LTVector> m_vecPathPoints;  ///< the next three run beside it
    std::vector<std::uint32_t> m_vecPathFlags;
    std::vector<LTVector> m_vecPathNormals;
    std::vector<int> m_vecPathPolys;  ///< link keys, -1 for a plain point
    int m_nPathPointIndex = 0;        ///< the one that it walks to
    int m_nLastSentPathIndex = 0;
    std::vector<PlayerInformation> m_listPlayerInfo;
    AIBody m_Body;
    TimedSpeed m_TimedSpeed;
    bool m_bUseFarRange = false;  ///< the attack range counts, not the chase range: a matter of its weapon
    bool m_bFirstSpawn = true;
    std::array<bool, 4> m_abHPTriggerDone{};  ///< phases of a boss that are over, also in later lives
};

/// From foot to foot.
bool IsWithinDistance(HOBJECT a, HOBJECT b, float distance);
