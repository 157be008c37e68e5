/*
 * Lowers the damage of hits on armour, makes the armour pay for it in points, and keeps the
 * armours in a pool. AcquireArmor hands out an index, reusing a free armour of the same item
 * before CreateArmor makes one; ReleaseArmor only marks the entry as free. For a hit, AbsorbDamage
 * chooses the rule by game type, looks up a factor in the weapon's table by armour index and
 * column, and takes the cost from the points. Damage and level are passed by reference and stay
 * unchanged when no rule applies.
 */
#include "equipment/armor.h"

#include "character/damage_types.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "shell/log.h"
#include "shell/numbers.h"
#include "shell/room_info.h"

#include <algorithm>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

namespace {

constexpr std::uint8_t kFullPoints = 100;
constexpr std::uint16_t kFullExtraPoints = 1000;
// Factors up to this one count as no protection: the damage passes unchanged instead of being cut
// to almost nothing.
constexpr float kLeastFactor = 0.01f;

// Columns of a weapon's armour table.
constexpr int kBodyColumn = 2;
constexpr int kArmoredBodyColumn = 4;

// Only the lower 16 bits of the id find the item, whereas FindFreeArmor compares the whole id.
const ItemBute* GetArmorItem(std::uint32_t itemId) { return GetItemBute(itemId & 0xFFFF); }

// Whole hundreds of the effect value: 199 is level 1, and anything from 0 to 99 is level 0.
int GetLevel(const ItemBute& item) { return item.GetEffectValue() / 100; }

// Gives 0 for an index or column outside the table, which the callers take as no protection.
float GetTableValue(const WeaponBute& weapon, int armorIndex, int column) {
    const auto& tables = weapon.ArmorDamageRatioPerNode;
    if (armorIndex < 0 || armorIndex >= static_cast<int>(tables.size())) return 0;
    const auto& table = tables[static_cast<std::size_t>(armorIndex)];
    return column >= 0 && column < static_cast<int>(table.size()) ? table[static_cast<std::size_t>(column)] : 0;
}

/// What a blast hits: no part of the body, but the armour as a whole.
int GetBlastColumn(int level, int highestLevel, int column) {
    if (level == 0) return kBodyColumn;
    // With a highest level of 2, levels 1 and 2 use column 4, and level 3 keeps the column that
    // was passed in.
    return level > 0 && level <= highestLevel ? kArmoredBodyColumn : column;
}

bool PiercesArmor(const WeaponBute& weapon) {
    return weapon.WeaponClass == kWeaponClassKnife && weapon.SubType == kSpareKnife;
}

struct PoolEntry {
    std::unique_ptr<CArmor> m_pArmor;
    bool m_bInUse = false;
};
// Entries are appended, replaced in place or cleared together, never erased one by one. An
// armour's pool index therefore stays its position in this vector.
std::vector<PoolEntry> g_Pool;

/// The pool is full: whatever nobody wears makes room.
std::int8_t ReplaceFreeArmor(std::unique_ptr<CArmor> armor) {
    const auto free = std::ranges::find(g_Pool, false, &PoolEntry::m_bInUse);
    if (free == g_Pool.end()) return kNoArmor;
    // The new armour must take over the index before the assignment below destroys the old one
    // that holds it.
    armor->SetPoolIndex(free->m_pArmor->m_nPoolIndex);
    *free = {std::move(armor), true};
    return free->m_pArmor->m_nPoolIndex;
}

}  // namespace

struct CArmor::Hit {
    int m_eDamageType;
    int m_nHitNode;
    int m_nLevel;  ///< of the armour
    std::uint16_t m_nWeaponId;
    const WeaponBute& m_Weapon;
};

CArmor::CArmor() = default;
CArmor::~CArmor() = default;

