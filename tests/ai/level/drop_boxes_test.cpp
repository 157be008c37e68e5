// Supply boxes of the matches against monsters: they come with the level or its events, and players take them.
#include "ai/level/drop_box_handler.h"
#include "ai/level/event_objects.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/pickups.h"
#include "rules/round_mgr.h"
#include "tests/ai/level/events_fixture.h"
#include "world/start_point.h"

#include <set>

namespace {

using Box = GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN;
using Gone = GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX;

// Writes box groups as table rows, plays a level with two spots, and reads what the players in
// slots 8 and 9 are told about boxes that come and go.
class DropBoxes : public EventsFixture {
protected:
    /// Level, time, least and most boxes, kinds, spots, items; then by name.
    void SetBoxes(std::initializer_list<std::string> rows) {
        // Puts the two leading columns before each row. A row may carry an indented second line
        // with its event key.
        std::string text;
        for (const std::string& row : rows) text += "11 0 " + row + '\n';
        SetRows("028_drop_box_groups", text);
    }
    // The spots lie 5000 apart, which is too far to take a box at one while standing at the other.
    static constexpr std::string_view kSpots =
        "GameStartPoint\n    Name  SpotA\n    Pos  0 0 0\nGameStartPoint\n    Name  SpotB\n    Pos  5000 0 0\n";

    std::vector<Box> Boxes(int slot = 8) { return At(slot).Heard<Box>(MSG_SC_DISTRIBUTIONBOX_RESPAWN); }
    std::vector<Gone> GoneBoxes() { return At(8).Heard<Gone>(MSG_SC_DESTROY_DISTRIBUTIONBOX); }
    // Forgets earlier messages first, so what a test reads afterwards is the answer to this touch
    // alone.
    void Touch(int slot, int box, bool removeOnly = false) {
        ForgetMessages();
        GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX touch;
        touch.m_nBoxId = box;
        touch.m_bRemoveOnly = removeOnly;
        At(slot).Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, touch);
    }
    void PutAt(int slot, std::string_view spot) {
        g_pServer->SetPosition(At(slot).Character().m_hObject, PlaceOf(Find(spot)));
    }
    static void Call(std::uint32_t key) { GetDropBoxHandler()->SpawnGroupsByKey(key); }
    static bool IsOccupied(std::string_view spot) {
        return dynamic_cast<GameStartPoint&>(*g_pServer->ObjectOf(Find(spot))).IsBoxOccupied();
    }
};

TEST_F(DropBoxes, ComeAtTheirTimeAndByEvents) {
    // Five boxes are asked for, but just two of the three named spots exist. The time -1 leaves a
    // group to its event. Candy is no known kind and brings nothing, and the last row belongs to
    // level 2.
    SetBoxes({"1 2 5 5 Heal SpotA,SpotB,Nowhere", "1 -1 1 1 Ammo SpotA\n  event_key 7", "1 1 3 3 Candy SpotA",
              "2 0 1 1 Ammo SpotA"});
    Play(kSpots);
    g_pRoundMgr->m_fRoundPlayTime2 = 0;
    Run(2.4f);
    EXPECT_TRUE(Boxes().empty());
    Run(2.2f);
    ASSERT_EQ(Boxes().size(), 2u) << "one for each spot";
    EXPECT_EQ(Boxes()[0].m_nKind, kBoxHeal);
    EXPECT_EQ(Boxes()[0].m_nBoxId + 1, Boxes()[1].m_nBoxId);

    ForgetMessages();
    Call(7);
    EXPECT_TRUE(Boxes().empty()) << "the spot is taken";
    // The boxes go to the one client that asks, with the flag set; the other player hears nothing
    // again.
    SendDropBoxesTo(At(9).Client(), true);
    EXPECT_TRUE(Boxes(8).empty());
    ASSERT_EQ(Boxes(9).size(), 2u);
    EXPECT_TRUE(Boxes(9)[0].m_bFlag);

    ForgetMessages();
    StartDropBoxes();
    Run(1.1f);
    EXPECT_TRUE(GoneBoxes().empty() && Boxes().empty()) << "the next round begins with those of the last one";
    // No row belongs to level 3, so the time spent there brings no group.
    GetRoomInfo()->nAILevel = 3;
    Run(1.1f);
    GetRoomInfo()->nAILevel = 1;
    StartDropBoxes();
    GetDropBoxHandler()->RemoveAllBoxes();
    Call(7);
    EXPECT_EQ(Boxes().size(), 1u) << "none was left to come: they begin anew";
}

