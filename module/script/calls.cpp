// Values and functions of scripts, by name.

#include "script/binding.h"
#include "script/functions.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"

#include <cstdio>
#include <optional>
#include <set>

namespace {

std::set<std::string, std::less<>> s_MissingNames;  ///< those that the log has named

bool IsNewlyMissing(std::string_view name) {
    return !s_MissingNames.contains(name) && s_MissingNames.emplace(name).second;
}

/// The log names it once: the output of the process has no line ends, and gets it at every call.
void Complain(const char* about, std::string_view name) {
    std::printf("ERROR * %s: %.*s", about, static_cast<int>(name.size()), name.data());
    if (IsNewlyMissing(name)) PrintLog(PrintLevel::Error, "The scripts lack %s", name);
}

/// Puts what the table or class on top of the stack has under that name there as well. False for a null, too.
bool PushMember(HSQUIRRELVM machine, std::string_view name) {
    PushScriptValue(machine, name);
    return SQ_SUCCEEDED(sq_get(machine, -2)) && sq_gettype(machine, -1) != OT_NULL;
}

bool PushGlobal(HSQUIRRELVM machine, std::string_view name) {
    sq_pushroottable(machine);
    if (PushMember(machine, name)) return true;
    Complain("Unkonwn Class", name);
    return false;
}

/// Of another kind than `out`: as if there were none.
template <class T>
bool ReadTop(HSQUIRRELVM machine, T& out) {
    try {
        out = ReadScriptValue<T>(machine, -1);
        return true;
    } catch (const ScriptError&) {
        return false;
    }
}

template <class T>
bool GetGlobal(std::string_view name, T& out) {
    const HSQUIRRELVM machine = GetScriptMachine();
    if (!machine) return false;
    const ScriptStack stack(machine);
    return PushGlobal(machine, name) && ReadTop(machine, out);
}

template <class T>
bool GetClassMember(std::string_view scriptClass, std::string_view key, T& out) {
    const HSQUIRRELVM machine = GetScriptMachine();
    if (!machine) return false;
    const ScriptStack stack(machine);
    return PushGlobal(machine, scriptClass) && PushMember(machine, key) && ReadTop(machine, out);
}

/// Puts the table or class of a function on the stack, and the function on top of it. False when there is no such
/// function, which is told.
bool PushFunction(HSQUIRRELVM machine, std::string_view scriptClass, std::string_view function) {
    if (scriptClass.empty())
        sq_pushroottable(machine);
    else if (!PushGlobal(machine, scriptClass))
        return false;
    if (PushMember(machine, function)) return true;
    Complain(scriptClass.empty() ? "Unknown Function" : "Unknown Member Function", function);
    return false;
}

/// Objects are pushed first and stay on the stack during the call, so that the script's hold on them can be ended.
class Objects {
public:
    Objects(HSQUIRRELVM machine, std::initializer_list<ScriptArgument> arguments)
        : m_Machine(machine), m_nFirst(sq_gettop(machine) + 1) {
        for (const ScriptArgument& argument : arguments) {
            const auto* const object = std::get_if<ScriptObject>(&argument);
            if (!object) continue;
            const ScriptType* const type = FindScriptType(object->type);
            if (!type) throw ScriptError(std::string("Scripts don't know the class ") + object->type.name());
            PushScriptObject(machine, *type, object->object, false);
        }
        m_nEnd = sq_gettop(machine) + 1;
    }
    ~Objects() {
        for (SQInteger i = m_nFirst; i < m_nEnd; ++i) ForgetScriptObject(m_Machine, i);
    }
    Objects(const Objects&) = delete;
    Objects& operator=(const Objects&) = delete;

