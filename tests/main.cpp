#include <gtest/gtest.h>
#include <cstdio>
#include <ctime>

/// The module seeds its random numbers with the time of day. Here it stands still: the same match comes again.
extern "C" std::time_t time(std::time_t* out) {
    constexpr std::time_t kSeconds = 1800000000;
    if (out) *out = kSeconds;
    return kSeconds;
}

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    const int result = RUN_ALL_TESTS();
    if (testing::UnitTest::GetInstance()->test_to_run_count() > 0) return result;
    std::fprintf(stderr, "No test fits \"%s\". Names are like Door.Opens: *Door* finds all with that word.\n",
                 testing::GTEST_FLAG(filter).c_str());
    return 1;
}
