// What a user has brought along: his items, and the abilities of his character's type.

#include "character/character.h"
#include "character/lookups.h"
#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/item_bute.h"
#include "equipment/weapon.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

// Only a present human user can have the kick. In the two ghost modes the hidden team goes without
// it while the other team keeps it.
bool HasSpecialKick(const UserInfo* user) {
    if (!user || !user->bInUse || user->bComputer) return false;
    const RoomInfo& room = *GetRoomInfo();
    const int type = room.nGameType;
    if (HasTrait(type, kForbidsSpecialKick)) return false;
    const bool hasHiddenTeam = IsOneOf(type, kGameTypeGhostMatch, kGameTypeGhostElimination);
    return !(hasHiddenTeam && user->nTeam == room.nHiddenTeam) && !IsThrowingAxeRoom();
}

}  // namespace

// Searches every place of the array, whatever m_nInventoryCount says. The pointer leads into
// m_aInventory itself, so a change made through it changes the belongings.
OwnedItem* CCharacter::FindInventoryEntry(std::uint16_t key) {
    const auto found = std::ranges::find(m_aInventory, key, &OwnedItem::nType);
    return found != m_aInventory.end() ? &*found : nullptr;
}

OwnedItem* CCharacter::FindInventoryEntryById(std::int32_t itemId) {
    // Only the counted entries are searched. The clamp keeps the count within the array, as
    // first() must not be asked for more than there is.
    const std::span entries = std::span(m_aInventory).first(std::clamp(m_nInventoryCount, 0, kOwnedItemCount));
    const auto found = std::ranges::find(entries, itemId, &OwnedItem::nId);
    return found != entries.end() ? &*found : nullptr;
}

const ItemBute* CCharacter::GetInventoryItemBute(std::uint16_t key) {
    const OwnedItem* const entry = FindInventoryEntry(key);
    return entry ? GetItemBute(static_cast<std::uint32_t>(entry->nId)) : nullptr;
}

// The first ability in kKickAbilities for which there is a row decides, so their order matters.
// Without one, m_nVVIPBuffValue stays as it was.
void CCharacter::LoadVVIPBuffValue() {
    if (!HasSpecialKick(GetUserInfoSlot(tCharacterIndex))) return;
    for (const int ability : kKickAbilities) {
        const HostRow row = GetCharacterAbility(*this, ability);
        if (!row) continue;
        m_nVVIPBuffValue = TruncateToUInt16(row.Real("value_1"));
        return;
    }
}

// One row serves two members: value_1 is stored as a number, value_2 is the id of the weapon to
// create.
void CCharacter::LoadVVIPBuffWeapon() {
    const HostRow row = GetCharacterAbility(*this, kAbilityOwnWeapon);
    if (!row) return;
    m_nVVIPWeaponValue = TruncateToUInt16(row.Real("value_1"));
    m_nVVIPWeapon = CreateWeapon(TruncateToUInt16(row.Real("value_2")), tCharacterIndex);
}

void CCharacter::LoadVVIPBuffRate() {
    if (const HostRow row = GetCharacterAbility(*this, kAbilityTransform)) m_fVVIPBuffRate = row.Real("value_1");
}
