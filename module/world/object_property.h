// What level objects share when they read their designers' values: texts, choices, and the names of other objects.
#pragma once

#include "engine/object.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

inline constexpr std::size_t kNameLength = 63;  ///< of objects, sounds and effects in most messages

inline constexpr const char* kBlendModes[] = {"None", "Additive", "Translucent"};
inline constexpr const char* kDamageableFlags[] = {"Damageable None", "Damageable Player", "Damageable AI",
                                                   "Damageable All"};

/// Bits of a damageable flag: who may do damage.
enum DamageableBy : std::uint32_t { kDamageableByPlayers = 1, kDamageableByAI = 2 };

/// The level's own text, cut to a length. Without one `out` stays as it is.
void ReadText(const ObjectCreateInfo& info, std::string_view property, std::string& out,
              std::size_t length = kNameLength);

/// The chosen text's place in the list, with its letter case; `other` for a text that isn't in it, which is reported
/// unless it is the class's own default.
int ReadChoice(const ObjectCreateInfo& info, std::string_view property, std::span<const char* const> choices,
               int other);

/// "DamageableFlag"; any other text leaves `out` as it is.
void ReadDamageableFlag(const ObjectCreateInfo& info, std::uint32_t& out);
/// "BlendMode", which only clients look at.
void ApplyBlendMode(ObjectCreateInfo& info);

/// The first object of that name, null for an empty name. One that doesn't exist is reported with the name of the
/// object that asks for it.
HOBJECT FindObjectByName(std::string_view name, HOBJECT asker);

/// What a level editor offers for one property.
struct PropertyChoices {
    const char* property;
    std::span<const char* const> choices;
};

/// A plug-in that has nothing but choices.
class ChoicePlugin : public IObjectPlugin {
public:
    explicit ChoicePlugin(std::span<const PropertyChoices> lists) : m_Lists(lists) {}
    bool PreHook(std::string_view resourcePath, std::string_view property, std::vector<std::string>& choices) override;

private:
    std::span<const PropertyChoices> m_Lists;
};
