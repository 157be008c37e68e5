// A point of the paths that the flyers of a bonus round take. The rule hears of each and sorts them.
#pragma once

#include "world/level_object.h"

class AI2PatternObject : public LevelObject {
public:
    int GetGroup() const { return m_nGroup; }  ///< the path
    int GetOrder() const { return m_nOrder; }  ///< on it

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    int m_nGroup = 0;
    int m_nOrder = 0;
};
