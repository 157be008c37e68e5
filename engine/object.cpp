#include "engine/object.h"

#include "engine/rotation.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>
#include <numbers>

std::uint32_t BaseClass::EngineMessageFn(EngineMessage message, void* data, float /*value*/) {
    if (message == EngineMessage::PreCreate) {
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        const std::string* fileName = info.Find("Filename");
        if (fileName && !fileName->empty()) info.modelFile = *fileName;
    }
    return 0;
}

std::uint32_t BaseClass::ObjectMessageFn(HOBJECT /*sender*/, MessageReader /*message*/) { return 0; }

namespace {

constexpr char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; }

bool IsSameName(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}

/// The numbers of a text, whatever stands between them.
struct Numbers {
    std::array<double, 4> values{};
    std::size_t count = 0;

    explicit Numbers(std::string_view text) {
        const char* at = text.data();
        const char* const end = at + text.size();
        while (at != end && count < values.size()) {
            const auto [rest, error] = std::from_chars(at, end, values[count]);
            if (error != std::errc{} || !std::isfinite(values[count])) {
                values[count] = 0;
                ++at;
            } else {
                at = rest;
                ++count;
            }
        }
    }

    float Real(std::size_t index) const {
        constexpr double limit = std::numeric_limits<float>::max();
        return static_cast<float>(std::clamp(values[index], -limit, limit));
    }
};

std::string DefaultText(const PropertyDef& property) {
    char text[64];
    switch (property.type) {
        case PropertyType::String: return property.defaultString;
        case PropertyType::Vector:
        case PropertyType::Color:
        case PropertyType::Rotation: {
            const LTVector& v = property.defaultVector;
            std::snprintf(text, sizeof text, "%.9g %.9g %.9g", v.x, v.y, v.z);
            return text;
        }
        default: std::snprintf(text, sizeof text, "%.9g", property.defaultReal); return text;
    }
}

}  // namespace

const PropertyDef* FindProperty(const ClassDef* objectClass, std::string_view name) {
    for (; objectClass; objectClass = objectClass->parent) {
        for (std::int32_t i = 0; i < objectClass->propertyCount; ++i) {
            if (IsSameName(objectClass->properties[i].name, name)) return &objectClass->properties[i];
        }
    }
    return nullptr;
}

const std::string* ObjectCreateInfo::Find(std::string_view property) const {
    for (const auto& [name, value] : properties) {
        if (IsSameName(name, property)) return &value;
    }
    return nullptr;
}

bool ObjectCreateInfo::Read(std::string_view property, std::string& out) const {
    if (const std::string* value = Find(property)) {
        out = *value;
        return true;
    }
    const PropertyDef* declared = FindProperty(objectClass, property);
    if (declared) out = DefaultText(*declared);
    return declared != nullptr;
}

bool ObjectCreateInfo::Read(std::string_view property, LTVector& out) const {
    std::string text;
    if (!Read(property, text)) return false;
    const Numbers numbers(text);
    out = {numbers.Real(0), numbers.Real(1), numbers.Real(2)};
    return true;
}

bool ObjectCreateInfo::Read(std::string_view property, LTRotation& out) const {
    std::string text;
    if (!Read(property, text)) return false;
    const Numbers numbers(text);
    constexpr double degree = std::numbers::pi / 180;
    out = RotationFromAngles(numbers.values[0] * degree, numbers.values[1] * degree, numbers.values[2] * degree);
    return true;
}

bool ObjectCreateInfo::Read(std::string_view property, float& out) const {
    std::string text;
    if (!Read(property, text)) return false;
    out = Numbers(text).Real(0);
    return true;
}

bool ObjectCreateInfo::Read(std::string_view property, std::int32_t& out) const {
    std::string text;
    if (!Read(property, text)) return false;
    constexpr double lowest = std::numeric_limits<std::int32_t>::min();
    constexpr double highest = std::numeric_limits<std::int32_t>::max();
    out = static_cast<std::int32_t>(std::clamp(Numbers(text).values[0], lowest, highest));
    return true;
}

bool ObjectCreateInfo::Read(std::string_view property, bool& out) const {
    std::string text;
    if (!Read(property, text)) return false;
    out = IsSameName(text, "true") || Numbers(text).values[0] != 0;
    return true;
}
