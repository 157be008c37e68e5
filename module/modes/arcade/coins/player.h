// Players of the coin mode. Coins follow them until a chain is complete; whoever kills a player takes his.
#pragma once

#include "modes/arcade/coins/manager.h"
#include "modes/arcade/gathering/player.h"
#include "shell/capped_sum.h"

#include <array>
#include <vector>

/// What has happened to his coins and chains. The report has all but the last one, in this order.
enum CoinCounter : std::size_t {
    kCoinsGathered = 0,
    kChains = 1,
    kCoinsStolen = 2,
    kCoinsLost = 3,  ///< to a killer
    kGoldGathered = 4,
    kGoldChains = 5,  ///< with a gold coin
    kGoldLost = 6,
    kCoinsDoubled = 8,
    kGoldStolen = 9,
    kCoinCounters = 10,
};

/// Of one match.
struct CoinPlayerMatch {
    int m_nCollected = 0;  ///< points
    int m_nHeadStart = 0;  ///< for who comes late
    std::array<int, kCoinCounters> m_anCoins{};
};

class GamePlayer_CoinMode : public GatheringPlayer, public CoinPlayerMatch {
public:
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void OnFollowerAdded(CSheepBase& coin, bool isFirstTake) override;
    int GetShownScore() const override { return GetCoinScore(); }

    int GetCoinScore() const { return CappedSum(m_nCollected, m_nHeadStart); }
    int CountGathered() const { return m_anCoins[kCoinsGathered] + m_anCoins[kGoldGathered]; }
    int CountStolen() const { return m_anCoins[kCoinsStolen] + m_anCoins[kGoldStolen]; }
    void ReleaseFollowers(bool banked);  ///< all his coins

private:
    std::vector<HOBJECT> GetChain() const;
    bool HasGold() const { return FindCarriedKind(kCoinGold); }
    bool HasFullChain() const { return GetCarried().size() >= kChainLength; }
    void AddCoin(const CSheepBase& coin);
    bool AddChain();  ///< whether it has a gold coin
    void StealFollowers(GamePlayer_CoinMode& victim, const std::vector<HOBJECT>& coins);
};

GamePlayer_CoinMode* GetCoinPlayer(int slot);
int CountCoinPlayers(const GamePlayer_CoinMode* leaver = nullptr);  ///< without observers, and without him
