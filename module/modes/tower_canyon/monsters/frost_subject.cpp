// Where it dies, its blood may lie for a while and hurt whoever comes near.

#include "modes/tower_canyon/monsters/common/skill_messages.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/server_object.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/random.h"

namespace {

// Read anew from the scripts at each respawn; a missing entry gives 0, and with 0 percent no blood
// is left.
struct FrostSubjectLife {
    int m_nBloodPercent = 0;  ///< how often
    float m_fBloodTime = 0;   ///< seconds
    float m_fBloodDamage = 0;
};

}  // namespace

class FrostSubject : public WithLife<AI3ServerObject, FrostSubjectLife> {
public:
    FrostSubject() { m_strTypeName = "FrostSubject"; }
    void CallScriptRespawn() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
};
REGISTER_CLASS(FrostSubject);

void FrostSubject::CallScriptRespawn() {
    WithLife::CallScriptRespawn();
    ReadScriptClassValues(m_strScriptClass, {{"IceBlood", &m_nBloodPercent, 0},
                                             {"IceBloodTime", &m_fBloodTime, 0},
                                             {"IceBloodDamage", &m_fBloodDamage, 0}});
}

void FrostSubject::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    AI3ServerObjectManager* const monsters = GetAI3Manager();
    // The draw runs from 0 to 99: with 30 percent, 0 to 29 leave blood, and 100 or more does so
    // each time. Checked before the base handles the death, while `m_bAlive` can still tell a
    // first death from a repeated one.
    if (m_bAlive && monsters && Rand() % 100 < m_nBloodPercent) {
        // Clients hear only the place on the ground and the duration; the damage stays with the
        // area on the server.
        AnnounceSkillStep(*this, FindGroundPoint(GetPosition(), false), m_fBloodTime);
        monsters->AddDamageArea(*this, m_fBloodTime, m_fBloodDamage);
    }
    // Runs with or without blood, as the death itself must still be handled.
    WithLife::OnDeath(killer, blow);
}
