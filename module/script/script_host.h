// How game code reaches the scripts: values and functions by name. A missing name is reported and does no harm.
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <variant>

// The script machine.

void InitScriptVM();
void RegisterScriptClasses();
void ReleaseScriptVM();

/// A scrambled file of that name and ".enc", else a plain one. False when there is none, and when it has an error,
/// which is printed with file and line.
bool LoadScriptFile(std::string_view path);
void LoadScriptFileLowercase(std::string_view path);  ///< its text counts as if written in lower case
bool RunScriptString(std::string_view text);

// Values. A missing name, or a null, answers false and leaves `out` alone: set the default before.

bool HasScriptValue(std::string_view name);  ///< for names that needn't be there: a missing one isn't reported

bool GetScriptInt(std::string_view name, std::int32_t& out);  ///< a float is cut toward zero
bool GetScriptFloat(std::string_view name, float& out);
bool GetScriptString(std::string_view name, std::string& out);

inline constexpr float kCentimetres = 100;  ///< of a metre, in which scripts measure

/// Where the value of a name goes, and what it is where the scripts don't have it; without that, a missing name leaves
/// `out` alone.
///
///     ReadScriptValues({{"Scorpion_HP", &m_nHP, 300}, {"Scorpion_SightRange", &m_fSightRange, 12.5, kCentimetres}});
struct ScriptValue {
    std::string name;
    std::variant<std::int32_t*, std::uint32_t*, std::uint16_t*, bool*, float*, double*> out;
    std::optional<double> usual = {};
    float unit = 1;  ///< what a float is multiplied by, the usual one as well
};
/// What a mode or a monster is tuned with. One line names those that are missing, once for each name.
void ReadScriptValues(std::span<const ScriptValue> values);
/// The same for members of a script class or table.
void ReadScriptClassValues(std::string_view scriptClass, std::span<const ScriptValue> values);

inline void ReadScriptValues(std::initializer_list<ScriptValue> values) {
    ReadScriptValues(std::span(values.begin(), values.size()));
}
inline void ReadScriptClassValues(std::string_view scriptClass, std::initializer_list<ScriptValue> values) {
    ReadScriptClassValues(scriptClass, std::span(values.begin(), values.size()));
}

/// For members of narrower and other whole types: 16 bits, bytes, enumerations.
template <class T>
requires((std::integral<T> ||
          std::is_enum_v<T>)&&!std::same_as<T, std::int32_t>) bool GetScriptInt(std::string_view name, T& out) {
    std::int32_t value = 0;
    if (!GetScriptInt(name, value)) return false;
    out = static_cast<T>(value);
    return true;
}

// Members of a script class or table.

bool GetScriptClassInt(std::string_view scriptClass, std::string_view key, int& out);
bool GetScriptClassFloat(std::string_view scriptClass, std::string_view key, float& out);
bool GetScriptClassString(std::string_view scriptClass, std::string_view key, std::string& out);

// Functions. What they answer is dropped: they set names that are read afterwards, or fill the objects they get.

/// An object of a class that the scripts know. The script works on the object itself.
struct ScriptObject {
    void* object;
    std::type_index type;
};

using ScriptArgument = std::variant<std::int32_t, float, bool, std::string_view, ScriptObject>;

template <class T>
ScriptArgument ToScriptArgument(T& value) {
    using Plain = std::remove_cv_t<T>;
    if constexpr (std::same_as<Plain, bool>)
        return value;
    else if constexpr (std::integral<Plain> || std::is_enum_v<Plain>)
        return static_cast<std::int32_t>(value);
    else if constexpr (std::floating_point<Plain>)
        return static_cast<float>(value);
    else if constexpr (std::convertible_to<T&, std::string_view>)
        return std::string_view(value);
    else
        return ScriptObject{const_cast<Plain*>(&value), typeid(Plain)};
}

/// An empty class name: a function of its own.
void CallScript(std::string_view scriptClass, std::string_view function,
                std::initializer_list<ScriptArgument> arguments);

template <class... Args>
void CallScriptFunction(std::string_view function, Args&&... args) {
    CallScript({}, function, {ToScriptArgument(args)...});
}

template <class... Args>
void CallScriptMemberFunction(std::string_view scriptClass, std::string_view function, Args&&... args) {
    CallScript(scriptClass, function, {ToScriptArgument(args)...});
}
