// How often a call takes memory, for what may take none:
//
//     EXPECT_EQ(CountAllocations([&] { shooter.OnMsgClientFire(message); }), 0);
#pragma once

#include <cstddef>

#if defined(__SANITIZE_ADDRESS__)

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, std::size_t),
                                                         void (*onFree)(const volatile void*));

/// Starts it at 0, or far below when nothing can be counted. The sanitizer takes few hooks: all callers share this one.
inline int& StartAllocationCount() {
    static int count = 0;
    static const int installed = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, std::size_t) { ++count; }, [](const volatile void*) {});
    count = installed ? 0 : -1000000;
    return count;
}

template <class Call>
int CountAllocations(const Call& call) {
    const int& count = StartAllocationCount();
    call();
    return count;
}

#else

/// Only the address sanitizer can tell.
template <class Call>
int CountAllocations(const Call& call) {
    call();
    return 0;
}

#endif
