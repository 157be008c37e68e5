// The last boss of the canyon. He walks in, and then fights from one place with six great attacks.
#pragma once

#include "modes/tower_canyon/server_object.h"

struct UranusLife {
    int m_nPainDamageMax = 0;  ///< of the scripts: so much hurts him so that he shows it
    int m_nAngryDamageMax = 0;
    int m_nPainDamage = 0;  ///< since he has last shown it
    int m_nAngryDamage = 0;
    int m_nMarkedDamage = 0;      ///< of hits in his weak spot
    bool m_bMissionDone = false;  ///< with a fifth of his health taken there
};

class Uranus : public WithLife<AI3ServerObject, UranusLife> {
public:
    Uranus() { m_strTypeName = "Uranus"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    void CallScriptRespawn() override;
    void OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    bool IsMarkedHit(const DamageStruct& hit) override;
    void ScheduleNextUpdate() override;
    void SyncToClient(HCLIENT client) override;

private:
    void BookWeakSpot(int damage);
};
