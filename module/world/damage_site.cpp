#include "world/damage_site.h"

DamageSite::DamageSite() = default;
DamageSite::~DamageSite() = default;
