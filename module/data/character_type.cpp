/*
 * Loads the character types and, for each of them, a table of its own item models, and finds types
 * by index, by ButeType or by an item. Types stand in the order of the file or rows, and the item
 * tables are built in that same order once the types are final, so one index serves both. Searches
 * run from index 1 and give 0 for none, so the record at index 0 is never found. The last
 * functions test lists of ten buff flags.
 */
#include "data/character_type.h"

#include "data/data_table.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/item_bute.h"
#include "data/item_model_bute.h"
#include "shell/numbers.h"

namespace {

class CharacterTypeTable : public DataTable<CharacterTypeBute> {
public:
    CharacterTypeTable()
        : DataTable({.name = "CCharacterTypeButeMgr",
                     .file = "rez\\butes\\bf023.ltc",
                     .key = "CharacterType",
                     .failure = "CHARACTER_TYPE_BUTE_FILE Loading Failed",
                     .hostTable = kCharacterTypeTable}) {}

    void Read(RecordReader& from, CharacterTypeBute& type) override {
        ReadLook(from, type);
        ReadItem(from, type);
        // Rows have the flags as ten bytes, read here from column 43, while the file has them as a
        // text of numbers. The fields below are read from the file only, so a type that came from
        // a row keeps an empty ButePath and both weapon ids at 0.
        if (from.Row()) {
            from.Read(type.VVIPCharBuffFlag, "", 43);
            return;
        }
        from.Read(type.ButePath, "ButePath");
        from.Read(type.ROUNDKICK_BUTEINDEX, "ROUNDKICK_BUTEINDEX");
        from.Read(type.SLIDING_BUTEINDEX, "SLIDING_BUTEINDEX");
        if (const CLTAElement* const flags = from.Find("VVIPCharBuffFlag"); flags && flags->Value(1)) {
            const std::vector<std::int32_t> numbers = ParseIntList(flags->Value(1)->Text());
            // Numbers after the tenth are dropped, and with fewer than ten the remaining flags
            // keep what they had.
            for (std::size_t i = 0; i < std::min(numbers.size(), type.VVIPCharBuffFlag.size()); ++i)
                type.VVIPCharBuffFlag[i] = static_cast<std::uint8_t>(numbers[i]);
        }
    }

    void AfterLoading(TableSource source) override {
        ownItems.clear();
        // Index 0 gets a table as well, or every later one would stand one place too low for
        // GetPrivateItemTableByButeType.
        for (const CharacterTypeBute& type : Records()) LoadItems(ownItems.emplace_back(), type, source);
    }

    std::vector<CPrivateItemButeMgr> ownItems;  ///< one table for each type

private:
    static void ReadLook(RecordReader& from, CharacterTypeBute& type) {
        from.Read(type.GRModelFile, "GRModelFile", 1);
        from.Read(type.BLModelFile, "BLModelFile", 2);
        from.Read(type.GRTextureFile, "GRTextureFile", 3);
        from.Read(type.BLTextureFile, "BLTextureFile", 4);
        from.Read(type.GRTextureFile2, "GRTextureFile2", 5);
        from.Read(type.BLTextureFile2, "BLTextureFile2", 6);
        from.Read(type.ChildModelFile, "ChildModelFile", 7);
        from.Read(type.RenderStyle, "RenderStyle", 8, {.repeated = true});
        from.Read(type.GRPVArmModel, "GRPVArmModel", 16);
        from.Read(type.BLPVArmModel, "BLPVArmModel", 17);
        from.Read(type.GRPVArmTextureFile, "GRPVArmTextureFile", 18);
        from.Read(type.BLPVArmTextureFile, "BLPVArmTextureFile", 19);
        from.Read(type.GRPVHandTextureFile, "GRPVHandTextureFile", 20);
        from.Read(type.BLPVHandTextureFile, "BLPVHandTextureFile", 21);
        from.Read(type.HUDEffectPath, "HUDEffectPath", 28);
        from.Read(type.HUDLinePath, "HUDLinePath", 29);
        from.Read(type.HUDSlidingGagePath, "HUDSlidingGagePath", 41);
        from.Read(type.HUDSlidingGageLinePath, "HUDSlidingGageLinePath", 42);
    }

