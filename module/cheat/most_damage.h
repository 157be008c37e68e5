#pragma once

class CCharacter;
struct WeaponBute;

/// What a hit does at most, wherever it lands. Body: damage_shots.cpp
float GetMostDamage(const CCharacter& attacker, const WeaponBute& weapon, bool knifeAttack);
float GetMostBlowDamage(const WeaponBute& weapon);  ///< to what has no body

inline constexpr int kFastestBlow = 200;  // ms between two, whoever strikes
