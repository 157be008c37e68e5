// Districts of a map, as the clients' overviews name them.
#pragma once

#include "engine/types.h"

class CDistrictMgr {
public:
    static CDistrictMgr& GetInstance();

    void Clear();  ///< before a world starts
    void SendDistrictInfo(HCLIENT client);
};
