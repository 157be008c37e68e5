// Calls into the machine. It lets functions call themselves without end, loops run for ever, and both take all memory.
// Only a hook sees each call and each line, and all it can do is throw; so do the functions that get it memory. What
// they leave behind belongs to the thread that ran the call, and that is given up. All others are kept: to make one
// takes longer than most calls.

#include "script/machine.h"

#include "shell/log.h"

#include <dlfcn.h>
#include <ucontext.h>
#include <unistd.h>
#include <array>
#include <csetjmp>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <vector>

namespace {

constexpr SQInteger kStackSize = 256;  // to begin with
constexpr int kDeepestCall = 5000;
constexpr int kMostCalls = 5'000'000;           // a last call in a function makes the machine no deeper
constexpr int kMostNativeCalls = 1'000'000;     // each may make game code keep something
constexpr int kMostLines = 20'000'000;          // a loop that stands on one line has none
constexpr std::time_t kLongestCall = 5;         // seconds of the processor, for such loops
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
void TakeMemory(SQUnsignedInteger more) {
    if (s_nNesting > 0 && more > static_cast<SQUnsignedInteger>(std::max<SQInteger>(kMostMemory - s_nMemory, 0)))
        GiveUp(s_Threads[static_cast<std::size_t>(s_nNesting) - 1]._unVal.pThread, "needs too much memory");
    s_nMemory += static_cast<SQInteger>(more);
}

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

/// Ends a loop that no hook sees. Whenever the thread has worked for so long, a look tells whether it is still in the
/// same call. If so, more follow until it is in the machine's loop over instructions itself: that can be left as from a
/// hook.
class CallWatch {
public:
    /// For each outermost call.
    static void Begin() {
        ++s_nCall;
        if (s_bRuns) return;
        s_bRuns = true;
        struct sigaction action {};
        action.sa_sigaction = Look;
        action.sa_flags = SA_SIGINFO | SA_RESTART | SA_NODEFER;
        sigaction(SIGVTALRM, &action, nullptr);
        sigevent event{};
        event.sigev_notify = SIGEV_THREAD_ID;
        event.sigev_signo = SIGVTALRM;
        event._sigev_un._tid = gettid();
        if (timer_create(CLOCK_THREAD_CPUTIME_ID, &event, &s_Timer) == 0) Wait();
    }

private:
    static void Wait() {
        constexpr long kAgain = 1'000'000;  // nanoseconds
        s_nSeenCall = s_nCall;
        const itimerspec time{.it_interval = {0, kAgain}, .it_value = {kLongestCall, 0}};
        timer_settime(s_Timer, 0, &time, nullptr);
    }

    static void Look(int, siginfo_t*, void* context) {
        if (s_nNesting == 0 || s_nCall != s_nSeenCall) return Wait();
        const auto place = static_cast<const ucontext_t*>(context)->uc_mcontext.gregs[REG_RIP];
        Dl_info info{};
        if (dladdr(reinterpret_cast<void*>(place), &info) == 0 || !info.dli_sname) return;
        if (!std::string_view(info.dli_sname).starts_with("_ZN4SQVM7Execute")) return;
        Wait();
        GiveUp(s_Threads[static_cast<std::size_t>(s_nNesting) - 1]._unVal.pThread, "runs without end");
    }

    static inline timer_t s_Timer{};
    static inline bool s_bRuns = false;
    static inline std::uint32_t s_nCall = 0, s_nSeenCall = 0;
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
    if (s_nNesting == 0) {
        CallWatch::Begin();
        s_nCalls = s_nLines = s_nNativeCalls = 0;
    }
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
    if (++s_nNativeCalls > kMostNativeCalls) GiveUp(thread, "runs without end");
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
    if (std::exchange(s_bGivenUp, false))
        unclosed.push_back(machine);
    else
        sq_close(machine);
}

// The machine's memory. These stand in for its own functions, which don't notice when there is none left.

void* sq_vm_malloc(SQUnsignedInteger size) {
    TakeMemory(size);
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
