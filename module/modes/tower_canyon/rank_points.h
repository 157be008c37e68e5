// What tower and canyon do alike when they rank the players after a boss or mission.
#pragma once

#include "engine/types.h"
#include "protocol/message_numbers.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class CAI3Base_PlayerController;
class CCharacter;

enum AI3RankGrade : int { kRankB = 0, kRankA = 1, kRankAA = 2, kRankS = 3, kRankSS = 4 };

/// Points by which players are graded, from the scripts.
struct AI3RankPoints {
    std::array<int, 5> m_anDifficulty{};
    std::array<int, 5> m_anPlace{};  ///< by damage, the first one first
    int m_nMaxDamagePoints = 0;
    int m_nDamageDivisor = 0;
    int m_nAlive = 0, m_nDead = 0;
    int m_nHighLevel = 0, m_nOtherLevel = 0;  ///< in a party of beginners and veterans
    std::array<int, 5> m_anThreshold{};       ///< by grade
    std::array<int, 5> m_anChanceBonus{};     ///< percent on the chance box, by grade

    void Read(const std::string& map);  ///< what the names begin with
    int ComputeGrade(int difficulty, int damage, int place, bool isAlive, bool isHighLevel) const;
};

struct AI3RankRecord {
    AI3RankRecord(const CCharacter& player, int damage);
    CAI3Base_PlayerController* FindPlayer() const;  ///< null once he has left

    std::uint8_t m_nSlot = 0;
    HOBJECT m_hPlayer;  ///< the slot may have somebody else by the time of the announcement
    int m_nTotalDamage = 0;
    int m_nDamage = 0;  ///< to the boss, or in the mission
    std::uint8_t m_nPlace = 0;
    std::uint8_t m_nGrade = kRankB;
    std::uint8_t m_nGradedBox = 0;
    bool m_bChanceBox = false;
};

/// Sorts the records by their total damage and fills in places and grades. False at an unknown difficulty.
bool RankPlayers(std::vector<AI3RankRecord>& records, const AI3RankPoints& points);
/// What they have drawn: graded boxes, chance boxes or both. The number is 0 to 2. In a party of four the first one
/// wins the chance box in any case.
void CollectBoxes(std::vector<AI3RankRecord>& records, int number, bool graded, bool chance);
/// To all: the number of the boss or mission, and who has got what.
void SendRanks(MessageNumber message, int number, const std::vector<AI3RankRecord>& records);
