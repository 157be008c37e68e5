// A boss of the tower. Beside its blows it uses one of six skills at a time.
#pragma once

#include "modes/tower_canyon/monsters/persona_skills.h"
#include "modes/tower_canyon/server_object.h"

struct PersonaLife {
    bool m_bFacesTarget = false;  ///< it keeps turning to its target
};

class Persona : public WithLife<AI3ServerObject, PersonaLife> {
public:
    Persona();
    std::unique_ptr<AIObjectController> CreateController() override;
    void Reset() override;
    void ResetForReuse() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    void CallScriptRespawn() override;
    void OnUpdate(float seconds) override;
    void OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void SyncToClient(HCLIENT client) override;
    float GetMoveSpeed() override;

    PersonaSkillSet m_Skills{*this};
};
