// The coins of a match. Each has a point of its own, also while somebody carries it.
#pragma once

#include "modes/arcade/gathering/flock.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

enum CoinKind : int { kCoinNormal = 0, kCoinGold = 1, kCoinKinds = 2 };

inline constexpr std::size_t kChainLength = 5;  ///< it is complete then

class CCoinManager : public Flock {
public:
    void SetTargets(int players);
    int GetTarget(int kind) const { return m_anTarget[static_cast<std::size_t>(kind)]; }
    int CountCoins(int kind) const;
    void SpawnCoin(int kind);  ///< if a point is free
    void SpawnMissing();       ///< normal ones, up to their target

    /// Coins that somebody had come back, on other points if there are any. Those above the targets go.
    void ReleaseFollowers(std::span<const HOBJECT> coins, std::uint8_t player, bool banked);

private:
    void RelocateCoin(CSheepBase& coin);

    std::array<int, kCoinKinds> m_anTarget{};
    std::vector<HOBJECT> m_Coins;  ///< some may be gone
};
