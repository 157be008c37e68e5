// What monsters fight with. A weapon has numbered attacks, and its script says what each of them is like.
#pragma once

#include "engine/object.h"

#include <cstdint>
#include <string>
#include <vector>

/// Something that a monster carries.
class InventoryClass : public BaseClass {};

class AIWeapon : public InventoryClass {
public:
    // One entry for each attack.
    std::vector<float> m_FireInterval{0, 0};     ///< seconds
    std::vector<std::int32_t> m_FireType{0, 0};  ///< 0 at once, 1 projectile, 2 the weapon's own way
    std::vector<std::string> m_FireModeAnimName{"", ""};
    std::vector<std::int32_t> m_FireAnimIndex{0, 0};
    std::vector<std::int32_t> m_FireDamageAmount{0, 0};
    std::vector<std::int32_t> m_FireDamageType{0, 0};
    std::vector<float> m_FireRange{0, 0};  ///< cm

    int m_nAttackIndex = 0;  ///< under way, or the last one
};

/// Its hits land some time after the attack has begun.
class AIWeaponEx : public AIWeapon {
public:
    AIWeaponEx() { m_FireDamageType.assign(2, 2); }

    virtual float GetFireAttackDelay(int attack) const;  ///< seconds; 0 for an attack that has none
    virtual float GetCurrentFireAttackDelay() const { return GetFireAttackDelay(m_nAttackIndex); }

    // For scripts. A new attack makes the list longer.

    void SetFireInterval(int attack, float seconds);
    void SetFireType(int attack, int value);
    void SetFireModeAnimName(int attack, const std::string& name);
    void SetFireAnimIndex(int attack, int value);
    void SetFireDamageAmount(int attack, int value);
    void SetFireDamageType(int attack, int value);
    void SetFireRange(int attack, float metres);
    void SetDamageRange(int attack, float metres);
    void SetFireAttackDelay(int attack, float seconds);

    std::string m_strScriptClass;
    std::vector<float> m_FireAttackDelay;  ///< seconds
    std::vector<float> m_DamageRange;      ///< cm
};
