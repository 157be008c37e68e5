#include <gtest/gtest.h>
#include <cstdio>

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    const int result = RUN_ALL_TESTS();
    if (testing::UnitTest::GetInstance()->test_to_run_count() > 0) return result;
    std::fprintf(stderr, "No test fits \"%s\". Names are like Door.Opens: *Door* finds all with that word.\n",
                 testing::GTEST_FLAG(filter).c_str());
    return 1;
}
