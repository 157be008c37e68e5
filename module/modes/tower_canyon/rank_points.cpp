/*
 * Turns the damage of a fight into places, grades and boxes, and sends them to the clients. Read
 * loads the points of a map from the script; RankPlayers sorts the records and grades them with
 * these points; CollectBoxes adds the boxes; SendRanks writes the result. CollectBoxes looks at
 * the places that RankPlayers has given, so it comes after it. Records hold copies and find their
 * player anew when needed, so one who has left keeps his line.
 */
#include "modes/tower_canyon/rank_points.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/tower_canyon/low_level_party.h"
#include "modes/tower_canyon/player.h"
#include "protocol/message_class.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// An index out of range earns nothing, such as a sixth place.
int At(const std::array<int, 5>& values, int index) { return index >= 0 && index < 5 ? values[index] : 0; }

}  // namespace

// The defaults come back first, so nothing stays from a map read before.
void AI3RankPoints::Read(const std::string& map) {
    *this = {};
    // The order of these names is the index in the arrays: at 2 stand Hard, Third and AA. The
    // grades must follow the order of the kRank constants, which ComputeGrade uses as indices.
    constexpr std::array kDifficulties = {"Easy", "Normal", "Hard", "Asceticism", "Nightmare"};
    constexpr std::array kPlaces = {"First", "Second", "Third", "Fourth", "Fifth"};
    constexpr std::array kGrades = {"B", "A", "AA", "S", "SS"};
    std::vector<ScriptValue> values{{map + "_Damage_RankPoint_Max", &m_nMaxDamagePoints, 0},
                                    {map + "_Damage_RankPoint_Division", &m_nDamageDivisor, 0},
                                    {map + "_Boss_RankPoint_Clear", &m_nAlive, 0},
                                    {map + "_Boss_RankPoint_ClearFail", &m_nDead, 0},
                                    {map + "_LowLevelParty_RankPoint_HighLevelUser", &m_nHighLevel, 0},
                                    {map + "_LowLevelParty_RankPoint_LowLevelUser", &m_nOtherLevel, 0}};
    for (std::size_t i = 0; i < 5; ++i) {
        values.push_back({map + "_Difficulty_RankPoint_" + kDifficulties[i], &m_anDifficulty[i], 0});
        values.push_back({map + "_DamageRank_RankPoint_" + kPlaces[i], &m_anPlace[i], 0});
        values.push_back({map + "_Grade_RankPoint_" + kGrades[i], &m_anThreshold[i], 0});
        values.push_back({map + "_SpecialClearBox_Buff_" + kGrades[i], &m_anChanceBonus[i], 0});
    }
    ReadScriptValues(values);
}

/// An A takes more than its threshold; all others take theirs.
int AI3RankPoints::ComputeGrade(int difficulty, int damage, int place, bool isAlive, bool isHighLevel) const {
    // With a divisor of 1000 and a maximum of 50, damage of 72500 gives 72 and is cut to 50. A
    // divisor of 0 gives no points instead of a division by zero.
    const int fromDamage =
        damage > 0 && m_nDamageDivisor != 0 ? std::min(damage / m_nDamageDivisor, m_nMaxDamagePoints) : 0;
    // The first term is 64 bits wide, which makes the whole sum so; large values from the script
    // can't overflow it.
    const std::int64_t points = std::int64_t{At(m_anDifficulty, difficulty)} + fromDamage + At(m_anPlace, place) +
                                (isAlive ? m_nAlive : m_nDead) + (isHighLevel ? m_nHighLevel : m_nOtherLevel);
    // From the top down, the first threshold reached wins. With 80 for AA and 60 for A, 80 points
    // make an AA, 61 an A, and 60 stay a B.
    for (const int grade : {kRankSS, kRankS, kRankAA})
        if (points >= m_anThreshold[grade]) return grade;
    return points > m_anThreshold[kRankA] ? kRankA : kRankB;
}

// Keeps two figures: the total from the score decides the place, while the damage handed in by the
// caller earns points and is sent to clients.
AI3RankRecord::AI3RankRecord(const CCharacter& player, int damage)
    : m_nSlot(player.tCharacterIndex),
      m_hPlayer(player.m_hObject),
      m_nTotalDamage(player.m_tScore[kScoreDamageGiven]),
      m_nDamage(damage) {}

// Null when he is gone or the character found is of another class.
CAI3Base_PlayerController* AI3RankRecord::FindPlayer() const {
    return dynamic_cast<CAI3Base_PlayerController*>(FindCharacterById(m_hPlayer));
}

bool RankPlayers(std::vector<AI3RankRecord>& records, const AI3RankPoints& points) {
    if (!HasDifficultyInGroupOf5()) return false;
    const int difficulty = GetDifficultyInGroupOf5();
    // Stable, so players with equal totals keep their order, yet still get different places.
    // Places count from 0.
    std::ranges::stable_sort(records, std::ranges::greater{}, &AI3RankRecord::m_nTotalDamage);
    for (std::size_t place = 0; place < records.size(); ++place) {
        AI3RankRecord& record = records[place];
        const CAI3Base_PlayerController* const player = record.FindPlayer();
        record.m_nPlace = static_cast<std::uint8_t>(place);
        // A player who can't be found is graded as dead and without the veteran's points, but
        // keeps his place and damage.
        record.m_nGrade = static_cast<std::uint8_t>(
            points.ComputeGrade(difficulty, record.m_nDamage, record.m_nPlace, player && player->m_bAlive,
                                player && player->m_nPartyRole == CAI3LowLevelPartySystem::kVeteran));
    }
    return true;
}

// The number is an index into the players' arrays of three, so it has to be 0 to 2 when boxes are
// asked for.
void CollectBoxes(std::vector<AI3RankRecord>& records, int number, bool graded, bool chance) {
    constexpr int kLargeParty = 4;
    const bool isFirstSafe = g_pCharacterMgr->GetCharacterCount() >= kLargeParty;
    for (AI3RankRecord& record : records) {
        CAI3Base_PlayerController* const player = record.FindPlayer();
        if (graded && player) record.m_nGradedBox = player->m_anGradedBox[number];
        if (!chance) continue;
        // Either he has drawn the box before, or he is first among at least four characters.
        record.m_bChanceBox = (player && player->m_anChanceBox[number] != 0) || (isFirstSafe && record.m_nPlace == 0);
        // Noted on the player, so a later call with the same number finds the box even if he is no
        // longer first.
        if (player && record.m_bChanceBox) player->m_anChanceBox[number] = 1;
    }
}

void SendRanks(MessageNumber message, int number, const std::vector<AI3RankRecord>& records) {
    MessageWriter notice = Pack(message);
    notice.WriteBits(static_cast<std::uint32_t>(number), 8);
    notice.WriteBits(static_cast<std::uint32_t>(records.size()), 16);
    for (const AI3RankRecord& record : records) {
        // Clients read these fields by width and order. A record takes 57 bits, so the next
        // doesn't start on a whole byte: three of them take 171 bits after the 24 of number and
        // count.
        notice.WriteBits(record.m_nSlot, 8);
        notice.WriteBits(record.m_nGrade, 8);
        notice.WriteBits(static_cast<std::uint32_t>(record.m_nDamage), 32);
        notice.WriteBits(record.m_nGradedBox, 8);
        notice.WriteBits(record.m_bChanceBox, 1);
    }
    SendToClient(notice, {});
}
