// Weapons, mutants and sprays that only their owners may use.

#include "cheat/options.h"
#include "data/item_bute.h"
#include "player/player_obj.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"

#include <algorithm>
#include <string>

namespace {

// Reports a player who uses a weapon, mutant or spray that he has no right to. Check and
// CheckSpray look through two item lists of his user slot for one that allows it, while
// DetectHeroWeapon goes by his hero flag. The three share one offence count, and their result
// tells whether a report was made.
enum Offence { kForeignSpray = 0, kForeignWeapon = 1, kForeignNano = 2, kHeroWeapon = 3 };

constexpr int kFirstSoldNano = 4;  // everybody has the ones before

const CItemAbuseOption& Option() { return GetCheckOption<CItemAbuseOption>(); }

/// Id of the item that a weapon or mutant is sold as, -1 for none.
int GetNeededItem(ItemClaim claim, int id) {
    if (claim == ItemClaim::Weapon) return id == -1 ? -1 : Option().GetCashWeapon(id);
    // Id 3 needs no item, id 4 is the first to be looked up.
    return id >= kFirstSoldNano ? Option().GetNanoCharacter(id) : -1;
}

bool IsSpray(const ItemBute& item, std::uint8_t kind, std::uint16_t picture) {
    // For a text spray any such item will do; a picture spray must be the item of that very
    // picture.
    if (kind != 0) return item.GetEffectCode() == kUseTextSpray;
    return item.GetEffectCode() == kUsePictureSpray && item.GetEffectValue() == picture;
}

}  // namespace

bool HackItemAbuse::Check(CPlayerObj* player, ItemClaim claim, int id) {
    if (!IsCheckActiveFor(Option(), player)) return false;
    const int needed = GetNeededItem(claim, id);
    const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex);
    // No item needed, no user slot or the item found: each ends without a report.
    if (needed == -1 || !user || std::ranges::find(user->tItem, needed, &OwnedItem::nId) != user->tItem.end())
        return false;
    ReportOptionHack(Option(), player, claim == ItemClaim::Weapon ? kForeignWeapon : kForeignNano,
                     player->m_ItemAbuseInfo.m_nOffences);
    return true;
}

bool HackItemAbuse::DetectHeroWeapon(CPlayerObj* player, std::uint16_t weaponId) {
    const int heroWeapon = Option().m_nHeroWeaponIndex;
    // A hero weapon of 0 or less in the option turns this off.
    if (!IsCheckActiveFor(Option(), player) || GetGameType() != kGameTypeNano3 || heroWeapon <= 0 ||
        heroWeapon != weaponId || player->m_bHero)
        return false;
    PrintLogMsg(kLogForeignHeroWeapon, player->tCharacterIndex, weaponId);
    ReportOptionHack(Option(), player, kHeroWeapon, player->m_ItemAbuseInfo.m_nOffences);
    return true;
}

bool HackItemAbuse::CheckSpray(CPlayerObj* player, std::uint8_t kind, std::uint16_t item) {
    const UserInfo* const user = player ? GetUserInfoSlot(player->tCharacterIndex) : nullptr;
    // A full list may leave some out.
    if (!IsCheckActiveFor(Option(), player) || !user || player->GetInventoryCount() >= kOwnedItemCount ||
        user->anCheckItem.back() != kNoItem)
        return false;
    // Gathered on the way for the log, as in "12,40,", and dropped as soon as an item fits.
    std::string ids;
    for (const std::uint16_t id : user->anCheckItem) {
        if (id == kNoItem) continue;
        const ItemBute* const owned = GetItemBute(id);
        if (owned && IsSpray(*owned, kind, item)) return false;
        ids += std::to_string(id) + ",";
    }
    PrintLog(PrintLevel::Information, "(SprayHackLog)UseExtra: %d, ItemIndex : %s", item, ids);
    ReportOptionHack(Option(), player, kForeignSpray, player->m_ItemAbuseInfo.m_nOffences);
    return true;
}

int HackItemAbuse::GetMaxNanoSkillTime() { return Option().m_nMaxNanoSkillTime; }
