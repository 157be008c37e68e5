// The monster. Its operations stand in groups, and each group names the source files of its bodies, in this folder. All
// members are public: what only one group needs can be a function in its own file.
#pragma once

#include "ai/body_grid.h"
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

/// Names of times: a clock member holds engine seconds, m_p...Timer one of the object's own timers.
class AIServerObject : public AIServerObjectBase {
public:
    AIServerObject();
    ~AIServerObject() override;

    // ---- Life, from the spawn to the reuse: server_object.cpp, _setup.cpp, _spawn.cpp, _life.cpp, _death.cpp,
    // _reset.cpp ----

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
    virtual void Reset();  ///< start values of all that a life changes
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

    // Path and movement.

    std::vector<LTVector> m_vecPathPoints;  ///< the next three run beside it
    std::vector<std::uint32_t> m_vecPathFlags;
    std::vector<LTVector> m_vecPathNormals;
    std::vector<int> m_vecPathPolys;  ///< link keys, -1 for a plain point
    int m_nPathPointIndex = 0;        ///< the one that it walks to
    int m_nLastSentPathIndex = 0;
    bool m_bPathFinished = false;
    bool m_bPathRetryPending = false;
    int m_nPathRetryDelay = 3000;  ///< ms
    LTVector m_vPathTarget;
    LTVector m_vLegStart;
    LTVector m_vLegTarget;
    int m_nLegPointCount = 0;
    LTVector m_vVelocity;
    LTVector m_vMoveDir;  ///< of the last move, of length 1
    LTVector m_vLastPos;
    bool m_bMoving = false;  ///< follows a path
    bool m_bCanMove = true;
    bool m_bMobile = true;         ///< walks on the navigation mesh
    bool m_bHoldPosition = false;  ///< neither moves nor thinks
    bool m_bFloorWalker = false;
    bool m_bGroundFixed = false;
    bool m_bDetourPending = false;
    LTVector m_vDetourPoint;
    bool m_bStuckCheck = false;
    LTVector m_vStuckCheckPos;
    int m_nSearchFlag = 0;  ///< navigation mesh; 4 is that of walls
    float m_fHoverHeight = 0;
    bool m_bVelocityToggle = true;
    float m_fMoveSpeedRate = 1.0f;
    float m_fAnimRate = 0.5f;
    float m_fAnimRateBase = 1.0f;
    float m_fAnimRateSaved = 1.0f;
    bool m_bAnimRateRecover = false;
    int m_eMoveAnim = 4;  ///< 4 plain, 6 attack stance, 34 patrol, 35 home, 50 and 51 bosses

    // Walking on walls, and its jumps.

    bool m_bWallNavi = false;
    bool m_bWallJumping = false;
    float m_fJumpTimeLeft = 0;
    float m_fJumpTimeRate = 1.0f;
    int m_nJumpAnimPhase = 0;
    int m_nRepositionRange = 2000;
    int m_nPlayerNearRange = 4000;
    std::vector<int> m_vecRegionCandidates;

    // Where it roams.

    int m_eMoveState = 3;        ///< 0 wander points, 1 hunts attackers, 2 hunts all, 3 nobody
    int m_eTargetPickRule = 4;   ///< 0 nearest, 1 farthest, 2 least, 3 most health, 4 none
    int m_nDestinationKey = -1;  ///< map point
    int m_nSpawnNodeId = -1;
    std::vector<int> m_vecWanderPoints;
    bool m_bWanderLoop = false;
    int m_nWanderIndex = 0;
    float m_fWanderInterval = 5.0f;
    float m_fWanderElapsed = 0;
    float m_fWanderLastTime = 0;
    float m_fRetargetInterval = 0;
    float m_fRetargetElapsed = 0;
    float m_fRetargetLastTime = 0;
    std::vector<int> m_vecPatrolPoints;  ///< respawn points
    int m_nPatrolIndex = 0;
    bool m_bPatrolLoop = false;
    LTVector m_vHomePoint;
    bool m_bReturnHome = false;
    bool m_bHomeFlag = false;
    int m_nDwellTime = 0;      ///< ms
    float m_fHoldElapsed = 0;  ///< the clock of the special object
    float m_fHoldLastTime = 0;

    // Targets and attacks.

