// A player of the Shipyard map. He may ride the tower of the core.
#pragma once

#include "modes/defence/player.h"

// The tower state itself is m_hTower, which the overrides consult before they call the base. A new
// way to act or be hit has to do the same, or a rider could use it.
class CShipyard_AI2PlayerController : public CAI2PlayerController {
public:
    CShipyard_AI2PlayerController();

    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void OnMessage(HOBJECT player, MessageReader message) override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void ResetAIMode() override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    bool ApplyDamageFromAI(HOBJECT attacker, DamageStruct& hit, StrikeKills* kills) override;
    HOBJECT SelectRespawnPoint(LTVector& position, LTRotation& rotation, bool nano, std::uint32_t option) override;
    bool ChangeWeapon(int slot) override;
    bool ChangeWeaponBySwitch(int slot) override;
    bool CanBeTargeted() override;
    bool UseDefenceWeapon(int kind, int category, int& result) override;
    bool OnComboKill() override;

    void SetStartPoint(HOBJECT point) { m_hStartPoint = point; }

private:
    // Asked by both damage overrides, so that they agree on when he can't be hurt.
    bool IsSafe() const;

    // Read at each respawn, so it stays in force until SetStartPoint is called again.
    HOBJECT m_hStartPoint;  ///< null: he starts as everywhere
};
