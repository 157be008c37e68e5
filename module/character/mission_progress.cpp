/*
 * Counts what a player does toward the two goals of his rank and raises him when they are reached.
 * OnEvent finds the goals for which an event counts, works out the new progress and hands it to
 * SetProgress, which stores it and tests the rank. SetProgress announces a rise, OnEvent a change
 * without one. Rank numbers fall as the player rises.
 */
#include "character/mission_progress.h"

#include "character/character.h"
#include "data/mission_bute.h"
#include "rules/round_mgr.h"
#include "shell/room_info.h"

#include <optional>

namespace {

// A goal that isn't in use holds nobody back, but a mission that uses neither goal is never done.
bool IsRankDone(const MissionBute& mission, const std::array<std::uint32_t, 2>& progress) {
    const std::array isUsed{mission.Use1 != 0, mission.Use2 != 0};
    const std::array goals{static_cast<std::uint32_t>(mission.GoalNum1), static_cast<std::uint32_t>(mission.GoalNum2)};
    for (std::size_t i = 0; i < goals.size(); ++i)
        if (isUsed[i] && progress[i] < goals[i]) return false;
    return isUsed[0] || isUsed[1];
}

/// Some events count for several types of missions.
bool Counts(std::int32_t missionType, MissionEvent event) {
    constexpr int kAnyHeadKill = 0;
    const int number = static_cast<int>(event);
    if (missionType == number) return true;
    if (missionType == kAnyHeadKill)
        return IsOneOf(number, MissionEvent::HeadKill, MissionEvent::Kind4, MissionEvent::HeadKillOfRank);
    // Thus HeadKillOfRank (5) counts for missions of types 0, 1, 4 and 5, a plain HeadKill (1)
    // only for types 0 and 1.
    return event == MissionEvent::HeadKillOfRank && IsOneOf(missionType, MissionEvent::HeadKill, MissionEvent::Kind4);
}

/// All that the owner's user has ever earned; nothing without a user.
std::optional<std::uint32_t> GetExperience(const CCharacter* owner) {
    const UserInfo* const user = owner ? GetPresentUser(owner->tCharacterIndex) : nullptr;
    if (!user || !g_pRoundMgr) return {};
    return static_cast<std::uint32_t>(g_pRoundMgr->m_EPMgr.LogUserEP(user->nUserNumber)) + user->nMissionBase;
}

}  // namespace

void MissionProgress::OnEvent(MissionEvent event) {
    // If the first pass raises the rank, the second one counts the same event toward the second
    // goal of the new rank.
    for (int i = 0; i < 2; ++i) {
        const MissionBute* const mission =
            GetMissionBute(static_cast<std::uint8_t>(m_nRank));  // the first may raise it
        if (!mission || (i == 0 ? mission->Use1 : mission->Use2) == 0) continue;
        if (!Counts(i == 0 ? mission->MissionType1 : mission->MissionType2, event)) continue;
        // Experience replaces the progress with the total; other events add one. Without a total,
        // the progress stays as it was and nothing is sent.
        const std::optional<std::uint32_t> progress =
            event == MissionEvent::Experience ? GetExperience(m_pOwner) : m_anProgress[i] + 1;
        if (progress && !SetProgress(i, *progress) && m_pOwner) m_pOwner->SendMissionState();
    }
}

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
