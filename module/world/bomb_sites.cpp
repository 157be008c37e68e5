#include "world/bomb_sites.h"

AmmoSupplySite::AmmoSupplySite() = default;
AmmoSupplySite::~AmmoSupplySite() = default;
