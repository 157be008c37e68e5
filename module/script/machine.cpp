// Calls into the machine. It lets functions call themselves without end, which would take all memory, and loops run for
// ever. Only a hook sees each call and each line, and all it can do is throw. What it leaves behind belongs to the
// thread that ran the call, and that is given up. All others are kept: to make one takes longer than most calls.

#include "script/machine.h"

#include "shell/log.h"

#include <csetjmp>
#include <csignal>
#include <vector>

namespace {

constexpr SQInteger kStackSize = 256;  // to begin with
constexpr int kDeepestCall = 5000;
constexpr int kMostCalls = 5'000'000;   // a last call in a function makes the machine no deeper
constexpr int kMostLines = 20'000'000;  // a loop that stands on one line isn't counted
constexpr int kDeepestNesting = 50;     // of scripts that call game code that calls scripts

int s_nNesting = 0;
int s_nCalls = 0;  // since the outermost one
int s_nLines = 0;
bool s_bGivenUp = false;

/// By nesting: who calls game code waits until it returns.
std::vector<HSQOBJECT> s_Threads;

struct EndlessCall {
    std::string file;
    SQInteger line;
    std::string function;
    const char* fault;
};

void OnEvent(HSQUIRRELVM thread, SQInteger event, const SQChar* file, SQInteger line, const SQChar* function) {
    const auto giveUp = [&](const char* fault) {
        throw EndlessCall{file ? file : "", line, function ? function : "a function", fault};
    };
    if (event == 'l' && ++s_nLines > kMostLines) giveUp("runs without end");
    if (event != 'c') return;
    SQStackInfos deepest;
    if (++s_nCalls > kMostCalls || SQ_SUCCEEDED(sq_stackinfos(thread, kDeepestCall, &deepest)))
        giveUp("calls itself without end");
}

thread_local sigjmp_buf* s_pWayOut = nullptr;  // of the compiler, while it runs

void LeaveCompiler(int) {
    if (s_pWayOut) siglongjmp(*s_pWayOut, 1);
}

HSQUIRRELVM GetThread(HSQUIRRELVM machine) {
    if (static_cast<std::size_t>(s_nNesting) == s_Threads.size()) {
        sq_setnativedebughook(sq_newthread(machine, kStackSize), OnEvent);
        sq_getstackobj(machine, -1, &s_Threads.emplace_back());
        sq_addref(machine, &s_Threads.back());
    }
    return s_Threads[static_cast<std::size_t>(s_nNesting)]._unVal.pThread;
}

/// And those of deeper calls, of which none runs.
void GiveUpThreads(HSQUIRRELVM machine, int nesting) {
    for (; s_Threads.size() > static_cast<std::size_t>(nesting); s_Threads.pop_back())
        sq_release(machine, &s_Threads.back());
}

}  // namespace

bool CallScriptClosure(HSQUIRRELVM machine, SQInteger arguments) {
    const SQInteger first = sq_gettop(machine) - arguments;
    const ScriptStack stack(machine);
    if (s_nNesting == kDeepestNesting) {
        PrintLog(PrintLevel::Error, "Scripts and game code call each other without end");
        return false;
    }
    if (s_nNesting == 0) s_nCalls = s_nLines = 0;
    const HSQUIRRELVM thread = GetThread(machine);
    for (SQInteger i = 0; i <= arguments; ++i) sq_move(thread, machine, first + i);

    bool isDone = false;
    ++s_nNesting;
    try {
        isDone = SQ_SUCCEEDED(sq_call(thread, arguments, SQFalse, SQTrue));
    } catch (const EndlessCall& call) {
        s_bGivenUp = true;
        PrintLog(PrintLevel::Error, "%s line %d: %s %s", call.file, call.line, call.function, call.fault);
    }
    --s_nNesting;
    if (sq_getvmstate(thread) == SQ_VMSTATE_IDLE)
        sq_settop(thread, 0);
    else
        GiveUpThreads(machine, s_nNesting);  // it was stopped, or the script has suspended itself
    return isDone;
}

bool CompileScript(HSQUIRRELVM machine, std::string_view text, const char* path) {
    struct sigaction ours {
    }, usual{};
    ours.sa_handler = LeaveCompiler;
    sigaction(SIGABRT, &ours, &usual);
    sigjmp_buf wayOut;
    volatile bool isDone = false;
    if (sigsetjmp(wayOut, 1) == 0) {
        s_pWayOut = &wayOut;
        isDone =
            SQ_SUCCEEDED(sq_compilebuffer(machine, text.data(), static_cast<SQInteger>(text.size()), path, SQTrue));
    } else {
        s_bGivenUp = true;
        PrintLog(PrintLevel::Error, "%s can't be compiled: something is assigned to a calculation, as in a - 2 = 3",
                 path);
    }
    s_pWayOut = nullptr;
    sigaction(SIGABRT, &usual, nullptr);
    return isDone;
}

void CloseScriptMachine(HSQUIRRELVM machine) {
    GiveUpThreads(machine, 0);
    static auto& unclosed = *new std::vector<HSQUIRRELVM>;  // calls without end still hold some of their objects
    if (std::exchange(s_bGivenUp, false))
        unclosed.push_back(machine);
    else
        sq_close(machine);
}
