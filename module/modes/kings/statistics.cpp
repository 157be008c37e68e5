// What the report says of a Kings match.

#include "character/character.h"
#include "modes/kings/rule.h"
#include "protocol/game_end.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

/// Few players earn less.
double GetRewardRate(int players) {
    // Zero players or fewer, like ten and more, leave the reward whole. Otherwise 8 or 9 give 0.9,
    // 6 or 7 give 0.8, and 1 to 5 give 0.7.
    if (players <= 0 || players >= 10) return 1;
    if (players >= 8) return 0.9;
    return players >= 6 ? 0.8 : 0.7;
}

int CountRole(KingsRole role) { return static_cast<int>(GetKingsCharacters(role).size()); }

/// One of the candidates with the most points, if somebody is king.
const CCharacter* DrawRunnerUp() {
    std::vector<CCharacter*> candidates = GetKingsCharacters(kKingsCandidate);
    if (candidates.empty() || CountRole(kKingsKing) == 0) return nullptr;
    const int most = GetKingsPoints(*std::ranges::max_element(candidates, {}, GetKingsPoints));
    // Ties stay in the draw: of 7, 12 and 12, one of the two with 12 is picked. At least the one
    // with the most remains, so the modulo below has no zero to divide by. A negative maximum
    // gives nobody.
    std::erase_if(candidates, [=](const CCharacter* character) { return GetKingsPoints(character) != most; });
    return most < 0 ? nullptr : candidates[static_cast<std::size_t>(Rand()) % candidates.size()];
}

}  // namespace

// SetStage calls this last, so the roles are those after the stage was entered. In kKingsResult
// the mission's card is still current, because EndResult replaces it only when that stage ends.
void GameRule_KingsMode::RecordStageStatistics() {
    if (m_nStage == kKingsCommanderAnnouncement) ++m_Statistics.m_nCommanders;
    if (m_nStage == kKingsResult) RecordMission();
    if (m_nStage != kKingsNewCommander) return;
    for (const CCharacter* const character : GetKingsCharacters())
        if (FindKingsMember(character) && GetKingsRole(character) != kKingsCandidate)
            ++m_Statistics.m_Players[character->tCharacterIndex].m_nBlocked;
}

void GameRule_KingsMode::RecordMission() {
    // The number goes on rising when m_Missions is full. Later missions still count for the
    // players, but get no entry of their own.
    const std::size_t number = m_Statistics.m_nMissions++;
    for (const CCharacter* const character : GetKingsCharacters()) {
        // The role before the present one tells who followed, since the present one holds the
        // outcome.
        if (GetPreviousKingsRole(character) != kKingsFollower) continue;
        KingsStatistics::Player& player = m_Statistics.m_Players[character->tCharacterIndex];
        ++player.m_nFollowed;
        player.m_nSucceeded += GetKingsRole(character) == kKingsSucceeded;
    }
    if (number >= m_Statistics.m_Missions.size()) return;
    m_Statistics.m_Missions[number] = {
        .m_nCard = static_cast<std::uint16_t>(GetCurrentCard() ? GetCurrentCard()->m_nCardId : 0),
        .m_nSucceeded = static_cast<std::uint8_t>(CountRole(kKingsSucceeded)),
        .m_nFailed = static_cast<std::uint8_t>(CountRole(kKingsFailed))};
}

void GameRule_KingsMode::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    report.m_nTeamCount = 0;
    report.m_nWinner = kNoTeam;
    report.m_nMissions = m_Statistics.m_nMissions;
    report.m_nCommanders = m_Statistics.m_nCommanders;
    report.m_KingsMission = m_Statistics.m_Missions;

    int participants = 0;
    for (const CCharacter* const character : GetKingsCharacters()) {
        const KingsMember* const member = FindKingsMember(character);
        if (!member) continue;
        // Those who wait or have no role don't count, and so they don't raise the reward rate
        // below.
        participants += !IsOneOf(member->m_nRole, kKingsNoRole, kKingsWaiting);
        const std::uint8_t slot = character->tCharacterIndex;
        const KingsStatistics::Player& player = m_Statistics.m_Players[slot];
        report.m_bWasKing[slot] = member->m_bWasKing;
        report.m_bWasCandidate[slot] = member->m_bWasCandidate;
        report.m_nWasCommander[slot] = static_cast<std::uint16_t>(member->m_nCommanderTurns);
        report.m_nMissionSuccess[slot] = static_cast<std::uint16_t>(member->m_nMissionSuccesses);
        report.m_nMissionsFollowed[slot] = static_cast<std::uint16_t>(player.m_nFollowed);
        report.m_nFollowerSuccess[slot] = static_cast<std::uint16_t>(player.m_nSucceeded);
        report.m_nBlockedChallenges[slot] = static_cast<std::uint16_t>(player.m_nBlocked);
        report.m_nKingsPoints[slot] = static_cast<std::uint32_t>(member->m_nPoints);
    }
    // Without a round manager the king, the runner-up and the EP stay as the report had them; what
    // comes from the members is already filled in.
    if (!g_pRoundMgr) return;
    // Drawn once, ahead of the loop, since a draw for each player could name several.
    const CCharacter* const runnerUp = DrawRunnerUp();
    for (const CCharacter* const character : GetKingsUserCharacters()) {
        const std::uint8_t slot = character->tCharacterIndex;
        const int user = GetPresentUser(slot)->nUserNumber;
        g_pRoundMgr->m_EPMgr.CalcEventEP(user, kEPModeScore, GetKingsPoints(character));
        if (GetKingsRole(character) == kKingsKing) report.m_nKing = user;
        if (character == runnerUp) report.m_nRunnerUp = user;
        // The rate applies to the whole sum and the fraction is cut off: 55 with five participants
        // gives 38.5 and is stored as 38.
        report.m_nEP[slot] = static_cast<std::int16_t>(
            TruncateToInt32(g_pRoundMgr->m_EPMgr.LogUserEP(user) * GetRewardRate(participants)));
    }
}
