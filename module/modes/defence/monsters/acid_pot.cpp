/*
 * Loads the settings of a monster that is its own bomb and ties its blast to its death. The
 * controller walks it to its target and then has it kill itself, so that an arrival and a death by
 * someone else's hand both lead to the burst in OnDeath.
 */
#include "modes/defence/monsters/acid_pot.h"

#include "ai/scripted/tree_leaves.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "modes/defence/monsters/common/targets.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "script/script_host.h"
#include "shell/class_registration.h"

REGISTER_CLASS(AcidPot);

std::unique_ptr<AIObjectController> AcidPot::CreateController() { return std::make_unique<AcidPotController>(this); }

void AcidPot::LoadKindRecord() {
    constexpr std::uint16_t kAcid = 1254;
    WithLife::LoadKindRecord();
    m_Blast.monsters = {.weapon = kAcid, .type = kDamageSpecialWeapon};
    m_Blast.players.weapon = kFollowUpWeapon;
    ReadPotValues("AcidPot");
    // Comes last, so that the grade scales the values that the scripts have just set.
    ApplyGradeScale();
}

void AcidPot::ReadPotValues(const std::string& kind) {
    // The kind is the prefix of every script name: "AcidPot" reads AcidPot_BoomRange and so on.
    // The last number is the default.
    ReadKindValues(kind, 900);
    ReadScriptValues({{kind + "_SearchRange", &m_fSearchRange, 20, kCentimetres},
                      {kind + "_Damage4Monster", &m_Blast.monsters.damage, 10},
                      {kind + "_Damage4User", &m_Blast.players.damage, 10},
                      {kind + "_Damage4Tower", &m_Blast.weapons.damage, 10},
                      {kind + "_BoomRange", &m_Blast.radius, 5, kCentimetres}});
}

void AcidPot::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // The usual death follows only if Burst returns true.
    if (Burst(*this, GetPosition(), m_Blast, killer)) WithLife::OnDeath(killer, blow);
}

void AcidPot::DetonateSelf() {
    if (CanBeKilled()) Kill(0, this, kDamageUnscaled, kNoWeapon);
}

bool AcidPotController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    return WeaponsThenCore(present, other, HunterController::CanChangeTarget(present, other));
}

void AcidPotController::AddFight(MonsterTree& tree) {
    // The steps of the sequence run in order, so the detonation waits until the move toward the
    // target is through.
    auto& fight = tree.While({tree.OnGround(), tree.HasAttackTarget()}).Add<SequentialNode>();
    fight.Add<AI2MoveTowardTarget>();
    fight.Add<CallFunction>([this] { static_cast<AcidPot&>(Monster()).DetonateSelf(); });
}
