// The weapon of monsters that claw, bite or strike. Kinds differ in numbers only, and their scripts name them alike.
#pragma once

#include "ai/animation_names.h"
#include "character/damage_types.h"
#include "modes/defence/weapon.h"
#include "script/script_host.h"

#include <string>
#include <vector>

/// One of its attacks, as it is without the scripts.
struct ClawAttack {
    const char* animation;   ///< of the model
    AIAnimation shown;       ///< what the clients play
    float range = 1300;      ///< within which it is begun, in `ClawTuning::unit`
    float strikeDelay = 1;   ///< seconds
    float interval = 1.75f;  ///< seconds
    int damage = 3;
    /// Of its script values: "Crawler_Weapon_Damage1". 0: by its place; others share those of an earlier attack.
    int number = 0;
    const char* intervalName = nullptr;  ///< where that isn't "Attack1_Interval"
};

struct ClawTuning {
    const char* kind;  ///< in front of all names
    std::vector<ClawAttack> attacks;
    float damageRange = 4;      ///< within which a blow hits: "Crawler_Weapon_DamageRange"
    float unit = kCentimetres;  ///< of all ranges
    bool hasOneDelay = false;   ///< the first attack's counts for all of them
    int damageType = kDamageMelee;
    const char* damageRangeName = "Weapon_DamageRange";  ///< null: it hits where its first attack is begun
    const char* damageSuffix = "";                       ///< behind the names of the damages
};

/// A kind's weapon is a class of its own, and its name stands in the kind's GetWeaponClass:
///
///     struct SparkMoleWeapon : ClawWeapon {
///         SparkMoleWeapon() : ClawWeapon({.kind = "SparkMole", .attacks = {{"M-combo1", kAnimAttackStanding}}}) {}
///     };
///     REGISTER_CLASS(SparkMoleWeapon);
class ClawWeapon : public AI2Weapon {
public:
    explicit ClawWeapon(ClawTuning tuning) : m_Tuning(std::move(tuning)) {}
    void LoadTuning() override;
    void HandleFireType2() override { StartSwing(m_Tuning.hasOneDelay); }

protected:
    /// "Crawler_Weapon_Damage1" and so on. What is missing stays as it is.
    virtual void ReadDamages(const std::string& kind);

private:
    std::string GetNumber(std::size_t attack) const;  ///< in the names of its script values

    ClawTuning m_Tuning;
};
