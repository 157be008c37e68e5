// A trooper with a jet pack. As soon as he is there he looks for a place near the nearest player, shows it for two
// seconds, leaps to it, and hurts all around. NormalJetPackTrooper is the same one without that.
#pragma once

#include "modes/defence/monsters/trooper.h"

struct JetPackLife {
    TimeController m_StormPreparation;
    bool m_bStorming = false;  ///< the leap is planned or under way
    LTVector m_vStormTarget;
};

class JetPackTrooper : public WithLife<BattleShipTrooper, JetPackLife> {
public:
    JetPackTrooper() { m_strTypeName = "JetPackTrooper"; }
    const char* GetWeaponClass() const override { return "JetPackTrooperWeapon"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int team) override;
    void OnUpdate(float seconds) override;
    void SendRespawnData() override;
    void StartLandingWait() override;

    bool CanAct() const override { return !m_StormPreparation.IsRunning() && HasLanded(); }
    virtual bool StormsOnArrival() const { return true; }

private:
    void BeginStorm();
    void Leap();
    void HurtAllAround();

    float m_fFindRange = 0, m_fDamageRange = 0;  ///< cm
    float m_fStormDamage = 0;
    float m_fStormSpeed = 0;    ///< of its clock
    float m_fLandingDelay = 0;  ///< seconds
};

class NormalJetPackTrooper : public JetPackTrooper {
public:
    NormalJetPackTrooper() { m_strTypeName = "NormalJetPackTrooper"; }
    bool StormsOnArrival() const override { return false; }
};
