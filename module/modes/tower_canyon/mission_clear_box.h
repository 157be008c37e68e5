// The boxes that players draw for a mission of the canyon.
#pragma once

#include <array>

class CAI3MissionClearBoxSystem {
public:
    static constexpr int kMissions = 8;

    void Reset();  ///< reads the scripts' odds for the room's difficulty
    /// The reward is 0 to 2. A chance box is drawn only where the sub-mission is cleared, too.
    void AwardBoxes(int mission, int reward, bool isSubMissionCleared);

private:
    struct Odds {
        std::array<int, 3> m_anGrade{};  ///< percent, of the grades 1 to 3
        int m_nChanceBox = 0;            ///< percent

        int DrawGrade() const;
    };
    std::array<Odds, kMissions> m_Odds;
};
