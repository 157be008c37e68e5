/*
 * Decides on each check whether the running round is over, and if so ends it through the round
 * manager. A checker holds a list of conditions and stops at the first that answers true. The
 * conditions first make sure that the round may end, then ask the active round-end event, or close
 * the round when a side has nobody left. A result passes through one helper, which logs and counts
 * the reason before the manager gets it. As a check can end the round, it must not be called just
 * to look.
 */
#include "rules/round_end_checker.h"

#include "character/character_mgr.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_selector.h"
#include "shell/log_messages.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/shell_state.h"

#include <algorithm>
#include <array>
#include <optional>

namespace {

// Tests the pointer too, so callers may use the manager once this is true.
bool MayEnd(const CRoundMgr* rounds) { return rounds && !rounds->m_bNoForceEnd && rounds->m_bRoundStarted; }

/// Nothing while the round goes on, and when the sides change first.
std::optional<RoundResult> AskEvent(CRoundMgr& rounds) {
    IRoundEndEvent* const event = rounds.m_pRoundEndEvent;
    if (!event || !event->CheckRoundEnd()) return {};
    // If the room changes sides, the first finish only starts the second phase and its result is
    // dropped. Once m_bTeamsChanged is set, the next finish gives the result.
    if (!GetRoomInfo()->bTeamChange || rounds.m_bTeamsChanged) return event->GetResult();
    rounds.StartEscapeSecondPhase();
    return {};
}

bool EndRound(CRoundMgr& rounds, const RoundResult& result) {
    PrintLogMsg(kLogRoundEndReason, result.m_nReason);
    rounds.CountRoundEndReason(result.m_nReason);
    rounds.EndRound(result);
    return true;
}

/// Otherwise a round ends as soon as a side has no players.
bool NeedsNoOpponents(const CRoundMgr& rounds) {
    const RoomInfo& room = *GetRoomInfo();
    return IsAIGameType(room.nGameType) || IsGhostGameType(room.nGameType) ||
           room.nGameType == kGameTypeWeaponTraining || room.bStartWithAnyPlayer || room.bReadyAtOnce ||
           (g_pSShell && g_pSShell->m_bStartWithMinimum) || rounds.m_TeamTable.CountTeamsWithPlayers() > 1;
}

/// In a transformation match the one who is left wins for his side: 0 are the mutants.
std::uint8_t FindSideOfSurvivor(const CRoundMgr& rounds) {
    // The first living character of the round decides. If nobody is alive, the answer is 1.
    for (const RespawnInfo& record : rounds.m_RespawnInfo) {
        const CCharacter* const character = record.GetCharacter();
        if (character && record.m_bInRound && record.IsAliveInRound()) return character->m_bNano ? 0 : 1;
    }
    return 1;
}

bool EndWithoutOpponents(CRoundMgr& rounds) {
    PrintLogMsg(kLogOneTeamLeft);
    RoundResult result{.m_nRoundWinner = IsTransformationGameType(GetGameType()) ? FindSideOfSurvivor(rounds)
                                                                                 : FindTeamWithPlayers(rounds)};
    // The event hears of the last team before the match is looked at, even if the round then goes
    // on.
    if (rounds.m_pRoundEndEvent) rounds.m_pRoundEndEvent->OnLastTeamStanding(result.m_nRoundWinner);
    bool isOver = true;
    rounds.CheckMatchDecided(isOver, result);
    // CheckMatchDecided can take the ending back. The reason for the game's end must then stay
    // unset, which is why it is written only after this line.
    if (!isOver) return false;
    rounds.m_nGameEndReason = kTooFewPlayers;  // if the match is over with this round
    return EndRound(rounds, result);
}

std::array<int, 2> CountPeopleByTeam() {
    std::array<int, 2> people{};
    ForEachPerson(PlaysInMatch, [&](const CCharacter& player) {
        const std::uint8_t team = GetTeamRecordOfCharacter(&player);
        // Teams beyond the first two, such as kNoTeam, are left out, as the array has no place for
        // them.
        if (team < people.size()) ++people[team];
    });
    return people;
}

}  // namespace

std::uint8_t FindTeamWithPlayers(const CRoundMgr& rounds) {
    // Goes from the highest number down and takes the first team with players. It covers
    // kMaxPlayers numbers because a player can be a team of his own.
    for (std::uint8_t team = kMaxPlayers; team-- > 0;)
        if (rounds.m_TeamTable.GetTeamPlayerCount(team) > 0) return team;
    return kNoTeam;
}

std::uint8_t FindSideThatStayed(const CRoundMgr& rounds) {
    // With no team or with several left, nobody has stayed alone, and the winner known so far is
    // returned.
    return rounds.m_TeamTable.CountTeamsWithPlayers() == 1 ? FindTeamWithPlayers(rounds) : rounds.m_nGameWinner;
}

namespace Event {

RoundEnd_Default::~RoundEnd_Default() = default;
RoundEnd_AIBotMix::~RoundEnd_AIBotMix() = default;
RoundEndChecker::~RoundEndChecker() = default;

bool RoundEndChecker::Check() {
    // Runs in the order in which the conditions were added. Stopping at the first true keeps a
    // later one from working on a round that has just been ended.
    return std::ranges::any_of(m_Conditions, [](const auto& condition) { return condition->Check(); });
}

void RoundEndChecker::AddCondition(std::unique_ptr<RoundEndBase> condition) {
    // The checker owns the condition from here on. It must not be null, since Check calls it
    // without a test.
    m_Conditions.push_back(std::move(condition));
}

bool RoundEnd_Default::Check() {
    const int gameType = GetGameType();
    if (gameType == kGameTypeVazu6) return true;  // its rule ends the rounds, and brings the players back
    // MayEnd has to come before the manager is dereferenced below.
    if (gameType == kGameTypeSheep || GetCurrentMapKind() == kMapKindRacing || !MayEnd(g_pRoundMgr)) return false;
    CRoundMgr& rounds = *g_pRoundMgr;
    // A round without opponents is closed before the event is asked, so the event's own rules have
    // no say in it.
    if (!NeedsNoOpponents(rounds)) return EndWithoutOpponents(rounds);
    const std::optional<RoundResult> result = AskEvent(rounds);
    return result && EndRound(rounds, *result);
}

bool RoundEnd_AIBotMix::Check() {
    const RoomInfo& room = *GetRoomInfo();
    if (room.bStartWithAnyPlayer && !IsSoloBotGameType(room.nGameType)) return true;
    if (!MayEnd(g_pRoundMgr) || !g_pRoundMgr->m_pRoundEndEvent) return false;
    CRoundMgr& rounds = *g_pRoundMgr;
    if (const std::optional<RoundResult> result = AskEvent(rounds)) return EndRound(rounds, *result);
    // An empty side ends the round only in the mixed bot match. The other types wait for their
    // event.
    if (room.nGameType != kGameTypeBotMixedMatch || room.bStartWithAnyPlayer) return false;
    const std::array<int, 2> people = CountPeopleByTeam();
    if (people[0] > 0 && people[1] > 0) return false;
    rounds.m_nGameEndReason = kTooFewPlayers;
    // Team 1 wins if team 0 is empty, even when both are: counts of 0 and 0 give 1, counts of 3
    // and 0 give 0.
    return EndRound(rounds, {.m_nRoundWinner = static_cast<std::uint8_t>(people[0] == 0 ? 1 : 0)});
}

}  // namespace Event
