// The base of the weapons of tower and canyon. Their scripts hear of each shot.
#pragma once

#include "ai/scripted/weapon.h"
#include "script/script_host.h"

#include <optional>

class AI3Weapon : public AIWeaponEx {
public:
    void InitScript() override;
    void Fire() override;
    void FireFromSocket(int attack) override;

private:
    std::optional<ScriptFunction> m_OnFired;
};
