// How WesleyLongbill thinks: a machine of twenty states.
//
// He goes round in circles. When he is idle he chooses what he does next, leaps away, leaps again to a place for it,
// does it, and leaps back to being idle. `m_nNextState` says what comes when the present sequence is over; states that
// interrupt one leave it as it is, so that he goes on with it.
//
// Bodies: longbill_controller.cpp (his life), _states.cpp, _hiding.cpp (what he does from a hiding place), _attacks.cpp
// and _points.cpp (where he leaps).
#pragma once

#include "modes/tower_canyon/canyon/object_controller.h"

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

class WesleyLongbillGasSmoke;
class WesleyLongbillSettingC4;

struct WesleyLongbillMind {
    enum State : int {  // as the clients hear it
        kIdle,
        kGroggy,
        kSettingC4,
        kMeleeAttack,
        kThrowGasShell,
        kHiding,
        kHidingShootingReady,
        kHidingShooting,
        kHidingShootingEnd,
        kHidingNormalShooting,
        kHidingThrowGasShell,
        kAimShooting,
        kLeap,
        kSkillLeap,
        kReload,
        kSkillRun,
        kSkillWalk,
        kDead,
        kRezen,
        kRezenLand,
        kNoState,
    };
    static constexpr int kGroggyEvent = 0;       ///< beside those of CanyonEvent
    static constexpr float kFirstMoment = 0.1f;  ///< seconds; with it all that takes time begins
    enum Pause { kGroggyPause, kC4Pause, kGasPause, kAimPause, kLeapPause, kHidingGasPause, kRunPause, kPauseCount };
    enum Chance { kC4Chance, kGasChance, kAimChance, kHidingGasChance, kRunChance, kChanceCount };

    struct Cooldown {
        float elapsed = 0;  ///< seconds; 0: it doesn't run
        float duration = 0;
    };
    /// A place of the level.
    struct Point {
        bool exists = false;
        LTVector position;
        LTRotation rotation;
    };

    int m_nNextState = kNoState;
    float m_fStateElapsed = 0;  ///< seconds
    float m_fStateDuration = 0;
    bool m_bActionDone = false;  ///< the shot, blow or throw of this state
    HOBJECT m_hVictim;           ///< whom this state is about; the base's target changes with each hit
    int m_nGroggyDamage = 0;
    int m_nShotCount = 0;  ///< since he has reloaded
    std::array<Cooldown, kPauseCount> m_Cooldowns;

    HOBJECT m_hSettingC4;
    LTVector m_vC4Place;  ///< where the next one goes
    LTRotation m_rC4Rotation;
    std::vector<HOBJECT> m_GasSmokes;
    float m_fGasCheckTime = 0;
    bool m_bMayBePoisoned = false;  ///< somebody, as there is gas or was at the last look

    float m_fLeapReadyTime = 0;
    float m_fLeapLandTime = 0;  ///< seconds since he has landed; 0: not yet
    bool m_bLeapLaunched = false;
    bool m_bMoving = false;     ///< he is on his way in this state
    LTRotation m_rHidingRot;    ///< of the hiding place that he has taken
    bool m_bShootLeft = false;  ///< he leans out to the left of it
    int m_nAimPointIndex = -1;  ///< from where he sees his victim; -1: from nowhere

    std::vector<Point> m_LeapPoints, m_HidePoints, m_AimShootingPoints;
    std::vector<Point> m_SettingC4Points;  ///< he leaps to the first one and walks to the second one

    // Of his scripts, in seconds, centimetres, degrees and percent.

    std::array<float, kChanceCount> m_RunPriorities{};
    float m_fPelvisHeight = 0;
    int m_nLeapSpeed = 0;
    int m_nSkillLeapSpeed = 0;
    float m_fLeapReady = 0;
    float m_fLeapLandDelay = 0;
    int m_nGroggyLimit = 0;
    float m_fGroggyTime = 0;
    int m_nReloadShots = 0;
    float m_fReloadTime = 0;

    float m_fC4Damage = 0;
    float m_fC4DamageToCore = 0;
    float m_fC4BoomRange = 0;
    float m_fC4BoomTime = 0;
    float m_fC4Ready = 0;
    float m_fC4Create = 0;
    float m_fC4End = 0;

    int m_nMeleeDamage = 0;
    float m_fMeleeRange = 0;
    float m_fMeleeHit = 0;
    float m_fMeleeTime = 0;

    float m_fGasThrowRange = 0;
    float m_fGasThrowAngle = 0;
    float m_fGasThrowSpeed = 0;
    float m_fGasThrow = 0;
    float m_fGasThrowTime = 0;
    float m_fGasRange = 0;
    float m_fGasHeight = 0;
    float m_fGasLifetime = 0;
    float m_fGasSpeedRate = 0;
    float m_fGasCheckInterval = 0;

    /// One of his ways to shoot.
    struct Gun {
        int damage = 0;
        float accuracy = 0;
        float hit = 0;  ///< when in its animation
        float ready = 0;
        float shoot = 0;
        float end = 0;
        float interval = 0;
        float range = 0;
    };
    Gun m_NormalAttack, m_HidingShot, m_AimShot;
    float m_fNormalAngle = 0;
    float m_fSideStep = 0;  ///< out of his hiding place
    float m_fAimTime = 0;
    float m_fLeastHidingDistance = 0;  ///< of the players, on average

