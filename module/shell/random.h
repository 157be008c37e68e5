// Random numbers. There are three sources: the shared Mersenne Twister, `Rand`, and one for each character; use the
// one that is named. A test sets all of them.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <span>
#include <utility>
#include <vector>

// The shared Mersenne Twister, seeded with the time at its first use.

void SeedRandom(std::uint32_t seed);
double GetRandomClosed();                    ///< 0 to 1, both included
int GetRandomRaw();                          ///< 0 to 32767
int GetRandomUpTo(int limit);                ///< 0 to limit, both included; never above 32767
int GetRandomInt(int minimum, int maximum);  ///< both included; never above minimum + 32767
float GetRandomFloat(float from, float to);

// The plain generator.

int Rand();  ///< 0 to 32767
void SRand(std::uint32_t seed);

template <class T>
void Shuffle(std::vector<T>& items) {
    for (std::size_t i = 1; i < items.size(); ++i)
        std::swap(items[i], items[static_cast<std::size_t>(Rand()) % (i + 1)]);
}

/// Draws one of its values, the heavier the more often, with `Rand`.
template <class T>
class WeightedVector {
public:
    void Add(int weight, T value) {
        m_nTotal += static_cast<std::uint32_t>(weight);
        m_Entries.emplace_back(weight, std::move(value));
    }
    bool IsEmpty() const { return m_Entries.empty(); }

    /// The first value when the weights add up to nothing, an empty one when there is none.
    T Pick() const {
        if (m_Entries.empty()) return {};
        if (m_nTotal == 0) return m_Entries.front().second;
        const auto draw = static_cast<int>(static_cast<std::uint32_t>(Rand()) % m_nTotal);
        std::uint32_t sum = 0;  // weights come from outside: a sum may wrap
        for (const auto& [weight, value] : m_Entries)
            if (static_cast<int>(sum += static_cast<std::uint32_t>(weight)) >= draw) return value;
        return m_Entries.front().second;
    }

private:
    std::vector<std::pair<int, T>> m_Entries;
    std::uint32_t m_nTotal = 0;
};

/// A character's own generator. It remembers its seeds, so that its numbers can be checked later.
class RecordedRandom {
public:
    void SetSeed(std::uint32_t seed);
    int Next();  ///< 0 to 32767
    const std::vector<std::uint32_t>& GetHistory() const { return m_History; }

private:
    std::uint32_t m_nSeed = 0;
    std::vector<std::uint32_t> m_History;
};

/// Chances that the server application has set, four for each table.
class ProbabilityTables {
public:
    /// Percentages. A table is set once: later settings change nothing.
    void SetTable(int id, std::span<const double, 4> percentages, int limit);
    int Pick(int id) const;      ///< 0 to 3, or -1: no item id
    int GetLimit(int id) const;  ///< 0 for an unknown table

private:
    std::map<int, std::array<float, 4>> m_Thresholds;  ///< sums, in hundredths of a percent
    std::map<int, int> m_Limits;
};
