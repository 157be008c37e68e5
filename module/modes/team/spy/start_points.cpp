/*
 * Loads the map's numbered start places, hands them out by slot and appoints the spies. A player's
 * index in m_Claims decides his part: ShuffleStartSlots moves one pick of each team to claims 0
 * and 1, tells the rule who is a spy and who is whose partner, and GetStartPoint later swaps the
 * places of those two. Both ask HasEnoughPlayers, so without spies nobody is swapped.
 */
#include "modes/team/spy/start_points.h"

#include "data/map_bute.h"
#include "data/start_points.h"
#include "modes/team/spy/rule.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>

namespace Spy {

namespace {

constexpr int kSpies = 2;  // one of each team: the owners of the first two claims, who are partners
constexpr int kPairs = 4;  // the next two claims are partners as well, but no spies
constexpr int kLeastOfTeam = 3;

// Flips the lowest bit, which pairs 0 with 1 and 2 with 3.
constexpr int GetPartner(int claim) { return claim ^ 1; }

}  // namespace

// ---- The places

bool GameStartPoint_Spy::LoadMapStartPoints() {
    const int index = GetCurrentMapIndex();
    const MapBute* const map = index > 0 ? GetMapBute(index) : nullptr;
    if (!map) return false;
    const std::string table = "Spy_StartPoint_" + std::string(map->MapFileName.View());
    const int count = LoadPlaceTable(table, "SpyStartPoint");
    // A number without an entry is skipped and leaves a gap, which GetStartPoint reports once a
    // player is sent there.
    for (int i = 0; i < count; ++i)
        if (const StartPointInfo* const info = FindStartPointInfo("SpyStartPoint" + std::to_string(i)))
            m_Positions.emplace(static_cast<std::uint8_t>(i), StartPlace{info->m_vPosition, info->m_rRotation});
    return false;  // nobody has a set of his own
}

std::optional<StartPlace> GameStartPoint_Spy::GetStartPoint(std::uint8_t slot, const StartPointQuery&) {
    std::optional<StartPlace> place;
    if (slot >= kMaxPlayers) return place;
    const bool hasSpies = HasEnoughPlayers();
    for (int i = 0; i < kMaxPlayers; ++i) {
        if (m_Claims[i].m_nOwner != slot) continue;
        // With spies, the owner of claim 0 starts at m_anOrder[1] and the owner of claim 1 at
        // m_anOrder[0]; from claim 2 on, players use their own number.
        const std::uint8_t number = m_anOrder[hasSpies && i < kSpies ? GetPartner(i) : i];
        if (const auto found = m_Positions.find(number); found != m_Positions.end())
            place = found->second;
        else
            ReportMissing(number);
    }
    return place;
}

// ---- The spies

void GameStartPoint_Spy::ShuffleStartSlots() {
    // The team number is also the target index, so team 0's pick lands on claim 0 and team 1's on
    // claim 1. The loop below relies on this when it takes i < kSpies for a spy.
    for (std::uint8_t team = 0; team < kSpies; ++team) MoveClaim(PickSpy(team), team);

    const bool hasSpies = HasEnoughPlayers();
    int spies = 0;
    for (int i = 0; i < kMaxPlayers; ++i) {
        const std::uint8_t player = m_Claims[i].m_nOwner;
        if (player == kNoPlayer) continue;
        const bool isSpy = hasSpies && i < kSpies;
        spies += isSpy;
        // Regular players are told too, which ends the part of a former spy.
        GameRule_Spy::GetInstance().DecideSpy(player, isSpy, i < kPairs ? m_Claims[GetPartner(i)].m_nOwner : kNoPlayer);
    }
    PrintLog(PrintLevel::Information, "[SPY DECIDE] spy player %d count..... ", spies);
    GameStartPoint::ShuffleStartSlots();
}

int GameStartPoint_Spy::PickSpy(std::uint8_t team) {
    constexpr int kUsualWeight = 100, kWeightOfFormerSpy = 10;
    auto& history = m_HasBeenSpy[team];
    WeightedVector<int> candidates;
    for (int i = 0; i < kMaxPlayers; ++i) {
        const Claim& claim = m_Claims[i];
        if (claim.m_nOwner == kNoPlayer || claim.m_nTeam != team || !IsInWorld(claim.m_nOwner)) continue;
        // Reading history with [] also enters a new candidate as false, so the reset below waits
        // for his turn. Two fresh players and one former spy weigh 100, 100 and 10: the former spy
        // is picked about once in 21 draws.
        candidates.Add(history[claim.m_nOwner] ? kWeightOfFormerSpy : kUsualWeight, i);
    }
    if (candidates.IsEmpty()) return -1;
    const int pick = candidates.Pick();
    history[m_Claims[pick].m_nOwner] = true;
    // Once everybody has had his turn, all are equal again.
    for (auto& players : m_HasBeenSpy)
        if (std::ranges::all_of(players, [](const auto& player) { return player.second; })) players.clear();
    return pick;
}

void GameStartPoint_Spy::MoveClaim(int from, int to) {
    // Covers a team without a candidate (-1), and refuses a swap that would carry a claim across
    // teams.
    if (from < 0 || from == to || m_Claims[from].m_nTeam != m_Claims[to].m_nTeam) return;
    std::swap(m_Claims[from], m_Claims[to]);  // its owner may have left
}

bool GameStartPoint_Spy::HasEnoughPlayers() const {
    return CountPlayers(true) >= kLeastOfTeam && CountPlayers(false) >= kLeastOfTeam;
}

int GameStartPoint_Spy::CountPlayers(bool firstTeam) const {
    // Team 0 is the first team; a claim with any other team number counts for the second.
    return static_cast<int>(std::ranges::count_if(m_Claims, [=](const Claim& claim) {
        return claim.m_nOwner != kNoPlayer && (claim.m_nTeam == 0) == firstTeam && IsInWorld(claim.m_nOwner);
    }));
}

}  // namespace Spy
