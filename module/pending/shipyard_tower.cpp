/*
 * Creates no tower controller: the returned unique_ptr is empty for any object.
 */
#include "modes/ai2/tower_controller.h"

[[gnu::weak]] std::unique_ptr<CAI2ShipyardTowerController> CAI2ShipyardTowerController::Create(HOBJECT) {
    return nullptr;
}
