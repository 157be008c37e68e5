/*
 * Ranks the players by the damage they did in a mission and keeps the records for the two later
 * calls, which do nothing until a ranking has succeeded. ComputeRanks has to come before the box
 * draw, because it stores the bonus that the draw uses up.
 */
#include "modes/tower_canyon/mission_clear_rank.h"

#include "modes/tower_canyon/player.h"
#include "rules/participants.h"

#include <utility>

void CAI3MissionClearRankSystem::Reset() {
    *this = {};
    m_Points.Read("DezivIdovur");
}

void CAI3MissionClearRankSystem::ComputeRanks(int mission, int reward, bool isSubMissionCleared) {
    std::vector<AI3RankRecord> records;
    ForEachPerson<CAI3Base_PlayerController>(CanEarn, [&](CAI3Base_PlayerController& player) {
        records.emplace_back(player, player.m_nMissionDamage);
    });
    // When this fails, the earlier ranking and the players' damage stay as they are.
    if (!RankPlayers(records, m_Points)) return;
    m_Records = std::move(records);
    m_nMission = mission;
    m_bSubMissionCleared = isSubMissionCleared;
    for (const AI3RankRecord& record : m_Records) {
        CAI3Base_PlayerController* const player = record.FindPlayer();
        if (!player) continue;
        // Cleared for each ranked player who is still found, whatever became of the sub-mission.
        player->m_nMissionDamage = 0;
        if (isSubMissionCleared)
            player->m_anExtraChance[reward] = static_cast<std::uint8_t>(m_Points.m_anChanceBonus[record.m_nGrade]);
    }
}

void CAI3MissionClearRankSystem::ApplyBoxResults(int reward) {
    if (m_nMission != 0) CollectBoxes(m_Records, reward, true, m_bSubMissionCleared);
}

void CAI3MissionClearRankSystem::SendRankData() const {
    if (m_nMission != 0) SendRanks(MSG_SC_UPDATE_AI_MISSION_CLEAR_RANKDATA, m_nMission, m_Records);
}
