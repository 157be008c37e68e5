// A bot that the server itself drives: in kGameTypeBotDeathMatch and kGameTypeBotMixedMatch, and in
// kGameTypeBotTeamMatch with a squad's orders (squads/squad_bot.h). Its controller decides, and this object can do what
// the states ask for.
#pragma once

#include "ai/server_object_base.h"
#include "bots/bot_data.h"
#include "bots/bot_state.h"
#include "bots/tuning.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>

class AIObjectController_Bot;
class AIObjectPathUtil_Bot;
class BotAimController;
class BotAnimationController;
class CWeapon;
namespace AIBot {
class JumpController_Bot;
}

class AIServerObject_Bot : public AIServerObjectBase, public BotDataContainer {
public:
    AIServerObject_Bot();
    ~AIServerObject_Bot() override;

    // --- Life, weapons, blindness: bot.cpp

    void InitialUpdate(void* data, float value, bool aiObject) override;  ///< makes the parts below
    void Update() override;                                               ///< ten times a second
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    bool ResumedRespawn(bool nano) override;
    void StartSuperModeFor(float seconds) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void ReleaseSecondaryAtDeath() override;
    void ReleaseParts() override;
    void SetFlashBlind(float percent, std::uint32_t milliseconds) override;
    bool IsBlinded() const { return m_fBlindTime > 0; }
    void LoadBotTableValues() override;

    const WeaponBute* GetWeaponRecord() const;  ///< of the weapon in hand; null without one
    int GetWeaponClassType() const override;
    int GetWeaponClass() const;           ///< of the weapon in hand, 0 to 13; 13 without one
    int GetWeaponSlotClass() const;       ///< the slot that it belongs to; 8 without one
    int FindUsableSlot(int first) const;  ///< that one if it holds a weapon, or else the lowest that does; 8 for none
    const BotTuning& GetTuning() const;   ///< for the weapon in hand

    // Its parts. Null before InitialUpdate and after ReleaseParts.

    AIObjectController_Bot* GetController() const { return m_pController.get(); }
    BotAnimationController* GetAnimation() const { return m_pAnimation.get(); }
    BotAimController* GetAim() const { return m_pAim.get(); }
    AIBot::JumpController_Bot* GetJump() const { return m_pJump.get(); }

    // --- Whom it sees and hears: bot_senses.cpp. The limit is the cosine of the angle to where it looks

    virtual HOBJECT FindAttackTarget(float radius, float cosineLimit, bool skipsBots);  ///< null for none
    virtual bool CanSeeTarget(HOBJECT object, float range, float cosineLimit);          ///< below 0: any range
    virtual bool HasLineOfSight(HOBJECT object);
    virtual void OnNoise(HOBJECT source, BotNoise kind);
    virtual void SetAttackTarget(HOBJECT object) { m_Fight.m_hTarget = object; }
    HOBJECT GetAttackTarget() const { return m_Fight.m_hTarget; }
    CCharacter* FindAttackTargetCharacter() const;  ///< null when it is gone
    bool IsInAttackRange() const;
    bool IsTargetTooHigh() const;  ///< for a blow
    void TrackCharacter(HOBJECT object);
    const LTVector& GetTrackPosition() const { return m_Fight.m_vTrackPosition; }
    void SetFreeLook(bool free) { m_Fight.m_bFreeLook = free; }

    // --- Shots, blows, grenades: bot_fight.cpp

    void StartBurst(int shots);
    bool IsBurstRunning() const { return m_Fight.m_nBurstShots > 0; }
    void SetAimError(int percent) { m_Fight.m_nAimError = percent; }
    bool FireAt(HOBJECT target);
    /// A shot of it is about to hit somebody.
    virtual void AdjustHit(DamageStruct& hit) const {}
    bool StartMeleeAttack(HOBJECT target, bool isFar);
    void MeleeHit(int attackKind);     ///< its animation has got there
    virtual bool ThrowGrenade();       ///< false, also after a throw
    bool TakeWeapon(int slot);         ///< at once, and whatever change was under way is off; false for the same one
    void StartWeaponChange(int slot);  ///< done in a moment; above 2: to the next one that it has
    bool CanAct() const;               ///< neither reloads nor changes weapons, and no animation keeps it busy
    bool HasAmmoInSlot(int slot) const;
    bool HasThrowable() const;
    bool IsHoldingThrowable() const;
    void SetReloadTime(int milliseconds);
    void UpdateFight();  ///< bursts, reloads, changes of weapons

