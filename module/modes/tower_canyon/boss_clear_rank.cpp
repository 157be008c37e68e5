/*
 * Ranks the players by their damage to a boss and keeps the result for the box results and the
 * rank message. ComputeRanks has to come before the boxes are drawn, since it sets the extra
 * chance that the draw reads, and CollectBoxResults after it.
 */
#include "modes/tower_canyon/boss_clear_rank.h"

#include "character/find_character.h"
#include "modes/tower_canyon/player.h"
#include "modes/tower_canyon/server_object.h"

#include <utility>

namespace {

constexpr int kFirstChanceBox = 3;  // of the bosses

}  // namespace

void CAI3BossClearRankSystem::Reset() {
    *this = {};
    m_Points.Read("RiveRariv");
}

void CAI3BossClearRankSystem::ComputeRanks(const AI3ServerObject& boss) {
    std::vector<AI3RankRecord> records;
    for (const PlayerInformation& info : boss.m_listPlayerInfo) {
        const auto* const player = dynamic_cast<CAI3Base_PlayerController*>(FindCharacterById(info.hCharacter));
        // Players who are gone or did no damage aren't ranked.
        if (player && info.nDamageAll > 0) records.emplace_back(*player, info.nDamageAll);
    }
    // On failure the records and m_nBoss of the previous boss stay.
    if (!RankPlayers(records, m_Points)) return;
    m_Records = std::move(records);
    m_nBoss = boss.m_nBossIndex;
    if (m_nBoss < kFirstChanceBox) return;
    for (const AI3RankRecord& record : m_Records)
        record.FindPlayer()->m_anExtraChance[m_nBoss - kFirstChanceBox] =
            static_cast<std::uint8_t>(m_Points.m_anChanceBonus[record.m_nGrade]);
}

void CAI3BossClearRankSystem::CollectBoxResults() {
    if (m_nBoss == -1) return;
    const bool isChance = m_nBoss >= kFirstChanceBox;
    // The remainder is the box index within either group: bosses 1 and 4 both use 1.
    CollectBoxes(m_Records, m_nBoss % kFirstChanceBox, !isChance, isChance);
}

void CAI3BossClearRankSystem::SendRankData() const {
    if (m_nBoss != -1) SendRanks(MSG_SC_AI3_BOSSCLEAR_RANKDATA, m_nBoss, m_Records);
}
