/*
 * Loads the items that players can own, each into the place of its index, and finds them again by
 * index or sale code. A RecordReader hands over one item at a time, either as a list of keys from
 * the file or as a row of columns from the hosting server, and from.Row() tells the two apart.
 * ItemTable::Read resets the place with BeginItem before the other functions fill it group by
 * group; a later reset would wipe what they had read. AfterLoading then shares a number gathered
 * on the way. The look-ups return pointers to the table's own records, not copies.
 */
#include "data/item_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"
#include "shell/globals.h"
#include "shell/numbers.h"

#include <cmath>
#include <cstring>
#include <span>

namespace {

constexpr const char* kTableName = "CItemButeMgr";
constexpr int kWeaponItem = 3;          // "ItemButeType"
constexpr int kEndlessGauge = 99999;    // "FullGauge"
constexpr int kPlainShopAttribute = 1;  // "ShopAttr"

// ReadSale stores PeriodCount without clamping it to the array, so the cut here keeps the span
// inside. A count of 10 gives 8 periods, a count of 3 the first three, and 0 an empty span.
std::span<const ItemButePeriod> PeriodsOf(const ItemBute& item) {
    return std::span(item.Periods).first(std::min<std::size_t>(item.PeriodCount, ItemBute::kMaxPeriods));
}

/// What an item is when its list has none of the keys. That is not what an empty place holds.
ItemBute MakeUnnamedItem() {
    // Starts from the member defaults, which describe an empty place, and changes those where a
    // loaded item differs: FullGauge is 0 here and 99999 there. Fields not set below, such as
    // GachaCapsuleCnt with its 3, are the same in both.
    ItemBute item;
    item.ItemType = 0;
    item.ShopAttr = 0;
    item.RepairItem = false;
    item.FullGauge = 0;
    item.SackIndex = 0;
    item.ItemIndexInBute = 0;
    item.SortItemNum = 0;
    item.FuncItemSoundVol = item.FuncItemSoundRadius = 0;
    item.GachaSilIndex = -1;
    return item;
}

/// An item that comes twice keeps what its second list may leave out.
void BeginItem(ItemBute& item) {
    static const ItemBute unnamed = MakeUnnamedItem();
    // The copy has to be taken before the next line overwrites the place. What is not copied back
    // is reset, for example PeriodCount and the texts in Func, while the numbers made from those
    // texts stay.
    const ItemBute old = item;
    item = unnamed;
    item.Periods = old.Periods;
    item.DefaultDress = old.DefaultDress;
    item.DefaultFuncItem = old.DefaultFuncItem;
    item.CharacterID = old.CharacterID;
    item.Func1Number = old.Func1Number;
    item.Func2Number = old.Func2Number;
    item.Func3Number = old.Func3Number;
    item.Func4Number = old.Func4Number;
    item.Func5Number = old.Func5Number;
    item.Func6Number = old.Func6Number;
    item.VVIPItemIndex = old.VVIPItemIndex;
    item.VVIPItemBuffFlag = old.VVIPItemBuffFlag;
    item.VVIPItemBuffValue = old.VVIPItemBuffValue;
    item.VVIPItemEffect = old.VVIPItemEffect;
    item.VVIPItemSortNum = old.VVIPItemSortNum;
}

// One key or column holds the same field for all periods, so value i belongs to period i. The
// present values go in first, so that a place the read leaves alone gets its own value back. With
// two periods, values[2] to values[7] are dropped.
template <class Value>
void ReadPeriods(RecordReader& from, std::span<ItemButePeriod> periods, Value ItemButePeriod::*field, const char* key,
                 int column) {
    std::array<Value, ItemBute::kMaxPeriods> values{};
    for (std::size_t i = 0; i < periods.size(); ++i) values[i] = periods[i].*field;
    from.Read(values, key, column, {.oneCell = true});
    for (std::size_t i = 0; i < periods.size(); ++i) periods[i].*field = values[i];
}

void ReadSale(RecordReader& from, ItemBute& item) {
    // The full number is kept for the clamp below: a negative one gives no periods, and 12 gives
    // 8. The reads change only these periods; the places behind them keep what BeginItem has
    // carried over.
    std::int32_t count = 0;
    from.Read(count, "PeriodCount", 4);
    item.PeriodCount = static_cast<std::uint8_t>(count);
    const std::span periods =
        std::span(item.Periods).first(static_cast<std::size_t>(std::clamp(count, 0, ItemBute::kMaxPeriods)));
    ReadPeriods(from, periods, &ItemButePeriod::ItemID, "ItemID", 5);
    ReadPeriods(from, periods, &ItemButePeriod::Day, "Day", 6);
    ReadPeriods(from, periods, &ItemButePeriod::Price, "Price", 7);
    ReadPeriods(from, periods, &ItemButePeriod::DC_Price, "DC_Price", 8);
    ReadPeriods(from, periods, &ItemButePeriod::Bonus, "Bonus", 9);
    ReadPeriods(from, periods, &ItemButePeriod::WeaponAddDay, "WeaponAddDay", 10);
    ReadPeriods(from, periods, &ItemButePeriod::MaxUseCount, "MaxUseCount", 11);
    if (from.Row()) ReadPeriods(from, periods, &ItemButePeriod::HostNumber, "", 85);

    from.Read(item.CashItem, "CashItem", 1);
    from.Read(item.FPointItem, "FPointItem", 3);
    from.Read(item.ShopAttr, "ShopAttr", 22);
    // A file may use 0 and 4, a row also 12, 14, 16 and 17; any other number turns into 1. So a 12
    // stays 12 when it comes from the hosting server but becomes 1 when it comes from the file.
    const bool isKnown = IsOneOf(item.ShopAttr, 0, 4) || (from.Row() && IsOneOf(item.ShopAttr, 12, 14, 16, 17));
    if (!isKnown) item.ShopAttr = kPlainShopAttribute;
    from.Read(item.ResellItem, "ResellItem", 23);
    from.Read(item.RepairItem, "RepairItem", 26);
    from.Read(item.LimitRankingLevel, "LimitRankingLevel", 27);
    if (from.Row())
        item.RegDate = ParseInt(from.Row().Text(29));
    else
        from.Read(item.RegDate, "RegDate");
    from.Read(item.SpecialUserItem, "SpecialUserItem", 56);
    from.Read(item.SortItemNum, "SortItemNum", 57);
    from.Read(item.AddBuyButton, "AddBuyButton", 74);
    from.Find("FPBonus");  // for other programs
}

void ReadNames(RecordReader& from, ItemBute& item) {
    from.Read(item.ItemCode, "ItemCode", 12);
    from.Read(item.ItemName, "ItemName", 15);
    from.Read(item.Description, "Description", 30);
    from.Read(item.Hint1, "Hint1", 31);
    from.Read(item.Hint2, "Hint2", 32);
    from.Read(item.Description2, "Description2", 42);
    from.Read(item.PackageCode, "PackageCode", 72);
}

void ReadKind(RecordReader& from, ItemBute& item) {
    from.Read(item.ItemType, "ItemType", 16);
    from.Read(item.ItemCategory, "ItemCategory", 17);
    from.Read(item.ItemCategory2, "ItemCategory2", 18);
    // Sets the bit with that number, so 3 gives 8. A plain shift would be undefined for a negative
    // number or one of 32 and more, which the table could hold; ldexp takes them. It has to follow
    // the read of ItemCategory2.
    item.DressCategory = TruncateToInt32(std::ldexp(1.0, item.ItemCategory2));
    from.Find("DressCategory");  // for other programs
    from.Read(item.ItemButeType, "ItemButeType", 45);
    from.Read(item.ItemIndexInBute, "ItemIndexInBute", 46);
    from.Read(item.FullGauge, "FullGauge", 28);
    // A weapon is either endless or has a full gauge of 100, whatever else the table says: 50
    // becomes 100, 99999 stays. This needs ItemButeType, which is therefore read before it.
    if (item.ItemButeType == kWeaponItem && item.FullGauge != kEndlessGauge) item.FullGauge = 100;
    from.Read(item.SackIndex, "SackIndex", 43);
    from.Read(item.DefaultItem, "DefaultItem", 44);
    from.Read(item.CountType, "CountType", 47);
    from.Read(item.CSModeDefaultIndex, "CSModeDefaultIndex", 69);
    from.Read(item.ItemModeType, "ItemModeType", 82);
    from.Read(item.MeasuredRateSystemItem, "MeasuredRateSystemItem", 61);
    from.Read(item.SortFuncItem, "SortFuncItem", 83);
}

void ReadCharacter(RecordReader& from, ItemBute& item) {
    from.Read(item.DefaultDress, "DefaultDress", 19, {.repeated = true, .oneCell = true});
    from.Read(item.DefaultFuncItem, "DefaultFuncItem", 20, {.repeated = true, .oneCell = true});
    // Read into a text of its own, so that an empty one does not replace the "-" or the value kept
    // from an earlier list.
    FullText<11> character;
    from.Read(character, "CharacterID", 21);
    if (!character.empty()) item.CharacterID = character;
    from.Read(item.SET_DRESS_ID, "SET_DRESS_ID", 71);
}

void ReadWeapon(RecordReader& from, ItemBute& item) {
    from.Read(item.WeaponPower, "WeaponPower", 33);
    from.Read(item.WeaponAccuracy, "WeaponAccuracy", 34);
    from.Read(item.WeaponContinuity, "WeaponContinuity", 35);
    from.Read(item.WeaponRecoil, "WeaponRecoil", 36);
    from.Read(item.WeaponWeight, "WeaponWeight", 37);
    from.Read(item.WeaponLoadAmmo, "WeaponLoadAmmo", 38);
    from.Read(item.WeaponFullAmmo, "WeaponFullAmmo", 39);
    from.Read(item.WeaponRange, "WeaponRange", 40);
    from.Read(item.WeaponAngle, "WeaponAngle", 41);
    from.Read(item.AddBullet, "AddBullet", 66);
}

/// A number that was read once stays, even when another text comes later.
template <class Number>
void TakeNumber(Number& number, std::string_view text) {
    // All ones mean that there is no number yet: 255, 65535 or -1, depending on the type. The cast
    // makes the comparison work for the unsigned ones too. If an item is listed with "5" in Func1
    // and then again with "7", it ends up with the text "7" and the number 5.
    if (number == static_cast<Number>(-1) && !text.empty()) number = static_cast<Number>(ParseWhole(text));
}

void ReadFunctions(RecordReader& from, ItemBute& item) {
    // The columns of Func1 to Func6 in that order. They are not in one run, since the sixth is 73,
    // so the column cannot be worked out from the index as the key is.
    constexpr std::array kColumns{48, 49, 50, 51, 52, 73};
    for (std::size_t i = 0; i < kColumns.size(); ++i)
        from.Read(item.Func[i], ("Func" + std::to_string(i + 1)).c_str(), kColumns[i]);
    TakeNumber(item.Func1Number, item.Func[0]);
    TakeNumber(item.Func2Number, item.Func[1]);
    TakeNumber(item.Func3Number, item.Func[2]);
    TakeNumber(item.Func4Number, item.Func[3]);
    TakeNumber(item.Func5Number, item.Func[4]);
    TakeNumber(item.Func6Number, item.Func[5]);
    from.Read(item.FuncItemDelayTime, "FuncItemDelayTime", 62);
    from.Read(item.FuncItemCoolTime, "FuncItemCoolTime", 63);
    from.Read(item.FuncItemSoundVol, "FuncItemSoundVol", 64);
    from.Read(item.FuncItemSoundRadius, "FuncItemSoundRadius", 65);
}

void ReadGacha(RecordReader& from, ItemBute& item) {
    from.Read(item.GachaShopAttr, "GachaShopAttr", 58);
    // Whatever number was read, only 0 or 1 is kept.
    item.GachaShopAttr = item.GachaShopAttr != 0;
    from.Read(item.GachaCapsuleCnt, "GachaCapsuleCnt", 59);
    from.Read(item.GachaCapsuleImage, "GachaCapsuleImage", 60);
    from.Read(item.GachaSilIndex, "GachaSilIndex", 67);
    from.Read(item.GachaUpgrade, "GachaUpgrade", 70);
}

void ReadVVIP(RecordReader& from, ItemBute& item) {
    // The values go into a fresh item first, because BeginItem has kept the old ones and they may
    // only be replaced as a group. Without a VVIPItemIndex nothing is taken over.
    ItemBute read;
    from.Read(read.VVIPItemIndex, "VVIPItemIndex", 77);
    from.Read(read.VVIPItemBuffFlag, "VVIPItemBuffFlag", 78);
    from.Read(read.VVIPItemBuffValue, "VVIPItemBuffValue", 79);
    from.Read(read.VVIPItemEffect, "VVIPItemEffect", 80);
    from.Read(read.VVIPItemSortNum, "VVIPItemSortNum", 81);
    if (read.VVIPItemIndex == 0) return;
    item.VVIPItemIndex = read.VVIPItemIndex;
    item.VVIPItemBuffFlag = read.VVIPItemBuffFlag;
    // With a flag of 0 the old value text stays, though the flag itself is replaced. An empty
    // effect leaves the old effect in the same way.
    if (read.VVIPItemBuffFlag != 0) item.VVIPItemBuffValue = read.VVIPItemBuffValue;
    if (!read.VVIPItemEffect.empty()) item.VVIPItemEffect = read.VVIPItemEffect;
    item.VVIPItemSortNum = read.VVIPItemSortNum;
}

void ReadHostFields(RecordReader& from, ItemBute& item) {
    // These columns have no key to look for in a list, so the caller comes here for rows only.
    from.Read(item.HostNumber2, "", 13);
    from.Read(item.HostNumber3, "", 14);
    from.Read(item.HostNumber1, "", 24);
    from.Read(item.HostFlag, "", 25);
    from.Read(item.HostCode, "", 53);
    from.Read(item.HostNumber4, "", 75);
    from.Read(item.HostNumber5, "", 76);
    from.Read(item.HostText, "", 84);
    from.Read(item.HostNumber6, "", 88);
}

// The table of all items, with kMaxItems places. While its records are read it also counts them in
// m_nCountWord, which AfterLoading hands on and clears.
class ItemTable : public DataTable<ItemBute> {
public:
    ItemTable()
        : DataTable({.name = kTableName,
                     .file = "rez\\butes\\bf011.ltc",
                     .key = "Item",
                     .failure = "ITEM_BUTE_FILE Loading Failed",
                     .hostTable = kItemTable,
                     .slots = kMaxItems,
                     .slotKey = "ItemIndex",
                     .slotColumn = 0,
                     .count = TableCount::Slots,
                     .alwaysCounts = true}) {}

