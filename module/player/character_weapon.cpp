// Some character types bring a weapon along. It shares a slot with the secondary weapon of the bag: whoever selects the
// slot again gets the other one.

#include "character/lookups.h"
#include "data/character_type.h"
#include "data/item_abilities.h"
#include "equipment/weapon.h"
#include "modes/team/spy.h"
#include "player/item_ability.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "rules/player_records.h"
#include "rules/rule_selector.h"
#include "shell/map_kinds.h"

#include <utility>

namespace {

// Gives a player the extra weapon that his character type lists and lets it take turns with the
// bag's weapon in the secondary slot. SetupWeaponSlots decides by room, mode and the player's
// state whether he may have it, creates or refills it, and settles which of the two lies in the
// slot; ToggleCharacterWeapon swaps them on later selections. Both share the same state:
// m_nCharacterWeapon and m_nBagWeapon hold the two handles, m_bShowBagWeapon says whose turn it
// is, and m_bSlot1Selected whether the slot was already selected.
bool AreAllowedInRoom() {
    const RoomInfo& room = *GetRoomInfo();
    if (HasTrait(room.nGameType, kForbidsCharacterWeapons)) return false;
    return IsOneOf(room.nWeaponMode, kRoomNoPrimary, kRoomNoExplosives) ||
           (room.nWeaponMode == kRoomAllWeapons && room.nGameType != kGameTypeLimitedWeapons);
}

bool IsForbiddenHere(const CPlayerObj& player) {
    return IsOneOf(GetCurrentMapKind(), kMapKindRacing, kMapKindRocketAndKnife) ||
           (GetGameType() == kGameTypeGhostMatch && GetTeamOfSlotIndex(player.tCharacterIndex) == kKnifeTeam);
}

bool IsHidden(const CPlayerObj& player) {
    return (IsGhostGameType(GetGameType()) && player.m_bFuryGhost) ||
           (GetGameType() == kGameTypeSpy && IsHiddenSpy(&player));
}

/// False for a character type without such a weapon.
HostRow FindAbility(const CPlayerObj& player) {
    const CharacterTypeBute* const type = GetCharacterTypeOfUser(GetUserInfoSlot(player.tCharacterIndex));
    // The order of kThrowAbilities decides if a type has several of them. A user without a type
    // record matches none and gets the empty row.
    for (const int ability : kThrowAbilities)
        if (type && ContainsByte10(type->VVIPCharBuffFlag, ability)) return GetItemAbility(ability);
    return {};
}

int GetWeaponId(HostRow ability) {
    const int type = GetGameType();
    const bool hasMonsters = HasMutants(type) || IsAIGameType(type);
    return TruncateToUInt16(ability.Real(hasMonsters ? "value_2" : "value_1"));
}

/// The secondary weapon is the weapon of the bag, unless it is the other one.
void RememberBagWeapon(CPlayerObj& player) {
    const std::uint16_t handle = player.GetWeaponSlotItem(kTargetSlotSecondary);
    // While the character weapon lies in the slot, the handle kept earlier must stay, or the way
    // back to the bag's weapon would be lost.
    if (handle != player.m_nCharacterWeapon) player.m_nBagWeapon = handle;
}

}  // namespace

void CPlayerObj::SetupWeaponSlots(bool refill) {
    if (!AreAllowedInRoom()) return;
    if (m_bHero && !m_bNano) {
        // The bag's weapon goes back first, since the slot may still hold the character weapon
        // that is released two lines below.
        if (m_nBagWeapon != kNoWeapon) SetWeaponSlotItem(kTargetSlotSecondary, m_nBagWeapon);
        m_nBagWeapon = kNoWeapon;
        return ReleaseWeaponWithLinked(m_nCharacterWeapon);
    }
    if (IsForbiddenHere(*this)) return;
    if (IsHidden(*this)) return ReleaseWeaponWithLinked(m_nCharacterWeapon);
    if (IsThrowingAxeRoom()) return;
    if (m_bNano) return ReleaseWeaponWithLinked(m_nCharacterWeapon);

    const HostRow ability = FindAbility(*this);
    if (!ability) return;
    CWeapon* weapon = GetWeapon(m_nCharacterWeapon);
    if (!weapon) {
        m_nCharacterWeapon = CreateFilled(*this, GetWeaponId(ability));
        weapon = GetWeapon(m_nCharacterWeapon);
    } else if (refill && !IsAIGameType(GetGameType())) {
        FillAsListed(*weapon);
    }

    m_bShowBagWeapon = GetWeaponSlotItem(kTargetSlotSecondary) != kNoWeapon;
    if (m_bShowBagWeapon) {
        m_bSlot1Selected = false;
        return RememberBagWeapon(*this);
    }
    // Reached only with an empty slot: whatever lay there has kept its place above.
    if (weapon && weapon->HasClipAmmoForShot()) SetWeaponSlotItem(kTargetSlotSecondary, m_nCharacterWeapon);
    m_nBagWeapon = kNoWeapon;
}

bool CPlayerObj::ToggleCharacterWeapon(int slot) {
    if (slot != kTargetSlotSecondary) {
        m_bSlot1Selected = false;
        return true;
    }
    if (!m_bAlive) return false;
    const CWeapon* const own = GetWeapon(m_nCharacterWeapon);
    if (m_bImmortal || !own) return true;

    // Coming from another slot keeps the turn, selecting again flips it. With the bag's weapon
    // shown (true), the first selection gives true != false, still the bag's; the second gives
    // true != true, so the character weapon; the third brings the bag's back.
    const bool isSelectedAgain = std::exchange(m_bSlot1Selected, true);
    const bool showsBagWeapon = m_bShowBagWeapon != isSelectedAgain;
    if (isSelectedAgain && !showsBagWeapon) {
        RememberBagWeapon(*this);
        // An empty clip refuses the swap before m_bShowBagWeapon changes, so the bag's weapon
        // keeps its turn.
        if (!own->HasClipAmmoForShot()) return false;
    }
    m_bShowBagWeapon = showsBagWeapon;
    const std::uint16_t shown = showsBagWeapon ? m_nBagWeapon : m_nCharacterWeapon;
    if (shown != kNoWeapon) SetWeaponSlotItem(slot, shown);
    return true;
}
