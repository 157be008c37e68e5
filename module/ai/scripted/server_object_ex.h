// The base of all monsters and bosses that scripts describe: with weapons of their own, a target and phases.
#pragma once

#include "ai/server_object.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class AI2MapWayPoint;
class AI2WayPointData;
class AIInventory;
class AIObjectControllerEx;
class AIWeapon;

/// What a life of such a monster changes beside MonsterLife. The scripts set the first ones.
struct ScriptedMonsterLife {
    // Ranges in metres and the whole angle in degrees; ApplyTuning turns them into centimetres and half the angle in
    // radians.

    float m_fFirstSearchDelay = 0;
    bool m_bRandomSearchInterval = true;
    float m_fSearchInterval = 0;
    float m_fSearchRange = 0;
    float m_fSearchRangeAngle = 0;
    float m_fSearchRangeMin = 0;
    int m_nHP = 0;
    int m_nFuel = 0;  ///< for the killer
    int m_nCoreDamage = 0;
    int m_nAttributeType = 0;

    std::string m_strScriptClass;
    int m_nKindId = -1;  ///< row of host table 22
    HOBJECT m_hTarget;
    HOBJECT m_hPendingTarget;  ///< first attacker since the spawn
    LTVector m_vFacingDirection{1, 0, 0};
    LTRotation m_rFacing;  ///< the same as a rotation
    bool m_bFlatFacing = false;
    LTVector m_vSurfaceNormal{0, 1, 0};
    float m_fArcGravity = 20.0f;  ///< of its jumps
    bool m_bStateFlag = false;    ///< a jump or a way along a wall is under way

    AI2WayPointData* m_pNodeGraph = nullptr;  ///< of the rule
    AI2MapWayPoint* m_pCurrentNode = nullptr;
    int m_nStartNode = 0;
    int m_nSpawnGroup = 0;
    bool m_bNodePathFinished = false;
    bool m_bDeathAnnounced = false;
};

class AIServerObjectEx : public WithLife<AIServerObject, ScriptedMonsterLife> {
public:
    AIServerObjectEx();
    ~AIServerObjectEx() override;

    // What it does in its own way: server_object_ex_life.cpp, _ex_movement.cpp; the rest: server_object_ex.cpp.

