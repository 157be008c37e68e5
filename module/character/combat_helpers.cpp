// What damage, kills and score ask of a character.

#include "character/character.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

constexpr int kScoreAxeKills = 14;
constexpr std::int32_t kMaxAIScore = 999999980;

/// A blow that has a death animation of its own, and the entry of the weapon's "AttackDirection" that stands for it.
struct Blow {
    int attackKind;
    std::string_view name;
    std::string_view key;        ///< of the model
    std::string_view secondKey;  ///< for the attack variant 2; empty when the variant doesn't matter
};
constexpr Blow kBlows[] = {
    {12, "Combo_1", "KnifeAttack", "KnifeAttack2"}, {13, "Combo_2", "KnifeAttack", "KnifeAttack2"},
    {15, "Bigshot", "KnifeAttack", "KnifeAttack2"}, {46, "Kick", "KickAttack", ""},
    {56, "LinkAttack", "KnifeAttack", ""},          {57, "bigshot_2", "bigshot_2", ""},
};

// Where a blow has a second key, only variants 1 and 2 lead anywhere: "Combo_1" gives
// "KnifeAttack" for 1, "KnifeAttack2" for 2 and an empty key for 3, on which SetKillAnimation
// gives up. "Kick" has no second key, so its variant is ignored.
std::string_view KeyOfVariant(const Blow& blow, int variant) {
    if (blow.secondKey.empty() || variant == 1) return blow.key;
    return variant == 2 ? blow.secondKey : "";
}

}  // namespace

// Weapon, blow and variant must all lead to an entry of the weapon's table; otherwise
// m_nKillAnimIndex keeps its earlier value.
void CCharacter::SetKillAnimation(const DamageStruct& hit) {
    const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
    const auto* const blow = std::ranges::find(kBlows, hit.m_nAttackKind, &Blow::attackKind);
    if (!weapon || blow == std::end(kBlows)) return;
    const std::string_view key = KeyOfVariant(*blow, hit.m_nAttackVariant);
    if (key.empty()) return;
    const auto found = std::ranges::find_if(weapon->AttackDirection, [&](const WeaponDirection& direction) {
        return direction.m_Text1 == blow->name && direction.m_Text2 == key;
    });
    if (found != weapon->AttackDirection.end()) m_nKillAnimIndex = found->m_nCode;
}

std::string CCharacter::GetItemSoundName(std::string_view defaultName, std::uint16_t weaponId) {
    const WeaponBute* const weapon = g_pServer->GetHostTable(kOptionsTable) ? GetWeaponBute(weaponId) : nullptr;
    if (!weapon) return std::string(defaultName);
    const bool usesDefault = weapon->KnifeHitSoundName.empty() && weapon->WeaponClass == kWeaponClassKnife;
    return std::string(usesDefault ? defaultName : weapon->KnifeHitSoundName.View());
}

// Changes the damage in place, and only for a throwing axe that hits someone in the rage state.
// With a rate of 0.5, 75 points become 37.
void CCharacter::ApplyRageDamageRate(std::uint16_t weaponId, int& damage) {
    if (!m_bRageState) return;
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (weapon && weapon->SubType == kThrowingAxe)
        damage = TruncateToInt32(static_cast<double>(damage) * m_fRageStateDecreaseDamageRate);
}

// True only when the kill has been added to the score here. Both the class and the subtype must
// match, and the room must have the axe setting at exactly 1.
bool CCharacter::CountThrowAxeKill(const WeaponBute& weapon) {
    const bool isAxe = weapon.WeaponClass == kWeaponClassKnife && weapon.SubType == kThrowingAxe;
    if (GetRoomInfo()->nThrowAxe != 1 || !isAxe) return false;
    ++m_tScore[kScoreAxeKills];
    return true;
}

// Works on the character's own totals after they have been added up, and only in the AI modes. A
// negative entry goes back to 0, and one above the limit is cut to 999999980. AI objects are left
// alone.
void CCharacter::ClampAIScore() {
    if (m_bAIObject || !IsAIGameType(GetGameType())) return;
    for (const int entry : {kScoreAIKills, kScoreAIKillScore})
        m_tScore[entry] = std::clamp(m_tScore[entry], 0, kMaxAIScore);
}
