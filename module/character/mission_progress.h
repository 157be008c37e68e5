// Rank missions: a player who reaches the goals of his rank rises to the next one during the match.
#pragma once

#include <array>
#include <cstdint>

class CCharacter;

enum class MissionEvent : std::uint32_t {
    HeadKill = 1,
    RoundWon = 2,
    Kind4 = 4,           ///< also counts for head kills of any kind
    HeadKillOfRank = 5,  ///< a head kill whose victim isn't of a higher rank number
    BestExperience = 6,  ///< of a round
    Experience = 7,      ///< the total has changed
};

class MissionProgress {
public:
    void OnEvent(MissionEvent event);
    /// True when the rank rises: both progresses then start anew, and the owner announces it.
    bool SetProgress(int index, std::uint32_t value);
    std::uint32_t GetProgress(int index) const;  ///< 0 for an index other than 0 and 1

    CCharacter* m_pOwner = nullptr;  ///< the character that holds this; null before its initial update
    std::int8_t m_nRank = 54;        ///< 54 is the lowest
    std::array<std::uint32_t, 2> m_anProgress{};
};
