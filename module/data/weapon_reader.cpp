/*
 * Turns a weapon's list from the table into a WeaponBute. ReadWeapon first copies the plain fields
 * by expanding weapon_fields.inc, then converts what can't be copied as it stands: attribute names
 * into flag words, game types into a bit mask, rates into intervals, and table numbers into codes.
 * The order matters, because the later steps work on fields that the first pass has filled, such
 * as ShotsPerMinute and ZoomFactorCount. ReadWeaponEntries does the keys with several values at
 * the end.
 */
#include "data/weapon_reader.h"

#include <cmath>

namespace {

// Flag words: a list of attributes names what is set.

struct Attribute {
    std::string_view m_Name;
    std::uint32_t m_nFlag;
};

constexpr Attribute kLeftClick[] = {
    {"SingleFire", WeaponFlag::SingleFire},       {"RepeatFire", WeaponFlag::RepeatFire},
    {"ShrapnelFire", WeaponFlag::ShrapnelFire},   {"DelayFire", WeaponFlag::DelayFire},
    {"AlternateFire", WeaponFlag::AlternateFire},
};
// "LinkWeaponMode" sets the same flag as "NoMode", so the flag word can't tell the two apart.
constexpr Attribute kRightClick[] = {
    {"NoMode", WeaponFlag::NoMode},
    {"ZoomMode", WeaponFlag::ZoomMode},
    {"3RepeatFireMode", WeaponFlag::ThreeRepeatFireMode},
    {"2RepeatFireMode", WeaponFlag::TwoRepeatFireMode},
    {"1RepeatFireMode", WeaponFlag::OneRepeatFireMode},
    {"DoubleFire", WeaponFlag::DoubleFire},
    {"Stab", WeaponFlag::Stab},
    {"BoomShell", WeaponFlag::BoomShell},
    {"ChangeBullet", WeaponFlag::ChangeBullet},
    {"ChargeShot", WeaponFlag::ChargeShot},
    {"RapidFireMode", WeaponFlag::RapidFireMode},
    {"LinkWeaponMode", WeaponFlag::NoMode},
};
constexpr Attribute kZoom[] = {
    {"NoZoom", WeaponFlag::NoZoom},
    {"FullZoom", WeaponFlag::FullZoom},
    {"HalfZoom", WeaponFlag::HalfZoom},
    {"HalfZoomNoImage", WeaponFlag::HalfZoomNoImage},
    {"RepeatFireInZoom", WeaponFlag::RepeatFireInZoom},
    {"BackUpZoom", WeaponFlag::BackUpZoom},
    {"VariableScope", WeaponFlag::VariableScope},
};
constexpr Attribute kReload[] = {
    {"NoRepeatReload", WeaponFlag::NoRepeatReload},
    {"HasPreReload", WeaponFlag::HasPreReload},
    {"HasPostReload", WeaponFlag::HasPostReload},
    {"EnableInterruptPreReload", WeaponFlag::EnableInterruptPreReload},
    {"EnableInterruptPostReload", WeaponFlag::EnableInterruptPostReload},
    {"EnableInterruptReload", WeaponFlag::EnableInterruptReload},
    {"RepeatReload", WeaponFlag::RepeatReload},
    {"2WayReload", WeaponFlag::TwoWayReload},
    {"HasGV3Motion", WeaponFlag::HasGV3Motion},
    {"DualMagazine", WeaponFlag::DualMagazine},
    {"WhenReloadThrowAttack", WeaponFlag::WhenReloadThrowAttack},
};
constexpr Attribute kKnifeLeftClick[] = {
    {"KnifeNormalAttack", WeaponFlag::KnifeNormalAttack},
    {"KnifeEnableComboAttack", WeaponFlag::KnifeEnableComboAttack},
    {"KnifeThrowingAttack", WeaponFlag::KnifeThrowingAttack},
};
constexpr Attribute kKnifeRightClick[] = {
    {"KnifeNoRightclickAction", WeaponFlag::KnifeNoRightclickAction},
    {"KnifeSpecialAttack", WeaponFlag::KnifeSpecialAttack},
    {"KnifeCriticalMode", WeaponFlag::KnifeCriticalMode},
    {"KnifeLinkAttack", WeaponFlag::KnifeLinkAttack},
    {"KnifeLinkAttack-OptionCheckChgBigShot", WeaponFlag::KnifeLinkAttackOptionCheckChgBigShot},
    {"KnifeLinkAttack-UnAvailable", WeaponFlag::KnifeLinkAttackUnAvailable},
    {"KnifeHoldChargeAttack", WeaponFlag::KnifeHoldChargeAttack},
};

struct AttributeList {
    std::string_view m_Name;
    std::span<const Attribute> m_Attributes;
};

// A list's place here is the index of its word in the record: left click 0, right click 1, zoom 2,
// reload 3. Another order would put the flags into the wrong words.
constexpr std::array<AttributeList, 4> kGunAttributes{{{"LeftClickAttributes", kLeftClick},
                                                       {"RightClickAttributes", kRightClick},
                                                       {"ZoomAttributes", kZoom},
                                                       {"ReloadAttributes", kReload}}};
constexpr std::array<AttributeList, 2> kKnifeAttributes{
    {{"LeftClickAttributes", kKnifeLeftClick}, {"RightClickAttributes", kKnifeRightClick}}};

/// Calls `found` with each list whose name is among the known ones, and with that one. Complains of everything else.
template <class Known, class Found>
void ForEachNamed(RecordReader& from, const CLTAElement& list, const Known& known, Found found) {
    // Element 0 is the place of the list's own key, so the entries begin at 1. The list must not
    // be empty, or subspan would reach past its end.
    for (const CLTAElement& element : list.Elements().subspan(1)) {
        const auto match = std::ranges::find_if(known, [&](const auto& each) { return each.m_Name == element.Key(); });
        if (match == std::ranges::end(known))
            from.Complain(list, element);
        else
            found(element, *match);
    }
}

template <std::size_t Count>
void ReadAttributes(RecordReader& from, const char* key, const std::array<AttributeList, Count>& lists,
                    std::array<std::uint32_t, Count>& words) {
    // Works on two levels: the outer call finds the named lists, the inner one the attributes in
    // them. "ZoomAttributes" with "FullZoom" and "RepeatFireInZoom" sets both flags in words[2].
    // Without the key the words stay as they are.
    const CLTAElement* const attributes = from.Find(key);
    if (!attributes) return;
    ForEachNamed(from, *attributes, lists, [&](const CLTAElement& element, const AttributeList& list) {
        // Compares addresses, not contents, so a second list of the same name is skipped without a
        // complaint even when it equals the first.
        if (FindLTAChild(*attributes, list.m_Name) != &element) return;  // only the first one of a name counts
        // The index is the distance from the start of the array. This works only because
        // ForEachNamed passes on a reference to the known entry itself; a copy would have an
        // unrelated address.
        std::uint32_t& word = words[static_cast<std::size_t>(&list - lists.data())];
        ForEachNamed(from, element, list.m_Attributes,
                     [&](const CLTAElement&, const Attribute& attribute) { word |= attribute.m_nFlag; });
    });
}

// Game types: "1,2,11" are the ones in which a weapon may be used.

/// 0 stands for all of them, and takes back what came before it.
void AddModeBit(std::uint32_t& mask, int gameType) {
    // The order of the list counts: "1,2,0,3" goes from 2 to 6 to 0 to 8, and leaves only game
    // type 3.
    if (gameType == 0) mask = 0;
    // Types that have no bit in the word are ignored, which also keeps the shift defined.
    if (gameType > 0 && gameType < 32) mask |= 1u << gameType;
}

void ReadGameTypes(RecordReader& from, WeaponBute& weapon) {
    FixedText<64> types;
    from.Read(types, "DependentRoundType");
    // "1,2,11" gives 2 + 4 + 2048 = 2054. IsWeaponAllowedInMode tests the same bits.
    for (const std::int32_t gameType : ParseIntList(types)) AddModeBit(weapon.DependentRoundType, gameType);
}

// Fire and zoom.

/// Milliseconds between shots, with three decimal places.
float GetShotInterval(float shotsPerMinute) {
    // Without a rate there is no interval; this also keeps the division from dividing by 0.
    if (shotsPerMinute <= 0) return 0;
    const float interval = 60 / shotsPerMinute * 1000;
    // Cuts off and doesn't round: 900 shots per minute give 66.666, not 66.667.
    return std::trunc(interval * 1000) / 1000;
}

/// The first factor is that of no zoom. The value before the others has no meaning.
void ReadZoomFactors(RecordReader& from, WeaponBute& weapon) {
    const CLTAElement* const zoom = from.Find("ZoomAction");
    if (!zoom) return;
    // Limits the count in the record itself, so that the loop below, and whoever goes by the count
    // later, stays inside the array.
    weapon.ZoomFactorCount = std::min(weapon.ZoomFactorCount, static_cast<std::uint16_t>(weapon.ZoomFactors.size()));
    weapon.ZoomFactors[0] = 1;
    for (int i = 1; i < weapon.ZoomFactorCount; ++i) {
        // Factor 1 stands at position 5 of the list. With a count of 3, positions 5 and 6 are
        // read.
        from.ReadValue(weapon.ZoomFactors[static_cast<std::size_t>(i)], *zoom, i + 4);
    }
}

void ReadLowerAnimRate(RecordReader& from, WeaponBute& weapon) {
    const CLTAElement* const rates = from.Find("LowerAnimRate");
    if (!rates) return;
    weapon.LowerAnimRate[0] = 1;
    // Entry 0 is fixed at 1, and entries 1 to 6 come from the positions of the same number,
    // without the offset that zoom factors have.
    for (int i = 1; i < 7; ++i) from.ReadValue(weapon.LowerAnimRate[static_cast<std::size_t>(i)], *rates, i);
}

// Effects.

/// "first/second" fills both lists.
void ReadEffectIndicators(RecordReader& from, WeaponBute& weapon) {
    std::array<FixedText<80>, 7> names;
    from.Read(names, "EffectIndicatorName");
    for (std::size_t i = 0; i < names.size(); ++i) {
        const std::string_view name = names[i];
        const std::size_t slash = name.find('/');
        // Without a slash, find returns npos and substr gives the whole name; the second name is
        // then left alone. Only the first slash divides: "a/b/c" becomes "a" and "b/c".
        weapon.EffectIndicatorName[i] = name.substr(0, slash);
        if (slash != name.npos) weapon.EffectIndicatorSecondName[i] = name.substr(slash + 1);
    }
}

void ReadLoopEffects(RecordReader& from, WeaponBute& weapon) {
    constexpr std::int32_t kCodes[] = {1, 2, 6, 5, 14, 13, 22};
    const CLTAElement* const loops = from.Find("IsLoopEffect");
    if (!loops) return;
    for (int i = 0; i < 7; ++i) {
        // Starts out of range, so a value that isn't filled in ends up as 0, like an unknown kind.
        std::uint32_t kind = std::size(kCodes);
        from.ReadValue(kind, *loops, i + 1);
        // The table's number is a place in kCodes: 2 is stored as 6, and 4 as 14.
        weapon.IsLoopEffect[static_cast<std::size_t>(i)] = kind < std::size(kCodes) ? kCodes[kind] : 0;
    }
}

}  // namespace

