// The one script machine, for those in this folder who work with it directly.
#pragma once

#include <squirrel3/squirrel.h>

/// Null while there is none.
HSQUIRRELVM GetScriptMachine();

/// Like sq_call. Errors have been printed with file and line; calls and loops without end are some.
bool CallScriptClosure(HSQUIRRELVM machine, SQInteger arguments);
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
