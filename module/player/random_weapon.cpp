// A melee weapon that turns into one of twenty others whenever its owner selects it again.

#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "shell/random.h"

#include <algorithm>
#include <utility>

namespace {

// The weights in the weapon's record are percentages and are scaled to this range: 5 percent
// becomes 5 * 1000 / 100 = 50 numbers out of 1000.
constexpr int kRollRange = 1000;

bool IsKnife(const WeaponBute* weapon) { return weapon && weapon->WeaponClass == kWeaponClassKnife; }

/// Creates the weapons that he has not, or no longer.
void CompleteWeapons(const CPlayerObj& player, const WeaponBute& record, RandomWeapons& weapons) {
    for (std::size_t i = 0; i < weapons.size(); ++i) {
        const int weaponId = record.RandomSelectWeaponIndex[i];
        // A place keeps its number even if it is skipped, because place i here must match place i
        // of the record's two tables. A weapon that still exists is left alone, so this can be
        // called again at any time to fill the gaps.
        if (!IsKnife(GetWeaponBute(weaponId)) || GetWeapon(weapons[i].m_nWeapon)) continue;
        const WeaponPlace weapon(CreateFilled(player, weaponId));
        // If the creation fails, the place stays as it was and the next call tries again.
        if (weapon != kNoWeapon)
            weapons[i] = {.m_nWeapon = weapon, .m_fWeight = record.RandomSelectWeaponWeight[i] * kRollRange / 100};
    }
}

/// Null while his melee weapon has nothing to do with chance.
RandomWeapons* FindWeapons(CPlayerObj& player, int slot) {
    if (slot != kTargetSlotMelee || !player.m_bRandomSlot2 || !player.m_bAlive || player.m_bReequip) return nullptr;
    if (player.m_bNano || player.m_bHumanBoss) return nullptr;
    const auto weapons = player.m_RandomWeapons.find(player.m_nRandomKey);
    // Points into the map, so the caller changes the player's own set. There is no entry until
    // PrepareSlotWeaponCharge has made one for this key.
    return weapons != player.m_RandomWeapons.end() ? &weapons->second : nullptr;
}

/// Each weapon has its share of the range; what is left over belongs to the first one.
std::size_t Roll(const RandomWeapons& weapons) {
    // A number from 1 to 1000. With weights of 50 and 30, end grows from 1 to 51 and then to 81:
    // numbers 1 to 50 give place 0, 51 to 80 give place 1, and from 81 on, if no other place has a
    // weight, place 0 again.
    const int number = Rand() % kRollRange + 1;
    std::int64_t end = 1;
    for (std::size_t i = 0; i < weapons.size(); ++i) {
        end += TruncateToInt32(weapons[i].m_fWeight);
        if (number < end) return i;
    }
    return 0;
}

/// The first weapon from a place on that isn't the old one.
const CWeapon* FindOther(const RandomWeapons& weapons, std::size_t place, std::uint16_t old) {
    // Goes once around the whole set, so that a start at the last place continues with the first.
    // Places whose weapon no longer exists are passed over.
    for (std::size_t i = 0; i < weapons.size(); ++i) {
        const std::uint16_t handle = weapons[(place + i) % weapons.size()].m_nWeapon;
        const CWeapon* const weapon = handle != old ? GetWeapon(handle) : nullptr;
        if (weapon) return weapon;
    }
    return nullptr;
}

}  // namespace

void CPlayerObj::PrepareSlotWeaponCharge() {
    for (const std::uint16_t weaponId : m_ItemEffects) {
        const WeaponBute* const record = GetWeaponBute(weaponId);
        if (IsKnife(record) && HasItemFlag(kAbilityRandomWeapon, weaponId))
            CompleteWeapons(*this, *record, m_RandomWeapons[weaponId]);
    }
    // The sets above are made even when the melee slot is empty; in that case the flag and the key
    // keep their former values.
    const CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(kTargetSlotMelee));
    if (!weapon) return;
    m_bRandomSlot2 = weapon->m_pRecord && ContainsByte10(weapon->m_pRecord->VVIPBuffFlag, kAbilityRandomWeapon);
    // The key names the weapon whose set is in use. It stays when another weapon takes the slot,
    // and m_bRandomSlot2 says whether it applies.
    if (m_bRandomSlot2) m_nRandomKey = weapon->m_nWeaponId;
}

void CPlayerObj::MarkRandomSelectWeapon(int slot) {
    const RandomWeapons* const weapons = m_bHero ? nullptr : FindWeapons(*this, slot);
    m_bRandomWeapon = weapons && std::ranges::count(*weapons, GetWeaponSlotItem(slot), &RandomWeapon::m_nWeapon) > 0;
}

void CPlayerObj::RollRandomSelectWeapon(int slot) {
    m_bRandomPicked = false;
    RandomWeapons* const weapons = FindWeapons(*this, slot);
    if (!weapons) return;
    if (m_nCurrentWeaponSlot != slot) {
        m_bRandomRearm = false;
        return;
    }
    // Replaces weapons of the set that are gone, so that the roll can still land on them.
    if (const WeaponBute* const record = GetWeaponBute(m_nRandomKey)) CompleteWeapons(*this, *record, *weapons);

    const std::uint16_t old = GetWeaponSlotItem(slot);
    // The first time it is place 0 without a roll; the exchange clears the flag, so later
    // selections do roll.
    const std::size_t first = std::exchange(m_bFirstRandomWeapon, false) ? 0 : Roll(*weapons);
    const CWeapon* const weapon = FindOther(*weapons, first, old);
    if (!weapon) return;

    m_bRandomPicked = true;
    // When the old weapon is one of the set, only the handle in the slot changes. Otherwise the
    // slot still holds a weapon from outside the set, and ReplaceInHand does the exchange.
    if (std::ranges::count(*weapons, old, &RandomWeapon::m_nWeapon) > 0)
        SetWeaponSlotItem(slot, weapon->m_nHandle);
    else
        ReplaceInHand(*this, slot, *weapon);
}
