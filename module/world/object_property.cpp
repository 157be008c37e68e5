/*
 * Turns the property texts of a level object into values, creation flags and links to other
 * objects, and tells a level editor which texts a property may have. Most readers write to the
 * caller's variable only when the property is found or its text matches, so a default set
 * beforehand survives. ReadChoice and ReadNumberInName return a fallback instead. Names that lead
 * nowhere are logged together with the object that holds them.
 */
#include "world/object_property.h"

#include "character/damage.h"
#include "character/damage_types.h"
#include "data/text_values.h"
#include "shell/choices.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/utils.h"

#include <algorithm>

void ReadText(const ObjectCreateInfo& info, std::string_view property, std::string& out, std::size_t length) {
    if (const std::string* const text = info.Find(property)) out = text->substr(0, length);
}

int ReadChoice(const ObjectCreateInfo& info, std::string_view property, std::span<const char* const> choices,
               int other) {
    std::string text, byDefault;
    if (!info.Read(property, text)) return other;
    const auto chosen = std::ranges::find(choices, text, [](const char* choice) { return std::string_view(choice); });
    if (chosen != choices.end()) return static_cast<int>(chosen - choices.begin());

    // A record with nothing but the class set yields the class's default text. An object left at
    // that default is no mistake in the level, so it gets the fallback without an error in the
    // log.
    ObjectCreateInfo plain;
    plain.objectClass = info.objectClass;
    plain.Read(property, byDefault);
    if (text != byDefault)
        PrintLog(PrintLevel::Error, "%s: there is no %s \"%s\"", info.name, std::string(property), text);
    return other;
}

int ReadNumberInName(const ObjectCreateInfo& info) {
    const std::size_t prefix = std::string_view(info.objectClass->name).size();
    // The class name is cut off by length alone: for AIMapPoint12 that is 10 characters, and "12"
    // is parsed. The size test also keeps substr from throwing.
    return info.name.size() > prefix ? ParseInt(std::string_view(info.name).substr(prefix)) : 0;
}

void ReadDamageableFlag(const ObjectCreateInfo& info, std::uint32_t& out) {
    std::string text;
    if (!info.Read("DamageableFlag", text)) return;
    const int choice = FindChoice(kDamageableFlags, text);
    // The place in kDamageableFlags is itself the bit mask: "Damageable AI" is at 2,
    // kDamageableByAI, and "Damageable All" at 3 has both bits. Reordering that list would change
    // who does damage.
    if (choice >= 0) out = static_cast<std::uint32_t>(choice);
}

std::optional<std::int32_t> GetDamagePoints(const DamageStruct& hit) {
    // No value rather than 0, so a caller can tell a flash from a hit of 0.6 that truncates to 0.
    if (hit.m_eDamageType == kDamageFlash) return {};
    return TruncateToInt32(hit.m_fDamageAmount);
}

void ApplyBlendMode(ObjectCreateInfo& info) {
    // Runs parallel to kBlendModes: "Additive" at 1 gives 0x42. A mode added there needs an entry
    // here, or the index runs past the end.
    constexpr std::uint32_t kFlags[] = {0, 0x42, 0x40};
    std::string text;
    info.Read("BlendMode", text);
    const int choice = FindChoice(kBlendModes, text);
    if (choice >= 0) info.flags2 |= kFlags[choice];
}

void SetupVolumeBrushRecord(ObjectCreateInfo& info) {
    constexpr std::uint32_t kClientFlags = 0x21200000;
    info.modelFile = info.name;
    info.flags |= kClientFlags;
    info.objectType = ObjectType::Volume;
}

HOBJECT FindObjectByName(std::string_view name, HOBJECT asker) {
    if (name.empty()) return {};
    if (const HOBJECT object = FindFirstObject(name)) return object;
    PrintLog(PrintLevel::Error, "%s: there is no object \"%s\"", g_pServer->ObjectName(asker), name);
    return {};
}

bool ChoicePlugin::PreHook(std::string_view /*resourcePath*/, std::string_view property,
                           std::vector<std::string>& choices) {
    for (const PropertyChoices& list : m_Lists) {
        if (FindChoice({&list.property, 1}, property) < 0) continue;
        choices.insert(choices.end(), list.choices.begin(), list.choices.end());
        return true;
    }
    return false;
}