/// "Func5" of the item has three digits: the armour's index, and the ratio with one place behind the point.
void CArmor::SetArmorItem(std::uint32_t itemId) {
    // Stored before the lookup, so the pool can find the armour by its id even if the item is
    // unknown.
    m_nItemId = itemId;
    const ItemBute* const item = GetArmorItem(itemId);
    if (!item) return;
    const std::string_view digits = item->Func[4].View();
    // "315" gives index 3 and ratio 1.5. Digits that are missing count as 0.
    const auto digit = [&](std::size_t place) { return place < digits.size() ? digits[place] - '0' : 0; };
    m_nArmorIndex = digit(0);
    m_fRatio = static_cast<float>(digit(1)) + static_cast<float>(digit(2)) * 0.1f;
    // An odd ratio is only reported; the armour keeps it and goes on using it.
    if (item->GetEffectCode() == kUseArmor && (m_fRatio < 0 || m_fRatio > 9))
        PrintLog(PrintLevel::Error, "SetArmorItem - ItemCode : %s / ItemID : %s / IndexInBute : %d / Ratio : %f",
                 item->ItemCode.View(), item->Periods[0].ItemID.View(), m_nArmorIndex, m_fRatio);
}

void CArmor::Refill() {
    m_nPoints = kFullPoints;
    m_nExtraPoints = m_bExtraArmor ? kFullExtraPoints : 0;
}

void CArmor::EnableExtraArmor() {
    m_bExtraArmor = true;
    m_nExtraPoints = kFullExtraPoints;
}

void CArmor::DisableExtraArmor() {
    if (!m_bExtraArmor) return;
    m_bExtraArmor = false;
    m_nExtraPoints = 0;
}

// Knives get 0, so in the Wave rule, which takes its factor from here, armour does nothing against
// them.
float CArmor::GetWeaponArmorFactor(std::uint32_t weaponId, int column) const {
    const WeaponBute* const weapon = weaponId < kNoWeapon ? GetWeaponBute(static_cast<int>(weaponId)) : nullptr;
    return weapon && weapon->WeaponClass != kWeaponClassKnife ? GetTableValue(*weapon, m_nArmorIndex, column) : 0;
}

// ---- Hits

void CArmor::AbsorbDamage(int damageType, int hitNode, int& damage, std::uint16_t weaponId, int& level) {
    const ItemBute* const item = GetArmorItem(m_nItemId);
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!m_bEquipped || !item || !weapon) return;

    const Hit hit{damageType, hitNode, GetLevel(*item), weaponId, *weapon};
    const int gameType = GetGameType();
    if (IsWaveGameType(gameType)) return AbsorbInWave(hit, damage, level);
    // There is no return here, so the hit goes on to the common rule and the armour pays twice.
    // With a factor of 0.5 in both, 100 becomes 50 and then 25.
    if (gameType == kGameTypeVazu6) AbsorbInVazu6(hit, damage, level);

    if (damageType > kDamageExplosion) return;
    int column = damageType == kDamageExplosion ? GetBlastColumn(hit.m_nLevel, 2, hitNode) : hitNode;
    if (IsAIGameType(gameType))
        column = GetBlastColumn(hit.m_nLevel, 1, column);
    else if (PiercesArmor(*weapon))
        return;
    const float factor = GetTableValue(*weapon, m_nArmorIndex, column);
    if (damage <= 0 || IsWornOut() || !(factor > kLeastFactor)) return;

    level = hit.m_nLevel;
    damage = TruncateToInt32(static_cast<double>(factor) * damage);
    const int cost = GetCost(damage);
    // One store pays for a hit: the extra points are used only when the usual ones were already at
    // 0.
    const int points = m_nPoints > 0 ? m_nPoints : m_nExtraPoints;
    // With damage 100, factor 0.5, ratio 1 and 30 points, damage and cost are both 50. The 20 that
    // aren't covered are added, so 70 gets through and the points drop to 0, even if extra points
    // are left.
    damage += std::max(cost - points, 0);  // what it can't pay for gets through as well
    if (m_nPoints > 0)
        m_nPoints = static_cast<std::uint8_t>(points - std::min(cost, points));
    else
        m_nExtraPoints = static_cast<std::uint16_t>(points - std::min(cost, points));
}

/// The hit is lowered here first, and then by the common rule.
void CArmor::AbsorbInVazu6(const Hit& hit, int& damage, int& level) {
    if (damage <= 0 || IsWornOut() || PiercesArmor(hit.m_Weapon)) return;
    // Set before the factor is known, so the level is reported even if the damage then stays the
    // same.
    level = hit.m_nLevel;
    const int column =
        hit.m_eDamageType == kDamageExplosion ? GetBlastColumn(hit.m_nLevel, 2, hit.m_nHitNode) : hit.m_nHitNode;
    const float factor = GetTableValue(hit.m_Weapon, m_nArmorIndex, column);
    if (factor > kLeastFactor) LetThrough(factor, damage);
}

