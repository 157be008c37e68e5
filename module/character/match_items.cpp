// Items that lie about in a match and act at once.

#include "character/character.h"
#include "data/match_item_bute.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

enum MatchItem : int {
    kMatchItemAmmo = 1,
    kMatchItemHealth = 2,
    kMatchItemMoreHealth = 3,
    kMatchItemAttack = 6,
    kMatchItemArmor = 9,
};

}  // namespace

void CCharacter::EndMatchItems() {
    m_bDamageTenth = false;
    m_bRoundFactorActive = false;
    m_fRoundFactor = 1;
    // The member list is emptied before the first message goes out, while the loop runs over the
    // old entries. Each item is reported with the value 0.
    for (const TimeItemEntry& entry : std::exchange(m_vecTimeItems, {}))
        SendAddTimeItem(static_cast<int>(entry.m_nItem), 0, tCharacterIndex);
}

void CCharacter::UseMatchItem(int item) {
    const MatchItemBute* const record = GetMatchItemBute(item);
    if (!record) return;
    // Ammo and health act at once and return here, so they are neither announced nor listed as
    // time items. Items that get past the switch are both.
    switch (item) {
        case kMatchItemAmmo: return RefillAmmoAndNotify();
        case kMatchItemHealth:
        case kMatchItemMoreHealth: return AddHealthAndNotify(TruncateToInt32(record->ItemValue));
        case kMatchItemAttack:
            m_bRoundFactorActive = true;
            m_fRoundFactor = record->ItemValue;
            break;
        case kMatchItemArmor: m_bDamageTenth = true; break;
    }

    SendAddTimeItem(item, record->ItemValue, tCharacterIndex);
    const TimeItemEntry entry{.m_nStart = g_pServer->Milliseconds(), .m_nItem = static_cast<std::uint32_t>(item)};
    // An item picked up again overwrites its entry with the new start time, so the list holds one
    // entry for each kind of item.
    const auto held = std::ranges::find(m_vecTimeItems, entry.m_nItem, &TimeItemEntry::m_nItem);
    if (held != m_vecTimeItems.end())
        *held = entry;
    else
        m_vecTimeItems.push_back(entry);
}
