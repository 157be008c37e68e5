/*
 * Gives scripts logging, random draws and guarded ways to compile texts and files.
 * BindScriptFunctions hands them to the machine, which has to be open by then. The compiling ones
 * read their arguments from place 2 on, as place 1 holds what the caller works on. They answer 1
 * when the compiled function is on top of the stack, and RunFile relies on that to call it at
 * once.
 */
#include "script/functions.h"

#include "script/binding.h"
#include "shell/globals.h"
#include "shell/random.h"

#include <squirrel3/sqstdio.h>

#include <cstdlib>

namespace {

constexpr std::size_t kLongestWeightList = 259;

void Log(const std::string& text) { g_pServer->Print(PrintLevel::Information, text); }

int RandomBelow(int limit) { return limit != 0 ? Rand() % limit : 0; }

/// Draws a place in a list of weights, "3,1,1". Empty ones don't count, and a weight of 0 is taken for 1.
int PickWeighted(const std::string& list) {
    WeightedVector<int> places;
    const std::string weights = list.substr(0, kLongestWeightList);
    int place = 0;
    for (std::size_t at = 0; (at = weights.find_first_not_of(',', at)) != std::string::npos;) {
        // Places count only the entries found: in ",,5,x" the 5 is place 0, and x is place 1 with
        // weight 1, since strtol reads 0 from it.
        const auto weight = static_cast<int>(std::strtol(&weights[at], nullptr, 10));
        places.Add(weight != 0 ? weight : 1, place++);
        at = std::min(weights.find(',', at), weights.size());
    }
    return places.Pick();
}

// The machine's own functions that compile: in these, no text ends the process.

SQInteger CompileText(HSQUIRRELVM machine) {
    const SQChar *text = nullptr, *name = "unnamedbuffer";
    if (SQ_FAILED(sq_getstring(machine, 2, &text))) return SQ_ERROR;
    if (sq_gettop(machine) > 2 && SQ_FAILED(sq_getstring(machine, 3, &name))) return SQ_ERROR;
    // Only pointers are copied: the texts stay alive as arguments on the stack.
    return GuardCompiler(machine, name, [=, size = sq_getsize(machine, 2)] {
        return SQ_SUCCEEDED(sq_compilebuffer(machine, text, size, name, SQFalse)) ? 1 : SQ_ERROR;
    });
}

SQInteger CompileFile(HSQUIRRELVM machine) {
    const SQChar* path = nullptr;
    SQBool isPrinted = SQFalse;
    if (SQ_FAILED(sq_getstring(machine, 2, &path))) return SQ_ERROR;
    if (sq_gettop(machine) > 2) sq_getbool(machine, 3, &isPrinted);
    return GuardCompiler(machine, path,
                         [=] { return SQ_SUCCEEDED(sqstd_loadfile(machine, path, isPrinted)) ? 1 : SQ_ERROR; });
}

SQInteger RunFile(HSQUIRRELVM machine) {
    if (CompileFile(machine) != 1) return SQ_ERROR;
    sq_push(machine, 1);  // what the caller works on
    return SQ_SUCCEEDED(sq_call(machine, 1, SQTrue, SQTrue)) ? 1 : SQ_ERROR;
}

}  // namespace

void BindScriptFunctions() {
    BindScriptFunction<Log>("log");
    BindScriptFunction<RandomBelow>("RAND");
    BindScriptFunction<PickWeighted>("WRAND");
    // The machine's own libraries use these three names too, so they are bound after
    // RegisterLibraries, which would replace them otherwise.
    binding::AddFunction(nullptr, "compilestring", CompileText, 1);
    binding::AddFunction(nullptr, "loadfile", CompileFile, 1);
    binding::AddFunction(nullptr, "dofile", RunFile, 1);

    const HSQUIRRELVM machine = GetScriptMachine();
    const ScriptStack stack(machine);
    // Constants are resolved while a script is compiled, so VERSION has to be there before the
    // first one.
    sq_pushconsttable(machine);
    PushScriptValue(machine, "VERSION");
    PushScriptValue(machine, "1.0.0");
    sq_newslot(machine, -3, SQFalse);
}
