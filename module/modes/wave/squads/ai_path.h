// A point of the ways that squads walk. A way can fork: some of the soldiers then take the second branch.
#pragma once

#include "world/level_object.h"

#include <string>
#include <string_view>
#include <vector>

class WaveAIPath : public LevelObject {
public:
    /// The first object of that name. Null when it is none of this class.
    static WaveAIPath* Find(std::string_view name);
    /// The same for an object of the level, which names its problem.
    static WaveAIPath* Find(std::string_view name, HOBJECT asker);

    using LevelObject::GetPosition;
    const std::vector<HOBJECT>& GetNextPoints() const { return m_NextPoints; }
    float GetBranchRate() const { return m_afRate[1]; }  ///< the part of a squad that takes the second branch

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    std::vector<HOBJECT> m_NextPoints;
    std::string m_strNextPoints[2];
    float m_afRate[2] = {0.5f, 0.5f};
};
