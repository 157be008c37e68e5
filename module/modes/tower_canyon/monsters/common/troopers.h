// The canyon's troopers. They think in states, whose numbers the clients know. What they share comes in layers:
//
//     SeekerController    looks for a target and runs after it
//     LeaperController    leaps down from where it comes, and strikes whoever stands where it lands
//     GunmanController    looks for people, strikes at those who are near, and has a gun for the others
//
// A kind defines its states in Init. Its Reset calls the base's, reads its own values and enters state 0.
#pragma once

#include "ai/scripted/target_finders.h"
#include "modes/tower_canyon/canyon/object_controller.h"
#include "modes/tower_canyon/server_object.h"

#include <cstdint>

class SeekerController : public AI3DezivIdovur_ObjectController {
public:
    SeekerController(AI3ServerObject* owner, std::uint32_t prey);  ///< of SearchMask
    void Reset() override;

protected:
    bool IsInPool() const { return Monster().m_strScriptClass.empty(); }  ///< or on its way there: it has no scripts
    void Look() { m_Finder.Tick(*this); }
    void ChangeStateWithin(int state, float least, float most);  ///< after a random time, in seconds
    float GetTargetDistanceSqr() const;

    DezivIdovurAgroFinder m_Finder;
    DezivIdovurAgroChaser m_Chaser;
};

class LeaperController : public SeekerController {
public:
    using SeekerController::SeekerController;
    void OnOwnerDeath() override;

    enum FirstState { kAppears, kLands, kHasLanded };

protected:
    void DefineAppearance();                               ///< the state 0
    void Land(float radius, float damage, float longest);  ///< it stands there for up to so many seconds
    virtual int GetDeadState() const = 0;
};

/// Nothing hits it before it has landed.
class LeapingTrooper : public AI3ServerObject {
public:
    bool CanBeHurt(int damageType) const override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;

private:
    bool HasLanded() const;
};

struct GunmanMind {
    std::uint32_t m_nLastBlow = 0;  ///< clock, ms; also when it began to fight
    std::uint32_t m_nLastGun = 0;

    // Of its scripts.
    float m_fMeleeRange = 0;
    float m_fMeleeTimeOut = 0;  ///< seconds without a blow after which it thinks of its gun
    float m_fGunCoolTime = 0;
};

class GunmanController : public WithLife<LeaperController, GunmanMind> {
public:
    explicit GunmanController(AI3ServerObject* owner);
    void Reset() override;

protected:
    enum State { kDecides = kHasLanded, kSeeks, kFights, kTakesGun, kDead = 7 };

    void DefineFirstStates();  ///< all before kFights
    int GetDeadState() const override { return kDead; }
    virtual bool CanUseGun() = 0;
    bool FindsPrey();  ///< looks for it, and thinks again where there is none
    bool IsInMeleeRange() const;
    bool IsGunReady() const { return HasPassed(m_nLastGun, m_fGunCoolTime); }
    static bool HasPassed(std::uint32_t since, float seconds);

private:
    void Decide();
    void GoSomewhere();
    void Seek();
};
