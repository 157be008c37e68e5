// A living bomb that brings whoever kills it his kills.
#pragma once

#include "ai/scripted/weapon.h"
#include "modes/defence/monsters/acid_pot.h"

class KaboomPot : public AcidPot {
public:
    KaboomPot() { m_strTypeName = "KaboomPot"; }
    const char* GetWeaponClass() const override { return "KaboomPotWeapon"; }
    void LoadKindRecord() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
};

/// A blast of its own some time before it dies. Its controller never starts it.
class KaboomPotWeapon : public AIWeapon {
public:
    void OnAddedToInventory() override;
    void HandleFireType2() override;

private:
    void SuicideBlast();

    MonsterBlast m_Blast;
};