    SQInteger GetFirst() const { return m_nFirst; }

private:
    HSQUIRRELVM m_Machine;
    SQInteger m_nFirst;
    SQInteger m_nEnd;
};

void PushArguments(HSQUIRRELVM machine, std::initializer_list<ScriptArgument> arguments, SQInteger object) {
    for (const ScriptArgument& argument : arguments) {
        std::visit(
            [&]<class T>(const T& value) {
                if constexpr (std::same_as<T, ScriptObject>)
                    sq_push(machine, object++);
                else
                    PushScriptValue(machine, value);
            },
            argument);
    }
}

/// Of the table or class on top of the stack. The one that is missing isn't complained of.
template <class T>
bool ReadIfThere(HSQUIRRELVM machine, std::string_view name, T& out) {
    const ScriptStack stack(machine);
    return PushMember(machine, name) && ReadTop(machine, out);
}

/// An empty class: names of their own.
void ReadValues(std::string_view scriptClass, std::span<const ScriptValue> values) {
    const HSQUIRRELVM machine = GetScriptMachine();
    std::optional<ScriptStack> stack;
    if (machine) {
        stack.emplace(machine);
        sq_pushroottable(machine);
    }
    const bool hasOwner = machine && (scriptClass.empty() || PushMember(machine, scriptClass));
    std::string missing;
    for (const auto& [name, out, usual, unit] : values) {
        const bool isThere = std::visit(
            [&, unit = unit, usual = usual](auto* target) {
                using T = std::remove_pointer_t<decltype(target)>;
                T value{};
                const bool isRead = hasOwner && ReadIfThere(machine, name, value);
                if (!isRead && !usual) return false;
                if (!isRead) value = static_cast<T>(*usual);
                if constexpr (std::is_floating_point_v<T>) value *= static_cast<T>(unit);
                *target = value;
                return isRead;
            },
            out);
        if (isThere) continue;
        const std::string fullName = scriptClass.empty() ? name : std::string(scriptClass) + "." + name;
        if (IsNewlyMissing(fullName)) missing += (missing.empty() ? "" : ", ") + fullName;
    }
    if (!missing.empty()) PrintLog(PrintLevel::Error, "The scripts lack %s", missing);
}

}  // namespace

bool HasScriptValue(std::string_view name) {
    const HSQUIRRELVM machine = GetScriptMachine();
    if (!machine) return false;
    const ScriptStack stack(machine);
    sq_pushroottable(machine);
    return PushMember(machine, name);
}

bool GetScriptInt(std::string_view name, std::int32_t& out) { return GetGlobal(name, out); }
bool GetScriptFloat(std::string_view name, float& out) { return GetGlobal(name, out); }
bool GetScriptString(std::string_view name, std::string& out) { return GetGlobal(name, out); }

void ReadScriptValues(std::span<const ScriptValue> values) { ReadValues({}, values); }

void ReadScriptClassValues(std::string_view scriptClass, std::span<const ScriptValue> values) {
    ReadValues(scriptClass, values);
}

bool GetScriptClassInt(std::string_view scriptClass, std::string_view key, int& out) {
    return GetClassMember(scriptClass, key, out);
}
bool GetScriptClassFloat(std::string_view scriptClass, std::string_view key, float& out) {
    return GetClassMember(scriptClass, key, out);
}
bool GetScriptClassString(std::string_view scriptClass, std::string_view key, std::string& out) {
    return GetClassMember(scriptClass, key, out);
}

void CallScript(std::string_view scriptClass, std::string_view function,
                std::initializer_list<ScriptArgument> arguments) {
    const HSQUIRRELVM machine = GetScriptMachine();
    if (!machine) return;
    const ScriptStack stack(machine);
    if (!PushFunction(machine, scriptClass, function)) return;
    const SQInteger place = sq_gettop(machine);
    if (const SQObjectType type = sq_gettype(machine, place); type != OT_CLOSURE && type != OT_NATIVECLOSURE) {
        PrintLog(PrintLevel::Error, "%s is no function", function);
        return;
    }
    try {
        const Objects objects(machine, arguments);
        sq_push(machine, place);
        sq_push(machine, place - 1);
        PushArguments(machine, arguments, objects.GetFirst());
        CallScriptClosure(machine, static_cast<SQInteger>(arguments.size()) + 1);  // prints errors inside the function
    } catch (const ScriptError& error) {
        PrintLog(PrintLevel::Error, "%s : %s", function, error.what());
    }
}

void ForgetMissingScriptNames() { s_MissingNames.clear(); }
