// A computer player: a character without a client. One client drives all of them and hears of what happens to them.
#pragma once

#include "character/character.h"
#include "shell/pace.h"

class CAIObj : public CCharacter {
public:
    CAIObj();
    ~CAIObj() override;

    void InitialUpdate(void* data, float value, bool aiObject) override;
    void Update() override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    bool ResumedRespawn(bool nano) override;
    void StartSuperModeFor(float seconds) override;
    bool OnMsgFire(std::string_view key) override;
    bool OnReload() override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override { OnAIDeath(killer, blow); }
    void OnPlayerNoDie(CCharacter* killer, const DeathBlow& blow) override;
    void CountKill(const KillRecord& kill) override;
    void SendAIScore() override;
    void SendAntiNanoShieldCount() override;
    void SendAIShotInfo() override;
    void SendWeaponSlotInfoToClient(int option) override;
    void SendNanoMaxHp() override;
    virtual void OnAIDeath(CCharacter* killer, const DeathBlow& blow);

    HCLIENT m_hControllerClient;  ///< without one, nobody hears of it
    Pace m_Shots;                 ///< those that may hurt somebody
    Pace m_Hits;                  ///< that are reported by themselves

private:
    void AskForProtectionEnd();
    void AnnounceRespawn(const LTVector& position);
    void TellController(MessageReader message) const;

    float m_fProtectionClock = 0;  ///< engine time up to which his protection is used up
};
