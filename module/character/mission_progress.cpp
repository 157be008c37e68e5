#include "character/mission_progress.h"

#include "character/character.h"
#include "data/mission_bute.h"

namespace {

bool IsRankDone(const MissionBute& mission, const std::array<std::uint32_t, 2>& progress) {
    const std::array isUsed{mission.Use1 != 0, mission.Use2 != 0};
    const std::array goals{static_cast<std::uint32_t>(mission.GoalNum1), static_cast<std::uint32_t>(mission.GoalNum2)};
    for (std::size_t i = 0; i < goals.size(); ++i)
        if (isUsed[i] && progress[i] < goals[i]) return false;
    return isUsed[0] || isUsed[1];
}

}  // namespace

bool MissionProgress::SetProgress(int index, std::uint32_t value) {
    if (index != 0 && index != 1) return false;
    m_anProgress[index] = value;
    const MissionBute* const mission = GetMissionBute(static_cast<std::uint8_t>(m_nRank));
    if (!mission || m_nRank < 1 || !IsRankDone(*mission, m_anProgress)) return false;
    --m_nRank;
    m_anProgress = {};
    if (m_pOwner) m_pOwner->SendPlayerLevelUp();
    return true;
}

std::uint32_t MissionProgress::GetProgress(int index) const {
    return index == 0 || index == 1 ? m_anProgress[index] : 0;
}
