// What players place in tower and canyon and what fights there by itself: drones, launchers, missile cases.
#pragma once

#include "modes/defence/defence_weapon.h"

/// Of all that stand on the ground.
inline constexpr const char* kLauncherModel = R"(MODELS\WEAPONS\AI2\Sentrygun\QV-SentryGun_BodyBOX.ltb)";

class AI3PlacedWeapon : public CAI2DefenceWeapon {
public:
    void SetRemoveRequested(bool requested) override;

protected:
    using CAI2DefenceWeapon::CAI2DefenceWeapon;

    void OnAllObjectsCreated() override;
    void OnUpdate() override;
    virtual void Fight(float seconds) = 0;  ///< since the last time, once clients know of it
};

/// What a blast does so far from its middle: the less the further away, but at least a tenth. Less than 1 is nothing.
float GetBlastDamage(float damage, float radius, float distance);
