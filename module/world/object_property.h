// What level objects share when they read their designers' values: texts, choices, and the names of other objects; and
// what damages them.
#pragma once

#include "engine/object.h"
#include "protocol/message_fields.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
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

// As ObjectCreateInfo::Read, also into the fields of messages: of a whole number the low bits count.

template <std::size_t kCapacity>
void ReadValue(const ObjectCreateInfo& info, std::string_view property, MessageText<kCapacity>& out) {
    if (std::string text; info.Read(property, text)) out = text;
}
template <class Value>
void ReadValue(const ObjectCreateInfo& info, std::string_view property, Value& out) {
    if constexpr (requires { info.Read(property, out); }) {
        info.Read(property, out);
    } else {
        if (std::int32_t number = 0; info.Read(property, number)) out = static_cast<Value>(number);
    }
}
/// One property for each element.
template <class Value, std::size_t kCount>
void ReadValues(const ObjectCreateInfo& info, const char* const (&properties)[kCount], std::array<Value, kCount>& out) {
    for (std::size_t i = 0; i < kCount; ++i) ReadValue(info, properties[i], out[i]);
}

/// The chosen text's place in the list, with its letter case; `other` for a text that isn't in it, which is reported
/// unless it is the class's own default.
int ReadChoice(const ObjectCreateInfo& info, std::string_view property, std::span<const char* const> choices,
               int other);

/// What stands in an object's name behind its class: 12 for AIMapPoint12, and 0 without a number.
int ReadNumberInName(const ObjectCreateInfo& info);

/// "DamageableFlag"; any other text leaves `out` as it is.
void ReadDamageableFlag(const ObjectCreateInfo& info, std::uint32_t& out);
/// Whole points of a hit, none for a flash.
std::optional<std::int32_t> GetDamagePoints(const DamageStruct& hit);

/// "BlendMode", which only clients look at.
void ApplyBlendMode(ObjectCreateInfo& info);

/// A volume whose brush the level keeps under its name.
void SetupVolumeBrushRecord(ObjectCreateInfo& info);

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
