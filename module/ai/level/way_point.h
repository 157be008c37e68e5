// A place on the ways of the defence maps.
#pragma once

#include "engine/object.h"

class AI2MapWayPoint : public BaseClass {
public:
    int DrawFromBag();  ///< the way point to walk to from here; -1 for none

    int m_nIndex = 0;
};
