#include "equipment/weapon_item.h"

#include "shell/class_registration.h"

REGISTER_CLASS(CWeaponItem);

CWeaponItem::CWeaponItem() = default;
CWeaponItem::~CWeaponItem() = default;
