/*
 * Deals the damage of an explosion to everybody in a sphere, with a separate hit for each kind of
 * victim. Players are hurt in the monster's name, monsters in its killer's, and placed weapons in
 * nobody's.
 */
#include "modes/defence/monsters/common/blast.h"

#include "character/damage.h"
#include "modes/defence/server_object.h"
#include "shell/globals.h"
#include "shell/utils.h"

bool Burst(AI2ServerObject& monster, const LTVector& centre, const MonsterBlast& blast, const CCharacter* killer) {
    const SameLife sameLife(monster);
    const HOBJECT own = monster.m_hObject, blamed = killer ? killer->m_hObject : HOBJECT{};
    const auto send = [](const MonsterBlast::Hit& hit, HOBJECT sender, HOBJECT victim) {
        DamageStruct{.m_fDamageAmount = hit.damage, .m_tWeaponType = hit.weapon, .m_eDamageType = hit.type}.Send(
            sender, victim, true);
    };
    const auto found =
        g_pServer->ObjectsInSphere(centre, blast.radius, kFindMonsters | kFindPlayers | kFindPlacedWeapons);
    for (const HOBJECT victim : found) {
        BaseClass* const object = g_pServer->ObjectOf(victim);  // an earlier one may have taken it along
        // The blast data may be a member of the monster, as with SuicideBoomCrawler, so it isn't
        // read once that life is over.
        if (!object || !sameLife) continue;
        if (HasObjectKindFlags(kKindPlacedWeapon, victim)) {
            send(blast.weapons, {}, victim);
            continue;
        }
        const auto* const character = dynamic_cast<const CCharacter*>(object);
        if (!character || !character->m_bAlive || character->m_nHealth <= 0) continue;
        if (HasObjectKindFlags(kKindMonster, victim))
            send(blast.monsters, blamed, victim);
        else if (HasObjectKindFlags(kKindPlayer, victim))
            send(blast.players, own, victim);
    }
    // On false the caller must leave the monster alone.
    return static_cast<bool>(sameLife);
}
