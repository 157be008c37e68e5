/*
 * Gives the acid pot a killer filter and a weapon with a delayed blast. The weapon binds a named
 * timer when it enters the inventory, firing starts that timer, and its callback bursts and then
 * detonates the pot.
 */
#include "modes/defence/monsters/kaboom_pot.h"

#include "ai/animation_names.h"
#include "ai/scripted/inventory.h"
#include "ai/unarmed_hits.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/utils.h"

REGISTER_CLASS(KaboomPot);
REGISTER_CLASS(KaboomPotWeapon);

namespace {

constexpr char kBlastTimer[] = "KaboomPotSuicideAttack";

}  // namespace

void KaboomPot::LoadKindRecord() {
    AI2ServerObject::LoadKindRecord();
    m_Blast.players.weapon = kFollowUpWeapon;
    ReadPotValues("KaboomPot");
    ApplyGradeScale();
}

/// Only people get what it kills.
void KaboomPot::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // A killer who is no player is passed on as null; the test for null comes first because there
    // may be no killer.
    AcidPot::OnDeath(killer && HasObjectKindFlags(kKindPlayer, killer->m_hObject) ? killer : nullptr, blow);
}

void KaboomPotWeapon::OnAddedToInventory() {
    m_FireType[0] = kCustomFire;
    m_FireAnimIndex[0] = kAnimSkill;
    m_FireInterval[0] = 5;
    for (MonsterBlast::Hit* const hit : {&m_Blast.monsters, &m_Blast.players, &m_Blast.weapons})
        hit->weapon = kFollowUpWeapon;
    ReadScriptValues({{"KaboomPot_BoomRange", &m_Blast.radius, 0, kCentimetres},
                      {"KaboomPot_Damage4Monster", &m_Blast.monsters.damage, 150},
                      {"KaboomPot_Damage4User", &m_Blast.players.damage, 30},
                      {"KaboomPot_Damage4Tower", &m_Blast.weapons.damage, 30}});
    // Has to follow the read: it copies the radius, and before that it would take over the old
    // one.
    m_FireRange[0] = m_Blast.radius;
    m_pInventory->BindTimerCallback(kBlastTimer, [this] { SuicideBlast(); });
}

void KaboomPotWeapon::HandleFireType2() {
    float delay = 0;
    ReadScriptValues({{"KaboomPot_Weapon_Delay", &delay, 0}});
    m_pInventory->SetTimer(delay, false, kBlastTimer);
}

void KaboomPotWeapon::SuicideBlast() {
    auto& pot = static_cast<KaboomPot&>(*m_pOwner);
    // Goes from left to right: without a target there is no burst, and if the burst returns false
    // the pot isn't detonated.
    if (FaceTarget() && Burst(pot, pot.GetPosition(), m_Blast, &pot)) pot.DetonateSelf();
}
