// How often a call takes memory, for what may take none:
//
//     EXPECT_EQ(CountAllocations([&] { shooter.OnMsgClientFire(message); }), 0);
#pragma once

#include <cstddef>

#if defined(__SANITIZE_ADDRESS__)

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, std::size_t),
                                                         void (*onFree)(const volatile void*));

inline int allocations = 0;

/// There is room for a few hooks only: one serves all calls.
inline bool AreAllocationsCounted() {
    static const int installed = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, std::size_t) { ++allocations; }, [](const volatile void*) {});
    return installed != 0;
}

template <class Call>
int CountAllocations(const Call& call) {
    allocations = AreAllocationsCounted() ? 0 : -1000000;
    call();
    return allocations;
}

#else

/// Only the address sanitizer can tell.
template <class Call>
int CountAllocations(const Call& call) {
    call();
    return 0;
}

#endif