    AITargetRecord m_SecondTarget;
    AITargetRecord m_ThirdTarget;
    HOBJECT m_hFirstAttacker;  ///< since the last change of target
    HOBJECT m_hTargetRecord;   ///< a remembered target
    std::uint32_t m_nTargetTime = 0;
    int m_eTargetingType = 1;
    int m_eTargetingSub = 0;
    int m_nTargetingParam = 0;
    std::vector<PlayerInformation> m_listPlayerInfo;
    bool m_bCanAttack = false;
    bool m_bMoveWhileAttacking = false;
    bool m_bCanEngage = true;
    bool m_bInAttackRange = false;
    bool m_bInHoldRange = false;
    bool m_bTargetNear = false;
    bool m_bUseFarRange = false;  ///< the attack range counts, not the chase range
    float m_fAttackRange = 300.0f;
    float m_fChaseRange = 300.0f;
    float m_fSightRange = 1000.0f;
    float m_fCurrentRange = 300.0f;
    int m_nAttackDelay = 2000;  ///< ms, shortest and longest
    int m_nAttackDelay2 = 2000;
    int m_nAttackInterval = 3000;
    int m_nAttackCount = 0;
    int m_nThinkInterval = 1000;
    int m_nScanInterval = 1000;
    int m_nPendingHitAnim = -1;
    int m_eStrikePickRule = 0;
    std::vector<int> m_vecStrikeCandidates;
    std::array<int, 2> m_anStrikePickBounds{};
    LTVector m_vStrikeTarget;
    bool m_bAuraAttack = false;  ///< hurts players who come near; the arrays are for slots 8 to 12
    float m_fAuraRange = 700.0f;
    float m_fAuraInterval = 3.0f;
    float m_fAuraLastTime = 0;
    std::array<bool, 5> m_abAuraReady{};
    std::array<float, 5> m_afAuraCooldown{};

    // Skills and phases.

    int m_nCurrentSkillId = -1;
    Skill* m_pCurrentSkill = nullptr;  ///< one of m_pSkillList
    int m_nSkillTimerDuration = 2000;
    bool m_bSkillLock = false;
    int m_eSkillPhase = 0;  ///< of line movers: 1 rise, 2 idle, 3 and 4 dive, 5 locked
    int m_nDamageEffectStep = 0;
    std::shared_ptr<const AIPhaseRow> m_pPhaseTable;
    std::array<bool, 4> m_abHPTriggerDone{};
    int m_nPhaseValue = 0;
    int m_nPrevPhaseValue = 0;
    int m_nGrabbedSlot = 0;
    bool m_bCubePoisonActive = false;
    bool m_bParksNobody = false;  ///< it was made to be parked itself, and is that for life

    // Spawn.

    bool m_bFirstSpawn = true;
    std::string m_strSpawnAnim;
    bool m_bSpawnTagged = false;
    bool m_bSpawnAnimDone = false;
    bool m_bSpawnFlagPending = false;
    bool m_bDropFlag = false;
    bool m_bSpawnFalling = false;
    bool m_bDropEffect = false;
    bool m_bDropEffectSent = false;
    bool m_bDeferredAdd = false;
    int m_nAnnounceGroup = -1;
    bool m_bAnnounced = false;
    bool m_bStayAirborne = false;
    int m_eSpecialMove = 0;  ///< 0 none, 1 jump, 2 fly nodes, 3 drop, 5 straight flight
    bool m_bSpawnMoveStarted = false;
    bool m_bLandingStarted = false;
    float m_fSpawnMoveDist = 0;
    float m_fSpawnMoveSpeed = 0;
    float m_fSpawnMoveLength = 0;
    std::uint32_t m_nSpawnMoveTime = 0;
    LTVector m_vSpawnMoveFrom;
    LTVector m_vSpawnMoveTo;
    float m_fJumpAngle = 0;  ///< radians
    float m_fJumpGravity = 0;
    float m_fJumpSpeed = 0;
    float m_fDropHeight = 0;
    std::shared_ptr<const AeroRespawnInfo> m_pLandingRecord;  ///< its own copy
    LTVector m_vCurveP0;                                      ///< start, control point and end of a curve
    LTVector m_vCurveP1;
    LTVector m_vCurveP2;
    int m_nNextCurveNodeId = 0;
    int m_nFlySegmentTime = 0;  ///< ms
    bool m_bFlyEndAction = false;
    int m_nLinkedAIIndex = -1;
    HOBJECT m_hCombinePartner;
    bool m_bCombineSent = false;

    // What it can take.

    bool m_bScoreDamage = true;
    int m_nDamageMultiplier = 1;
    bool m_bWeaponBonusEnabled = true;
    bool m_bRestrictDamage = false;
    HOBJECT m_hDamageLink;  ///< gets a copy of all damage
    bool m_bBlastTest = false;
    float m_fBlastRadius = 0;
    bool m_bDotMode = false;  ///< collects damage and takes it once a second
    int m_nDotPending = 0;
    int m_nDotMaxHit = 0;
    int m_nDotMaxHitNext = 0;
    float m_fDotElapsed = 0;
    float m_fDotLastTime = 0;
    bool m_bDeathGuard = false;  ///< can't die before the timer is done
    int m_nDeathGuardTime = 0;   ///< seconds
    TimeController m_DeathGuardTimer;

