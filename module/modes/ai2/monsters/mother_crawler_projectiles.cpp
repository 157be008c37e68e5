/*
 * Two projectiles that leave crawlers where they land and report their end to the clients, each
 * with a message of its own. One makes a single crawler without prey. The other notes its owner's
 * target and AI index when it is created, and uses them later for its crawlers and its damage.
 */
#include "ai/damage_types.h"
#include "ai/object_manager.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "modes/ai2/monsters/mother_crawler.h"
#include "rules/participants.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

REGISTER_CLASS(MotherCrawlerChildProjectile);
REGISTER_CLASS(MotherCrawlerUpFloorProjectile);

namespace {

void SendLanded(MessageNumber number, HOBJECT projectile) {
    MessageWriter message = Pack(number);
    message.WriteObject(projectile);
    SendToClient(message, {});
}

}  // namespace

MotherCrawlerChildProjectile::MotherCrawlerChildProjectile() { m_nObjectKind = 16; }

void MotherCrawlerChildProjectile::Arrive() {
    constexpr int kFirstPathPoint = 0;
    // Starts at the first point of the path and is given no target.
    RuleHook_CreateAIObject("BossChildSuicideBoomCrawler", m_vEnd, {}, {}, false, kFirstPathPoint);
    Wind_Projectile::Arrive();
}

void MotherCrawlerChildProjectile::SendDestroyMessage() {
    SendLanded(MSG_SC_AI2MODE_BATTLESHIP_MOTHERCRAWLER_PROJECTTILE_DESTROY, m_hObject);
}

MotherCrawlerUpFloorProjectile::MotherCrawlerUpFloorProjectile() { m_nObjectKind = 17; }

void MotherCrawlerUpFloorProjectile::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    Wind_Projectile::OnPrecreate(info, isFromLevel);
    const auto* const mother = dynamic_cast<const MotherCrawler*>(g_pServer->ObjectOf(m_Launch.owner));
    // If the owner is no mother crawler, prey and index stay as they were.
    if (!mother) return;
    m_hPrey = mother->GetTargetHandle();
    // The index is kept instead of the handle, so that DamageTarget looks her up afresh when the
    // hit lands.
    m_nMother = mother->GetAIIndex();
}

void MotherCrawlerUpFloorProjectile::Arrive() {
    constexpr int kCrawlers = 3, kNearestPathPoint = -1;
    const CCharacter* const prey = g_pCharacterMgr->GetCharacterByHandle(m_hPrey);
    // Without living prey no crawler appears, but the landing below still takes place. The prey's
    // life is checked before each of the three.
    for (int i = 0; prey && IsLiving(*prey) && i < kCrawlers; ++i)
        RuleHook_CreateAIObject("CocoonCrawler", m_vEnd, {}, m_hPrey, false, kNearestPathPoint);
    // Has to precede the base's arrival, which then finds the landing point as the target.
    m_Launch.target = m_vEnd;
    Wind_Projectile::Arrive();
}

void MotherCrawlerUpFloorProjectile::DamageTarget(HOBJECT object) {
    if (!g_pServer->ObjectOf(object)) return;  // one before it may have ended the round
    const AIServerObjectBase* const mother = FindAIObject(m_nMother);
    // If the mother can't be found any more, the damage still goes out, with an empty handle as
    // the attacker.
    DamageStruct{.m_fDamageAmount = m_Launch.damage, .m_tWeaponType = kFollowUpWeapon}.Send(
        mother ? mother->m_hObject : HOBJECT{}, object);
}

void MotherCrawlerUpFloorProjectile::SendDestroyMessage() {
    SendLanded(MSG_SC_AI2MODE_BATTLESHIP_MOTHERCRAWLER_UPFLOOR_PROJECTTILE_DESTROY, m_hObject);
}
