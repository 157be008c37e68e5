// What the room makes of its users' belongings, by the tables of items, weapons and characters.
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "host/server_app.h"
#include "player/replay_records.h"
#include "protocol/throwing.h"
#include "rules/round_mgr.h"
#include "shell/room_info.h"
#include "tests/server/server_fixture.h"
#include "tests/support/sample_tables.h"

namespace {

using host::OrderRoom;
using host::Room;

// Writes tables in the packed form the server reads. The tests do so ahead of StartMatch, so that
// the tables are there when the server starts.
class RoomTables : public ServerFixture {
protected:
    void WriteTable(const std::string& name, std::string_view text) const {
        WriteFile("rez/butes/" + name, PackLikeSample(text));
    }
};

TEST_F(RoomTables, BelongingsHelpTheirOwner) {
    WriteTable("bf011.ltc", R"(
(Item (ItemIndex 1) (Func4 4) (Func5 2))
(Item (ItemIndex 2) (Func4 27) (Func5 3))
(Item (ItemIndex 3) (Func4 32) (Func5 4))
(Item (ItemIndex 4) (Func4 20) (Func5 5) (ItemCategory2 6))
(Item (ItemIndex 5) (Func4 20) (Func5 6) (ItemCategory2 13))
(Item (ItemIndex 6) (Func4 38) (Func5 7))
(Item (ItemIndex 7) (Func4 98)))");
    StartMatch();
    // Item 4 is both worn and owned, and 999 has no row in the table.
    Room room{.users = {{0, {.id = "anna", .clothes = {1, 2, 3, 4}, .items = {{4}, {5}, {6}, {7}, {999}}}}}};
    // The reference is read again after each further order, so the slot has to stay in the same
    // place in memory.
    const UserInfo& user = *GetUserInfoSlot(0);
    using Totals = std::array<std::int32_t, 13>;
    engine.ReceiveFromServerApp(OrderRoom(room));
    // Item 4 counts once though it is there twice: entry 6, its ItemCategory2, holds 5 and not 10.
    // Item 5 names category 13, one past the last of the thirteen entries.
    EXPECT_EQ(user.anItemBonus, (Totals{6, 2, 2, 2, 2, 3, 5}));
    EXPECT_EQ(user.anAIItemBonus, Totals{});
    EXPECT_FALSE(user.bInfiniteAmmo);
    EXPECT_EQ(user.tItem[0].nType, 20);
    EXPECT_EQ(user.tItem[0].nValue, 5);
    EXPECT_EQ(user.tItem[4].nId, 999);
    // An item without a row keeps its number but has type 0.
    EXPECT_EQ(user.tItem[4].nType, 0);

    room.gameType = kGameTypeNano;
    engine.ReceiveFromServerApp(OrderRoom(room));
    // The belongings are the same as before. The 7 of item 6 counts only now that the game type
    // has changed, and it does so in the first six entries.
    EXPECT_EQ(user.anAIItemBonus, (Totals{7, 7, 7, 7, 7, 7}));
    room.gameType = kGameTypeAI;
    engine.ReceiveFromServerApp(OrderRoom(room));
    EXPECT_TRUE(user.bInfiniteAmmo);
}

TEST_F(RoomTables, WeaponsFindTheirPlaces) {
    WriteTable("bf005.ltc", R"(
(Weapon (WeaponIndex 0))
(Weapon (WeaponIndex 1) (TargetSlot 1))
(Weapon (WeaponIndex 2) (TargetSlot 1))
(Weapon (WeaponIndex 3) (TargetSlot 3))
(Weapon (WeaponIndex 4) (TargetSlot 3))
(Weapon (WeaponIndex 5) (TargetSlot 5))
(Weapon (WeaponIndex 6) (TargetSlot 6))
(Weapon (WeaponIndex 7) (TargetSlot 0) (DependentRoundType 5)))");
    // Users own items, not weapons: items 101 to 107 lead to weapons 1 to 7 through
    // ItemIndexInBute.
    std::string items;
    for (int i = 1; i <= 7; ++i)
        items += "(Item (ItemIndex " + std::to_string(100 + i) + ") (ItemIndexInBute " + std::to_string(i) + "))";
    WriteTable("bf011.ltc", items);
    StartMatch();
    const auto pack = [&](std::vector<std::int32_t> weapons) {
        const host::RoomUser anna{.id = "anna", .weapons = std::move(weapons)};
        engine.ReceiveFromServerApp(OrderRoom({.users = {{0, anna}}}));
        return GetUserInfoSlot(0)->tBag[0].anWeapon;
    };
    constexpr std::uint16_t kNone = kNoWeapon;
    // Of the two weapons for slot 1, the later one, 2, takes place 1. Of those for slot 3, both
    // stay: 3 in place 3 and 4 in place 5. Weapon 5, for slot 5, goes to place 4. Naming 103 a
    // second time changes nothing.
    EXPECT_EQ(pack({101, 103, 102, 105, 104, 103}), (std::array<std::uint16_t, 6>{kNone, 2, kNone, 3, 5, 4}));
    // None of these gets a place: a slot of 6, a weapon tied to a round type, an unknown item and
    // no item.
    EXPECT_EQ(pack({106, 107, 999, -1}), (std::array<std::uint16_t, 6>{kNone, kNone, kNone, kNone, kNone, kNone}));
}

TEST_F(RoomTables, SomeCharactersHaveAReplacementAmongMutants) {
    WriteTable("bf023.ltc", R"(
(CharacterType (RealCharacterType 0))
(CharacterType (RealCharacterType 1) (ItemID CH1) (ItemCode C1) (VVIPCharBuffFlag 9,47)))");
    WriteTable("bf011.ltc", R"(
(Item (ItemIndex 1) (ItemType 2) (ItemCode C1) (PeriodCount 1) (ItemID CH1) (CharacterID CH1))
(Item (ItemIndex 2) (ItemType 2) (ItemCode C2) (PeriodCount 1) (ItemID CH2) (DefaultDress D3) (DefaultDress D4))
(Item (ItemIndex 3) (ItemType 1) (PeriodCount 1) (ItemID D3) (CharacterID CH2))
(Item (ItemIndex 4) (ItemType 1) (PeriodCount 1) (ItemID D4) (CharacterID CH2))
(Item (ItemIndex 5) (ItemType 1) (PeriodCount 1) (ItemID D5) (CharacterID CH1))
(Item (ItemIndex 6) (ItemType 1) (PeriodCount 1) (ItemID D6)))");
    // The row belongs to ability 47, which the first character lists in its VVIPCharBuffFlag. Its
    // last number, 2.9, leads to item 2, so the fraction is dropped.
    engine.SetTable(kItemAbilityTable, MakeTable("061_item_abilities.txt", "47 1 0 -1 0 0 0 0 0 2.9\n"));
    StartMatch();
    const host::RoomUser anna{.id = "anna", .character = 1, .clothes = {5, 6}};
    engine.ReceiveFromServerApp(OrderRoom({.users = {{0, anna}}}));
    EXPECT_EQ(GetUserInfoSlot(0)->tCharItemInfoIndex, 1);
    engine.ReceiveFromServerApp(OrderRoom({.gameType = kGameTypeNano, .users = {{0, anna}}}));
    EXPECT_EQ(GetUserInfoSlot(0)->tCharItemInfoIndex, 2);
    // Item 5 belongs to CH1 and gives way to item 3, the first default dress of CH2. Item 6 names
    // no character and stays.
    EXPECT_EQ(GetUserInfoSlot(0)->aDressItemInfoIndex, (std::array{3, 6, -1, -1, -1, -1, -1}));
    // The copy keeps the character the user came with, here 1, while the slot itself shows the
    // replacement.
    EXPECT_EQ(GetUserInfoSlotCopy(0)->tCharItemInfoIndex, 1);
}

// --- Before the server application says anything

TEST_F(RoomTables, TestRoomComesFromAFile) {
    // The numbers stand with and without quotes, since both have to be understood. What the row
    // leaves out becomes "none": kNoWeapon for weapons 2 to 4 and 255 for the helmet.
    WriteTable("bf022.ltc", R"((Multiplayer
(User (UserID "anna") (TeamIndex "1") (PrimaryWeapon "7") (FifthWeapon 9) (ArmorKevlar 3))
(User (TeamIndex 2))))");
    StartMatch();
    EXPECT_EQ(GetUserCount(), 2);
    const UserInfo& anna = *GetUserInfoSlot(0);
    EXPECT_TRUE(anna.bInUse);
    EXPECT_EQ(anna.szUserID, "anna");
    EXPECT_EQ(anna.nTeam, 1);
    EXPECT_EQ(anna.anWeapon, (std::array<std::uint16_t, 5>{7, kNoWeapon, kNoWeapon, kNoWeapon, 9}));
    EXPECT_EQ(anna.nHelmet, 255);
    EXPECT_EQ(anna.nBodyArmor, 3);
    // A row without a UserID takes up a slot and sets its team, and it counts in GetUserCount(),
    // but nobody is in it.
    EXPECT_FALSE(GetUserInfoSlot(1)->bInUse);
    EXPECT_EQ(GetUserInfoSlot(1)->nTeam, 2);
    EXPECT_EQ(GetRoomInfo()->fRoundTime, 150);
}