    void Read(RecordReader& from, ItemBute& item) override {
        BeginItem(item);
        // The reset has just put -1 here. As long as that stays, GetItemBute and
        // FindItemButeByCode take the place for an empty one.
        from.Read(item.ItemIndex, "ItemIndex", 0);
        ReadSale(from, item);
        ReadNames(from, item);
        ReadKind(from, item);
        ReadCharacter(from, item);
        ReadWeapon(from, item);
        ReadFunctions(from, item);
        ReadGacha(from, item);
        ReadVVIP(from, item);
        if (from.Row()) ReadHostFields(from, item);
        // The first list makes it 2, since max(0, 1) + 1 is 2, the next one 3, so three lists give
        // 4. Rows set it to 1 however many there are.
        m_nCountWord = from.Row() ? 1 : std::max(m_nCountWord, 1) + 1;
    }

    /// Beside its records, which are always all of them, the table shares one more than the number of lists in its
    /// file.
    void AfterLoading(TableSource source) override {
        // Only a process that has loaded the records itself writes the number; one that got them
        // from shared memory leaves the block as it is.
        if (source != TableSource::SharedMemory && g_pServer->IsSharedBlockOn()) {
            const std::span<std::byte> block =
                g_pServer->CreateSharedBlock(std::string(kTableName) + ".info", sizeof m_nCountWord);
            if (block.size() >= sizeof m_nCountWord) std::memcpy(block.data(), &m_nCountWord, sizeof m_nCountWord);
        }
        // Back to the start, or the next load would go on counting from here.
        m_nCountWord = 0;
    }

private:
    std::int32_t m_nCountWord = 0;
} g_Items;

}  // namespace