    void InitialUpdate(void* data, float value, bool aiObject) override;
    void Update() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void SetHealth(int health) override;
    LTVector GetPosition() override;  ///< with the centre offset, which its place in the engine has already
    void SyncToClient(HCLIENT client) override;
    void SpawnAt(std::uint16_t weaponId, int spawnNode) override;
    void UpdateMovement() override;
    void AnnounceMovement(const LTVector& position, const LTVector& velocity) override;
    bool FollowPath(const LTVector& target, bool* reachesTarget = nullptr) override;
    bool IsReachable(const LTVector& from, const LTVector& to, bool check) override;
    LTVector FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found = nullptr) override;
    void Reset() override;
    void ResetForReuse() override;
    void MoveStep() override;
    void ScheduleNextUpdate() override;
    void UpdateSlowEffects() override;
    void AddSlowEffect(const DamageStruct& hit, const WeaponBute& weapon) override;

    virtual void OnSpawn(const LTVector& position, const LTRotation& rotation, int value);
    std::unique_ptr<AIObjectController> CreateController() override;
    virtual void OnUpdate(float seconds) {}

    // Where it is and looks.

    virtual void SetFacing(const LTVector& direction);
    virtual LTRotation GetRotation() const { return m_rFacing; }
    virtual LTVector GetCenterOffset() const { return m_vCenterOffset; }
    virtual LTRotation GetFireRotation(AIWeapon* weapon, const LTVector& from) { return m_rFacing; }
    virtual LTVector GetFirePosition();

    // Its target.

    virtual void SetTargetHandle(HOBJECT target) { m_hTarget = target; }
    virtual HOBJECT GetTargetHandle() const { return m_hTarget; }
    virtual bool IsTargetAlive();
    virtual void OnTargetLost(HOBJECT target, int reason);
    /// Whom it turns on for a hit; null for nobody.
    virtual HOBJECT ResolveTarget(HOBJECT attacker, const DamageStruct& hit);
    virtual bool CompareAggro(HOBJECT present, HOBJECT other);  ///< has the other one done more damage
    virtual float GetSearchRange() const { return m_fSearchRange; }
    virtual bool IsInSearchArea(const LTVector& point);
    virtual void SetAgroType(int type, int value, bool flag) {}
    virtual void AddAllPlayersAsAggroCandidates();

    // Its weapons. An attack is a number in the weapon in use.

    virtual void AddWeapon(const std::string& weaponClass, const std::string& scriptClass);
    using CCharacter::SetCurrentWeapon;
    virtual void SetCurrentWeapon(AIWeapon* weapon) { m_pCurrentWeapon = weapon; }
    virtual AIWeapon* GetCurrentWeapon() const { return m_pCurrentWeapon; }
    virtual void ChangeWeaponByIndex(int index);
    virtual void OnWeaponChanged(AIWeapon* from, AIWeapon* to) {}
    virtual std::uint16_t GetWeaponItemId();
    virtual void StartAttack(int attack);
    virtual void StopAttack(int attack);
    virtual void RequestStopAttack();
    virtual bool IsAttacking();
    virtual void SetAttackIndex(int attack);
    virtual float GetFireRange(int attack);
    virtual float GetCurrentFireRange();
    virtual void DelayedAttack(AIWeapon* weapon);
    virtual void SetWeaponBonusDamage(int damage) {}
    virtual bool IsBusy() { return false; }
    virtual bool IsInAction() { return false; }

    // What it is like.

    virtual int SetKindId(int kind) { return m_nKindId = kind; }
    virtual void LoadKindRecord();
    virtual void ApplyTuning();  ///< after the scripts have set their values
    virtual void InitSkill(int skillSet, float seconds);
    virtual void SetNamedValue(const std::string& name, int value) {}
    virtual int GetNamedValue(const std::string& name) { return 0; }
    virtual void CallScriptRespawn() {}

    // Phases and death.

    virtual void OnPhaseChanged(int previous, int current) {}
    virtual void OnPhaseReset() {}
    virtual float GetDownAnimLength();  ///< seconds
    virtual bool HasDeathBulletTime() const { return false; }
    /// Asked when the rule hears of its death (`kObjectMessageMonsterDied`): has it got where it wanted to go?
    virtual bool HasReachedFinish() const { return false; }

    AIObjectControllerEx* GetController() const;  ///< null before its first update
    void InitPatternState(int tableIndex);
    void StopCurrentAttack();
    bool CheckPhase();
    void SetHPTrigger(int phase, int value);
    void AddHPCallback(int percent, std::function<void()> callback);  ///< runs once
    void KillSelf();
    bool HasTypeName(std::string_view name) const { return m_strTypeName == name; }
    bool GetScriptValue(std::string_view key, float& out) const;  ///< of its script class; false when missing
    bool GetScriptInt(std::string_view key, int& out) const;
    LTVector GetTargetPosition();
    bool IsMoving() const { return m_bMoving; }
    void StartJump(const LTVector& from, const LTVector& to, float angle, float flightTime, float timeRate,
                   float launchSpeed);  ///< tells the clients; the angle in radians

    AI2MapWayPoint* FindNearestNode();  ///< null for none
    AI2MapWayPoint* GetStartNode();
    void ReanchorToNode();
    void AdvanceToNextNode();

protected:
    void FollowUpHit(HOBJECT attacker, const DamageStruct& hit) override;

public:
    // What outlives a life. Those with phases begin them in OnPhaseReset.

    std::string m_strTypeName = "AIServerObjectEx";   ///< each class sets its own
    const std::unique_ptr<AIInventory> m_pInventory;  ///< never null
    AIWeapon* m_pCurrentWeapon = nullptr;             ///< one of the inventory
    LTVector m_vCenterOffset;

    int m_nPhase = 0;  ///< 0: not begun
    int m_nPreviousPhase = 0;
    int m_nPhaseTrigger = 0;  ///< what the thresholds are: 0 health, 2 seconds of round time
    std::vector<int> m_PhaseThresholds = std::vector<int>(4);

    struct HPCallback {
        int health;
        std::function<void()> callback;
    };
    std::vector<HPCallback> m_HPCallbacks;
};