TEST_F(RoomTables, DefaultRoomComesFromTheHostingServer) {
    // Switches the hosting server's tables on, puts the rows in and starts the world, which is
    // when the room is read from them.
    const auto startWithRoom = [&](const std::string& rows) {
        engine.SetTable(kOptionsTable, host::ParseHostTable("name:t value:i\nUSE_TABLEDATA 1\n", "0"));
        engine.SetTable(kDefaultRoomTable,
                        host::ParseHostTable("user_id:t team:i weapon_1..5:i helmet:i armour:i\n" + rows, "10"));
        ASSERT_TRUE(engine.StartWorld());
    };
    StartMatch();
    // Leaves a team in slot 3, so that the last check can tell whether the new room clears it.
    engine.ReceiveFromServerApp(host::OrderRoom({.users = {{3, {.id = "anna"}}}}));
    EXPECT_NE(GetSlotTeamIndex(3), -1);
    ASSERT_TRUE(engine.LoadWorld("test"));
    std::string rows;
    // One row more than there are slots, so the last has to be ignored. After the name come team
    // 1, weapons 2 to 6, helmet 7 and armour 8.
    for (int i = 0; i < 17; ++i) rows += "user" + std::to_string(i) + " 1 2 3 4 5 6 7 8\n";
    startWithRoom(rows);
    EXPECT_EQ(GetUserCount(), 16);
    EXPECT_EQ(GetUserInfoSlot(15)->szUserID, "user15");
    EXPECT_EQ(GetUserInfoSlot(15)->anWeapon[4], 6);
    EXPECT_EQ(GetUserInfoSlot(15)->nBodyArmor, 8);
    EXPECT_EQ(GetSlotTeamIndex(3), -1) << "of the last room";
}

