// The most valuable player of a round, and the awards that pay experience.

#include "character/character_mgr.h"
#include "protocol/match_notices.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <vector>

namespace {

/// Paid for each award, by the number of players.
using RewardTable = std::array<int, 7>;
// The place in the table is the one PayAwards works out: index 4 pays 7 here and 35 in a death
// match.
constexpr RewardTable kTeamRewards{5, 5, 6, 6, 7, 7, 8};
constexpr RewardTable kDeathMatchRewards{25, 25, 30, 30, 35, 35, 40};

constexpr double kLongWay = 1.8;  ///< hundreds that a player must have moved to be awarded for it

using Characters = std::vector<CCharacter*>;

template <class Fits>
Characters FindCharacters(Fits fits) {
    Characters found;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && fits(character)) found.push_back(character);
    return found;
}
Characters FindPlayers() {
    return FindCharacters([](const CCharacter* character) { return IsInWorld(*character); });
}

/// Those who have most of something. Nobody is awarded for 0.
struct Leaders {
    int m_nBest = 0;
    Characters m_Characters;
};

// Goes through the list twice, first for the highest count and then for all who have it: counts of
// 3, 5 and 5 give a best of 5 and two leaders. If everybody has 0, everybody is a leader with a
// best of 0, so callers have to check m_nBest before they award anything. The leaders keep the
// order of the list.
template <class Count>
Leaders FindLeaders(const Characters& characters, Count count) {
    Leaders leaders;
    for (const CCharacter* const character : characters)
        leaders.m_nBest = std::max(leaders.m_nBest, std::invoke(count, character));
    std::ranges::copy_if(characters, std::back_inserter(leaders.m_Characters),
                         [&](const CCharacter* character) { return std::invoke(count, character) == leaders.m_nBest; });
    return leaders;
}

CCharacter* DrawOne(const Characters& characters) {
    // The check for an empty list also keeps the remainder from being taken by 0.
    return characters.empty() ? nullptr : characters[static_cast<std::size_t>(Rand()) % characters.size()];
}

RoundAward Give(AwardKind kind, const CCharacter* winner) {
    // An award without a winner keeps its kind but carries -1 as the user number, and m_bAwarded
    // tells the two cases apart.
    return {winner != nullptr, kind, winner ? winner->GetScoreUserNumber() : -1};
}

bool IsAnybodyAwarded(const CRoundMgr& rounds) {
    return std::ranges::any_of(rounds.m_RoundAwards, &RoundAward::m_bAwarded);
}

void CountAwards(CRoundMgr& rounds) {
    for (const RoundAward& award : rounds.m_RoundAwards)
        if (award.m_bAwarded) rounds.CountAwardWon(award);
}

void AnnounceAwards(CRoundMgr& rounds, std::uint8_t team) {
    GAMEPROTO_SC_ROUNDMVP message{
        .m_nKind = kMvpKills, .m_nUserNumber = 0, .m_nTeam = team, .m_Awards = rounds.m_RoundAwards};
    rounds.FillRoundMvpPlayerBlocks(message);
    SendToClient(Pack(MSG_SC_ROUNDMVP, message), {});
}

void PayAwards(CRoundMgr& rounds, const RewardTable& rewards, int step) {
    // Flagged users don't count towards the size of the match. The result is a remainder, so it
    // starts again at 0 whenever the number reaches a multiple of step.
    int index = (rounds.CountPresentCharacters() - rounds.CountFlaggedUsers()) % step;
    if (index < 0 || index >= static_cast<int>(rewards.size())) {
        PrintLog(PrintLevel::Information,
                 "Reward EP Table index Error : %d   ( Index < 0 || Index > 6 ) , 0 Settting!!!", index);
        // Anything outside the table is logged and pays the first entry, so the array isn't read
        // beyond its ends.
        index = 0;
    }
    for (const RoundAward& award : rounds.m_RoundAwards) {
        if (!award.m_bAwarded) continue;
        for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
            if (!character || character->m_nUsn != award.m_nUserNumber) continue;
            character->m_nAwardReward += static_cast<std::uint32_t>(rewards[static_cast<std::size_t>(index)]);
            rounds.CountAwardKind(character, award.m_nKind);
        }
    }
}

// The MVP.

void SendBestKillerOrDamage(CRoundMgr& rounds, std::uint8_t winner) {
    // The best damage is sent only when no best killer could be named.
    if (!rounds.SendRoundMvpBestKiller(winner)) rounds.SendRoundMvpBestDamage(winner);
}

/// Who defused the bomb, else who blew it up.
const CCharacter* FindBombMvp() {
    const CCharacter* found = nullptr;
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character) continue;
        // Returning at once lets a defuser win wherever his slot is. A planter is only remembered,
        // because a defuser may still follow in a later slot; of several planters the last one
        // stays.
        if (character->HasDefusedThisLife()) return character;
        if (character->HasPlantedThisLife()) found = character;
    }
    return found;
}

