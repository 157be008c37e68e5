// A computer player in game type 14 with its expansion.

#include "character/ai_obj.h"
#include "modes/nano/expansion_fighter.h"
#include "shell/class_registration.h"

class GameAIObj_Zeda4ModeExpansion : public ExpansionCharacter<CAIObj> {
public:
    void OnAIDeath(CCharacter* killer, const DeathBlow& blow) override {
        if (!m_bAlive) return;
        CAIObj::OnAIDeath(killer, blow);
        FinishDeath(killer, blow);
    }
};
REGISTER_CLASS(GameAIObj_Zeda4ModeExpansion);
