// Values on their way between scripts and the module. Whatever can't be converted throws a ScriptError, which ends the
// script with that message.
#pragma once

#include "script/machine.h"

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

struct ScriptError : std::runtime_error {
    using runtime_error::runtime_error;
};

struct ScriptType;

/// What the binding layer knows of a class.
template <class T>
ScriptType& ScriptTypeOf();

std::int32_t ReadScriptInt(HSQUIRRELVM machine, SQInteger index);  ///< a float is cut toward zero
float ReadScriptFloat(HSQUIRRELVM machine, SQInteger index);
bool ReadScriptBool(HSQUIRRELVM machine, SQInteger index);         ///< null, false and 0 are false
std::string ReadScriptText(HSQUIRRELVM machine, SQInteger index);  ///< of any value
void* ReadScriptObject(HSQUIRRELVM machine, SQInteger index, const ScriptType& type);

/// The script owns an object that is `owned`, and works on the caller's own otherwise.
void PushScriptObject(HSQUIRRELVM machine, const ScriptType& type, void* object, bool owned);
/// The object behind the instance will be gone: using it is an error from now on.
void ForgetScriptObject(HSQUIRRELVM machine, SQInteger index);

/// Numbers, truth and text by value; objects of a bound class as a reference.
template <class T>
decltype(auto) ReadScriptValue(HSQUIRRELVM machine, SQInteger index) {
    if constexpr (std::same_as<T, bool>)
        return ReadScriptBool(machine, index);
    else if constexpr (std::integral<T> || std::is_enum_v<T>)
        return static_cast<T>(ReadScriptInt(machine, index));
    else if constexpr (std::floating_point<T>)
        return static_cast<T>(ReadScriptFloat(machine, index));
    else if constexpr (std::same_as<T, std::string>)
        return ReadScriptText(machine, index);
    else
        return *static_cast<T*>(ReadScriptObject(machine, index, ScriptTypeOf<T>()));
}

template <class T>
void PushScriptValue(HSQUIRRELVM machine, const T& value) {
    if constexpr (std::same_as<T, bool>)
        sq_pushbool(machine, value);
    else if constexpr (std::integral<T> || std::is_enum_v<T>)
        sq_pushinteger(machine, static_cast<SQInteger>(value));
    else if constexpr (std::floating_point<T>)
        sq_pushfloat(machine, static_cast<SQFloat>(value));
    else if constexpr (std::convertible_to<const T&, std::string_view>) {
        const std::string_view text = value;
        sq_pushstring(machine, text.data(), static_cast<SQInteger>(text.size()));
    } else {
        PushScriptObject(machine, ScriptTypeOf<T>(), new T(value), true);
    }
}
