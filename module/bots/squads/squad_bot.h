// A bot with a squad: it does what the squad says, and tells it what happens.
#pragma once

#include "bots/bot.h"
#include "bots/squads/mediator.h"
#include "bots/squads/mover.h"
#include "character/find_character.h"

#include <cstdint>
#include <optional>

class CWeapon;

class AIServerObject_Squad_Bot : public AIServerObject_Bot, public CColleagueClass {
public:
    AIServerObject_Squad_Bot() : m_Mover(*this) {}

    // Its bodies in place of those of AIServerObject_Bot: squad_bot.cpp

    void Update() override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    bool ResumedRespawn(bool nano) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    bool OnReqCanDefuseC4() override;
    void OnNoise(HOBJECT source, BotNoise kind) override {}
    void UpdateMovement(float seconds) override;  ///< tells the clients; the mover moves it
    float GetForwardsCosine() const override { return 0.7f; }
    void JumpToCurrentPoint() override { m_Mover.RandomJump(); }
    void OnJumpLanded() override;

    // squad_bot_fight.cpp

    HOBJECT FindAttackTarget(float radius, float cosineLimit, bool skipsBots) override;
    bool CanSeeTarget(HOBJECT object, float range, float cosineLimit) override;
    bool HasLineOfSight(HOBJECT object) override;  ///< also through what a shot goes through
    void SetAttackTarget(HOBJECT object) override;
    void AdjustHit(DamageStruct& hit) const override;
    /// Along the ground, to a living enemy within that distance, whatever stands between them.
    std::optional<LTVector> FindEnemyDirection(float radius) const;
    void PrepareGrenadeThrow(const LTRotation& rotation, const LTVector& target);
    void ThrowPreparedGrenade();
    void FinishGrenadeAttack();
    void TakeFirstWeapon();
    const LTVector& GetGrenadeTarget() const { return m_Squad.m_vGrenadeTarget; }  ///< where it throws from

    // For the squad, its plans and the states.

    BotMode::MoveController& GetMoveController() { return m_Mover; }
    const BotMode::MoveController& GetMoveController() const { return m_Mover; }
    void TellSquad(SquadBotEvent event) const { SendToMediator(tCharacterIndex, event); }
    void ForceLeaderSquadMove();  ///< whatever it does
    void StartPlantC4();
    void StartDefuseC4();
    void SetFollowUpAttack(int state);  ///< once it is ready; a BotStateKind
    int GetFollowUpAttack() const { return m_Squad.m_eFollowUpAttack; }
    void LookAlong(const LTVector& direction);
    void EndGrenadeStance();
    void JumpLeaderTo(const LTVector& target) { m_Mover.JumpTo(target); }
    void OnMoverArrived();
    bool IsLandingSettled();  ///< it doesn't jump again right after a landing
    bool HasGrenadeAmmo() const;
    void PickUpWeapon(CWeapon& weapon);  ///< the bomb, if it is near and its own team's

private:
    /// Begins anew with each life.
    struct SquadLife {
        std::uint32_t m_nSpawnTime = 0;  ///< clock, ms
        int m_eFollowUpAttack = 0;
        LTRotation m_rGrenadeRotation;
        LTVector m_vGrenadeTarget;
        TimeController m_LandingTimer;

        HOBJECT m_hAttacker;  ///< who has hurt it a moment ago
        TimeController m_AttackerTimer;
        HOBJECT m_hLastTarget;
        TimeController m_SeenAgainTimer;  ///< it has just found the last target again
        int m_nSurfaces = 0;              ///< that its last look went through
        bool m_bLosesPower = false;       ///< in one of them
    };

    void BeginSquadLife();
    void NoticeAttacker(const CCharacter& enemy) override;
    void ShowStance(bool force) override;
    bool CanShootAt(const LTVector& point, bool answersFire);

    BotMode::MoveController m_Mover;
    SquadLife m_Squad;
};

template <class Step>
void ForEachSquadBot(Step&& step) {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (auto* const bot = dynamic_cast<AIServerObject_Squad_Bot*>(GetCharacterInSlot(slot))) step(*bot);
}
