// Squads of bots in a bomb match: their orders, from the start of a round to the planted C4, and their routes.
#include "bots/bot_points.h"
#include "bots/squads/player.h"
#include "bots/squads/route.h"
#include "bots/squads/squad_match.h"
#include "character/damage.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "equipment/weapon_item.h"
#include "player/player_obj.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "tests/support/squads_match.h"

#include <set>

namespace {

struct BotSquads : SquadsMatch {
    // A multiset, because it doesn't matter which of the two bots has an order, but it does matter
    // if both have the same one.
    static std::multiset<int> Orders(int first, int second) {
        return {Squad(first).GetOrder(), Squad(second).GetOrder()};
    }
};

TEST_F(BotSquads, EachBotHasOneWithAnOrder) {
    BeginWithSquads(1);
    std::set<int> ids;
    for (const int slot : {1, 2, 9, 10}) {
        SCOPED_TRACE(slot);
        EXPECT_EQ(Squad(slot).GetBot(), &Bot(slot));
        EXPECT_EQ(Squad(slot).GetTeam(), GetTeamOfSlotIndex(slot));
        EXPECT_GT(Squad(slot).GetOrder(), 0);
        EXPECT_FALSE(Squad(slot).GetRoute().IsEmpty());
        // The squad's own note about the bomb has to agree with what the bot really carries, for
        // every bot and not just the carrier.
        EXPECT_EQ(Squad(slot).m_bCarriesC4, GetWeapon(Bot(slot).GetWeaponSlotItem(kTargetSlotBomb)) != nullptr);
        ids.insert(Squad(slot).GetSquadId());
    }
    // Four different numbers without a gap: a number used twice would leave the set with fewer
    // than four.
    EXPECT_EQ(ids, (std::set{0, 1, 2, 3}));
}

TEST_F(BotSquads, OneAttackerFetchesTheC4) {
    BeginWithSquads(3);
    DropC4({1000, 0, 1000});
    Run(2.2f);
    EXPECT_EQ(Orders(1, 2).count(kOrderFetchC4), 1u);
    EXPECT_EQ(Orders(9, 10).count(kOrderFetchC4), 0u);
}

TEST_F(BotSquads, NobodyFetchesItOnceAPersonHasIt) {
    BeginWithSquads(3);
    DropC4({1000, 0, 1000});
    Run(2.2f);
    ASSERT_EQ(Orders(1, 2).count(kOrderFetchC4), 1u);
    // Picks the bomb up for the person in slot 0 by reporting the touch directly, without walking
    // him there.
    auto* const item = dynamic_cast<CWeaponItem*>(g_pServer->ObjectOf(FindDroppedC4()->m_hWorldObject));
    ASSERT_TRUE(item && item->TouchNotify(At(0).Object()));
    Run(2.2f);
    EXPECT_EQ(Orders(1, 2).count(kOrderFetchC4), 0u);
}

TEST_F(BotSquads, NobodyFetchesItOnceTheRoundIsOver) {
    BeginWithSquads(3);
    // The whole other team dies at once, which ends the round before the bomb is dropped.
    for (const int slot : {8, 9, 10})
        DamageStruct{.m_fDamageAmount = 1000}.Send(Bot(1).m_hObject, GetCharacterInSlot(slot)->m_hObject, true);
    Run(0.6f);
    ASSERT_FALSE(g_pRoundMgr->m_bRoundStarted);
    DropC4({1000, 0, 1000});
    // Looks after each step for 2.5 seconds, because an order that is given and soon withdrawn
    // would escape a single look at the end.
    for (int i = 0; i < 25; ++i) {
        Run(0.1f);
        ASSERT_EQ(Orders(1, 2).count(kOrderFetchC4), 0u) << i;
    }
}

TEST_F(BotSquads, DefendersGuardTheC4OfADeadCarrier) {
    BeginWithSquads(3);
    g_pRoundMgr->m_fRoundTimeLeft = 60;
    CSquadAIServerObject& squad = Squad(9);
    // Start gives the squad a new eagerness, so it is repeated until that is at most 2. The first
    // turn always runs, even if the value was low already, and after 100 turns the check below
    // fails instead of looping on.
    for (int i = 0; i == 0 || (i < 100 && squad.GetEagerness() > 2); ++i)
        squad.Start(squad.GetSquadId(), 1, kOrderFallback, 0, 2);
    ASSERT_LE(squad.GetEagerness(), 2);
    g_pServer->SetPosition(Bot(9).m_hObject, {0, 90, 2500});
    for (const int slot : {0, 1, 2}) {
        CCharacter& carrier = *GetCharacterInSlot(slot);
        // Only the one who has the bomb dies; he may be the person or either bot.
        if (!GetWeapon(carrier.GetWeaponSlotItem(kTargetSlotBomb))) continue;
        // He has the bomb in his hand when he dies, not just among his things.
        carrier.SetCurrentWeapon(kTargetSlotBomb, {});
        carrier.OnDeath(nullptr, {});
    }
    Run(0.2f);
    EXPECT_EQ(squad.GetOrder(), kOrderFirstSite);
}

TEST_F(BotSquads, WhoComesLateTellsThemOfHisDeath) {
    // Slot 0 stays out at the start and enters when the squads already exist, so he has to be
    // given his mediator on entering.
    away = {0};
    BeginWithSquads(1);
    ASSERT_TRUE(At(0).Enter());
    Run(1);
    EXPECT_TRUE(dynamic_cast<GamePlayer_BotMode_TeamMatch&>(At(0).Character()).GetMediator());
}

TEST_F(BotSquads, OneDefenderDefusesThePlantedC4) {
    BeginWithSquads(1);
    ASSERT_TRUE(g_pExplosive->Plant(kSite, {}, 0, 100, true));
    Run(0.3f);
    EXPECT_EQ(Orders(9, 10), (std::multiset<int>{kOrderNearestSite, kOrderNearestSite})) << "weak bots have to find it";
    // One squad's report is enough to change the orders: one of the two defenders goes to defuse,
    // not both, and the attackers stay out of it.
    Squad(9).TellCommand(kSquadFoundPlantedC4);
    Run(0.3f);
    EXPECT_EQ(Orders(9, 10).count(kOrderDefuse), 1u);
    EXPECT_EQ(Orders(1, 2).count(kOrderDefuse), 0u);
}

TEST_F(BotSquads, RoutesFollowTheMapsScript) {
    BeginWithSquads(3);
    AIBotPointManagerEx& points = AIBotPointManagerEx::GetInstance();
    const auto at = [&](int id) { return points.FindFlagPoint(id)->GetPosition(); };

    SquadPathList route;
    // The last two arguments vary below: with order 16 a final 0 leads to point 2 and a final 1 to
    // point 4.
    route.Build(at(1), kOrderCarryC4, 0, 0);
    EXPECT_EQ(route.LastPoint(), at(2)) << "the bomb site";
    route.Build(at(1), 15, 0, 0);
    EXPECT_EQ(route.LastPoint(), at(2));
    route.Build(at(1), 16, 0, 0);
    EXPECT_EQ(route.LastPoint(), at(2)) << "it keeps to the first choice";
    route.Build(at(1), 16, 0, 1);
    EXPECT_EQ(route.LastPoint(), at(4));

    // The start isn't part of the route: from 1 to 3 it holds just the points 2 and 3.
    ASSERT_TRUE(route.BuildBetween(at(1), at(3)));
    EXPECT_EQ(route.GetPointCount(), 2);
    EXPECT_EQ(route.CurrentPointId(), 2);
    // Having reached point 2 the route goes on to 3. The second call with the same place changes
    // nothing, as the index is already at the last point.
    route.AdvanceFrom(at(2));
    EXPECT_EQ(route.CurrentPointId(), 3);
    route.AdvanceFrom(at(2));
    EXPECT_EQ(route.GetCurrentIndex(), 1) << "there it ends";
    // A point less than 100 units from the last one counts as the same: 99 adds nothing, 100 adds
    // a third point.
    route.AppendUnique(at(3) + LTVector{99, 0, 0});
    EXPECT_EQ(route.GetPointCount(), 2);
    route.AppendUnique(at(3) + LTVector{100, 0, 0});
    EXPECT_EQ(route.GetPointCount(), 3);
}

}  // namespace
