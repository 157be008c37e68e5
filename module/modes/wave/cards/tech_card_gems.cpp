/*
 * Counts a card's gems by kind, then turns the counts into four bonuses by multiplying them with
 * what the script says each kind is worth.
 */
#include "data/item_bute.h"
#include "modes/wave/cards/tech_card.h"
#include "script/script_host.h"
#include "shell/room_info.h"

void TechCardGems::Load(const TechCardRecord& record) {
    std::array<int, 8> counts{};
    for (const std::uint16_t id : record.anGem) {
        if (id == kNoWeapon) break;  // the list ends early
        const ItemBute* const item = GetItemBute(id);
        const int kind = item ? item->GetEffectValue() : 0;
        // Kinds run from 1 to 8, so kind 4 lands in counts[3]. An unknown item gets kind 0 and is
        // dropped.
        if (kind >= 1 && kind <= static_cast<int>(counts.size())) ++counts[kind - 1];
    }

    // Two kinds of gem for each bonus.
    const auto getBonus = [&counts](int kind, const char* name, const char* highName) {
        if (counts[kind] == 0 && counts[kind + 1] == 0) return 0.0f;
        float value = 0, highValue = 0;
        ReadScriptValues({{name, &value}, {highName, &highValue}});
        return value * static_cast<float>(counts[kind]) + highValue * static_cast<float>(counts[kind + 1]);
    };
    m_fAttackBonus = getBonus(0, "Ruby", "HighRuby");
    // Two gems of kind 3 and one of kind 4 give 2 * Sapphire + HighSapphire.
    m_fDefenceBonus = getBonus(2, "Sapphire", "HighSapphire");
    m_fAmmoBonus = getBonus(4, "Topaz", "HighTopaz");
    m_fMoveSpeedBonus = getBonus(6, "Amethyst", "HighAmethyst");
}
