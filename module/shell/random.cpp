/*
 * Draws from a shared Mersenne Twister, from a small linear generator behind Rand, and from a
 * separate seed in each RecordedRandom. The shared draws all start at GetRandomClosed; the
 * whole-number and float ranges are cut from GetRandomRaw, so they have at most 32768 different
 * results.
 */
#include "shell/random.h"

#include "shell/numbers.h"

#include <ctime>
#include <random>

namespace {

/// Seeded with the time unless a test has set it.
std::mt19937& SharedGenerator() {
    static std::mt19937 generator(static_cast<std::uint32_t>(std::time(nullptr)));
    return generator;
}

std::uint32_t s_nRandSeed = 1;

}  // namespace

void SeedRandom(std::uint32_t seed) { SharedGenerator().seed(seed); }

double GetRandomClosed() { return SharedGenerator()() / 4294967295.0; }

int GetRandomRaw() { return TruncateToInt32(GetRandomClosed() * 32767.0); }

int GetRandomUpTo(int limit) { return GetRandomInt(0, limit); }

int GetRandomInt(int minimum, int maximum) {
    // Formed in 64 bits, as the full int range would overflow. For 1 to 6 the count is 6, and a
    // draw of 32767 gives 1 + 1 = 2.
    const std::int64_t count = std::int64_t{maximum} - minimum + 1;
    const int draw = GetRandomRaw();
    // Happens when maximum is minimum - 1; the remainder below would divide by zero.
    if (count == 0) return draw % 2 != 0 ? minimum : maximum;
    return static_cast<int>(minimum + draw % count);
}

float GetRandomFloat(float from, float to) { return from + (to - from) * static_cast<float>(GetRandomRaw() / 32767.0); }

int Rand() {
    s_nRandSeed = s_nRandSeed * 214013 + 2531011;
    return s_nRandSeed >> 16 & 0x7FFF;
}

void SRand(std::uint32_t seed) { s_nRandSeed = seed; }

void RecordedRandom::SetSeed(std::uint32_t seed) {
    m_nSeed = seed;
    m_History.assign(1, seed);
}

int RecordedRandom::Next() {
    // Records the seed a draw starts from, so the first seed stands twice after the first draw.
    m_History.push_back(m_nSeed);
    m_nSeed = m_nSeed * 1103515245 + 12345;
    return m_nSeed >> 16 & 0x7FFF;
}

void ProbabilityTables::SetTable(int id, std::span<const double, 4> percentages, int limit) {
    m_Limits.emplace(id, limit);
    std::array<float, 4> thresholds{};
    float sum = 0;
    for (std::size_t i = 0; i < thresholds.size(); ++i) {
        const float percentage = static_cast<float>(percentages[i]);
        // Percentages 50, 0, 30, 20 become 5000, 0, 8000, 10000. A draw of 6000 then picks index
        // 2.
        if (percentage > 0) thresholds[i] = sum += percentage * 100;
    }
    m_Thresholds.emplace(id, thresholds);
}

int ProbabilityTables::Pick(int id) const {
    const auto table = m_Thresholds.find(id);
    if (table == m_Thresholds.end()) return -1;
    const double draw = GetRandomClosed() * 10001 + 1;
    for (int i = 0; i < 4; ++i)
        if (table->second[i] >= draw) return i;  // one without a chance is 0 and never fits
    return -1;
}

int ProbabilityTables::GetLimit(int id) const {
    const auto limit = m_Limits.find(id);
    return limit != m_Limits.end() ? limit->second : 0;
}