void ReadWeapon(RecordReader& from, WeaponBute& weapon) {
// The member's name is also the key in the table, so renaming a member changes which key is read.
// SPECIAL and RESERVED expand to nothing here; those members get no value from this pass.
#define FIELD(type, name, start, ...) from.Read(weapon.name, #name, kNoColumn, {__VA_ARGS__});
#define SPECIAL(type, name, start)
#define RESERVED(name, bytes)
#include "data/weapon_fields.inc"
#undef FIELD
#undef SPECIAL
#undef RESERVED

    // Key and member have different names, which the macro above can't express.
    from.Read(weapon.WeaponId, "WeaponIndex");
    ReadAttributes(from, "GunAttributes", kGunAttributes, weapon.GunAttributes);
    ReadAttributes(from, "KnifeAttributes", kKnifeAttributes, weapon.KnifeAttributes);
    ReadGameTypes(from, weapon);
    weapon.ShotInterval = GetShotInterval(weapon.ShotsPerMinute);
    // Whatever its name says, this value goes through the same formula as a rate per minute: 60
    // gives 1000 milliseconds.
    weapon.ZoomInFireInterval = GetShotInterval(weapon.ZoomInFireAnimMultiplier);
    weapon.SmokeAlpha = std::clamp(weapon.SmokeAlpha, 0.0f, 1.0f);
    // Zeros become -1, so 0 never remains as a weapon's index in this list.
    std::ranges::replace(weapon.RandomSelectWeaponIndex, 0, -1);
    // Needs ZoomFactorCount, so it has to come after the plain fields.
    ReadZoomFactors(from, weapon);
    ReadLowerAnimRate(from, weapon);
    ReadEffectIndicators(from, weapon);
    ReadLoopEffects(from, weapon);
    ReadWeaponEntries(from, weapon);
}
