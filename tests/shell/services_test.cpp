/*
 * Pins down the small services that the rest of the code builds on: number conversion, rotations,
 * random draws, the memory pool, timers, log formatting, text helpers and room info. The tests are
 * independent of each other and need no engine. Those that touch global state, such as the random
 * seed or the room info, set it themselves before they look at a result.
 */
#include "shell/log_messages.h"
#include "shell/math.h"
#include "shell/memory_pool.h"
#include "shell/numbers.h"
#include "shell/pace.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/timers.h"
#include "shell/utils.h"

#include <gtest/gtest.h>
#include <cmath>
#include <limits>

namespace {

// Compares whole vectors by their distance, so one tolerance covers all three axes.
void ExpectNear(const LTVector& expected, const LTVector& actual) {
    EXPECT_NEAR(VectorDistance(expected, actual), 0, 1e-5) << actual.x << ' ' << actual.y << ' ' << actual.z;
}

TEST(Numbers, FloatsAreCutTowardZeroAndWhatDoesNotFitHasOneAnswer) {
    constexpr std::int32_t kNoNumber = std::numeric_limits<std::int32_t>::min();
    EXPECT_EQ(TruncateToInt32(-2.9), -2);
    // 0.7f is slightly less than 0.7, so the product is about 69.999999 and loses its fraction.
    EXPECT_EQ(TruncateToInt32(0.7f * 100.0), 69);
    EXPECT_EQ(TruncateToInt32(2147483647.9), 2147483647);
    EXPECT_EQ(TruncateToInt32(2147483648.0), kNoNumber);
    EXPECT_EQ(TruncateToInt32(-1e30), kNoNumber);
    EXPECT_EQ(TruncateToInt32(std::nan("")), kNoNumber);
    // -1.5 is cut to -1, whose low byte is 255. The answer for numbers that don't fit is
    // 0x80000000, whose low byte is 0.
    EXPECT_EQ(TruncateToUInt8(-1.5), 255);
    EXPECT_EQ(TruncateToUInt8(1e30), 0);
}

TEST(Math, AxesEulerAnglesAndMatricesAgreeOnARotation) {
    const EulerAngles angles{0.3f, -2.0f, 0.5f};
    const LTRotation rotation = RotationFromEuler(angles);
    const Matrix4 matrix = QuaternionToMatrix(rotation);
    ExpectNear(GetRotationRight(rotation), TransformPoint(matrix, {1, 0, 0}));
    ExpectNear(QuaternionUpVector(rotation), TransformPoint(matrix, {0, 1, 0}));
    ExpectNear(GetRotationForward(rotation), TransformPoint(matrix, {0, 0, 1}));
    // Forward is (sin yaw * cos pitch, -sin pitch, cos yaw * cos pitch), here with yaw -2. Roll
    // turns about this axis and so doesn't appear.
    ExpectNear({-std::sin(2.0f) * std::cos(0.3f), -std::sin(0.3f), std::cos(2.0f) * std::cos(0.3f)},
               GetRotationForward(rotation));

    const EulerAngles back = QuaternionToEuler(rotation);
    ExpectNear({angles.pitch, angles.yaw, angles.roll}, {back.pitch, back.yaw, back.roll});
    const LTRotation same = MakeRotationFromForwardUp(GetRotationForward(rotation), QuaternionUpVector(rotation));
    // Negating x, y and z inverts a unit quaternion. Turning back by the one and forth by the
    // other restores the vector only if both are the same rotation, whatever the signs of their
    // components.
    ExpectNear({1, 2, 3},
               RotateVector(same, RotateVector({-rotation.x, -rotation.y, -rotation.z, rotation.w}, {1, 2, 3})));
}

// With w at 0 the matrix has a diagonal sum of -1, so a conversion that divides by w has nothing
// to divide by. The sign of y is free, because q and -q are the same rotation.
TEST(Math, AHalfTurnHasAMatrixToo) {
    const LTRotation half = MatrixToQuaternion(QuaternionToMatrix({0, 1, 0, 0}));
    EXPECT_NEAR(std::abs(half.y), 1, 1e-6);
    EXPECT_NEAR(half.w, 0, 1e-6);
}

TEST(Random, IntegersReachBothEndsAndBadRangesAreHarmless) {
    SeedRandom(5);
    int lowest = 100, highest = -100;
    for (int i = 0; i < 1000; ++i) {
        const int draw = GetRandomInt(-2, 3);
        lowest = std::min(lowest, draw);
        highest = std::max(highest, draw);
    }
    EXPECT_EQ(lowest, -2);
    EXPECT_EQ(highest, 3);
    EXPECT_EQ(GetRandomUpTo(0), 0);
    // The bounds are the wrong way round; the draw must still return, and not below the smaller
    // one.
    for (int i = 0; i < 20; ++i) EXPECT_GE(GetRandomInt(3, 2), 2);
}

TEST(Random, ProbabilityTablesAreSetOnceAndPickInProportion) {
    SeedRandom(1);
    ProbabilityTables tables;
    tables.SetTable(7, std::array{10.0, 20.0, 30.0, 40.0}, 3);
    // The second table for the same key is ignored. Otherwise each pick would be index 0 and the
    // limit 9.
    tables.SetTable(7, std::array{100.0, 0.0, 0.0, 0.0}, 9);
    std::array<int, 4> picked{};
    for (int i = 0; i < 10000; ++i)
        if (const int index = tables.Pick(7); index >= 0) ++picked[index];
    // The weights 10 to 40 add up to 100, so 10000 picks give about 1000, 2000, 3000 and 4000.
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(picked[i], 1000 * (i + 1), 200);
    EXPECT_EQ(tables.GetLimit(7), 3);
    EXPECT_EQ(tables.Pick(8), -1);
}

TEST(MemoryPool, GrowsWhenItIsEmptyAndIgnoresASecondRelease) {
    MemoryPool<int> pool;
    ASSERT_TRUE(pool.Init(2, 2));
    int* const first = pool.Allocate();
    int* const second = pool.Allocate();
    EXPECT_EQ(pool.GetTotal(), 2u);
    // The third item finds the pool empty and makes it grow by 2 * 2, from 2 to 6.
    pool.Allocate();
    EXPECT_EQ(pool.GetTotal(), 6u);

    EXPECT_TRUE(pool.Release(second));
    EXPECT_FALSE(pool.Release(second));
    EXPECT_TRUE(pool.Release(first));
    // Of 6 items one is still out; the refused second release must not be counted.
    EXPECT_EQ(pool.GetFree(), 5u);
    // The item released last is handed out first.
    EXPECT_EQ(pool.Allocate(), first);
}

TEST(MemoryPool, GrowsByStepsThatItsFactorMultiplies) {
    MemoryPool<int> pool;
    ASSERT_TRUE(pool.Init(0, 3));
    // The first growth adds 3, which lasts for three items; the fourth adds 3 * 3, which makes 12.
    for (const std::uint32_t total : {3, 3, 3, 12}) {
        EXPECT_NE(pool.Allocate(), nullptr);
        EXPECT_EQ(pool.GetTotal(), total);
    }
    MemoryPool<int> fixed;
    // A factor of 0 forbids growth, so the pool runs dry after its one item.
    ASSERT_TRUE(fixed.Init(1, 0));
    EXPECT_NE(fixed.Allocate(), nullptr);
    EXPECT_EQ(fixed.Allocate(), nullptr);
}

TEST(Timers, RunFromZeroToOneAndOnlyOnceStarted) {
    TimeController timer;
    timer.Update(5000);
    EXPECT_FALSE(timer.m_bDone);

    timer.m_nStart = 1000;
    timer.m_nDuration = 400;
    // Subtracting the start from 999 in unsigned numbers would give a huge elapsed time, not -1.
    timer.Update(999);
    EXPECT_FALSE(timer.m_bDone) << "that time was read before the start";
    EXPECT_EQ(timer.m_fValue, 0);
    timer.Update(1100);
    EXPECT_FLOAT_EQ(timer.m_fValue, 0.25f);
    EXPECT_FALSE(timer.m_bDone);
    timer.Update(1400);
    EXPECT_FLOAT_EQ(timer.m_fValue, 1);
    EXPECT_TRUE(timer.m_bDone);

    // 0xFFFFFF00 + 0x200 wraps to 0x100, and the reading below is already greater than that.
    timer = {.m_nStart = 0xFFFFFF00, .m_nDuration = 0x200};
    timer.Update(0xFFFFFF80);
    EXPECT_TRUE(timer.m_bDone) << "its end lies behind the wrap";

    // This end is 0xFFFFFFFF, the last value before the wrap. The first reading is 0x100 of 0x1FF,
    // just over one half.
    timer = {.m_nStart = 0xFFFFFE00, .m_nDuration = 0x1FF};
    timer.Update(0xFFFFFF00);
    EXPECT_NEAR(timer.m_fValue, 0.5f, 0.01f);
    timer.Update(0);
    EXPECT_FALSE(timer.m_bDone);
    timer.Update(1);
    EXPECT_TRUE(timer.m_bDone) << "not after another round of the clock";
}

TEST(Timers, APaceStopsAtTheLongestTime) {
    constexpr int kLongest = std::numeric_limits<int>::max();
    Pace pace;
    // Two of the longest times add up to more than an int can hold.
    for (const std::uint32_t now : {0u, 1u}) EXPECT_TRUE(pace.Take(now, kLongest, kLongest));
    EXPECT_FALSE(pace.Take(2, kLongest, kSlowLine));
}

TEST(Log, ValuesOfAnyKindFitAnyPlace) {
    EXPECT_EQ(FormatLogText("%s is %03d, %.2f %%", {"Ann", std::int64_t{7}, 1.5}), "Ann is 007, 1.50 %");
    EXPECT_EQ(FormatLogText("%f %.0f %7.2f", {-0.5, 1e70, 1.5}), FormatString("%f %.0f %7.2f", -0.5, 1e70, 1.5));
    // The value decides how it is written, not the letter: %d takes a text and %s a number. A
    // place without a value and a lone % at the end leave nothing.
    EXPECT_EQ(FormatLogText("%d %s %d|%", {"text", 2.5}), "text 2.5 |");
    EXPECT_EQ(FormatLogText("%I64d of %lld", {std::int64_t{1} << 40, std::int64_t{2}}), "1099511627776 of 2");
    // Numbers without a text give an empty string and not null, so the result can be used as a
    // format.
    EXPECT_STREQ(GetLogMsgFormat(99), "");
    EXPECT_STREQ(GetLogMsgFormat(149), "CLTServerShell::OnServerTerm()");
    EXPECT_STREQ(GetLogMsgFormat(192), "");
}

TEST(Utils, LongTextsAreCutAndNamesHashWhateverTheirCase) {
    EXPECT_EQ(FormatString("%s", std::string(600, 'x').c_str()).size(), 511u);
    HashedName lower{.m_Text = "ab"}, upper{.m_Text = "AB"};
    lower.ComputeHash();
    upper.ComputeHash();
    // 2081 is 65 * 31 + 66, from the codes of 'A' and 'B'.
    EXPECT_EQ(lower.m_nHash, 2081u);
    EXPECT_EQ(upper.m_nHash, 2081u);
}

TEST(Utils, ChecksumsColoursAndTeams) {
    const std::string digits = "123456789";
    EXPECT_EQ(UpdateCrc16(0, std::as_bytes(std::span(digits))), 0xFEE8);
    EXPECT_EQ(PackRGB565({255, 255, 255}), 0xFFFF);
    // Five and six bits are shifted up without filling the low bits: 31 * 8 is 248 and 63 * 4 is
    // 252. White doesn't come back as 255.
    EXPECT_EQ(UnpackRGB565(0xFFFF), (LTVector{248, 252, 248}));
    // A carriage return isn't trimmed and stops the cut at the end. A text of nothing but spaces
    // stays as it is.
    EXPECT_EQ(Trim(" \ta b\r\n "), "a b\r");
    EXPECT_EQ(Trim("  "), "  ");
    EXPECT_EQ(GetTeamOfSlot(4, 7), 0);
    EXPECT_EQ(GetTeamOfSlot(4, 8), 1);
    EXPECT_EQ(GetTeamOfSlot(2, 9), 9);
}

TEST(RoomInfo, StagesHaveADifficultyWithinTheirGroup) {
    const auto difficulty = [](int stage) {
        GetRoomInfo()->nStage = stage;
        return std::pair(GetDifficultyInGroupOf3(), GetDifficultyInGroupOf5());
    };
    EXPECT_EQ(difficulty(2), std::pair(2, 2));
    // 20 leaves 2 when divided by 3, while 25 comes back unchanged. In groups of five, 25 is the
    // last of its group and 26 the first of the next.
    EXPECT_EQ(difficulty(20).first, 2);
    EXPECT_EQ(difficulty(25), std::pair(25, 4));
    EXPECT_EQ(difficulty(26).second, 0);
    // The room info is global, so it is cleared for the tests that follow.
    SetRoomInfo({});
}

}  // namespace