bool LoadItemButeTable() { return g_Items.Load(); }
void ClearItemButeTable() { g_Items.Clear(); }

const ItemBute* GetItemButeSlot(std::uint16_t index) { return g_Items.Get(index); }

const ItemBute* GetItemBute(std::uint32_t index) {
    const ItemBute* const item = g_Items.Get(index);
    // A place can exist without an item in it. Its ItemIndex is -1 then, which differs from the
    // index asked for, so the caller gets null.
    return item && item->ItemIndex == static_cast<std::int32_t>(index) ? item : nullptr;
}

const ItemBute* FindItemButeByCode(std::string_view saleCode) {
    // An empty code would match the first period that has no sale code.
    if (saleCode.empty()) return nullptr;
    for (const ItemBute& item : g_Items.Records()) {
        // Empty places are passed over. If two items have the same sale code, the one with the
        // lower place is found.
        if (item.ItemIndex < 0) continue;
        for (const ItemButePeriod& period : PeriodsOf(item)) {
            if (period.ItemID == saleCode) return &item;
        }
    }
    return nullptr;
}

int GetPeriodMaxUseCount(const ItemBute* item, std::string_view saleCode) {
    if (!item) return 0;
    for (const ItemButePeriod& period : PeriodsOf(*item)) {
        // The first period with the code decides. A result of 0 may also mean a null item or an
        // unknown code, so callers cannot tell these from a period whose count is 0.
        if (period.ItemID == saleCode) return period.MaxUseCount;
    }
    return 0;
}

// The numbers are those of the texts from loading on. Other programs that fill the shared memory may have left them
// out.

int ItemBute::GetUseCode() const {
    // Works on a copy, as the record is const and may lie in memory that others share. The text is
    // parsed only if the number is missing; if that is empty too, 65535 comes back.
    std::uint16_t number = Func3Number;
    TakeNumber(number, Func[2]);
    return number;
}

int ItemBute::GetEffectCode() const {
    std::uint16_t number = Func4Number;
    TakeNumber(number, Func[3]);
    return number;
}

int ItemBute::GetEffectValue() const {
    // The same way as above, but signed, so a missing value is -1. A text of "-1" cannot be told
    // from none.
    std::int32_t number = Func5Number;
    TakeNumber(number, Func[4]);
    return number;
}
