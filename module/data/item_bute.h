// The item table: what players can own.
#pragma once

#include "data/record_types.h"

/// One way to buy an item.
struct ItemButePeriod {
    FullText<11> ItemID;  ///< the sale code
    std::uint16_t Day = 0;
    std::uint16_t Preset1 = 0;
    std::uint32_t Price = 0;
    std::uint32_t DC_Price = 0;
    std::uint32_t Bonus = 0;
    std::uint32_t WeaponAddDay = 1;
    std::int32_t MaxUseCount = 0;
    std::uint8_t HostNumber = 0;
};
static_assert(sizeof(ItemButePeriod) == 40);

/// The fields have the names of their keys in the table. Fields that begin with "Host" come from the hosting server
/// only; "Reserved" and "Preset" ones belong to other programs that share the memory.
struct ItemBute {
    static constexpr int kMaxPeriods = 8;

    std::int32_t SortFuncItem = 0;
    std::int32_t ItemIndex = -1;  ///< -1 for an empty place
    FullText<11> Reserved1;
    FullText<6> ItemCode;
    FullText<101> ItemName;
    std::array<std::uint8_t, 170> Reserved2{};
    std::array<FullText<11>, 6> Func;  ///< "Func1" to "Func6"
    FullText<2> HostCode;
    std::int32_t ItemType = 6;
    std::int32_t ItemCategory = 0;
    std::int32_t ItemCategory2 = 0;
    std::int32_t DressCategory = 0;  ///< bit number "ItemCategory2"
    std::int32_t ShopAttr = 1;
    std::uint16_t Preset2 = 200;
    std::uint8_t Reserved3 = 0;
    bool ResellItem = false;
    std::int32_t HostNumber1 = 0;
    bool HostFlag = false;
    bool RepairItem = true;
    bool FPointItem = false;
    bool CashItem = false;
    std::int32_t HostNumber2 = 0;
    std::int32_t HostNumber3 = 0;
    bool SpecialUserItem = false;
    std::int32_t LimitRankingLevel = 0;
    std::uint8_t PeriodCount = 0;  ///< may be more than there are periods
    std::array<ItemButePeriod, kMaxPeriods> Periods;
    std::int32_t FullGauge = 99999;
    std::int32_t RegDate = 0;
    FullText<512> Description;
    FullText<256> Hint1;
    FullText<256> Hint2;
    FullText<256> Description2;
    std::array<FullText<11>, 7> DefaultDress{"-", "-", "-", "-", "-", "-", "-"};
    std::array<FullText<11>, 10> DefaultFuncItem{"-", "-", "-", "-", "-", "-", "-", "-", "-", "-"};
    FullText<11> CharacterID = "-";
    std::int32_t WeaponPower = 0;
    std::int32_t WeaponAccuracy = 0;
    std::int32_t WeaponContinuity = 0;
    std::int32_t WeaponRecoil = 0;
    std::int32_t WeaponWeight = 0;
    std::int32_t WeaponLoadAmmo = 0;
    std::int32_t WeaponFullAmmo = 0;
    std::int32_t WeaponRange = 0;
    std::int32_t WeaponAngle = 0;
    std::int32_t SackIndex = -1;
    bool DefaultItem = false;
    std::int32_t ItemButeType = 0;  ///< the table that holds its model: see GetCharacterItemBute
    std::int32_t ItemIndexInBute = -1;
    std::int32_t CSModeDefaultIndex = -1;
    std::int32_t CountType = 0;
    std::uint8_t Func1Number = 255;  ///< the numbers in "Func1" to "Func6"; all ones when the text is none
    std::uint8_t Func2Number = 255;
    std::uint16_t Func3Number = 65535;
    std::uint16_t Func4Number = 65535;
    std::int32_t Func5Number = -1;
    std::uint16_t Func6Number = 65535;
    std::int32_t SortItemNum = -1;
    std::int32_t GachaShopAttr = 0;
    bool GachaUpgrade = false;
    std::int32_t GachaCapsuleCnt = 3;
    FullText<80> GachaCapsuleImage;
    float FuncItemDelayTime = 0;
    float FuncItemCoolTime = 0;
    float FuncItemSoundVol = 1;
    float FuncItemSoundRadius = 1;
    bool MeasuredRateSystemItem = false;
    std::uint8_t Preset3 = 0;
    std::int32_t AddBullet = 0;
    std::int32_t GachaSilIndex = 0;
    std::int32_t ItemModeType = 0;
    std::int32_t SET_DRESS_ID = 0;
    FullText<6> PackageCode;
    bool AddBuyButton = false;
    std::int32_t Reserved4 = 0;
    std::int32_t Preset4 = -1;
    std::int32_t Reserved5 = 0;
    std::int32_t VVIPItemIndex = 0;
    std::int32_t VVIPItemBuffFlag = 0;
    FullText<128> VVIPItemBuffValue;
    FullText<128> VVIPItemEffect;
    std::int32_t VVIPItemSortNum = 0;
    std::array<std::uint8_t, 53> Reserved6{};
    FullText<101> HostText;
    std::array<std::uint8_t, 28> Reserved7{};
    std::uint16_t HostNumber4 = 0;
    std::uint16_t HostNumber5 = 0;
    std::int32_t Preset5 = 0;
    std::int32_t HostNumber6 = -1;

