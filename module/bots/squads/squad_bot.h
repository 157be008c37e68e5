// A bot with a squad: it does what the squad says, and tells it what happens. Game type 32.
#pragma once

#include "bots/bot.h"
#include "bots/squads/mediator.h"
#include "bots/squads/mover.h"

#include <optional>

class CWeapon;

class AIServerObject_Squad_Bot : public AIServerObject_Bot, public CColleagueClass {
public:
    AIServerObject_Squad_Bot();
    ~AIServerObject_Squad_Bot() override;

    // Its bodies in place of those of AIServerObject_Bot: squad_bot.cpp

    void InitialUpdate(void* data, float value, bool aiObject) override;
    void Update() override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    bool OnReqCanDefuseC4() override;
    void OnNoise(HOBJECT source, BotNoise kind) override {}
    void UpdateMovement(float seconds) override;
    void SetMoveStance(BotStance stance, bool force) override;
    void JumpToCurrentPoint() override;

    // squad_bot_fight.cpp

    HOBJECT FindAttackTarget(float radius, float cosineLimit, bool skipsBots) override;
    bool HasLineOfSight(HOBJECT object) override;
    void SetAttackTarget(HOBJECT object) override;
    virtual bool ThrowGrenadeWithRotation(const LTRotation& rotation);  ///< false, also after a throw
    /// Along the ground, to a living enemy within that distance.
    std::optional<LTVector> FindEnemyDirection(float radius) const;
    void PrepareGrenadeThrow(const LTRotation& rotation, const LTVector& target);
    void ThrowPreparedGrenade();
    void FinishGrenadeAttack();
    const LTVector& GetGrenadeTarget() const { return m_vGrenadeTarget; }

    // For the squad, its plans and the states.

    BotMode::MoveController& GetMoveController() { return m_Mover; }
    const BotMode::MoveController& GetMoveController() const { return m_Mover; }
    void ForceLeaderSquadMove(bool force);  ///< back to what the squad wants
    void StartPlantC4();
    void StartDefuseC4();
    void SetFollowUpAttack(int state);  ///< once it is ready; a BotStateKind
    int GetFollowUpAttack() const { return m_eFollowUpAttack; }
    void LookAlong(const LTVector& direction);
    void EndGrenadeStance();
    void JumpLeaderTo(const LTVector& from, const LTVector& to);
    bool IsLandingSettled() const { return !m_LandingTimer.IsRunning(); }
    bool HasGrenadeAmmo() const;
    void PickUpWeapon(CWeapon& weapon);

private:
    BotMode::MoveController m_Mover;
    int m_eFollowUpAttack = 0;
    LTRotation m_rGrenadeRotation;
    LTVector m_vGrenadeTarget;
    TimeController m_LandingTimer;
};
