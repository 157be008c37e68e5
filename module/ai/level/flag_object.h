// Flags along a race course: boxes that each player passes once.
#pragma once

#include "world/level_object.h"

#include <vector>

class AIFlagObject : public LevelObject {
public:
    bool IsInside(const LTVector& point) const;  ///< not on a face
    bool HasNotPassed(std::uint32_t player) const;
    void AddPasser(std::uint32_t player) { m_Passers.push_back(player); }  ///< by the rule of the race

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    LTVector m_vDims;
    LTVector m_vPosition;
    std::vector<std::uint32_t> m_Passers;  ///< player slots
};