    int GetUseCode() const;      ///< "Func3": 65535 for nothing
    int GetEffectCode() const;   ///< "Func4": an ItemUse; 65535 for nothing
    int GetEffectValue() const;  ///< "Func5": how much it does; -1 for nothing
};
static_assert(sizeof(ItemBute) == 2916);

/// "Func4", what an item does. `OwnedItem::nType` is the same.
enum ItemUse : std::uint16_t {
    kUseAllGuns = 4,       ///< more magazines
    kUseMoreGrenades = 6,  ///< of several kinds at a time
    kUseBombKit = 7,       ///< whoever has it plants and defuses faster
    kUseDefuseKit = 8,
    kUsePictureSpray = 15,
    kUseArmor = 18,
    kUseOneWeaponClass = 20,  ///< more magazines; "ItemCategory2" is the class
    kUseBoost = 25,           ///< health once in a while, and hits hurt less
    kUseGoggles = 26,         ///< against flashes
    kUseKillHeal = 33,
    kUseMutantMatches = 38,  ///< more magazines
    kUseTextSpray = 42,
    kUseSmokeGoggles = 44,
    kUseRevive = 45,
    kUseHeal = 46,  ///< "Func5" may name an item weapon, whose rounds they are
    kUseLessSmoke = 50,
    kUseLessFlash = 51,
    kUseBlastGuard = 53,   ///< against the explosives of team-mates
    kUseBoostPoints = 54,  ///< per cent
    kUseMonsterDrops = 62,
    kUseKeepBags = 64,  ///< against monsters the weapons of a bag wait there
    kUseTechCard = 76,
    kUseGhostSound = 79,  ///< hears the ghosts better
    kUseGhostDecay = 80,  ///< how fast the ghost gauge drains
    kUseShotDecay = 81,
    kUseGoldSnowboard = 93,
    kUseEndlessAmmo = 98,
    kUseGoldenSentryGun = 108,
};

// The two item weapons of the AI modes share a slot: "SubType" of the weapon, "Func5" of the items that feed it.
inline constexpr int kCapsuleWeapon = 20;
inline constexpr int kOtherItemWeapon = 60;
inline constexpr int kItemWeapons[] = {kCapsuleWeapon, kOtherItemWeapon};  ///< in the order of `RoomInfo::anFuncWeapon`
constexpr bool IsItemWeapon(int kind) { return kind == kCapsuleWeapon || kind == kOtherItemWeapon; }

inline constexpr int kMaxItems = 4096;

bool LoadItemButeTable();
void ClearItemButeTable();

const ItemBute* GetItemBute(std::uint32_t index);      ///< null unless an item of that index was loaded
const ItemBute* GetItemButeSlot(std::uint16_t index);  ///< the place, whether an item is in it or not
const ItemBute* FindItemButeByCode(std::string_view saleCode);
/// "MaxUseCount" of the item's period with that sale code, or 0.
int GetPeriodMaxUseCount(const ItemBute* item, std::string_view saleCode);
