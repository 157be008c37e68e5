// The bonus round: cocoons appear all over the deck, and the players destroy them. Some hold coins.
#include "character/find_character.h"
#include "data/item_bute.h"
#include "modes/defence/battleship/player.h"
#include "modes/defence/battleship/rule.h"
#include "modes/defence/server_object.h"
#include "protocol/object_messages.h"
#include "protocol/server_app.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>

namespace {

constexpr std::string_view kCoin = "9000081105";  // sale code

/// Null unless it is a person who is there.
const CCharacter* FindHuman(HOBJECT object) {
    const CCharacter* const character = FindCharacterById(object);
    return GetClientOf(character) ? character : nullptr;
}

}  // namespace

void CGameRule_AI2BattleShip::ReadBonusTuning() {
    constexpr int kMostAtOnce = 1000;
    CGameRuleAI2ModeEx::ReadBonusTuning();
    // Starting from empty drops the coins and taken points of an earlier match. It also leaves
    // `m_fNextBatch` at 0, so the first batch comes with the first update instead of after a whole
    // interval.
    m_Cocoons = {};
    ReadScriptValues({{"BattleShip_AI2_ClearCocoonCount", &m_Bonus.m_nTarget, 1000},
                      {"BattleShip_AI2_MaximumCocoonCount", &m_Cocoons.m_nMost, 100},
                      {"BattleShip_AI2_OnceRespawnCocoonCount", &m_Cocoons.m_nBatch, 5},
                      {"BattleShip_AI2_RespawnIntervalTime", &m_Cocoons.m_fInterval, 2}});
    // UpdateBonusRound loops this many times in a single update, so a script value of 5000 is cut
    // to 1000 and a negative one gives no cocoons.
    m_Cocoons.m_nBatch = std::clamp(m_Cocoons.m_nBatch, 0, kMostAtOnce);
    // The script numbers its rates from one person up: `Player1` fills index 0.
    for (std::size_t i = 0; i < m_Cocoons.m_anCoinRates.size(); ++i)
        ReadScriptValues({{"BattleShip_AI2_BonusRoundReward_CoinRate_Player" + std::to_string(i + 1),
                           &m_Cocoons.m_anCoinRates[i], 0}});
    // The cap counts draws won, not single coins. If one use of the item is worth 20, a player may
    // win 70 / 20 = 3 times. Without a positive use count the cap keeps the default that the reset
    // above has restored.
    const int coinsAtOnce = GetPeriodMaxUseCount(FindItemButeByCode(kCoin), kCoin);
    if (coinsAtOnce > 0) m_Cocoons.m_nCoinCap = ShipCocoons::kMostCoins / coinsAtOnce;
}

void CGameRule_AI2BattleShip::PrepareBonusRound() {
    UpdateCoinRate();
    ForEachPerson<CAI2BattleShip_PlayerController>(PlaysInMatch, [this](CAI2BattleShip_PlayerController& player) {
        PrepareBonusRoundPlayer(player);
        // This has to follow the attempt to hand out the rod, as it tests whether the player has
        // it now. Living players without one are tried again in UpdateBonusRound; the dead get
        // theirs after they respawn and choose a bag.
        player.m_bAwaitsRod = IsLiving(player) && player.GetTakenKind() != kDefenceLightningRod;
    });
    m_Lights.ResetClock();
}

/// More people than there is a rate for leave it as it is.
void CGameRule_AI2BattleShip::UpdateCoinRate(int leaver) {
    // The leaver is left out by his index, so the count is right even if he is still among the
    // players when this runs.
    const int people =
        CountPeople(PlaysInMatch, [=](const CCharacter& player) { return player.tCharacterIndex != leaver; });
    // Three people take the rate at index 2. With nobody left the old rate stays, too.
    if (people >= 1 && people <= static_cast<int>(m_Cocoons.m_anCoinRates.size()))
        m_Cocoons.m_nCoinRate = m_Cocoons.m_anCoinRates[static_cast<std::size_t>(people - 1)];
}

// --- Cocoons

void CGameRule_AI2BattleShip::UpdateBonusRound(float seconds) {
    CGameRuleAI2ModeEx::UpdateBonusRound(seconds);
    if (m_Bonus.m_fTimeLeft <= 0) return;
    m_Cocoons.m_fNextBatch -= seconds;
    if (m_Cocoons.m_fNextBatch > 0) return;
    // The wait is set anew rather than added to, so a long update costs some time but never brings
    // several batches at once.
    m_Cocoons.m_fNextBatch = m_Cocoons.m_fInterval;
    for (int i = 0; i < m_Cocoons.m_nBatch; ++i) SpawnCocoon();
    // Who was at a mounted gun or on a rope when it began had no hand free.
    ForEachPerson<CAI2BattleShip_PlayerController>(IsLiving, [this](CAI2BattleShip_PlayerController& player) {
        // This is reached only when a batch is due. Whoever fails a test keeps his flag and is
        // tried again with the next batch.
        if (!player.m_bAwaitsRod || !player.CanHoldItem() || player.m_bOnRappel || player.HoldsSpecialItem()) return;
        player.m_bAwaitsRod = false;
        PrepareBonusRoundPlayer(player);
    });
}

