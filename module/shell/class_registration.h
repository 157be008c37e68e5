// How a class is built for the engine: in its own source file, after what a level designer can set.
//
//     constexpr PropertyDef kProperties[] = {
//         Real("Radius", 300),    // cm
//         Text("LinkedTrigger"),  // turns it on and off
//     };
//     REGISTER_CLASS(Fountain, kProperties);  // parent and flags stand in the class list
//
// A class without properties of its own leaves them out. One whose properties have choice lists in a level editor adds
// MakePlugin<FountainPlugin>. PropertyFlag says what else a property can be: Vector("Dims", {}, kPropertyBox).
#pragma once

#include "shell/class_list.h"

#include <memory>
#include <new>
#include <type_traits>

constexpr PropertyDef Text(const char* name, const char* value = "", std::uint32_t flags = 0) {
    return {.name = name, .type = PropertyType::String, .defaultString = value, .flags = flags};
}
constexpr PropertyDef Real(const char* name, float value = 0, std::uint32_t flags = 0) {
    return {.name = name, .type = PropertyType::Real, .defaultReal = value, .flags = flags};
}
constexpr PropertyDef LongInt(const char* name, std::int32_t value = 0, std::uint32_t flags = 0) {
    return {.name = name, .type = PropertyType::LongInt, .defaultReal = static_cast<float>(value), .flags = flags};
}
constexpr PropertyDef Bool(const char* name, bool value = false, std::uint32_t flags = 0) {
    return {.name = name, .type = PropertyType::Bool, .defaultReal = value ? 1.0f : 0.0f, .flags = flags};
}
constexpr PropertyDef Flags(const char* name, std::uint32_t value = 0, std::uint32_t flags = 0) {
    return {.name = name, .type = PropertyType::Flags, .defaultReal = static_cast<float>(value), .flags = flags};
}
constexpr PropertyDef Vector(const char* name, LTVector value = {}, std::uint32_t flags = 0) {
    return {.name = name, .type = PropertyType::Vector, .defaultVector = value, .flags = flags};
}
/// Red, green and blue from 0 to 255.
constexpr PropertyDef Color(const char* name, LTVector value = {}, std::uint32_t flags = 0) {
    return {.name = name, .type = PropertyType::Color, .defaultVector = value, .flags = flags};
}
constexpr PropertyDef Rotation(const char* name, LTVector value = {}, std::uint32_t flags = 0) {
    return {.name = name, .type = PropertyType::Rotation, .defaultVector = value, .flags = flags};
}

template <class Plugin>
std::unique_ptr<IObjectPlugin> MakePlugin() {
    return std::make_unique<Plugin>();
}

template <class Object>
BaseClass* ConstructObject(void* storage) {
    return storage ? new (storage) Object : nullptr;
}

/// Enters a class into the list while the library is loaded.
class ClassRegistration {
public:
    template <class Object>
    ClassRegistration(std::type_identity<Object>, std::size_t index, std::span<const PropertyDef> properties = {},
                      decltype(ClassDef::createPlugin) createPlugin = nullptr)
        : ClassRegistration(index, ConstructObject<Object>, sizeof(Object), properties, createPlugin) {
        static_assert(std::is_base_of_v<BaseClass, Object> && alignof(Object) <= alignof(std::max_align_t));
    }

private:
    ClassRegistration(std::size_t index, decltype(ClassDef::construct) construct, std::size_t objectSize,
                      std::span<const PropertyDef> properties, decltype(ClassDef::createPlugin) createPlugin);
};

#define REGISTER_CLASS(Object, ...)                                            \
    extern const ClassRegistration g_Registered##Object;                       \
    const ClassRegistration g_Registered##Object(std::type_identity<Object>{}, \
                                                 ClassIndex(#Object) __VA_OPT__(, ) __VA_ARGS__)
