/*
 * Checks three things that the round manager does on a map: telling a player who has hit him,
 * passing over sites whose objects are removed, and counting the living in a ghost match. Players
 * and sites are made as engine objects and handed over by handle, and the answers are read from
 * return values or from the messages a client has heard.
 */
#include "character/damage.h"
#include "data/item_abilities.h"
#include "player/player_obj.h"
#include "protocol/hit_notices.h"
#include "tests/rules/round_fixture.h"
#include "world/damage_site.h"

namespace {

/// Wears an item that tells him who has hit him.
struct Wearer : CPlayerObj {
    // Gives 1 for the attacker notice and 0 for any other ability, so no other item effect plays a
    // part.
    int GetItemEffectValue(int ability, int) override { return ability == kAbilityAttackerNotice; }
};

struct MapSites : RoundFixture {};

TEST_F(MapSites, WearerHearsWhichEnemyHasHitHim) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    auto& victim = Enter<Wearer>(0, 0);
    victim.m_hClient = client;
    const HOBJECT friendly = Enter<Wearer>(1, 0).m_hObject, enemy = Enter<Wearer>(8, 1).m_hObject;
    const auto isTold = [&](HOBJECT attacker, const DamageStruct& hit) {
        // Each hit is judged by its own messages; the check after the first call reads those it
        // has left.
        ForgetMessages();
        g_pRoundMgr->FilterTeamDamage(victim.m_hObject, attacker, 10, hit);
        return !Heard(client, MSG_SC_VVIP_ACCESSARY_BUFF).empty();
    };
    EXPECT_TRUE(isTold(enemy, {}));
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_VVIP_ACCESSARY_BUFF>(client, MSG_SC_VVIP_ACCESSARY_BUFF).m_nAttacker, 8);
    EXPECT_FALSE(isTold(friendly, {}));
    EXPECT_FALSE(isTold(victim.m_hObject, {}));
    EXPECT_FALSE(isTold(enemy, {.m_bNoHitEffects = true}));
    EXPECT_FALSE(isTold({}, {}));
    GetRoomInfo()->nGameType = kGameTypeNano;
    EXPECT_FALSE(isTold(enemy, {}));
}

TEST_F(MapSites, SitesThatAreGoneAreSkipped) {
    StartFight(kGameTypeTeamMatch);
    const HOBJECT site = Create<DamageSite>("BaseClass").m_hObject, gone = Create<DamageSite>("BaseClass").m_hObject;
    g_pServer->RemoveObject(gone);
    // The removed object stands first, so a search has to get past it to find the living one.
    g_pRoundMgr->m_DamageSites = g_pRoundMgr->m_AmmoSupplySites = g_pRoundMgr->m_BurrowSites = {gone, site};
    EXPECT_NE(g_pRoundMgr->FindDamageSite(site), nullptr);
    EXPECT_EQ(g_pRoundMgr->FindDamageSite(gone), nullptr);
    EXPECT_EQ(g_pRoundMgr->FindDamageSite({}), nullptr);
    g_pRoundMgr->SetAllAmmoSupplySitesActive(false);
    EXPECT_FALSE(IsObjectInAmmoSupplySite(site));
    EXPECT_EQ(BurrowSite::IsObjectSite(site, 0), nullptr);
}

TEST_F(MapSites, BothSidesOfAGhostMatchAreCounted) {
    StartFight(kGameTypeGhostInjection);
    // Sides go by this flag and not by team: slot 0 is the ghost, slots 1 and 8 the others.
    Enter(0, 0).m_bFuryGhost = true;
    Enter(1, 0);
    CCharacter& third = Enter(8, 1);
    int ghosts = 0, others = 0;
    EXPECT_FALSE(g_pRoundMgr->CountLivingSides(ghosts, others));
    EXPECT_EQ(std::pair(ghosts, others), std::pair(1, 2));
    third.m_bAlive = false;
    // With slot 8 dead one is left on either side, and the result becomes true.
    ghosts = others = 0;
    EXPECT_TRUE(g_pRoundMgr->CountLivingSides(ghosts, others));
}

}  // namespace