// A touch counts when the player is near and the box still exists. Too far away there is no answer
// at all, while a box that is gone is answered with the number 20001.
TEST_F(DropBoxes, AreTakenByWhoeverStandsThere) {
    SetBoxes({"1 -1 1 1 Heal SpotA\n  event_key 1", "1 -1 1 1 Heal SpotA\n  event_key 2"});
    Play(kSpots);
    Call(1);
    ASSERT_EQ(Boxes().size(), 1u);
    const int box = Boxes()[0].m_nBoxId;
    PutAt(8, "SpotB");
    Touch(8, box);
    EXPECT_TRUE(GoneBoxes().empty()) << "too far away";
    PutAt(8, "SpotA");
    At(8).Character().m_nHealth = 50;
    Touch(8, box);
    ASSERT_EQ(GoneBoxes().size(), 1u);
    EXPECT_EQ(GoneBoxes()[0].m_nPlayer, 8);
    // The box heals 30, from 50 to 80.
    EXPECT_EQ(At(8).Character().m_nHealth, 80);
    Touch(8, box);
    ASSERT_EQ(GoneBoxes().size(), 1u);
    EXPECT_EQ(GoneBoxes()[0].m_nBoxId, 20001) << "refused";

    ForgetMessages();
    Call(2);
    ASSERT_EQ(Boxes().size(), 1u) << "there is room again";
    PutAt(9, "SpotB");
    // Removing does not ask for nearness: the player stands at SpotB and the box at SpotA.
    Touch(9, Boxes()[0].m_nBoxId, true);
    EXPECT_FALSE(IsOccupied("SpotA")) << "destroyed from afar";
}

TEST_F(DropBoxes, WithSpecialWeaponsGoWithTheLevel) {
    SetRows("069_special_weapons", "1 1 1 5 30\n");
    SetBoxes({"1 -1 1 1 SpecialWeapon SpotA 1\n  event_key 1", "1 -1 1 1 AirStrike SpotB 500,20\n  event_key 2",
              "1 -1 1 1 Heal SpotB\n  event_key 3", "1 -1 1 1 SpecialWeapon SpotA 1\n  event_key 4"});
    Play(kSpots);
    for (const std::uint32_t key : {1u, 2u}) Call(key);
    ASSERT_EQ(Boxes().size(), 2u);
    EXPECT_EQ(Boxes()[0].m_nValue, 1);
    EXPECT_EQ(g_pSpecialWeaponMgr->m_Weapons.size(), 1u);

    const int airStrike = Boxes()[1].m_nBoxId;
    PutAt(8, "SpotA");
    Touch(8, Boxes()[0].m_nBoxId);
    EXPECT_EQ(GoneBoxes().size(), 1u);
    EXPECT_TRUE(At(8).Character().HasSpecialWeapon());
    // The player stands at SpotA and this box is at SpotB, yet the answer is a refusal and not the
    // silence of a box too far away. So the weapon already held is looked at before the distance.
    Touch(8, airStrike);
    ASSERT_EQ(GoneBoxes().size(), 1u);
    EXPECT_EQ(GoneBoxes()[0].m_nBoxId, 20001) << "one at a time";

    ForgetMessages();
    // The air strike is the one special box left. It goes without a taker, hence kNoPlayer.
    RemoveSpecialBoxes();
    ASSERT_EQ(GoneBoxes().size(), 1u);
    EXPECT_EQ(GoneBoxes()[0].m_nPlayer, kNoPlayer);
    Call(3);
    EXPECT_TRUE(Boxes().empty()) << "its spot stays taken";

    // Two weapons now: the one the player holds and the one in the new box. Destroying the box
    // takes its own weapon along and leaves the held one alone.
    Call(4);
    EXPECT_EQ(g_pSpecialWeaponMgr->m_Weapons.size(), 2u);
    Touch(9, Boxes().back().m_nBoxId, true);
    EXPECT_EQ(g_pSpecialWeaponMgr->m_Weapons.size(), 1u) << "the next box there has another one";

    // The spot that RemoveSpecialBoxes left taken is freed when the handler goes.
    DestroyDropBoxHandler();
    EXPECT_FALSE(IsOccupied("SpotB"));
}

