/*
 * Loads the models and textures of items, from files or from the hosting server, and finds them by
 * owner and index. Public items have one table, and each CPrivateItemButeMgr holds another for its
 * own key. Both kinds read their common fields with ReadModel and add the few that differ.
 * GetCharacterItemBute brings them together: it chooses the table by the owner key and lets only
 * some item types through. The tables have to be loaded before it is asked.
 */
#include "data/item_model_bute.h"

#include "data/character_type.h"
#include "data/data_table.h"
#include "data/host_tables.h"
#include "shell/numbers.h"

namespace {

/// Such a flag is on when its value begins with a 1.
bool ReadFlag(RecordReader& from, const char* key, int column, bool otherwise = false) {
    // In a row the column alone decides, and "otherwise" is not used. In a list it counts only if
    // the key or its value is missing: BounceWhenHit is on when left out, but off when it is "0".
    if (from.Row()) return from.Row().Bool(column);
    const CLTAElement* const list = from.Find(key);
    return list && list->Value(1) ? list->Value(1)->Text().starts_with('1') : otherwise;
}

void ReadModel(RecordReader& from, ItemModelBute& model) {
    from.Read(model.ItemIndex, "ItemIndex", 1);
    from.Read(model.ItemType, "ItemType", 2);
    from.Read(model.SocketItemTargetType, "SocketItemTargetType", 3);
    from.Read(model.GRSocketItemModelFile, "GRSocketItemModelFile", 4);
    from.Read(model.BLSocketItemModelFile, "BLSocketItemModelFile", 5);
    from.Read(model.GRTexFile, "GRTexFile", 8);
    from.Read(model.BLTexFile, "BLTexFile", 9);
    from.Read(model.FirstRenderStyle, "1stRenderStyle", 12);
    from.Read(model.SecondRenderStyle, "2ndRenderStyle", 13);
    from.Read(model.SocketSecondModelFile, "SocketSecondModelFile", 16);
    from.Read(model.SecondTexFile, "SecondTexFile", 17);
    from.Read(model.ItemName, "ItemName", 18);
    model.HaveClanmark = ReadFlag(from, "HaveClanmark", 19);
    from.Read(model.ClanmarkRS_3Tex, "ClanmarkRS_3Tex", 20);
    from.Read(model.ClanmarkRS_4Tex, "ClanmarkRS_4Tex", 21);
    model.BounceWhenHit = ReadFlag(from, "BounceWhenHit", 22, true);
    from.Read(model.RotateDir, "RotateDir", 23);
    model.IsSkipRenderSocketType = ReadFlag(from, "IsSkipRenderSocketType", 24);
    from.Read(model.SkipRenderSocketType, "SkipRenderSocketType", 25);
    // Only rows have the two columns below. The tables go on reading their own fields after this
    // return.
    if (!from.Row()) return;
    from.Read(model.HostText1, "", 14);
    from.Read(model.HostText2, "", 15);
}

/// The hosting server keeps the models of all tables in one, by their owner.
class ItemModelTable : public DataTable<ItemModelBute> {
public:
    ItemModelTable(std::string name, std::string_view file, const char* key, const char* failure, std::int32_t owner)
        : DataTable({.name = std::move(name),
                     .file = std::string(file),
                     .key = key,
                     .failure = failure,
                     .hostTable = kItemModelTable,
                     .slots = kMaxItemModels,
                     .slotKey = "ItemIndex"}),
          m_nOwner(owner) {}

protected:
    // Asks for the owner's rows one by one until there is none, and returns how many were read.
    // Each goes to the place of its index, so their order does not matter. If two share an index,
    // the second is read over the first and both are counted.
    std::size_t ReadRows(const HostTable& table) {
        Allocate(kMaxItemModels);
        std::size_t count = 0;
        for (int i = 0; const HostRow row = table.GetRowByKey(m_nOwner, i); ++i) {
            const std::int32_t index = row.Int(1);
            // A row with an index outside the table is skipped, as it has no place; the rows after
            // it are still read.
            if (index < 0 || index >= kMaxItemModels) continue;
            RecordReader from(row);
            Read(from, At(static_cast<std::size_t>(index)));
            ++count;
        }
        return count;
    }

private:
    const std::int32_t m_nOwner;
};

// The owner in the hosting server's table. It is not the key that FindItemModel uses, where public
// items are 1.
constexpr std::int32_t kPublicOwner = 0;

class PublicItemTable : public ItemModelTable {
public:
    PublicItemTable()
        : ItemModelTable("CPublicItemButeMgr", "rez\\butes\\bf024.LTC", "PublicItem", "PUBLIC_BUTE_FILE Loading Failed",
                         kPublicOwner) {}

