/*
 * Loads the item table from a file, from host rows and beside shared memory, and checks the
 * records and the lookups by index and sale code. The fixture starts a server for each test, and
 * its Load writes the lists to bf011.ltc and reads them in. Sharing and foreign blocks therefore
 * have to be set up before Load is called. Tests of host rows skip Load and call LoadItemButeTable
 * themselves, with no file in the folder.
 */
#include "data/item_bute.h"

#include "shell/globals.h"
#include "tests/support/table_fixture.h"

namespace {

struct Items : TableFixture {
    void Load(std::string_view lists) {
        WriteTable("bf011.ltc", lists);
        // ASSERT leaves just this method when the load fails; the calling test goes on to its own
        // checks.
        ASSERT_TRUE(LoadItemButeTable());
    }

    TableServer server = Start();
};

TEST_F(Items, AreTheSameFromFileAndHost) {
    Load(R"(
(Item (ItemIndex 7) (CashItem 1) (FPBonus 3) (FPointItem 1) (PeriodCount 2) (ItemID AB1 AB2) (Day 30 65537) (Price 10 20)
    (DC_Price 9 19) (Bonus 1 2) (WeaponAddDay 3 4) (MaxUseCount 5 6) (ItemCode CODE6) (ItemName "A thing") (ItemType 1)
    (ItemCategory 2) (ItemCategory2 5) (DefaultDress D1) (DefaultDress D2) (DefaultFuncItem F1) (CharacterID CH1)
    (ShopAttr 4) (ResellItem 1) (RepairItem 1) (LimitRankingLevel 8) (FullGauge 50) (RegDate 20240131) (Description text)
    (Hint1 one) (Hint2 two) (WeaponPower 11) (WeaponAccuracy 12) (WeaponContinuity 13) (WeaponRecoil 14)
    (WeaponWeight 15) (WeaponLoadAmmo 16) (WeaponFullAmmo 17) (WeaponRange 18) (WeaponAngle 19) (Description2 more)
    (SackIndex 20) (DefaultItem 1) (ItemButeType 3) (ItemIndexInBute 21) (CountType 22) (Func1 300) (Func2 2) (Func3 3)
    (Func4 18) (Func5 12x) (Func6 6) (SpecialUserItem 1) (SortItemNum 23) (GachaShopAttr 5) (GachaCapsuleCnt 4)
    (GachaCapsuleImage image) (MeasuredRateSystemItem 1) (FuncItemDelayTime 0.5) (FuncItemCoolTime 1.5)
    (FuncItemSoundVol 2.5) (FuncItemSoundRadius 3.5) (AddBullet 24) (GachaSilIndex 25) (DressCategory 9)
    (CSModeDefaultIndex 26) (GachaUpgrade 1) (SET_DRESS_ID 27) (PackageCode PACK) (AddBuyButton 1) (VVIPItemIndex 28)
    (VVIPItemBuffFlag 29) (VVIPItemBuffValue value) (VVIPItemEffect effect) (VVIPItemSortNum 30) (ItemModeType 31)
    (SortFuncItem 32)))");
    // The second load writes over the table, so a copy is kept. Comparing the copies byte by byte
    // shows a difference in any field, also in those without a check of their own.
    const std::vector<std::byte> fromFile = CopyTable("CItemButeMgr");
    const ItemBute& item = *GetItemBute(7);
    EXPECT_EQ(item.Periods[1].ItemID, "AB2");
    // Day has 16 bits: 65537 - 65536 = 1.
    EXPECT_EQ(item.Periods[1].Day, 1);
    // The bit comes from ItemCategory2 5, not from the DressCategory 9 in the list.
    EXPECT_EQ(item.DressCategory, 1 << 5);
    EXPECT_EQ(item.FullGauge, 100);  // a weapon's is all or nothing
    EXPECT_EQ(item.GachaShopAttr, 1);
    // Func1 is 300, but its number keeps 8 bits: 300 - 256 = 44.
    EXPECT_EQ(item.Func1Number, 44);
    EXPECT_EQ(item.GetEffectCode(), 18);
    // Func5 is 12x, and the digits in front make the number.
    EXPECT_EQ(item.GetEffectValue(), 12);

    std::filesystem::remove(m_Folder / "rez/butes/bf011.ltc");
    // The leading values of a row go by the order of the columns, the rest by column name. Lists
    // are one word with commas, such as AB1,AB2. Row 4096 is one past the last index and must not
    // change the table.
    server.SetHostRows("003_items.txt", R"(
4096
7 1 3 1 2 AB1,AB2 30,65537 10,20 9,19 1,2 3,4 5,6 CODE6 0 0 "A thing" 1 2 5 D1,D2 F1 CH1 4 1
    repair_item 1 limit_ranking_level 8 full_gauge 50 reg_date 20240131 description text hint_1 one hint_2 two
    weapon_power 11 weapon_accuracy 12 weapon_continuity 13 weapon_recoil 14 weapon_weight 15 weapon_load_ammo 16
    weapon_full_ammo 17 weapon_range 18 weapon_angle 19 description_2 more sack_index 20 default_item 1
    item_bute_type 3 item_index_in_bute 21 count_type 22 func_1 300 func_2 2 func_3 3 func_4 18 func_5 12x func_6 6
    special_user_item 1 sort_item_num 23 gacha_shop_attr 5 gacha_capsule_cnt 4 gacha_capsule_image image
    measured_rate_system_item 1 func_item_delay_time 0.5 func_item_cool_time 1.5 func_item_sound_vol 2.5
    func_item_sound_radius 3.5 add_bullet 24 gacha_sil_index 25 dress_category 9 cs_mode_default_index 26
    gacha_upgrade 1 set_dress_id 27 package_code PACK add_buy_button 1 vvip_item_index 28 vvip_item_buff_flag 29
    vvip_item_buff_value value vvip_item_effect effect vvip_item_sort_num 30 item_mode_type 31 sort_func_item 32
    host_number_6 -1)");
    ASSERT_TRUE(LoadItemButeTable());
    EXPECT_EQ(FirstDifference(CopyTable("CItemButeMgr"), fromFile), -1);
}

TEST_F(Items, KeepTheirPresetsWhereARowHasEmptyLists) {
    server.SetHostRows("003_items.txt",
                       "3\n    period_count 2 item_id A day 5 price 7,8 shop_attr 16\n4\n    shop_attr 13");
    ASSERT_TRUE(LoadItemButeTable());
    const ItemBute& item = *GetItemBute(3);
    EXPECT_EQ(item.Periods[0].Day, 5);
    // Each list fills the periods as far as it goes: there is one day, so the second stays 0,
    // while the price reaches it with 8. The row has no weapon_add_day, so the preset 1 stays.
    EXPECT_EQ(item.Periods[1].Day, 0);
    EXPECT_EQ(item.Periods[1].Price, 8u);
    EXPECT_EQ(item.Periods[1].WeaponAddDay, 1u);
    EXPECT_EQ(item.DefaultDress[0], "-");
    EXPECT_EQ(item.CharacterID, "-");
    // From the host 16 stays as it is, while 13 turns into 1. From a file 16 becomes 1 too, as
    // TakeWhatFits checks.
    EXPECT_EQ(item.ShopAttr, 16);
    EXPECT_EQ(GetItemBute(4)->ShopAttr, 1);
}

TEST_F(Items, TakeWhatFits) {
    Load(
        "(Item (ItemIndex 0) (PeriodCount 10) (ItemID 1 2 3 4 5 6 7 8 9 10) (ShopAttr 16) (ItemCategory2 -1)"
        " (ItemButeType 3) (FullGauge 99999) (DefaultDress a) (DefaultDress b) (DefaultDress c) (DefaultDress d)"
        " (DefaultDress e) (DefaultDress f) (DefaultDress g) (DefaultDress h) (DefaultDress i))"
        "(Item (ItemIndex 4095)) (Item (ItemIndex 4096)) (Item (ItemIndex -1)) (Item (ItemName none))");
    const ItemBute& item = *GetItemBute(0);
    EXPECT_EQ(item.PeriodCount, 10);
    EXPECT_EQ(item.Periods[7].ItemID, "8");
    EXPECT_EQ(item.Periods[7].HostNumber, 0);
    EXPECT_EQ(item.ShopAttr, 1);
    // ItemCategory2 is -1, and a shift by that is undefined, so the result has to be no bit at
    // all.
    EXPECT_EQ(item.DressCategory, 0);
    EXPECT_EQ(item.FullGauge, 99999);
    EXPECT_EQ(item.DefaultDress[6], "g");
    EXPECT_EQ(item.DefaultFuncItem[0], "-");
    EXPECT_EQ(item.GetEffectValue(), -1);
    // 4095 is the last index with a place; 4096, -1 and the list without an index have none.
    EXPECT_NE(GetItemBute(4095), nullptr);
    for (const char* line : {"\"Item\"", "there is no place"}) EXPECT_NE(server.errors.find(line), std::string::npos);
}

TEST_F(Items, KeepWhatASecondListLeavesOut) {
    Load(
        "(Item (ItemIndex 5) (ItemName one) (RepairItem 1) (PeriodCount 2) (ItemID A B) (CharacterID C) (Func5 7)"
        " (VVIPItemIndex 1) (VVIPItemEffect e))"
        "(Item (ItemIndex 5) (PeriodCount 1) (ItemID D) (Func5 8))");
    const ItemBute& item = *GetItemBute(5);
    // A second list for the same index is no fresh start, but it doesn't leave everything alone
    // either: ItemName and RepairItem fall back to empty and false, while the second ItemID,
    // CharacterID and VVIPItemEffect stay.
    EXPECT_EQ(item.ItemName, "");
    EXPECT_FALSE(item.RepairItem);
    EXPECT_EQ(item.Periods[0].ItemID, "D");
    EXPECT_EQ(item.Periods[1].ItemID, "B");
    EXPECT_EQ(item.CharacterID, "C");
    // The effect value is still the 7 of the first list, not the 8 of the second.
    EXPECT_EQ(item.GetEffectValue(), 7);
    EXPECT_EQ(item.VVIPItemEffect, "e");
}

TEST_F(Items, AreFoundByIndexAndSaleCode) {
    EXPECT_EQ(GetItemButeSlot(1), nullptr);  // not loaded yet
    EXPECT_EQ(FindItemButeByCode("A"), nullptr);
    Load(
        "(Item (ItemIndex 12) (PeriodCount 2) (ItemID A ABCDEFGHIJK) (MaxUseCount 3 4))"
        "(Item (ItemIndex 13) (PeriodCount 1) (ItemID A)) (Item (ItemIndex 1) (ItemID B))");
    EXPECT_EQ(GetItemBute(2), nullptr);
    EXPECT_EQ(GetItemBute(4096), nullptr);
    EXPECT_EQ(GetItemBute(static_cast<std::uint32_t>(-1)), nullptr);
    EXPECT_EQ(GetItemButeSlot(4096), nullptr);
    // Once the table is loaded, GetItemButeSlot also gives out empty places, where GetItemBute
    // gives null. An empty one shows the presets, among them ItemIndex -1.
    const ItemBute& empty = *GetItemButeSlot(4095);
    EXPECT_EQ(empty.ItemIndex, -1);
    EXPECT_EQ(empty.ItemType, 6);
    EXPECT_TRUE(empty.RepairItem);

    // Items 12 and 13 both have the code A, and 12 answers.
    EXPECT_EQ(FindItemButeByCode("A"), GetItemBute(12));
    EXPECT_EQ(FindItemButeByCode("ABCDEFGHIJK"), GetItemBute(12));
    // A code has to match whole and in the same case. B is not found because its item gives no
    // PeriodCount, so none of its periods counts.
    for (const char* code : {"", "B", "a", "ABCDEFGHIJ", "ABCDEFGHIJKL"}) EXPECT_EQ(FindItemButeByCode(code), nullptr);
    // The code picks the period: ABCDEFGHIJK is the second one, so MaxUseCount 3 4 gives 4.
    EXPECT_EQ(GetPeriodMaxUseCount(GetItemBute(12), "ABCDEFGHIJK"), 4);
    EXPECT_EQ(GetPeriodMaxUseCount(GetItemBute(12), ""), 0);
    EXPECT_EQ(GetPeriodMaxUseCount(nullptr, "A"), 0);
}

TEST_F(Items, ReadNumbersThatSharedMemoryLacks) {
    ItemBute item;
    item.Func[2] = std::string_view("7");
    item.Func[3] = std::string_view("46");
    item.Func[4] = std::string_view("20 rounds");
    // Through a const item the getters work out the numbers from the texts in Func, without
    // storing them: 20 rounds gives 20.
    const ItemBute& shared = item;
    EXPECT_EQ(shared.GetUseCode(), 7);
    EXPECT_EQ(shared.GetEffectCode(), 46);
    EXPECT_EQ(shared.GetEffectValue(), 20);
    EXPECT_EQ(shared.Func5Number, -1);  // others only read that memory
}

TEST_F(Items, TakeSharedOnesOnlyWithTheirNumber) {
    // There is no CItemButeMgr.info beside this block, so its records are not taken and the item
    // comes from the file.
    host::SharedBlocks other(m_Name);
    const std::span<std::byte> records = other.Create("CItemButeMgr", sizeof(ItemBute) * kMaxItems);
    std::ranges::fill(records, std::byte{1});  // by a server that hasn't finished
    g_pServer->SetSharedBlockOn(true);
    Load("(Item (ItemIndex 1))");
    EXPECT_NE(GetItemBute(1), nullptr);
}

TEST_F(Items, ShareHowManyThereAre) {
    g_pServer->SetSharedBlockOn(true);
    // Index 5000 has no place but is counted, which makes 4. Index 2000 shows that this number is
    // no limit for indexes, and the block has room for kMaxItems records whatever the number is.
    Load("(Item (ItemIndex 1)) (Item (ItemIndex 2)) (Item (ItemIndex 2000)) (Item (ItemIndex 5000))");
    const std::span<std::byte> count = g_pServer->FindSharedBlock("CItemButeMgr.info");
    ASSERT_GE(count.size(), 4u);
    EXPECT_EQ(*reinterpret_cast<const std::int32_t*>(count.data()), 4);
    EXPECT_EQ(g_pServer->FindSharedBlock("CItemButeMgr").size(), sizeof(ItemBute) * kMaxItems);
}

}  // namespace
