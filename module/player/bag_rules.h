// Which weapons people may have.
#pragma once

struct WeaponBute;

/// On a map for some weapons only. Bags hold no sniper rifles without a zoom there, either.
bool IsForWeaponMap(const WeaponBute& weapon);
