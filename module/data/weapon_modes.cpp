// What a weapon does in the game type that is played.
#include "data/character_type.h"
#include "data/weapon_bute.h"
#include "rules/ai_levels.h"
#include "shell/numbers.h"

namespace {

/// In some levels of the AI game types guns reach further.
struct AIModeScaling {
    // Switch and multipliers are set by different functions, and values change only when the
    // switch is on.
    bool m_bOn = false;
    std::array<float, 3> m_Multipliers{1, 1, 1};  ///< by WeaponValue
};
// One state shared by all weapons, so a change shows in the next call of GetWeaponDamageValue.
AIModeScaling g_Scaling;

// Damage stays as it is, range is tripled, and the factor by distance drops to 0.
constexpr std::array<float, 3> kScaledLevel{1, 3, 0};

struct WeaponValueFields {
    float WeaponBute::*m_pPlain;
    float WeaponBute::*m_pAIMode;
};
// WeaponValue is used as the index, so the rows must keep its order, as must the multipliers.
constexpr std::array<WeaponValueFields, 3> kValueFields{{
    // by WeaponValue
    {&WeaponBute::AmmoDamage, &WeaponBute::AIModeAmmoDamage},
    {&WeaponBute::Range, &WeaponBute::AIModeRange},
    {&WeaponBute::DamageFactorByDistance, &WeaponBute::AIModeDamageFactorByDistance},
}};

bool IsScaledLevel(int gameType, int stageKind) {
    return IsAIGameType(gameType) && IsOneOf(stageKind, kStageArena, kStageFinal);
}

// The two arrays run in parallel: the place of the first matching check is the place of the linked
// weapon. Gives -1 when no check matches.
int FindLinkWeapon(const WeaponBute& weapon, LinkCheck check) {
    const auto& checks = weapon.LinkWeaponModeCheck;
    const auto link = std::ranges::find(checks, static_cast<std::int32_t>(check));
    return link == checks.end() ? -1 : weapon.LinkWeaponModeIndex[static_cast<std::size_t>(link - checks.begin())];
}

}  // namespace

float GetWeaponDamageValue(const WeaponBute* weapon, int gameType, WeaponValue which) {
    const std::size_t index = static_cast<std::size_t>(which);
    if (!weapon || index >= kValueFields.size()) return 0;
    const float plain = weapon->*kValueFields[index].m_pPlain;
    if (!IsAIGameType(gameType)) return plain;
    const float inAIMode = weapon->*kValueFields[index].m_pAIMode;
    // An AI value of 0 means that the weapon has none of its own. With a plain range of 100, an AI
    // range of 0 and scaling by 3, the result is 300.
    const float value = inAIMode != 0 ? inAIMode : plain;
    const bool isScaled = g_Scaling.m_bOn && weapon->WeaponClass < kWeaponClassGrenade;
    return isScaled ? value * g_Scaling.m_Multipliers[index] : value;
}

// Switching off works anywhere. Switching on outside a scaled level changes nothing, and leaves a
// switch that is already on as it is.
void SetAIModeWeaponScaling(int gameType, int stageKind, bool on) {
    if (!on)
        g_Scaling.m_bOn = false;
    else if (IsScaledLevel(gameType, stageKind))
        g_Scaling.m_bOn = true;
}

void ResetAIModeWeaponScaling() { g_Scaling = {}; }

void SetAIModeWeaponMultipliers(int gameType, int stageKind) {
    // The reset also turns the switch off, so SetAIModeWeaponScaling has to come after this
    // function, not before it.
    ResetAIModeWeaponScaling();
    if (IsScaledLevel(gameType, stageKind)) g_Scaling.m_Multipliers = kScaledLevel;
}

WeaponModeAmmo GetWeaponModeValuePair(const WeaponBute* weapon, int gameType) {
    if (!weapon) return {};
    const auto& own = weapon->GameModeByDifferentAmmoIndex;
    // The first entry equal to 1 marks the place of the AI ammo in the two arrays below: with 0, 1
    // it is place 1. In other game types, or without such an entry, the weapon's usual ammo
    // counts.
    const auto entry = IsAIGameType(gameType) ? std::ranges::find(own, 1) : own.end();
    if (entry == own.end()) return {weapon->MaxAmmo, weapon->AmmoPerMagazine};
    const std::size_t index = static_cast<std::size_t>(entry - own.begin());
    return {weapon->GameModeMaxAmmo[index], weapon->GameModeAmmoPerMagazine[index]};
}

bool IsWeaponAllowedInMode(const WeaponBute* weapon, int gameType) {
    if (!weapon) return false;
    const std::uint32_t mask = weapon->DependentRoundType;
    // Bit n stands for game type n, so a mask of 6 allows types 1 and 2, and 0 allows all. The
    // range check comes first because a shift by 32 or more is undefined.
    return mask == 0 || (gameType >= 0 && gameType < 32 && (mask >> gameType & 1) != 0);
}

bool IsWeaponUsableByKind(const WeaponBute* weapon, int gameType, std::uint8_t selectorA, std::uint8_t selectorB) {
    if (!weapon) return true;
    // The selectors go before the game type: selectorA equal to 1 wins over selectorB, and either
    // wins over an AI game type.
    const int kind = selectorA == 1 ? 2 : selectorB != 0 ? 3 : IsAIGameType(gameType) ? 1 : 0;
    for (std::size_t i = 0; i < weapon->ExpansionAmmoUseKind.size(); ++i) {
        const std::int32_t allow = weapon->ExpansionAmmoAllow[i];
        // The first entry of this kind with 0 or 1 decides. Other values of allow are passed over,
        // and without a decision the weapon is usable.
        if (weapon->ExpansionAmmoUseKind[i] == kind && (allow == 0 || allow == 1)) return allow == 1;
    }
    return true;
}

int GetLinkWeaponForMode(const WeaponBute* weapon, int gameType) {
    return weapon && IsAIGameType(gameType) ? FindLinkWeapon(*weapon, kLinkInAIMode) : -1;
}

int GetLinkWeaponForBuff(const WeaponBute* weapon, int buff) {
    return weapon && ContainsByte10(weapon->VVIPBuffFlag, buff) ? FindLinkWeapon(*weapon, kLinkWithBuff) : -1;
}

int GetAIModeLinkWeaponForBuff(const WeaponBute* weapon, int gameType, int selector, int buff) {
    return IsAIGameType(gameType) && selector != 9 ? GetLinkWeaponForBuff(weapon, buff) : -1;
}

bool IsPlainChargeShotWeapon(const WeaponBute* weapon) {
    return weapon && TestWeaponFlags(kRightClickFlags, weapon->WeaponId, WeaponFlag::ChargeShot) != 0 &&
           weapon->SpecialWeaponType == 0;
}

bool HasMagicOption(const WeaponBute* weapon) { return weapon && weapon->MagicOptionFlag != 0; }

// Gives 0 for a missing weapon or an index outside the array, so callers needn't check either.
float GetWallShotDamageRatio(const WeaponBute* weapon, int index) {
    const bool isKnown = weapon && index >= 0 && index < static_cast<int>(weapon->WallShotDamageRatio.size());
    return isKnown ? weapon->WallShotDamageRatio[static_cast<std::size_t>(index)] : 0;
}
