/*
 * Counts what a player earns by gathering coins, by completing chains and by killing others. A
 * gathered coin comes in through OnFollowerAdded, the coins of a victim through OnDeath and
 * StealFollowers, and both ways end in AddChain and ReleaseFollowers once the chain is full. There
 * is no separate record of the chain: its length and whether it has gold are read from the coins
 * that he carries, so a chain must be paid before it is released.
 */
#include "modes/arcade/coins/player.h"

#include "character/find_character.h"
#include "modes/arcade/coins/notices.h"
#include "modes/arcade/coins/rule.h"
#include "rules/participants.h"
#include "shell/class_registration.h"

#include <algorithm>
#include <utility>

REGISTER_CLASS(GamePlayer_CoinMode);

namespace {

constexpr int kCoinPoints = 5, kGoldPoints = 30, kChainPoints = 15;

GameRule_CoinMode& Rule() { return GameRule_CoinMode::GetInstance(); }

}  // namespace

GamePlayer_CoinMode* GetCoinPlayer(int slot) { return dynamic_cast<GamePlayer_CoinMode*>(GetCharacterInSlot(slot)); }

int CountCoinPlayers(const GamePlayer_CoinMode* leaver) {
    return CountPlayers(PlaysInMatch, [=](const CCharacter& character) {
        const auto* const player = dynamic_cast<const GamePlayer_CoinMode*>(&character);
        return player && player != leaver;
    });
}

// Coins that are still with him when his next life begins go back to the level, unbanked.
void GamePlayer_CoinMode::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    GatheringPlayer::Respawn(nano, option, respawnCode);
    if (!GetChain().empty()) ReleaseFollowers(false);
}

// ---- His chain

std::vector<HOBJECT> GamePlayer_CoinMode::GetChain() const {
    // A list of its own, which stays as it is while the coins in it change their owner.
    std::vector<HOBJECT> chain;
    for (const CSheepBase* const coin : GetCarried()) chain.push_back(coin->m_hObject);
    return chain;
}

void GamePlayer_CoinMode::ReleaseFollowers(bool banked) {
    Rule().m_Coins.ReleaseFollowers(GetChain(), tCharacterIndex, banked);
}

/// What he takes from others earns him nothing, unless it makes his chain complete.
void GamePlayer_CoinMode::OnFollowerAdded(CSheepBase& coin, bool isFirstTake) {
    if (!isFirstTake) return;
    const int before = GetCoinScore();
    AddCoin(coin);
    // The new coin must already be among the carried ones here. A fifth normal coin without gold
    // gives 5 + 15 = 20 points in one notice, which takes the place of the usual message.
    if (HasFullChain()) {
        const bool withGold = AddChain();
        ReleaseFollowers(true);
        SheepNotice(withGold ? kCoinNoticeGoldChain : kCoinNoticeChain)
            .Int(GetCoinScore() - before)
            .Byte(tCharacterIndex)
            .SendTo({});
        return;
    }
    const KnownSheep known(coin);
    SendSheepFollow({&known, 1}, tCharacterIndex, kNoPlayer, false, GetCoinScore() - before);
    Rule().BroadcastScores();
}

// Gold doubles the normal coins taken while he carries it, not those before. Gold first and then
// four normal ones give 30 + 4 * 10, gold last gives 4 * 5 + 30; the chain adds 30 in both cases.
// A doubled coin is counted as gathered too.
void GamePlayer_CoinMode::AddCoin(const CSheepBase& coin) {
    const bool isGold = coin.GetKind() == kCoinGold, isDoubled = !isGold && HasGold();
    ++m_anCoins[isGold ? kGoldGathered : kCoinsGathered];
    if (isDoubled) ++m_anCoins[kCoinsDoubled];
    m_nCollected = CappedSum(m_nCollected, isGold ? kGoldPoints : isDoubled ? 2 * kCoinPoints : kCoinPoints);
}

bool GamePlayer_CoinMode::AddChain() {
    const bool withGold = HasGold();
    ++m_anCoins[withGold ? kGoldChains : kChains];
    m_nCollected = CappedSum(m_nCollected, withGold ? 2 * kChainPoints : kChainPoints);
    return withGold;
}

// ---- Death

void GamePlayer_CoinMode::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Goes on just for the blow that ends his life, so that a later hit on the dead body moves no
    // coins.
    const bool wasAlive = m_bAlive;
    GatheringPlayer::OnDeath(killer, blow);
    if (!wasAlive || m_bAlive) return;
    // The dead, whose grenades still kill, take nothing: they would keep it until their respawn.
    auto* const thief = killer != this ? dynamic_cast<GamePlayer_CoinMode*>(killer) : nullptr;
    if (!thief || !thief->m_bAlive || Rule().m_eState != kGatheringPlay) return ReleaseFollowers(false);

    std::vector<HOBJECT> coins = GetChain();
    if (coins.empty()) return;
    // Gold goes first, because a thief who has four coins already has room for one.
    if (const CSheepBase* const gold = FindCarriedKind(kCoinGold))
        std::swap(coins.front(), *std::ranges::find(coins, gold->m_hObject));
    thief->StealFollowers(*this, coins);

    // If that made his chain complete, all of them are free again or gone.
    std::vector<KnownSheep> stolen;
    // Splits the list: what the thief holds now is announced as stolen, and what remains is
    // released below.
    std::erase_if(coins, [&](HOBJECT object) {
        const CSheepBase* const coin = FindSheep(object);
        if (!coin || coin->GetOwner() != thief->m_hObject) return false;
        stolen.emplace_back(*coin);
        return true;
    });
    if (!stolen.empty()) SendSheepFollow(stolen, thief->tCharacterIndex, tCharacterIndex);
    Rule().m_Coins.ReleaseFollowers(coins, tCharacterIndex, false);
    Rule().BroadcastScores();
}

void GamePlayer_CoinMode::StealFollowers(GamePlayer_CoinMode& victim, const std::vector<HOBJECT>& coins) {
    const int before = GetCoinScore();
    constexpr int kNone = -1;
    std::array<int, kChainLength> kinds;
    kinds.fill(kNone);
    // Room is checked before each coin, so a thief with three takes two. As the loop stops at five
    // carried coins, the index stays within kinds.
    for (std::size_t i = 0; i < coins.size() && !HasFullChain(); ++i) {
        CSheepBase& coin = *FindSheep(coins[i]);
        coin.SetOwner(m_hObject);
        kinds[i] = coin.GetKind();
        const bool isGold = kinds[i] == kCoinGold;
        ++m_anCoins[isGold ? kGoldStolen : kCoinsStolen];
        ++victim.m_anCoins[isGold ? kGoldLost : kCoinsLost];
    }
    if (!HasFullChain()) return;
    const bool withGold = AddChain();
    ReleaseFollowers(false);
    SheepNotice notice(withGold ? kCoinNoticeStolenGoldChain : kCoinNoticeStolenChain);
    notice.Int(GetCoinScore() - before).Byte(tCharacterIndex).Byte(victim.tCharacterIndex);
    // Always five entries, with -1 in the places of coins that he had before.
    for (const int kind : kinds) notice.Byte(kind);
    notice.SendTo({});
}
