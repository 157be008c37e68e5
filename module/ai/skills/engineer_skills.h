// The engineer of the boss arena: his mortar, and what his skills share.
#pragma once

#include "ai/skills/server_skill.h"

#include <array>
#include <cstdint>
#include <vector>

class CCharacter;

/// His skills hurt the players in slots 8 to 11.
inline constexpr int kEngineerVictims = 4;
CCharacter* GetEngineerVictim(int number);  ///< from 0; null when nobody lives there
CCharacter* DrawEngineerVictim();           ///< null for none

/// The spin and the mortar put each other to rest.
void RestSkill(const AIServerObject& owner, std::uint32_t type);

struct FireCannonShell {
    std::uint32_t m_nId = 0;  ///< the clients know it by this
    LTVector m_vTarget;
    TimeController m_LifeTimer;  ///< flight and fire together
    float m_fProgress = 0;       ///< of the flight
    float m_fFlightTime = 0;
    bool m_bLanded = false;  ///< and burns
};

/// Shells explode where a player stood, and leave a fire. They outlive the volley, but not the boss.
class ServerFireCannonSkill : public TunedSkill<FireCannonSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    void Release() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;
    void GiveBack() override;

    const std::vector<FireCannonShell>& GetShells() const { return m_Shells; }

private:
    enum Phase : int { kWindUp = 1, kFire = 2, kRecovery = 4, kFinished = 5 };
    struct Burn {
        bool m_bOn = false;
        TimeController m_Timer;  ///< then his screen blinks
        float m_fDamage = 0;     ///< not yet dealt
    };
    using Burned = std::array<bool, kEngineerVictims>;

    void SetPhase(Phase phase);
    void UpdateVolley();
    void FireShell();
    void UpdateShells();
    void Explode(FireCannonShell& shell);
    bool IsInFire(int number, const FireCannonShell& shell) const;
    void BurnPlayers(const FireCannonShell& shell, Burned& burned);
    void StopBurning(int number);
    void SendOutFire(const FireCannonShell& shell) const;

    std::vector<FireCannonShell> m_Shells;
    std::uint32_t m_nNextShell = 0;
    bool m_bFiring = false;
    Phase m_nPhase = kWindUp;
    int m_nShotsFired = 0;
    TimeController m_ShotTimer;
    std::array<Burn, kEngineerVictims> m_Burns;
};
