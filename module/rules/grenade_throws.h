// Grenades that are on their way. A client reports where one of his goes off: he has as many blasts as he has thrown.
#pragma once

class CCharacter;
struct WeaponBute;

void NoteGrenadeThrow(const CCharacter& thrower, int weaponId);
/// The grenade of that kind ("SubType"), or else his oldest one; it is used up then. Null when none is in the air.
const WeaponBute* TakeGrenadeThrow(const CCharacter& thrower, int kind);
