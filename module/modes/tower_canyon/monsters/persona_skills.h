// What the Persona can do beside its blows. Each skill goes through numbered phases, of which the clients hear.
#pragma once

#include "ai/life.h"
#include "engine/types.h"

#include <array>
#include <string>

class DamageSite;
class Persona;
class PersonaSkillSet;

struct PersonaSkillLife {
    bool m_bActive = false;
    int m_nPhase = -1;       ///< -1 for none
    float m_fElapsed = 0;    ///< seconds since it began
    float m_fPhaseTime = 0;  ///< seconds since the phase began
    float m_fCoolDown = 0;   ///< seconds until it may begin again

    // Of the scripts: members with the skill's name before theirs, like "Grenade_Duration". So are those of each skill.
    int m_nDifficulty = 0;     ///< of the match, from which on it is used
    float m_fProbability = 0;  ///< 0 to 1
    float m_fDuration = 3;     ///< seconds, as the next one
    float m_fCoolTime = 3;     ///< from start to start
};

class PersonaSkill : public PersonaSkillLife {
public:
    PersonaSkill(Persona& owner, int type, const char* name) : m_Owner(owner), m_nType(type), m_sName(name) {}
    virtual ~PersonaSkill() = default;

    virtual void Reset() { static_cast<PersonaSkillLife&>(*this) = {}; }  ///< a new life of the boss
    virtual void LoadSettings();
    virtual bool IsIdle() const { return !m_bActive; }  ///< the boss may move and fight
    virtual bool CanStart();                            ///< draws whether it begins now
    void Start();
    void Update(float seconds);
    virtual void End(bool final);  ///< final: with the boss's life

protected:
    virtual void OnStart() {}
    virtual void UpdatePhase(float seconds) {}

    bool IsDifficult() const;
    bool RollProbability() const;
    void SetPhase(int phase, float value = 0);
    float GetBonusDamage() const;  ///< of the match's grade

    Persona& m_Owner;
    const int m_nType;
    const std::string m_sName;
};

/// Players have hurt it enough while it drew breath: it stands there, and their hits do more.
struct PersonaGroggyLife {
    float m_fDamageToStart = 0;
    float m_fDamage = 0;
};
class PersonaGroggySkill : public WithLife<PersonaSkill, PersonaGroggyLife> {
public:
    explicit PersonaGroggySkill(Persona& owner) : WithLife(owner, 0, "Groggy") {}
    void LoadSettings() override;
    bool CanStart() override { return false; }
    void End(bool final) override;
    void AccumulateDamage(float amount);

private:
    void OnStart() override;
    void UpdatePhase(float seconds) override;
};

/// On hard floors: it goes to the middle, and its blow shakes all around.
struct PersonaDragonStrikeLife {
    float m_fReadyTime = 0;
    float m_fDamage = 0;
    float m_fDamageRange = 0;  ///< cm
    float m_fStrikeTime = 0;   ///< seconds that its animation takes
    LTVector m_vStrikePoint{0, -4980, 0};
};
class PersonaDragonStrikeSkill : public WithLife<PersonaSkill, PersonaDragonStrikeLife> {
public:
    explicit PersonaDragonStrikeSkill(Persona& owner) : WithLife(owner, 1, "DragonStrike") {}
    void LoadSettings() override;
    bool CanStart() override;

private:
    void OnStart() override;
    void UpdatePhase(float seconds) override;
};

/// On hard floors: for a while it is faster and stronger, and goes on fighting.
struct PersonaAdrenalinLife {
    float m_fReadyTime = 0;
    float m_fDamageRate = 1;
    float m_fSpeedRate = 1;
};
class PersonaAdrenalinSkill : public WithLife<PersonaSkill, PersonaAdrenalinLife> {
public:
    explicit PersonaAdrenalinSkill(Persona& owner) : WithLife(owner, 2, "Adrenalin") {}
    void LoadSettings() override;
    bool IsIdle() const override { return !m_bActive || m_nPhase == 1; }
    bool CanStart() override;
    void End(bool final) override;
    float GetSpeedRate() const { return m_bActive ? m_fSpeedRate : 1; }

private:
    void OnStart() override;
    void UpdatePhase(float seconds) override;
    void SetDamageRate(float rate);
};

