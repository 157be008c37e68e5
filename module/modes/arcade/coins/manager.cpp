/*
 * Keeps the number of coins near a target that depends on how many play. SetTargets chooses the
 * target, SpawnMissing makes up for missing normal coins, and ReleaseFollowers deals with the
 * coins a player gives up: surplus ones are removed, the others lose their owner and get a new
 * point. Call SetTargets first, since both of the others compare with its result.
 */
#include "modes/arcade/coins/manager.h"

#include "modes/arcade/coins/notices.h"
#include "protocol/arcade.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kAnnounceWait = 5;  // seconds

struct CoinTargets {
    int players;  ///< up to so many
    std::array<int, kCoinKinds> coins;
};
constexpr std::array<CoinTargets, 3> kTargets{{{9, {20, 1}}, {12, {25, 2}}, {kMaxPlayers, {35, 3}}}};

constexpr std::array<const char*, kCoinKinds> kClasses{"CCoinNormal", "CCoinGold"};

}  // namespace

/// They stay where they lie: the clients show them behind their carriers.
class CCoinNormal : public CSheepBase {
public:
    int GetKind() const override { return kCoinNormal; }
    void OnUpdate() override {}
};
REGISTER_CLASS(CCoinNormal);

class CCoinGold : public CSheepBase {
public:
    int GetKind() const override { return kCoinGold; }
    void AnnounceSoon() {
        // OnUpdate clears this flag when it announces, so other updates stay silent and one
        // request gives one notice.
        m_bAnnounced = true;
        g_pServer->SetNextUpdate(m_hObject, kAnnounceWait);
    }
    void OnUpdate() override {
        if (std::exchange(m_bAnnounced, false))
            SheepNotice(kCoinNoticeGold).Int(kGoldCoinBack).Int(m_nPoint).SendTo({});
    }

private:
    bool m_bAnnounced = false;  ///< with its next update
};
REGISTER_CLASS(CCoinGold);

void CCoinManager::SetTargets(int players) {
    // Takes the first row that is large enough: 9 players give 20 and 1, 10 give 25 and 2. The
    // result is dereferenced unchecked, so players must not exceed kMaxPlayers.
    m_anTarget = std::ranges::find_if(kTargets, [=](const CoinTargets& row) { return players <= row.players; })->coins;
}

int CCoinManager::CountCoins(int kind) const {
    // Handles whose coin can't be found any more are not counted.
    return static_cast<int>(std::ranges::count_if(m_Coins, [=](HOBJECT object) {
        const CSheepBase* const coin = FindSheep(object);
        return coin && coin->GetKind() == kind;
    }));
}

void CCoinManager::SpawnCoin(int kind) {
    const auto point = m_Points.PickPoint(kind, -1);
    if (!point) return;
    const CSheepBase* const coin = CreateSheep(*point, kClasses[static_cast<std::size_t>(kind)]);
    if (coin) Enter(m_Coins, coin->m_hObject);
}

void CCoinManager::SpawnMissing() {
    // The number is fixed before the loop, so it ends even if no point is free and SpawnCoin makes
    // nothing.
    for (int missing = GetTarget(kCoinNormal) - CountCoins(kCoinNormal); missing > 0; --missing) SpawnCoin(kCoinNormal);
}

void CCoinManager::RelocateCoin(CSheepBase& coin) {
    // Before the early return below, so a gold coin that stays at its point is announced too. The
    // notice reads the point when it goes out and so names the new one.
    if (auto* const gold = dynamic_cast<CCoinGold*>(&coin)) gold->AnnounceSoon();
    const auto point = m_Points.PickPoint(coin.GetKind(), coin.m_nPoint);
    if (!point || point->m_nNumber == coin.m_nPoint) return;
    m_Points.SetPointOccupied(coin.m_nPoint, false);
    m_Points.SetPointOccupied(point->m_nNumber, true);
    coin.m_nPoint = point->m_nNumber;
    coin.m_vSpawnPosition = point->m_vPosition;
}

void CCoinManager::ReleaseFollowers(std::span<const HOBJECT> coins, std::uint8_t player, bool banked) {
    // Counted before anything is removed. With 22 normal coins and a target of 20, the first two
    // normal ones in the list go and the rest are relocated.
    std::array<int, kCoinKinds> surplus{};
    for (const int kind : {kCoinNormal, kCoinGold})
        surplus[static_cast<std::size_t>(kind)] = CountCoins(kind) - GetTarget(kind);
    GAMEPROTO_SC_COIN_RESPAWN notice{.m_nPlayer = player, .m_bBanked = banked};
    std::size_t count = 0;
    std::vector<HOBJECT> removed;
    for (const HOBJECT object : coins) {
        CSheepBase* const coin = FindSheep(object);
        if (!coin || count == notice.m_nIds.size()) continue;
        if (surplus[static_cast<std::size_t>(coin->GetKind())]-- > 0) {
            removed.push_back(object);
            continue;
        }
        coin->SetOwner({});
        RelocateCoin(*coin);
        notice.m_nIds[count] = object.id;
        notice.m_nPoints[count] = coin->m_nPoint;
        notice.m_vPositions[count] = coin->m_vSpawnPosition;
        // The count rises only here, so removed coins leave no gaps in the notice.
        notice.m_nKinds[count++] = static_cast<std::uint8_t>(coin->GetKind());
    }
    SendToClient(Pack(MSG_SC_COIN_RESPAWN, notice), {});
    if (removed.empty()) return;
    for (const HOBJECT object : removed)
        if (CSheepBase* const coin = FindSheep(object)) RemoveSheep(*coin);
    SendSheepDelete(removed, {});
}
