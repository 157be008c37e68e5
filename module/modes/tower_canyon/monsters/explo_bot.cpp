// It runs after its target and blows itself up beside it. Whoever shoots it in time hears no explosion.

#include "ai/fight_tools.h"
#include "ai/scripted/weapon.h"
#include "character/damage_types.h"
#include "modes/defence/tree_leaves.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/server_object.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"

#include <utility>

namespace {

// Carries the blast from DelayedAttack, which knows the weapon, to OnDeath, which doesn't.
struct ExploBotLife {
    bool m_bDetonates = false;
    float m_fExplosionRadius = 0;
    float m_fExplosionDamage = 0;
};

// Hunts a target and starts attack 0 once that reaches it; the bomb itself goes off in
// ExploBot::DelayedAttack.
class ExploBotController : public AI3ObjectController {
public:
    using AI3ObjectController::AI3ObjectController;
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        tree.Hunt<AI2MoveTowardTarget>();
        tree.Attack({tree.IsInRangeOf(0)}, {0});
    }
};

}  // namespace

class ExploBot : public WithLife<AI3ServerObject, ExploBotLife> {
public:
    ExploBot() { m_strTypeName = "ExploBot"; }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<ExploBotController>(this);
    }
    void DelayedAttack(AIWeapon* weapon) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
};
REGISTER_CLASS(ExploBot);

void ExploBot::DelayedAttack(AIWeapon* weapon) {
    const auto* const bomb = dynamic_cast<const AIWeaponEx*>(weapon);
    // Goes off only for a custom-fire attack, while it lives and its target is still there and
    // active. The flag keeps a second call from starting another blast.
    if (!bomb || m_bDetonates || !m_bAlive || !g_pServer->ObjectOf(m_hTarget) || !g_pServer->IsActive(m_hTarget) ||
        bomb->GetFireType(bomb->GetAttackIndex()) != AIWeapon::kCustomFire)
        return;
    // The flag and both values must be set before Kill, because OnDeath reads them.
    m_bDetonates = true;
    m_fExplosionRadius = bomb->GetDamageRange(0);
    m_fExplosionDamage = static_cast<float>(bomb->GetAttackDamage(0));
    SetFacing(GetRotationForward(GetRotation()));
    const SameLife sameLife(*this);
    Kill(kKilledByLevel, this, kDamageUnscaled, -1);
    // Kill may end this life, so `sameLife` is asked before any member. If the bot survived, the
    // flag is cleared, or a later death by a shot would explode too.
    if (sameLife && m_bAlive) m_bDetonates = false;  // something has protected it
}

void ExploBot::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // The exchange clears the flag before the blow, so one detonation strikes once. A bot that was
    // shot has no flag set and skips the strike. When the strike ends the bot's time in the match,
    // the base's death handling must not run any more.
    if (std::exchange(m_bDetonates, false) &&
        !StrikePlayersAround(*this, GetPosition(), m_fExplosionRadius, {.damage = m_fExplosionDamage}))
        return;
    WithLife::OnDeath(killer, blow);
}
