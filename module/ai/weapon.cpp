/*
 * Registers the classes of what monsters carry and defines their constructors and destructors; a
 * new AIWeapon gets the type name "weapon".
 */
#include "ai/weapon.h"

#include "shell/class_registration.h"

REGISTER_CLASS(InventoryClass);
REGISTER_CLASS(AIWeapon);
REGISTER_CLASS(AIWeaponEx);

InventoryClass::InventoryClass() = default;
InventoryClass::~InventoryClass() = default;

AIWeapon::AIWeapon() { m_strTypeName = "weapon"; }
AIWeapon::~AIWeapon() = default;

AIWeaponEx::AIWeaponEx() { m_FireDamageType.assign(2, 2); }
AIWeaponEx::~AIWeaponEx() = default;
