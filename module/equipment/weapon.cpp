#include "equipment/weapon.h"

CWeapon::CWeapon() = default;
CWeapon::~CWeapon() { ReleaseWorldObjects(); }
