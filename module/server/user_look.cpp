/*
 * Gives a human user another character in modes with mutants or AI, if his own character has an
 * ability that asks for it. ApplyModeCharacterToSlot finds the replacement, has SetCharacterItem
 * put on its default clothes, and then restores those of the user's own clothes that fit. The own
 * clothes come from the received copy of the record, which is only read here, as the live record
 * has just been overwritten.
 */
#include "server/user_look.h"

#include "character/lookups.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/item_bute.h"
#include "data/table_searches.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

constexpr int kDress = 1;  ///< "ItemType"

bool HasModeCharacters(int gameType) { return HasMutants(gameType) || IsAIGameType(gameType); }

bool IsPerson(const UserInfo& user) { return user.bInUse && !user.bComputer; }

/// Null when the user's character has none.
const ItemBute* FindReplacement(const UserInfo& user) {
    const HostTable* const abilities = g_pServer->GetHostTable(kItemAbilityTable);
    const CharacterTypeBute* const type = GetCharacterTypeOfUser(&user);
    if (!abilities || !type) return nullptr;
    // The order of kLookAbilities matters: the first ability that the character has decides. If
    // its row is missing, the answer is null and later abilities aren't tried.
    for (const int ability : kLookAbilities) {
        if (!ContainsByte10(type->VVIPCharBuffFlag, ability)) continue;
        const HostRow row = FindRowMatch(abilities, ability, 1, 0, -1, 0, 0);
        return row ? GetItemBute(static_cast<std::uint32_t>(TruncateToInt32(row.Real("value_3")))) : nullptr;
    }
    return nullptr;
}

/// Clothes are made for one character, or for all.
bool FitsCharacter(std::int32_t dressId, const ItemBute& character) {
    // An id without a record, or an item that isn't dress, never fits.
    const ItemBute* const dress = GetItemBute(static_cast<std::uint32_t>(dressId));
    return dress && dress->ItemType == kDress &&
           (dress->CharacterID == "-" || FindItemButeByCode(dress->CharacterID) == &character);
}

}  // namespace

// Replaces the character and the dress places that its defaults cover. A code that has no item
// leaves -1, an empty place.
void SetCharacterItem(UserInfo& user, const ItemBute& character) {
    user.tCharItemInfoIndex = character.ItemIndex;
    std::ranges::transform(character.DefaultDress, user.aDressItemInfoIndex.begin(), [](std::string_view code) {
        const ItemBute* const dress = FindItemButeByCode(code);
        return dress ? dress->ItemIndex : -1;
    });
}

void ApplyModeCharacterToSlot(int slot) {
    UserInfo* const user = GetUserInfoSlot(slot);
    const UserInfo* const received = GetUserInfoSlotCopy(slot);
    if (!user || !IsPerson(*user) || !IsPerson(*received) || !HasModeCharacters(GetGameType())) return;
    const ItemBute* const replacement = FindReplacement(*user);
    if (!replacement) return;

    // Must come before the loop, which only overwrites places whose own piece fits. The others
    // keep the default.
    SetCharacterItem(*user, *replacement);
    for (std::size_t i = 0; i < user->aDressItemInfoIndex.size(); ++i) {
        const std::int32_t own = received->aDressItemInfoIndex[i];
        if (FitsCharacter(own, *replacement)) user->aDressItemInfoIndex[i] = own;
    }
}
