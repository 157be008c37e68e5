// Lasting effects of the weapons in a player's bags.

#include "protocol/items.h"
#include "character/item_effects.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "player/item_ability.h"
#include "player/player_obj.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

constexpr int kAbilityAny = 0;  // whatever it is
constexpr int kAbilityMatchEnd = 15;
constexpr int kAbilityExtraLives = 24;
// Bounds the count that is used as a level, and the memory for it.
constexpr std::size_t kMostEffects = 7;

// The two arrays belong together by index: the mode in one says how the weapon in the other is
// linked. Links of other modes do not count.
bool IsLinkedFrom(const WeaponBute& weapon, int weaponId) {
    for (std::size_t i = 0; i < weapon.LinkWeaponModeCheck.size(); ++i) {
        if (IsOneOf(weapon.LinkWeaponModeCheck[i], kLinkInAIMode, kLinkWithBuff) &&
            weapon.LinkWeaponModeIndex[i] == weaponId)
            return true;
    }
    return false;
}

}  // namespace

void CPlayerObj::ClearItemEffectList() { m_ItemEffects.clear(); }

// Starts from nothing each time, so it can be called again after a change of bags. Without a
// present user the list stays empty.
void CPlayerObj::BuildItemEffectList() {
    ClearItemEffectList();
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    if (!user) return;
    for (const WeaponBag& bag : user->tBag) {
        // Bags are not compared with each other: a weapon that lies in two of them is entered
        // twice.
        for (const std::uint16_t weaponId : bag.anWeapon) {
            const WeaponBute* const weapon = GetWeaponBute(weaponId);
            if (!weapon || !ContainsByte10(weapon->VVIPBuffFlag, kAbilityAny)) continue;
            m_ItemEffects.push_back(weaponId);
            // Linked weapons come right after the one that brings them. GetItemEffectValue relies
            // on this order, since it compares a weapon only with those counted before it.
            for (std::size_t i = 0; i < weapon->LinkWeaponModeCheck.size(); ++i)
                if (weapon->LinkWeaponModeCheck[i] == kLinkWithBuff)
                    m_ItemEffects.push_back(static_cast<std::uint16_t>(weapon->LinkWeaponModeIndex[i]));
        }
    }
}

/// A weapon and those that it links to count once.
int CPlayerObj::GetItemEffectValue(int ability, int weaponClass) {
    // Holds the weapons counted so far. If A links to B and both have the ability, A is counted
    // and B is then skipped, which gives 1.
    boost::container::static_vector<const WeaponBute*, kMostEffects> counted;
    for (const std::uint16_t weaponId : m_ItemEffects) {
        const WeaponBute* const weapon = GetWeaponBute(weaponId);
        if (!weapon || !ContainsByte10(weapon->VVIPBuffFlag, ability)) continue;
        if (weaponClass != kAnyWeaponClass && weapon->WeaponClass != weaponClass) continue;
        // Only a counted weapon can hide another. If A lacks the ability or is of another class, B
        // counts for itself.
        if (std::ranges::any_of(counted, [=](const WeaponBute* other) { return IsLinkedFrom(*other, weaponId); }))
            continue;
        counted.push_back(weapon);
        // Must stop here: the vector has no room for an eighth weapon.
        if (counted.size() == kMostEffects) break;
    }
    return static_cast<int>(counted.size());
}

// Asks the table about any weapon, whether the player carries it or not.
bool CPlayerObj::HasItemFlag(int ability, std::uint16_t itemId) {
    const WeaponBute* const weapon = GetWeaponBute(itemId);
    return weapon && ContainsByte10(weapon->VVIPBuffFlag, ability);
}

// The first in list order wins, that is by bag and then by place in it; kNoWeapon if none has the
// ability.
std::uint16_t CPlayerObj::FindItemEffect(int ability) const {
    const auto found = std::ranges::find_if(m_ItemEffects, [=](std::uint16_t weaponId) {
        const WeaponBute* const weapon = GetWeaponBute(weaponId);
        return weapon && ContainsByte10(weapon->VVIPBuffFlag, ability);
    });
    return found != m_ItemEffects.end() ? *found : kNoWeapon;
}

HostRow GetItemAbility(int ability, int level) {
    return FindRowMatch(g_pServer->GetHostTable(kItemAbilityTable), ability, 1, 1, -1, 0, level);
}

HostRow FindItemAbility(CPlayerObj& player, int ability, bool anyLevel) {
    // The number of items serves as the level of the row: three items look for the row of level 3.
    // With anyLevel it only decides whether there is a row at all.
    const int level = player.GetItemEffectValue(ability, kAnyWeaponClass);
    if (level < 1) return {};
    return GetItemAbility(ability, anyLevel ? 0 : level);
}

bool CPlayerObj::TryItemEffect15() {
    if (GetItemEffectValue(kAbilityMatchEnd, kAnyWeaponClass) <= 0) return false;
    const HostTable* const abilities = g_pServer->GetHostTable(kItemAbilityTable);
    // Found by its id alone, so more items do not raise the chance here.
    const HostRow row = abilities ? abilities->FindRowById(kAbilityMatchEnd) : HostRow{};
    // value_1 is a probability: 0.3 succeeds when the draw is below 0.3. A missing row fails
    // before its value is read.
    if (!row || !(row.Real("value_1") > GetRandomFloat(0, 1))) return false;
    // Set only on success; a failed try leaves an earlier mark in place.
    m_nItemEffectMark = kAbilityMatchEnd;
    return true;
}

void CPlayerObj::ApplyExtraLifeItems() {
    m_nExtraLifeItems = TruncateToInt32(FindItemAbility(*this, kAbilityExtraLives).Real("value_1"));
    // Added to what is there, so a second call for the same m_nBaseLife would give the lives
    // twice.
    m_nBaseLife += m_nExtraLifeItems;
}
