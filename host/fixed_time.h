// The module seeds its random numbers with the time. In a program whose main file includes this, the time begins with the
// program, so that the same options give the same match again.
#pragma once

#include <ctime>

extern "C" std::time_t time(std::time_t* out) {
    constexpr std::time_t kStart = 1800000000;
    if (out) *out = kStart;
    return kStart;
}
