// Two pairs of sliding doors. The first one is open at first, the second one after the change of stage.
//
// The rule keeps one manager for each world: FindDoors when a match begins, OpenFirstDoors, and SendDoorInfo to all,
// later to whoever comes.
#pragma once

#include "protocol/defence_level.h"

class AI2StageDoorManager {
public:
    /// Reads where the closed doors stand, the first time only: later they may be open.
    void FindDoors();
    void OpenFirstDoors() const { Place(0); }
    void OpenSecondDoors() const { Place(1); }
    void SendDoorInfo(HCLIENT client);  ///< null: to all

private:
    void Place(int openPair) const;  ///< the other pair closes

    GAMEPROTO_SC_AI2MODESHIPYARD_STAGEDOORINFO m_Info;
};
