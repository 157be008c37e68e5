// The data tables: loading all of them, and the digests by which another party compares them.

#include "data/basic_player_info.h"
#include "data/bot_name.h"
#include "data/character_type.h"
#include "data/distribution_box_bute.h"
#include "data/ep_bute.h"
#include "data/gp_bute.h"
#include "data/item_bute.h"
#include "data/item_model_bute.h"
#include "data/map_bute.h"
#include "data/match_item_bute.h"
#include "data/mission_bute.h"
#include "data/model_bute.h"
#include "data/nano_character_bute.h"
#include "data/sound_bute.h"
#include "data/table_memory.h"
#include "data/texture_bute.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "shell/random.h"
#include "shell/server_shell.h"

#include <algorithm>
#include <array>

bool LoadAllTables() {
    std::array loaders = {
        LoadWeaponButeTable,      LoadBasicPlayerInfoTable, LoadSoundButeTable,     LoadModelButeTable,
        LoadItemButeTable,        LoadMapButeTable,         LoadCharacterTypeTable, LoadPublicItemButeTable,
        LoadTextureButeTable,     LoadMissionButeTable,     LoadEPButeTable,        LoadGPButeTable,
        LoadBotNameTable,         LoadMatchItemButeTable,   LoadTPButeTable,        LoadNanoCharacterButeTable,
        LoadDistributionBoxTable,
    };
    // In any order, so that servers that start together and share their tables don't all wait for the same one.
    for (int i = static_cast<int>(loaders.size()) - 1; i > 0; --i) std::swap(loaders[i], loaders[GetRandomInt(0, i)]);
    // Stops at the first loader that fails; those after it in the shuffled order aren't called.
    return std::ranges::all_of(loaders, [](auto load) { return load(); });
}

namespace {

constexpr int kDigestSize = 128;
// Also the kind that asks for all digests, numbered 0 to 18. They fill 19 * 128 = 2432 of the 2560
// bytes.
constexpr int kAllKinds = 19;  ///< the place of the last digest stays empty

// Whoever compares digests uses the same values.
constexpr std::uint8_t kAddend = 91;
constexpr std::array<std::uint8_t, 32> kKey = {58,  201, 17, 142, 233, 76,  109, 5,  180, 39,  250,
                                               97,  134, 62, 211, 28,  165, 88,  3,  196, 121, 47,
                                               222, 150, 13, 177, 68,  239, 102, 31, 185, 74};

// Adds up the table in 128 running sums, each byte weighted by its position, then combines the
// sums with the key by XOR. The sums start from the same key bytes, so an empty table gives a
// digest of zeros, whatever the seed.
void ComputeDigest(std::span<std::byte, kDigestSize> digest, std::uint8_t seed, std::span<const std::byte> table) {
    // The 32 key bytes repeat four times over a digest, each shifted by the seed modulo 256.
    const auto keyAt = [seed](std::size_t i) { return static_cast<std::uint8_t>(kKey[i % kKey.size()] + seed); };
    std::array<std::uint8_t, kDigestSize> sums;
    for (std::size_t i = 0; i < sums.size(); ++i) sums[i] = keyAt(i);
    for (std::size_t i = 0; i < table.size(); ++i) {
        const unsigned value = std::to_integer<unsigned>(table[i]) + kAddend;
        // A byte of 2 at position 3 adds (2 + 91) * 3 = 279, which is 23 modulo 256, to sums[3];
        // position 131 falls on the same sum.
        sums[i % sums.size()] += static_cast<std::uint8_t>(value * (i % 256));
    }
    for (std::size_t i = 0; i < sums.size(); ++i) digest[i] = static_cast<std::byte>(sums[i] ^ keyAt(i));
}

}  // namespace

// Writes each digest at the place of its kind: kind 3 fills bytes 384 to 511 and leaves the rest
// zero. A kind below 0 or above 19 gives zeros throughout.
void CLTServerShell::ComputeTableDigests(std::span<std::byte, 2560> digests, std::uint8_t seed, int kind) {
    std::ranges::fill(digests, std::byte{0});
    if (kind < 0 || kind > kAllKinds) return;
    const int first = kind == kAllKinds ? 0 : kind;
    const int last = kind == kAllKinds ? kAllKinds - 1 : kind;
    for (int i = first; i <= last; ++i)
        ComputeDigest(digests.subspan(i * kDigestSize).first<kDigestSize>(), seed, GetTableMemory(i));
}
