/*
 * Checks the counter itself: three blocks of 1000 bytes are counted, show up as live bytes, and
 * are gone once freed.
 */
#include "tests/support/allocations.h"

#include <gtest/gtest.h>

#include <new>

TEST(Allocations, AreCounted) {
    const std::size_t before = CountLiveBytes();
    void* taken[3] = {};
    EXPECT_EQ(CountAllocations([&] {
                  for (void*& one : taken) one = ::operator new(1000);
              }),
              3);
    EXPECT_EQ(CountLiveBytes(), before + 3000);
    for (void* one : taken) ::operator delete(one);
    EXPECT_EQ(CountLiveBytes(), before);
}