    // --- Movement: bot_movement.cpp

    void SetMoveStance(BotStance stance, bool force);
    BotStance GetMoveStance() const { return m_Walk.m_eStance; }
    bool IsCrouching() const {
        return m_Walk.m_eStance == BotStance::Crouch || m_Walk.m_eStance == BotStance::CrouchWalk;
    }
    float GetMoveSpeed(float speed) const;
    virtual float GetWeaponSpeedFactor() const;
    void UpdateWalkAnimation();
    virtual float GetForwardsCosine() const { return 0.342f; }  ///< up to 70 degrees off it still runs forwards

    /// Both answer the end of the new way; nothing when there is none, or when it keeps to its present one.
    std::optional<LTVector> RequestPath(int pathPoint, BotStance stance);
    std::optional<LTVector> RequestPathToPosition(const LTVector& position, BotStance stance);
    LTVector RunTo(const LTVector& place);  ///< answers where it will get; its own place when there is no way
    bool IsNear(const LTVector& place);     ///< heights aside
    bool StopMoving(BotStance stance);      ///< false while its way leads over a jump: it goes on
    void SetOnPath(bool onPath);
    virtual void JumpToCurrentPoint();
    void JumpToPathPoint(int pathPoint);
    virtual bool IsLinkJumpPending() const;
    virtual void OnJumpLanded();
    virtual void UpdateMovement(float seconds);
    void UpdateArrival();  ///< goes on to the next point of its way, or asks its state for another way
    const LTVector* GetCurrentPoint() const;  ///< that it walks to; null for none
    LTVector PredictPosition(float seconds, bool stopsAtWalls) const;
    void ChooseFacing(const LTVector& direction);

    bool IsReachable(const LTVector& from, const LTVector& to, bool check) override;
    AIServerObjectBase* FindBlockingAIObject(const LTVector& from, const LTVector& to, LTVector& position) override;
    void OnBlocked(const LTVector& direction) override;

    BotFight m_Fight;
    BotWalk m_Walk;

protected:
    // Steps of a respawn and of an update, for both kinds of bots: bot.cpp

    void BeginLife();                         ///< before its place and weapons are known
    void StandReady();                        ///< once they are
    bool IsInLife(std::uint32_t life) const;  ///< m_nRespawnCount, as it was before something that may end it
    void GiveBotWeapons();
    void ApplyBotArmour();
    void UpdateBlindness(float seconds);
    void UpdateSpawnProtection(float seconds);
    virtual void ShowStance(bool force);                   ///< with an animation
    virtual void NoticeAttacker(const CCharacter& enemy);  ///< who has hit it while it had nothing to do

    /// The nearest enemy that it can see, whatever it is doing.
    HOBJECT FindVisibleEnemy(float radius, float cosineLimit, bool skipsBots);
    /// What it holds flies as it looks along `aim`.
    void LaunchGrenade(const LTVector& start, const LTRotation& aim);
    LTVector GetThrowStart(const LTRotation& aim) const;

private:
    bool FireOnce();
    void FirePellets(HOBJECT target, const CWeapon& weapon);
    bool RollHit(float metres) const;
    void StartReload(const CWeapon& weapon);
    void GoOnReloading();
    void FinishWeaponChange();

    void SetPathIndex(int index);
    std::optional<LTVector> StartOnPath(BotStance stance);
    void DropPath();
    bool HasLinkAhead() const;
    bool HasReached(const LTVector& point) const;
    void FollowPath(float seconds);
    void StepAlongPath(float seconds);
    void ContinueSideStep(float seconds);
    void SetVelocityToward(const LTVector& point);

    void UpdateBody();         ///< of the dead
    void CheckLowestHeight();  ///< who has fallen out of the level dies

    std::unique_ptr<AIObjectController_Bot> m_pController;
    std::unique_ptr<BotAnimationController> m_pAnimation;
    std::unique_ptr<BotAimController> m_pAim;
    std::unique_ptr<AIBot::JumpController_Bot> m_pJump;
    std::unique_ptr<AIObjectPathUtil_Bot> m_pPathUtil;

    std::array<int, 4> m_anWeaponItem{-1, -1, -1, -1};  ///< by slot; -1 for none
    std::array<int, 2> m_anArmourKey{-1, -1};
    float m_fBlindTime = 0;  ///< seconds
};
