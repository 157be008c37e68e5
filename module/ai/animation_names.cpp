/*
 * Turns an animation number into the name a model knows it by, by searching small constant tables
 * in a fixed order. GetAIAnimationName settles the weapon first, then tries the falls, the names
 * shared by all weapons, and at last the names with or without a weapon. GetWaveAIAnimationName
 * has tables of its own, where the shooting mode may replace the pose. Knife blows are the one
 * part with memory: they share g_Combo, which StartAICombo clears. An unknown number gives an
 * empty string.
 */
#include "ai/animation_names.h"

#include "data/weapon_bute.h"
#include "shell/numbers.h"
#include "shell/random.h"

#include <algorithm>
#include <span>
#include <string_view>

namespace {

struct AnimationName {
    int animation;
    std::string_view name;
};

// Searched before the tables that depend on a weapon, so a number entered here hides the same
// number there.
constexpr AnimationName kCommonNames[] = {
    {kAnimLand, "M-Land"},  {kAnimJumpReady, "M-Jump_Ready"},
    {kAnimJump, "M-Jump"},  {kAnimJumpLand, "M-Land"},
    {23, "M-Jump01"},       {24, "M-Jump02"},
    {kAnimPatrol, "M-run"}, {kAnimHome, "M-run"},
    {36, "M-run_2"},        {kAnimKicked, "M-HitRoundKick"},
};
/// Before the name of the weapon's own animations.
constexpr AnimationName kWeaponNames[] = {
    {kAnimIdle, "M-idle-"}, {kAnimWalk, "M-walk-"}, {5, "M-c-idle-"}, {kAnimRun, "M-run-"}, {kAnimEvent, "M-event-"},
};
// Whole names for monsters without a weapon, so nothing is appended to them.
constexpr AnimationName kPlainNames[] = {
    {kAnimIdle, "M-idle"},
    {kAnimWalk, "M-walk"},
    {5, "M-c-idle"},
    {kAnimRun, "M-run"},
    {kAnimAttack, "M-combo1_nano"},
    {kAnimAttack2, "M-combo2_nano"},
    {kAnimEvent, "M-combo1_nano"},
    {kAnimAttackStanding, "M-combo1"},
    {kAnimAttackStanding2, "M-combo2"},
    {25, "M-Move"},
    {26, "M-BMove"},
    {27, "M-Weakness1_Boom"},
    {kAnimFly, "M-bonus_fly"},
    {kAnimFlyLand, "M-Land"},
    {52, "M-stop"},
    {kAnimTurnLeft, "M-Lturn"},
    {kAnimTurnRight, "M-Rturn"},
};
/// Of soldiers; the second table holds those that depend on what they throw.
constexpr AnimationName kSoldierNames[] = {
    {1, "M-idle"},     {2, "M-idle1"},   {3, "M-idle2"}, {11, "M-reload"}, {12, "Bhit-02"}, {30, "M-Laststand-shoot"},
    {31, "M-sliding"}, {33, "Hit-Stun"},
};
// GetWaveAIAnimationName searches this table first and appends "-grenade" to its names when the
// weapon is a throwable.
constexpr AnimationName kSoldierPoses[] = {
    {kAnimIdle, "M-wait0"}, {kAnimWalk, "M-walk"}, {5, "M-c-idle"}, {kAnimRun, "M-run"}};

// The first match wins. The returned view points at a string literal, so it stays valid after the
// call.
std::string_view FindName(std::span<const AnimationName> names, int animation) {
    for (const AnimationName& entry : names)
        if (entry.animation == animation) return entry.name;
    return {};
}

/// The prefix with the first text that isn't empty; empty when all are.
std::string Join(std::string_view prefix, std::string_view text, std::string_view otherwise,
                 std::string_view suffix = {}) {
    // With the prefix "M-shoot-", an empty text, "rifle" as the other and the suffix "-upper", the
    // result is "M-shoot-rifle-upper".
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
    // 0 before the first blow of a pair, 1 before the second.
    int blows = 0;
    int choice = 0;
} g_Combo;

std::string GetComboName(const WeaponBute& weapon) {
    // A new kind is drawn before the first blow alone: blows goes 0 to 1 with a draw, then 1 back
    // to 0 with the old choice, so two calls in a row give the same combo.
    if (g_Combo.blows == 0) g_Combo.choice = GetRandomInt(0, 1);
    g_Combo.blows = (g_Combo.blows + 1) % 2;
    return g_Combo.choice == 0 ? Join("M-combo1_", weapon.NormalShot1GviewAnimName, weapon.GViewKnifeAttackAnimName)
                               : Join("M-combo2_", weapon.NormalShot2GviewAnimName, weapon.GViewKnifeAttackAnimName);
}

// Expects one of the four attack animations. Weapons other than knives have one shooting name for
// all four; for knives the first attack of each stance is a combo blow and the second the big one.
std::string GetWeaponAttackName(int animation, const WeaponBute& weapon) {
    if (weapon.WeaponClass != kWeaponClassKnife)
        return Join("M-shoot-", weapon.ShotGviewAnimName, weapon.GViewAnimName, "-upper");
    if (animation == kAnimAttack || animation == kAnimAttackStanding) return GetComboName(weapon);
    return Join("M-bigshot_", weapon.BigShotGviewAnimName, weapon.GViewKnifeAttackAnimName);
}

struct StartMove {
    int value, animation;
};
// The values 6 and 8 have no entry, so GetStartAnimation answers -1 for them.
constexpr StartMove kStartMoves[] = {{0, kAnimWalk}, {1, kAnimRun},     {2, 23},
                                     {3, 25},        {4, kAnimPatrol},  {5, kAnimHome},
                                     {7, 36},        {9, kAnimBigBear}, {10, kAnimBossWithPartner}};

}  // namespace

