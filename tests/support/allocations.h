// How often a call takes memory, for what may take none:
//
//     EXPECT_EQ(CountAllocations([&] { shooter.OnMsgClientFire(message); }), 0);
//
// The address sanitizer counts. A program built without it counts nothing, and 0 bytes in use.
#pragma once

#include <cstddef>
#include <utility>

#if __has_feature(address_sanitizer)
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, std::size_t),
                                                         void (*onFree)(const volatile void*));
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#else
inline int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, std::size_t),
                                                     void (*)(const volatile void*)) {
    return 1;
}
inline std::size_t __sanitizer_get_current_allocated_bytes() { return 0; }
#endif

inline int g_nAllocations = 0;

/// What is in use. After the same work it is the same again, unless something was left behind.
inline std::size_t CountLiveBytes() { return __sanitizer_get_current_allocated_bytes(); }

/// One hook for all callers: the sanitizer has room for five.
inline const int g_nAllocationHook = __sanitizer_install_malloc_and_free_hooks(
    [](const volatile void*, std::size_t) { ++g_nAllocations; }, [](const volatile void*) {});

template <class Call>
int CountAllocations(const Call& call) {
    g_nAllocations = g_nAllocationHook ? 0 : -1000000;
    call();
    return g_nAllocations;
}

/// Without the engine's log of what the call sends.
template <class Engine, class Call>
int CountAllocations(Engine& engine, const Call& call) {
    const bool wasOn = std::exchange(engine.sent.isOn, false);
    const int count = CountAllocations(call);
    engine.sent.isOn = wasOn;
    return count;
}
