// What a test takes from outside, and what it costs.
#pragma once

#include <cstdlib>
#include <ctime>

/// HOSTILE_MESSAGES=500000 ./test '*HostileClients*'
inline int Setting(const char* name, int usual) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

/// Of this thread: other programs on the machine don't count.
inline double CpuSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
