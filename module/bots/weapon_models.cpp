#include "bots/weapon_models.h"

HOBJECT GetOrCreateWeaponModel(std::uint16_t weaponId) { return {}; }
void ForgetWeaponModels() {}
void RemoveWeaponModels() {}