bool SendBombMvp(CRoundMgr& rounds) {
    const CCharacter* const player = FindBombMvp();
    // False tells SelectBombMatchMvp that nobody was named. Nothing has been sent or booked by
    // then.
    if (!player || player->m_nUsn <= 0) return false;
    const auto kills = static_cast<std::uint8_t>(player->m_nLifeKills);
    SendToClient(
        Pack(MSG_SC_ROUNDMVP,
             GAMEPROTO_SC_ROUNDMVP{.m_nKind = kMvpBomb, .m_nValues = {kills}, .m_nUserNumber = player->m_nUsn}),
        {});
    rounds.m_EPMgr.ApplyRoundMVP(player->m_nUsn);
    PrintLog(PrintLevel::Information, "USE_ROUND_MVP : Usn %d, GAMEPROTO_SC_ROUNDMVP : C4Explode, C4Defuse",
             player->m_nUsn);
    return true;
}

void SelectBombMatchMvp(CRoundMgr& rounds, const RoundResult& result) {
    const bool isByBomb = result.m_nReason != RoundEndReason::Other && result.m_nReason != RoundEndReason::BombTimeOver;
    // When the bomb decided the round, the search normally ends here, even if SendBombMvp named
    // nobody. Only in kGameTypeTagging does a failed attempt go on to the best killer or the best
    // damage.
    if (isByBomb && (SendBombMvp(rounds) || GetGameType() != kGameTypeTagging)) return;
    SendBestKillerOrDamage(rounds, result.m_nRoundWinner);
}

// The awards of the winning team.

RoundAward PickMostPoints(CRoundMgr& rounds, const Characters& team) {
    const Leaders leaders = FindLeaders(team, [](const CCharacter* character) {
        return character->GetMatchCounterA() + character->GetMatchCounterB();
    });
    // Has to come before the look at the leaders: with a best of 0 the whole team would be tied.
    if (leaders.m_nBest == 0) return Give(AwardKind::MostPoints, nullptr);
    if (leaders.m_Characters.size() == 1) return Give(AwardKind::MostPoints, leaders.m_Characters.front());
    int userNumber = -1;
    // The steps run in order, each only if the one before found nobody: counter D, then the top
    // killer, then simply the first of the tied players. So a tie always has a winner.
    if (!rounds.PickTieBreakByCounterD(leaders.m_Characters, userNumber) &&
        !rounds.FindTopKiller(leaders.m_Characters, userNumber))
        userNumber = leaders.m_Characters.front()->GetScoreUserNumber();
    // A tie that had to be broken is announced as TopKiller and not as MostPoints.
    return {true, AwardKind::TopKiller, userNumber};
}

RoundAward PickMostAssists(const Characters& team) {
    const Leaders leaders = FindLeaders(team, &CCharacter::GetMatchCounterC);
    if (leaders.m_nBest == 0) return Give(AwardKind::MostCounterC, nullptr);
    // Tied players are drawn by lot. The list can't be empty here, because the best count is above
    // 0 and somebody has it.
    const int winner = GetRandomInt(0, static_cast<int>(leaders.m_Characters.size()) - 1);
    return Give(AwardKind::MostCounterC, leaders.m_Characters[static_cast<std::size_t>(winner)]);
}

double GetHundredsMoved(const CCharacter* character) {
    return static_cast<std::uint32_t>(character->GetMatchCounterH()) * 0.01;
}

bool AwardLongestWay(RoundAward& award, const Characters& characters) {
    // Ways are compared in whole hundreds, so 230 and 290 are tied at 2 and the first in the list
    // is taken. A best of 0 means that nobody has reached 100.
    const Leaders leaders = FindLeaders(
        characters, [](const CCharacter* character) { return TruncateToInt32(GetHundredsMoved(character)); });
    if (leaders.m_nBest == 0) return false;
    const CCharacter* const winner = leaders.m_Characters.front();
    // Checks the exact value again, since whole hundreds are too coarse for this limit: both 150
    // and 185 count as 1 above, but 1.5 fails here and 1.85 passes. The award is left untouched on
    // failure.
    if (GetHundredsMoved(winner) < kLongWay) return false;
    award = Give(AwardKind::MostCounterH, winner);
    return true;
}

}  // namespace

void CRoundMgr::SelectRoundMVP(const RoundResult& result) {
    if (!IsRoundMvpOn()) return;
    const bool isNamed = SendRoundMvpLastOneMan(result.m_nRoundWinner);
    // AwardRoundEPTeam stands first because it pays the awards and has to run even if a last man
    // has been named. With the operands swapped, the team would get nothing in such a round.
    if (AwardRoundEPTeam(result) || isNamed) return;
    const int gameType = GetGameType();
    const std::uint8_t winner = result.m_nRoundWinner;
    if (HasTrait(gameType, kHonoursBomb))
        SelectBombMatchMvp(*this, result);
    else if (HasTrait(gameType, kHonoursKills))
        SendBestKillerOrDamage(*this, winner);
    else if (IsTransformationGameType(gameType) && !SendRoundMvpBestKiller(winner) &&
             !SendRoundMvpBestInfection(winner))
        SendRoundMvpBestDamage(winner);
}