TEST_F(DropBoxes, FreeTheirSpotAlsoAfterSpecialOnesThere) {
    SetRows("069_special_weapons", "1 1 1 5 30\n");
    SetBoxes({"1 -1 1 1 Heal SpotA\n  event_key 1", "1 -1 1 1 SpecialWeapon SpotA 1\n  event_key 2"});
    Play(kSpots);
    for (const std::uint32_t key : {1u, 2u}) Call(key);
    // The special box comes although the first one still holds the spot. A later removal must
    // therefore free the spot only when no other box stands there.
    ASSERT_EQ(Boxes().size(), 2u);
    const int heal = Boxes()[0].m_nBoxId;
    RemoveSpecialBoxes();
    EXPECT_TRUE(IsOccupied("SpotA"));
    PutAt(8, "SpotA");
    Touch(8, heal);
    EXPECT_FALSE(IsOccupied("SpotA"));
}

TEST_F(DropBoxes, OfAnyKindStayWhenTheirKindIsRefused) {
    constexpr int kBoxes = 60;
    std::string rows;
    // One event key for each box, so that they can be called one at a time.
    for (int key = 1; key <= kBoxes; ++key)
        rows += "11 0 1 -1 1 1 Random SpotA\n  event_key " + std::to_string(key) + '\n';
    SetRows("028_drop_box_groups", rows);
    Play(kSpots);
    At(8).Character().m_nInventoryCount = kOwnedItemCount;  // no room for a capsule
    std::set<std::uint32_t> kinds;
    // A refused try returns kBoxNone and leaves the box in place. The kind is drawn again at the
    // next try; were it fixed, a box with a capsule would keep the inner loop going forever.
    for (int key = 1; key <= kBoxes; ++key) {
        ForgetMessages();
        Call(static_cast<std::uint32_t>(key));
        ASSERT_EQ(Boxes().size(), 1u);
        const auto box = static_cast<std::uint32_t>(Boxes()[0].m_nBoxId);
        while (IsOccupied("SpotA")) kinds.insert(GetDropBoxHandler()->OnBoxPickedUp(box, 8, false));
    }
    EXPECT_EQ(kinds, (std::set<std::uint32_t>{kBoxNone, kBoxAmmo, kBoxHeal})) << "there are no weapons in them";
}

TEST_F(DropBoxes, AtOneSpotHaveTheirOwnWeapons) {
    SetRows("069_special_weapons", "1 1 1 5 30\n2 1 1 5 40\n");
    SetBoxes({"1 -1 1 1 SpecialWeapon SpotA 1\n  event_key 1", "1 -1 1 1 SpecialWeapon SpotA 2\n  event_key 2"});
    Play(kSpots);
    for (const std::uint32_t key : {1u, 2u}) Call(key);
    ASSERT_EQ(Boxes().size(), 2u);
    PutAt(8, "SpotA");
    Touch(8, Boxes()[1].m_nBoxId);
    ASSERT_EQ(g_pSpecialWeaponMgr->m_Weapons.size(), 2u);
    // The hold time tells the weapons apart: 40 is from row 2, whose box was touched. The weapon
    // from row 1 at the same spot must stay without an owner.
    for (const auto& [key, weapon] : g_pSpecialWeaponMgr->m_Weapons)
        EXPECT_EQ(weapon.m_nOwner, weapon.m_Source.m_fHoldTime == 40 ? 8 : kNoPlayer);
}

}  // namespace
