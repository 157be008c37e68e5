// What players and computer players have in common in kGameTypeZeda4Expansion with its expansion. A parasite in a
// soldier makes a mutant of him when its time is up, unless other soldiers shoot it out before.
#pragma once

#include "character/applied_hit.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "protocol/nano.h"
#include "shell/timers.h"

#include <cstdint>

/// The parasite in a soldier.
struct ParasiteState {
    bool m_bInfected = false;
    int m_nParasiteHealth = 0;
    int m_nTurningHealth = 0;  ///< with which he becomes a mutant
    TimeController m_InfectionTimer;
    std::uint8_t m_nInfector = kNoPlayer;
    HOBJECT m_hInfector;  ///< somebody else may have his slot by the end
    std::uint8_t m_nRemover = kNoPlayer;
    std::uint16_t m_nParasiteWeapon = kNoWeapon;
};

/// Beside his character.
class ExpansionFighter : private ParasiteState {
public:
    virtual ~ExpansionFighter() = default;

    bool IsInfected() const { return m_bInfected; }
    void ClearParasite();
    void TellOfParasite(HCLIENT newcomer) const;

    // What others do for him.

    virtual void OnParasiteRemoved() {}  ///< he has freed somebody
    virtual void HumanBossRecovery() {}  ///< he has killed somebody with his blade

protected:
    explicit ExpansionFighter(CCharacter& self) : m_Self(self) {}

    // Steps of his character.

    bool DivertHitOnSoldier(AppliedHit& applied);  ///< true for what parasites and their grenades change
    void TransformIntoNano(int health, int nanoId, std::uint8_t infector, bool notify, int value);
    bool SetKindOfExpansion(int nanoId);  ///< false for kinds that grow as elsewhere
    void SendNanoTo(HCLIENT client, int value) const;
    void UpdateParasite();
    void FinishDeath(CCharacter* killer, const DeathBlow& blow);
    void SendParasiteInfectionIndex(bool infected, int kind, HCLIENT client = {}) const;  ///< null: to all

private:
    void TakeMutantGrenade(AppliedHit& applied, CCharacter& mutant);
    void WearDownParasite(const AppliedHit& applied, CCharacter& soldier);
    void StartParasiteInfection(CCharacter& mutant, std::uint16_t weaponId);
    float GetInfectionTimeLeft() const;  ///< seconds
    void WaitForParasite() const;
    void FinishInfection();
    void SendNano(HCLIENT client, std::uint8_t infector, int value, std::uint16_t weaponId) const;

    CCharacter& m_Self;
};

bool IsParasiteInfected(const CCharacter* character);

/// A CPlayerObj or CAIObj with all that.
template <class Base>
class ExpansionCharacter : public Base, public ExpansionFighter {
public:
    ExpansionCharacter() : ExpansionFighter(static_cast<CCharacter&>(*this)) {}

    void Update() override {
        Base::Update();
        UpdateParasite();
    }
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override {
        Base::Respawn(nano, option, respawnCode);
        ClearParasite();
    }
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override {
        if (!this->m_bAlive) return;
        Base::OnDeath(killer, blow);
        FinishDeath(killer, blow);
    }

    bool RefusesHit(HOBJECT, const DamageStruct&) override { return false; }
    bool IsOnSideOf(const CCharacter& attacker) const override {
        return Base::IsOnSideOf(attacker) && (this->m_bNano || !IsInfected());
    }
    bool DivertHit(AppliedHit& applied) override { return !this->m_bNano && DivertHitOnSoldier(applied); }
    void TakeNanoAttack(AppliedHit& applied, CCharacter& mutant) override {
        // The claws are faster than the parasite.
        if (applied.m_Hit.m_eDamageType == kDamageMelee && this->m_nAntiNanoShield == 0) ClearParasite();
        Base::TakeNanoAttack(applied, mutant);
    }

    void BecomeNano(int health, int nanoId, std::uint8_t infector, bool notify, int value) override {
        TransformIntoNano(health, nanoId, infector, notify, value);
    }
    void SetNanoKind(int nanoId) override {
        if (!SetKindOfExpansion(nanoId)) Base::SetNanoKind(nanoId);
    }
    void SendNanoGhostIndex(HCLIENT client, int value) override { SendNanoTo(client, value); }
};
