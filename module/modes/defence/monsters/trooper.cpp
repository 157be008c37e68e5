/*
 * Takes a trooper from its jump onto the deck to its death. UpdateWallJump drives the jump and
 * starts a wait when it is over. While that wait runs, HasLanded is false and so is CanAct, which
 * keeps the behaviour tree at rest and hits from counting towards a side step. OnUpdate holds the
 * trooper still until the wait ends.
 */
#include "modes/defence/monsters/trooper.h"

#include "character/damage.h"
#include "modes/defence/monsters/common/ship_landing.h"
#include "modes/defence/monsters/common/skill_messages.h"
#include "modes/defence/monsters/common/tree.h"
#include "shell/class_registration.h"

REGISTER_CLASS(BattleShipTrooper);

// --- From its landing to its death

void BattleShipTrooper::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    WithLife::OnSpawn(position, rotation, team);
    SendSkillEnd(*this, kAllTrooperSkills);
}

void BattleShipTrooper::UpdateWallJump() {
    if (UpdateShipJump(*this, "M-Rezen01", "M-Rezen02")) StartLandingWait();
}

void BattleShipTrooper::StartLandingWait() {
    constexpr std::uint32_t kUsualWait = 1500;  // ms
    m_LandingWait.Start(kUsualWait);
}

void BattleShipTrooper::OnUpdate(float) {
    if (HasLanded() || !m_bAlive) return;
    if (HasJustEnded(m_LandingWait))
        PlayMoveAnimation(*this);
    else
        Halt(*this);
}

void BattleShipTrooper::OnHit(const DamageStruct& hit, bool) {
    if (AI2ObjectController* const controller = GetAI2Controller(); controller && CanAct())
        controller->AddSideStepDamage(hit.m_fDamageAmount);
}

void BattleShipTrooper::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Taken before the base call and asked after it, so that the skill end goes out only if this
    // life is still the current one.
    const SameLife sameLife(*this);
    WithLife::OnDeath(killer, blow);
    if (sameLife) SendSkillEnd(*this, kAllTrooperSkills);
}

// --- What drives it

void TrooperController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    // Comes before the branches. CanAct is virtual, so a kind that overrides it changes this
    // condition too.
    tree.RestUnless({[this] { return static_cast<BattleShipTrooper&>(Monster()).CanAct(); }});
    AddBranches(tree);
}