    float m_fHidingThrowAngle = 0;
    float m_fHidingThrowSpeed = 0;
    float m_fHidingThrowAside = 0;
    float m_fHidingThrow = 0;
    float m_fHidingThrowTime = 0;
};

/// What his levels call him may differ; his values always stand there.
inline constexpr const char* kLongbillScripts = "WesleyLongbill";

class WesleyLongbillController : public WithLife<AI3DezivIdovur_ObjectController, WesleyLongbillMind> {
public:
    using WithLife::WithLife;

    using WithLife::Reset;
    using WithLife::Update;
    bool Init() override;
    void Reset() override;
    void Update(float seconds) override;
    void OnDamaged(HOBJECT attacker, const DamageStruct* hit) override;
    void OnOwnerDeath() override;

    void SpawnGasSmoke(const LTVector& point);
    WesleyLongbillSettingC4* GetSettingC4() const;  ///< null for none, and when it is finished
    void RemoveCreations();

private:
    struct StateRow;
    static const StateRow kStates[];

    void LoadTuning();

    // His life

    void StartCooldown(Pause pause);
    bool IsCoolingDown(Pause pause) const;
    void UpdateCooldowns(float seconds);
    bool RollRunPriority(Chance chance) const;
    bool WantsTo(Pause pause, Chance chance) const { return !IsCoolingDown(pause) && RollRunPriority(chance); }
    void OnGroggyDamage(const DamageStruct& hit);
    bool IsInGasSmoke(CCharacter& player) const;
    void UpdateGasSmokes(float seconds);
    void FreeFromGas();

    // States

    bool IsActionOver() const { return m_fStateElapsed >= m_fStateDuration; }
    bool IsActionDue(float seconds) const { return !m_bActionDone && m_fStateElapsed >= seconds; }
    void Change(State state) { FSM::ChangeState(state); }
    void ChangeToNext() { FSM::ChangeState(m_nNextState); }
    void ChangeTo(State state, State next);  ///< which comes after it
    void LeapTo(State next) { ChangeTo(kLeap, next); }
    void BeginAction(float seconds);  ///< he has so long for it

    void GiveUp();
    void BecomeGroggy() { Change(kGroggy); }
    void IdleBegin();
    void IdleUpdate();
    void GroggyBegin();
    void GroggyUpdate();
    void GroggyEnd();
    void SettingC4Begin();
    void SettingC4Update();
    void SettingC4End();
    void SettingC4Groggy();
    void MeleeAttackBegin();
    void MeleeAttackUpdate();
    void ThrowGasShellBegin();
    void ThrowGasShellUpdate();
    void ThrowGasShellEnd();
    void AimShootingBegin();
    void AimShootingUpdate();
    void AimShootingEnd();
    void LeapBegin();
    void LeapUpdate();
    void LeapEnd();
    void ReloadBegin();
    void ReloadUpdate();
    void WalkBegin();
    void WalkUpdate();

    void HidingBegin();
    void HidingUpdate();
    void HidingShootingReadyBegin();
    void HidingShootingReadyUpdate();
    void HidingShootingBegin();
    void HidingShootingUpdate();
    void HidingShootingEndBegin();
    void HidingShootingEndUpdate();
    void HidingNormalShootingBegin();
    void HidingNormalShootingUpdate();
    void HidingThrowGasShellBegin();
    void HidingThrowGasShellUpdate();

    // Attacks

    CCharacter* GetVictim() const;      ///< null when he is dead or gone
    std::int8_t GetVictimSlot() const;  ///< -1 for none
    bool CanNormalAttack(CCharacter& player) const;
    bool CanShootFromSide(CCharacter& player, bool left) const;
    LTVector GetSidePoint(float distance, bool left) const;
    bool NeedsReload() const { return m_nShotCount >= m_nReloadShots; }
    bool FindMeleeTarget();
    bool StrikesWhoComesNear();  ///< true: that has begun
    bool PickGasShellTarget();
    bool PickAimShootingTarget();
    State ChooseHidingAttack();
    void DoMeleeAttack(CCharacter& victim);
    void Fire(CCharacter& victim, const Gun& gun, const char* skill);  ///< and may miss
    void DoAimShooting(CCharacter& victim);
    void Hit(CCharacter& victim, int damage, const char* skill);
    void PlaceSettingC4();
    void ThrowGasShell(const LTVector& from, const LTVector& target, float angle, float speed);
    void SendShootInterval(const Gun& gun) const;

    // Places

    void LoadPoints();
    std::vector<Point> FindPoints(const char* countKey, int firstNode) const;
    std::optional<LTVector> FindLeapPoint() const;
    std::optional<LTVector> PickHidingPoint();  ///< and takes its rotation
    void PickAimShootingPoint(CCharacter& victim);
    std::optional<LTVector> TakeC4Place();
    std::optional<LTVector> ChooseLanding();
    bool Launch();  ///< false: nothing leads anywhere
};
