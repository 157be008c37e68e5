// Where a player can put a defence weapon: on the ground in front of him.
#pragma once

#include "engine/types.h"

#include <optional>

class CAIModePlayerControllerEx;

struct DefenceWeaponPlace {
    LTVector position;
    LTRotation rotation;  ///< it looks where he does
};

enum DefencePlacementCode : int {
    kPlacementRefused = 1,
    kPlacementNoRoom = 2,
    kPlacementOccupied = 3,
};

/// The code says why there is none. Nobody else may stand within the radius.
std::optional<DefenceWeaponPlace> FindDefenceWeaponPlace(const CAIModePlayerControllerEx& player, int kind,
                                                         float occupancyRadius, int& code);
