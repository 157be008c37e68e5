// The one script machine, for those in this folder who work with it directly.
#pragma once

#include <squirrel3/squirrel.h>

#include <functional>
#include <string_view>

/// Null while there is none.
HSQUIRRELVM GetScriptMachine();

/// Over some errors the compiler would end the process: it is left then, which is an error as others are.
SQRESULT GuardCompiler(HSQUIRRELVM machine, const char* path, const std::function<SQRESULT()>& compile);
/// Leaves the compiled script on the stack. Errors have been printed.
bool CompileScript(HSQUIRRELVM machine, std::string_view text, const char* path);

/// Like sq_call. Errors have been printed with file and line; calls and loops without end are some, and so is too much
/// memory.
bool CallScriptClosure(HSQUIRRELVM machine, SQInteger arguments);
/// For each call of the module by a script. It doesn't return when they have no end.
void CountNativeCall(HSQUIRRELVM thread);
void CloseScriptMachine(HSQUIRRELVM machine);

/// Makes room on the machine's stack, and leaves it as it was found.
class ScriptStack {
public:
    explicit ScriptStack(HSQUIRRELVM machine) : m_Machine(machine), m_nTop(sq_gettop(machine)) {
        constexpr SQInteger kRoom = 32;
        sq_reservestack(machine, kRoom);
    }
    ~ScriptStack() { sq_settop(m_Machine, m_nTop); }
    ScriptStack(const ScriptStack&) = delete;
    ScriptStack& operator=(const ScriptStack&) = delete;

private:
    HSQUIRRELVM m_Machine;
    SQInteger m_nTop;
};