void CGameRule_AI2BattleShip::SpawnCocoon() {
    // `m_Points` has one entry for each cocoon that still holds a point, so its size is the number
    // to compare with the limit.
    if (static_cast<int>(m_Cocoons.m_Points.size()) >= m_Cocoons.m_nMost) return;
    std::vector<HOBJECT> free;
    // The map is keyed by cocoon, so whether a point is taken can only be found by going through
    // its values.
    std::ranges::copy_if(m_CocoonPoints, std::back_inserter(free), [this](HOBJECT point) {
        return std::ranges::none_of(m_Cocoons.m_Points, [=](const auto& taken) { return taken.second == point; });
    });
    if (free.empty()) return;
    const HOBJECT point = free[static_cast<std::size_t>(GetRandomInt(0, static_cast<int>(free.size()) - 1))];
    AI2ServerObject* const cocoon = CreateParkedMonster("BonusCocoon", {0, 0, 1});
    if (!cocoon) return;
    LTVector place;
    g_pServer->GetPosition(point, place);
    cocoon->Unpark(cocoon->FindGroundPoint(place, false));
    // The point is taken only now, so a monster that couldn't be made blocks none. OnBonusDeath
    // looks the entry up by the same AI index.
    m_Cocoons.m_Points[cocoon->GetAIIndex()] = point;
}

void CGameRule_AI2BattleShip::OnBonusDeath(AI2ServerObject& monster, const MonsterDiedMessage& death) {
    if (death.m_bAtFinish || death.m_bSpecialKill || monster.m_strTypeName != "BonusCocoon") return;
    ++m_nProgress;
    AddBonusKill();
    // This frees the point for a later cocoon and makes room under the limit in SpawnCocoon.
    m_Cocoons.m_Points.erase(monster.GetAIIndex());
    DrawCoin(death.m_hKiller);
}

void CGameRule_AI2BattleShip::EndBonusRound() {
    // The exchange lets only the first call through, so the states are queued once however often
    // the end is reported.
    if (!IsBonusRoundActive() || std::exchange(m_Bonus.m_bEnding, true)) return;
    // The order matters: BeginStep takes the rods back in the first state and pays the coins in
    // the second, before the next round starts.
    for (const int state : {kStateBonusEnd, kStateCoinPayout, kStateRoundStart}) QueueGameState(state);
}

// --- Coins

void CGameRule_AI2BattleShip::DrawCoin(HOBJECT killer) {
    constexpr int kOf = 10000;
    // The draw runs from 0 to 9999, so a rate of 2500 wins on 0 to 2499, one time in four, and a
    // rate of 0 never wins.
    const CCharacter* const player =
        killer && GetRandomInt(0, kOf - 1) < m_Cocoons.m_nCoinRate ? FindHuman(GetHitOwner(killer)) : nullptr;
    if (!player) return;
    int& coins = m_Cocoons.m_Coins[player->m_hObject];
    // The cap is 0 when a single win is worth more than `kMostCoins`; raising it to 1 still allows
    // one. A new entry therefore always goes on to be counted, and no player is stored with zero
    // coins.
    if (coins >= std::max(m_Cocoons.m_nCoinCap, 1)) return;
    ++coins;
    SendToClient(Pack(MSG_SC_AI2MODE_BATTLESHIP_BONUSROUND_FARMINGCOIN), GetClientOf(player));
}

/// The server application pays them. Who has left gets none.
void CGameRule_AI2BattleShip::PayCoins() {
    std::vector<std::pair<int, int>> people;  // user number, coins
    // The map is emptied as it is read, so a second call pays nothing.
    for (const auto& [object, coins] : std::exchange(m_Cocoons.m_Coins, {}))
        if (const CCharacter* const player = FindHuman(object))
            if (const int user = GetUserNumberOfCharacter(player); user != -1) people.emplace_back(user, coins);
    if (people.empty()) return;
    MessageWriter notice = Pack(AppNotice::Coins);
    // The number of people stands before the list, which is why they are gathered first. After the
    // sale code, each has a pair of 32-bit values: user number, then coins.
    notice.WriteBits(static_cast<std::uint32_t>(people.size()), 32);
    notice.WriteString(kCoin);
    for (const auto& [user, coins] : people) {
        notice.WriteBits(static_cast<std::uint32_t>(user), 32);
        notice.WriteBits(static_cast<std::uint32_t>(coins), 32);
    }
    g_pServer->SendToServerApp(notice);
}
