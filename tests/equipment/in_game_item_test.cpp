/*
 * Covers pickups lying at named spots of a level: who may take them, what effect they give, and
 * what a client is told. SetUp loads the level before it adds the items, and the tests call
 * OnPickUp with a player's slot. Each pickup is read back through the message about the vanished
 * item, which carries its index, the taker and the effect.
 */
#include "equipment/in_game_item.h"
#include "data/match_item_bute.h"
#include "protocol/pickups.h"
#include "tests/world/level_fixture.h"

namespace {

struct InGameItems : LevelFixture {
    void SetUp() override {
        StartLevel(R"(
GameStartPoint
    Name  Item_B_0
    Pos   100 0 0
GameStartPoint
    Name  Item_B_2
    Pos   300 0 0
)");
        // Three items for two spots: Item_B_1 is absent from the level, so item 1 has no place and
        // isn't sent to clients.
        for (int spot = 0; spot < 3; ++spot) AddInGameItem();
    }
    GAMEPROTO_SC_INGAME_ITEM_DISAPPEARED Taken(HCLIENT client) {
        const auto notice = HeardOnce<GAMEPROTO_SC_INGAME_ITEM_DISAPPEARED>(client, MSG_SC_INGAME_ITEM_DISAPPEARED);
        // Clears the messages, so that the next call sees just the pickup that follows it.
        ForgetMessages();
        return notice;
    }
};

TEST_F(InGameItems, AreTakenOnce) {
    const HCLIENT client = engine.AddClient();
    CCharacter &first = Add(0, 0), &second = Add(1, 1);
    CInGameItem& item = *GetInGameItem(2);
    item.m_nKind = 2;
    first.m_bAlive = false;
    item.OnPickUp(0);
    EXPECT_TRUE(item.m_bActive) << "the dead take nothing";

    item.OnPickUp(1);
    // The second call finds the item inactive and has no effect.
    item.OnPickUp(1);
    EXPECT_TRUE(second.m_bRoundFactorActive);
    const auto notice = Taken(client);
    EXPECT_EQ(notice.m_nIndex, 2);
    EXPECT_EQ(notice.m_nPlayer, 1);
    EXPECT_EQ(notice.m_nEffect, 6);

    SendInGameItems(client);
    // One is taken, one has no spot in the level.
    const auto left = HeardOnce<GAMEPROTO_SC_INGAME_ITEM_DROPPED>(client, MSG_SC_INGAME_ITEM_DROPPED);
    EXPECT_EQ(left.m_nIndex, 0);
    EXPECT_EQ(left.m_nKind, GetInGameItem(0)->m_nKind) << "as it was drawn";
    EXPECT_EQ(left.m_vPosition, (LTVector{100, 0, 0}));
}

TEST_F(InGameItems, HelpWhoIsBehind) {
    const HCLIENT client = engine.AddClient();
    Add(0, 0).m_tScore[kScoreKills] = 5;
    Add(1, 1);
    CInGameItem& item = *GetInGameItem(0);
    item.m_nKind = 0;
    item.OnPickUp(1);
    // Kind 0 draws its effect at random, so the test asks whether the result belongs to group 5,
    // the one for a player five kills behind. This must happen before the table is cleared.
    const MatchItemGroup& group = *GetMatchItemGroup(5);
    const int effect = Taken(client).m_nEffect;
    EXPECT_TRUE(std::ranges::any_of(
        group, [=](const MatchItemBute* each) { return static_cast<int>(each->Number) == effect; }));

    ClearMatchItemButeTable();
    // The item was taken above and has to be spawned again before anyone can pick it up.
    item.Spawn(0, 0, {}, {});
    item.OnPickUp(0);
    EXPECT_EQ(Taken(client).m_nEffect, -1) << "nothing to draw from";
    for (const int none : {-1, 3}) EXPECT_EQ(GetInGameItem(none), nullptr);
}

}  // namespace