int GetStartAnimation(int startMove) {
    // A start move of 7 finds the entry with animation 36; one of 6 reaches the end of the table
    // and gives -1.
    const auto* const move = std::ranges::find(kStartMoves, startMove, &StartMove::value);
    return move != std::end(kStartMoves) ? move->animation : -1;
}

// Also drops a half-finished pair, so the next knife blow draws its kind anew.
void StartAICombo() { g_Combo = {}; }

std::string GetAIAnimationName(int animation, std::uint16_t weaponId, bool withoutWeapon, bool jump) {
    const bool usesWeapon = !withoutWeapon && weaponId != kNoWeapon;
    const WeaponBute* const weapon = usesWeapon ? GetWeaponBute(weaponId) : nullptr;
    // A weapon id without data ends here with no name, instead of passing for a monster without a
    // weapon.
    if (usesWeapon && !weapon) return {};
    // Falls have two names to draw from, so they can't stand in a table.
    if (animation == kAnimFall) return GetFallName();
    if (const std::string_view name = FindName(kCommonNames, animation); !name.empty()) return std::string(name);
    if (!weapon) {
        // The jump flag changes walking and running alone; other animations keep their plain
        // names.
        const bool walks = animation == kAnimWalk || animation == kAnimRun;
        return std::string(jump && walks ? "M_Jump02" : FindName(kPlainNames, animation));
    }
    switch (animation) {
        case kAnimAttack:
        case kAnimAttack2:
        case kAnimAttackStanding:
        case kAnimAttackStanding2: return GetWeaponAttackName(animation, *weapon);
        default: break;
    }
    const std::string_view name = FindName(kWeaponNames, animation);
    return name.empty() ? std::string() : std::string(name).append(std::string_view(weapon->GViewAnimName));
}

std::string GetWaveAIAnimationName(int animation, std::uint16_t weaponId, std::uint8_t mode) {
    const WeaponBute* const weapon = weaponId != kNoWeapon ? GetWeaponBute(weaponId) : nullptr;
    // Stays false without weapon data, so an unknown weapon costs the suffix here but not the
    // name.
    const bool throws =
        weapon && weapon->TargetSlot >= kTargetSlotThrowable1 && weapon->TargetSlot <= kTargetSlotThrowable3;
    std::string_view pose = FindName(kSoldierPoses, animation);
    constexpr std::uint8_t kShoots = 1, kAims = 2;
    // Other modes switch on -1, which matches no case, so the pose from the table stands. In mode
    // 1 animation 8 becomes "M-shoot", or "M-shoot-grenade" with a throwable.
    switch (mode == kShoots || mode == kAims ? animation : -1) {
        case kAnimAttack:
        case kAnimAttack2:
        case kAnimAttackStanding:
        case kAnimAttackStanding2: pose = mode == kShoots ? "M-shoot" : "M-idle"; break;
        case 28: pose = mode == kShoots ? "M-c-shoot" : "M-c-idle"; break;
        case 29: pose = mode == kShoots ? "M-shoot" : "M-walk"; break;
        default: break;
    }
    // Names from kSoldierNames are returned as they are, without the grenade suffix.
    if (pose.empty()) return std::string(FindName(kSoldierNames, animation));
    return std::string(pose).append(throws ? "-grenade" : "");
}
