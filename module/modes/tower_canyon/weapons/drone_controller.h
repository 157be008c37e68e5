// Flies a drone beside its owner, looks for monsters before him, and shoots them.
#pragma once

#include "character/character.h"

#include <optional>

class AIServerObject;
class CAI2DefenceWeapon;

class CAIDefenceWeapon_DroneNewController {
public:
    enum State { kDeploy = 1, kSearch, kAttack, kFollow, kFollowAttack };  ///< as clients know them

    /// The drone is its owner. `isCash`: it hurts all kinds of monsters alike.
    CAIDefenceWeapon_DroneNewController(const CAI2DefenceWeapon& drone, bool isCash);
    void Start();
    void Update(float seconds);

private:
    /// How it gathers speed. Speeds are ways in cm from one update to the next.
    struct Engine {
        float acceleration = 0, maxSpeed = 0;
        float brakeGap = 0;  ///< cm before the end of its way
        float Accelerate(float speed, bool goesOn, float seconds) const;
    };
    struct Step {
        LTVector place;
        bool arrives = false;
    };

    void LoadTuning();
    void ChangeState(State state);

    // --- Each state

    void Deploy(float seconds);
    void Search(CCharacter& owner, float seconds);
    void Sweep(CCharacter& owner, float seconds);
    void Attack(CCharacter& owner, float seconds);
    void Follow(CCharacter& owner, float seconds);
    void FollowAttack(CCharacter& owner, float seconds);

    // --- How it moves

    void Climb(float seconds);
    void ClimbAbove(CCharacter& owner) { m_Height = owner.GetPosition().y + m_fOwnerHeight; }
    void EndClimb();
    Step PlanStep(const LTVector& goal, const Engine& engine, float slowSpeed, float seconds);
    bool TakeStep(const Step& step);  ///< false: the level is in its way
    void Approach(CCharacter& owner, const AIServerObject& target, float seconds);
    void TurnTo(const LTVector& point, float share);
    void Face();  ///< its target, or straight on
    void Warp(CCharacter& owner);
    bool IsInPlace(CCharacter& owner, float slack) const;
    LTVector GetStartPoint(CCharacter& owner) const;
    bool MindsWalls() const;

    // --- Whom it shoots

    AIServerObject* KeepTarget();  ///< null when it is gone, or out of reach
    bool IsInReach(AIServerObject& monster) const;
    bool IsAhead(AIServerObject& monster) const;
    AIServerObject* SearchTarget(bool aside);  ///< `aside`: only those that aren't ahead
    void ShootAside(CCharacter& owner, AIServerObject* target, float seconds);
    void Shoot(CCharacter& owner, AIServerObject& target, float seconds);
    void StopFire();

    LTVector GetPlace() const;
    LTRotation GetRotation() const;

    const CAI2DefenceWeapon& m_Drone;
    const bool m_bCash;

    // What scripts set: cm, seconds, degrees.
    Engine m_Rise, m_Advance, m_Trace;
    float m_fOwnerGap = 0, m_fOwnerHeight = 0;
    float m_fAttackInterval = 0, m_fDamage = 0;  ///< of a shot
    float m_fMinRange = 0, m_fRange = 0, m_fAheadAngle = 0;
    float m_fFollowDelay = 0, m_fSweepAngle = 0, m_fSweepTime = 0;

    State m_eState{};
    float m_fStateTime = 0;
    int m_nTarget = -1, m_nFiredAt = -1;  ///< AI indices; clients know of the second one
    float m_fAttackTime = 0;              ///< 0: it can shoot
    std::optional<float> m_Height;        ///< to which it climbs
    LTVector m_vGoal;
    float m_fClimbSpeed = 0, m_fSpeed = 0;
    float m_fSweep = 0, m_fSweepSide = 1;  ///< from -1, left of where its owner looks, to 1
};
