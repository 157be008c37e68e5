/*
 * Two projectiles bring crawlers to the point where they land. Each creates them at m_vEnd before
 * it hands over to its base class's Arrive, which finishes the flight. The second also carries a
 * prey, taken from the mother's target when the projectile is created, so a later change of her
 * target doesn't redirect its crawlers.
 */
#include "character/character_mgr.h"
#include "modes/defence/monsters/mother_crawler.h"
#include "protocol/game_objects.h"
#include "rules/participants.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"

REGISTER_CLASS(MotherCrawlerChildProjectile);
REGISTER_CLASS(MotherCrawlerUpFloorProjectile);

MotherCrawlerChildProjectile::MotherCrawlerChildProjectile() {
    m_nObjectKind = kObjectMotherCrawlerChild;
    m_nDestroyNotice = MSG_SC_AI2MODE_BATTLESHIP_MOTHERCRAWLER_PROJECTTILE_DESTROY;
}

void MotherCrawlerChildProjectile::Arrive() {
    constexpr int kFirstPathPoint = 0;
    RuleHook_CreateAIObject("BossChildSuicideBoomCrawler", m_vEnd, {}, {}, false, kFirstPathPoint);
    Wind_Projectile::Arrive();
}

MotherCrawlerUpFloorProjectile::MotherCrawlerUpFloorProjectile() {
    m_nObjectKind = kObjectMotherCrawlerUpFloor;
    m_nSearchFilter = kFindPlayers;
    m_nDestroyNotice = MSG_SC_AI2MODE_BATTLESHIP_MOTHERCRAWLER_UPFLOOR_PROJECTTILE_DESTROY;
}

void MotherCrawlerUpFloorProjectile::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    EnergySpeaterProjectile::OnPrecreate(info, isFromLevel);
    if (const auto* const mother = FindObject<MotherCrawler>(m_Launch.owner)) m_hPrey = mother->GetTargetHandle();
}

void MotherCrawlerUpFloorProjectile::Arrive() {
    constexpr int kCrawlers = 3, kNearestPathPoint = -1;
    // The prey may die or leave during the flight. The loop condition then fails at once and no
    // crawler comes, but the arrival below goes on.
    const CCharacter* const prey = g_pCharacterMgr->GetCharacterByHandle(m_hPrey);
    for (int i = 0; prey && IsLiving(*prey) && i < kCrawlers; ++i)
        RuleHook_CreateAIObject("CocoonCrawler", m_vEnd, {}, m_hPrey, false, kNearestPathPoint);
    m_Launch.target = m_vEnd;
    EnergySpeaterProjectile::Arrive();
}
