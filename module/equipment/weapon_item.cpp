#include "equipment/weapon_item.h"

CWeaponItem::CWeaponItem() = default;
CWeaponItem::~CWeaponItem() = default;
