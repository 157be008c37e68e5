/*
 * Makes a dead monster explode among the other living monsters. DeathBlast fills a Blast with the
 * place, the weapon in hand, the damage and the radius, then walks the object manager's map and
 * passes one victim after another to BlastOne, which works out the damage at that distance and
 * applies it. The walk has to survive its own hits, since they can change the map and take the
 * skill's owner away.
 */
#include "ai/skills/ai_destruct_skill.h"

#include "ai/chains/attributes.h"
#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "shell/globals.h"

#include <algorithm>

struct ServerAIDestructSkill::Blast {
    LTVector centre;
    std::uint16_t weaponId;
    // This and the radius stay at 1000 when the table or its row is not found.
    float damage = 1000;
    float radius = 1000;
};

bool ServerAIDestructSkill::End() {
    if (HasOwner()) m_pOwner->ClearDeathList();
    return true;
}

bool ServerAIDestructSkill::DeathBlast(AIServerObject* monster) {
    constexpr int kBlastRow = 41;
    if (!monster || !g_pAIServerObjectManager) return true;
    Blast blast{.centre = monster->GetPosition(), .weaponId = GetWeaponIdInHand(*monster)};
    const HostTable* const table = g_pServer->GetHostTable(kSkillTable);
    if (const HostRow row = table ? table->FindRowById(kBlastRow) : HostRow{}) {
        blast.damage = row.Real("p_1");
        blast.radius = row.Real("p_2");
    }

    // Each hit can kill others, or end the level. New monsters have higher indices.
    const auto& monsters = g_pAIServerObjectManager->m_mapAIObjects;
    // The highest index at the start bounds the walk: with 3, 7 and 9 on the map, a monster that a
    // hit brings in as 10 is not blasted.
    const int dead = monster->GetAIIndex(), last = monsters.empty() ? -1 : monsters.rbegin()->first;
    for (auto next = monsters.begin(); next != monsters.end() && next->first <= last && HasOwner();) {
        const int index = next->first;
        auto* const victim = AsMonster(next->second);
        if (victim && victim->m_bAlive && index != dead) BlastOne(blast, *victim);
        // The next one is looked up by index, because a hit may have erased the entry that an
        // iterator stood on.
        next = monsters.upper_bound(index);
    }
    return true;
}

bool ServerAIDestructSkill::BlastOne(const Blast& blast, AIServerObject& victim) {
    int damage = 0;
    // Where no damage can be worked out for the victim, it is left alone.
    if (!FindAIAttribute(kAttributeRangeBoom)
             ->ComputeFalloffDamage(victim.m_hObject, blast.centre, blast.radius, blast.damage, damage))
        return false;
    DamageStruct hit{.m_fDamageAmount = static_cast<float>(damage),
                     .m_tWeaponType = blast.weaponId,
                     .m_eDamageType = kDamageExplosion,
                     .m_bNoDamageNotice = true};
    victim.ApplyDamage({}, hit);
    return true;
}

namespace {

const SkillRegistration<ServerAIDestructSkill> kAIDestruct{kSkillAIDestruct};

}  // namespace
