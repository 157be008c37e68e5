// Flags along a race course: boxes that each player passes once.
#pragma once

#include "world/level_object.h"
#include "world/pass_list.h"

class AIFlagObject : public LevelObject {
public:
    bool IsInside(const LTVector& point) const;  ///< not on a face

    PassList m_Passers;  ///< the rule of the race fills it

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    LTVector m_vDims;
    LTVector m_vPosition;
};
