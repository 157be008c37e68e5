// Boxes of the canyon that its missions ask about. The rule of the canyon has the registry; the volumes of a level
// enter it by themselves.
#pragma once

#include "rules/ai_levels.h"
#include "shell/math.h"

#include <array>
#include <map>

class CCharacter;

/// All questions are about players who live. A box includes its faces.
class AI3EventVolumeRegistry {
public:
    /// A later volume takes the place of an earlier one with the same index.
    void AddEventVolume(const LTVector& position, const LTVector& halfExtents, int index, int type);
    void ClearEventVolumes() { m_Volumes.clear(); }
    void ForgetPlayers();       ///< a match begins
    void UpdateEventVolumes();  ///< every frame: tells the rule who has entered a volume

    bool HasEventVolume(int index) const { return m_Volumes.contains(index); }
    bool IsInsideEventVolume(int index, const LTVector& point) const;
    int CountPlayersInEventVolume(int index) const;
    LTVector GetEventVolumePosition(int index) const;    ///< zero for none
    int FindEventVolumeAt(CCharacter* character) const;  ///< 0 for none

private:
    struct Volume {
        LTVector position;
        Box box;
        int type = 0;  ///< the rule hears of type 0 only
        std::array<bool, kLastAIModeSlot - kFirstAIModeSlot + 1> inside{};
    };
    std::map<int, Volume> m_Volumes;
};

extern AI3EventVolumeRegistry* g_pAI3EventVolumeRegistry;  ///< the canyon's, also in other worlds