    void Read(RecordReader& from, ItemModelBute& model) override {
        ReadModel(from, model);
        from.Read(model.GRWSocketItemModelFile, "GRWSocketItemModelFile", 6);
        from.Read(model.BLWSocketItemModelFile, "BLWSocketItemModelFile", 7);
        if (from.Row()) {
            from.Read(model.GRTexFile2, "", 10);
            from.Read(model.BLTexFile2, "", 11);
        }
        // GetItemTexture goes by this: it adds the name of the character type and ".dtx" to the
        // textures of such items.
        model.IsPublicItem = true;
    }

    bool FillFromHost(const HostTable& table) override {
        ReadRows(table);
        // All places count here, however many rows there were. The private tables count the rows
        // they have read instead.
        SetCount(kMaxItemModels);
        return true;
    }
} g_PublicItems;

}  // namespace

bool LoadPublicItemButeTable() { return g_PublicItems.Load(); }
void ClearPublicItemButeTable() { g_PublicItems.Clear(); }
const ItemModelBute* GetPublicItemBute(int index) { return g_PublicItems.Get(index); }

// The table behind one manager. Its key is both the owner of its rows and a part of its name, so
// that key 12 gives "CPrivateItemButeMgr12" and no two keys share a name.
struct CPrivateItemButeMgr::Records : ItemModelTable {
    Records(int key, std::string_view path)
        : ItemModelTable("CPrivateItemButeMgr" + std::to_string(key), path, "Item",
                         "PRIVATE_ITEM_BUTE_FILE Loading Failed", key) {}

    void Read(RecordReader& from, ItemModelBute& model) override {
        ReadModel(from, model);
        from.Read(model.GRTexFile2, "GRTexFile2", 10);
        from.Read(model.BLTexFile2, "BLTexFile2", 11);
    }

    bool FillFromHost(const HostTable& table) override {
        SetCount(ReadRows(table));
        return true;
    }

    // If Attach succeeds, nothing is read. Only when it fails are the rows fetched, or the file in
    // LoadLists.
    bool LoadRows() { return Attach() || LoadFromHost(); }
    bool LoadLists() { return Attach() || LoadFromFile(); }
};

// These are defined here, after Records, because destroying the owned table needs the complete
// type.
CPrivateItemButeMgr::CPrivateItemButeMgr() = default;
CPrivateItemButeMgr::~CPrivateItemButeMgr() = default;
CPrivateItemButeMgr::CPrivateItemButeMgr(CPrivateItemButeMgr&&) noexcept = default;
CPrivateItemButeMgr& CPrivateItemButeMgr::operator=(CPrivateItemButeMgr&&) noexcept = default;

bool CPrivateItemButeMgr::LoadFromHost(int key) {
    m_nKey = key;
    // The former table is destroyed here, so pointers that GetItemBute returned must not be used
    // after a new load. The same goes for LoadFromFile and Clear.
    m_pRecords = std::make_unique<Records>(key, "");
    return m_pRecords->LoadRows();
}

bool CPrivateItemButeMgr::LoadFromFile(std::string_view path, int key) {
    m_nKey = key;
    m_pRecords = std::make_unique<Records>(key, path);
    return m_pRecords->LoadLists();
}

void CPrivateItemButeMgr::Clear() { m_pRecords.reset(); }

const ItemModelBute* CPrivateItemButeMgr::GetItemBute(int index) const {
    return m_pRecords ? m_pRecords->Get(index) : nullptr;
}

static const ItemModelBute* FindItemModel(int ownerKey, int itemIndex) {
    if (ownerKey == 1) return GetPublicItemBute(itemIndex);
    // These two kinds have no item model to give; 3 is the number of weapons. Other keys belong to
    // private tables, and an unknown one gives null.
    if (ownerKey == 2 || ownerKey == 3) return nullptr;
    const CPrivateItemButeMgr* const items = GetPrivateItemTableByButeType(ownerKey);
    return items ? items->GetItemBute(itemIndex) : nullptr;
}

const ItemModelBute* GetCharacterItemBute(int ownerKey, int itemIndex) {
    const ItemModelBute* const model = FindItemModel(ownerKey, itemIndex);
    // Models of other types are treated like missing ones, so callers need to check for null only.
    return model && IsOneOf(model->ItemType, 1, 2) ? model : nullptr;
}
