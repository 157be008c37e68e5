// Makes classes and functions of the module known to scripts, with one line for each class, member and function:
//
//     ScriptClass<Crate, Box>("Crate")             // a Box to the scripts, too
//         .Variable<&Crate::m_nWeight>("weight")   // they read and write the member itself
//         .Function<&Crate::Open>("Open")
//         .Function<IsHeavy>("IsHeavy");           // bool IsHeavy(const Crate&)
//     BindScriptFunction<Rand>("Rand");
//
// Scripts can make objects of a class that needs no arguments, and clone those that can be copied.
#pragma once

#include "script/values.h"

#include <initializer_list>
#include <map>
#include <typeindex>
#include <utility>

struct ScriptVariable {
    void (*push)(HSQUIRRELVM machine, const void* object);
    void (*read)(HSQUIRRELVM machine, SQInteger index, void* object);
};

struct ScriptType {
    std::string name;
    const ScriptType* base = nullptr;
    void* (*toBase)(void* object) = nullptr;
    void (*destroy)(void* object) = nullptr;
    std::map<std::string, ScriptVariable, std::less<>> variables;
    HSQOBJECT scriptClass{};  ///< of the machine that runs
};

template <class T>
ScriptType& ScriptTypeOf() {
    static ScriptType type;
    return type;
}

/// Null for a class that the scripts don't know.
const ScriptType* FindScriptType(std::type_index type);
/// Before the machine closes.
void ForgetScriptTypes();

void BindScriptEnumeration(std::string_view name, std::initializer_list<std::pair<std::string_view, int>> entries);

namespace binding {

using NativeFunction = SQInteger (*)(HSQUIRRELVM);

/// Turns what the function throws into a script error.
SQInteger Guard(HSQUIRRELVM machine, NativeFunction function);

void AddClass(ScriptType& type, std::type_index index);
/// To a class, or to the root table when `owner` is null. A call needs as many arguments, or more.
void AddFunction(const ScriptType* owner, std::string_view name, NativeFunction function, SQInteger arguments);
/// Puts an object into the instance that is being made.
void SetObject(HSQUIRRELVM machine, const ScriptType& type, void* object);

template <class Call>
SQInteger PushResult(HSQUIRRELVM machine, Call call) {
    if constexpr (std::is_void_v<decltype(call())>) {
        call();
        return 0;
    } else {
        PushScriptValue<std::remove_cvref_t<decltype(call())>>(machine, call());
        return 1;
    }
}

/// How a function is called: its arguments begin at place `first` of the stack. An object's own function gets the
/// object from place 1.
template <class Self, class Function>
struct Native;

template <class Self, class Result, class... Args>
struct Native<Self, Result (*)(Args...)> {
    static constexpr SQInteger kArguments = sizeof...(Args) - (std::is_void_v<Self> ? 0 : 1);

    static SQInteger Call(HSQUIRRELVM machine, Result (*function)(Args...)) {
        constexpr SQInteger first = std::is_void_v<Self> ? 2 : 1;
        return [&]<std::size_t... I>(std::index_sequence<I...>) {
            return PushResult(machine, [&]() -> Result {
                return function(ReadScriptValue<std::remove_cvref_t<Args>>(machine, first + I)...);
            });
        }
        (std::index_sequence_for<Args...>());
    }
};

template <class Self, class Result, class Class, class... Args>
struct Native<Self, Result (Class::*)(Args...)> {
    static constexpr SQInteger kArguments = sizeof...(Args);

    static SQInteger Call(HSQUIRRELVM machine, Result (Class::*function)(Args...)) {
        return [&]<std::size_t... I>(std::index_sequence<I...>) {
            return PushResult(machine, [&]() -> Result {
                return (ReadScriptValue<Self>(machine, 1).*
                        function)(ReadScriptValue<std::remove_cvref_t<Args>>(machine, 2 + I)...);
            });
        }
        (std::index_sequence_for<Args...>());
    }
};

template <class Self, auto function>
void Add(const ScriptType* owner, std::string_view name) {
    using Call = Native<Self, decltype(function)>;
    constexpr NativeFunction unguarded = [](HSQUIRRELVM machine) { return Call::Call(machine, function); };
    AddFunction(
        owner, name, [](HSQUIRRELVM machine) { return Guard(machine, unguarded); }, Call::kArguments);
}

}  // namespace binding

template <class T, class Base = void>
class ScriptClass {
public:
    explicit ScriptClass(std::string_view name) {
        m_Type = {.name = std::string(name), .destroy = [](void* object) { delete static_cast<T*>(object); }};
        if constexpr (!std::is_void_v<Base>) {
            m_Type.base = &ScriptTypeOf<Base>();
            m_Type.toBase = [](void* object) -> void* { return static_cast<Base*>(static_cast<T*>(object)); };
        }
        binding::AddClass(m_Type, typeid(T));
        binding::AddFunction(
            &m_Type, "constructor", [](HSQUIRRELVM m) { return binding::Guard(m, Construct); }, 0);
        binding::AddFunction(
            &m_Type, "_cloned", [](HSQUIRRELVM m) { return binding::Guard(m, Clone); }, 1);
    }

    /// `Value` is the type as scripts see it.
    template <auto member, class Value = std::remove_cvref_t<decltype(std::declval<T&>().*member)>>
    ScriptClass& Variable(std::string_view name) {
        m_Type.variables.insert_or_assign(
            std::string(name),
            ScriptVariable{[](HSQUIRRELVM machine, const void* object) {
                               PushScriptValue(machine, static_cast<Value>(static_cast<const T*>(object)->*member));
                           },
                           [](HSQUIRRELVM machine, SQInteger index, void* object) {
                               static_cast<T*>(object)->*member = ReadScriptValue<Value>(machine, index);
                           }});
        return *this;
    }

    template <auto function>
    ScriptClass& Function(std::string_view name) {
        binding::Add<T, function>(&m_Type, name);
        return *this;
    }

private:
    static SQInteger Construct(HSQUIRRELVM machine) {
        binding::SetObject(machine, ScriptTypeOf<T>(), new T());
        return 0;
    }

    static SQInteger Clone(HSQUIRRELVM machine) {
        if constexpr (std::is_copy_constructible_v<T>) {
            binding::SetObject(machine, ScriptTypeOf<T>(), new T(ReadScriptValue<T>(machine, 2)));
            return 0;
        } else {
            throw ScriptError(ScriptTypeOf<T>().name + " can't be cloned");
        }
    }

    ScriptType& m_Type = ScriptTypeOf<T>();
};

template <auto function>
void BindScriptFunction(std::string_view name) {
    binding::Add<void, function>(nullptr, name);
}