/// A bottle sets one of three places of the floor on fire.
struct PersonaFireBottleLife {
    struct FireField {
        HOBJECT site;  ///< null where the level has none
        LTVector place;
        float burnTime = 0;  ///< seconds that are left
    };
    std::array<FireField, 3> m_Fields;
    int m_nField = 0;
    bool m_bThrown = false;
    float m_fReadyTime = 0;
    float m_fThrowSpeed = 0;  ///< cm a second
    float m_fThrowAngle = 0;  ///< degrees
    float m_fDamage = 0;
    float m_fFieldTime = 0;  ///< seconds that it burns
};
class PersonaFireBottleSkill : public WithLife<PersonaSkill, PersonaFireBottleLife> {
public:
    explicit PersonaFireBottleSkill(Persona& owner) : WithLife(owner, 3, "FireBottle") {}
    void LoadSettings() override;
    bool CanStart() override;
    void End(bool final) override;
    void UpdateFields(float seconds);  ///< they burn on after the skill
    void IgniteField(int field);
    void TellOfFires(HCLIENT client) const;  ///< who has joined late

private:
    void OnStart() override;
    void UpdatePhase(float seconds) override;
    int ChooseField() const;
    void Throw();
};

/// It breathes fire at whoever stands in front of it.
struct PersonaSpitFireLife {
    float m_fSpitTimer = 0;  ///< seconds since the last one
    float m_fReadyTime = 0;
    float m_fSpitTime = 0;
    float m_fRange = 0;       ///< cm
    float m_fRangeAngle = 0;  ///< degrees, both sides together
    float m_fFirstDamage = 0;
    float m_fContinualDamage = 0;  ///< each second
};
class PersonaSpitFireSkill : public WithLife<PersonaSkill, PersonaSpitFireLife> {
public:
    explicit PersonaSpitFireSkill(Persona& owner) : WithLife(owner, 4, "SpitFire") {}
    void LoadSettings() override;
    void End(bool final) override;
    bool IsDrawingBreath() const { return m_bActive && m_nPhase == 0; }

private:
    void OnStart() override;
    void UpdatePhase(float seconds) override;
    bool Spit(float damage);  ///< false when that has ended the boss's time in the match
};

struct PersonaGrenadeLife {
    float m_fReadyTime = 0;
    float m_fThrowSpeed = 0;  ///< cm a second
    float m_fThrowAngle = 0;  ///< degrees
    float m_fDamage = 0;
    float m_fDamageRange = 0;  ///< cm
};
class PersonaGrenadeSkill : public WithLife<PersonaSkill, PersonaGrenadeLife> {
public:
    explicit PersonaGrenadeSkill(Persona& owner) : WithLife(owner, 5, "Grenade") {}
    void LoadSettings() override;

private:
    void OnStart() override;
    void UpdatePhase(float seconds) override;
};

class PersonaSkillSet {
public:
    explicit PersonaSkillSet(Persona& owner);

    void Reset();
    void LoadSettings();
    void Update(float seconds, bool mayPick);  ///< one begins when none runs
    void EndAll(bool final);
    bool AreAllIdle() const;

    PersonaGroggySkill m_Groggy;
    PersonaDragonStrikeSkill m_DragonStrike;
    PersonaAdrenalinSkill m_Adrenalin;
    PersonaFireBottleSkill m_FireBottle;
    PersonaSpitFireSkill m_SpitFire;
    PersonaGrenadeSkill m_Grenade;

private:
    Persona& m_Owner;
    const std::array<PersonaSkill*, 6> m_Skills;  ///< in the order in which they are asked
};
