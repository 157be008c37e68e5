// The base of what flies through a bonus round: straight from point to point, and gone after the last one.
#pragma once

#include "modes/defence/server_object.h"

#include <vector>

struct FlyerLife {
    bool m_bHasPath = false;  ///< until then it stays where it is
    std::vector<HOBJECT> m_Path;
    std::size_t m_nNextPoint = 0;
};

class AI2EventServerObject : public WithLife<AI2ServerObject, FlyerLife> {
public:
    AI2EventServerObject() { m_strTypeName = "AI2EventServerObject"; }

    void SetPath(const std::vector<HOBJECT>& points);  ///< in the order of its flight
    void MoveStep() override;
    virtual void OnPathStep() {}  ///< it has moved
};