bool CRoundMgr::AwardRoundEPTeam(const RoundResult&) {
    const int gameType = GetGameType();
    if (!IsRoundMvpOn() || !HasTeamAwards(gameType)) return false;
    FillRoundAwardsTeam();
    // True although nobody is awarded: the mode has team awards, and these take the place of the
    // single MVP that SelectRoundMVP would look for.
    if (!IsAnybodyAwarded(*this)) return true;
    AnnounceAwards(*this, m_nRoundWinner);
    m_EPMgr.LogRoundEP();
    // With a step of 6 the index of a bot match stays between 0 and 5, as long as the number of
    // players isn't negative.
    PayAwards(*this, kTeamRewards, gameType == kGameTypeBotTeamMatch ? 6 : 10);
    return true;
}

void CRoundMgr::AwardRoundEPDeathMatch() {
    if (GetGameType() != kGameTypeDeathMatch || !HasRewardQuorum()) return;
    FillRoundAwardsDeathMatch();
    if (!IsAnybodyAwarded(*this)) return;
    AnnounceAwards(*this, kNoTeam);
    m_EPMgr.LogRoundEP();
    PayAwards(*this, kDeathMatchRewards, 10);
}

void CRoundMgr::FillRoundAwardsTeam() {
    const Characters team = FindCharacters([this](const CCharacter* character) { return IsOnWinningTeam(character); });
    m_RoundAwards[0] = PickMostPoints(*this, team);
    m_RoundAwards[1] = PickMostAssists(team);
    PickThirdAwardTeam();
    // Counted once all three awards are settled, since a later step may still clear the third.
    CountAwards(*this);
}

void CRoundMgr::PickThirdAwardTeam() {
    const Characters players = FindCharacters(
        [this](const CCharacter* character) { return IsOnWinningTeam(character) && PlaysInMatch(*character); });
    const Leaders headshots = FindLeaders(players, &CCharacter::GetMatchCounterE);
    // Empties the third award in the round manager and binds the name to it, so the attempts below
    // write straight into m_RoundAwards.
    RoundAward& award = m_RoundAwards[2] = {};
    // The order is the priority: the first attempt that succeeds ends the search. Thus a bomb
    // planter comes before a defuser, and the longest way counts only when nothing else fits.
    if (AwardBombPlanter(award) || AwardBombDefuser(award) ||
        AwardSoleHolder(award, headshots.m_Characters, headshots.m_nBest, AwardKind::MostCounterE) ||
        AwardLowHealthSurvivor(award) || AwardLongestWay(award, players))
        return;
    award = {};
}

void CRoundMgr::FillRoundAwardsDeathMatch() {
    const Characters everybody = FindPlayers();
    const Leaders points = FindLeaders(everybody, &CCharacter::GetMatchCounterA);
    m_RoundAwards[0] = Give(AwardKind::MostPoints, points.m_nBest != 0 ? DrawOne(points.m_Characters) : nullptr);

    const Leaders damage = FindLeaders(everybody, &CCharacter::GetMatchCounterD);
    // Decides a tie in counter D by counter A. If three players have 300, 300 and 200 in D and 4,
    // 7 and 9 in A, the second one wins; the 9 doesn't count, because its owner isn't among the
    // leaders. What is still tied is drawn by lot.
    const Leaders best = FindLeaders(damage.m_Characters, &CCharacter::GetMatchCounterA);
    m_RoundAwards[1] = Give(AwardKind::TopKiller, damage.m_nBest != 0 ? DrawOne(best.m_Characters) : nullptr);

    struct Measure {
        AwardKind m_nKind;
        int (CCharacter::*m_pCount)() const;
    };
    constexpr Measure kMeasures[] = {{AwardKind::MostCounterG, &CCharacter::GetMatchCounterG},
                                     {AwardKind::MostCounterE, &CCharacter::GetMatchCounterE},
                                     {AwardKind::MostCounterF, &CCharacter::GetMatchCounterF},
                                     {AwardKind::MostCounterH, &CCharacter::GetMatchCounterH}};
    // Stops at the first measure for which AwardSoleHolder returns true, so the order of kMeasures
    // is the priority.
    const bool isAwarded = std::ranges::any_of(kMeasures, [&](const Measure& measure) {
        const Leaders leaders = FindLeaders(everybody, measure.m_pCount);
        return AwardSoleHolder(m_RoundAwards[2], leaders.m_Characters, leaders.m_nBest, measure.m_nKind);
    });
    // Here a best of 0 isn't ruled out, unlike for the other two awards: if nobody has any of
    // counter H, all are tied and one of them is drawn. With players in the world and no negative
    // counts, the third award therefore always has a winner.
    if (!isAwarded)
        m_RoundAwards[2] =
            Give(AwardKind::MostCounterH, DrawOne(FindLeaders(everybody, &CCharacter::GetMatchCounterH).m_Characters));
    CountAwards(*this);
}
