// Calls into the machine. It lets functions call themselves without end, loops run for ever, and both take all memory.
// Only a hook sees each call and each line, and all it can do is throw; so do the functions that get it memory. What
// they leave behind belongs to the thread that ran the call, and that is given up. All others are kept: to make one
// takes longer than most calls.

#include "script/machine.h"

#include "shell/log.h"

#include <array>
#include <bit>
#include <csetjmp>
#include <csignal>
#include <cstdlib>
#include <vector>

namespace {

constexpr SQInteger kStackSize = 256;  // to begin with
constexpr int kDeepestCall = 5000;
constexpr int kMostCalls = 5'000'000;           // a last call in a function makes the machine no deeper
constexpr int kMostNativeCalls = 1'000'000;     // each may make game code keep something
constexpr int kMostLines = 20'000'000;          // a loop that stands on one line isn't counted
constexpr int kDeepestNesting = 50;             // of scripts that call game code that calls scripts
constexpr SQInteger kMostMemory = 256'000'000;  // of all scripts

int s_nNesting = 0;
int s_nCalls = 0;  // since the outermost one
int s_nLines = 0;
int s_nNativeCalls = 0;
bool s_bGivenUp = false;
SQInteger s_nMemory = 0;

/// By nesting: who calls game code waits until it returns.
std::vector<HSQOBJECT> s_Threads;

struct EndlessCall {
    std::string file;
    SQInteger line;
    std::string function;
    const char* fault;
};

[[noreturn]] void GiveUp(const SQChar* file, SQInteger line, const SQChar* function, const char* fault) {
    throw EndlessCall{file ? file : "", line, function ? function : "a function", fault};
}

/// Where the thread just is.
[[noreturn]] void GiveUp(HSQUIRRELVM thread, const char* fault) {
    SQStackInfos place{};
    for (SQInteger level = 0; SQ_SUCCEEDED(sq_stackinfos(thread, level, &place)) && place.line < 0;) ++level;
    GiveUp(place.source, place.line, place.funcname, fault);
}

void OnEvent(HSQUIRRELVM thread, SQInteger event, const SQChar* file, SQInteger line, const SQChar* function) {
    if (event == 'l' && ++s_nLines > kMostLines) GiveUp(file, line, function, "runs without end");
    if (event != 'c') return;
    SQStackInfos deepest;
    if (++s_nCalls > kMostCalls || SQ_SUCCEEDED(sq_stackinfos(thread, kDeepestCall, &deepest)))
        GiveUp(file, line, function, "calls itself without end");
}

/// What array(-1) asks for is too much as well.
void TakeMemory(SQUnsignedInteger more, SQInteger limit = kMostMemory) {
    if (s_nNesting > 0 && more > static_cast<SQUnsignedInteger>(std::max<SQInteger>(limit - s_nMemory, 0)))
        GiveUp(s_Threads[static_cast<std::size_t>(s_nNesting) - 1]._unVal.pThread, "needs too much memory");
    s_nMemory += static_cast<SQInteger>(more);
}

/// The machine's table of all texts is broken for good when it can't grow. What it asks for then is known by its size.
bool IsTextTable(SQUnsignedInteger size) { return size >= 1024 && std::has_single_bit(size); }

thread_local sigjmp_buf* s_pWayOut = nullptr;  // of the compiler, while it runs
volatile std::sig_atomic_t s_nSignal = 0;      // why it was left

/// While the compiler runs, what would end the process leaves it: a check of its own that fails, and a text with so
/// many brackets in each other that no stack is left.
class CompilerGuard {
public:
    explicit CompilerGuard(sigjmp_buf& wayOut) {
        static std::array<std::byte, 65536> ownStack;
        const stack_t stack{.ss_sp = ownStack.data(), .ss_flags = 0, .ss_size = ownStack.size()};
        sigaltstack(&stack, &m_UsualStack);
        struct sigaction ours {};
        ours.sa_handler = Leave;
        ours.sa_flags = SA_ONSTACK;
        sigaction(SIGABRT, &ours, &s_UsualAbort);
        sigaction(SIGSEGV, &ours, &s_UsualFault);
        s_pWayOut = &wayOut;
    }
    ~CompilerGuard() {
        s_pWayOut = nullptr;
        Restore();
        sigaltstack(&m_UsualStack, nullptr);
    }
    CompilerGuard(const CompilerGuard&) = delete;
    CompilerGuard& operator=(const CompilerGuard&) = delete;

private:
    static void Leave(int signal) {
        s_nSignal = signal;
        if (s_pWayOut) siglongjmp(*s_pWayOut, 1);
        Restore();  // another thread's fault, which comes again
    }
    static void Restore() {
        sigaction(SIGABRT, &s_UsualAbort, nullptr);
        sigaction(SIGSEGV, &s_UsualFault, nullptr);
    }

    static inline struct sigaction s_UsualAbort {
    }, s_UsualFault{};
    stack_t m_UsualStack{};
};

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
    if (s_nNesting == 0) s_nCalls = s_nLines = s_nNativeCalls = 0;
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

void CountNativeCall(HSQUIRRELVM thread) {
    if (s_nNesting > 0 && ++s_nNativeCalls > kMostNativeCalls) GiveUp(thread, "runs without end");
}

SQRESULT GuardCompiler(HSQUIRRELVM machine, const char* path, const std::function<SQRESULT()>& compile) {
    sigjmp_buf wayOut;
    const CompilerGuard guard(wayOut);
    if (sigsetjmp(wayOut, 1) == 0) return compile();
    s_bGivenUp = true;
    const std::string error = std::string(path) + " can't be compiled: " +
                              (s_nSignal == SIGABRT ? "something is assigned to a calculation, as in a - 2 = 3"
                                                    : "there are too many brackets in each other");
    PrintLog(PrintLevel::Error, "%s", error);
    return sq_throwerror(machine, error.c_str());
}

bool CompileScript(HSQUIRRELVM machine, std::string_view text, const char* path) {
    return SQ_SUCCEEDED(GuardCompiler(machine, path, [&] {
        return sq_compilebuffer(machine, text.data(), static_cast<SQInteger>(text.size()), path, SQTrue);
    }));
}

void CloseScriptMachine(HSQUIRRELVM machine) {
    GiveUpThreads(machine, 0);
    static auto& unclosed = *new std::vector<HSQUIRRELVM>;  // calls without end still hold some of their objects
    if (!std::exchange(s_bGivenUp, false)) return sq_close(machine);
    unclosed.push_back(machine);
    s_nMemory = 0;  // the next one has as much as ever
}

// The machine's memory. These stand in for its own functions, which don't notice when there is none left.

void* sq_vm_malloc(SQUnsignedInteger size) {
    TakeMemory(size, IsTextTable(size) ? 2 * kMostMemory : kMostMemory);
    return std::malloc(size);
}

void* sq_vm_realloc(void* memory, SQUnsignedInteger oldSize, SQUnsignedInteger size) {
    if (size > oldSize)
        TakeMemory(size - oldSize);
    else
        s_nMemory -= static_cast<SQInteger>(oldSize - size);
    return std::realloc(memory, size);
}

void sq_vm_free(void* memory, SQUnsignedInteger size) {
    s_nMemory -= static_cast<SQInteger>(size);
    std::free(memory);
}
