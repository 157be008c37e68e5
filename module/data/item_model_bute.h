// The models of items that characters wear. The public table serves everybody; each character type has one of its own.
#pragma once

#include "data/record_types.h"

#include <memory>
#include <string_view>

/// The fields have the names of their keys in the table; GR and BL are the forms for team 1 and for everybody else.
struct ItemModelBute {
    std::int32_t ItemIndex = 0;
    std::int32_t ItemType = 0;
    std::int32_t SocketItemTargetType = 0;
    FixedText<81> GRSocketItemModelFile;
    FixedText<81> BLSocketItemModelFile;
    FixedText<81> GRWSocketItemModelFile;
    FixedText<81> BLWSocketItemModelFile;
    FixedText<81> GRTexFile;
    FixedText<81> BLTexFile;
    FixedText<81> GRTexFile2;
    FixedText<81> BLTexFile2;
    FixedText<81> FirstRenderStyle;   ///< "1stRenderStyle"
    FixedText<81> SecondRenderStyle;  ///< "2ndRenderStyle"
    FixedText<81> HostText1;
    FixedText<81> HostText2;
    FixedText<81> SocketSecondModelFile;
    FixedText<81> SecondTexFile;
    FixedText<81> ItemName;
    bool HaveClanmark = false;
    FixedText<81> ClanmarkRS_3Tex;
    FixedText<81> ClanmarkRS_4Tex;
    bool BounceWhenHit = false;
    bool IsPublicItem = false;
    std::int32_t RotateDir = 0;
    bool IsSkipRenderSocketType = false;
    std::int32_t SkipRenderSocketType = 0;
};
static_assert(sizeof(ItemModelBute) == 1404);

inline constexpr int kMaxItemModels = 512;

bool LoadPublicItemButeTable();
void ClearPublicItemButeTable();
const ItemModelBute* GetPublicItemBute(int index);

/// The item models of one character type. The key is the type's "RealCharacterType".
class CPrivateItemButeMgr {
public:
    CPrivateItemButeMgr();
    ~CPrivateItemButeMgr();
    CPrivateItemButeMgr(CPrivateItemButeMgr&&) noexcept;
    CPrivateItemButeMgr& operator=(CPrivateItemButeMgr&&) noexcept;

    bool LoadFromHost(int key);
    bool LoadFromFile(std::string_view path, int key);
    void Clear();
    const ItemModelBute* GetItemBute(int index) const;
    int GetKey() const { return m_nKey; }

private:
    struct Records;

    int m_nKey = 0;
    std::unique_ptr<Records> m_pRecords;
};

/// The model of a worn item, by the "ItemButeType" and "ItemIndexInBute" of the item; null for none.
const ItemModelBute* GetCharacterItemBute(int ownerKey, int itemIndex);
