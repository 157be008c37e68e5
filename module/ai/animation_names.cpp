#include "ai/animation_names.h"

#include "data/weapon_bute.h"
#include "shell/numbers.h"
#include "shell/random.h"

#include <span>
#include <string_view>

namespace {

struct AnimationName {
    int animation;
    std::string_view name;
};

constexpr int kAttack = 8, kSecondAttack = 9, kAttackStanding = 16, kSecondAttackStanding = 17, kFall = 18;

constexpr AnimationName kCommonNames[] = {
    {19, "M-Land"},   {20, "M-Jump_Ready"}, {21, "M-Jump"}, {22, "M-Land"},  {23, "M-Jump01"},
    {24, "M-Jump02"}, {34, "M-run"},        {35, "M-run"},  {36, "M-run_2"}, {37, "M-HitRoundKick"},
};
/// Before the name of the weapon's own animations.
constexpr AnimationName kWeaponNames[] = {
    {0, "M-idle-"}, {4, "M-walk-"}, {5, "M-c-idle-"}, {6, "M-run-"}, {13, "M-event-"},
};
constexpr AnimationName kPlainNames[] = {
    {0, "M-idle"},
    {4, "M-walk"},
    {5, "M-c-idle"},
    {6, "M-run"},
    {kAttack, "M-combo1_nano"},
    {kSecondAttack, "M-combo2_nano"},
    {13, "M-combo1_nano"},
    {kAttackStanding, "M-combo1"},
    {kSecondAttackStanding, "M-combo2"},
    {25, "M-Move"},
    {26, "M-BMove"},
    {27, "M-Weakness1_Boom"},
    {48, "M-bonus_fly"},
    {49, "M-Land"},
    {52, "M-stop"},
    {56, "M-Lturn"},
    {57, "M-Rturn"},
};
/// Of soldiers; the second table holds those that depend on what they throw.
constexpr AnimationName kSoldierNames[] = {
    {1, "M-idle"},     {2, "M-idle1"},   {3, "M-idle2"}, {11, "M-reload"}, {12, "Bhit-02"}, {30, "M-Laststand-shoot"},
    {31, "M-sliding"}, {33, "Hit-Stun"},
};
constexpr AnimationName kSoldierPoses[] = {{0, "M-wait0"}, {4, "M-walk"}, {5, "M-c-idle"}, {6, "M-run"}};

std::string_view FindName(std::span<const AnimationName> names, int animation) {
    for (const AnimationName& entry : names)
        if (entry.animation == animation) return entry.name;
    return {};
}

/// The prefix with the first text that isn't empty; empty when all are.
std::string Join(std::string_view prefix, std::string_view text, std::string_view otherwise,
                 std::string_view suffix = {}) {
    if (text.empty()) text = otherwise;
    std::string name;
    if (text.empty()) return name;
    name.reserve(prefix.size() + text.size() + suffix.size());  // each attack asks: it takes memory once
    name.append(prefix).append(text).append(suffix);
    return name;
}

std::string GetFallName() { return GetRandomInt(0, 1) == 0 ? "M-Fall01" : "M-Fall02"; }

/// All monsters share the choice, and each one serves two blows.
struct Combo {
    int blows = 0;
    int choice = 0;
} g_Combo;

std::string GetComboName(const WeaponBute& weapon) {
    if (g_Combo.blows == 0) g_Combo.choice = GetRandomInt(0, 1);
    g_Combo.blows = (g_Combo.blows + 1) % 2;
    return g_Combo.choice == 0 ? Join("M-combo1_", weapon.NormalShot1GviewAnimName, weapon.GViewKnifeAttackAnimName)
                               : Join("M-combo2_", weapon.NormalShot2GviewAnimName, weapon.GViewKnifeAttackAnimName);
}

std::string GetWeaponAttackName(int animation, const WeaponBute& weapon) {
    if (weapon.WeaponClass != kWeaponClassKnife)
        return Join("M-shoot-", weapon.ShotGviewAnimName, weapon.GViewAnimName, "-upper");
    if (animation == kAttack || animation == kAttackStanding) return GetComboName(weapon);
    return Join("M-bigshot_", weapon.BigShotGviewAnimName, weapon.GViewKnifeAttackAnimName);
}

}  // namespace

void StartAICombo() { g_Combo = {}; }

std::string GetAIAnimationName(int animation, std::uint16_t weaponId, bool withoutWeapon, bool jump) {
    const bool usesWeapon = !withoutWeapon && weaponId != kNoWeapon;
    const WeaponBute* const weapon = usesWeapon ? GetWeaponBute(weaponId) : nullptr;
    if (usesWeapon && !weapon) return {};
    if (animation == kFall) return GetFallName();
    if (const std::string_view name = FindName(kCommonNames, animation); !name.empty()) return std::string(name);
    if (!weapon) {
        const bool walks = animation == 4 || animation == 6;
        return std::string(jump && walks ? "M_Jump02" : FindName(kPlainNames, animation));
    }
    switch (animation) {
        case kAttack:
        case kSecondAttack:
        case kAttackStanding:
        case kSecondAttackStanding: return GetWeaponAttackName(animation, *weapon);
        default: break;
    }
    const std::string_view name = FindName(kWeaponNames, animation);
    return name.empty() ? std::string() : std::string(name).append(std::string_view(weapon->GViewAnimName));
}

std::string GetWaveAIAnimationName(int animation, std::uint16_t weaponId, std::uint8_t mode) {
    const WeaponBute* const weapon = weaponId != kNoWeapon ? GetWeaponBute(weaponId) : nullptr;
    const bool throws =
        weapon && weapon->TargetSlot >= kTargetSlotThrowable1 && weapon->TargetSlot <= kTargetSlotThrowable3;
    std::string_view pose = FindName(kSoldierPoses, animation);
    constexpr std::uint8_t kShoots = 1, kAims = 2;
    switch (mode == kShoots || mode == kAims ? animation : -1) {
        case kAttack:
        case kSecondAttack:
        case kAttackStanding:
        case kSecondAttackStanding: pose = mode == kShoots ? "M-shoot" : "M-idle"; break;
        case 28: pose = mode == kShoots ? "M-c-shoot" : "M-c-idle"; break;
        case 29: pose = mode == kShoots ? "M-shoot" : "M-walk"; break;
        default: break;
    }
    if (pose.empty()) return std::string(FindName(kSoldierNames, animation));
    return std::string(pose).append(throws ? "-grenade" : "");
}
