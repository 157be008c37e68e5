// Digests of the data tables, by which another party compares them with its own.

#include "data/table_memory.h"
#include "server/server_shell.h"

#include <algorithm>
#include <array>

namespace {

constexpr int kDigestSize = 128;
constexpr int kAllKinds = 19;  ///< the place of the last digest stays empty

// Whoever compares digests uses the same values.
constexpr std::uint8_t kAddend = 91;
constexpr std::array<std::uint8_t, 32> kKey = {58,  201, 17, 142, 233, 76,  109, 5,  180, 39,  250,
                                               97,  134, 62, 211, 28,  165, 88,  3,  196, 121, 47,
                                               222, 150, 13, 177, 68,  239, 102, 31, 185, 74};

/// What every party counts, whether all of it is in use or not. 0: as much as there is.
std::size_t GetFullSize(int kind) {
    switch (kind) {
        case kTableBotNames: return 1792;
        case kTableMaps: return 1320960;
        case kTableMissions: return 1320;
        case kTableModelNodes: return 234000;
        case kTablePrivateItems6:
        case kTablePublicItems:
        case kTablePrivateItems5: return 718848;
        default: return 0;
    }
}

void ComputeDigest(std::span<std::byte, kDigestSize> digest, std::uint8_t seed, int kind) {
    const std::span<const std::byte> table = GetTableMemory(kind);
    const std::size_t size = table.empty() ? 0 : std::max(table.size(), GetFullSize(kind));
    const auto keyAt = [seed](std::size_t i) { return static_cast<std::uint8_t>(kKey[i % kKey.size()] + seed); };
    std::array<std::uint8_t, kDigestSize> sums;
    for (std::size_t i = 0; i < sums.size(); ++i) sums[i] = keyAt(i);
    for (std::size_t i = 0; i < size; ++i) {
        const unsigned value = (i < table.size() ? std::to_integer<unsigned>(table[i]) : 0) + kAddend;
        sums[i % sums.size()] += static_cast<std::uint8_t>(value * (i % 256));
    }
    for (std::size_t i = 0; i < sums.size(); ++i) digest[i] = static_cast<std::byte>(sums[i] ^ keyAt(i));
}

}  // namespace

void CLTServerShell::ComputeTableDigests(std::span<std::byte, 2560> digests, std::uint8_t seed, int kind) {
    std::ranges::fill(digests, std::byte{0});
    if (kind < 0 || kind > kAllKinds) return;
    const int first = kind == kAllKinds ? 0 : kind;
    const int last = kind == kAllKinds ? kAllKinds - 1 : kind;
    for (int i = first; i <= last; ++i) ComputeDigest(digests.subspan(i * kDigestSize).first<kDigestSize>(), seed, i);
}