void CArmor::AbsorbInWave(const Hit& hit, int& damage, int& level) {
    const int type = hit.m_eDamageType;
    if (damage <= 0 || IsWornOut() ||
        !IsOneOf(type, 0, kDamageShot, kDamageMelee, kDamageExplosion, kDamageCardShot, kDamageSoldierShot,
                 kDamageTechCard))
        return;
    // Armour of level 2 and above does nothing in Wave game types.
    if (hit.m_nLevel != 0 && hit.m_nLevel != 1) return;
    // The shots of cards and soldiers count as blasts too, and hit the armour as a whole. The
    // column 0 passed below is never used, since levels 0 and 1 both have a column of their own.
    const bool isBlast = !IsOneOf(type, 0, kDamageShot, kDamageMelee);
    const float factor =
        GetWeaponArmorFactor(hit.m_nWeaponId, isBlast ? GetBlastColumn(hit.m_nLevel, 1, 0) : hit.m_nHitNode);
    if (!(factor > 0)) return;
    level = hit.m_nLevel;
    LetThrough(factor, damage);
}

/// The armour pays with all that it has, and the rest is forgiven.
void CArmor::LetThrough(float factor, int& damage) {
    damage = TruncateToInt32(static_cast<double>(factor) * damage);
    const int cost = GetCost(damage);
    // Unlike the common rule, one hit may draw on both stores: a cost of 50 with 30 points and
    // 1000 extra leaves 0 and 980.
    const int points = std::min<int>(cost, m_nPoints);
    m_nPoints = static_cast<std::uint8_t>(m_nPoints - points);
    m_nExtraPoints = static_cast<std::uint16_t>(m_nExtraPoints - std::min<int>(cost - points, m_nExtraPoints));
}

// Rounded towards 0, so small hits can be free: ratio 0.5 and damage 1 cost nothing.
int CArmor::GetCost(int damage) const { return TruncateToInt32(static_cast<double>(m_fRatio) * damage); }

// ---- The pool

std::int8_t AcquireArmor(std::uint32_t itemId) {
    if (itemId == kNoArmorItem) return kNoArmor;
    const std::int8_t index = FindFreeArmor(itemId);
    if (index == kNoArmor) return CreateArmor(itemId);
    PoolEntry& entry = g_Pool[static_cast<std::size_t>(index)];
    entry.m_bInUse = true;
    entry.m_pArmor->m_bEquipped = true;  // a curse may have switched it off for the last one who wore it
    // The last wearer's points are still in the armour until this call.
    entry.m_pArmor->Refill();
    return index;
}

std::int8_t CreateArmor(std::uint32_t itemId) {
    auto armor = std::make_unique<CArmor>();
    armor->SetArmorItem(itemId);
    armor->Refill();
    if (g_Pool.size() == kMaxArmors) return ReplaceFreeArmor(std::move(armor));
    // The index is an int8_t, so kMaxArmors must not be above 128.
    const auto index = static_cast<std::int8_t>(g_Pool.size());
    armor->SetPoolIndex(index);
    g_Pool.push_back({std::move(armor), true});
    return index;
}

std::int8_t FindFreeArmor(std::uint32_t itemId) {
    const auto free = std::ranges::find_if(
        g_Pool, [=](const PoolEntry& entry) { return !entry.m_bInUse && entry.m_pArmor->m_nItemId == itemId; });
    return free != g_Pool.end() ? free->m_pArmor->m_nPoolIndex : kNoArmor;
}

// Also returns armours that are free at the moment; null means only that the index is outside the
// pool.
CArmor* GetArmor(int index) {
    return index >= 0 && index < std::ssize(g_Pool) ? g_Pool[static_cast<std::size_t>(index)].m_pArmor.get() : nullptr;
}

void ReleaseArmor(int index) {
    if (GetArmor(index)) g_Pool[static_cast<std::size_t>(index)].m_bInUse = false;
}

// Destroys the armours, so pointers from GetArmor dangle afterwards, and old indices name nothing
// or a later armour.
void ClearArmorPool() { g_Pool.clear(); }