    static void ReadItem(RecordReader& from, CharacterTypeBute& type) {
        from.Read(type.RealCharacterType, "RealCharacterType", 0);
        from.Read(type.ItemName, "ItemName", 22);
        from.Read(type.ItemID, "ItemID", 23);
        from.Read(type.ItemCode, "ItemCode", 24);
        from.Read(type.ButeType, "ButeType", 25);
        from.Read(type.XLSMsgIndex, "XLSMsgIndex", 26);
        from.Read(type.IsWoman, "IsWoman", 27);
        from.Read(type.ResourceName, "ResourceName", 30);
        from.Read(type.ClientBasicPlayerInfoButeType, "ClientBasicPlayerInfoButeType", 31);
        from.Read(type.WearStateDress, "WearStateDress", 32, {.repeated = true});
    }

    /// Another server shares its items a moment after its types: until then there is still the file.
    static void LoadItems(CPrivateItemButeMgr& items, const CharacterTypeBute& type, TableSource source) {
        const int key = type.RealCharacterType;
        // Types that came from the file take their items from the file, too. Otherwise the hosting
        // server is asked first, except for type 0, and the file is the second choice if a path is
        // known.
        if (source != TableSource::File && key != 0 && items.LoadFromHost(key)) return;
        if (!type.ButePath.empty()) items.LoadFromFile(type.ButePath, key);
    }
} g_Types;

/// The first letters of both, in any letter case.
bool BeginAlike(std::string_view a, std::string_view b, std::size_t letters) {
    // A shorter text isn't padded: with 5 letters "AB12" and "AB123" differ, while "AB123" and
    // "ab1234" are alike.
    return EqualIgnoringCase(a.substr(0, letters), b.substr(0, letters));
}

// Which field links an item to a type depends on the item's kind: the first 5 letters of the item
// code, the first 10 of the character id, or the whole id of the first period.
bool IsTypeOfItem(const CharacterTypeBute& type, const ItemBute& item) {
    switch (item.ItemType) {
        case 2: return BeginAlike(item.ItemCode, type.ItemCode, 5);
        case 0:
        case 1:
        case 5: return BeginAlike(item.CharacterID, type.ItemID, 10);
        default: return item.Periods[0].ItemID == type.ItemID;
    }
}

/// 0 for none.
template <class Test>
int FindIndex(Test fits) {
    // Ends at the first null, which GetCharacterTypeBute gives behind the last type. When several
    // types fit, the lowest index wins.
    for (int i = 1; const CharacterTypeBute* type = GetCharacterTypeBute(i); ++i)
        if (fits(*type)) return i;
    return 0;
}

int FindIndexByButeType(int value) {
    return FindIndex([=](const CharacterTypeBute& type) { return type.ButeType == value; });
}

}  // namespace

bool LoadCharacterTypeTable() { return g_Types.Load(); }

void ClearCharacterTypeTable() {
    // The item tables go together with the types they belong to.
    g_Types.ownItems.clear();
    g_Types.Clear();
}

int GetCharacterTypeCount() { return g_Types.GetCount(); }
const CharacterTypeBute* GetCharacterTypeBute(int index) { return index > 0 ? g_Types.Get(index) : nullptr; }
const CharacterTypeBute* FindCharacterTypeByButeType(int value) {
    return GetCharacterTypeBute(FindIndexByButeType(value));
}

const CPrivateItemButeMgr* GetPrivateItemTableByButeType(int value) {
    const int index = FindIndexByButeType(value);
    // An index above 0 belongs to a loaded type, and AfterLoading made an item table for each of
    // those. The pointer is good until the next load or clear.
    return index > 0 ? &g_Types.ownItems[static_cast<std::size_t>(index)] : nullptr;
}

int FindCharacterTypeIndexByItem(const ItemBute& item) {
    return FindIndex([&](const CharacterTypeBute& type) { return IsTypeOfItem(type, item); });
}

bool ContainsByte10(std::span<const std::uint8_t, 10> list, int value) {
    // 0 marks an empty place in the list, so asking for 0 asks whether there is any flag at all: a
    // list with just a 7 in it gives true for 0 and for 7, and false for 8.
    if (value == 0) return std::ranges::any_of(list, [](std::uint8_t flag) { return flag != 0; });
    return std::ranges::find(list, value) != list.end();
}

bool IsVVIPFlagAllowed(std::span<const std::uint8_t, 10> list, int flag, int gameType) {
    // Any flag but the two energy steals is refused, even when it is in the list.
    return IsOneOf(flag, kAbilityEnergySteal, kAbilityEnergySteal2) && ContainsByte10(list, flag) &&
           !HasTrait(gameType, kForbidsEnergySteals);
}