// --- Thrown grenades

TEST_F(RoomTables, EffectOfAGrenadeEndsForAll) {
    // The last of the five numbers is how long the effect stays after the explosion: one that goes
    // off at 10 may be removed after 15.
    WriteTable("bf005.ltc", "(Weapon (WeaponIndex 0) (ThrowVelAngleGravityAirResTime 1 2 3 4 5))");
    StartMatch();
    const HCLIENT client = Join();
    // Sets the clock by hand, which is why the time can go back from 16 to 15 below, and returns
    // how many removals the client heard of in this step alone.
    const auto expire = [&](float now) {
        ForgetMessages();
        g_pRoundMgr->m_fRoundPlayTime = now;
        ExpireThrowGrenadeRecords();
        return Heard(client, MSG_SC_REMOVEGRENADE).size();
    };
    for (const std::uint8_t slot : {2, 5}) StoreThrowGrenadeRecord(slot, {.m_nWeaponId = 0, .m_nPlayer = slot});
    g_pRoundMgr->m_fRoundPlayTime = 10;
    MarkThrowGrenadeExploded(5, {});
    EXPECT_EQ(expire(16), 0u);  // the one of slot 2 hasn't exploded, and the others wait for it
    RemoveThrowGrenadeRecord(2);
    // Exactly at the end the effect still stands; it goes once the time is past it.
    EXPECT_EQ(expire(15), 0u);
    EXPECT_EQ(expire(15.1f), 1u);
    EXPECT_EQ(Heard(client, MSG_SC_REMOVEGRENADE)[0].ReadBits(8), 5u);
    EXPECT_EQ(expire(20), 0u);

    for (const std::uint8_t slot : {0, 5}) StoreThrowGrenadeRecord(slot, {.m_nWeaponId = 0, .m_nPlayer = slot});
    // One client reports both explosions at time 20. Only the report for its own slot counts, so
    // by 30 one grenade has run out and the other never exploded.
    for (const std::uint8_t slot : {0, 5}) Send(client, Pack(MSG_CS_BOOMPOS, GAMEPROTO_CS_BOOMPOS{.m_nPlayer = slot}));
    EXPECT_EQ(expire(30), 1u) << "a client tells only of its own grenade";
}

}  // namespace