    struct Poison {
        int total = 0;
        int dealt = 0;
        int perTick = 0;
        float tickSeconds = 0;
        TimeController duration;
        TimeController tick;
        int player = -1;
    } m_aPoison;

    struct SpeedModifier {
        float duration = 0;  ///< seconds
        float factor = 1.0f;
        float elapsed = 0;
    };
    std::map<int, SpeedModifier> m_mapSpeedModifiers;  ///< by class of the weapon
    float m_fSlowFactor = 1.0f;
    bool m_bHitSlowed = false;
    float m_fHitSlowFactor = 1.0f;
    int m_nHitSlowPercent = 0;
    float m_fHitSlowScale = 1.0f;
    float m_fHitSlowMin = -1.0f;  ///< below 0: none
    TimedSpeed m_TimedSpeed;

    // Thrown through the air by a kick.

    AIBody m_Body;
    int m_eKnockState = 0;  ///< 1 while it flies
    bool m_bKnockHit = false;
    bool m_bKnockDead = false;
    LTVector m_vKnockStart;
    LTVector m_vKnockEnd;
    float m_fKnockSpeed = 0;
    float m_fKnockHeight = 0;
    float m_fKnockAngle = 0;
    float m_fKnockFlightTime = 0;
    float m_fKnockClass = 0;
    float m_fKnockWeight = 0;
    float m_fKnockAnimTime = 0;
    int m_nKnockAnimLimit = 0;

    // Death.

    bool m_bBoss = false;
    bool m_bBossAnim = false;
    bool m_bKillAllOnDeath = false;
    bool m_bReportKill = false;
    bool m_bDeathNoticeFlag = false;
    bool m_bRemoveCorpseAtOnce = false;
    int m_eKillCause = 0;
    int m_eKillReward = 0;
    float m_fKillRewardValue = 0;
    std::string m_strDeathEffect;
    std::string m_strDeathSound;
    std::string m_strDownAnim;
    bool m_bDeathDestruct = false;
    bool m_bDeathDestructDone = false;
    float m_fDownAnimElapsed = 0;  ///< ms
    float m_fDownAnimLastTime = 0;

    struct SpecialWeapon {
        int kind = 0;
        int value = 0;
        std::string name;
    };
    std::list<SpecialWeapon> m_listSpecialWeapons;  ///< placed on it

    // Monsters that walk in chains along a line, and their bosses.

    int m_nChainIndex = 0;
    int m_nLinkIndex = 0;
    int m_nLeftChainIndex = -1;
    int m_eChainLeave = -1;  ///< left its chain: 1 as the last, 2 as the only one
    int m_nChainValue = 0;   ///< seconds of round time before which it waits
    int m_nRuleKey = 0;
    bool m_bRuleActive = true;
    bool m_bRuleReward = false;
    bool m_bSlowedByRun = false;
    bool m_bElectrocuted = false;
    bool m_bRemovedFromMap = false;
    int m_nBarrierStage = 0;  ///< 1 to 5, 0 none
    int m_nLineIndex = 0;
    int m_nLineDir = 1;
    int m_nLineDirSent = 1;
    double m_dLineProgress = 0;
    float m_fEndDamage = 0;
    float m_fPullSpeedRate = 0;
    float m_fPhaseValue1 = 0;
    int m_nMinRunLength = 0;
    float m_fMagnetRange = 0;
    float m_fLinkSpacing = 0;
    float m_fBaseMoveSpeed = 0;
    bool m_bMoveSoundOn = false;
    bool m_bDiving = false;
    std::uint32_t m_nDiveStartTime = 0;
    float m_fDiveStartHeight = 0;
    float m_fDiveDepthA = 0;
    float m_fDiveDepthB = 0;
    LTVector m_vKindTarget;
    LTVector m_vKindFloor;
    bool m_bSendMakeRot = false;
    LTVector m_vMakeRotVector;
    bool m_bGrinderStarted = false;
    LTVector m_vGrinderStart;
    std::uint32_t m_nGrinderStartTime = 0;
    std::uint32_t m_nGrinderMoveTime = 0;
    std::uint32_t m_nGrinderWarnTime = 0;
    float m_fGrinderRotation = 0;
    bool m_bModeFlagA = false;
    bool m_bModeFlagB = false;
};

/// From foot to foot.
bool IsWithinDistance(HOBJECT a, HOBJECT b, float distance);
