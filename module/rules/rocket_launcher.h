// The rocket launcher that some modes give for one magazine: the scripts name it, see g_nSpecialRpgKnifeWeapon.
#pragma once

#include <cstdint>

class CCharacter;
class CPlayerObj;
class CWeapon;

bool IsRocketLauncher(const CWeapon* weapon);
void ThrowLauncherAway(CPlayerObj& player);  ///< and takes the knife
/// Whether a character may begin that animation. Who stops shooting with an empty launcher throws it away instead.
bool MayAnimateLauncher(CCharacter* character, int animation, std::uint8_t tracker);
